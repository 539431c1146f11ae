#pragma once
#include "bake/Raster.h"

// The shape of a body part, widened by so many pixels all round and white all over: painted in a side's colour behind
// the whole figure, it leaves a rim around it. It has half the pixels each way, for nobody sees more of it than its
// edge.
Pixels widened(const Pixels& part, float by);
