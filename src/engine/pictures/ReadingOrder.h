#pragma once
// Texts that mix scripts which read from the left and from the right.
#include <vector>

namespace engine {

struct Standing {
    int letter;        // its place in the text
    bool isFromRight;  // what stands there reads so: a bracket then opens to the other side
};

// The letters of a line as they stand from left to right. The line itself reads as its first word does; numbers always
// read from the left.
std::vector<Standing> readingOrder(const std::vector<char32_t>& line);

char32_t mirrored(char32_t bracket);  // anything else stays as it is

}  // namespace engine
