#include "battle/client/DruidMagicRope.h"

#include "battle/client/ClientSoldier.h"
#include "engine/scene/ComponentTable.h"
#include "names/UnitClass.h"

namespace {
constexpr std::string_view kTie = "tie", kHold = "hold", kRelease = "release";
constexpr float kInFront = -0.001f;
}  // namespace

void DruidMagicRope::created() {
    VornGameObject::created();
    skeleton_ = object().component<engine::Skeleton>();
    skeleton_->onEnd(*this, [this](const engine::SkeletonEntryPtr& entry, bool isReplaced) {
        if (isReplaced) return;
        if (entry->name == kTie) skeleton_->set(kHold, true);
        if (entry->name == kRelease) skeleton_->clear(), object().setActive(false);
    });
}

void DruidMagicRope::Initialize(ClientSoldier& unit) {
    unit_ = unit;
    object().setParent(&unit.GetSpineSkeleton().object(), engine::Keep::LOCAL);
    object().setLocalScale(unitClass(unit.JobClass).Bulk);
    skeleton_->clear();
    UpdateMagicRope();
}

void DruidMagicRope::ShowCheckTieAnim() {
    object().setActive(true);
    const engine::SkeletonEntryPtr& entry = skeleton_->current();
    if (!entry || entry->name == kRelease) skeleton_->set(kTie, false);
}

void DruidMagicRope::DieTieAnim() {
    if (skeleton_->current() && skeleton_->current()->name != kRelease) skeleton_->set(kRelease, false);
}

void DruidMagicRope::UpdateMagicRope() {
    constexpr float kBelowBody = 0.2f;
    ClientSoldier* unit = unit_.get();
    if (!unit) return;
    engine::Vec2 place;
    if (unit->isFlying()) place = unit->bodyPlace() - engine::Vec2{0, kBelowBody * object().localScale().y};
    object().setLocalPosition({place, kInFront});
}

COMPONENT(DruidMagicRope) {}
