// Plays a whole game by touch and saves a picture of every screen it comes past, to look at after a change:
//
//   tour --pictures FOLDER --size 1625x750 --seed 2
//
// It defends where the foremost enemy stands, which wins about as often as it loses.
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "app/Game.h"
#include "app/LoadingController.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/FieldController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/screen/GUIController.h"
#include "battle/screen/GUIUpgrade.h"
#include "battle/screen/TutorialGameplayController.h"
#include "battle/session/GameManagerController.h"
#include "engine/controls/Button.h"
#include "engine/controls/Input.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Screen.h"
#include "platform/Options.h"
#include "platform/desktop/Png.h"
#include "platform/desktop/Window.h"
#include "services/ChangingSettings.h"
#include "tools/film/Veteran.h"
#include "tools/tour/Eyes.h"
#include "tools/tour/MenuDialogs.h"

using namespace engine;

namespace {

class Tour {
public:
    Tour(World& world, platform::Window& window, const platform::Options& options, std::string folder)
        : world_(world), window_(window), options_(options), folder_(std::move(folder)) {
        startGame(world_);
        SavedPlayerData& profile = PlayerData::Instance->PlayerDataFile;
        profile.IsPassedGamePlayTutorial = profile.IsPassedMenuTutorial = true;
        profile.DailyDateDayBeginTimeData = world_.clock().localNow().endOfDay();  // has had today's reward
        world_.run(2);
    }

    void measure(int battles) {
        makeVeteran(*PlayerData::Instance);
        openMenu();
        tellMemory("menu");
        for (int i = 0; i < battles; ++i) {
            SavedPlayerData& profile = PlayerData::Instance->PlayerDataFile;
            profile.SelectedMiniMap = static_cast<MINI_MAP>(i % 4);
            profile.LevelXP = 0;  // no new level, which would stand before the next battle
            profile.RemainStaminaForEnterBattle = 18;
            fight();
            tellMemory("menu");
        }
    }

    void play() {
        learnToFight();
        fight();
        watchItAgain();
        visitMenu();
        takeLesson();
    }

private:
    // A new player's first battle, until all is taught.
    void learnToFight() {
        chooseTutorialBattle();
        world_.loadScene(std::string(SCENE_NAME::TUT_GAMEPLAY));
        world_.run(1);
        const TutorialGameplayController& lesson = *TutorialGameplayController::Instance;
        for (int step = 1; step <= 4; ++step) {
            until([&] { return lesson.CurrentStep() == step; });
            world_.run(1);  // the hand has reached the mark
            picture("first_battle");
            const GUISlot& card = *GUIController::Instance->EquippedSlots[0]->GetTutCard();
            until([&] { return stamina() >= static_cast<float>(card.Cost); });
            drag(placeOf(card.object()), lesson.GetGUIDeployMarkPostion());
        }
        until([&] { return lesson.IsInUpgradeStep(); });
        world_.run(0.5f);
        picture("first_battle");
        GAME_SETTING::GAME_MODE = GAME_MODE::OFFLINE;
        openMenu();
    }

    void fight() {
        picture("menu");
        press("PracticeBtn");
        world_.run(0.3f);
        picture("loading");
        until([&] { return isOpen(SCENE_NAME::GAMEPLAY); });
        world_.run(2.5f);
        picture("versus");
        until([] { return battle().Pace.BattleTimeManager.Running; });
        press("StickerChatBtn");
        world_.run(0.5f);
        picture("stickers");
        const Vec2 first = placeOf(*world_.find("StickerAvatarGroup_GC")->child(0));
        drag(first, first);
        world_.run(0.5f);
        picture("sticker");

        for (float next = 1; !battle().IsCompleteBattle; world_.run(0.5f)) {
            watch();
            order();
            if (battle().Pace.BattleTimeManager.BattleTime < next) continue;
            picture("fight");
            next += 20;
        }
        picture("castle_falls");
        if (folder_.empty()) tellMemory("battle");
        until([&] { return isShown("BtnPanel"); });
        world_.run(0.3f);
        picture("end");
        press("StatisticsBtn");
        world_.run(0.5f);
        picture("statistics");
        press("CloseBtn");
        world_.run(0.5f);
        press("OkBtn");
        until([&] { return isOpen(SCENE_NAME::MENU); });
        world_.run(1);
        picture("menu");
    }

