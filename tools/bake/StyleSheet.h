#pragma once
#include <set>
#include <string>

#include "engine/base/Files.h"

// The text of a style sheet. The SVG library drops what it doesn't understand without a word, so every rule is checked
// here: a broken one throws.
std::string readStyleSheet(const engine::files::Path& path);

// The classes that its rules name.
std::set<std::string> classesOf(const std::string& sheet);
