// What slows, weakens and binds a unit, as its view shows it. Only the host ends a buff.
#include "battle/client/BuffHpController.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/DruidMagicRope.h"
#include "battle/client/PoolingSystemHelper.h"
#include "battle/session/GameManagerController.h"
#include "design/DesignHelper.h"
#include "names/AssetNames.h"
#include "names/UnitClass.h"
#include "services/AudioController.h"

// A kind with nothing to see returns before the push at the end, so _BuffedList and IsHaveBuff
// know nothing of it. The others are recorded after their look and figures are set.
void ClientSoldier::StartBuffEffect(const std::string& giverClientID, BUFF_EFFECT_TYPE type, SOLDIER_RACE giverRace,
                                    SOLDIER_CLASS giverClass, int giverLevel) {
    switch (type) {
        case BUFF_EFFECT_TYPE::DEBUFF_SLOW: {
            BattleSide* side = GameManagerController::Instance->Sides.find(giverClientID);
            Ser_Soldier giver = side ? side->design(giverRace, giverClass, giverLevel)
                                     : DesignHelper::GetDesignSoldierData(giverRace, giverClass, giverLevel);
            // What comes from a talent is not in the giver's own figures.
            constexpr float kTalentPercent = -70;
            // Speed_Buff alone decides for both scales: when it is 0, Attack_Speed_Buff is passed
            // over too and both take -70. The figures are percent, so -70 gives 1 - 0.7 = 0.3, and
            // a Speed_Buff of -40 gives 0.6.
            bool isOwn = giver.Speed_Buff != 0;
            _SpeedScale = 1 + (isOwn ? giver.Speed_Buff : kTalentPercent) / 100;
            _AttackTimeScale = 1 + (isOwn ? giver.Attack_Speed_Buff : kTalentPercent) / 100;
            // Worked out from the design and not from the present _Speed, so a second slow
            // replaces the first instead of multiplying with it.
            _Speed = Design_Data.Speed * _SpeedScale;
            refreshTimeScale();
            showSlowDown();
            break;
        }
        case BUFF_EFFECT_TYPE::DEBUFF_ATTACK_DOWN: showAttackDown(); break;
        case BUFF_EFFECT_TYPE::DEBUFF_STUNNING:
            AudioController::get().PlaySound(AudioClipDefines::EFFECT_ROOT_DRUID);
            _IsStunning = true;
            SetPlayAnimation(SOLDIER_ANIMATION_NAME::STAND, true);
            showRope();
            // With an _AttackSpeed of 1.5, a time of 1.8 goes back to 1.5, while 0.9 is left
            // alone.
            if (_TimeToAttack >= _AttackSpeed) {  // an attack that was cut off begins anew afterwards
                _IsAttackOnce = false;
                _TimeToAttack = _AttackSpeed;
            }
            break;
        default: return;  // nothing to see
    }
    _BuffedList.push_back(type);
}

void ClientSoldier::RemoveBuffEffect(BUFF_EFFECT_TYPE type) {
    auto buff = std::find(_BuffedList.begin(), _BuffedList.end(), type);
    // One record goes per call. A kind that was not recorded is no error: the switch below still
    // puts looks and speeds back.
    if (buff != _BuffedList.end()) _BuffedList.erase(buff);
    switch (type) {
        case BUFF_EFFECT_TYPE::DEBUFF_SLOW:
            _SpeedScale = _AttackTimeScale = 1;
            _Speed = Design_Data.Speed;
            refreshTimeScale();
            giveBack(BUFF_EFFECT_PREFAB_NAME::SLOW_DOWN_DEBUFF_NAME);
            break;
        case BUFF_EFFECT_TYPE::DEBUFF_ATTACK_DOWN: giveBack(BUFF_EFFECT_PREFAB_NAME::ATTACK_DOWN_DEBUFF_NAME); break;
        case BUFF_EFFECT_TYPE::DEBUFF_STUNNING:
            _IsStunning = false;
            // _Rope keeps its hold on the rope after this, so a later stun finds it and showRope
            // attaches no second one.
            if (_Rope) _Rope->DieTieAnim();
            break;
        default: break;
    }
}

bool ClientSoldier::IsHaveBuff(BUFF_EFFECT_TYPE type) const {
    return std::find(_BuffedList.begin(), _BuffedList.end(), type) != _BuffedList.end();
}

// From the pool to a place on this unit; null when the pool has no such kind or the unit wears it already.
engine::SceneObject* ClientSoldier::attach(std::string_view name, engine::Vec3 place) {
    engine::SceneObject& figure = skeleton().object();
    // The child's name is the key: giveBack searches by the same name, so an effect from the pool
    // has to carry the name it was asked for, or it could not be found again.
    if (figure.child(name)) return nullptr;
    engine::SceneObject* effect = PoolingSystemHelper::GetGameObjectFromPool(name);
    if (!effect) return nullptr;
    effect->setParent(&figure, engine::Keep::LOCAL);
    effect->setLocalPosition(place);
    return effect;
}

void ClientSoldier::giveBack(std::string_view name) {
    if (engine::SceneObject* effect = skeleton().object().child(name)) PoolingSystemHelper::ReturnToPool(*effect);
}

void ClientSoldier::giveBackEffects() {
    giveBack(BUFF_EFFECT_PREFAB_NAME::SLOW_DOWN_DEBUFF_NAME);
    giveBack(BUFF_EFFECT_PREFAB_NAME::ATTACK_DOWN_DEBUFF_NAME);
    if (_Rope) PoolingSystemHelper::ReturnToPool(_Rope->object());
    _Rope.reset();
    engine::SceneObject& figure = skeleton().object();
    // These two kinds are discarded, not pooled. The walk runs from the last child to the first,
    // so a child that leaves the list shifts none of the indexes still to come.
    for (int i = figure.childCount(); i-- > 0;)
        if (std::string_view name = figure.child(i)->name();
            name == kLevelUpEffect || name == BuffHpController::HEALING_PREFAB_NAME)
            figure.child(i)->discard();
}

void ClientSoldier::showSlowDown() {
    constexpr float kInFront = -0.01f;
    engine::Vec3 body(bodyPlace(), kInFront);
    if (auto* effect = attach(BUFF_EFFECT_PREFAB_NAME::SLOW_DOWN_DEBUFF_NAME, body)) effect->setLocalScale(row().Bulk);
}

void ClientSoldier::showAttackDown() {
    constexpr float kOverBar = 0.25f;
    attach(BUFF_EFFECT_PREFAB_NAME::ATTACK_DOWN_DEBUFF_NAME, {0, row().BarY + kOverBar, 0});
}

// In the colour of those who bind it.
void ClientSoldier::showRope() {
    if (!_Rope)
        if (auto* rope = attach(PoolingSystemHelper::GetPoolingString(POOLING_NAME::DRUID_ROPE, !isHome()), {})) {
            // A rope is initialized when it is attached; a later stun goes straight to
            // ShowCheckTieAnim. If the pool has no rope, the stun still holds, without a look.
            _Rope = rope->component<DruidMagicRope>();
            if (_Rope) _Rope->Initialize(*this);
        }
    if (_Rope) _Rope->ShowCheckTieAnim();
}
