/*
 * Brings the animals and clouds below the spawner's object to life. Initialize gathers squirrels
 * and clouds for the regular update and starts the butterflies, whose endless tweens then need no
 * further calls. Populate walks the gathered squirrels, so before Initialize it would change
 * nothing.
 */
#include "battle/client/BackgroundSpawner.h"

#include "engine/base/Text.h"
#include "engine/pictures/Figure.h"
#include "engine/pictures/SpriteRenderer.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Resources.h"
#include "names/VornUtil.h"

using engine::Vec2;
using engine::Vec3;

namespace {
constexpr std::string_view SQUIRREL_IDLE = "01_idle", SQUIRREL_JUMP = "02_jump", SQUIRREL_RUN = "03_run";
}

void BackgroundSpawner::Initialize() {
    squirrels_ = object().findAll<Squirrel>();
    clouds_ = object().findAll<FlyingCloud>();
    for (Butterfly* butterfly : object().findAll<Butterfly>()) butterfly->PlayButterflyAnimation();
}

void BackgroundSpawner::UpdateBackgroundSpawner(float updateTime) {
    for (Squirrel* squirrel : squirrels_) squirrel->UpdateSquirrel(updateTime);
    for (FlyingCloud* cloud : clouds_) cloud->UpdateFlyingCloud(updateTime);
}

void BackgroundSpawner::Populate(MINI_MAP land, bool isLeft) {
    // The side is judged by where the animal is now; one at exactly 0 belongs to the right half.
    for (Squirrel* squirrel : squirrels_)
        if ((squirrel->object().position().x < 0) == isLeft) squirrel->LiveIn(land);
}

void Squirrel::created() {
    VornGameObject::created();
    skeleton_ = object().component<engine::Skeleton>();
    home_ = object().position();
    if (world().cosmetic.chance(50)) become("Rabbit");
    skeleton_->set(SQUIRREL_IDLE, true);
}

// If the figure cannot be loaded, the present animal stays. Each figure needs the same three
// animation names, as the spells use them for whatever lives here.
void Squirrel::become(std::string_view animal) {
    auto figure = engine::share<engine::Figure>(engine::join("Spines/Animals/", animal));
    if (!figure) return;
    skeleton_->swap(figure->data, figure->look);
    skeleton_->set(SQUIRREL_IDLE, true);
}

void Squirrel::LiveIn(MINI_MAP land) {
    constexpr std::string_view kAnimals[] = {"", "Penguin", "Lizard", "FireBeetle"};  // by MINI_MAP
    // A new MINI_MAP value needs an entry in kAnimals, or this index runs past its end.
    if (const std::string_view animal = kAnimals[static_cast<std::size_t>(land)]; !animal.empty()) become(animal);
}

void Squirrel::UpdateSquirrel(float updateTime) {
    left_ -= updateTime;
    if (left_ > 0) return;
    // A run's tween takes MoveTime as well, so the next choice comes when it is over. With a
    // second place, half of the spells are runs, a quarter idle and a quarter hops.
    left_ = MoveTime;
    engine::Random& random = world().cosmetic;
    if (Way.length() > 0 && random.chance(50)) return run();
    skeleton_->set(random.chance(50) ? SQUIRREL_IDLE : SQUIRREL_JUMP, true);
}

void Squirrel::run() {
    isAway_ = !isAway_;
    // Both ends are reckoned from home_, not from the present place, so errors cannot add up over
    // many runs.
    const Vec3 target = isAway_ ? home_ + Way : home_;
    const Vec3 scale = object().localScale();
    const bool toRight = target.x > object().position().x;  // its picture looks to the left
    // The absolute value keeps a second run in the same direction from flipping the picture back.
    object().setLocalScale({toRight ? -std::abs(scale.x) : std::abs(scale.x), scale.y, scale.z});
    skeleton_->set(SQUIRREL_RUN, true);
    engine::tween::move(object(), target, MoveTime);
}

void Butterfly::PlayButterflyAnimation() {
    std::vector<Vec3> path;
    const Vec3 place = object().position();
    for (std::size_t i = 0; i + 1 < Positions.size(); ++i) {
        const Vec2 from = place.xy() + Positions[i].xy(), to = place.xy() + Positions[i + 1].xy();
        const Vec3 handle(VornUtil::GetThirdPointOfTriangle(from, to, Positions[i].z), place.z);
        // One handle serves as both control points of the curve. The path holds the start and
        // three points for each stretch, so three Positions make 7 points; fewer than two make
        // none.
        if (path.empty()) path.emplace_back(from, place.z);
        path.insert(path.end(), {handle, handle, Vec3(to, place.z)});
    }
    if (path.empty()) return;
    engine::tween::moveAlong(object(), std::move(path), MoveTime).thereAndBack(engine::Tween::kForever);
    // It turns at each end.
    const Vec3 scale = object().localScale();
    const float first = Positions.back().x > 0 ? -1.0f : 1.0f;
    // The value passes 1 just as the butterfly reaches the far end and starts again at 0 when it
    // is back, which keeps its turns in step with the path. The scale was read once, so signs do
    // not pile up.
    engine::tween::value(object(), 0, 2, 2 * MoveTime, [this, scale, first](float way) {
        object().setLocalScale({scale.x * (way < 1 ? first : -first), scale.y, scale.z});
    }).repeat(engine::Tween::kForever);
}

void FlyingCloud::UpdateFlyingCloud(float updateTime) {
    constexpr float kEdge = 8, kHaze = 1.5f;  // a wide screen shows the edge: there it comes and goes unseen
    const float x = object().position().x + Speed * updateTime;
    object().setX(x >= kEdge ? -kEdge : x);
    auto& picture = *object().component<engine::SpriteRenderer>();
    // Fully visible up to 6.5 from the middle, half at 7.25 and gone at 8, which hides the jump
    // from one edge to the other.
    picture.setColor(picture.color().withAlpha(engine::clamp01((kEdge - std::abs(object().position().x)) / kHaze)));
}

COMPONENT(Squirrel) { TAKES(Way, MoveTime); }
COMPONENT(Butterfly) { TAKES(Positions, MoveTime); }
COMPONENT(FlyingCloud) { TAKES(Speed); }
COMPONENT(BackgroundSpawner) {}
