#include "battle/screen/GUIController.h"

#include "battle/screen/BattleNotices.h"
#include "battle/screen/GUIUpgrade.h"
#include "battle/screen/ITutorialSteps.h"
#include "battle/screen/LevelUpGUI.h"
#include "battle/screen/SpawnController.h"
#include "battle/session/GameManagerController.h"
#include "design/DesignHelper.h"
#include "engine/base/Log.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Screen.h"
#include "names/TextIds.h"
#include "profile/StickerHelper.h"
#include "services/DeviceUtil.h"
#include "services/PlayerText.h"
#include "services/PopUpDialogController.h"

using namespace engine;

namespace {
constexpr float kFlagsFade = 0.1f, kStarsFade = 0.2f, kScreenFade = 0.21f, kScreenFadeWait = 0.15f;  // seconds
constexpr float kSizeOn4x3 = 0.8f;

bool isHome(const std::string& clientID) { return GameManagerController::Instance->GetIsHome(clientID); }
}  // namespace

void GUIController::created() {
    VornGameObject::created();
    CreateSingleton(Instance, false, false);
    if (GameManagerController* battle = GameManagerController::Instance) battle->Screen_GC = this;
    TutHand->object().setActive(false);
    NextTitanPnl->setActive(false);
    StickerChatBtn->setActive(StickerGUI_GC && !GameManagerController::Instance->kind().isReplay());
    if (!VornUtil::Is4x3Resolution(screen().visible().size())) return;
    for (SceneObject* panel :
         {PlayerPanel[0], PlayerPanel[1], EnemyPanel[0], EnemyPanel[1], StartHomeSlide, StartEnemySlide})
        panel->setLocalScale(panel->localScale() * kSizeOn4x3);
}

void GUIController::Initialize() {
    if (StatisticsGUI_GC) StatisticsGUI_GC->HideGUI(false, nullptr);
    InitializeStartBattleAnim();
    InitializeGUIStars();
    if (StickerGUI_GC && !GameManagerController::Instance->kind().isReplay()) StickerGUI_GC->Initialize();
}

// ---- dialogs ----

void GUIController::ShowDisconnected(bool isWin, Callback onOK) {
    // The battle stands still now, and would leave a dragged card where it is.
    if (SpawnController* spawner = SpawnController::Instance) spawner->ClearSpawnningSoldier();
    using Text = LANGUAGE_TEXT_ID;
    const std::string& enemy = GameManagerController::Instance->Sides.enemy()->Name;
    showPopUpDialog(isWin ? join(enemy, " ", DesignHelper::GetDesignText(Text::DISCONNECT_WARNING_OTHER_PLAYER), " ",
                                 DesignHelper::GetDesignText(Text::DISCONNECT_WARNING_WINNER))
                          : std::string(DesignHelper::GetDesignText(Text::DISCONNECT_WARNING_OWN_PLAYER)),
                    std::move(onOK));
}

void GUIController::showPopUpDialog(const std::string& text, Callback btnOkPress) {
    PopUpDialogController::Open(text, std::move(btnOkPress));
}

// ---- names, clock, titans ----

void GUIController::SetPlayerNameTxt(const std::string& name) { setPlayerText(*PlayerName, name); }
void GUIController::SetPlayerTrophyTxt(int trophy) { PlayerTrophyTxt->setText(text(trophy)); }
void GUIController::SetEnemyNameTxt(const std::string& name) { setPlayerText(*EnemyNameTxt, name); }
void GUIController::SetEnemyTrophyTxt(int trophy) { EnemyTrophyTxt->setText(text(trophy)); }
void GUIController::ShowWarningTitanAppearance() { TitanWarningGUI->PlayWarning(); }
void GUIController::StopWarningTitanAppearance(bool) { TitanWarningGUI->StopWarning(); }

// ---- stamina ----

void GUIController::InitializeGUIStamina(const std::string& clientID, int index) {
    GUIStaminaElements.at(static_cast<std::size_t>(index))->Initialize(clientID);
}

