#pragma once

// From now on teams can be built of every unit class, and design records come with their talents.
void installUnits();
