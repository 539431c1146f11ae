// Two devices meet, choose a host and see the same battle, whatever one of them says.
#include <gtest/gtest.h>

#include "battle/model/HostServerGameManager.h"
#include "battle/session/NetworkServerController.h"
#include "battle/session/OnlineBattle.h"
#include "battle/session/PipeCommandController.h"
#include "battle/session/PlayerOrders.h"
#include "engine/base/Log.h"
#include "engine/scene/Screen.h"
#include "profile/PlayerData.h"
#include "services/DeviceUtil.h"

namespace {

// The commands a battle has recorded as text, one line for each group. The numbers are written
// with the VISIBLE digits, so two devices are compared in what can be seen and not in the last
// bits of a float.
std::string record(const GameManagerController& battle) {
    std::string all;
    const CommandRecord& record = battle.PipeCommand_GC->Record;
    for (const auto& group : record.groups())
        all += PipeCommand{group.frameIndex, record.commandsOf(group)}.ExportToNetWorkData(Digits::VISIBLE) + "\n";
    return all;
}

// The parameter holds the pings of the two devices, a first.
class OnlineBattleTest : public testing::TestWithParam<std::pair<int, int>> {};

TEST_P(OnlineBattleTest, OneDeviceHostsAndBothSeeTheSame) {
    OnlineBattle online(GetParam().first, GetParam().second);
    ASSERT_TRUE(online.until([&] { return online.isFighting(); }));
    GameManagerController &a = *online.a.battle, &b = *online.b.battle;
    // Just one may host, also when the pings are equal.
    EXPECT_NE(a.GetIsHost(), b.GetIsHost());
    EXPECT_EQ(a.Sides.home()->ClientID, b.Sides.enemy()->ClientID);
    EXPECT_EQ(b.Sides.home()->ClientID, a.Sides.enemy()->ClientID);
    EXPECT_EQ(a.Sides.enemy()->Name, "Guest") << "who has no name";

    // The roles are asked for and not assumed from the pings, so the rest holds for whichever
    // device was chosen.
    GameManagerController& guest = a.GetIsHost() ? b : a;
    GameManagerController& host = a.GetIsHost() ? a : b;
    {
        // The order has to be given with the guest's world as the current one. The scope ends
        // before the worlds are stepped again.
        engine::World::Use use(guest.world());
        EXPECT_TRUE(deployArmy(guest, SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN, {-2, 0.5f}));
    }
    // This is the host's model of the guest's kingdom, so a third team in it shows that the order
    // has crossed the network and been accepted.
    const ServerKingdom& kingdom = *host.host()->GetKingdom(guest.GetClientID());
    ASSERT_TRUE(online.until([&] { return kingdom.TeamSoldiers.size() == 3; }));
    EXPECT_FLOAT_EQ(kingdom.TeamSoldiers[2]->Position.x, 2);  // the guest's left is the host's right
    ASSERT_TRUE(online.until([&] { return kingdom.TeamSoldiers[2]->State == TEAM_STATE::MARCHING; }));

    Sticker sticker{STICKER_SET::QUEEN, "wave"};
    a.SendPlayerSticker(sticker);
    // A sticker has one second to arrive, not the usual 60.
    EXPECT_TRUE(online.until([&] { return online.b.screen.enemySticker == sticker; }, 1));

    online.until([] { return false; }, 5);
    // The guest lags a little; what both have heard is the same to the byte.
    std::string hosts = record(host), guests = record(guest);
    // The last 1000 bytes of the shorter record are not compared, because the devices need not
    // have got equally far. With 9000 and 8600 bytes, the first 7600 must agree.
    std::size_t common = std::min(hosts.size(), guests.size()) - 1000;
    EXPECT_GT(common, 1000u);
    EXPECT_EQ(hosts.substr(0, common), guests.substr(0, common));
    EXPECT_EQ(online.log.count("left out"), 0);
}

// Either device has the better ping once, and once neither has.
INSTANTIATE_TEST_SUITE_P(Pings, OnlineBattleTest,
                         testing::Values(std::pair(80, 95), std::pair(95, 80), std::pair(1, 1)));

TEST(OnlineBattle, EachMeetsTheOtherAsHePresentsHimself) {
    const TalentTree talents{0, 1, 0};
    OnlineBattle online(80, 95, [&] {
        // Runs once in the world of each device, before its battle starts, so both players present
        // the same data and one loop can check both directions. The values are set after
        // LoadPlayerData(), so that loading can't replace them.
        PlayerData& player = engine::World::current().create("PlayerData").add<PlayerData>();
        player.LoadPlayerData();
        player.PlayerDataFile.PlayerName = "Ada the First";
        player.PlayerDataFile.WinnerAnnouncer = "For the crown!";
        player.PlayerDataFile.TrophyEXP = 70;
        player.ChangeDataSoldierTalentBranchIndices(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN, talents);
    });
    ASSERT_TRUE(online.until([&] { return online.isFighting(); }));
    for (const TestDevice* device : {&online.a, &online.b}) {
        const BattleSide& other = *device->battle->Sides.enemy();
        EXPECT_EQ(other.Name, "Ada the First");
        EXPECT_EQ(other.Announce, "For the crown!");
        EXPECT_EQ(other.TrophyScore, 70);
        EXPECT_EQ(other.card(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN)->TalentBranchSelectedIndices, talents);
    }
}

TEST(OnlineBattle, IsPraisedOnceWhenItHasLastedAMinute) {
    OnlineBattle online;
    ASSERT_TRUE(online.until([&] { return online.isFighting(); }));
    // A condition that never holds makes until() simply step both worlds for the whole time, here
    // 59 seconds.
    online.until([] { return false; }, 59);
    EXPECT_EQ(online.a.service.praises + online.b.service.praises, 0);
    // Now 64 seconds have passed. The praises are counted only after the battle has also been
    // broken off, so one for the minute and another for the end would show up as 2.
    online.until([] { return false; }, 5);
    online.a.service.disconnect();
    online.until([] { return false; }, 1);
    EXPECT_EQ(std::pair(online.a.service.praises, online.b.service.praises), std::pair(1, 1));
}

// The opponent leaves, or keeps his seat and never gets ready, or leaves from the versus screen. He
// may be a friend: then the computer is no better an opponent than anybody.
TEST(OnlineBattle, TheSearchGoesOnWhenNoBattleComesOfItAndEndsWithTheComputer) {
    enum Way { LEAVES, HOLDS, LEAVES_LATE };
    // Three ways of failing, each with and without a meeting word and with and without a third
    // player: twelve searches, each on a network of its own.
    for (const Way way : {LEAVES, HOLDS, LEAVES_LATE})
        for (const auto& [word, doesAnotherCome] :
             {std::pair{"", false}, {"", true}, {"castle", false}, {"castle", true}}) {
            SCOPED_TRACE(testing::Message() << way << " " << word << " " << doesAnotherCome);
            OnlineBattle online;
            TestDevice &a = online.a, &b = online.b;
            // This is still in time: connecting has only posted its notices, and neither world has
            // made a step yet.
            for (TestDevice* device : {&a, &b}) device->manager->Search_GC->Settings.MeetingWord = word;
            // Replaces what runs when b's battle is created. A paused game never gets ready, yet b
            // keeps its place in the room.
            if (way == HOLDS) b.addViews = [&] { b.battle->IsPausedEntireGame = true; };
            // LEAVES and HOLDS go on as soon as a is set up; LEAVES_LATE waits until both battles
            // have begun.
            ASSERT_TRUE(online.until([&] {
                return a.battle && b.battle && a.battle->IsSetUp &&
                       (way != LEAVES_LATE || (a.battle->Pace.hasBegun() && b.battle->Pace.hasBegun()));
            }));
            if (way != HOLDS) b.service.disconnect();
            const double begin = a.world.time();
            // The third player, who comes only in half of the cases. He is declared after the
            // network and so goes before it.
            std::optional<TestDevice> c;
            // True once a has a battle that can be played. Against a player the clocks of both a
            // and c must run, so the failed battle with b doesn't count; against the computer it
            // is enough that the battle is set up. Between two battles there is none, and the
            // pointer is null.
            auto isFighting = [&] {
                if (!a.battle) return false;
                return a.battle->kind().isOnline() ? c && c->battle && a.battle->Pace.BattleTimeManager.Running &&
                                                         c->battle->Pace.BattleTimeManager.Running
                                                   : a.battle->IsSetUp;
            };
            // Steps by hand and not with until(), because b must stand still from here on while a
            // goes on searching. The limit is 90 seconds of a's time; the network has no delay, so
            // nobody has to carry the calls.
            while (!isFighting() && a.world.time() < begin + 90) {
                // c comes only when a no longer counts itself as matched with b. No meeting word
                // is set for him here, yet a is expected to meet him after "castle" too.
                if (doesAnotherCome && !c && !a.manager->Search_GC->isMatched())
                    c.emplace(online.network, 3, 90, nullptr);
                a.world.step();
                if (c) c->world.step();
            }
            // The loop may also have ended because the time was up.
            ASSERT_TRUE(isFighting());
            EXPECT_EQ(a.battle->kind().isOnline(), doesAnotherCome);
            // Tests that the optional is empty, which means that ShowDisconnected() was never
            // called; a stored false would fail here as well.
            EXPECT_FALSE(a.screen.wonByDisconnection) << "he read of it";
        }
}

TEST(OnlineBattle, WhoDoesntKeepToTheRulesIsHeardNoMore) {
    OnlineBattle online;
    ASSERT_TRUE(online.until([&] { return online.isFighting(); }));
    // Without a delay the sticker is already posted to a's world when a gives the other up, and a
    // has made no step in between. So what was sent before must be dropped too.
    online.b.battle->SendPlayerSticker({STICKER_SET::QUEEN, "wave"});  // on its way
    {
        engine::World::Use use(online.a.world);
        online.a.manager->GiveUpOther();
    }
    online.until([] { return false; }, 1);
    EXPECT_EQ(online.a.screen.wonByDisconnection, true);
    EXPECT_TRUE(online.a.screen.enemySticker.AnimNameID.empty());
    // Each of the two takes the other for the one who has gone.
    EXPECT_EQ(online.b.screen.wonByDisconnection, true);
}

// The battle goes on without him for so long.
void callAway(OnlineBattle& online, TestDevice& device, double seconds) {
    TestDevice& other = &device == &online.a ? online.b : online.a;
    // A fixed date, so that the test doesn't depend on the day it runs. The clock is advanced
    // before the pause ends: a device that wakes up must already find the time that has passed.
    // What the other one sends meanwhile waits in the world that stands still.
    device.world.clock().set(engine::DateTime::of(2024, 5, 14));
    device.world.setPaused(true);
    other.world.run(static_cast<float>(seconds));
    device.world.clock().advance(engine::TimeSpan::seconds(seconds));
    device.world.setPaused(false);
}

// Its frames take so long that it can't catch up.
void stumble(OnlineBattle& online, TestDevice& device, double seconds) {
    TestDevice& other = &device == &online.a ? online.b : online.a;
    other.world.run(static_cast<float>(seconds));
    engine::World::Use use(device.world);
    // The clock is left alone here; the device is only told how many steps it has missed. At 0.02
    // seconds a step, 4 seconds would be 200. The count is set with the device's own world as the
    // current one.
    engine::device().leftOut = static_cast<int>(seconds / engine::kStep);
}

TEST(OnlineBattle, BothClocksAgreeAfterOneStoodStill) {
    OnlineBattle online;
    ASSERT_TRUE(online.until([&] { return online.isFighting(); }));
    GameManagerController &a = *online.a.battle, &b = *online.b.battle;
    // Battle time and upgrade cooldown as one vector, so that a single distance() covers both
    // differences.
    auto clocks = [](const GameManagerController& battle) {
        return engine::Vec2{battle.Pace.BattleTimeManager.BattleTime,
                            battle.Sides.home()->UpgradeManager.CooldownUpgrade};
    };
    online.until([] { return false; }, 1);
    // The two need not show the very same time. What counts is that their usual difference is the
    // same again after each standstill.
    const engine::Vec2 before = clocks(a) - clocks(b);
    // Four standstills follow one another in the same battle, so an error that each leaves behind
    // would add up.
    for (TestDevice* device : {&online.a, &online.b})  // the host, and the guest
        for (const auto standStill : {callAway, stumble}) {
            standStill(online, *device, 4);
            // The device that fell behind has one second to catch up.
            online.until([] { return false; }, 1);
            EXPECT_LT(distance(clocks(a) - clocks(b), before), 0.05f);
        }
    // Both can rise at the moment that their crowns show.
    ASSERT_TRUE(online.until([&] { return clocks(a).y <= 0 && clocks(b).y <= 0; }));
    // Leaves the flag up to 0.3 seconds to follow the cooldown on both devices.
    online.until([] { return false; }, 0.3f);
    EXPECT_TRUE(a.Sides.home()->ServerUpgradeAvaible && b.Sides.home()->ServerUpgradeAvaible);
}

// A slow phone still makes its pictures while both names are shown.
TEST(OnlineBattle, BothClocksAgreeAfterOneWasHeldUpBeforeTheFight) {
    for (const bool isHost : {true, false})
        for (const double seconds : {2, 5, 15}) {
            SCOPED_TRACE(testing::Message() << isHost << " " << seconds);
            OnlineBattle online;
            // References to the pointers, because there is no battle yet; they show it as soon as
            // it is created.
            GameManagerController *&a = online.a.battle, *&b = online.b.battle;
            ASSERT_TRUE(online.until([&] { return a && b && a->Pace.hasBegun() && b->Pace.hasBegun(); }));
            // Half a second after both have begun, so that the hold-up falls before the fight.
            online.until([] { return false; }, 0.5f);
            // Picks the device with the wanted role: if isHost is true and a is the guest, both
            // sides of the comparison differ and b is held up.
            stumble(online, isHost == a->GetIsHost() ? online.a : online.b, seconds);
            online.until([] { return false; }, 6);
            GameManagerController& host = a->GetIsHost() ? *a : *b;
            EXPECT_NEAR(a->Pace.BattleTimeManager.BattleTime, b->Pace.BattleTimeManager.BattleTime, 0.2f);
            // What each player sees of his own side is compared with the host's model of that
            // kingdom, for the host himself as well as for the guest.
            for (const GameManagerController* battle : {a, b}) {
                const BattleSide& side = *battle->Sides.home();
                const ServerKingdom& kingdom = *host.host()->GetKingdom(side.ClientID);
                EXPECT_NEAR(side.UpgradeManager.CooldownUpgrade, kingdom.UpgradeManager.CooldownUpgrade, 0.2f);
                EXPECT_NEAR(side.StaminaManager.GetCurrentStamina(), kingdom.StaminaManager.GetCurrentStamina(), 0.3f);
            }
            // Nobody gives an order in this test, so both have spent nothing and must have the
            // same stamina.
            EXPECT_NEAR(a->Sides.home()->StaminaManager.GetCurrentStamina(),
                        b->Sides.home()->StaminaManager.GetCurrentStamina(), 0.2f);
        }
}

TEST(OnlineBattle, ABattleBetweenPlayersNeedsItsNetwork) {
    OnlineBattle online;
    ASSERT_TRUE(online.until([&] { return online.isFighting(); }));
    {
        engine::World::Use use(online.b.world);
        // Set while b's world is the current one, and before the pause, so that b finds no network
        // when it wakes up.
        VornUtil::isNetworkReachable = false;
    }
    callAway(online, online.b, 1);
    // The test makes no step of b's world after the pause, so waking up alone has to end the
    // battle.
    EXPECT_TRUE(online.b.battle->IsCompleteBattle);
}

TEST(OnlineBattle, OnlyPlayersOfNearLevelsMeet) {
    OnlineBattle online;
    PlayerData* player = nullptr;
    {
        engine::World::Use use(online.b.world);
        // Only b gets a PlayerData here; a searches without one. The object belongs to b's world,
        // and the pointer is kept to change the level later.
        player = &online.b.world.create("PlayerData").add<PlayerData>();
        player->PlayerDataFile.Level = 5;
    }
    auto haveMet = [&] { return online.a.battle && online.b.battle; };
    // Fifteen seconds with level 5 must bring no match. Then the level falls to 4 while the search
    // is running, so it has to be read anew and not just at the start.
    EXPECT_FALSE(online.until(haveMet, 15));
    player->PlayerDataFile.Level = 4;
    EXPECT_TRUE(online.until(haveMet));
}

// What a changed or broken program may send. Nothing of it may reach the model or the views.
TEST(OnlineBattle, ForeignAndBrokenMessagesChangeNothing) {
    OnlineBattle online(1, 2);
    ASSERT_TRUE(online.until([&] { return online.isFighting(); }));
    GameManagerController &host = *online.a.battle, &guest = *online.b.battle;
    // The lists below are written for these roles. The pings 1 and 2 make a the host, and the test
    // stops here if that should change.
    ASSERT_TRUE(host.GetIsHost());
    const std::string hostID = host.GetClientID(), guestID = guest.GetClientID();
    // The end of an order to deploy: from the second number on race, class, level, x and y. The
    // entries below change one of them at a time, or the player in front.
    const std::string army = " -1 1 2 1 -2 0.5 0";

    // Numbers need more than a look at their form: 99999999999999999999 doesn't fit into 64 bits,
    // 1e30 is a proper float far off the field, and nan makes every comparison for less or greater
    // false, so a check for being outside the bounds would let it pass.
    const std::vector<std::string> toHost = {
        "",
        "x",
        "99 1",
        "0 77 1",                                        // chooses the roles again
        "2 1 16 " + guestID + " 0 " + hostID + " 2",     // decides the battle
        "3 {\"F\":1,\"C\":[{\"C\":13,\"P\":[\"1\"]}]}",  // plays the host
        "1",
        "1 99 " + guestID,
        "1 16 " + hostID + " 0 " + guestID + " 2",  // a view command as a decision
        "1 5 " + hostID + army,                     // for the other side
        "1 8 " + hostID,
        "1 5 " + guestID + " -1 1 2",              // short
        "1 5 " + guestID + army + " 7",            // long
        "1 5 " + guestID + " -1 1 99 1 -2 0.5 0",  // no such unit
        "1 5 " + guestID + " -1 2 2 1 -2 0.5 0",   // an elf that is a human
        "1 5 " + guestID + " -1 5 32 1 -2 0.5 0",  // a titan
        "1 5 " + guestID + " -1 1 2 999999999 -2 0.5 0",
        "1 5 " + guestID + " -1 1 2 1 1e30 0.5 0",
        "1 5 " + guestID + " -1 1 2 1 nan 0.5 0",
        "1 5 " + guestID + " -1 1 2 99999999999999999999 -2 0.5 0",
        "1 5 " + guestID + " -1000001 1 2 1 2 0.5 0",
        "1 4 " + guestID + " 0",  // when a team has dropped in, the host knows
        "1 1 " + guestID + " Again",
        "1 2 " + guestID,
        "1 3 " + guestID + " 1 False A 0 B 1 0 000000000000000 10 1 2 1 2 1 2 1 2 1 2",
        "4 " + hostID,
    };
    // Some of these aim at the reader itself: 100000 open brackets would exhaust the stack of a
    // parser that recurses without a limit, and the last entry is two million characters long. The
    // text of 401 letters is one longer than the 400 bytes to which an announcement is cut.
    const std::vector<std::string> toGuest = {
        "0 77 1",
        "1 8 " + guestID,
        "3",
        "3 {",
        "3 {\"F\":-5,\"C\":[]}",
        "3 {\"F\":1,\"C\":[{\"C\":54,\"P\":[]}]}",
        "3 {\"F\":1,\"C\":[{\"C\":16,\"P\":[\"" + guestID + "\"]}]}",
        "3 {\"F\":1,\"C\":[{\"C\":15,\"P\":[\"" + guestID + "\",\"one\"]}]}",
        "3 " + std::string(100000, '['),
        "2 1 15 " + guestID,
        "2 1 13 " + guestID,                                  // outside its group
        "3 {\"F\":100000,\"C\":[{\"C\":13,\"P\":[\"1\"]}]}",  // half an hour ahead
        "3 {\"F\":1,\"C\":[{\"C\":13,\"P\":[\"" + std::string(401, 'x') + "\"]}]}",
        "3 {\"F\":1,\"C\":[{\"C\":50,\"P\":[\"" + hostID + "\",\"2\",\"0\",\"100001\"]}]}",
        "3 {\"F\":1,\"C\":[{\"C\":19,\"P\":[\"" + hostID +
            "\",\"0\",\"-1000\",\"True\",\"1\",\"2\",\"4000\",\"4200\"]}]}",
        std::string(2000000, '3'),
    };
    // Feeds one message straight to the battle and tells whether it left no trace: nothing
    // pending, nothing recorded, the battle not over. Exactly one line must be logged, an error,
    // and the failure count must stay, because the fault is the sender's.
    auto isIgnored = [](GameManagerController& battle, const std::string& message) {
        engine::World::Use use(battle.world());
        // Empties the queue first, so that a command still waiting from the battle isn't taken for
        // the work of this message.
        auto queued = battle.PipeCommand_GC->takePending();
        std::size_t before = record(battle).size();
        int failures = engine::log::failureCount();
        // Starts here to catch the lines of this message alone.
        engine::log::Capture log;
        battle.NetworkServer_GC->OnReceiveMessageFromServer(message);
        return !battle.PipeCommand_GC->takePending() && record(battle).size() == before && !battle.IsCompleteBattle &&
               log.lines().size() == 1 && log.lines()[0].isError && engine::log::failureCount() == failures;
    };
    // A well-formed command about what cannot be is the sender's fault, not this device's.
    int failures = engine::log::failureCount();
    {
        // Stands apart from the lists because only the failure count is checked, not whether the
        // group leaves a trace.
        engine::World::Use use(guest.world());
        std::string giantOfLevel99 = R"(","0","7","1","4","99","0","0","0"]}]})";
        guest.NetworkServer_GC->OnReceiveMessageFromServer(R"(3 {"F":1,"C":[{"C":42,"P":[")" + hostID + giantOfLevel99);
    }
    EXPECT_EQ(engine::log::failureCount(), failures);

    // Only the first 100 characters are printed on failure, as some messages are huge.
    for (const std::string& message : toHost) EXPECT_TRUE(isIgnored(host, message)) << message.substr(0, 100);
    for (const std::string& message : toGuest) EXPECT_TRUE(isIgnored(guest, message)) << message.substr(0, 100);
}

