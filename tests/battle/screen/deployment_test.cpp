// A player drags cards onto the field of a whole battle, with real fingers.
#include <bit>

#include "battle/ai/AIManager.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/FieldController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/model/HostServerGameManager.h"
#include "battle/model/ServerSoldier.h"
#include "battle/screen/DeployPlace.h"
#include "battle/screen/GUIController.h"
#include "battle/screen/GUIUpgrade.h"
#include "battle/screen/SpawnController.h"
#include "battle/session/GameManagerController.h"
#include "battle/session/NetworkServerController.h"
#include "battle/session/PlayerOrders.h"
#include "engine/base/Log.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Screen.h"
#include "names/GameSettings.h"
#include "profile/PlayerData.h"
#include "services/ChangingSettings.h"
#include "support/Player.h"

using namespace engine;

namespace {

// A whole battle against a computer opponent, with its model, its views and its screen, played
// through the input system. The cards are numbered in the order of the deck: 0 is the swordsman, 1
// the axe, 2 the huntress, 3 the angel and 4 the giant.
class Deployment : public testing::Test {
protected:
    Deployment() {
        // Mode and deck are set before anything is created, so that the battle and the screen
        // already find them when they start.
        GAME_SETTING::GAME_MODE = GAME_MODE::OFFLINE;
        PLAYER_SCENE_DATA::SLOTS = {{{SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN},
                                     {SOLDIER_RACE::ORC, SOLDIER_CLASS::AXE},
                                     {SOLDIER_RACE::ELF, SOLDIER_CLASS::HUNTRESS},
                                     {SOLDIER_RACE::ELF, SOLDIER_CLASS::ANGEL},
                                     {SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GIANT}}};
        world.create("PlayerData").add<PlayerData>();
        world.create("Camera").add<Camera>();
        addComputerOpponent(world.create("Battle").add<GameManagerController>());
        for (const char* part : {"views", "deployment", "screen"})
            load<Template>(join("layouts/battle/", part))->spawn();
        // Teams can be brought only once the clock runs. Up to 20 seconds are allowed for that,
        // and the stamina is then filled so that a test does not depend on how long it took.
        EXPECT_TRUE(until([&] { return battle().Pace.BattleTimeManager.Running; }, 20));
        home().StaminaManager.SetCurrentStamina(home().StaminaManager.GetMaxStamina());
    }
    ~Deployment() override {
        // The battle is marked as over before the world is taken down. The next line then makes
        // each test fail that has logged an error, even when its own expectations were met.
        battle().IsCompleteBattle = true;
        EXPECT_EQ(log::failureCount(), 0);
    }

    static GameManagerController& battle() { return *GameManagerController::Instance; }
    static BattleSide& home() { return *battle().Sides.home(); }
    static GUISlot& card(std::size_t number) { return *GUIController::Instance->EquippedSlots[0]->Slots[number]; }
    static Vec2 placeOf(const GUISlot& card) { return card.object().rectangle()->worldBounds().center(); }
    static Vec2 onScreen(Vec2 field) { return Camera::main()->worldToScreen(Vec3(field)); }

    template <class Condition>
    bool until(Condition condition, float seconds) {
        // The condition is asked before the first step and again after each one, so something that
        // is already true costs no time. The end is reckoned in the time of the world and not of
        // the machine.
        for (double end = world.time() + seconds; !condition(); world.step())
            if (world.time() > end) return false;
        return true;
    }
    void drop(const GUISlot& card, Vec2 field) { player::drag(placeOf(card), onScreen(field)); }

