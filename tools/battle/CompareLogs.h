#pragma once
// Where two battles part: for a change that should have changed nothing.
#include <istream>
#include <string>

// The first command in which two files of `battle --log` differ, with its step and both versions; empty when they are
// equal.
std::string firstDifference(std::istream& a, std::istream& b);
