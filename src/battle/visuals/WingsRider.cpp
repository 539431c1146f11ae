// A rider on a flying animal. Shot down, he fights on as a goblin on foot.
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/HealthDisplay.h"
#include "battle/visuals/Effects.h"
#include "design/DesignHelper.h"
#include "engine/base/Text.h"
#include "engine/pictures/Figure.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Resources.h"
#include "services/AudioController.h"

using engine::Vec3;

// While isRising_ holds, animations go to two skeletons, Rider and Pet. The first SetDeathState()
// leads to fallDown(), which turns the unit into another soldier in place; from then on the base
// class handles the rider alone, and the next death is a real one. Initialize() and Reset() bring
// him back into the saddle through mount().
class ClientWingsRider : public ClientSoldier {
public:
    void created() override;
    void Initialize(const Ser_Soldier& design, ClientTeamSoldier& team, int layer) override;
    void ChangeSkin(SOLDIER_SKIN_TYPE skin) override;
    void UpdateSoldier(float updateTime) override;
    void SetDeathState() override;
    void Upgrade(const Ser_Soldier& design) override;
    void Lose() override;
    void SetPlayAnimation(std::string_view name, bool isLoop) override;
    bool CheckIsPlayingAnimation(std::string_view name) const override {
        // In the air the rider plays other animations than those asked for, so the name is
        // translated before it is compared.
        return ClientSoldier::CheckIsPlayingAnimation(isRising_ ? inTheSaddle(name) : name);
    }

    engine::Skeleton *Rider = nullptr, *Pet = nullptr;

protected:
    void Attack() override { SetPlayAnimation(SOLDIER_ANIMATION_NAME::ATTACK_1, false); }
    void State_Complete(const engine::SkeletonEntryPtr& entry) override;
    void Reset() override;

private:
    static std::string_view inTheSaddle(std::string_view name);
    Ser_Soldier designOnFoot(int level) const;
    void fallDown();
    void mount();
    void watchPet();  // it is gone when it has fallen

    engine::BoneFollower* saddle_ = nullptr;  // keeps him on his animal
    engine::ParticleSystem* landing_ = nullptr;
    Vec3 crash_;  // where the animal lies
    bool isRising_ = true;
};

void ClientWingsRider::created() {
    constexpr float kBehind = 0.001f;
    Pet->object().setLocalPosition({0, 0, kBehind});
    watchPet();
    saddle_ = &Rider->object().add<engine::BoneFollower>();
    saddle_->skeleton = Pet;
    saddle_->bone = "saddle";
    // He takes the place of the saddle bone but not its tilt.
    saddle_->followsAngle = false;
    ClientSoldier::created();
    landing_ = addEffect(*this, "Prefabs/Effects/WingsRiderLanding", {});
}

void ClientWingsRider::watchPet() {
    Pet->onComplete(*this, [this](const engine::SkeletonEntryPtr& entry) {
        // Only hidden, not destroyed, because mount() needs the animal again.
        if (entry->name == SOLDIER_ANIMATION_NAME::DEATH_2) Pet->object().setActive(false);
    });
}

void ClientWingsRider::Initialize(const Ser_Soldier& design, ClientTeamSoldier& team, int layer) {
    // Before the base class, so that animations it may start go to rider and animal alike.
    mount();
    ClientSoldier::Initialize(design, team, layer);
    // Seats him at once, without waiting for the follower's own update.
    saddle_->follow();
}

void ClientWingsRider::mount() {
    isRising_ = true;
    saddle_->setEnabled(true);
    Pet->object().setActive(true);
    // Takes back the shift that crash_ gave it; z is kept, so the animal stays just behind the
    // rider.
    Pet->object().setLocalPosition({0, 0, Pet->object().localPosition().z});
}

void ClientWingsRider::Reset() {
    mount();
    Pet->clear();
    Pet->setColor({});
    ClientSoldier::Reset();
}

void ClientWingsRider::ChangeSkin(SOLDIER_SKIN_TYPE skin) {
    std::string path = engine::join("Spines/WingsPet/", isHome() ? "Blue" : "Red");
    if (skin != SOLDIER_SKIN_TYPE::NORMAL) path += engine::join('/', engine::enumName(skin));
    // A missing figure leaves the present look as it is, and an equal look is not swapped again.
    if (auto figure = engine::share<engine::Figure>(path); figure && figure->look != Pet->look()) {
        Pet->swap(figure->data, figure->look);
        // The handler is set again for the new figure, so that its fall hides the animal too.
        watchPet();
    }
    ClientSoldier::ChangeSkin(skin);
}

void ClientWingsRider::UpdateSoldier(float updateTime) {
    ClientSoldier::UpdateSoldier(updateTime);
    // Copied after the base update, so that a fade of the rider takes the animal along.
    Pet->setColor(Pet->color().withAlpha(Rider->color().a));
    // A world position, set again after every update, or the animal would move along with the
    // unit.
    if (!isRising_) Pet->object().setPosition(crash_);  // its rider walks on
}

std::string_view ClientWingsRider::inTheSaddle(std::string_view name) {
    if (name.starts_with("anim_attack")) return "anim_attack_2_air";
    if (name == SOLDIER_ANIMATION_NAME::RUN) return "anim_run_air";
    if (name == SOLDIER_ANIMATION_NAME::STAND) return "anim_stand_air";
    if (name == SOLDIER_ANIMATION_NAME::VICTORY) return "anim_victory_air";
    // Whatever has no form in the air ends here, death among it.
    return "anim_falling_down";
}

