#include "battle/session/PipeCommandController.h"

#include <algorithm>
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

std::string groupText(std::uint32_t frameIndex, std::string_view commands) {
    return engine::join("{\"F\":", frameIndex, ",\"C\":[", commands, "]}");
}

}  // namespace

std::string PipeCommand::ExportToNetWorkData() const {
    std::string commands;
    for (const Command& command : CommandListInFrame) {
        if (!commands.empty()) commands += ',';
        appendJson(commands, command);
    }
    return groupText(FrameIndex, commands);
}

std::string PipeCommandController::RecordedGroup::text() const { return groupText(FrameIndex, commands); }

void PipeCommandController::Initialize() {
    pending_.reset();
    recorded_.clear();
}

void PipeCommandController::AddCommand(std::uint32_t frameIndex, Command command) {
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

std::optional<PipeCommand> PipeCommandController::takePending() { return std::exchange(pending_, std::nullopt); }

void PipeCommandController::recycle(PipeCommand group) {
    group.CommandListInFrame.clear();
    spareLists_.push_back(std::move(group.CommandListInFrame));
}

std::optional<PipeCommand> PipeCommandController::GetDataFromNetwork(std::string_view text) {
    std::string reason;
    std::optional<PipeCommandJSON> data = engine::json::fromText<PipeCommandJSON>(text, &reason);
    if (data && (data->F < 0 || data->F > 0xFFFFFFFF)) reason = "no such frame";
    if (!reason.empty()) {
        engine::log::error("A group of commands cannot be read: ", reason);
        return std::nullopt;
    }
    PipeCommand group;
    group.FrameIndex = static_cast<std::uint32_t>(data->F);
    for (const CommandJSON& json : data->C) {
        try {
            group.CommandListInFrame.push_back(readCommand(json.C, json.P));
        } catch (const CommandError& error) {
            engine::log::error("Command ", json.C, " is left out: ", error.what());
        }
    }
    return group;
}

// Groups can arrive a little out of order, never by more than a few.
void PipeCommandController::AddCommandToBattleData(std::uint32_t frameIndex, const Command& command) {
    auto recent = recorded_.end() - std::min<std::ptrdiff_t>(5, std::ssize(recorded_));
    auto group = std::find_if(recent, recorded_.end(), [&](const auto& g) { return g.FrameIndex == frameIndex; });
    if (group == recorded_.end()) {
        // One roomy string goes from frame to frame, and leaves behind a copy that is cut to size.
        std::string roomy;
        if (!recorded_.empty()) {
            roomy = recorded_.back().commands;
            roomy.swap(recorded_.back().commands);
            roomy.clear();
        }
        recorded_.push_back({frameIndex, std::move(roomy)});
        group = recorded_.end() - 1;
    } else {
        group->commands += ',';
    }
    appendJson(group->commands, command);
}

std::vector<PipeCommandController::RecordedGroup> PipeCommandController::takeRecord() {
    std::vector<RecordedGroup> record = std::exchange(recorded_, {});
    std::stable_sort(record.begin(), record.end(),
                     [](const auto& a, const auto& b) { return a.FrameIndex < b.FrameIndex; });
    return record;
}
