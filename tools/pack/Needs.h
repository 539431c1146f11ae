#pragma once
// What of the baked files a new player needs, in the order in which he comes to it.
#include <array>
#include <map>
#include <string>

enum Pack { FIRST_BATTLE, MENU, REST, PACKS };

// Plays his first hour without a window and takes down which pictures are shown, by their files, and which sounds are
// loaded, by their names, each with a number that tells the order.
using Needs = std::map<std::string, int>;
std::array<Needs, REST> findNeeds();