    // The host's team of that card; null when there is none.
    static const ServerTeamSoldier* teamOf(const GUISlot& card) {
        // Finds the first team of this class and can't tell two teams of the same card apart. A
        // test that brings several has to look at their ids itself.
        for (const ServerTeamSoldier* team : battle().host()->GetKingdom(home().ClientID)->TeamSoldiers)
            if (team->TeamBestJob == card.Kind.SoldierClass) return team;
        return nullptr;
    }
    // Its face lies where it belongs, no team hangs on a finger, and the next touch works.
    void expectAtRest(const GUISlot& card) {
        // The card needs a moment to glide back before its place can be judged, so each call lets
        // 0.3 s of the battle pass, in which stamina may grow as well.
        world.run(0.3f);
        EXPECT_EQ(card.ContentPnl->object().parent(), &card.object());
        const Vec3 place = card.ContentPnl->object().localPosition();
        EXPECT_EQ(place.x, 0);
        EXPECT_TRUE(place.y == 0 || place.y == 4) << "a card that can be paid stands a little higher";
        EXPECT_EQ(card.ContentPnl->object().localScale(), Vec3(1, 1, 1));
        const auto& bar = dynamic_cast<GUIStaminaType2&>(*GUIController::Instance->GUIStaminaElements[0]);
        EXPECT_EQ(bar.WhiteFrameImg->color().a + bar.WhiteFrameAllImg->color().a, 0) << "a price is still shown";
        // A team that was dropped but not yet confirmed by the host has an id from the first
        // pending one upwards. After a rest none of these may be left.
        for (const ClientTeamSoldier* team : KingdomManagerClient::current()->HomeKingdom()->Army)
            EXPECT_LT(team->TeamID, ClientKingdom::kFirstPendingID);
    }

    // The order of these three matters: the other two refer to the world and have to be created
    // after it. The body of the constructor runs when all of them exist.
    World world;
    World::Use use{world};
    Input& fingers = world.system<Input>();
};

}  // namespace

TEST_F(Deployment, ADroppedTeamIsPaidAtOnceAndFights) {
    float before = home().StaminaManager.GetCurrentStamina();
    drop(card(0), {-1.5f, 0.5f});
    // The price is gone before the host has answered. The small tolerance leaves room for stamina
    // that grows back while the drag goes on.
    EXPECT_NEAR(home().StaminaManager.GetCurrentStamina(), before - static_cast<float>(card(0).Cost), 0.1f);
    ASSERT_TRUE(until([&] { return teamOf(card(0)); }, 1));
    int id = teamOf(card(0))->TeamID;
    // The host has its team, but the client needs a moment to hear of it and to give the shown
    // team the final id.
    world.run(0.2f);
    const ClientTeamSoldier* shown = KingdomManagerClient::current()->HomeKingdom()->GetTeamSoldierFromKingdom(id);
    ASSERT_TRUE(shown) << "the host's answer names the team that the player dropped";
    EXPECT_NEAR(shown->object().position().x, -1.5f, 0.01f);
    expectAtRest(card(0));
    EXPECT_TRUE(until([&] { return shown->State == TEAM_STATE::MARCHING; }, 10));
    EXPECT_TRUE(until([&] { return shown->State == TEAM_STATE::FIGHTING; }, 60));
}

TEST_F(Deployment, NothingHappensWhereNoTeamMayStand) {
    float before = home().StaminaManager.GetCurrentStamina();
    // This place lies deep on the side of the enemy, where the player may not bring a team.
    drop(card(0), {5, 0.5f});
    EXPECT_EQ(SpawnController::Instance->DeployTxtObject->Text->color().a, 0) << "names nobody";
    expectAtRest(card(0));
    // A short drag that ends just beside the card is no drop either, and its face has to return as
    // well.
    player::drag(placeOf(card(0)), placeOf(card(0)) + Vec2{60, 20});
    expectAtRest(card(0));
    EXPECT_FALSE(teamOf(card(0)));
    // At least as much, not equal: nothing may be paid, but stamina can grow meanwhile.
    EXPECT_GE(home().StaminaManager.GetCurrentStamina(), before);
}

