// The home tab's way into a battle: what it checks, and how it looks while an opponent is searched for.
#include "engine/scene/Browser.h"
#include "engine/scene/Rectangle.h"
#include "menu/home/StartBattleTabGUI.h"
#include "menu/shell/MatchSearch.h"
#include "online/client/AuthenticationController.h"
#include "online/client/FirebaseModuleManagerController.h"
#include "profile/PlayerData.h"
#include "services/AudioController.h"
#include "services/ChangingSettings.h"

using namespace engine;

namespace {
constexpr float kChangeSeconds = 0.3f, kMusicSeconds = 2, kCloser = 1.2f, kPanelSeconds = 0.15f;
constexpr float kDoubleTap = 0.5f;  // seconds from one touch to a second one that means the same
constexpr float kBelow = 400;       // where the controls of the search wait, under their places

// Who plays by himself alone has no service that could know him.
bool isSignedIn() {
    // Only a service that is there but has no User counts as not signed in.
    const FirebaseModuleManagerController* online = FirebaseModuleManagerController::Instance;
    return !online || !online->HasService() || online->Authentication_GC->User;
}
void playMusic(std::string_view music) { AudioController::get().PlayMusic(music, true, kMusicSeconds, kMusicSeconds); }
}  // namespace

// ---- into a battle ----

void StartBattleTabGUI::prepareBattle(bool isWithoutReward) {
    playMusic(AudioClipDefines::BG_INGAME_LOADING);
    // The land is the one on the page in front at this moment. It is stored before a search or an
    // offline battle begins.
    PLAYER_SCENE_DATA::SELECTED_MINI_MAP = MapSlotManager_GC->GetSeletedMiniMap();
    PLAYER_SCENE_DATA::IS_PLAY_WITHOUT_REWARD = isWithoutReward;
}

void StartBattleTabGUI::OnBtnStarBattleOnlinePressed() {
    if (GAME_SETTING::GAME_MODE == GAME_MODE::TUTORIAL) return;
    // The connection is checked before stamina, so nobody is offered stamina while signed out.
    if (!isSignedIn()) return menuScreen().ShowLostConnection();
    if (!IMenuScene::Instance->CheckEnoughStaminaForBattle())
        return menuScreen().dialogs()->ShowBuyFullStaminaDialog({true}, true);
    search(false);
}

// Goes past the checks for lesson, sign-in and stamina, and marks the battle as one without
// reward.
void StartBattleTabGUI::OnBtnStartBattleOnlinePressedWithoutCheckStamina() { search(true); }

void StartBattleTabGUI::OnBtnStartBattleOfflinePressed() {
    if (GAME_SETTING::GAME_MODE == GAME_MODE::TUTORIAL) return;
    // Too little stamina does not stop practice; it only takes the reward away.
    prepareBattle(!IMenuScene::Instance->CheckEnoughStaminaForBattle());
    IMenuScene::Instance->PlayOfflineMode();
}

void StartBattleTabGUI::search(bool isWithoutReward) {
    // changing_ runs through the whole search and also while its look is being taken back, so a
    // new search can begin only after hideSearch has ended.
    if (changing_.isRunning() || isSearching_) return;
    prepareBattle(isWithoutReward);
    isSearching_ = true;
    IMenuScene::Instance->StartFindingMatchProcessing();
    changing_ = start(displaySearch());
}

void StartBattleTabGUI::OnBtnCancelSearchingTouch() {
    if (!CancelBtn->isActiveSelf() || !isSearching_) return;
    isSearching_ = false;
    IMenuScene::Instance->CancelFindingMatch();
    // displaySearch loops without end, so it has to be stopped before the look is changed back;
    // otherwise it would go on writing its text.
    changing_.stop();
    changing_ = start(hideSearch());
    playMusic(AudioClipDefines::BG_INGAME_MAIN_MENU);
}

// ---- how it looks ----

void StartBattleTabGUI::setSearchShown(bool isShown) {
    menuScreen().SetTabBarEnabled(!isShown);
    DeactiveScrollview->catchesTouches = isShown;
    for (SceneObject* part : {&DeactiveCanvasGroup->object(), CancelBtn, &SearchingBattleTxt->object()})
        part->setActive(isShown);
    MapSlotManager_GC->Page_GC->object().setActive(!isShown);
    // The arrows beside the lands go and come as they do when the view is dragged.
    isShown ? MapSlotManager_GC->FadeOutObjectsInBeginDrag() : MapSlotManager_GC->FadeInObjectsInEndDrag();
}

