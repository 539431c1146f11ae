// A new player's first day: from the first picture to his second level, by touch. He does everything twice, swipes
// about, is called away and turns the game off wherever he is.
#include <chrono>
#include <optional>
#include <thread>

#include "engine/controls/Button.h"
#include "engine/controls/CanvasGroup.h"
#include "menu/cards/CardTabGUIController.h"
#include "menu/dialogs/LevelUpDialogController.h"
#include "menu/shell/Menu.h"
#include "online/client/CurrentWire.h"
#include "server/embedded/EmbeddedWire.h"
#include "services/PopUpDialogController.h"
#include "support/FirstBattle.h"
#include "support/Road.h"
#include "support/Typing.h"
#include "tools/brakmoor/Meet.h"

namespace {

// The world is optional so that the game can be turned off and on within a test. Folder and
// service stay, so a new world finds what the old one saved.
class FirstDay : public testing::Test {
protected:
    FirstDay() { turnOn(); }
    ~FirstDay() override { turnOff(); }

    // The wire is built on the new world and has to be in place before the game starts.
    void turnOn() {
        world.emplace(World::Options{.dataFolder = folder.path()});
        use.emplace(*world);
        world->clock().set(DateTime::of(2024, 5, 14, 12), TimeSpan::hours(2));  // no day ends meanwhile
        online::currentWire = std::make_shared<server::EmbeddedWire>(*world, service);
        startGame(*world, SCENE_NAME::SPLASH);
    }
    // The use refers to the world and so goes first.
    void turnOff() {
        use.reset();
        world.reset();
    }
    // He finds everything as he left it.
    void turnOffAndOn() {
        const auto before = possessions();
        turnOff();
        turnOn();
        // Without this wait the comparison could meet a profile that is not filled yet.
        ASSERT_TRUE(comes([&] { return !PlayerData::Instance->PlayerDataFile.PlayerName.empty(); }));
        EXPECT_EQ(possessions(), before);
    }
    // What battles bring.
    static std::vector<int> winnings() {
        // The two totals are cast so that all entries fit one vector, which MayBeginWithAFriend
        // subtracts entry by entry.
        const SavedPlayerData& has = PlayerData::Instance->PlayerDataFile;
        return {has.LevelXP,
                has.TrophyEXP,
                has.Coin,
                has.TalentStone,
                has.RemainStaminaForEnterBattle,
                static_cast<int>(has.TotalWin),
                static_cast<int>(has.TotalLose)};
    }
    // One string lets a single comparison cover everything, and a failure prints both states in
    // full.
    static std::string possessions() {
        const PlayerData& player = *PlayerData::Instance;
        const SavedPlayerData& has = player.PlayerDataFile;
        std::string all =
            join(has.PlayerName, " level ", has.Level, " + ", has.LevelXP, ", trophies ", has.TrophyEXP, ", coins ",
                 has.Coin, ", gems ", has.Money, ", stones ", has.TalentStone, ", energy ",
                 has.RemainStaminaForEnterBattle, ", won ", has.TotalWin, ", lost ", has.TotalLose, ", lessons ",
                 has.IsPassedGamePlayTutorial, has.IsPassedMenuTutorial, ", units ", player.UnlockSoldierKinds.size(),
                 ", offered ", player.BonusSoldierKinds.size(), ", deck");
        // Only the active deck counts here, its cards in the order of their slots.
        for (SOLDIER_CLASS card : player.PlayerDecksData.Decks[player.PlayerDecksData.DeckActiveIndex].CLASSES)
            all += join(" ", card);
        return all;
    }