// Press, move and lift of one thumb fall between those of the other in every way there is.
TEST_F(Deployment, TwoThumbsBringTheirTeamsInAnyOrder) {
    const std::array<Vec2, 2> fields{{{-1.5f, 0.3f}, {-2, -0.5f}}};
    const auto& army = battle().host()->GetKingdom(home().ClientID)->TeamSoldiers;
    // Thumb 0 takes card 0 and thumb 1 takes card 1 in the first round. In the second round both
    // take card 0.
    for (const std::size_t other : {1, 0})  // of the same card too
        for (unsigned order = 0; order < 64; ++order) {
            if (std::popcount(order) != 3) continue;
            SCOPED_TRACE(join("card ", other, ", order ", order));
            home().StaminaManager.SetCurrentStamina(home().StaminaManager.GetMaxStamina());
            // Teams of earlier rounds are still on the field. Only ids above the highest one so
            // far belong to this round.
            int last = 0;
            for (const ServerTeamSoldier* team : army) last = std::max(last, team->TeamID);
            std::array<int, 2> acts{};
            for (unsigned i = 0; i < 6; ++i) {
                const unsigned thumb = order >> i & 1;
                const int finger = static_cast<int>(thumb);
                // Each thumb counts its own acts, so whatever the order, it presses first, moves
                // next and lifts last.
                switch (acts[thumb]++) {
                    case 0: fingers.press(finger, placeOf(card(thumb * other))); break;
                    case 1: fingers.move(finger, onScreen(fields[thumb])); break;
                    default: fingers.release(finger, onScreen(fields[thumb]));
                }
                // Each act gets a frame of its own, so the screen sees them one after the other
                // and not as a single change.
                world.step();
            }
            world.run(0.1f);
            for (std::size_t thumb : {0, 1}) {
                const auto isIts = [&](const ServerTeamSoldier* team) {
                    return team->TeamID > last && team->TeamBestJob == card(thumb * other).Kind.SoldierClass &&
                           distance(team->Position.xy(), fields[thumb]) < 0.1f;
                };
                // Exactly one new team of the right kind at the place of each thumb. None would
                // mean a lost drop, two a double one, and a swap of the thumbs would put the teams
                // in each other's places.
                EXPECT_EQ(std::ranges::count_if(army, isIts), 1) << thumb;
            }
        }
    for (std::size_t number : {0, 1}) expectAtRest(card(number));
}

TEST_F(Deployment, AThumbThatRestsOnACardKeepsNoneFromTheOther) {
    const auto refill = [&] { home().StaminaManager.SetCurrentStamina(home().StaminaManager.GetMaxStamina()); };
    // Takes a card by its price and not by the middle, where the first finger may be resting, and
    // leaves the finger held over the field. The caller has to lift it.
    const auto bring = [&](int finger, const GUISlot& from) {
        fingers.press(finger, from.CostTxt->object().rectangle()->worldBounds().center());
        world.step();
        fingers.move(finger, onScreen({-1, 0.5f}));
        world.run(0.1f);
    };
    fingers.press(0, placeOf(card(3)));
    world.step();
    fingers.move(0, placeOf(card(3)));  // never quite still: the card hangs on it
    world.run(0.5f);
    // Stamina is filled each time, so that a refusal could come only from the resting thumb and
    // not from the price.
    for (std::size_t number : {2, 3}) {  // its own card too
        refill();
        bring(1, card(number));
        fingers.release(1, onScreen({-1, 0.5f}));
        EXPECT_TRUE(until([&] { return teamOf(card(number)); }, 1));
    }

    // Both over the field: one has its team, the other shows what it holds.
    refill();
    bring(1, card(0));
    fingers.move(0, onScreen({-2, 0.5f}));
    world.run(0.5f);
    // Two cards are held over the field, but only one team can be shown on a finger. It is that of
    // the first card, whose face is therefore shrunk to nothing, while the angel still hangs on
    // its finger as a card.
    EXPECT_EQ(SpawnController::Instance->GetDraggingSelectedTeam()->TeamBestJob, card(0).Kind.SoldierClass);
    EXPECT_EQ(card(0).ContentPnl->object().localScale().x, 0);
    EXPECT_GT(card(3).ContentPnl->object().localScale().x, 0.5f);
    home().StaminaManager.SetCurrentStamina(static_cast<float>(card(0).Cost));  // enough for one
    fingers.release(1, onScreen({-1, 0.5f}));
    world.run(0.1f);
    // When the first team has been dropped, the place is free and the held angel takes it without
    // any new touch. It may be shown although the stamina is now spent.
    EXPECT_EQ(SpawnController::Instance->GetDraggingSelectedTeam()->TeamBestJob, card(3).Kind.SoldierClass);
    fingers.release(0, onScreen({-2, 0.5f}));
    EXPECT_TRUE(until([&] { return teamOf(card(0)); }, 1));
    for (std::size_t number : {0, 3}) expectAtRest(card(number));
}

