/*
 * Stages an endless little fight between the fighters of a unit and a row of dummies. Initialize
 * builds the figures once; StartReview dresses them, puts them back in their places, fades the
 * scene in and then starts play, which runs the rounds. Each fighter has its own fight routine,
 * but damage comes from an event in its animation: strike leads to hit, at once or by way of
 * shoot, and hit starts suffer. The counters done_ and suffering_ tell play when a round is over.
 * Routines keep references into fighters_ and dummies_ across waits, so neither may grow after
 * Initialize.
 */
#include "menu/cards/ClipSpineReviewController.h"

#include <algorithm>

#include "design/DesignHelper.h"
#include "engine/pictures/Figure.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/Screen.h"
#include "engine/templates/Template.h"
#include "menu/cards/UnitSheet.h"
#include "names/AnimationNames.h"
#include "names/UnitClass.h"
#include "profile/PlayerData.h"
#include "services/ResourceManager.h"

using namespace engine;

namespace {

// Logical pixels around the middle of the window.
constexpr float kDummyX = 170, kGroundY = -30, kGroundDepth = 76;
constexpr float kZigzag = 44;  // every second one of a row stands so far aside
constexpr float kLeftEdge = -300, kSummonerX = -115;
constexpr float kComesFor = 1.6f;  // seconds of the way to the dummies
constexpr float kFade = 0.25f, kFadeInWaits = 0.35f, kFadeOutWaits = 0.25f;
constexpr float kBeforeStart = 0.15f, kBetweenRounds = 0.25f, kOutOfStep = 0.15f;

// The places of a group: one behind the other, those in the back first.
Vec3 inRow(float x, int number, int count) {
    // With three in a row, y is about -4.7, -30 and -55.3, and the middle one stands 44 further
    // right; a single one stands at -30. The count is a divisor and must not be 0.
    const float back = kGroundDepth * (static_cast<float>(count - 1) / 2 - static_cast<float>(number));
    return {x + (number % 2 ? kZigzag : 0), kGroundY + back / static_cast<float>(count), 0};
}

std::string petPath(SOLDIER_SKIN_TYPE skin) {
    return skin == SOLDIER_SKIN_TYPE::NORMAL ? "Spines/WingsPet/Blue" : join("Spines/WingsPet/Blue/", enumName(skin));
}

Vec3 bodyOf(const Skeleton& figure) {
    return figure.object().toWorld(Vec3(figure.bonePlace(figure.bone(SPINE_BONE_NAME::SOLDIER_HIP_BONE_NAME))));
}
// Where its shots begin.
Vec3 muzzleOf(const Skeleton& figure) {
    // The first bone that exists wins, "launch" before "load"; a figure with neither shoots from
    // its hip.
    for (std::string_view bone : {"launch", "load"})
        if (int number = figure.bone(bone); number >= 0) return figure.object().toWorld(Vec3(figure.bonePlace(number)));
    return bodyOf(figure);
}

SceneObject* spawnEffect(std::string_view name, SceneObject& parent) {
    const Template* effect = load<Template>(join("Prefabs/", name));
    return effect ? &effect->spawn(&parent) : nullptr;
}

}  // namespace

// ---- who is there ----

void ClipSpineReviewController::Initialize(const CharacterSoldierKind& kind, const ClipRow& row) {
    // Only the pointer is kept, so the row must outlive this object, as those from clipOf do.
    row_ = &row;
    kind_ = PlayerData::Instance->GetDataSoldierWithSkinAndTalents(kind.SoldierRace, kind.SoldierClass);
    // Talents come from the profile but the skin from the caller, so that a skin can be shown that
    // isn't equipped.
    kind_.SoldierSkinType = kind.SoldierSkinType;
    fighterKind_ = row.Act == CLIP_ACT::SUMMONS ? GetUnitSheet(kind_).Minion : kind_;
    // The design is read at level 1, yet with the talents chosen for kind_, even when the fighters
    // are summoned units.
    const auto [first, second, third] = kind_.TalentBranchSelectedIndices;
    design_ = DesignHelper::GetDesignSoldierData(fighterKind_.SoldierRace, fighterKind_.SoldierClass, 1, first, second,
                                                 third);
    blows_ = kind_.SoldierClass == SOLDIER_CLASS::SPEARMAN ? design_.NumberShoots : 1;
    effectSeconds_ = std::max(design_.Duration, design_.StunTime);
    addDummies();
    addFighters();
    object().component<CanvasGroup>()->setAlpha(0);
}

Skeleton& ClipSpineReviewController::addFigure(SceneObject& parent, std::string_view path) {
    SceneObject& object = world().create("Figure", &parent);
    Rectangle::of(object).setSize({});
    // A figure that can't be loaded gives an empty skeleton, so callers get one to work with
    // either way.
    const std::shared_ptr<const Figure> figure = share<Figure>(path);
    return figure ? object.add<Skeleton>(figure->data, figure->look) : object.add<Skeleton>();
}

