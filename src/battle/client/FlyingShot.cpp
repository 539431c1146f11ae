#include "battle/client/FlyingShot.h"

#include <numbers>

#include "battle/client/PoolingSystemHelper.h"
#include "battle/session/GameManagerController.h"
#include "engine/scene/ComponentTable.h"
#include "names/VornUtil.h"
#include "services/AudioController.h"

using engine::Ease;
using engine::Vec2;
using engine::Vec3;

namespace {

enum class Turn { NONE, ALONG_PATH, SPIN };

// How large the picture is on its way.
struct Size {
    float start = 1, middle = 1, end = 1;
};

}  // namespace

struct ShotKind {
    // The draw depth of start and aim: those given, each times its part, and a constant.
    struct Depth {
        float start = 0, aim = 0, plus = 0;
    } From, To;
    Turn Turning = Turn::ALONG_PATH;
    float SpinSpeed = 0;  // degrees a second, against the way
    Ease StraightEase = Ease::LINEAR;
    Size StraightSize, ArcSize;
    engine::Range ArcHeight;        // above the straight line, in world units
    float ArcHeightPerUnit = 0;     // more for a longer way
    bool SetsGroundOnFire = false;  // what hangs below its impact burns there
    bool IsAlwaysSeen = false;      // also on a way that hides others
};

namespace {

constexpr ShotKind::Depth kBeforeUnits{0, 0, -3}, kBeforeAll{0, 0, -9}, kOwn{1, 0, 0};
constexpr engine::Range kLow{0.2f, 0.2f};

// By SHOT_KIND.
constexpr ShotKind kShots[] = {
    // BURST
    {.From = kBeforeAll, .To = kBeforeAll, .Turning = Turn::NONE},
    // ARROW
    {.From = kBeforeUnits, .To = kBeforeUnits, .StraightEase = Ease::OUT_CUBIC, .StraightSize = {1, 0.75f, 0.5f}},
    // HUNTRESS_ARROW
    {.From = kBeforeUnits,
     .To = kBeforeUnits,
     .StraightSize = {1, 0.65f, 0.3f},
     .ArcSize = {0.3f, 1, 0.3f},
     .ArcHeight = kLow,
     .ArcHeightPerUnit = 0.1f},
    // FIRE_ARROW
    {.From = {1, 1, 0},
     .To = {0, 1, -3},
     .StraightSize = {1, 0.65f, 0.3f},
     .ArcSize = {0.3f, 1, 0.3f},
     .ArcHeight = {0.5f, 1}},
    // HARPOON
    {.From = {1, 0, -1},
     .To = {0, 1, -1},
     .StraightSize = {1, 0.94f, 0.5f},
     .ArcSize = {0.75f, 1.05f, 0.175f},
     .ArcHeight = {0.2f, 0.35f}},
    // WIND_CUTTER
    {.From = {0, 1, -0.1f},
     .To = {0, 1, -0.1f},
     .Turning = Turn::SPIN,
     .SpinSpeed = 800,
     .StraightSize = {1, 0.98f, 0.85f},
     .ArcSize = {0.85f, 1.1f, 0.85f},
     .ArcHeight = {0.15f, 0.25f},
     .IsAlwaysSeen = true},
    // MAGIC
    {.From = kBeforeAll, .To = kBeforeAll, .StraightEase = Ease::OUT_SINE, .StraightSize = {1, 0.7f, 0.5f}},
    // FIRE_BALL
    {.From = kBeforeAll, .To = kBeforeAll, .StraightSize = {0.6f, 1, 1}, .SetsGroundOnFire = true},
    // BOMB
    {.From = kOwn, .To = kBeforeUnits, .Turning = Turn::SPIN, .SpinSpeed = 500},
    // CANNON_BALL
    {.From = {0, 0, -4.5f},
     .To = {0, 0, -4.5f},
     .Turning = Turn::SPIN,
     .SpinSpeed = 180,
     .StraightSize = {0.5f, 1, 0.5f},
     .ArcSize = {0.5f, 1, 0.5f},
     .ArcHeight = kLow,
     .ArcHeightPerUnit = 0.1f},
};
static_assert(std::size(kShots) == engine::enumCount<SHOT_KIND>);

float depth(const ShotKind::Depth& rule, const FlyingShot::Flight& flight) {
    return rule.start * flight.From.z + rule.aim * flight.To.z + rule.plus;
}

}  // namespace

