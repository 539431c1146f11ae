#pragma once
// A chest opens like a present: it leaps, the lid flies up, and the rewards spin out into a row. They belong to the
// player before it opens; the dialog only shows them.
#include <array>

#include "engine/controls/Button.h"
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "engine/pictures/Particles.h"
#include "engine/templates/Template.h"
#include "menu/dialogs/TreasureChest.h"
#include "menu/shell/IDialogGUIPanel.h"

class UnlockTreasureItem : public VornGameObject {
public:
    void AssignData(const UnlockTreasureItemsDescrition& reward);
    engine::Routine flyTo(engine::Vec3 place, float size, float delay);
    void hide();
    void goHome(float delay);  // a copy of it flies to the tab where the player finds it

    engine::Image* DisplayImage = nullptr;
    engine::CanvasGroup *CanvasGroup_GC = nullptr, *TextCanvasGroup_GC = nullptr;
    engine::TextControl* NumberTxt = nullptr;
    engine::SceneObject *FrontEffectContent = nullptr, *BackEffectContent = nullptr;
    engine::ParticleSystem* FireworkEffect = nullptr;

private:
    TAB_GUI home_{};
};

class UnlockTreasureItemDialog : public IDialogGUIPanel, public ITakes<TreasureArguments> {
public:
    static constexpr int REWARD_CACHE_SIZE = 5;

    void created() override;
    void AssignData(const TreasureArguments& arguments) override;
    void ShowDialog(Action callback, bool isAnim) override;
    void HideDialog(Action callback, bool isAnim) override;
    void OnTouchEvent();  // closes it, once all is shown

    engine::Checked<const engine::Template> ItemPrefab;
    TreasureChest* TreasureSkeleton = nullptr;
    engine::ParticleSystem* TreasureDuskEffect = nullptr;
    engine::SceneObject* TouchArea = nullptr;
    engine::Button* BtnClaim = nullptr;
    engine::Image* BtnClaimImg = nullptr;
    engine::TextControl* ClaimTxt = nullptr;
    engine::Vec3 CenterRewardLocalPosition;

private:
    engine::Routine Show();
    std::array<engine::Checked<UnlockTreasureItem>, REWARD_CACHE_SIZE> items_;
    std::size_t shown_ = 0;
    Action close_;
    engine::RoutineHandle reveal_;
    bool _IsHideAll = false, _IsFinished = false;
};
