#pragma once
// Collects the commands of a host frame into one group, and keeps the record of a battle.
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "battle/protocol/CommandText.h"
#include "battle/session/CommandRecord.h"
#include "services/VornGameObject.h"

// The commands of one key frame, in the order in which they were given.
struct PipeCommand {
    std::uint32_t FrameIndex = 0;
    std::vector<Command> CommandListInFrame;

    // {"F":120,"C":[{"C":13,"P":["57"]}]}
    std::string ExportToNetWorkData(Digits digits = Digits::ALL) const;
};

class PipeCommandController : public VornGameObject {
public:
    void Initialize();

    // For the next group that goes out. It is stamped with the frame of its first command.
    void AddCommand(std::uint32_t frameIndex, Command&& command);
    // The pending group; none when nothing was queued.
    std::optional<PipeCommand> takePending();
    void recycle(PipeCommand group);  // a group that everybody has seen: its memory serves the next ones

    // A group that came from the other device; none, with a log line, when the text is no such group. Commands that
    // do not hold what their kind asks for are left out.
    static std::optional<PipeCommand> GetDataFromNetwork(std::string_view text);

    CommandRecord Record;

private:
    std::optional<PipeCommand> pending_;
    std::vector<std::vector<Command>> spareLists_;  // as many as groups are on their way at a time
};
