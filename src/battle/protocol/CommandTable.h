#pragma once
// What each command carries. One table reads messages from elsewhere, tells inputs from view commands and names them in
// logs.
#include <string_view>

#include "battle/protocol/Command.h"

enum class COMMAND_DIRECTION {
    NONE,   // never sent
    INPUT,  // a decision of a player, for the host model
    VIEW,   // what the host model tells the views
};

struct CommandForm {
    COMMAND_DIRECTION Direction = COMMAND_DIRECTION::NONE;
    std::string_view Parameters;  // a letter each, see CommandTable.cpp
};

const CommandForm& commandForm(COMMAND_ID id);

// Checks a command that came as text and gives its parameters the kinds that the table names. Throws CommandError.
void readParameters(Command& command);
