#pragma once
// One unit as this device shows it, and base of the views in battle/visuals.
//
// The host model decides where a unit goes, whom it fights and when it dies. The view follows its commands and fills
// the time between them: it walks towards the last target, times its own attacks, turns, bleeds and falls. It decides
// nothing. Its object is pooled: created() runs once for each copy, Initialize for each use, Reset when it goes back.
//
// What all classes need stands in their rows of UnitClasses.def: colours and skins, places of bar and rope, which
// attack plays when, how it dies. A class has a view of its own only for what it alone does.
#include <string>
#include <string_view>
#include <vector>

#include "battle/client/IClientBattleObject.h"
#include "battle/protocol/BattleTypes.h"
#include "design/Records.h"
#include "engine/pictures/Particles.h"
#include "engine/pictures/Skeleton.h"
#include "engine/templates/Template.h"
#include "names/AnimationNames.h"
#include "services/VornGameObject.h"

class ClientTeamSoldier;
class DruidMagicRope;
class HealthDisplay;
struct SoldierJSONData;
struct UnitClass;

class ClientSoldier : public VornGameObject, public IClientBattleObject {
public:
    void created() override;
    // For each use, with the unit's record: its ids, its place in the team and all its figures.
    virtual void Initialize(const Ser_Soldier& design, ClientTeamSoldier& team, int layer);
    virtual void ChangeSkin(SOLDIER_SKIN_TYPE skin);
    virtual void UpdateSoldier(float updateTime);

    // ---- as a target ----
    void IBattleObjectInjure(int /*power*/) override { Injure(); }
    bool IBattleObjectIsDead() const override { return State == SOLDIER_STATE::DEATH; }
    engine::SceneObject& GetTransform() const override { return object(); }
    engine::Vec3 GetModelCenterPos() const override;
    engine::Vec3 GetBoundOffset() const override { return {Design_Data.BoundOffsetX, Design_Data.BoundOffsetY}; }
    float GetBoundRange() const override { return Design_Data.BoundRange; }
    engine::Vec3 GetShownPlace() const override { return Body->position(); }

    // ---- what the host's commands ask for; places are those of this device's field ----
    void SetDeployState() { State = SOLDIER_STATE::DEPLOY; }
    virtual void SetMarchingState();
    virtual void SetFindState();  // stands until it gets a target
    void SettleDown() { State = SOLDIER_STATE::STAND; }
    virtual void SetDeathState();  // its team then takes it out and lets it fall
    // Walks to the target, or rather to that offset from it, for as long as it lives, and then to the place.
    void SetTarget(engine::Vec3 place, engine::Vec2 offset, IClientBattleObject* target);
    virtual void SetAttackState(IClientBattleObject& target, engine::Vec3 place);
    void ChangeTarget(ClientSoldier& target);
    virtual void SetOnLoseTarget();
    virtual void OnServerSoldierDoneAttack();  // the host has dealt the blow; the next attack may begin
    virtual void SetPositionAndVelocity(engine::Vec3 place, engine::Vec3 velocity);
    void SetAttackInjure(int power, SOLDIER_RACE attackerRace, SOLDIER_CLASS attackerClass, int currentHp, int maxHp);
    void RefreshHp(int currentHp);
    void BuffHp(int currentHp, const engine::Template& healingEffect);  // the same, and shows that it was healed
    virtual void StartSkill(engine::Vec3 place);
    virtual void EndSkill(engine::Vec3 /*place*/) {}
    virtual void ActiveTalentSkillAtClient(TALENT_SKILL_ACTIVE_PLACE_ID, TALENT_ID) {}
    // For archers that shoot volleys and throwers that throw in chains.
    void ShotArrowToTargetPositions(engine::Vec3 place);
    virtual void ResetChainsShot() {}
    // The giver's kind and level tell how strong it is; without a giver's id its card has no talents.
    void StartBuffEffect(const std::string& giverClientID, BUFF_EFFECT_TYPE type, SOLDIER_RACE giverRace,
                         SOLDIER_CLASS giverClass, int giverLevel);
    void RemoveBuffEffect(BUFF_EFFECT_TYPE type);
    virtual void Upgrade(const Ser_Soldier& design);  // its kingdom has reached the next level
    void ImportNetworkData(const SoldierJSONData& data);
    Ser_Soldier ExportData() const;  // its record as it is now, at its place in the world

    // ---- what its team asks for ----
    void SetTeamID(int id) { TeamID = id; }
    void Victory();
    virtual void Lose();
    void PlayOnDeathAnim() { OnDeath(); }                             // falls, and is gone when the animation ends
    void DestroySoldier();                                            // is gone at once
    virtual bool IsInStateNeedStopMarching() const { return false; }  // its team waits for it

    // ---- animation ----
    // Running is not begun anew, and nothing replaces cheering. Slowed units run and strike slower.
    virtual void SetPlayAnimation(std::string_view name, bool isLoop);
    virtual bool CheckIsPlayingAnimation(std::string_view name) const;
    void SetPauseAnimation(bool isPaused) { skeleton().timeScale = isPaused ? 0 : 1; }
    engine::Skeleton& GetSpineSkeleton() const { return *_SkeletonAnimation; }
    void SetAlpha(float alpha) { skeleton().setColor(skeleton().color().withAlpha(alpha)); }
    void ShowAsWaiting(bool isWaiting);  // to drop in
    engine::Rect GetMeshRendererBound() const { return skeleton().worldBounds(); }

