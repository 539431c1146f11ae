#pragma once
#include <string>

// Prints a line for every baked sound that begins like `wanted`, and draws their waves and spectra into a PNG file.
// Beside it each is written as a WAV file, to listen to.
bool showSounds(const std::string& wanted, const std::string& file);
