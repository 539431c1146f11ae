#pragma once
// The word by which friends find each other, from the page's address or a start option.
#include <string>
#include <string_view>

// However each of them writes it: "Anna-Lena" is "anna lena", and "Öl" is "ol". Empty when there is no letter in it.
std::string friendsWord(std::string_view utf8);
