#pragma once
// The record of a battle: every command that this device was given, with its frame. A great battle has half a million
// of them, so each takes a few bytes, and what is written once never moves.
#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "battle/protocol/Command.h"

class CommandRecord {
public:
    // Groups can arrive a little out of order, never by more than a few.
    void add(std::uint32_t frameIndex, const Command& command);
    void sort();  // by frame

    struct Group {
        std::uint32_t frameIndex = 0;
        std::string commands;
    };
    const std::deque<Group>& groups() const { return groups_; }
    std::vector<Command> commandsOf(const Group& group) const;

private:
    std::deque<Group> groups_;
    std::vector<std::string> texts_;  // the few that commands name: sides above all
};
