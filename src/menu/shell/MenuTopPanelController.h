#pragma once
// The bar on top of the menu: level, experience, cards, currencies and energy, as the last refresh read them from the
// profile.
#include "engine/controls/Button.h"
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "engine/pictures/Particles.h"
#include "engine/scene/Rectangle.h"
#include "menu/shell/Menu.h"
#include "menu/shell/Purse.h"
#include "profile/PlayerData.h"
#include "services/VornGameObject.h"

class MenuTopPanelController : public VornGameObject {
public:
    void created() override;

    // While a level-up waits to be shown the bar stays at the old level, which fills before the player's eyes.
    void RefreshMenuTopPanelInfo(const PlayerData& playerData);
    static bool IsLevelUpAhead(const PlayerData& playerData);  // friends who meet see it later
    void UpdateStaminaGUI(int stamina, int maxStamina);
    void UpdateNextEnergyTimeText(int minute, int second);  // until the next point of energy

    // Counts the experience from one number to another; the callback comes a moment after its end.
    void ProcessGainXp(int thisXP, int desXP, Action callback);
    void FillOldLevel(const PlayerData& playerData, Action callback);  // the same from nothing to all that it takes
    // The new level jumps at the player.
    void AnimateTextTopPanelAfterLevelUp(const PlayerData& playerData, Action callback);

    void OnFullStaminaTouch();
    Purse& purse(CURRENCY kind) { return *Purses[static_cast<std::size_t>(kind)]; }

    engine::TextControl *LevelTxt = nullptr, *LevelXPTxt = nullptr, *LevelMaxXPTxt = nullptr, *TotalCardTxt = nullptr,
                        *StaminaTxt = nullptr, *NextEnergyTimeTxt = nullptr;
    std::array<Purse*, engine::enumCount<CURRENCY>> Purses{};
    engine::Rectangle* ProcessXp = nullptr;  // as wide as the experience is full
    engine::ParticleSystem* ProcessXpEffect = nullptr;
    engine::SceneObject* StaminaCoreImg = nullptr;  // scaled as the energy is full
    engine::Button* FullStaminaBtn = nullptr;
    engine::Image* FullStaminaDisableImg = nullptr;

private:
    void showLevel(int level, const Ser_PlayerDesignData& design, int xp);
    void showXp(int xp);
    engine::Routine countUp(int from, int to, Action callback);

    int _NextExpToLevelUp = 1;
    int oldLevelXp_ = 0;   // as far as the old level has filled
    float fullWidth_ = 0;  // of the experience bar
};
