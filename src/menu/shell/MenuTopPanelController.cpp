#include "menu/shell/MenuTopPanelController.h"

#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"
#include "menu/shell/MatchSearch.h"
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
    if (IsLevelUpAhead(playerData))
        showLevel(profile.Level - 1, DesignHelper::GetDesignPlayerData(profile.Level - 1), oldLevelXp_);
    else
        showLevel(profile.Level, profile.Design_Data, profile.LevelXP);
    TotalCardTxt->setText(
        join(playerData.UnlockSoldierKinds.size(), "/", ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS.size()));
    purse(CURRENCY::COIN).Show(profile.Coin);
    purse(CURRENCY::GEM).Show(profile.Money);
    purse(CURRENCY::TALENT_STONE).Show(profile.TalentStone);
    ProcessXpEffect->clear();
    UpdateStaminaGUI(profile.RemainStaminaForEnterBattle, profile.MaxRemainStaminaForEnterBattle);
}

bool MenuTopPanelController::IsLevelUpAhead(const PlayerData& playerData) {
    return playerData.PlayerDataFile.IsHaveBonusCharacters && !playerData.BonusSoldierKinds.empty() &&
           !MatchSearch::IsMeeting;
}

void MenuTopPanelController::showLevel(int level, const Ser_PlayerDesignData& design, int xp) {
    _NextExpToLevelUp = design.NextLevelExpPoint;
    LevelTxt->setText(text(level));
    LevelMaxXPTxt->setText(text(_NextExpToLevelUp));
    // The highest level takes no more: it is full.
    showXp(level < GAME_SETTING::MAX_PLAYER_LEVEL ? xp : _NextExpToLevelUp);
}

void MenuTopPanelController::showXp(int xp) {
    LevelXPTxt->setText(text(xp));
    ProcessXp->setSize({fullWidth_ * std::min(part(xp, _NextExpToLevelUp), 1.0f), ProcessXp->size().y});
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

void MenuTopPanelController::FillOldLevel(const PlayerData& playerData, Action callback) {
    RefreshMenuTopPanelInfo(playerData);
    ProcessGainXp(0, _NextExpToLevelUp, std::move(callback));
}

Routine MenuTopPanelController::countUp(int from, int to, Action callback) {
    ProcessXpEffect->play();
    auto display = [this](int xp) { showXp(oldLevelXp_ = xp); };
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
