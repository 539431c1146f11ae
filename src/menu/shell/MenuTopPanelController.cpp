#include "menu/shell/MenuTopPanelController.h"

#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"
#include "names/Cards.h"
#include "names/GameSettings.h"
#include "names/VornUtil.h"

using namespace engine;

namespace {
constexpr float kCountSeconds = 1, kRestSeconds = 0.25f, kFillSeconds = 0.5f;

float part(int of, int whole) { return whole > 0 ? static_cast<float>(of) / static_cast<float>(whole) : 0; }
}  // namespace

void MenuTopPanelController::created() {
    VornGameObject::created();
    fullWidth_ = ProcessXp->size().x;
    ProcessXpEffect->stop();
}

void MenuTopPanelController::RefreshMenuTopPanelInfo(const PlayerData& playerData) {
    const SavedPlayerData& profile = playerData.PlayerDataFile;
    _NextExpToLevelUp = profile.Design_Data.NextLevelExpPoint;
    // The highest level takes no more: it is full.
    const int xp = profile.Level < GAME_SETTING::MAX_PLAYER_LEVEL ? profile.LevelXP : _NextExpToLevelUp;
    LevelTxt->setText(text(profile.Level));
    LevelXPTxt->setText(text(xp));
    LevelMaxXPTxt->setText(text(_NextExpToLevelUp));
    TotalCardTxt->setText(
        join(playerData.UnlockSoldierKinds.size(), "/", ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS.size()));
    purse(CURRENCY::COIN).Show(profile.Coin);
    purse(CURRENCY::GEM).Show(profile.Money);
    purse(CURRENCY::TALENT_STONE).Show(profile.TalentStone);
    UpdateProcessXpImgSize(xp, _NextExpToLevelUp);
    ProcessXpEffect->clear();
    UpdateStaminaGUI(profile.RemainStaminaForEnterBattle, profile.MaxRemainStaminaForEnterBattle);
}

void MenuTopPanelController::UpdateProcessXpImgSize(int xp, int maxXp) {
    ProcessXp->setSize({fullWidth_ * std::min(part(xp, maxXp), 1.0f), ProcessXp->size().y});
}

void MenuTopPanelController::UpdateStaminaGUI(int stamina, int maxStamina) {
    const bool isFull = stamina == maxStamina;
    tween::scale(*StaminaCoreImg, {part(stamina, maxStamina), 1, 1}, kFillSeconds).ease(Ease::OUT_CUBIC);
    StaminaTxt->setText(join(stamina, "/", maxStamina));
    FullStaminaBtn->isInteractable = !isFull;
    FullStaminaBtn->object().setActive(!isFull);
    FullStaminaDisableImg->setAlpha(isFull ? 1 : 0);
    NextEnergyTimeTxt->setAlpha(isFull ? 0 : 1);
}

void MenuTopPanelController::UpdateNextEnergyTimeText(int minute, int second) {
    NextEnergyTimeTxt->setText(VornUtil::GetClockText(static_cast<float>(minute * 60 + second)));
}

void MenuTopPanelController::ProcessGainXp(int thisXP, int desXP, Action callback) {
    start(countUp(thisXP, desXP, std::move(callback)));
}

void MenuTopPanelController::FillOldLevel(int oldLevel, Action callback) {
    _NextExpToLevelUp = DesignHelper::GetDesignPlayerData(oldLevel).NextLevelExpPoint;
    LevelTxt->setText(text(oldLevel));
    LevelMaxXPTxt->setText(text(_NextExpToLevelUp));
    ProcessGainXp(0, _NextExpToLevelUp, std::move(callback));
}

Routine MenuTopPanelController::countUp(int from, int to, Action callback) {
    ProcessXpEffect->play();
    auto display = [this](int xp) {
        LevelXPTxt->setText(text(xp));
        UpdateProcessXpImgSize(xp, _NextExpToLevelUp);
    };
    for (float elapsed = 0; elapsed <= kCountSeconds; elapsed += world().deltaTime()) {
        display(from + cutToInt(static_cast<float>(to - from) * elapsed / kCountSeconds));
        co_await nextFrame();
    }
    display(to);
    ProcessXpEffect->stop();
    co_await seconds(kRestSeconds);
    if (callback) callback();
}

void MenuTopPanelController::AnimateTextTopPanelAfterLevelUp(const PlayerData& playerData, Action callback) {
    RefreshMenuTopPanelInfo(playerData);
    SceneObject& level = LevelTxt->object();
    tween::cancel(level);
    Sequence jump = tween::sequence(level);
    jump.wait(0.25f).append(tween::scale(level, {1.5f, 1.5f, 1.5f}, 0.15f));
    jump.wait(0.25f).append(tween::scale(level, {1, 1, 1}, 0.15f));
    jump.then(std::move(callback));
}

void MenuTopPanelController::OnFullStaminaTouch() {
    IMenuScreen& screen = menuScreen();
    if (const IHomeTab* home = screen.GetTabStartBattleGUI(); home && home->IsSearchingBattle()) return;
    screen.dialogs()->ShowBuyFullStaminaDialog({}, true);
}

COMPONENT(MenuTopPanelController) {
    NEEDS(LevelTxt, LevelXPTxt, LevelMaxXPTxt, TotalCardTxt, Purses, StaminaTxt, NextEnergyTimeTxt, ProcessXp,
          ProcessXpEffect, StaminaCoreImg, FullStaminaBtn, FullStaminaDisableImg);
    HANDLES(OnFullStaminaTouch);
}
