#include "tools/battle/Options.h"

#include <algorithm>
#include <functional>

#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "names/GameSettings.h"
#include "names/UnitClass.h"

namespace {

template <class... Parts>
[[noreturn]] void refuse(const Parts&... parts) {
    throw engine::OptionError(engine::join(parts...));
}

// Puts into `out` what `read` makes of the text.
template <class T>
engine::StartOption::Take into(T& out, std::type_identity_t<std::function<T(const std::string&)>> read) {
    return [&out, read](const std::string& text) {
        out = read(text);
        return true;
    };
}

template <class T>
engine::StartOption::Take numberInto(T& out, T least, T most) {
    return into(out, [=](const std::string& text) {
        const auto value = engine::parseFloat(text);
        if (!value || *value < static_cast<float>(least) || *value > static_cast<float>(most) ||
            *value != static_cast<float>(static_cast<T>(*value)))
            refuse("it is a number from ", least, " to ", most, ", not \"", text, "\"");
        return static_cast<T>(*value);
    });
}

std::string cards() {
    std::string names;
    for (int i = 0; i < engine::enumCount<SOLDIER_CLASS>; ++i) {
        const UnitClass& unit = unitClass(static_cast<SOLDIER_CLASS>(i));
        if (unit.isCard()) names += engine::join(" ", unit.Race, ":", unit.Class);
    }
    return names;
}

CharacterSoldierKind readCard(std::string_view text) {
    std::vector<std::string> parts = engine::split(text, ':');
    const std::string talents = parts.size() == 3 ? parts[2] : "000";
    parts.resize(2);
    auto race = engine::enumFromText<SOLDIER_RACE>(parts[0]);
    auto soldierClass = engine::enumFromText<SOLDIER_CLASS>(parts[1]);
    const bool hasTalents = talents.size() == 3 && talents.find_first_not_of("0123456789") == std::string::npos;
    if (race && soldierClass && hasTalents) {
        const UnitClass& unit = unitClass(*soldierClass);
        CharacterSoldierKind card{*race, *soldierClass};
        card.SetTalentBranchIndices(talents[0] - '0', talents[1] - '0', talents[2] - '0');
        if (unit.isCard() && unit.Race == *race) return card;
    }
    refuse("\"", text, "\" is no card. There are", cards());
}

Deck readDeck(std::string_view text) {
    std::vector<std::string> names = engine::split(text, ',');
    Deck deck;
    if (names.size() != deck.size()) refuse("it takes ", deck.size(), " cards, not ", names.size());
    std::ranges::transform(names, deck.begin(), [](const std::string& name) { return readCard(name); });
    return deck;
}

MINI_MAP readMap(std::string_view text) {
    if (text == "GRASS") return MINI_MAP::HOLLY;
    if (auto map = engine::enumFromText<MINI_MAP>(text)) return *map;
    refuse("it is GRASS, ICE, SMUG or VOLCANO, not \"", text, "\"");
}

std::string deckText(const Deck& deck) {
    std::string text;
    for (const CharacterSoldierKind& card : deck) {
        const auto& [a, b, c] = card.TalentBranchSelectedIndices;
        text += engine::join(text.empty() ? "" : ",", card.SoldierRace, ":", card.SoldierClass, ":", a, b, c);
    }
    return text;
}

}  // namespace

std::string commandLine(const BattleOptions& battle) {
    return engine::join("battle --seed ", battle.seed, " --level ", battle.level, " --deck ", deckText(battle.deck),
                        " --opponent ", battle.opponent ? deckText(*battle.opponent) : "bot", " --map ", battle.map,
                        " --limit ", battle.limit);
}

std::vector<Move> readScript(std::string_view text) {
    std::vector<Move> moves;
    int number = 0;
    for (const std::string& line : engine::split(text, '\n')) {
        ++number;
        std::vector<std::string> words = engine::split(engine::trim(line), ' ');
        std::erase(words, "");
        if (words.empty() || words[0][0] == '#') continue;
        Move move;
        auto time = engine::parseFloat(words[0]);
        words.erase(words.begin());
        if (!words.empty() && words[0] == "away") {
            move.side = Side::AWAY;
            words.erase(words.begin());
        }
        bool isUpgrade = words.size() == 1 && words[0] == "upgrade";
        bool isDeploy = words.size() == 4 && words[0] == "deploy";
        auto x = isDeploy ? engine::parseFloat(words[2]) : 0, y = isDeploy ? engine::parseFloat(words[3]) : 0;
        if (!time || !x || !y || !(isUpgrade || isDeploy))
            refuse("line ", number, " of the script is no move: \"", line,
                   "\". Write \"12.5 deploy HUMAN:SWORDMAN -1.5 0.4\" or \"61 upgrade\", with \"away\" behind the time "
                   "for the other side");
        move.time = *time;
        move.place = {*x, *y};
        if (isDeploy) move.card = readCard(words[1]);
        moves.push_back(move);
    }
    std::ranges::stable_sort(moves, {}, &Move::time);
    return moves;
}

engine::CommandLine Options::line() {
    const auto readScriptFile = [this](const std::string& file) {
        auto text = engine::files::read(file);
        if (!text) refuse("there is no file ", file);
        if (text->starts_with("--")) {
            const std::string first = text->substr(0, text->find('\n'));
            line().take(engine::split(first, ' '));
            text->erase(0, first.size());
            if (text->starts_with("\nends "))
                text->erase(1, text->find('\n', 1) - 1);  // a recorded battle of the tests
        }
        return readScript(*text);
    };
    const auto readOpponent = [](const std::string& text) {
        return text == "bot" ? std::nullopt : std::optional(readDeck(text));
    };
    return {"battle: plays a whole battle without a window, in a moment",
            {{"--seed", "N", "the same seed gives the same battle (1)", battle.seed},
             {"--level", "N", "of both players, 1 to 15 (1)",
              numberInto(battle.level, 1, int{GAME_SETTING::MAX_PLAYER_LEVEL})},
             {"--deck", "CARDS", "five of the home side, such as HUMAN:SWORDMAN,ORC:AXE:012,… (012: talents)",
              into(battle.deck, readDeck)},
             {"--opponent", "WHO", "bot, or five cards (bot)", into(battle.opponent, readOpponent)},
             {"--map", "NAME", "GRASS, ICE, SMUG or VOLCANO (GRASS)", into(battle.map, readMap)},
             {"--script", "FILE",
              "moves, one a line: 12.5 deploy HUMAN:SWORDMAN -1.5 0.4 | 61 upgrade | 70 away deploy …\n"
              "or the game's file lastbattle, which brings its options",
              into(battle.script, readScriptFile)},
             {"--limit", "SECONDS", "of battle time (600)", numberInto(battle.limit, 1.0f, 86400.0f)},
             {"--views", "", "also does what a player would see", battle.isShown},
             {"--log", "FILE", "every command, a line of JSON each", log},
             {"--record", "DIR", "the records of the battle, as the game saves them", record},
             {"--soak", "N", "plays N random battles and counts faults", soak},
             {"--compare", "", "plays nothing, but names the first command in which two files of --log differ",
              isComparing},
             {"", "A B", "those files", compared}}};
}
