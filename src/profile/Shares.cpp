#include "profile/Shares.h"

#include <algorithm>
#include <limits>
#include <tuple>

#include "design/DesignHelper.h"
#include "profile/PlayerData.h"

namespace {

using Sums = decltype(Share::Sums);

auto numbersOf(auto& profile) {
    return std::tie(profile.TrophyEXP, profile.Money, profile.Coin, profile.TalentStone, profile.TotalWin,
                    profile.TotalLose);
}

int experienceBefore(int level) {
    int sum = 0;
    level = std::min(level, GAME_SETTING::MAX_PLAYER_LEVEL);
    while (--level > 0) sum += DesignHelper::GetDesignPlayerData(level).NextLevelExpPoint;
    return sum;
}

Sums sumsOf(const SavedPlayerData& profile) {
    Sums sums = std::apply([](auto... number) { return Sums{number...}; }, numbersOf(profile));
    sums.back() = experienceBefore(profile.Level) + profile.LevelXP;
    return sums;
}

// Experience that is enough for another level raises it with the next battle.
void addUp(SavedPlayerData& profile) {
    std::size_t i = 0;
    auto add = [&]<class T>(T& number, std::int64_t without = 0) {
        std::int64_t sum = -without;
        for (const Share& share : profile.Shares) sum += share.Sums[i];
        number = static_cast<T>(std::clamp<std::int64_t>(sum, 0, std::numeric_limits<int>::max()));
        ++i;
    };
    std::apply([&add](auto&... number) { (add(number), ...); }, numbersOf(profile));
    add(profile.LevelXP, experienceBefore(profile.Level));
}

}  // namespace

Share& shareOf(Shares& all, const std::string& source) {
    const auto found = std::ranges::find(all, source, &Share::Source);
    return found != all.end() ? *found : all.emplace_back(source);
}

bool contains(const Shares& all, const Shares& shares) {
    return std::ranges::all_of(shares, [&all](const Share& wanted) {
        const auto found = std::ranges::find(all, wanted.Source, &Share::Source);
        return found != all.end() && found->Number >= wanted.Number;
    });
}

void settle(SavedPlayerData& profile, const std::string& source) {
    Sums rest = sumsOf(profile);
    for (const Share& share : profile.Shares)
        for (std::size_t i = 0; share.Source != source && i < rest.size(); ++i) rest[i] -= share.Sums[i];
    shareOf(profile.Shares, source).Sums = rest;
}

void join(SavedPlayerData& profile, const Shares& shares, const std::string& ownSource) {
    for (const Share& share : shares) {
        Share& other = shareOf(profile.Shares, share.Source);
        const bool isNewer = share.Source == ownSource
                                 ? share.Number >= other.Number
                                 : std::tie(share.Number, share.Sums) > std::tie(other.Number, other.Sums);
        if (isNewer) other = share;
    }
    addUp(profile);
}

void once(const std::string& thing, int number, const std::function<void()>& change) {
    SavedPlayerData& profile = PlayerData::Instance->PlayerDataFile;
    const Sums before = sumsOf(profile);
    change();
    if (profile.Shares.empty()) return;  // there is no copy yet that another device could have
    Share& share = shareOf(profile.Shares, thing);
    const Sums now = sumsOf(profile);
    for (std::size_t i = 0; i < now.size(); ++i) share.Sums[i] += now[i] - before[i];
    share.Number = number;
}
