#pragma once
// Commands as they travel and as battles are recorded: the number of the command, then its fields, each as a text.
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

#include "battle/protocol/Command.h"

// A text that is no such command. Whoever reads it leaves it out.
struct CommandError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Of places and times. Nobody sees a thousandth of a length, and further digits would fill a thin line.
enum class Digits { ALL, VISIBLE };

// Texts are split at blanks, so names and announcements travel with "|" in their place.
void appendWords(std::string& out, const Command& command);                              // 13 57
void appendJson(std::string& out, const Command& command, Digits digits = Digits::ALL);  // {"C":13,"P":["57"]}
std::string commandText(const Command& command);                                         // its words

// Checks number and kind of the fields. Throws CommandError.
Command readCommand(int id, std::span<const std::string> fields);
