#pragma once
// How a motion spreads over its time.
#include "engine/base/NamedEnum.h"

namespace engine {

NAMED_ENUM(Ease, LINEAR, OUT_QUAD, IN_CUBIC, OUT_CUBIC, IN_OUT_CUBIC, OUT_SINE, IN_CIRC, OUT_CIRC, IN_OUT_CIRC, IN_EXPO,
           OUT_EXPO, IN_OUT_EXPO, IN_BACK, OUT_BACK, IN_OUT_BACK, OUT_BOUNCE)

float ease(Ease kind, float t);  // t from 0 to 1

}  // namespace engine
