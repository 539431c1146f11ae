// What a saved or sent record does not name in its FIELDS is lost on the way.
#include <gtest/gtest.h>

#include <set>

#include "battle/protocol/Command.h"
#include "online/wire/PlayTexts.h"
#include "online/wire/Requests.h"
#include "profile/SavedBattle.h"
#include "profile/SavedPlayerData.h"

#if __has_builtin(__builtin_dump_struct)

namespace {

// The compiler tells the members of a class one by one: indent, type, name, value. Those of the class itself have the
// first indent.
struct OwnMembers {
    std::set<std::string>& names;
    template <class... Value>
    void operator()(const char*, const char* indent, const char*, const char* name, Value...) const {
        if (std::string_view(indent) == "  ") names.insert(name);
    }
    template <class... Other>
    void operator()(Other...) const {}
};

template <class T>
struct ElementOf {
    using Type = T;
};
template <class T>
struct ElementOf<std::vector<T>> : ElementOf<T> {};
template <class T, std::size_t N>
struct ElementOf<std::array<T, N>> : ElementOf<T> {};

template <class T>
void expectWhole() {
    T record{};
    std::set<std::string> members;
    __builtin_dump_struct(&record, OwnMembers{members});
    auto visit = [&]<class Member>(std::string_view name, const Member&) {
        members.erase(std::string(name.substr(0, name.find('.'))));
        using Element = typename ElementOf<Member>::Type;
        if constexpr (engine::Record<Element>) expectWhole<Element>();
    };
    T::visitFields(std::as_const(record), visit);
    if constexpr (std::same_as<T, KingdomJoin>)  // these stay on their own device
        for (const char* name : {"IsComputer", "IsFromElsewhere"}) members.erase(name);
    for (const std::string& member : members) ADD_FAILURE() << engine::className<T>() << " forgets " << member;
}
template <class... Records>
void expectAllWhole(const std::variant<Records...>* = nullptr) {
    (expectWhole<Records>(), ...);
}

}  // namespace

TEST(Records, ForgetNoField) {
    expectWhole<SavedPlayerData>();
    expectWhole<SavedPlayerStuffData>();
    expectWhole<PlayerDecks>();
    expectWhole<SavedBattleData>();
    expectWhole<SavedBattleResultData>();
    expectAllWhole(static_cast<const AnyCommand*>(nullptr));
    using namespace online;
    expectAllWhole<PlayRequest, PlayNotice, HealthAnswer, ConfigAnswer, SessionRequest, SessionAnswer,
                   CredentialRequest, CredentialAnswer, IdentityRequest, KeyRequest, EventsRequest, ErrorAnswer,
                   PlayerDatabaseNode>();
}

#endif