void ClientWingsRider::SetPlayAnimation(std::string_view name, bool isLoop) {
    if (!isRising_) return ClientSoldier::SetPlayAnimation(name, isLoop);
    // In the saddle a running victory is not broken off by anything, and a run that is already
    // playing is not begun again.
    if (CheckIsPlayingAnimation(SOLDIER_ANIMATION_NAME::VICTORY)) return;
    if (name == SOLDIER_ANIMATION_NAME::RUN && CheckIsPlayingAnimation(name)) return;
    bool isAttack = name.starts_with("anim_attack");
    float speed = isAttack ? _AttackTimeScale : name == SOLDIER_ANIMATION_NAME::RUN ? _SpeedScale : 1;
    const engine::SkeletonEntryPtr riding = Rider->set(inTheSaddle(name), isLoop);
    riding->timeScale = speed;
    riding->mixDuration = 0;  // only the animal glides over
    // The rider has his animation by now; the animal alone needs the death whose end hides it.
    if (name == SOLDIER_ANIMATION_NAME::DEATH) name = SOLDIER_ANIMATION_NAME::DEATH_2;
    // For attacks both play the same air animation; otherwise the animal takes the plain name,
    // such as RUN, while the rider has "anim_run_air".
    Pet->set(isAttack ? inTheSaddle(name) : name, isLoop)->timeScale = speed;
}

void ClientWingsRider::State_Complete(const engine::SkeletonEntryPtr& entry) {
    if (entry->name == "anim_attack_2_air") SetPlayAnimation(SOLDIER_ANIMATION_NAME::STAND, true);
    ClientSoldier::State_Complete(entry);
}

Ser_Soldier ClientWingsRider::designOnFoot(int level) const {
    // The talent branches chosen for the rider carry over to the goblin.
    const TalentTree& branches = Design_Data.TalentExecution.SoldierKind.TalentBranchSelectedIndices;
    return DesignHelper::GetDesignSoldierData(SOLDIER_RACE::ORC, SOLDIER_CLASS::HORDE, level, branches[0], branches[1],
                                              branches[2]);
}

void ClientWingsRider::SetDeathState() {
    if (isRising_)
        fallDown();
    else
        ClientSoldier::SetDeathState();
}

void ClientWingsRider::fallDown() {
    constexpr float kFall = 0.25f;  // seconds
    for (BUFF_EFFECT_TYPE buff : {BUFF_EFFECT_TYPE::DEBUFF_ATTACK_DOWN, BUFF_EFFECT_TYPE::DEBUFF_STUNNING})
        if (IsHaveBuff(buff)) RemoveBuffEffect(buff);
    // Cleared early, so that animations asked for from here on go to the base class and no longer
    // to the animal.
    isRising_ = false;
    // The follower would pull him back to the saddle against the tween below.
    saddle_->setEnabled(false);
    // Must be read before Design_Data is replaced further down, since it takes level and talents
    // from there.
    Ser_Soldier design = designOnFoot(Design_Data.Level);
    // Health comes from a figure of its own for the fall; speed and attack speed are the goblin's.
    design.Hp = DesignHelper::GetDesignWingsRiderFalldownHP(Design_Data.Level);
    _CurrentHp = _MaxHp = design.Hp;
    _AttackSpeed = design.Attack_Speed;
    // The scale in force stays: a speed of 2 at a scale of 1.5 gives 3.
    _Speed = design.Speed * _SpeedScale;
    _TimeToAttack = 0;
    _IsAttackOnce = false;
    _EnemyTarget.reset();
    SoldierType = design.SoldierType;
    // The design is moved away here, so everything needed from it is taken before.
    Design_Data = std::move(design);
    State = SOLDIER_STATE::STAND;
    _TeamController->RefreshTeamType();
    SetZLayerForSoldier();
    InitializeHealthDisplay();

    crash_ = Pet->object().position();
    Pet->set(SOLDIER_ANIMATION_NAME::DEATH_2, false);
    Rider->set("anim_falling_down", false);
    // Falls ever faster to the unit's own origin: halfway through the 0.25 seconds he has covered
    // one eighth of the way.
    engine::tween::moveLocal(Rider->object(), {}, kFall).ease(engine::Ease::IN_CUBIC).then([this] {
        if (landing_) landing_->restart();
        // If something else has begun to play during the fall, it is not cut off.
        if (CheckIsPlayingAnimation("anim_falling_down")) SetPlayAnimation(SOLDIER_ANIMATION_NAME::STAND, true);
    });
    AudioController::get().PlaySoldierDieSound(Race, JobClass);
}

void ClientWingsRider::Upgrade(const Ser_Soldier& design) {
    // On foot only the level of the new design counts; the figures are looked up again for the
    // goblin.
    ClientSoldier::Upgrade(isRising_ ? design : designOnFoot(design.Level));
}

void ClientWingsRider::Lose() {
    constexpr float kFade = 0.2f;
    // Above the origin without the animal means that the tween still runs; the base class then
    // handles the defeat.
    const bool isInMidFall = !isRising_ && Rider->object().localPosition().y > 0;
    if (isInMidFall) return ClientSoldier::Lose();
    // Set directly, so that neither a running victory nor the translation of names gets in the
    // way.
    Rider->set("anim_falling_down", false);
    if (isRising_) Pet->set(SOLDIER_ANIMATION_NAME::DEATH_2, false);
    HealthDisplayController->object().setActive(false);
    engine::tween::fade(Rider->object(), *Rider, 0, kFade);
}

COMPONENT(ClientWingsRider) {
    EXTENDS(ClientSoldier);
    // created() uses both without a check.
    NEEDS(Rider, Pet);
}