SceneObject& ClipSpineReviewController::addPlace(Vec3 place) {
    SceneObject& object = world().create("Place", ParentPnl);
    Rectangle::of(object).setSize({});
    object.setLocalPosition(place);
    object.setLocalScale(row_->Size);
    return object;
}

void ClipSpineReviewController::addDummies() {
    for (int i = 0; i < row_->Dummies; ++i) {
        Dummy& dummy = dummies_.emplace_back();
        dummy.Figure = &addFigure(addPlace(inRow(kDummyX, i, row_->Dummies)), "Spines/Chars/Dummy");
        if (row_->Effect.empty()) continue;
        dummy.Effect = spawnEffect(join("Pool/", row_->Effect), dummy.Figure->object());
        if (dummy.Effect) dummy.Effect->setLocalPosition({0, row_->EffectY, 0});
    }
}

void ClipSpineReviewController::addFighters() {
    const bool isSummoned = row_->Act == CLIP_ACT::SUMMONS;
    if (isSummoned) summoner_ = addFighter(kind_, {kSummonerX, kGroundY, 0});
    for (int i = 0; i < row_->Units; ++i) {
        // Reach grows with the figures, Range does not: a reach of 40 at size 1.5 and no range put
        // the first fighter at 170 - 60 = 110.
        const float reach = row_->Reach * row_->Size + design_.Range * kPixelsPerUnit;
        const Vec3 stand = inRow(kDummyX - reach, i, row_->Units);
        Vec3 home = stand;
        // It starts as far away as it runs in 1.6 seconds, but not beyond the left edge: from a
        // stand at 110, a speed of 200 pixels a second gives -210, and 300 gives -370, raised to
        // -300.
        home.x =
            isSummoned ? kSummonerX + 90 : std::max(kLeftEdge, home.x - design_.Speed * kPixelsPerUnit * kComesFor);
        // A long range can put the stand left of that, say at -350; home then moves there too, and
        // fight finds no way to run.
        home.x = std::min(home.x, stand.x);
        Fighter fighter = addFighter(fighterKind_, home);
        fighter.Stand = stand;
        fighters_.push_back(fighter);
        // The handler keeps the number, because fighter is a local copy and fighters_ still grows.
        fighter.Figure->onEvent(*this, [this, i](const std::string& event, const SkeletonEntryPtr&) {
            if (event == EVENT_SPINE_ANIMATION_NAME::DEAL_DAMAGE) strike(static_cast<std::size_t>(i));
        });
    }
}

ClipSpineReviewController::Fighter ClipSpineReviewController::addFighter(const CharacterSoldierKind& kind, Vec3 home) {
    Fighter fighter{.Body = &addPlace(home), .Home = home, .Stand = home};
    if (row_->Act == CLIP_ACT::RIDES) fighter.Pet = &addFigure(*fighter.Body, petPath(kind_.SoldierSkinType));
    // Race and class are those asked for, but the skin is that of kind_, so summoned units wear
    // their summoner's.
    fighter.Figure = &addFigure(*fighter.Body, ResourceManager::GetSoldierSpineDataAssets(
                                                   kind.SoldierRace, kind.SoldierClass, false, kind_.SoldierSkinType));
    if (fighter.Pet) {
        BoneFollower& saddle = fighter.Figure->object().add<BoneFollower>();
        saddle.skeleton = fighter.Pet;
        saddle.bone = "saddle";
        saddle.followsAngle = false;
    }
    return fighter;
}

void ClipSpineReviewController::wear() {
    const SOLDIER_SKIN_TYPE skin = kind_.SoldierSkinType;
    auto dress = [](Skeleton* figure, std::string_view path) {
        // A figure that is null, or a path that can't be loaded, is passed over and the old look
        // stays.
        if (auto clothes = figure ? share<Figure>(path) : nullptr) figure->wear(clothes->look);
    };
    auto pathOf = [skin](const CharacterSoldierKind& kind) {
        return ResourceManager::GetSoldierSpineDataAssets(kind.SoldierRace, kind.SoldierClass, false, skin);
    };
    dress(summoner_.Figure, pathOf(kind_));
    for (const Fighter& fighter : fighters_) {
        dress(fighter.Figure, pathOf(fighterKind_));
        dress(fighter.Pet, petPath(skin));
    }
}

// ---- begin and end ----

void ClipSpineReviewController::StartReview() {
    // Routines of an earlier run end before reset, or they would go on changing the counters and
    // figures that it sets.
    object().endRoutines();
    wear();
    reset();
    fade(*object().component<CanvasGroup>(), 1, kFadeInWaits, nullptr);
    fade(*FightersPnl, 1, kFadeInWaits, [this] { start(play()); });
}

