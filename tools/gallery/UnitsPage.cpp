/*
 * Plays a short fight for each drawn unit, over and over, with the soldiers of the real game but
 * no server. buildUnits() sets up the game mode, the manager and the pool before any Act needs
 * them. Each Act then takes a hero and a swordsman from the pool, walks the hero to its goal,
 * times its blows and ends the scene. age_ is the clock of the act, blow_ that of the current
 * blow.
 */
#include "Gallery.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/PoolingSystemHelper.h"
#include "battle/session/GameManagerController.h"
#include "battle/session/NetworkServerController.h"
#include "design/DesignHelper.h"
#include "engine/scene/Resources.h"
#include "names/UnitClass.h"
#include "services/ChangingSettings.h"
#include "services/PoolingSystem.h"

namespace gallery {

using namespace engine;

namespace {

constexpr int kColumns = 8, kRows = 5;
constexpr float kRound = 8, kDeath = 6;  // seconds of an act, and when its hero falls

// One unit comes, fights a swordsman and falls, again and again. Stands in for the host.
class Act : public Component {
public:
    Act(SOLDIER_CLASS soldierClass, Vec2 place) : class_(soldierClass), place_(place) {}

    void started() override {
        GameManagerController::Instance->NetworkServer_GC->Role = NETWORK_ROLE::HOST;  // the field is not mirrored
    }
    void update(float dt) override {
        // Also begins when the hero is gone, not just when the 8 seconds are over.
        if (age_ >= kRound || !hero_) begin();
        age_ += dt;
        for (ClientSoldier* unit : {hero_.get(), victim_.get()})
            if (unit && unit->State != SOLDIER_STATE::DEATH) unit->UpdateSoldier(dt);
        ClientSoldier *hero = hero_.get(), *victim = victim_.get();
        // Once the hero has fallen, the act idles until the round is over; this also keeps the
        // ending below from running twice.
        if (!hero || !victim || hero->State == SOLDIER_STATE::DEATH) return;
        // Near enough is 0.02 units, or 2 pixels, since a walk seldom ends on the exact point.
        if (hero->State == SOLDIER_STATE::FIND && distance(hero->object().position().xy(), goal()) < 0.02f) {
            hero->SetAttackState(*victim, hero->object().position());
            blow_ = 0;
        }
        if (hero->State == SOLDIER_STATE::ATTACK) fight(*hero, *victim, dt);
        if (age_ < kDeath) return;
        hero->SetDeathState();
        hero->PlayOnDeathAnim();
        victim->Victory();
    }

private:
    void begin() {
        for (ClientSoldier* unit : {hero_.get(), victim_.get()})
            if (unit) unit->DestroySoldier();
        hero_ = take(class_, "1", place_ - Vec2{0.7f, 0});
        victim_ = take(SOLDIER_CLASS::SWORDMAN, "2", place_ + Vec2{0.45f, 0});
        age_ = 0;
        // The pool may have given nothing; update() checks for this too.
        if (!hero_ || !victim_) return;
        hero_->SetTarget(goal(), goal() - victim_->object().position().xy(), victim_.get());
        victim_->SettleDown();
    }
    Ref<ClientSoldier> take(SOLDIER_CLASS soldierClass, const std::string& clientID, Vec2 place) {
        // "1" is the home side, as set in buildUnits().
        ClientSoldier* unit = PoolingSystemHelper::GetSoldierObjectFromPool(soldierClass, clientID == "1");
        if (!unit) return {};
        Ser_Soldier design = DesignHelper::GetDesignSoldierData(unitClass(soldierClass).Race, soldierClass, 1);
        design.ClientID = clientID;
        unit->object().setParent(&object(), Keep::LOCAL);
        unit->Initialize(design, team_, 0);
        unit->object().setPosition(place);
        unit->SetZLayerForSoldier();
        return unit;
    }
    // Rangers stop 0.9 units before the victim, the others 0.35.
    Vec2 goal() const { return place_ + Vec2{isRangerClass(class_) ? -0.45f : 0.1f, 0}; }

    void fight(ClientSoldier& hero, ClientSoldier& victim, float dt) {
        const Ser_Soldier& design = hero.Design_Data;
        // blow_ runs in seconds from the start of a blow, and the damage falls in the frame that
        // crosses its moment, so once per blow. With damage at 0.3, a length of 0.8 and an
        // Attack_Speed of 1, blow_ goes on from -1 after the blow, and hits follow every 1.8
        // seconds while the hero stays in ATTACK.
        float before = blow_ - design.AttackDealDamageFrameIndex;
        blow_ += dt;
        // Three quarters of the current health are passed on, so 100 becomes 75 and the victim
        // outlasts many blows.
        if (before < 0 && blow_ >= design.AttackDealDamageFrameIndex)
            victim.SetAttackInjure(1, hero.Race, hero.JobClass, victim.GetCurrentHp() * 3 / 4, victim.Design_Data.Hp);
        if (blow_ < design.AttackFrames) return;
        hero.OnServerSoldierDoneAttack();
        blow_ = -design.Attack_Speed;
    }

    SOLDIER_CLASS class_;
    Vec2 place_;
    ClientTeamSoldier team_;
    Ref<ClientSoldier> hero_, victim_;
    float age_ = 0, blow_ = 0;
};

}  // namespace

void buildUnits(World& world) {
    GAME_SETTING::GAME_MODE = GAME_MODE::OFFLINE;
    auto& battle = world.create("Battle").add<GameManagerController>();
    battle.Sides.setHomeID("1");
    world.create("Pool").add<PoolingSystem>();
    int number = 0;
    for (int i = 1; i < enumCount<SOLDIER_CLASS>; ++i) {
        const UnitClass& unit = unitClass(static_cast<SOLDIER_CLASS>(i));
        if (unit.Drawing.empty() || unit.Class == SOLDIER_CLASS::BOW_MAN) continue;
        if (!share<SpriteSet>(join("units/", unit.Drawing))) continue;
        // Counted only after the checks above, so units left out make no hole in the grid.
        Rect field = cell(number++, kColumns, kRows);
        Vec2 place = (Vec2{field.center().x, field.min.y + 20} - Vec2{667, screen().height / 2}) / kPixelsPerUnit;
        world.create(std::string(unit.Prefab)).add<Act>(unit.Class, place);
    }
}

}  // namespace gallery