void GUIController::UpdateGUIStamina(const std::string& clientID, float currentStamina, float maxStamina,
                                     float updateTime) {
    for (GUIStamina* bar : GUIStaminaElements)
        if (bar->ClientID == clientID) bar->UpdateGUIStamina(currentStamina, maxStamina, updateTime);
}

GUIStaminaType2* GUIController::previewBar(const std::string& clientID) const {
    for (GUIStamina* bar : GUIStaminaElements)
        if (auto* preview = dynamic_cast<GUIStaminaType2*>(bar); preview && bar->ClientID == clientID) return preview;
    return nullptr;
}

void GUIController::DisplayConsumedAreaGUIStamina(const std::string& clientID, float consumedEnergy) {
    if (GUIStaminaType2* bar = previewBar(clientID)) bar->DisplayConsumeArea(consumedEnergy);
}

void GUIController::ShowMissingStamina(float neededEnergy) {
    if (GUIStaminaType2* bar = previewBar(GameManagerController::Instance->GetClientID()))
        bar->ShowMissing(neededEnergy);
}

void GUIController::HideConsumedAreaGUIStamina(const std::string& clientID) {
    if (GUIStaminaType2* bar = previewBar(clientID)) bar->HideConsumeArea();
}

// ---- cards ----

GUISlotManager* GUIController::row(const std::string& clientID) const {
    for (GUISlotManager* slots : EquippedSlots)
        if (slots->ClientID == clientID) return slots;
    return nullptr;
}

void GUIController::InitializeSlots(const std::string& clientID, int index) {
    EquippedSlots.at(static_cast<std::size_t>(index))->Initialize(clientID);
}

void GUIController::createSlots(const std::string& clientID, const CharacterSoldierKind& card, int, int cost,
                                bool isEnemy) {
    if (GUISlotManager* slots = row(clientID)) slots->AddNewSlot(card, cost, isEnemy);
}

void GUIController::UpdateSlots(float, const std::string& clientID, float currentStamina) {
    if (GUISlotManager* slots = row(clientID)) slots->UpdateGUISlot(currentStamina);
}

void GUIController::UpgradeSlots(const std::string& clientID, int level) {
    if (GUISlotManager* slots = row(clientID)) slots->Upgrade(level);
}

void GUIController::ShowHiddenCard(const std::string& clientID, SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
    if (GUISlotManager* slots = row(clientID)) slots->ShowHiddenCard(race, soldierClass);
}

void GUIController::ResetSlots(const std::string& clientID) {
    if (GUISlotManager* slots = row(clientID)) slots->ResetSlots();
}

ClientTeamSoldier* GUIController::PullPendingClientTeam(int pendingID) {
    SpawnController* spawner = SpawnController::Instance;
    return spawner ? spawner->PullPendingClientTeam(pendingID) : nullptr;
}

// ---- kingdom level ----

void GUIController::UpdateUpgradeGUI(const std::string& clientID, float cooldownTime, float energyNextUpgrade,
                                     int level, bool isReadyUpgrade, bool isEnoughEnergy) {
    if (!isHome(clientID)) return;
    UpgradeGUI->UpdateGUI(cooldownTime, energyNextUpgrade, level, isReadyUpgrade, isEnoughEnergy);
    ITutorialSteps* tutorial = ITutorialSteps::current();
    if (tutorial && isReadyUpgrade && isEnoughEnergy && tutorial->IsDoneStepSecondHuntress())
        tutorial->ShowNextTutStep();
}

void GUIController::SetRunningUpgradeGUI(const std::string& clientID, bool isRunning) {
    if (isHome(clientID)) UpgradeGUI->SetRunning(isRunning);
}

void GUIController::ShowLevelUpEffect(const std::string& clientID, int level) {
    LevelUpGUI& side = *(isHome(clientID) ? PlayerLevelUpGUI : EnemyLevelUpGUI);
    // A kingdom that begins above the first level has not risen.
    if (!GameManagerController::Instance->Pace.BattleTimeManager.Running) return side.ShowLevel(level);
    side.ShowLevelUpAnimation(level);
}