void ClipSpineReviewController::StopReview(Action end) {
    object().endRoutines();
    tween::cancel(FightersPnl->object());  // it may have been about to begin
    fade(*object().component<CanvasGroup>(), 0, kFadeOutWaits, std::move(end));
}

void ClipSpineReviewController::ChangeSkin(SOLDIER_SKIN_TYPE skin) {
    // The skin is stored at once, but wear puts it on only in StartReview, after the scene has
    // faded out. A further change during the fade replaces the waiting restart, so the last skin
    // counts.
    if (std::exchange(kind_.SoldierSkinType, skin) == skin) return;
    StopReview([this] { StartReview(); });
}

void ClipSpineReviewController::fade(CanvasGroup& group, float alpha, float delay, Action end) {
    tween::cancel(group.object());
    tween::fade(group.object(), group, alpha, kFade).delay(delay).then(std::move(end));
}

void ClipSpineReviewController::reset() {
    // A routine that was ended never counts itself out, so the counters are cleared by hand. The
    // loop below relies on discard taking the child out at once, otherwise child(0) would stay the
    // same.
    done_ = 0;
    suffering_ = 0;
    while (SceneObject* shot = ShotsPnl->child(0)) shot->discard();
    for (const Dummy& dummy : dummies_) {
        dummy.Figure->set(DUMMY_ANIMATION_NAME::STAND, true);
        if (dummy.Effect) dummy.Effect->setActive(false);
    }
    if (summoner_.Figure) act(summoner_, SOLDIER_ANIMATION_NAME::STAND, true);
    for (const Fighter& fighter : fighters_) {
        // A run cut short may still be moving the body.
        tween::cancel(*fighter.Body);
        fighter.Body->setLocalPosition(fighter.Home);
        // Summoned units stay hidden until summon shows them.
        fighter.Body->setActive(!summoner_.Figure);
        fighter.Figure->setColor({1, 1, 1, 1});
        act(fighter, SOLDIER_ANIMATION_NAME::STAND, true);
    }
}

// ---- what happens ----

void ClipSpineReviewController::act(const Fighter& fighter, std::string_view animation, bool isLoop) const {
    fighter.Figure->set(fighter.Pet ? join(animation, "_air") : std::string(animation), isLoop);
    if (fighter.Pet) fighter.Pet->set("anim_attack_2_air", true);
}

Routine ClipSpineReviewController::play() {
    // The first round always comes from home. After that STAYS gives false and the fighters strike
    // from where they stand; COMES_ANEW gives true, after reset has taken them home.
    for (bool comes = true;; comes = row_->Repeat == CLIP_REPEAT::COMES_ANEW) {
        if (comes) co_await seconds(kBeforeStart);
        if (summoner_.Figure) co_await summon();
        // STAYS skips reset, so the count of the last round is cleared here.
        done_ = 0;
        for (std::size_t i = 0; i < fighters_.size(); ++i) start(fight(i, comes));
        co_await until([this] { return done_ == fighters_.size() && suffering_ == 0; });
        co_await seconds(kBetweenRounds);
        if (row_->Repeat == CLIP_REPEAT::STAYS) continue;
        co_await tween::fade(FightersPnl->object(), *FightersPnl, 0, kFade);
        reset();
        co_await tween::fade(FightersPnl->object(), *FightersPnl, 1, kFade).delay(kFadeInWaits);
    }
}

Routine ClipSpineReviewController::summon() {
    const bool isTree = kind_.SoldierRace == SOLDIER_RACE::ELF;
    SceneObject* effect = spawnEffect(isTree ? "Effects/TreantSummon" : "Effects/NecomancerSummon", *ShotsPnl);
    if (effect) effect->setLocalPosition(fighters_[0].Home);
    if (effect) effect->component<ParticleSystem>()->restart();
    act(summoner_, SOLDIER_ANIMATION_NAME::ATTACK_2, false);
    const Skeleton* summoner = summoner_.Figure;
    co_await until([summoner] { return summoner->current()->isComplete; });
    act(summoner_, SOLDIER_ANIMATION_NAME::STAND, true);
    for (const Fighter& fighter : fighters_) {
        fighter.Body->setActive(true);
        act(fighter, SOLDIER_ANIMATION_NAME::RAISE, false);
    }
    // All begin to rise together, so the last one stands for the rest.
    const Skeleton* last = fighters_.back().Figure;
    co_await until([last] { return last->current()->isComplete; });
    if (effect) effect->component<ParticleSystem>()->stop();
}

