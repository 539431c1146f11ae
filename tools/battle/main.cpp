// Plays battles without a window; see Options.cpp for what it takes.
#include <fstream>
#include <iostream>

#include "battle/protocol/CommandText.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "names/UnitClass.h"
#include "profile/GameDataHelper.h"
#include "tools/battle/CompareLogs.h"
#include "tools/battle/Options.h"

namespace {

// Writes one JSON object per line, such as {"t":1.5,"f":90,"name":"X","command":...}, where
// appendJson adds the command to the same string before the closing brace.
void writeLine(std::ostream& out, double time, std::uint32_t frame, const Command& command) {
    std::string line = engine::join("{\"t\":", time, ",\"f\":", frame, ",\"name\":\"", command.id(), "\",\"command\":");
    appendJson(line, command);
    out << line << "}\n";
}

// The folder has to exist before the files go into it; the first step that fails ends the chain,
// and the later ones are not tried.
bool saveRecords(const BattleReport& report, const engine::files::Path& folder) {
    return engine::files::makeFolder(folder) &&
           SaveGameHelper::SaveGame(report.commands, folder / GameDataHelper::DATA_COMMAND_SAVE_NAME,
                                    PACKING::COMPRESSED) &&
           SaveGameHelper::SaveGame(report.result, folder / GameDataHelper::DATA_BATTLE_RESULT_SAVE_NAME);
}

// Random battles, every second one against the computer opponent. Titans grow stronger with every pair, so one that has
// no winner after an hour stands still.
int soak(const Options& options) {
    // One stream of dice serves all battles, so battle 7 depends on the draws for the six before
    // it and on the seed of the command line.
    engine::Random dice(options.battle.seed);
    int failures = 0, stuck = 0, endless = 0, undecided = 0;
    for (int i = 0; i < options.soak; ++i) {
        BattleOptions battle = randomBattle(options.battle, dice);
        battle.seed += static_cast<std::uint64_t>(i);
        battle.limit = 3600;
        battle.isWritten = false;
        if (i % 2 == 0) battle.opponent.reset();
        BattleReport report = runBattle(battle);
        failures += report.failures;
        // A bool adds 0 or 1, so stuck and undecided count battles, while endless adds up teams
        // and may grow by more than one per battle.
        stuck += report.isBotStuck;
        endless += report.endlessTeams;
        undecided += report.winner == "none";
        if (report.failures || report.isBotStuck || report.endlessTeams || report.winner == "none")
            std::cerr << engine::join("battle ", i, ", seed ", battle.seed, ": ", report.failures, " failures, ",
                                      report.isBotStuck ? "a stuck opponent, " : "", report.endlessTeams,
                                      " endless teams, winner ", report.winner, " after ", report.seconds, " s\n  ",
                                      commandLine(battle), "\n");
    }
    std::cout << engine::join("{\"battles\":", options.soak, ",\"failures\":", failures, ",\"stuck\":", stuck,
                              ",\"endless_teams\":", endless, ",\"undecided\":", undecided, "}\n");
    // Just the failures decide the exit status. Stuck, endless and undecided battles are reported
    // but still end with 0.
    return failures > 0;
}

int play(const Options& options) {
    std::ofstream file;
    // Without --log this stays an empty function. Otherwise it refers to the file above, which has
    // to live until runBattle returns.
    CommandLog log;
    if (!options.log.empty()) {
        file.open(options.log);
        if (!file) throw engine::OptionError("--log: cannot write " + options.log);
        log = [&file](double time, std::uint32_t frame, const Command& command) {
            writeLine(file, time, frame, command);
        };
    }
    BattleReport report = runBattle(options.battle, log);
    // Saving comes before the report is printed, so a folder that cannot be written ends with the
    // error and no report line.
    if (!options.record.empty() && !saveRecords(report, options.record))
        throw engine::OptionError("--record: cannot write to " + options.record);
    std::cout << report.text() << '\n';
    return report.failures > 0;
}

// Returns 0 for equal logs and 1 for different ones; a missing file throws and so ends with 2.
int compare(const std::vector<std::string>& files) {
    if (files.size() != 2) throw engine::OptionError("--compare takes two files");
    std::ifstream a(files[0]), b(files[1]);
    // std::tie makes pairs of references, since streams cannot be copied.
    for (const auto& [file, name] : {std::tie(a, files[0]), std::tie(b, files[1])})
        if (!file) throw engine::OptionError("there is no file " + name);
    const std::string difference = firstDifference(a, b);
    std::cout << (difference.empty() ? "equal" : difference) << '\n';
    return !difference.empty();
}

}  // namespace

int main(int count, char** arguments) try {
    engine::log::setInfoEnabled(false);
    Options options;
    engine::CommandLine line = options.line();
    if (!line.read(count, arguments)) return line.status();
    if (options.isComparing) return compare(options.compared);
    // Words gathered in compared mean something only while comparing; otherwise the first one is
    // refused as an unknown option.
    if (!options.compared.empty()) throw engine::OptionError("there is no option " + options.compared[0]);
    if (options.soak > 0) return soak(options);
    return play(options);
} catch (const engine::OptionError& error) {
    std::cerr << "battle: " << error.what() << '\n';
    return 2;
}