void GUIController::SetFlagSkeletonsAlpha(float alpha) {
    for (LevelUpGUI* side : {PlayerLevelUpGUI, EnemyLevelUpGUI}) side->SetFlagSkeletonAlpha(alpha);
}

void GUIController::SetFlagSkeletonsActive(bool active) {
    for (LevelUpGUI* side : {PlayerLevelUpGUI, EnemyLevelUpGUI}) side->SetFlagSkeletonActive(active);
}

void GUIController::OnUpgradeBtnPress() { UpgradeGUI->OnUpgradeBtnPress(); }

// ---- start and end ----

void GUIController::InitializeStartBattleAnim() {
    if (StartBattleGUI) StartBattleGUI->Initialize("", "");
}
void GUIController::InitializeGUIStars() {
    if (StarController) StarController->Reset();
}
void GUIController::SetStartBattleHomeName(const std::string& name) {
    if (StartBattleGUI) StartBattleGUI->SetHomeName(name);
}
void GUIController::SetStartBattleVisitorName(const std::string& name) {
    if (StartBattleGUI) StartBattleGUI->SetVisitorName(name);
}
void GUIController::SetStartBattleHomeSlogan(const std::string& slogan) {
    if (StartBattleGUI) StartBattleGUI->SetHomeSlogan(slogan);
}
void GUIController::SetStartBattleVisitorSlogan(const std::string& slogan) {
    if (StartBattleGUI) StartBattleGUI->SetVisitorSlogan(slogan);
}

void GUIController::PlayStartBattleAnim(Callback onGone) {
    log::info("<>===### GUICONTROLLER PlayStartBattle ##---> ");
    StartBattleGUI ? StartBattleGUI->PlayStartBattleAnim(std::move(onGone)) : onGone();
}
void GUIController::PlayStartBattleForTutorialAnim(Callback onGone) {
    StartBattleGUI ? StartBattleGUI->PlayStartBattleForTutorialAnim(std::move(onGone)) : onGone();
}

void GUIController::SetStarPanelNames(const std::string& home, const std::string& enemy) {
    if (!StarController) return;
    StarController->SetHomePlayerName(home);
    StarController->SetEnemyPlayerName(enemy);
}

void GUIController::PlayGettingStarEffect(bool isHome, bool isMainPillar) {
    if (!StarController) return;
    isHome ? StarController->PlayHomeGettingStarAnim(isMainPillar)
           : StarController->PlayVisitorGettingStarAnim(isMainPillar);
}

void GUIController::AssignStatisticData(const StatisticsInformation& information) {
    if (StatisticsGUI_GC) StatisticsGUI_GC->AssignData(information);
}

void GUIController::DisplayStatisticGUI(bool isShowCloseBtn, bool isDisplay, bool isAnim, Callback callback) {
    if (!StatisticsGUI_GC) return;
    isDisplay ? StatisticsGUI_GC->DisplayGUI(isShowCloseBtn, isAnim, std::move(callback))
              : StatisticsGUI_GC->HideGUI(isAnim, std::move(callback));
}

void GUIController::InitializeGUIEndBattle(bool isWin, int numberStar, const BattleBonus& bonus) {
    if (EndBattleGUIController) EndBattleGUIController->Initialize(isWin, numberStar, bonus);
}

void GUIController::PlayEndBattleAnim() {
    tween::value(object(), 1, 0, kFlagsFade, [this](float alpha) { SetFlagSkeletonsAlpha(alpha); }).then([this] {
        SetFlagSkeletonsActive(false);
    });
    if (StarController) StarController->FadeOutGUIWhenEndBattle(kStarsFade);
    tween::fade(GameplayGUI->object(), *GameplayGUI, 0, kScreenFade).delay(kScreenFadeWait).then([this] {
        GameplayGUI->object().setActive(false);
    });
    if (EndBattleGUIController) EndBattleGUIController->PlayAnimEndBattle();
}

// ---- stickers ----