    void watchItAgain() {
        press("ActivityLogBtn");
        world_.run(1);
        press("WatchBtn");
        world_.run(1);
        until([] { return battle().Pace.BattleTimeManager.BattleTime > 15; });
        picture("replay");
        press("CloseBtn");
        world_.run(0.5f);
        picture("replay_leave");
        press("ReviewDialogOkBtn");
        until([&] { return isOpen(SCENE_NAME::MENU); });
    }

    void openMenu() {
        world_.loadScene(std::string(SCENE_NAME::MENU));
        world_.run(2);
    }

    void visitMenu() {
        makeVeteran(*PlayerData::Instance);
        openMenu();
        for (const char* tab : {"Tournament", "Channel", "Shop", "Cards", "Battle"}) {
            press(tab);
            world_.run(1);
            picture(tab);
        }
        press("TrophyTomeBtn");
        world_.run(1);
        picture("books");
        press("TrophyTomeBtn");
        world_.run(1);
        press("FightBtn");
        world_.run(1);
        picture("searching");
        IMenuScreen& menu = *IMenuScene::Instance->screen();
        menu.GetTabStartBattleGUI()->OnBtnCancelSearchingTouch();
        world_.run(1);
        IDialogs& dialogs = *menu.dialogs();
        for (const auto& [name, show] : MenuDialogs::all()) {
            show(dialogs);
            if (!dialogs.IsDialogActive()) continue;
            world_.run(2.5f);
            picture(name);
            MenuDialogs::hide(dialogs);
        }
    }

    // The menu's first lesson, as a player takes it who has fought one battle.
    void takeLesson() {
        PlayerData::Instance->PlayerDataFile.IsPassedMenuTutorial = false;
        openMenu();
        world_.run(2);
        picture("lesson_look");
        press("InfoBtn");
        world_.run(1.5f);
        picture("lesson_close");
        press("CloseButtonHighlight");
        world_.run(2);
        picture("lesson_drag");
        const ICardsTab::Lesson lesson = IMenuScene::Instance->screen()->GetTabCardEquipment()->lesson();
        drag(placeOf(*lesson.Card), placeOf(*lesson.DeckSlot));
        world_.run(2.5f);
        picture("lesson_home");
        press("Battle");
        world_.run(2.5f);
        picture("lesson_name");
        press("AvatarInfoBtn");
        world_.run(1);
        picture("account");
    }

    static GameManagerController& battle() { return *GameManagerController::Instance; }
    static float stamina() { return battle().Sides.home()->StaminaManager.GetCurrentStamina(); }
    bool isOpen(std::string_view scene) const {
        return world_.sceneName() == scene && LoadingController::Instance->CanvasGroup_CP->alpha() == 0;
    }
    bool isShown(std::string_view panel) const {
        const SceneObject* object = world_.find(panel);
        return object && object->component<CanvasGroup>()->alpha() > 0.9f;
    }
    Vec2 placeOf(const SceneObject& control) const { return control.rectangle()->worldBounds().center(); }

    // Waits, but not for what never comes.
    template <class Condition>
    void until(Condition condition) {
        constexpr double kLongest = 900;  // seconds of the game
        for (const double end = world_.unscaledTime() + kLongest; !condition(); world_.step()) {
            if (world_.unscaledTime() < end) continue;
            picture("stuck");
            std::fprintf(stderr, "the tour is stuck in %s\n", world_.sceneName().c_str());
            std::exit(1);
        }
    }

    void tellMemory(const char* where) {
        for (int i = 0; i < 50; ++i) {  // as long as the card keeps what is not shown any more
            world_.step();
            paintWorld(world_, list_);
            window_.show(list_);
        }
        long pages = 0, resident = 0;
        if (std::ifstream status("/proc/self/statm"); status >> pages >> resident)
            std::printf("%s %ld MB\n", where, resident * 4 / 1024);
        std::fflush(stdout);
    }

