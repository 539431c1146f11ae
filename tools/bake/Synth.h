#pragma once
// Makes sounds of the recipes in assets/sounds and the scores in assets/music; assets/README.md describes both.
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Files.h"

// One sound of a recipe file.
struct Recipe {
    std::string name, text;  // the text begins with the line "sound NAME"
    std::string file;
    int line = 1;  // of the file, where the text begins
    bool isLoop = false;
};

std::vector<Recipe> splitRecipes(const std::string& file, const std::string& content);  // throws BakeError
std::vector<float> render(const Recipe& recipe);                                        // throws BakeError

std::vector<float> renderMusic(const engine::files::Path& score);  // throws BakeError

// Lays what sounds on after the end over the beginning, so that a loop has no seam.
void foldLoop(std::vector<float>& samples, std::size_t length);
