#pragma once
#include <map>
#include <string>

#include "engine/base/Files.h"

// Files by the names by which they call each other.
using Site = std::map<std::string, std::string>;

// Writes them as a browser keeps them for ever: every name carries the hash of its content, also where other files
// speak of it, and 'size of NAME' becomes its bytes. index.html alone keeps its name and is asked for each time. What
// packs well lies there gzipped too. Files of an earlier site go.
void writeSite(const Site& site, const engine::files::Path& folder);
