#pragma once
// The record of a battle: every command that this device was given, with its frame. A great battle has half a million
// of them, so each takes a few bytes.
#include <cstdint>
#include <string>
#include <vector>

#include "battle/protocol/Command.h"

class CommandRecord {
public:
    void add(std::uint32_t frameIndex, const Command& command);
    void sort();  // by frame

    // The commands of a frame: where they lie in their block.
    struct Group {
        std::uint32_t frameIndex = 0, block = 0, begin = 0, end = 0;
    };
    const std::vector<Group>& groups() const { return groups_; }
    std::vector<Command> commandsOf(const Group& group) const;
    std::size_t textCount() const { return texts_.size(); }  // different ones

private:
    Group& groupOf(std::uint32_t frameIndex);
    void moveToEnd(Group& group);

    std::vector<Group> groups_;
    std::vector<std::string> blocks_;
    std::vector<std::string> texts_;  // the few that commands name: sides above all
};
