/*
 * Tells what a command holds: visiting the variant yields the record's id, and a table filled at
 * compile time, in the order of the alternatives, says by index whether it is an input.
 */
#include "battle/protocol/Command.h"

#include <array>

namespace {
// The pointer only lets the compiler deduce the records; it is null and never read.
template <class... Records>
constexpr std::array<bool, sizeof...(Records)> inputsOf(const std::variant<Records...>*) {
    return {InputRecord<Records>...};
}
constexpr auto kInputs = inputsOf(static_cast<const AnyCommand*>(nullptr));
}  // namespace

Command::Command() = default;
Command::Command(const Command& other) = default;
Command::Command(Command&& other) noexcept = default;
Command& Command::operator=(const Command& other) = default;
Command& Command::operator=(Command&& other) noexcept = default;
Command::~Command() = default;

COMMAND_ID Command::id() const {
    return std::visit([](const auto& record) { return record.ID; }, static_cast<const AnyCommand&>(*this));
}

bool Command::isInput() const { return kInputs[index()]; }