// Whatever a player has typed: nobody may be refused for it, and nobody can fill the other one's screen.
TEST(Names, AreCutToWhatTravels) {
    // One visible sign made of four people of 4 bytes each and three joiners of 3 bytes: 25 bytes
    // in UTF-8.
    const std::string family = "\U0001F468\u200D\U0001F469\u200D\U0001F467\u200D\U0001F466";
    KingdomJoin join;
    for (int i = 0; i < 100; ++i) join.Name += "n", join.Announce += family;
    join.cutTexts();
    EXPECT_EQ(join.Name.size(), 40u);
    // Only whole families may remain: 400 / 25 = 16 of them fit, which is 400 bytes. A cut inside
    // one would leave another picture or a broken character.
    EXPECT_EQ(join.Announce.size(), 400 / family.size() * family.size());
    const std::vector<std::string> ready{"7", std::string(100, 'n')};
    // Reading a command cuts the name as well, so it doesn't matter whether the sender has done
    // so.
    EXPECT_EQ(readCommand(1, ready).as<Ready>()->Name, join.Name);
}

TEST(CommandGroup, TravelsAsShortJsonAndComesBackTheSame) {
    PipeCommand group{120, {KingdomStartBattle{"57"}}};
    // The exact text is part of the test, since both devices have to agree on it: F is the frame,
    // C the commands, and each has its number and its parameters, all as strings.
    EXPECT_EQ(group.ExportToNetWorkData(), R"({"F":120,"C":[{"C":13,"P":["57"]}]})");

    group.CommandListInFrame.push_back(
        PillarInjure{{"57", 1}, 45, true, SOLDIER_RACE::ELF, SOLDIER_CLASS::HUNTRESS, 4155, 4200});
    // The quotes must be escaped to survive the JSON, and 0.3333333 shows whether all digits of a
    // float travel.
    group.CommandListInFrame.push_back(SoldierSkill{{"a \"quoted\" name", 2, 0}, {-1.25f, 0.3333333f}});
    auto back = PipeCommandController::GetDataFromNetwork(group.ExportToNetWorkData());
    ASSERT_TRUE(back);
    EXPECT_EQ(back->CommandListInFrame.at(1).as<PillarInjure>()->Race, SOLDIER_RACE::ELF);
    EXPECT_EQ(back->CommandListInFrame.at(2).as<SoldierSkill>()->Place, engine::Vec2(-1.25f, 0.3333333f));
    // With the VISIBLE digits the same place comes back rounded: 0.3333333 becomes 0.333, while
    // -1.25 needs no more digits and stays.
    back = PipeCommandController::GetDataFromNetwork(group.ExportToNetWorkData(Digits::VISIBLE));
    // value() throws if nothing could be read, so the test fails here and doesn't go on with an
    // empty result.
    EXPECT_EQ(back.value().CommandListInFrame.at(2).as<SoldierSkill>()->Place, engine::Vec2(-1.25f, 0.333f));
    EXPECT_EQ(back->CommandListInFrame.at(2).as<SoldierSkill>()->Unit.ClientID, "a \"quoted\" name");
}

}  // namespace
