#pragma once
// What may be given when a program starts: read, checked and explained in one place.
//
//   int battles = 100;
//   bool hasTls = false;
//   engine::CommandLine line("swarm: plays many battles at once through a server of its own",
//                            {{"--battles", "N", "how many (100)", battles}, {"--tls", "", "with TLS", hasTls}});
//   if (!line.read(argc, argv)) return line.status();
#include <cstdint>
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

namespace engine {

// Says what is wrong, and best what would be right.
struct OptionError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct StartOption {
    using Take = std::function<bool(const std::string& value)>;  // false, or an OptionError, when it can't be that

    // `value` is a word for what follows the name; without one nothing does. An option without a name takes all words
    // that belong to no other.
    StartOption(std::string name, std::string value, std::string what, Take take);
    StartOption(std::string name, std::string value, std::string what, bool& out);
    StartOption(std::string name, std::string value, std::string what, int& out);  // 0 or more
    StartOption(std::string name, std::string value, std::string what, float& out);
    StartOption(std::string name, std::string value, std::string what, std::uint64_t& out);
    StartOption(std::string name, std::string value, std::string what, std::string& out);
    StartOption(std::string name, std::string value, std::string what, std::vector<std::string>& out);  // several times
    // Its value may be left out, and is "" then.
    StartOption(std::string name, std::string value, std::string what, std::optional<std::string>& out);

    std::string name, value, what;
    Take take;
    bool needsValue;
};

class CommandLine {
public:
    // `about`: what the program does.
    CommandLine(std::string about, std::vector<StartOption> options);

    // False when the program has nothing more to do: it has explained itself, or said what is wrong.
    bool read(int argc, char** argv);
    int status() const { return status_; }   // that it then ends with
    int refuse(const std::string& problem);  // says what is wrong; the answer is the status

    void take(const std::vector<std::string>& words) const;  // throws an OptionError
    std::string help() const;

private:
    std::string about_;
    std::vector<StartOption> options_;
    int status_ = 0;
};

}  // namespace engine
