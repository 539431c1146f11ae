#pragma once
#include "tools/pack/Site.h"

// What is seen of the page where it isn't open: its icon, and the picture that messengers show of a link.
void addPagePictures(Site& site);
