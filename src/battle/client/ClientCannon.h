#pragma once
// The cannon on a side's castle. The host model chooses its targets and deals the damage; the view runs the same rounds
// on its own time: it shoots, and a ball flies to the target.
#include <string>

#include "battle/client/IClientBattleObject.h"
#include "battle/protocol/BattleTypes.h"
#include "design/Records.h"
#include "engine/pictures/Particles.h"
#include "engine/pictures/Skeleton.h"
#include "services/VornGameObject.h"

class ClientCannon : public VornGameObject {
public:
    // On the castle of the first level. Its object is a root of the scene: it turns towards the enemy by itself.
    void Initialize(const std::string& clientID, engine::Vec3 place, const Ser_Pillar& castle);
    void Upgrade(int level);  // figures and looks; the times of a round stay
    void UpdateCannon(float updateTime);

    // ---- what the host's commands ask for ----
    void SetFindingState();
    void SetAttackState(IClientBattleObject& target);  // the round that runs goes on
    void SetDeathState();                              // falls with its castle, unseen in the castle's dust

    void PlayInjureAnimation();

    CANNON_STATE State = CANNON_STATE::STOP;
    std::string ClientID;
    int Damage = 0;
    float AttackSpeed = 0;                              // seconds that open each round, before the two times below
    float TimeAttackDealDamage = 0, MaxTimeAttack = 0;  // until the ball leaves, and until the round is over

    engine::Skeleton *Body = nullptr, *Wheels = nullptr;
    engine::ParticleSystem* Bulleye = nullptr;  // the muzzle, and its smoke

private:
    void Fire();
    void play(std::string_view body, std::string_view wheels, bool isLoop);

    engine::Ref<IClientBattleObject> _EnemyTarget;
    float _TimeToAttack = 0;
    bool _IsAttackOnce = false, _IsShooted = false;  // of this round
};
