#pragma once
#include <string>
#include <vector>

// Prints a line for every baked sound that begins like one of `wanted`, or for all if that is empty, and draws their
// waves and spectra into a PNG file. Beside it each is written as a WAV file, to listen to.
bool showSounds(const std::vector<std::string>& wanted, const std::string& file);