    // The step after the press lets the game take notice of the finger. The touch is then
    // cancelled and not released, as the system does when it takes the screen away.
    void isCalledAway() {
        world->system<Input>().press(0, {700, 300});
        world->step();
        world->system<Input>().cancelAll();
        world->setPaused(true);
        world->setPaused(false);
        world->step();
    }
    void fidgets() {
        constexpr Vec2 middle{700, 375};
        // Each swipe is 300 long with its middle in the centre: the first runs from x = 550 to x =
        // 850.
        for (Vec2 way : {Vec2{300, 0}, Vec2{-300, 0}, Vec2{0, 300}, Vec2{0, -300}})
            player::drag(middle - way / 2, middle + way / 2);
        isCalledAway();
    }
    void pressTwice(std::string_view control) {
        // Looked up once, because the first press may take the control away. The second then lands
        // on whatever is there by that time.
        const Vec2 place = player::placeOf(control);
        player::press(place);
        player::press(place);
    }

    // The service answers in its own time.
    bool isMenuReady() {
        // Gives up after 5000 steps. The real millisecond is spent only once the menu is open but
        // not ready, so the loading before it runs at full speed.
        for (int i = 0; i < 5000; ++i, world->step()) {
            if (isOpen("Menu") && IMenuScene::Instance && !menu().IsBlocked()) return true;
            if (isOpen("Menu")) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    }
    static IMenuScreen& menu() { return *IMenuScene::Instance->screen(); }
    static Vec2 placeOf(const SceneObject* control) { return control->rectangle()->worldBounds().center(); }
    // Several dialogs have a button of that name; the lesson's light shows which.
    void closeDetails() {
        // The place is kept for the second press, when the highlight may be gone.
        const Vec2 place = placeOf(world->find("CloseButtonHighlight"));
        player::press(place);
        player::press(place);
    }

    // How the battle with the friend ends for the player. LEFT means that the friend goes, SLEPT
    // that the player is away for a minute, and BROKEN_OFF that his game is turned off. NONE
    // stands for no such battle, and the caller then skips fightFriend().
    enum class Duel { NONE, WON, LOST, LEFT, SLEPT, BROKEN_OFF };
    void fightFriend(Duel end);
    void winFirstBattle();
    void learnTheMenu();
    void takeDailyReward();
    // Each part starts where the one before has brought the player, so after a fatal failure the
    // remaining ones are skipped.
    void learnEverything() {
        for (auto part : {&FirstDay::winFirstBattle, &FirstDay::learnTheMenu, &FirstDay::takeDailyReward})
            if (!HasFatalFailure()) (this->*part)();
    }
    void winBattle();
    void chooseUnit();
    void playTheNewCard();

    files::TemporaryFolder folder;
    std::shared_ptr<server::EmbeddedService> service = std::make_shared<server::EmbeddedService>();
    std::optional<World> world;
    std::optional<World::Use> use;
};

// An old player has sent him the link, and both have opened it.
void FirstDay::fightFriend(Duel end) {
    // A second world in the same process, joined to the first by the service they share. It needs
    // steps of its own, which until() gives it.
    World friends(World::Options{.seed = 2});
    {
        // The friend's world is the current one only within this block; afterwards it is the
        // player's again.
        World::Use use(friends);
        online::currentWire = std::make_shared<server::EmbeddedWire>(friends, service);
        startGame(friends);
        SavedPlayerData& veteran = PlayerData::Instance->PlayerDataFile;
        veteran.Level = 9;
        veteran.IsPassedGamePlayTutorial = veteran.IsPassedMenuTutorial = true;
        Meet::begin(friends);
    }
    Meet::begin(*world);
    // Instance answers for the world in use, so a look at either battle has to switch to its world
    // first. The result is null while there is no battle.
    auto battleOf = [](World& each) {
        World::Use use(each);
        return GameManagerController::Instance.get();
    };
    // Steps both worlds in turn, since each needs the other to go on. It gives up after 9000
    // rounds, and the last look at the condition decides.
    auto until = [&](auto condition) {
        for (int i = 0; i < 9000 && !condition(); ++i, world->step(), friends.step())
            std::this_thread::sleep_for(std::chrono::milliseconds(1));  // the line needs time of its own
        return condition();
    };
    ASSERT_TRUE(until([&] { return battleOf(*world) && battleOf(*world)->Pace.isFightOn(); }));
    if (end == Duel::BROKEN_OFF) {
        // The player's world goes in mid-battle. The return matters, because the new world has no
        // end of a battle to press away.
        turnOff();
        return turnOn();
    }
    if (end == Duel::SLEPT) {
        world->setPaused(true);
        // Only the player's clock moves; the friend's world is neither paused nor put forward.
        world->clock().advance(TimeSpan::seconds(60));
        world->setPaused(false);
    } else if (end == Duel::LEFT) {
        World::Use use(friends);
        GameManagerController::Instance->LeaveToMenu();
    } else {
        // The blow is struck in the host's world, whichever of the two that is. The loser is found
        // by client id: for WON it is the friend's kingdom and the player is the attacker, for
        // LOST the reverse.
        World& host = battleOf(*world)->GetIsHost() ? *world : friends;
        const std::string own = battleOf(*world)->GetClientID(), other = battleOf(friends)->GetClientID();
        World::Use use(host);
        const ServerKingdom& loser =
            *GameManagerController::Instance->host()->GetKingdom(end == Duel::WON ? other : own);
        for (ServerPillar* building : {&loser.GetWallPillar(), &loser.GetMainPillar()})
            building->IBattleObjectInjure({.Power = 100'000, .Attacker = {end == Duel::WON ? own : other, 0, 0}});
    }
    // An open message goes before the button of the battle's end. Null means that neither is there
    // yet.
    auto button = [&]() -> const SceneObject* {  // of the end or of a message
        const auto messages = world->findAll<PopUpDialogController>();
        return messages.empty() ? player::seen("OkBtn") : &messages[0]->object().find<Button>()->object();
    };
    // Being seen is not enough: the hit test has to yield this very button, so that nothing lies
    // over it.
    ASSERT_TRUE(until([&] { return button() && Input::hit(*world, placeOf(button())) == button(); }));
    player::press(placeOf(button()));
}

void FirstDay::winFirstBattle() {
    // The first round turns the game off at step 0. The second must find the lesson at step 0
    // again and then goes on to fight.
    for (bool isInterrupted : {true, false}) {
        ASSERT_TRUE(
            comes([&] { return TutorialGameplayController::Instance && firstbattle::lesson().CurrentStep() == 0; }));
        fidgets();
        if (isInterrupted) turnOffAndOn();
    }
    // He is called away during the lesson too, and its steps have to survive that.
    firstbattle::playCards([&] { isCalledAway(); });
    pressTwice("UpgradeBtn");
    world->run(3);
    destroyTheirCastle();
    isCalledAway();
    ASSERT_TRUE(isMenuReady());
    EXPECT_TRUE(PlayerData::Instance->PlayerDataFile.IsPassedGamePlayTutorial);
}

void FirstDay::learnTheMenu() {
    // Leaves the lesson once at each of its five steps, and each time it has to begin again at
    // step 1. With 3, for example, steps 1 and 2 are done, step 3 is only fidgeted with, and the
    // game restarts. The final 0 matches no step, so that round runs to the end.
    for (int isLeftAt : {1, 2, 3, 4, 5, 0}) {
        ASSERT_TRUE(isMenuReady());
        // Fetched anew in each round, since the restart has destroyed the menu it came from.
        const ICardsTab::Lesson& lesson = menu().GetTabCardEquipment()->lesson();
        for (int step = 1; step <= 5; ++step) {
            world->run(1.5f);
            ASSERT_TRUE(menu().lesson() && menu().lesson()->IsInStep(step)) << "step " << step;
            fidgets();
            // Asked again after the swipes, which must not carry the lesson on.
            ASSERT_TRUE(menu().lesson()->IsInStep(step)) << "step " << step;
            if (step == isLeftAt) break;
            switch (step) {
                case 1: player::press(placeOf(lesson.CardInfoBtn)); break;
                case 2: closeDetails(); break;
                case 3: player::drag(placeOf(lesson.Card), placeOf(lesson.DeckSlot)); break;
                case 4: pressTwice("Battle"); break;
                case 5: pressTwice("AvatarInfoBtn"); break;
            }
        }
        if (isLeftAt) turnOffAndOn();
    }
    world->run(1);
    typing::type("Marigold");
    isCalledAway();
    pressTwice("AnonymousBtn");
    // Once the name is given the game goes back to its first scene, so the menu has to be awaited
    // afresh.
    ASSERT_TRUE(comes([&] { return world->sceneName() == SCENE_NAME::SPLASH; }));
    ASSERT_TRUE(isMenuReady());
    EXPECT_TRUE(PlayerData::Instance->PlayerDataFile.IsPassedMenuTutorial);
    EXPECT_EQ(PlayerData::Instance->PlayerDataFile.PlayerName, "Marigold");
}

void FirstDay::takeDailyReward() {
    ASSERT_TRUE(comes([&] { return menu().dialogs()->CheckIDialogActive(DIALOG_MENU_GUI::DAILY_REWARD_DIALOG); }));
    world->run(1);
    fidgets();
    const int before = PlayerData::Instance->PlayerDataFile.Money;
    pressTwice("ClaimBtn");
    // The second press must not claim again: the gain is 5, not 10.
    EXPECT_EQ(PlayerData::Instance->PlayerDataFile.Money, before + 5);
    turnOffAndOn();
    ASSERT_TRUE(isMenuReady());
    world->run(2);
    // turnOn() sets the clock to the same noon, so it is still the day of the claim and the reward
    // must not be offered again.
    EXPECT_FALSE(menu().dialogs()->IsDialogActive());
}

void FirstDay::winBattle() {
    ASSERT_TRUE(isMenuReady());
    world->run(1);
    fidgets();
    player::press("Battle");
    world->run(1);
    // Read before the battle, to be compared at the end.
    const int won = static_cast<int>(PlayerData::Instance->PlayerDataFile.TotalWin);
    pressTwice("PracticeBtn");
    ASSERT_TRUE(comes([&] { return isOpen("GameScene"); }));
    fidgets();
    // The scene is open before the battle's time runs, so the swipes are tried in both states.
    ASSERT_TRUE(comes([&] { return GameManagerController::Instance->Pace.BattleTimeManager.Running; }));
    fidgets();
    destroyTheirWall();
    destroyTheirCastle();
    isCalledAway();
    ASSERT_TRUE(comes([&] {
        // The panel may not exist yet, and while it fades in its alpha is below 1.
        SceneObject* buttons = world->find("BtnPanel");
        return buttons && buttons->component<CanvasGroup>()->alpha() == 1;
    }));
    fidgets();
    pressTwice("OkBtn");
    ASSERT_TRUE(isMenuReady());
    // One win more, although the buttons at the start and at the end were both pressed twice.
    EXPECT_EQ(PlayerData::Instance->PlayerDataFile.TotalWin, won + 1);
}

void FirstDay::chooseUnit() {
    const std::size_t units = PlayerData::Instance->UnlockSoldierKinds.size();
    // In the first round the game is turned off after the summoning but before the last button.
    // The dialog must then come back, and the choice is made once more.
    for (bool isInterrupted : {true, false}) {
        ASSERT_TRUE(isMenuReady());
        ASSERT_TRUE(comes([&] { return menu().dialogs()->CheckIDialogActive(DIALOG_MENU_GUI::LEVEL_UP_DIALOG); }));
        world->run(1);
        fidgets();
        pressTwice("TapToOpenBtn");
        world->run(3);
        fidgets();
        const auto cards = world->findAll<LevelUpBonusCardSlot>();
        ASSERT_FALSE(cards.empty());
        player::press(placeOf(&cards.back()->object()));
        pressTwice("SummonBtn");
        world->run(3);
        if (isInterrupted) turnOffAndOn();
    }
    pressTwice("OkieBtn");
    world->run(4);
    // Two rounds of choosing add one unit, so the one broken off must have left nothing behind.
    EXPECT_EQ(PlayerData::Instance->UnlockSoldierKinds.size(), units + 1);
}

void FirstDay::playTheNewCard() {
    // Relies on chooseUnit() having run before, with the new unit at the end of the list.
    const SOLDIER_CLASS unit = PlayerData::Instance->UnlockSoldierKinds.back().SoldierClass;
    ASSERT_TRUE(isMenuReady());
    pressTwice("Cards");
    world->run(2);
    isCalledAway();
    const CardTabGUIController& tab = *CardTabGUIController::Instance;
    const auto& cards = tab.ScrollViewSlots;
    // The slot is looked up by its unit, so the order in which the tab shows the cards does not
    // matter.
    const auto card = std::ranges::find(cards, unit, [](const EquippmentSlotGUI* c) { return c->Kind.SoldierClass; });
    ASSERT_NE(card, cards.end());
    const Vec2 from = placeOf(&(*card)->object());
    // A drop away from the wanted slot comes first. The next drag starts at the same point, so the
    // card has to be back there by then.
    player::drag(from, {700, 500});
    world->run(0.5f);
    player::drag(from, placeOf(&tab.EquippmentSlots[2]->object()));
    // The slot with index 2 on the screen has to be index 2 of the saved deck as well.
    EXPECT_EQ(PlayerData::Instance->PlayerDecksData.Decks[0].CLASSES[2], unit);
}

}  // namespace

TEST_F(FirstDay, EndsWithEverythingHeWon) {
    world->run(0.5f);
    fidgets();
    turnOffAndOn();
    learnEverything();
    ASSERT_FALSE(HasFatalFailure());
    // Wins until the second level is reached, with three battles at most. If they don't suffice,
    // the wait for the level-up dialog in chooseUnit() fails.
    for (int battles = 0; PlayerData::Instance->PlayerDataFile.Level == 1 && battles < 3; ++battles) {
        winBattle();
        ASSERT_FALSE(HasFatalFailure());
    }
    chooseUnit();
    ASSERT_FALSE(HasFatalFailure());
    playTheNewCard();
    turnOffAndOn();
}

// However that ends, the rest of the day is the same as that of one who came by himself.
TEST_F(FirstDay, MayBeginWithAFriend) {
    std::vector<int> usual;
    // NONE has to stay first: it sets the usual gains, against which the other five are held.
    for (Duel end : {Duel::NONE, Duel::WON, Duel::LOST, Duel::LEFT, Duel::SLEPT, Duel::BROKEN_OFF}) {
        SCOPED_TRACE(static_cast<int>(end));
        if (end != Duel::NONE) fightFriend(end);
        ASSERT_TRUE(comes([&] { return world->sceneName() == SCENE_NAME::TUT_GAMEPLAY; }));
        // Taken after the friend's battle, so that only the gains of the day that follows are
        // compared.
        const std::vector<int> before = winnings();
        learnEverything();
        ASSERT_FALSE(HasFatalFailure());

        std::vector<int> gained = winnings();
        // Leaves the differences in gained, each one the later value minus the earlier.
        std::ranges::transform(gained, before, gained.begin(), std::minus());
        if (end == Duel::NONE) usual = gained;
        EXPECT_EQ(gained, usual);
        EXPECT_EQ(PlayerData::Instance->PlayerDataFile.Level, 1);
        EXPECT_EQ(PlayerData::Instance->UnlockSoldierKinds.size(), 5u);
        player::press("FightBtn");
        ASSERT_TRUE(comes([] { return isOpen("GameScene"); }));
        EXPECT_TRUE(GameManagerController::Instance->Opponent_GC) << "the computer";
        // The world has to be gone before its folder is removed. The next round then starts
        // without saved files, though with the same service.
        turnOff();
        std::filesystem::remove_all(folder.path());
        turnOn();
    }
}