TEST_F(Deployment, ATeamStandsAsideFromTheLimitAndTheFence) {
    float limit = FieldController::Instance->LimitPos();
    drop(card(0), {limit + 0.05f, 0.5f});
    ASSERT_TRUE(until([&] { return teamOf(card(0)); }, 1));
    // The drop is a little beyond the limit. It is not refused, the team is moved back to the own
    // side.
    EXPECT_LT(teamOf(card(0))->Position.x, limit);

    // Lifted in the very frame in which it comes over the field.
    fingers.press(0, placeOf(card(1)));
    world.step();
    // This takes the card off its place but not yet over the field, so there is no team and no
    // name to show.
    fingers.move(0, placeOf(card(1)) + Vec2{20, 20});
    world.step();
    EXPECT_EQ(SpawnController::Instance->DeployTxtObject->Text->color().a, 0) << "names are for teams on the field";
    // The finger was last seen near the card and is lifted over the field. The team has to be made
    // and dropped in this one frame, without a move over the field before it.
    fingers.release(0, onScreen({-2.8f, 2}));
    world.step();
    // Read right after the drop and compared later with the place the host gives the team. The
    // name must already stand where the team ends up beside the fence, not where the finger was
    // lifted.
    const float name = SpawnController::Instance->DeployTxtObject->object().position().x;
    ASSERT_TRUE(until([&] { return teamOf(card(1)); }, 1));
    EXPECT_FALSE(FieldGeometry::get().fenceAt(Rect::around(teamOf(card(1))->Position.xy(), {0.1f, 0.1f})));
    EXPECT_NEAR(name, teamOf(card(1))->Position.x, 0.01f) << "its name stays with it";
}

TEST_F(Deployment, NoCardStaysInTheAir) {
    const GUISlot &first = card(0), &other = card(1);
    // Just enough for one team, so after the drop the card can't be paid, and the quick touch that
    // follows finds it still on its way back.
    home().StaminaManager.SetCurrentStamina(static_cast<float>(other.Cost));
    drop(other, {-1, 0.5f});  // and touches the card before it is whole again
    world.step();
    player::press(placeOf(other));
    expectAtRest(other);
    home().StaminaManager.SetCurrentStamina(8);
    world.step();

    // Takes the card into the air and proves it: its face then hangs under another parent. Without
    // this proof the checks after each lift could pass for a card that never left its place. Each
    // lift relies on the card having come to rest before.
    auto lift = [&] {
        fingers.press(0, placeOf(first));
        world.step();
        fingers.move(0, placeOf(first) + Vec2{40, 60});
        world.run(0.1f);
        EXPECT_NE(first.ContentPnl->object().parent(), &first.object());
    };

    lift();  // the window loses its focus
    fingers.cancelAll();
    expectAtRest(first);

    lift();  // a second finger only touches a card, and the window changes its shape
    fingers.press(1, placeOf(card(2)));
    // The screen changes its size while the card is held, so the layout moves under the finger.
    // Places are asked for again afterwards, since the old ones no longer fit.
    screen() = Screen::of(1024, 768);
    world.run(0.1f);
    EXPECT_EQ(card(2).ContentPnl->object().parent(), &card(2).object());
    fingers.release(1, placeOf(card(2)));
    fingers.release(0, placeOf(first));
    expectAtRest(first);

    lift();  // the stamina goes elsewhere meanwhile
    // The card could be paid when it was lifted but not when it is dropped. The price is therefore
    // judged at the drop: no team comes, and the card shows by a movement of its price what is
    // missing.
    home().StaminaManager.SetCurrentStamina(0);
    fingers.move(0, onScreen({-1, 0.5f}));
    world.run(0.1f);
    fingers.release(0, onScreen({-1, 0.5f}));
    world.step();
    EXPECT_TRUE(tween::isTweening(first.CostTxt->object())) << "the card says what it lacks";
    world.run(0.5f);
    expectAtRest(first);
    EXPECT_FALSE(teamOf(first));

    // In a replay a touch does nothing at all. It is tried both without stamina, where the card
    // must not complain, and with enough, where it must not lift. The mode is then set back for
    // what follows.
    battle().Sides.Kind = BattleKind(GAME_MODE::REPLAY);  // nobody plays in one
    player::press(placeOf(first));
    EXPECT_FALSE(tween::isTweening(first.CostTxt->object())) << "nor does it matter what he could pay";
    home().StaminaManager.SetCurrentStamina(8);
    world.step();
    player::press(placeOf(first));
    expectAtRest(first);
    battle().Sides.Kind = BattleKind(GAME_MODE::OFFLINE);

    lift();  // the other player is gone, and the battle stands still
    bool isLeft = false;
    // The message takes the card out of the hand at once. The finger is lifted only afterwards,
    // and that late lift must not do anything. The callback runs once the player has confirmed.
    GUIController::Instance->ShowDisconnected(true, [&] { isLeft = true; });
    expectAtRest(first);
    EXPECT_TRUE(player::text("ContentTxt").starts_with(upperCase(battle().Sides.enemy()->Name)));
    fingers.release(0, placeOf(first));
    world.step();
    player::press("OkBtn");
    EXPECT_TRUE(until([&] { return isLeft; }, 1));
    world.run(0.1f);

    // This has to come last, because the end of the battle is not taken back. From here on a touch
    // must not lift a card again.
    lift();  // the battle ends
    battle().IsCompleteBattle = true;
    expectAtRest(first);
    fingers.release(0, placeOf(first));
    world.step();
    player::press(placeOf(first));
    expectAtRest(first);
}

