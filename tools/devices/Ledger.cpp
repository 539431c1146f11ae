/*
 * Turns a player's data into named numbers and things, and keeps the sum of what his deeds have
 * changed on all devices. Snapshots from before and after a deed go to note, which books the
 * difference; faults holds a device's last snapshot against the sum. Numbers that change together
 * with a new thing are booked under that thing, so the same purchase on two devices is paid once.
 */
#include "tools/devices/Ledger.h"

#include <algorithm>

#include "design/DesignHelper.h"
#include "engine/base/Json.h"

namespace {

// Must be spelled like the names in Possessions::of, or faults would not find them.
constexpr std::string_view kMoney[] = {"gems", "coins", "talent stones", "trophies"};

// One number that goes on growing when the level rises and LevelXP begins again. At level 3 with
// 40 points it is what levels 1 and 2 asked for, plus 40.
std::int64_t experience(const SavedPlayerData& profile) {
    std::int64_t sum = profile.LevelXP;
    for (int level = 1; level < profile.Level; ++level)
        sum += DesignHelper::GetDesignPlayerData(level).NextLevelExpPoint;
    return sum;
}

template <class Books>
std::int64_t count(const Books& books) {
    std::int64_t sum = 0;
    for (const auto& book : books) sum += book.number;
    return sum;
}

}  // namespace

// Every snapshot has the same names, even for numbers that are 0; changes and note rely on it when
// they look up the earlier value with at.
Possessions Possessions::of(const PlayerData& player) {
    const SavedPlayerData& profile = player.PlayerDataFile;
    Possessions all{{{"battles won", profile.TotalWin},
                     {"battles lost", profile.TotalLose},
                     {"trophies", profile.TrophyEXP},
                     {"gems", profile.Money},
                     {"coins", profile.Coin},
                     {"talent stones", profile.TalentStone},
                     {"experience", experience(profile)},
                     {"experience tomes", count(profile.PlayerXpTomeBookRemain)},
                     {"trophy tomes", count(profile.PlayerTrophyTomeBookRemain)}},
                    {}};
    std::int64_t& teams = all.numbers["teams deployed"];
    for (const PlayerUsageUnit& unit : player.UsageUnits) teams += unit.NumberUsage;
    // The set keeps duplicates, so a thing that the player has twice shows up in faults.
    auto have = [&all](const auto&... name) { all.things.insert(engine::join(name...)); };
    for (const CharacterSoldierKind& kind : player.UnlockSoldierKinds) {
        have("card ", kind.SoldierClass);
        for (const TalentTree& tree : player.GetSoldierTalentTreeUnlockables(kind.SoldierClass))
            have("talent ", kind.SoldierClass, ' ', tree[1], tree[2]);
    }
    for (const CharacterSoldierKind& kind : profile.UnlockGoldenSkinTypes) have("golden ", kind.SoldierClass);
    for (const MINI_MAP map : player.UnlockMap) have("map ", map);
    for (const STICKER_SET set : profile.UnlockableStickerSets) have("stickers ", set);
    // The current day is not counted: on day 4 he has the rewards of days 1, 2 and 3.
    for (int day = 1; day < profile.DailyCurrentDay; ++day) have("reward of day ", day);
    for (const AchievementData& achievement : profile.PlayerAchievement)
        for (int star = 1; star <= achievement.CurrentLevel; ++star)
            have("star ", star, " of achievement ", achievement.AchievementID);
    return all;
}

// Begins with a comma because it is put behind the name of a deed; empty if no number has changed.
std::string changes(const Possessions& before, const Possessions& after) {
    std::string all;
    for (const auto& [name, number] : after.numbers)
        if (const std::int64_t change = number - before.numbers.at(name))
            all += engine::join(", ", std::abs(change), ' ', name, change > 0 ? " more" : " less");
    return all;
}

// What he has got on several devices he has paid once.
void Ledger::note(const Possessions& before, const Possessions& after) {
    std::vector<std::string> news;
    // Both sets are sorted, as this needs, and copies count: one before and two after give one new
    // thing.
    std::ranges::set_difference(after.things, before.things, std::back_inserter(news));
    for (const std::string& thing : news)
        if (!total_.things.contains(thing)) total_.things.insert(thing);
    // Without a new thing each change is added. With one, only the first change that isn't 0 is
    // kept: a card bought for 50 gems on one device books -50, and the same card bought on a
    // second one leaves it at -50. If several things are new, the first by name stands for all.
    for (const auto& [name, number] : after.numbers) {
        const std::int64_t change = number - before.numbers.at(name);
        std::int64_t& known = news.empty() ? total_.numbers[name] : costs_[news[0]][name];
        if (news.empty() || known == 0) known += change;
    }
}

std::vector<std::string> Ledger::faults(const Possessions& device) const {
    std::vector<std::string> all;
    auto numbers = total_.numbers;
    for (const auto& [thing, costs] : costs_)
        for (const auto& [name, change] : costs) numbers[name] += change;
    // A poor player with 60 gems may spend 50 on each of two devices for different things. The sum
    // is then -40, and a device that shows 0 is let through. Less than the sum is still a fault.
    auto isDebt = [&](const std::string& name, std::int64_t number) {
        return isPoor_ && number > numbers[name] && std::ranges::count(kMoney, name) > 0;
    };
    for (const auto& [name, number] : device.numbers)
        if (number != numbers[name] && !isDebt(name, number))
            all.push_back(engine::join(number, ' ', name, ", should be ", numbers[name]));
    std::vector<std::string> lost, tooMany;
    std::ranges::set_difference(total_.things, device.things, std::back_inserter(lost));
    // A second copy of a thing lands here too, though the total has the first.
    std::ranges::set_difference(device.things, total_.things, std::back_inserter(tooMany));
    for (const std::string& thing : lost) all.push_back("no " + thing);
    for (const std::string& thing : tooMany) all.push_back(thing + ", once too often");
    return all;
}
