#pragma once
#include <string>

// Prints a line for every baked sound that begins like `wanted`, and draws their waves and spectra into a PNG file.
bool showSounds(const std::string& wanted, const std::string& file);