    int GetCurrentHp() const { return _CurrentHp; }
    float GetSpeed() const { return _Speed; }
    bool IsHaveBuff(BUFF_EFFECT_TYPE type) const;
    bool isHome() const;             // on the side of this device's player
    engine::Vec2 bodyPlace() const;  // from the foot of its figure to the middle of what can be seen of it
    bool isFlying() const { return SoldierType == SOLDIER_TYPE::AIR; }
    void SetZLayerForSoldier();  // lower ones stand in front, flying ones before all of them
    // How far from its place it is drawn, with all that hangs on it, to be told apart from its neighbours.
    engine::Vec2 Aside() const { return aside_; }
    void SetAside(engine::Vec2 way);

    std::string ClientID;
    int KingdomID = 0, TeamID = 0, SoldierID = 0;
    SOLDIER_RACE Race = SOLDIER_RACE::NONE;
    SOLDIER_CLASS JobClass = SOLDIER_CLASS::NONE;  // set by the template: a view shows one class
    SOLDIER_STATE State = SOLDIER_STATE::STAND;    // as the host last said
    Ser_Soldier Design_Data;
    SOLDIER_TYPE SoldierType = SOLDIER_TYPE::GROUND;
    engine::SceneObject* Body = nullptr;  // all that is seen of it
    engine::Checked<const engine::Template> HealthDisplayPrefabs;
    engine::Checked<HealthDisplay> HealthDisplayController;

protected:
    engine::Skeleton& skeleton() const { return GetSpineSkeleton(); }  // short, for the views themselves

    // ---- what unit classes may change ----
    virtual void UpdateSoldierAttack(float updateTime);
    virtual void Attack();  // the animation; the blow itself falls at its event "deal_damage"
    virtual void State_Event(const std::string& event, const engine::SkeletonEntryPtr& entry);
    virtual void State_Complete(const engine::SkeletonEntryPtr& entry);
    // What flies to the target when the attack lands; nothing without a target.
    virtual void Shoot(float durationScale = 1);
    virtual engine::Vec3 launchPlace() const;
    virtual engine::Vec3 aim(const IClientBattleObject& target) const;
    virtual void OnDeath();
    virtual void InitializeHealthDisplay();
    virtual void UpdateHealthCoreByTween(int currentHp, int maxHp, bool isDisplay);
    virtual void Reset();

    const UnitClass& row() const;                          // of its class
    ClientSoldier* targetUnit() const;                     // null: a building, or nobody
    float wayTo(const IClientBattleObject& target) const;  // on the ground, also to a flyer
    void faceTarget();
    void face(float directionX);
    void InjureAnimation();                               // flashes
    bool hasCharge() const;                               // has run far enough for a stronger blow
    engine::Vec3 bonePlace(std::string_view bone) const;  // in the world; the middle of its body when there is none

    ClientTeamSoldier* _TeamController = nullptr;  // lives as long as the unit belongs to it
    engine::Ref<IClientBattleObject> _EnemyTarget;
    engine::Vec3 _DirectionToTarget, _TargetPosition;
    engine::Vec2 _EnemyOffsetPosition;
    int _CurrentHp = 0, _MaxHp = 0;
    float _TimeToAttack = 0, _AttackSpeed = 0;  // seconds since the last attack, and between two
    float _Speed = 0;                           // world units a second, slowed or not
    float _SpeedScale = 1, _AttackTimeScale = 1;
    float _DistanceAllowFirstAttack = 0;  // walked since the last blow: chargers strike harder after some
    bool _IsStunning = false;
    bool _IsAttackOnce = false;  // has begun the attack that the host has still to deal

private:
    void Injure();
    void SetDeathAnimation();
    void UpdateSoldierFind(float updateTime);
    void UpdateSoldierMarching(float updateTime);
    void shootAt(engine::Vec3 place, float way, float durationScale, bool isVolley);
    void showBlow(const IClientBattleObject& target);
    void showSwing();
    void subscribe();
    void showAgain();  // a unit that dropped in comes out of its transparency
    void showLevelUp();
    void showSlowDown();
    void showAttackDown();
    void showRope();
    engine::SceneObject* attach(std::string_view name, engine::Vec3 place);
    void giveBack(std::string_view name);
    void giveBackEffects();
    void takeAttackPlace(float updateTime);
    void animateWay(float updateTime);
    void placeBody();
    void refreshTimeScale();
    void createWaterFootEffect();
    void UpdateWaterStepFoot();

    static constexpr std::string_view kLevelUpEffect = "LevelUpEffect";
    static constexpr float kWaitingFill = 0.95f;  // more than any hit flashes

    engine::Vec3 _AttackPlace;
    float _UntilAttackPlace = 0;  // seconds
    engine::Vec2 _LastPlace, aside_;
    float _StandsFor = 0;  // seconds
    engine::Checked<engine::Skeleton> _SkeletonAnimation;
    std::vector<BUFF_EFFECT_TYPE> _BuffedList;  // in the order they came; the host ends them
    engine::Ref<DruidMagicRope> _Rope;
    engine::ParticleSystem* _WaterFootStepEff = nullptr;
};
