/*
 * Gathers commands into one pending group, turns a group into JSON text and reads such text back.
 * AddCommand opens the group and fills it, takePending hands it over, and recycle brings its
 * emptied list back for a later group. Reading is strict about the group as a whole but lenient
 * about its single commands.
 */
#include "battle/session/PipeCommandController.h"

#include <utility>

#include "battle/protocol/CommandText.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"

namespace {

struct CommandJSON {
    int C = 0;
    std::vector<std::string> P;
    FIELDS(C, P)
};
struct PipeCommandJSON {
    std::int64_t F = 0;
    std::vector<CommandJSON> C;
    FIELDS(F, C)
};

}  // namespace

std::string PipeCommand::ExportToNetWorkData(Digits digits) const {
    constexpr std::size_t kCommand = 110;  // characters, most of them
    std::string text = engine::join("{\"F\":", FrameIndex, ",\"C\":[");
    text.reserve(text.size() + CommandListInFrame.size() * kCommand);
    for (const Command& command : CommandListInFrame) {
        // The text ends in '[' only before the first command, so a comma goes in front of each
        // later one.
        if (text.back() != '[') text += ',';
        appendJson(text, command, digits);
    }
    return text += "]}";
}

void PipeCommandController::Initialize() {
    pending_.reset();
    Record = {};
}

void PipeCommandController::AddCommand(std::uint32_t frameIndex, Command&& command) {
    // Only the command that opens the group sets its frame: one added at 120 and another at 121
    // leave together as 120.
    if (!pending_) {
        pending_.emplace();
        if (!spareLists_.empty()) {
            pending_->CommandListInFrame = std::move(spareLists_.back());
            spareLists_.pop_back();
        }
        pending_->FrameIndex = frameIndex;
    }
    pending_->CommandListInFrame.push_back(std::move(command));
}

// Moving out of an optional would leave it engaged; the exchange empties it, so the next
// AddCommand opens a new group.
std::optional<PipeCommand> PipeCommandController::takePending() { return std::exchange(pending_, std::nullopt); }

void PipeCommandController::recycle(PipeCommand group) {
    // Clearing destroys the commands but keeps the vector's capacity, which is what makes the list
    // worth keeping.
    group.CommandListInFrame.clear();
    spareLists_.push_back(std::move(group.CommandListInFrame));
}

std::optional<PipeCommand> PipeCommandController::GetDataFromNetwork(std::string_view text) {
    std::string reason;
    std::optional<PipeCommandJSON> data = engine::json::fromText<PipeCommandJSON>(text, &reason);
    // F is read as 64 bits so that this check comes before the narrowing: 4294967296 would
    // otherwise turn into frame 0.
    if (data && (data->F < 0 || data->F > 0xFFFFFFFF)) reason = "no such frame";
    if (!reason.empty()) {
        engine::log::error("A group of commands cannot be read: ", reason);
        return std::nullopt;
    }
    PipeCommand group;
    group.FrameIndex = static_cast<std::uint32_t>(data->F);
    int leftOut = 0;
    for (const CommandJSON& json : data->C) {
        // The try stands inside the loop, so a command that cannot be read costs only itself; the
        // log gives the count and the first reason.
        try {
            group.CommandListInFrame.push_back(readCommand(json.C, json.P));
        } catch (const CommandError& error) {
            if (leftOut++ == 0) reason = engine::join("command ", json.C, " ", error.what());
        }
    }
    if (leftOut > 0) engine::log::error("Of a group of commands ", leftOut, " are left out: ", reason);
    return group;
}
