// An account on several devices, played at random: in the end each of them has to have what the player has won and
// bought on any. The same seed plays the same again.
#include <csignal>
#include <iostream>

#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "tools/devices/Play.h"

int main(int count, char** arguments) {
    int plays = 20;
    std::uint64_t seed = 1;
    Play::Options options;
    engine::CommandLine line(
        "devices: plays one account on several devices at random, and tells what got lost or counts twice",
        {{"--plays", "N", "how many (20)", plays},
         {"--seed", "N", "of the first one; each has the next (1)", seed},
         {"--turns", "N", "in each, of one device after the other (25)", options.turns},
         {"--real", "", "devices that lie there go on; otherwise they sleep", options.isReal},
         {"--tell", "", "what happens", options.isTold}});
    if (!line.read(count, arguments)) return line.status();
    // Nothing here has to outlive a power cut, and a disk takes its time with each file.
    if (engine::files::exists("/dev/shm")) ::setenv("TMPDIR", "/dev/shm", 0);
    std::signal(SIGXFSZ, SIG_IGN);  // a full disk is told to who writes
    int wrong = 0;
    for (const std::uint64_t end = seed + static_cast<std::uint64_t>(plays); seed < end; ++seed) {
        engine::log::Capture log;
        engine::log::setInfoEnabled(false);
        const int failures = engine::log::failureCount();
        std::vector<std::string> faults = Play(seed, options).run();
        if (engine::log::failureCount() > failures) faults.push_back("the game has logged a failure");
        wrong += !faults.empty();
        for (const std::string& fault : faults) std::cout << engine::join("seed ", seed, ", ", fault) << std::endl;
    }
    std::cout << engine::join(plays, " plays, ", wrong, " with faults\n");
    return wrong > 0;
}