// Everything goes dark, the land comes closer, and text and button rise from below; or all that back.
void StartBattleTabGUI::changeSearchLook(bool isShown) {
    const Ease fading = isShown ? Ease::OUT_EXPO : Ease::IN_EXPO;
    const float size = isShown ? kCloser : 1;
    SceneObject& lands = MapSlotManager_GC->object();
    tween::scale(lands, {size, size, size}, kChangeSeconds).ease(fading);
    tween::fade(FightBtn->object(), *FightBtn, isShown ? 0 : 1, kChangeSeconds).ease(Ease::OUT_EXPO);
    // The dark cover starts from the opposite end each time, whereas the battle button fades from
    // whatever alpha it has.
    DeactiveCanvasGroup->setAlpha(isShown ? 0 : 1);
    tween::fade(DeactiveCanvasGroup->object(), *DeactiveCanvasGroup, isShown ? 1 : 0, kChangeSeconds).ease(fading);

    // With y = 100 a control rises from -300 to 100 when shown and sinks from 100 to -300 when
    // hidden. The resting heights come from Initialize, as the current position may be anywhere on
    // that way.
    auto move = [isShown](SceneObject& control, float y) {
        setLocalY(control, isShown ? y - kBelow : y);
        tween::moveLocalY(control, isShown ? y : y - kBelow, kChangeSeconds)
            .ease(isShown ? Ease::OUT_BACK : Ease::IN_BACK);
    };
    move(*CancelBtn, cancelY_);
    move(SearchingBattleTxt->object(), textY_);
}

Routine StartBattleTabGUI::displaySearch() {
    // The parts have to be active before they are ordered and moved.
    setSearchShown(true);
    // Each call puts its part last, so the order of this list becomes their order among the
    // children, with the cancel button at the end.
    for (SceneObject* part : {DeactivePanel, &MapSlotManager_GC->object(), &DeactiveScrollview->object(),
                              &SearchingBattleTxt->object(), CancelBtn})
        part->setLastSibling();
    tellSearch(0);
    SearchingBattleTxt->StartAnim();
    auto& cancel = *CancelBtn->component<Button>();
    cancel.isInteractable = false;  // it comes to where the battle button was
    changeSearchLook(true);
    co_await seconds(kChangeSeconds);
    AudioController::get().PlaySound(AudioClipDefines::EFFECT_FIGHT_FIND_MATCH);
    // Together with the wait above this makes 0.5 seconds, so the second tap of a double tap on
    // the battle button does not cancel the search.
    co_await seconds(kDoubleTap - kChangeSeconds);
    cancel.isInteractable = true;
    const Browser& browser = world().part<Browser>();
    // Runs once a frame until the routine is stopped. While the browser is fetching, the start
    // moves along and the time waited stays 0.
    for (double begin = world().time();; co_await nextFrame()) {
        if (browser.isFetching()) begin = world().time();  // nobody can meet this page before
        tellSearch(static_cast<float>(world().time() - begin));
    }
}

void StartBattleTabGUI::tellSearch(float waited) {
    // Only a search for a friend has a text that depends on the time waited; otherwise it is the
    // one kept by Initialize.
    SearchingBattleTxt->PreDefineText =
        MatchSearch::IsForFriend() ? MatchSearch::FriendsText(world(), waited) : searching_;
}

Routine StartBattleTabGUI::hideSearch() {
    co_await nextFrame();
    changeSearchLook(false);
    co_await seconds(kChangeSeconds);
    // The parts are switched off only after their movement, or they would vanish at once.
    setSearchShown(false);
    // The scroll view is put first after the lands, so it ends up before them, and both lie before
    // the other children again.
    MapSlotManager_GC->object().setFirstSibling();
    DeactiveScrollview->object().setFirstSibling();
}

void StartBattleTabGUI::DisplaySelectMapPanel(bool isDisplay) {
    CanvasGroup& lands = *MapSlotManager_GC->object().component<CanvasGroup>();
    const float alpha = isDisplay ? 1 : 0;
    DeactiveCanvasGroup->object().setActive(true);
    // Lands and battle button go one way, the dark cover the other. Each starts at the opposite
    // end, so the fade looks the same whatever alpha was left.
    for (auto [group, to] : {std::pair{&lands, alpha}, {FightBtn, alpha}, {DeactiveCanvasGroup, 1 - alpha}})
        tween::fade(group->object(), *group, to, kPanelSeconds).from(1 - to).ease(Ease::IN_CUBIC);
    SceneObject& plane = DeactiveCanvasGroup->object();  // would catch touches though it is clear
    // When the lands are shown, the cover is switched off once its fade is over; when they are
    // hidden it stays active.
    if (isDisplay) tween::wait(plane, kPanelSeconds).then([&plane] { plane.setActive(false); });
}