TEST_F(Deployment, TeamsWhoseFingersAreLostOverTheFieldAreDropped) {
    for (int i : {0, 1}) fingers.press(i, placeOf(card(static_cast<std::size_t>(i))));
    world.step();
    // The two teams are held at x -1.5 and -2.5, both over the own side of the field.
    for (int i : {0, 1}) fingers.move(i, onScreen({-1.5f - static_cast<float>(i), 0.5f}));
    world.run(0.1f);
    // Unlike a card that is lost beside the field and goes home, a team that was already shown
    // over the field counts as dropped.
    fingers.cancelAll();
    EXPECT_TRUE(until([&] { return teamOf(card(0)) && teamOf(card(1)); }, 1));
    for (std::size_t i : {0, 1}) expectAtRest(card(i));
}

// A phone takes the finger away before, after or without saying that it is turned.
TEST_F(Deployment, ACardThatIsHeldWhileThePhoneIsTurnedGoesBack) {
    const float before = home().StaminaManager.GetCurrentStamina();
    // The three cases: -1 leaves the fingers on the screen until after the turn, 0 takes them away
    // in the same moment, and 0.2 takes them away that long before it.
    for (float untilTurned : {-1.0f, 0.0f, 0.2f}) {
        for (int i : {0, 1}) fingers.press(i, placeOf(card(static_cast<std::size_t>(i))));
        world.step();
        for (int i : {0, 1}) fingers.move(i, onScreen({-1.5f, 0.5f}));
        world.run(0.1f);
        // Lost fingers alone would drop the teams, as in the test above. So a drop of that kind
        // has to wait a little, because a turn that follows 0.2 s later must still call it back.
        if (untilTurned >= 0) fingers.cancelAll();
        if (untilTurned > 0) world.run(untilTurned);
        fingers.turn();
        // Long enough for a drop that was merely delayed to show itself before the check for teams
        // below.
        world.run(1);
        for (int i : {0, 1}) fingers.release(i, onScreen({-1.5f, 0.5f}));
        for (std::size_t i : {0, 1}) expectAtRest(card(i));
    }
    EXPECT_FALSE(teamOf(card(0)) || teamOf(card(1)));
    EXPECT_GE(home().StaminaManager.GetCurrentStamina(), before);
}

