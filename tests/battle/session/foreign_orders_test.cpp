// The other player's program may be anybody's: what a changed one can reach, and that no honest one is refused.
#include <gtest/gtest.h>

#include "battle/model/FieldGeometry.h"
#include "battle/model/HostServerGameManager.h"
#include "battle/session/PlayerOrders.h"
#include "names/UnitClass.h"
#include "profile/Decks.h"
#include "support/PeerMessages.h"

namespace {

std::string times(int count, std::string_view part, std::string_view between) {
    std::string all(part);
    while (--count > 0) (all += between) += part;
    return all;
}

// A plays the host, b the guest, whose program may say anything.
class ForeignOrders : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_TRUE(online.until([&] { return online.isFighting(); }));
        guest = &*online.a.battle->host()->GetKingdom(online.b.battle->GetClientID());
    }
    void wait(float seconds) {
        online.until([] { return false; }, seconds);
    }
    // How many teams come of what the guest orders.
    int teamsOf(std::string_view messages) {
        const int before = guest->TeamCount;
        sendMessages(online, messages);
        wait(0.2f);
        return guest->TeamCount - before;
    }

    OnlineBattle online{1, 2};
    ServerKingdom* guest = nullptr;
};

TEST_F(ForeignOrders, BringNobodyWhomNoScreenCouldSend) {
    EXPECT_EQ(teamsOf(times(30, "1 5 ME 0 1 2 1 -4.5 0 0", "\n")), 0) << "at the host's castle";
    const auto expect = [&](int teams, std::string_view order) { EXPECT_EQ(teamsOf(order), teams) << order; };
    expect(0, "1 5 ME 0 1 2 1 -2.25 0.5 0");  // behind the host's wall
    expect(0, "1 5 ME 0 1 2 1 6.3 0.5 0");    // off the field
    expect(0, "1 5 ME 0 1 2 1 2 2.8 0");
    expect(0, "1 5 ME 0 1 2 3 2 0.5 0");   // stronger than his kingdom
    expect(0, "1 5 ME 0 4 16 1 2 0.5 0");  // not in his deck
    expect(1, "1 5 ME 0 1 2 1 -2.2 0.5 0");
    EXPECT_EQ(teamsOf(times(30, "1 5 ME 0 1 2 1 2 0.5 0", "\n")), 3) << "on credit, once";

    wait(20);
    online.a.battle->host()->GetEnemyKingdom(guest->ClientID)->GetWallPillar().IBattleObjectInjure({.Power = 50'000});
    expect(0, "1 5 ME 0 1 2 1 -4.25 0.5 0");
    expect(1, "1 5 ME 0 1 2 1 -4.15 0.5 0");
}

TEST_F(ForeignOrders, RaiseNoKingdomBeforeItsTime) {
    wait(10);
    sendMessages(online, times(3, "1 8 ME", "\n"));
    wait(0.2f);
    EXPECT_EQ(guest->Level, 1);
}

TEST(ForeignOrder, StartsNoClockBeforeBothAreReady) {
    OnlineBattle online{1, 2};
    const auto guest = [&]() -> ServerKingdom* {
        if (!online.a.battle || !online.b.battle || !online.a.battle->host()) return nullptr;
        return online.a.battle->host()->GetKingdom(online.b.battle->GetClientID());
    };
    ASSERT_TRUE(online.until(guest));
    sendMessages(online, "1 2 ME");
    online.until([] { return false; }, 0.2f);
    EXPECT_FALSE(guest()->StaminaManager.Running);
}

// A whole picture of the battle is long, and the service has no patience with a host who says too much.
TEST_F(ForeignOrders, GetOneSnapshotASecond) {
    int snapshots = 0;
    online.network.onCall = [&](int, const std::string&, const std::vector<std::string>& arguments) {
        snapshots += arguments[0].starts_with("2 ");
    };
    for (int i = 0; i < 100; ++i) {
        sendMessages(online, "4 ME\n4 ME");
        wait(0.02f);
    }
    EXPECT_EQ(snapshots, 2);
}

// ---- what a host tells ----

// His battle is his to decide, but a crowd of teams or names would bring the other device to a stand.
TEST(ForeignNews, OfMoreThanABattleHoldsEndIt) {
    const auto group = [](std::string_view commands) { return engine::join("g3 {\"F\":300,\"C\":[", commands, "]}"); };
    const std::string team = R"({"C":42,"P":["ME","0","7","1","2","1","0","0","0"]})";
    const std::string life = team + R"(,{"C":37,"P":["ME","7"]})";
    std::string names;
    for (int i = 0; i < 101; ++i) names += engine::join(i ? "," : "", R"({"C":13,"P":["x)", i, R"("]})");
    struct {
        const char* what;
        std::string group;
        int most;        // such groups that a battle can have
        float wait = 0;  // seconds between them
    } const cases[] = {
        {"at once", group(times(20, team, ",")), 0},
        {"alive", group(times(15, team, ",")), 10, 4},
        {"in a moment", group(times(15, life, ",")), 4},
        {"names", group(names), 0, 2},
        {"arrows", group(times(100, R"({"C":53,"P":["ME","7","0","1","1","1","0"]})", ",")), 2},
    };
    for (const auto& [what, group, most, wait] : cases) {
        OnlineBattle other{1, 2};
        ASSERT_TRUE(other.until([&] { return other.isFighting(); }));
        const auto& won = other.b.screen.wonByDisconnection;
        for (int i = 0; i <= most; ++i) {
            EXPECT_FALSE(won) << what;
            sendMessages(other, group);
            other.until([] { return false; }, 0.04f + wait);
        }
        EXPECT_EQ(won, true) << what;
    }
}

// ---- honest players ----

// Takes all that his screen lets him have: the farthest place, as soon as he can pay, and every crown.
class Eager {
public:
    explicit Eager(std::uint64_t seed) : dice_(seed) {}

    static std::array<CharacterSoldierKind, 5> someDeck(engine::Random& dice) {
        std::array<CharacterSoldierKind, 5> deck;
        for (CharacterSoldierKind& card : deck) {
            const UnitClass* unit = nullptr;
            do unit = &unitClass(static_cast<SOLDIER_CLASS>(dice.below(0, engine::enumCount<SOLDIER_CLASS>)));
            while (!unit->isCard());
            card = {unit->Race, unit->Class};
        }
        return deck;
    }

    void play(TestDevice& device) {
        engine::World::Use use(device.world);
        GameManagerController& battle = *device.battle;
        if (untilNext_-- > 0 || battle.IsCompleteBattle) return;
        if (upgradeKingdom(battle)) return;
        const FieldGeometry& field = FieldGeometry::get();
        const float farthest = battle.Sides.enemy()->HasWall ? field.MaxLimitPos : field.MaxCastleLimitPos;
        const CharacterSoldierKind& card = battle.Sides.home()->Deck[static_cast<std::size_t>(dice_.below(0, 5))];
        const engine::Vec2 place{dice_.chance(50) ? farthest : field.BoxField.min.x,
                                 dice_.chance(50) ? field.BoxField.min.y : field.BoxField.max.y};
        if (!deployArmy(battle, card.SoldierRace, card.SoldierClass, place)) return;
        ++orders;
        if (dice_.chance(20)) untilNext_ = dice_.below(0, 1500);  // he saves for a heap of them
    }
    int orders = 0;

private:
    engine::Random dice_;
    int untilNext_ = 0;  // steps
};

TEST(HonestOrders, AreNeverRefusedHoweverBadTheLine) {
    engine::Random dice(7);
    int orders = 0;
    for (int battle = 0; battle < 8; ++battle) {
        OnlineBattle online(1, 2, [&] { PLAYER_SCENE_DATA::SLOTS = Eager::someDeck(dice); });
        online.network.delay = dice.real(0.025f, 0.25f);
        Eager a(dice.below(0, 1000)), b(dice.below(0, 1000));
        ASSERT_TRUE(online.until([&] { return online.isFighting(); }));
        int untilChange = 0;  // steps
        online.until(
            [&] {
                if (untilChange-- <= 0) {
                    online.isCut = !online.isCut;
                    untilChange = online.isCut ? dice.below(0, 475) : dice.below(0, 1000);
                }
                a.play(online.a);
                b.play(online.b);
                return online.a.battle->IsCompleteBattle && online.b.battle->IsCompleteBattle;
            },
            600);
        orders += a.orders + b.orders;
        EXPECT_EQ(online.log.count("left out"), 0);
        EXPECT_EQ(online.log.count("can hold"), 0);
    }
    EXPECT_GT(orders, 200);
}

}  // namespace
