#pragma once
// One file to make out of assets. Each kind of asset has a function that lists its jobs; main.cpp runs those whose
// inputs have changed, on all cores.
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

struct Job {
    std::string name;      // of the file below the output folder, or of what is checked
    std::uint64_t inputs;  // hash of everything the result depends on
    // Answers the file's content, or nothing when the job only checks something. Throws BakeError.
    std::function<std::string()> make;
};
using Jobs = std::vector<Job>;

void addDrawings(Jobs& jobs);
void addCards(Jobs& jobs);
void addRigs(Jobs& jobs);
void addSounds(Jobs& jobs);
void addMusic(Jobs& jobs);

// What is wrong with an asset, with its file first.
struct BakeError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// FNV-1a; give the last hash to go on with it.
inline std::uint64_t hashOf(std::string_view text, std::uint64_t hash = 14695981039346656037u) {
    for (unsigned char c : text) hash = (hash ^ c) * 1099511628211u;
    return hash;
}
