#include "battle/client/ClientQueen.h"

#include "battle/client/LevelUpLooks.h"
#include "engine/base/Text.h"
#include "engine/scene/ComponentTable.h"

namespace {
constexpr std::string_view LOSE_ANIM_NAME = "anim_lose", ORDER_1_ANIM_NAME = "anim_oder_1",
                           ORDER_2_ANIM_NAME = "anim_oder_2", STAND_ANIM_NAME = "anim_stand",
                           WIN_ANIM_NAME = "anim_win";
}

void ClientQueen::created() {
    VornGameObject::created();
    skeleton_ = object().component<engine::Skeleton>();
    // Back to idling after everything else, unless something new has begun.
    skeleton_->onEnd(*this, [this](const engine::SkeletonEntryPtr& entry, bool) {
        constexpr float kPause = 0.01f;
        if (entry->name != LOSE_ANIM_NAME && entry->name != STAND_ANIM_NAME)
            after(kPause, [this] {
                if (!skeleton_->current() || skeleton_->current()->isEnded) PlayStandAnimation();
            });
    });
    PlayStandAnimation();
}

void ClientQueen::play(std::string_view animation, bool isLoop) {
    skeleton_->setToSetupPose();
    skeleton_->set(animation, isLoop);
}
void ClientQueen::PlayStandAnimation() { play(STAND_ANIM_NAME, true); }
void ClientQueen::PlayWinAnimation(bool isLoop) { play(WIN_ANIM_NAME, isLoop); }
void ClientQueen::PlayDeathAnimation() { play(LOSE_ANIM_NAME, false); }
void ClientQueen::PlayOrderAnimation() {
    play(world().cosmetic.chance(50) ? ORDER_1_ANIM_NAME : ORDER_2_ANIM_NAME, false);
}

void ClientQueen::RefreshSpineQueen(bool isHome, MINI_MAP map) {
    LevelUpLooks::change(*skeleton_, LevelUpLooks::GetQueenPath(isHome, map), false);
}

COMPONENT(ClientQueen) {}
