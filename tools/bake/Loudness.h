#pragma once
// How loud people hear a sound, in decibels (ITU-R BS.1770): a full sine of 1000 Hz has -3.
#include <vector>

// The loudest stretch of so many seconds counts: of a sound a blow, of music the whole piece.
constexpr float kBlow = 0.2f, kWhole = 0;

float loudness(const std::vector<float>& samples, float seconds);
// Brings them to that loudness. What would clip is held down smoothly, also across the seam of a loop.
void level(std::vector<float>& samples, float decibels, float seconds);
