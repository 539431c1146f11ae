#pragma once
#include <string>

#include "engine/controls/TextControl.h"

// A text that a player typed: as it is, without markup, and smaller where it would leave its rectangle.
void setPlayerText(engine::TextControl& control, const std::string& text);