TEST_F(Deployment, WhateverFourFingersDoLeavesNoCardInTheAir) {
    // A fixed seed makes each run the same, so a failure can be repeated.
    Random random(7);
    auto somewhere = [&] { return Vec2{random.real(0, kScreenWidth), random.real(0, screen().height)}; };
    for (int i = 0; i < 6000 && !battle().IsCompleteBattle; ++i) {
        const int finger = random.below(0, 4);
        // Half of the draws move a finger. Presses and lifts come in any order, also a lift
        // without a press and a press by a finger that is already down.
        switch (random.below(0, 8)) {
            case 0: fingers.press(finger, placeOf(card(static_cast<std::size_t>(random.below(0, 5))))); break;
            case 1: fingers.press(finger, somewhere()); break;
            case 2: fingers.release(finger, somewhere()); break;
            // Now and then the window changes its shape or loses its fingers, whatever is in the
            // air at that moment.
            case 3:
                if (random.chance(3)) screen() = random.chance(50) ? Screen::of(1024, 768) : Screen::of(1625, 750);
                if (random.chance(3)) fingers.cancelAll();
                break;
            default: fingers.move(finger, somewhere());
        }
        world.step();
    }
    // Fingers may still be down at the end, so they are taken away before the cards are expected
    // at rest.
    fingers.cancelAll();
    for (std::size_t i = 0; i < 5; ++i) expectAtRest(card(i));
}

TEST_F(Deployment, AnUpgradeIsPaidOnceHoweverFastThePlayerTaps) {
    home().ServerUpgradeAvaible = true;
    home().UpgradeManager.SetCooldownUpgrade(0);
    // One more than the price, so a first payment succeeds and leaves about 1.
    home().StaminaManager.SetCurrentStamina(static_cast<float>(home().UpgradeManager.EnergyUpgrade) + 1);
    world.step();
    Vec2 button = player::placeOf("UpgradeBtn");
    // Two fingers press and lift the button in the same frames, the fastest double tap there can
    // be. The kingdom must reach level 2 and not go beyond it.
    for (int finger : {0, 1}) fingers.press(finger, button);
    world.step();
    for (int finger : {0, 1}) fingers.release(finger, button);
    world.run(0.1f);
    EXPECT_EQ(home().Level, 2);
    EXPECT_LT(home().StaminaManager.GetCurrentStamina(), 2);
    // The cards take the prices of the new level at once, also those that nobody has touched.
    EXPECT_EQ(card(4).Cost, home().design(card(4).Kind.SoldierRace, card(4).Kind.SoldierClass, 2).Cost);
    EXPECT_FALSE(GUIController::Instance->UpgradeGUI->UpgradeReadyPnl->isActive());
}

// At its last level this card has more swordsmen.
TEST_F(Deployment, ATeamOnTheFingerGoesUpWithItsKingdom) {
    fingers.press(0, placeOf(card(0)));
    world.step();
    fingers.move(0, onScreen({-1.5f, 0.5f}));
    world.run(0.1f);
    // Asks for the team on the finger anew each time, because the upgrade may put another one in
    // its place.
    auto size = [] { return static_cast<int>(SpawnController::Instance->GetDraggingSelectedTeam()->Soldiers.size()); };
    const int before = size();
    while (home().Level < GAME_SETTING::MAX_LEVEL) home().upgrade();
    world.step();
    EXPECT_EQ(size(), home().design(card(0).Kind.SoldierRace, card(0).Kind.SoldierClass).Size);
    EXPECT_GT(size(), before);
    // The finger goes back to the card before it lifts, so the enlarged team is taken back and not
    // dropped.
    fingers.release(0, placeOf(card(0)));
    expectAtRest(card(0));
}

