#include "battle/protocol/Command.h"

void Parameter::appendTo(std::string& out) const {
    std::visit([&](const auto& value) { engine::appendText(out, value); }, value_);
}

std::string Parameter::asText() const {
    std::string out;
    appendTo(out);
    return out;
}

int Parameter::asInt() const {
    if (const int* value = std::get_if<int>(&value_)) return *value;
    if (auto value = engine::parseInt(asText())) return *value;
    fail("a whole number");
}

float Parameter::asFloat() const {
    if (const float* value = std::get_if<float>(&value_)) return *value;
    if (const int* value = std::get_if<int>(&value_)) return static_cast<float>(*value);
    if (auto value = engine::parseFloat(asText())) return *value;
    fail("a number");
}

bool Parameter::asBool() const {
    if (const bool* value = std::get_if<bool>(&value_)) return *value;
    if (auto value = engine::parseBool(asText())) return *value;
    fail("a flag");
}

void Parameter::fail(std::string_view wanted) const {
    throw CommandError(engine::join("\"", engine::firstCharacters(asText(), 40), "\" is not ", wanted));
}

const Parameter& Command::at(std::size_t index) const {
    if (index < Parameters.size()) return Parameters[index];
    throw CommandError(engine::join(engine::enumName(CommandID), " has no parameter ", index));
}
