#include "profile/OwnChanges.h"

#include <algorithm>
#include <tuple>

#include "engine/base/Json.h"

namespace {

// Of these each device has won and spent its own part. Of other numbers and times the greater one holds.
constexpr std::string_view kSums[] = {"TrophyEXP", "Money",     "Coin",        "TalentStone",
                                      "TotalWin",  "TotalLose", "NumberUsage", "TotalPlayedTimeTicks"};

template <class T>
bool isSame(const T& a, const T& b) {
    return engine::json::toText(a) == engine::json::toText(b);
}

template <class T>
void join(std::string_view name, const T& before, const T& own, T& other);

template <class Record>
void joinFields(const Record& before, const Record& own, Record& other) {
    std::vector<const void*> was, is;
    auto look = [](std::vector<const void*>& at) {
        return [&at](std::string_view, const auto& field) { at.push_back(&field); };
    };
    auto first = look(was), second = look(is);
    Record::visitFields(before, first);
    Record::visitFields(own, second);
    std::size_t i = 0;
    auto visit = [&]<class T>(std::string_view name, T& field) {
        join(name, *static_cast<const T*>(was[i]), *static_cast<const T*>(is[i]), field);
        ++i;
    };
    Record::visitFields(other, visit);
}

template <class T>
void join(std::string_view name, const T& before, const T& own, T& other) {
    if (isSame(own, before)) return;
    constexpr bool isText = std::is_same_v<T, std::string>;
    if (isText || isSame(other, before)) {
        other = own;
    } else if constexpr (std::is_integral_v<T>) {
        const auto sum =
            static_cast<std::int64_t>(other) + static_cast<std::int64_t>(own) - static_cast<std::int64_t>(before);
        const bool isSum = std::ranges::find(kSums, name) != std::end(kSums);
        other = isSum ? static_cast<T>(std::max<std::int64_t>(sum, 0)) : std::max(own, other);
    } else if constexpr (std::is_same_v<T, engine::DateTime>) {
        other = std::max(own, other);
    } else if constexpr (requires { std::tuple_size<T>::value; }) {
        for (std::size_t i = 0; i < own.size(); ++i) join(name, before[i], own[i], other[i]);
    } else if constexpr (!isText && requires { other.push_back(own[0]); }) {
        const std::size_t both = std::min({before.size(), own.size(), other.size()});
        if constexpr (engine::Record<typename T::value_type>)
            for (std::size_t i = 0; i < both; ++i) joinFields(before[i], own[i], other[i]);
        if (own.size() > before.size())
            other.insert(other.end(), own.begin() + static_cast<std::ptrdiff_t>(before.size()), own.end());
    } else {
        other = own;
    }
}

}  // namespace

void addOwnChanges(const Kingdom& before, const Kingdom& own, Kingdom& other) {
    const SavedPlayerData there = other.profile;
    joinFields(before.profile, own.profile, other.profile);
    joinFields(before.decks, own.decks, other.decks);
    // Experience counts within its level.
    const SavedPlayerData& further =
        std::tie(own.profile.Level, own.profile.LevelXP) > std::tie(there.Level, there.LevelXP) ? own.profile : there;
    other.profile.Level = further.Level;
    other.profile.LevelXP = further.LevelXP;
    other.profile.Design_Data = further.Design_Data;
}