Routine ClipSpineReviewController::fight(std::size_t number, bool comes) {
    const Fighter& fighter = fighters_[number];
    // Home differs from the stand in x alone, so this is the whole way. 320 pixels at 200 a second
    // take 1.6 seconds.
    const float way = fighter.Stand.x - fighter.Body->localPosition().x;
    if (comes && way > 0) {
        act(fighter, SOLDIER_ANIMATION_NAME::RUN, true);
        co_await tween::moveLocal(*fighter.Body, fighter.Stand, way / (design_.Speed * kPixelsPerUnit));
    } else {
        // The wait is multiplied by the number, so the first fighter strikes at once and later
        // ones fall out of step.
        co_await seconds(static_cast<float>(number) * world().cosmetic.unit() * kOutOfStep);
    }
    const Skeleton* figure = fighter.Figure;
    for (int blow = 0; blow < blows_; ++blow) {
        // The damage isn't dealt here: the animation's event calls strike while this waits for its
        // end.
        act(fighter, SOLDIER_ANIMATION_NAME::REVIEW, false);
        co_await until([figure] { return figure->current()->isComplete; });
    }
    if (row_->Act == CLIP_ACT::VANISHES) fighter.Figure->setColor({1, 1, 1, 0});
    act(fighter, SOLDIER_ANIMATION_NAME::STAND, true);
    ++done_;
}

// The blow lands, or a shot leaves.
void ClipSpineReviewController::strike(std::size_t number) {
    ++strikes_;
    const UnitShot& shot = unitClass(fighterKind_.SoldierClass).Shot;
    if (shot.Name.empty())
        hit(number);
    else
        start(shoot(number));
}

Routine ClipSpineReviewController::shoot(std::size_t number) {
    const UnitShot& shot = unitClass(fighterKind_.SoldierClass).Shot;
    FlyingShot::Flight flight;
    flight.From = muzzleOf(*fighters_[number].Figure);
    // Fighters share out the dummies by number: with two dummies, fighter 3 aims at 3 % 2 = 1, the
    // same that hit picks.
    flight.To = bodyOf(*dummies_[number % dummies_.size()].Figure);
    const float way = distance(flight.From, flight.To) / kPixelsPerUnit;
    // With Near 2 and Far 6, a way of 1 takes NearTime, 7 takes FarTime, and 2 to 6 take Time.
    flight.Time = way < shot.Near ? shot.NearTime : way > shot.Far ? shot.FarTime : shot.Time;
    flight.IsArc = shot.IsFarArc && way > shot.Far;
    SceneObject* object = spawnEffect(join("Pool/", shot.Name, shot.IsSided ? "_BLUE" : ""), *ShotsPnl);
    FlyingShot* flying = object ? object->component<FlyingShot>() : nullptr;
    if (flying) flying->Fire(flight);
    // The shot is driven by hand, one kStep a frame, and lands when age reaches Time. Without a
    // shot the loop is skipped and the hit falls at once.
    for (float age = 0; flying && age < flight.Time; age += kStep) {
        co_await nextFrame();
        flying->IUpdate(kStep);
    }
    hit(number);
    if (!flying) co_return;
    flying->IUpdate(kStep);
    co_await until([flying] { return flying->CanDestroy(); });
    object->destroy();
}

void ClipSpineReviewController::hit(std::size_t number) {
    const std::size_t target = number % dummies_.size();
    for (std::size_t i = 0; i < dummies_.size(); ++i)
        if (row_->IsAOEDamage || i == target) start(suffer(i));
    // Even when all dummies are hit, the burst appears once, on the target.
    if (row_->Burst.empty()) return;
    SceneObject* burst = spawnEffect(join("Pool/", row_->Burst), *ShotsPnl);
    if (!burst) return;
    burst->setPosition(bodyOf(*dummies_[target].Figure));
    burst->component<FlyingShot>()->Impact->restart();
}

Routine ClipSpineReviewController::suffer(std::size_t number) {
    const Dummy& dummy = dummies_[number];
    const Skeleton* figure = dummy.Figure;
    // A count and not a flag, because several dummies can suffer at once and play waits for the
    // last.
    ++suffering_;
    dummy.Figure->set(DUMMY_ANIMATION_NAME::INJURED, false);
    if (dummy.Effect) dummy.Effect->setActive(true);
    // The effect is waited out first, then the animation if it is still running, so the dummy
    // recovers after the longer of the two.
    if (dummy.Effect) co_await seconds(effectSeconds_);
    co_await until([figure] { return figure->current()->isComplete; });
    if (dummy.Effect) dummy.Effect->setActive(false);
    dummy.Figure->set(DUMMY_ANIMATION_NAME::STAND, true);
    --suffering_;
}

COMPONENT(ClipSpineReviewController) { NEEDS(ParentPnl, ShotsPnl, FightersPnl); }
