/*
 * Matches the words of a command line to options, each of which carries a function that checks its
 * value and stores it in a variable of the caller. read() is the entry for a program: it answers
 * --help, hands the words to take() and turns an OptionError into a message and a status. Values
 * are stored as the words are read, so those before a wrong word are already set when it is
 * refused.
 */
#include "engine/base/CommandLine.h"

#include <algorithm>
#include <charconv>
#include <cstdio>

#include "engine/base/Text.h"

namespace engine {

namespace {

constexpr std::size_t kWidest = 24;  // what is longer has its explanation below

template <class T>
StartOption::Take into(T& out) {
    // Keeps a reference, so the variable must live as long as the option and its copies.
    return [&out](const std::string& value) {
        if constexpr (std::is_same_v<T, bool>) {
            out = true;
        } else if constexpr (std::is_same_v<T, std::string>) {
            out = value;
            return !value.empty();
        } else if constexpr (std::is_same_v<T, std::optional<std::string>>) {
            out = value;
        } else if constexpr (std::is_same_v<T, std::vector<std::string>>) {
            out.push_back(value);
        } else if constexpr (std::is_same_v<T, float>) {
            const auto number = parseFloat(value);
            out = number.value_or(0);
            return number && *number >= 0;
        } else {
            // The whole word has to be a number: "12x" stops at the x and is refused, as is
            // anything with a minus or too large for the type.
            const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), out);
            return error == std::errc() && end == value.data() + value.size() && !value.starts_with('-');
        }
        return true;
    };
}

}  // namespace

// needsValue asks the member, since the parameter of the same name has been moved from by then.
StartOption::StartOption(std::string name, std::string value, std::string what, Take take)
    : name(std::move(name)),
      value(std::move(value)),
      what(std::move(what)),
      take(std::move(take)),
      needsValue(!this->value.empty()) {}
#define TAKES(T)                                                                            \
    StartOption::StartOption(std::string name, std::string value, std::string what, T& out) \
        : StartOption(std::move(name), std::move(value), std::move(what), into(out)) {}
TAKES(bool)
TAKES(int)
TAKES(float)
TAKES(std::uint64_t)
TAKES(std::string)
TAKES(std::vector<std::string>)
#undef TAKES
StartOption::StartOption(std::string name, std::string value, std::string what, std::optional<std::string>& out)
    : StartOption(std::move(name), "[" + value + "]", std::move(what), into(out)) {
    // The brackets for the help make the value word non-empty, which the other constructor takes
    // for a required value.
    needsValue = false;
}

CommandLine::CommandLine(std::string about, std::vector<StartOption> options)
    : about_(std::move(about)), options_(std::move(options)) {}

void CommandLine::take(const std::vector<std::string>& words) const {
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::string& name = words[i];
        // A word without a dash looks for the option with the empty name, the one that takes loose
        // words.
        const std::string known = name.starts_with('-') ? name : "";
        const auto option = std::ranges::find(options_, known, &StartOption::name);
        if (option == options_.end()) throw OptionError("there is no option " + name);
        std::string value = name;
        if (!known.empty()) {
            // A required value is the next word even if it starts with a dash, so "--battles -5"
            // is refused as a number and not as an unknown option. An optional one leaves such a
            // word to be read as an option.
            const bool isNext = i + 1 < words.size() && (option->needsValue || !words[i + 1].starts_with('-'));
            if (option->needsValue && !isNext) throw OptionError(name + " needs a value");
            value = isNext && !option->value.empty() ? words[++i] : "";
        }
        try {
            if (!option->take(value)) throw OptionError(join("it cannot be \"", value, "\""));
        } catch (const OptionError& error) {
            throw OptionError(join(name, ": ", error.what()));
        }
    }
}

bool CommandLine::read(int argc, char** argv) {
    // Leaves out the program's name, and copes with an argc of 0.
    const std::vector<std::string> words(argv + std::min(argc, 1), argv + argc);
    // Asked for anywhere, help comes before any option is stored, and the status stays 0.
    if (std::ranges::find(words, "--help") != words.end()) {
        std::fputs(help().c_str(), stdout);
        return false;
    }
    try {
        take(words);
        return true;
    } catch (const OptionError& error) {
        refuse(error.what());
        return false;
    }
}

int CommandLine::refuse(const std::string& problem) {
    std::fprintf(stderr, "%s\n%s\n", help().c_str(), problem.c_str());  // a log shows its last lines
    return status_ = 2;
}

std::string CommandLine::help() const {
    auto usage = [](const StartOption& o) { return join("  ", o.name, o.name.empty() ? "" : " ", o.value); };
    std::size_t width = 0;
    // One very long option doesn't push all explanations to the right: it has no say in the width,
    // and its own explanation starts on the next line.
    for (const StartOption& option : options_)
        if (const std::size_t size = usage(option).size(); size <= kWidest) width = std::max(width, size);
    std::string text = join(trim(about_), "\n");
    if (!options_.empty()) text += '\n';
    const std::string indent(width + 2, ' ');
    for (const StartOption& option : options_) {
        std::string line = usage(option);
        // Fills up to the column of the explanations. If "  --battles N" is the widest with 13
        // characters, they start after 15, and "  --tls " gets 7 more blanks.
        line += line.size() <= width ? indent.substr(line.size()) : "\n" + indent;
        text += line + replaceAll(option.what, "\n", "\n" + indent) + "\n";
    }
    return text;
}

}  // namespace engine
