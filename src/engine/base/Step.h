#pragma once

namespace engine {

// Every step lasts this many seconds: 50 frames a second.
inline constexpr float kStep = 0.02f;

}  // namespace engine
