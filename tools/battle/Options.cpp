#include "tools/battle/Options.h"

#include <algorithm>

#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "names/GameSettings.h"
#include "names/UnitClass.h"

namespace {

constexpr std::string_view kUsage =
    "\n"
    "  --seed N          the same seed gives the same battle (1)\n"
    "  --level N         of both players, 1 to 15 (1)\n"
    "  --deck CARDS      five of the home side, such as HUMAN:SWORDMAN,ORC:AXE:012,… (012: talents)\n"
    "  --opponent WHO    bot, or five cards (bot)\n"
    "  --map NAME        GRASS, ICE, SMUG or VOLCANO (GRASS)\n"
    "  --script FILE     moves, one a line: 12.5 deploy HUMAN:SWORDMAN -1.5 0.4 | 61 upgrade | 70 away deploy …\n"
    "                    or the game's file lastbattle, which brings its options\n"
    "  --limit SECONDS   of battle time (600)\n"
    "  --views on        also does what a player would see (off)\n"
    "  --log FILE        every command, a line of JSON each\n"
    "  --record DIR      the records of the battle, as the game saves them\n"
    "  --soak N          plays N random battles and counts faults";

template <class... Parts>
[[noreturn]] void refuse(const Parts&... parts) {
    throw OptionError(engine::join(parts...));
}

template <class T>
T numberWithin(std::string_view what, std::string_view text, std::optional<T> value, T least, T most) {
    if (!value || *value < least || *value > most)
        refuse(what, " is a number from ", least, " to ", most, ", not \"", text, "\"");
    return *value;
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

Deck readDeck(std::string_view option, std::string_view text) {
    std::vector<std::string> names = engine::split(text, ',');
    Deck deck;
    if (names.size() != deck.size()) refuse(option, " takes ", deck.size(), " cards, not ", names.size());
    std::ranges::transform(names, deck.begin(), [](const std::string& name) { return readCard(name); });
    return deck;
}

MINI_MAP readMap(std::string_view text) {
    if (text == "GRASS") return MINI_MAP::HOLLY;
    if (auto map = engine::enumFromText<MINI_MAP>(text)) return *map;
    refuse("--map is GRASS, ICE, SMUG or VOLCANO, not \"", text, "\"");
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

std::string_view usage() { return kUsage.substr(1); }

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

Options readOptions(int count, char** arguments) {
    Options options;
    std::vector<std::string> words(arguments + 1, arguments + count);
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::string name = words[i];
        if (name == "--help") {
            options.isHelpWanted = true;
            return options;
        }
        constexpr std::string_view kNames[] = {"--seed",  "--level", "--deck", "--opponent", "--map", "--script",
                                               "--limit", "--views", "--log",  "--record",   "--soak"};
        if (std::ranges::find(kNames, name) == std::end(kNames)) refuse("there is no option ", name, kUsage);
        if (++i == words.size()) refuse(name, " needs a value", kUsage);
        const std::string value = words[i];
        if (name == "--seed")
            options.battle.seed =
                static_cast<std::uint64_t>(numberWithin(name, value, engine::parseInt(value), 0, 2147483647));
        else if (name == "--level")
            options.battle.level =
                numberWithin(name, value, engine::parseInt(value), 1, int{GAME_SETTING::MAX_PLAYER_LEVEL});
        else if (name == "--deck")
            options.battle.deck = readDeck(name, value);
        else if (name == "--opponent")
            options.battle.opponent = value == "bot" ? std::nullopt : std::optional(readDeck(name, value));
        else if (name == "--map")
            options.battle.map = readMap(value);
        else if (name == "--script") {
            auto text = engine::files::read(value);
            if (!text) refuse("--script: there is no file ", value);
            if (text->starts_with("--")) {
                const std::string first = text->substr(0, text->find('\n'));
                const std::vector<std::string> own = engine::split(first, ' ');
                words.insert(words.begin() + static_cast<std::ptrdiff_t>(i) + 1, own.begin(), own.end());
                text->erase(0, first.size());
            }
            options.battle.script = readScript(*text);
        } else if (name == "--limit")
            options.battle.limit = numberWithin(name, value, engine::parseFloat(value), 1.0f, 86400.0f);
        else if (name == "--views") {
            if (value != "on" && value != "off") refuse("--views is on or off, not \"", value, "\"");
            options.battle.isShown = value == "on";
        } else if (name == "--log")
            options.log = value;
        else if (name == "--record")
            options.record = value;
        else
            options.soak = numberWithin(name, value, engine::parseInt(value), 1, 1000000);
    }
    return options;
}
