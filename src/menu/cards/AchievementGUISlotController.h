/*
 * Declares a row of the achievements dialog, which repaints itself from the profile and carries
 * out its own claims. Initialize has to come first, as it sets the dialog and the ID and measures
 * the layout that later refreshes and effects return to.
 */
#pragma once
// An achievement: stars won, task, reward of the next star; and its progress, claim button or end, which take turns.
#include <array>

#include "design/Rewards.h"
#include "engine/controls/Button.h"
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "engine/pictures/Particles.h"
#include "services/VornGameObject.h"

// Only declared, because the dialog's header includes this one.
class AchievementDialogController;

class AchievementGUISlotController : public VornGameObject {
public:
    void Initialize(AchievementDialogController& dialog, ACHIEVEMENT achievementID);
    void RefreshGUI();
    void OnClaimBtn();
    // Finished rows give -10, unfinished ones their share of the goal, claimable ones 10 or 20.
    float sortKey() const;  // higher ones come first
    ACHIEVEMENT ID() const { return id_; }

    engine::TextControl *AchievementNameTxt = nullptr, *DescriptionTxt = nullptr, *RewardTitleTxt = nullptr,
                        *RewardValueTxt = nullptr, *RewardValueAnimTxt = nullptr, *RewardValuePlusAnimTxt = nullptr,
                        *CompleteTxt = nullptr, *ProcessNumberTxt = nullptr, *ProcessNumberMaxTxt = nullptr;
    // Index 0 is the first star; the entries below StarLevel are shown.
    std::array<engine::Image*, 3> StarImgs{};
    engine::Image *RewardIconImg = nullptr, *TreasureImg = nullptr, *ProcessCoreImg = nullptr;
    engine::Button* ClaimRewardBtn = nullptr;
    engine::CanvasGroup *ClaimBtnCanvasGroup = nullptr, *ProcessCanvasGroup = nullptr;
    engine::ParticleSystem* RewardFirework = nullptr;

private:
    Achievement current() const;
    void showProgress(const Achievement& achievement);
    void showReward(const Achievement& achievement);
    std::string description(const Achievement& achievement) const;
    // Takes the index in StarImgs, so 0 for the first star.
    engine::Routine ShowRewardEffect(int newStar);

    AchievementDialogController* dialog_ = nullptr;
    ACHIEVEMENT id_{};
    // Size of the progress bar when the goal is reached.
    engine::Vec2 fullBar_;
    float iconHome_ = 0, valueHome_ = 0;  // local y
};