const ShotKind& FlyingShot::kind() const { return kShots[static_cast<std::size_t>(Kind)]; }

FlyingShot* FlyingShot::launch(std::string_view poolName, const Flight& flight) {
    engine::SceneObject* object = PoolingSystemHelper::GetGameObjectFromPool(poolName);
    FlyingShot* shot = object ? object->component<FlyingShot>() : nullptr;
    if (!shot) return nullptr;
    shot->Fire(flight);
    GameManagerController::Instance->IFreeGameObjetList.push_back(shot);
    return shot;
}

void FlyingShot::created() {
    VornGameObject::created();
    picture_ = object().component<engine::SpriteRenderer>();
    effects_ = object().findAll<engine::ParticleSystem>();
}

void FlyingShot::Fire(const Flight& flight) {
    flight_ = flight;
    from_ = {flight.From.xy(), depth(kind().From, flight)};
    to_ = {flight.To.xy(), depth(kind().To, flight)};
    height_ = world().cosmetic.real(kind().ArcHeight.from, kind().ArcHeight.to) +
              kind().ArcHeightPerUnit * distance(from_, to_);
    age_ = 0;
    hasLanded_ = false;
    if (picture_) picture_->setEnabled(!flight.IsHidden || kind().IsAlwaysSeen);
    object().setAngle(0);
    place(0);
    if (Trail) Trail->restart();
}

void FlyingShot::IUpdate(float updateTime) {
    if (hasLanded_) return;
    age_ += updateTime;
    if (kind().Turning == Turn::SPIN)
        object().setAngle(object().angle() - static_cast<float>(flight_.Direction) * kind().SpinSpeed * updateTime);
    float t = flight_.Time > 0 ? engine::clamp01(age_ / flight_.Time) : 1;
    place(t);
    if (t >= 1) land();
}

void FlyingShot::place(float t) {
    const Size& size = flight_.IsArc ? kind().ArcSize : kind().StraightSize;
    float scale =
        t < 0.5f ? engine::lerp(size.start, size.middle, t * 2) : engine::lerp(size.middle, size.end, t * 2 - 1);
    // To the left it is mirrored. What points along its path is turned round already, and is only kept upright.
    const float mirrored = scale * static_cast<float>(flight_.Direction);
    object().setLocalScale(kind().Turning == Turn::ALONG_PATH ? Vec3{scale, mirrored, scale}
                                                              : Vec3{mirrored, scale, scale});

    Vec3 place = lerp(from_, to_, flight_.IsArc ? t : engine::ease(kind().StraightEase, t));
    Vec2 way = (to_ - from_).xy();
    if (flight_.IsArc) {
        constexpr float kPi = std::numbers::pi_v<float>;
        place.y += std::sin(kPi * t) * height_;
        way.y += std::cos(kPi * t) * kPi * height_;
    }
    object().setPosition(place);
    if (kind().Turning == Turn::ALONG_PATH) object().setAngle(VornUtil::GetRotationAnim({}, way));
}

void FlyingShot::land() {
    hasLanded_ = true;
    if (picture_) picture_->setEnabled(false);
    if (Trail) Trail->stop();
    object().setLocalScale(flight_.ImpactScale);
    object().setAngle(flight_.ImpactAngle);
    const bool isWhole = !flight_.IsInAir || !kind().SetsGroundOnFire;
    if (Impact) Impact->restart(isWhole ? engine::Below::WITH : engine::Below::LEAVE);
    if (!Sound.empty()) AudioController::get().PlaySound(Sound);
}

bool FlyingShot::CanDestroy() const {
    return hasLanded_ &&
           std::none_of(effects_.begin(), effects_.end(), [](auto* effect) { return effect->isPlaying(); });
}

void FlyingShot::IDestroy(float) { PoolingSystemHelper::ReturnToPool(object()); }

COMPONENT(FlyingShot) { TAKES(Kind, Sound, Trail, Impact); }