    void picture(std::string_view name) {
        paintWorld(world_, list_);
        if (folder_.empty()) return window_.show(list_);
        const std::string file = join(folder_, "/", 100 + pictures_++, "_", name, ".png");
        for (const std::string& fault : Eyes(world_).faults())
            std::printf("%s: %s\n", std::string(name).c_str(), fault.c_str());
        const int width = options_.width, height = options_.height;
        if (!platform::writePng(file, window_.renderer().picture(list_, width, height), width, height))
            std::fprintf(stderr, "cannot write %s\n", file.c_str());
    }

    void press(std::string_view control) {
        const SceneObject* found = world_.find(control);
        // Every dialog has a CloseBtn; the closed ones lie far above the screen.
        constexpr float kOutOfSight = 5000;
        for (const Button* button : world_.findAll<Button>())
            if (found && placeOf(*found).y > kOutOfSight && button->object().name() == control)
                found = &button->object();
        if (!found) return void(std::fprintf(stderr, "there is no %s\n", std::string(control).c_str()));
        drag(placeOf(*found), placeOf(*found));
    }
    void drag(Vec2 from, Vec2 to, std::string_view name = {}) {
        Input& input = world_.system<Input>();
        input.press(0, from);
        for (int i = 1; i <= 10; ++i) {
            world_.step();
            input.move(0, lerp(from, to, static_cast<float>(i) / 10));
        }
        world_.run(0.1f);
        if (!name.empty()) picture(name);
        input.release(0, to);
        world_.run(0.1f);
    }

    // What lasts only a moment.
    void watch() {
        for (const char* panel : {"TitanWarningGUI", "GettingHomeStarPanel", "GettingVisitorStarPanel"})
            if (isShown(panel)) picture(panel);
    }

    void order() {
        const GUIController& screen = *GUIController::Instance;
        if (screen.UpgradeGUI->UpgradeReadyPnl->isActive()) {
            if (!screen.UpgradeGUI->UpgradeBtn->isInteractable) return;
            press("UpgradeBtn");
            world_.run(0.7f);
            return picture("level_up");
        }
        const GUISlot& card = *screen.EquippedSlots[0]->Slots[static_cast<std::size_t>(drops_ % 5)];
        if (stamina() < static_cast<float>(card.Cost)) return;
        const Vec2 place = Camera::main()->worldToScreen(Vec3(beforeTheEnemy()));
        drag(placeOf(card.object()), place, drops_ < 5 ? "drag" : "");
        ++drops_;
    }

    static Vec2 beforeTheEnemy() {
        Vec2 foremost{9, 0.5f};
        for (const ClientTeamSoldier* team : KingdomManagerClient::current()->EnemyKingdom()->Army)
            for (const ClientSoldier* soldier : team->Soldiers)
                if (Vec2 place = soldier->object().position().xy(); place.x < foremost.x) foremost = place;
        return {std::min(std::max(foremost.x, -4.0f), FieldController::Instance->LimitPos()) - 0.6f, foremost.y};
    }

    World& world_;
    platform::Window& window_;
    const platform::Options& options_;
    std::string folder_;
    DrawList list_;
    int pictures_ = 0, drops_ = 0;
};

}  // namespace

int main(int argc, char** argv) {
    platform::Options options;
    std::string folder;
    int battles = 0;
    CommandLine line("tour: plays a whole game by touch and saves a picture of every screen on its way",
                     options.ofWorld({{"--pictures", "FOLDER", "where they are saved", folder},
                                      {"--battles", "N",
                                       "goes that road so many times, from land to land, and tells the memory in place "
                                       "of the pictures",
                                       battles}}));
    if (!line.read(argc, argv)) return line.status();
    if (folder.empty() && battles == 0) return line.refuse("--pictures FOLDER is missing");
    std::string problem;
    platform::Window window;
    if (!window.open("Tour", options, true, problem)) {
        std::fprintf(stderr, "%s\n", problem.c_str());
        return 1;
    }
    if (!folder.empty()) std::filesystem::create_directories(folder);
    World world({std::max<std::uint64_t>(options.seed, 1), options.data});
    World::Use use(world);
    screen() = options.screen();
    Tour tour(world, window, options, folder);
    if (battles > 0)
        tour.measure(battles);
    else
        tour.play();
}
