#pragma once
// Which pictures and sounds a browser loads together, by what a new player comes to first.
#include <cstdint>
#include <map>
#include <string>
#include <vector>

struct Pack {
    std::string name;
    // The pictures by their files, the sounds by their names, each with the frame in which it was first wanted.
    std::map<std::string, std::uint64_t> needs;
};

// Plays a new player's first hour without a window, once for each land that his first enemy may come from, and takes
// down what is shown and heard. The pack "splash" is the game's first picture, "first" what he needs in any case; what
// belongs to one land has a pack of its own.
std::vector<Pack> findPacks();