// The host makes it at the old level and raises it then.
TEST_F(Deployment, ATeamThatWaitsForTheHostGoesUpWithItsKingdom) {
    home().ServerUpgradeAvaible = true;
    home().UpgradeManager.SetCooldownUpgrade(0);
    drop(card(0), {-1.5f, 0.5f});
    // The drop has been paid, so the stamina is filled again for the upgrade. That the host has no
    // team yet is checked next, since the test is about an upgrade that overtakes the answer.
    home().StaminaManager.SetCurrentStamina(home().StaminaManager.GetMaxStamina());
    ASSERT_FALSE(teamOf(card(0)));
    ASSERT_TRUE(upgradeKingdom(battle()));
    world.run(0.5f);
    const ServerTeamSoldier& team = *teamOf(card(0));
    // The shown soldier is compared with that of the host: both must have the level and the health
    // of the upgraded kingdom, or the views would show a weaker unit than the one that fights.
    const ClientSoldier* shown = KingdomManagerClient::current()->HomeKingdom()->GetSoldierFromKingdom(team.TeamID, 0);
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->Design_Data.Level, 2);
    EXPECT_EQ(shown->Design_Data.Hp, team.Soldiers[0]->Design_Data.Hp);
}

TEST_F(Deployment, WithoutAnAnswerTheTeamGoesAgain) {
    battle().NetworkServer_GC->Role = NETWORK_ROLE::CLIENT;  // of a host that nothing reaches
    drop(card(0), {-1.5f, 0.5f});
    // This reference becomes empty when the team it points to is destroyed, so it can safely be
    // asked after the runs below.
    Ref<ClientTeamSoldier> dropped;
    for (ClientTeamSoldier* team : world.findAll<ClientTeamSoldier>())
        if (team->TeamID >= ClientKingdom::kFirstPendingID) dropped = team;
    ASSERT_TRUE(dropped);
    // After 14 s the team still waits and after 16 s it is gone, so the patience with the host
    // ends somewhere between the two.
    world.run(14);
    EXPECT_TRUE(dropped);
    world.run(2);
    EXPECT_FALSE(dropped);
}

TEST(DeployPlace, TeamsArePushedOffBuildings) {
    const Rect field{{-6, -2}, {6, 3}}, fence{{1, 1}, {1.4f, 3}};
    const Vec2 castle{-5, 0};
    // The team is moved away from the castle until the gap is the radius of 0.6 plus half the
    // team's size. Here that is 0.6 + 0.5 = 1.1, which leads from -5 to -3.9.
    EXPECT_EQ(pushOffCastle({-4.8f, 0}, 1, castle, 0.6f, field), Vec2(-3.9f, 0));
    // The direction is kept: the offset (-0.3, 0.4) has length 0.5 and is stretched to 0.6 + 1 =
    // 1.6, which makes (-0.96, 1.28).
    EXPECT_EQ(pushOffCastle({-5.3f, 0.4f}, 2, castle, 0.6f, field), Vec2(-5.96f, 1.28f));
    EXPECT_EQ(pushOffCastle({-5.4f, 0.1f}, 2, castle, 0.6f, field), Vec2(-6, 0.6f)) << "at the edge: above it";
    // Right on the castle there is no direction to keep, so the team goes to the left by 0.6 + 0.1
    // = 0.7.
    EXPECT_EQ(pushOffCastle(castle, 0.2f, castle, 0.6f, field), Vec2(-5.7f, 0));

    // The fence reaches from 1 to 1.4 and half a team is 0.3. From 1.1 the left side is nearer,
    // which gives 1 - 0.3 = 0.7. From 1.3 it is the right side, 1.4 + 0.3 = 1.7.
    EXPECT_EQ(pushOffFence({1.1f, 2}, 0.6f, fence, 3), Vec2(0.7f, 2));
    EXPECT_EQ(pushOffFence({1.3f, 2}, 0.6f, fence, 3), Vec2(1.7f, 2));
    // On the right the team would reach to 1.7 + 0.3 = 2, beyond the limit of 1.9, so it goes to
    // the left although that is farther.
    EXPECT_EQ(pushOffFence({1.3f, 2}, 0.6f, fence, 1.9f), Vec2(0.7f, 2)) << "no room before the limit";
    EXPECT_EQ(pushOffFence({1.1f, 0.7f}, 0.6f, fence, 3), Vec2(0.7f, 0.4f)) << "near the gate: onto the road";
    EXPECT_EQ(pushOffFence({1.1f, 1}, 0.6f, fence, 3), Vec2(0.7f, 1));
}