void GUIController::OnStickerChatTouch() {
    if (StickerGUI_GC && !StickerGUI_GC->IsDisplay()) StickerGUI_GC->ShowStickerGroup(true);
}

void GUIController::ShowPlayerSticker(const Sticker& sticker) {
    if (StickerGUI_GC) StickerGUI_GC->DisplayStickerDisplay(true, sticker);
    GameManagerController& battle = *GameManagerController::Instance;
    if (battle.kind().isOnline()) battle.SendPlayerSticker(sticker);
}

void GUIController::ShowEnemySticker(const Sticker& sticker) {
    if (StickerGUI_GC && StickerHelper::IsSticker(sticker)) StickerGUI_GC->DisplayStickerDisplay(false, sticker);
}

// ---- tutorial ----

void GUIController::DisplayHighlightCardTutorial(bool isDisplay) {
    EquippedSlots[0]->DisplayHighlightCardForTutorial(isDisplay);
}

void GUIController::InitTutHandOriginPositionClass(SOLDIER_CLASS tutSoldierClass) {
    for (const GUISlot* slot : EquippedSlots[0]->Slots) {
        if (slot->Kind.SoldierClass != tutSoldierClass) continue;
        TutHandOriginPosition = slot->object().position().xy();
        return;
    }
}

void GUIController::DisplayTutHandAnimation(bool isDisplay) {
    tween::cancel(TutHand->object());
    tutHand_.stop();
    TutHand->object().setActive(isDisplay);
    ITutorialSteps* tutorial = ITutorialSteps::current();
    if (isDisplay && tutorial)
        tutHand_ = start(dragTutHand(TutHandOriginPosition, tutorial->GetGUIDeployMarkPostion()));
}

Routine GUIController::dragTutHand(Vec2 from, Vec2 to) {
    SceneObject& hand = TutHand->object();
    TutHand->setAlpha(0);
    co_await nextFrame();
    while (true) {
        hand.setPosition(Vec3(from));
        hand.setLocalScale(1);
        tween::fade(hand, *TutHand, 1, 0.1f);
        co_await seconds(0.2f);
        tween::scale(hand, {0.7f, 0.7f, 0.7f}, 0.2f);
        co_await seconds(0.4f);
        tween::move(hand, Vec3(to), 1).ease(Ease::OUT_EXPO);
        co_await seconds(1);
        tween::scale(hand, {1, 1, 1}, 0.4f).ease(Ease::IN_CIRC);
        tween::fade(hand, *TutHand, 0, 0.4f).ease(Ease::IN_CIRC);
        co_await seconds(0.8f);
    }
}

void GUIController::ShowUpgradeTutHandAnim(bool isDisplay) {
    SceneObject& hand = TutHand->object();
    tween::cancel(hand);
    hand.setActive(isDisplay);
    if (!isDisplay) return;
    if (StickerGUI_GC && StickerGUI_GC->IsDisplay()) StickerGUI_GC->HideStickerGroup(true);  // it lies over the button
    hand.setPosition(UpgradeGUI->object().position());
    hand.setLocalScale(1);
    tween::fade(hand, *TutHand, 1, 0.15f).from(0).then([&hand] {
        tween::scale(hand, {0.8f, 0.8f, 0.8f}, 0.2f).ease(Ease::OUT_CUBIC).thereAndBack(Tween::kForever);
    });
}

COMPONENT(GUIController) {
    NEEDS(GUIStaminaElements, EquippedSlots, GameplayGUI, UpgradeGUI, PlayerLevelUpGUI, EnemyLevelUpGUI,
          TitanWarningGUI, BattleTimeTxt, NextTitanPnl, NextTitanTimeTxt, PlayerName, PlayerTrophyTxt, EnemyNameTxt,
          EnemyTrophyTxt, TutHand, StickerChatBtn);
    NEEDS(PlayerPanel, EnemyPanel, StartHomeSlide, StartEnemySlide);
    TAKES(StartBattleGUI, StarController, EndBattleGUIController, StatisticsGUI_GC, StickerGUI_GC);
    HANDLES(OnStickerChatTouch);
}
