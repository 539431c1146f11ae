#include "Gallery.h"
#include "battle/client/BackgroundController.h"
#include "battle/client/ClientCannon.h"
#include "battle/client/ClientPillar.h"
#include "battle/session/GameManagerController.h"
#include "battle/session/NetworkServerController.h"
#include "design/DesignHelper.h"
#include "engine/templates/Template.h"
#include "names/BattlePositions.h"
#include "services/PoolingSystem.h"

namespace gallery {

using namespace engine;

namespace {

using Place = PRE_DEFINE_POSITION;

// Both sides' buildings through all that can happen to them, one land after the other. Stands in for the host.
class Siege : public Component {
public:
    void created() override {
        // Never active, so that no battle starts: the buildings only ask it whose they are.
        SceneObject& battle = world().create("Battle", &object());
        battle.setActive(false);
        auto& root = battle.add<GameManagerController>();
        root.NetworkServer_GC->Role = NETWORK_ROLE::HOST;
        root.Sides.setHomeID("1");
        world().create("Pool", &object()).add<PoolingSystem>();
        background_ = load<Template>("layouts/battle/background")->spawn(&object()).component<BackgroundController>();
        background_->Initialize();
    }

    void update(float dt) override {
        constexpr float kLand = 16;  // seconds that each land is shown
        if (age_ == 0) begin();
        // Seconds into the land, and what happens then.
        const std::pair<float, void (Siege::*)()> acts[] = {
            {2, &Siege::levelUp}, {4, &Siege::levelUp}, {6, &Siege::hit}, {8, &Siege::hit}, {11, &Siege::fall}};
        for (auto [at, act] : acts)
            if (age_ < at && age_ + dt >= at) (this->*act)();
        age_ += dt;
        background_->UpdateBackgroundController(dt);
        for (ClientPillar* building : buildings_) building->UpdatePillar(dt);
        for (const Ref<ClientCannon>& cannon : cannons_)
            if (cannon) cannon->UpdateCannon(dt);
        std::erase_if(GameManagerController::Instance->IFreeGameObjetList, [dt](IFreeGameObject* shot) {
            shot->IUpdate(dt);
            if (shot->CanDestroy()) shot->IDestroy(0);
            return shot->CanDestroy();
        });
        if (age_ >= kLand) age_ = 0;
    }

private:
    void begin() {
        for (ClientPillar* building : buildings_) building->object().destroy();
        for (const Ref<ClientCannon>& cannon : cannons_)
            if (cannon) cannon->object().destroy();
        buildings_.clear();
        cannons_.clear();
        level_ = 1;
        homeLand_ = std::exchange(enemyLand_, static_cast<MINI_MAP>((static_cast<int>(enemyLand_) + 1) % 4));
        background_->CreateHomeMap(homeLand_);
        background_->CreateEnemyMap(enemyLand_);
        for (bool isHome : {true, false}) {
            const float side = isHome ? -1.0f : 1.0f;
            background_->LevelUpFenceAnim(1, isHome);
            add(isHome, "Prefabs/Architects/Castle/Blue/PillarMain", DesignHelper::GetDesignPillarMain(1),
                {side * Place::RED_CASTLE_POS_X, 0, 1});
            add(isHome, "Prefabs/Architects/Wall/Blue/PillarWall", DesignHelper::GetDesignPillarWall(1),
                {isHome ? Place::BLUE_WALL_POS_X : Place::RED_WALL_POS_X, Place::BLUE_WALL_POS_Y, 1});
            auto& cannon =
                *load<Template>("Prefabs/Architects/Cannon/BaseCannon")->spawn(&object()).component<ClientCannon>();
            cannon.Initialize(isHome ? "1" : "2", {side * Place::RED_CANNON_POS_X, Place::RED_CANNON_POS_Y, 0},
                              DesignHelper::GetDesignPillarMain(1));
            cannons_.push_back(cannon);
        }
        cannons_[0]->SetAttackState(*buildings_[3]);
        cannons_[1]->SetAttackState(*buildings_[1]);
    }
    void add(bool isHome, const char* path, Ser_Pillar design, Vec3 place) {
        design.ClientID = std::string(isHome ? "1" : "2");
        design.PositionX = place.x;
        design.PositionY = place.y;
        design.PositionZ = place.z;
        auto& building = *load<Template>(path)->spawn(&object()).component<ClientPillar>();
        building.Initialize(design, 0);
        building.RefreshSpinePillar(isHome ? homeLand_ : enemyLand_);
        buildings_.push_back(&building);
    }
    void levelUp() {
        ++level_;
        for (ClientPillar* building : buildings_) building->Upgrade(level_);
        for (const Ref<ClientCannon>& cannon : cannons_) cannon->Upgrade(level_);
        for (bool isHome : {true, false}) background_->LevelUpFenceAnim(level_, isHome);
    }
    void hit() {  // to two thirds, and then to a quarter
        for (ClientPillar* building : buildings_) {
            const int hp = building->GetCurrentHp() < building->MaxHp ? building->MaxHp / 4 : building->MaxHp * 2 / 3;
            building->Injure(100, hp, building->MaxHp, SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN);
        }
    }
    void fall() {
        for (ClientPillar* building : buildings_) building->Die();
        for (const Ref<ClientCannon>& cannon : cannons_) cannon->SetDeathState();
    }

    BackgroundController* background_ = nullptr;
    std::vector<ClientPillar*> buildings_;
    std::vector<Ref<ClientCannon>> cannons_;
    MINI_MAP homeLand_ = MINI_MAP::HOLLY, enemyLand_ = MINI_MAP::HOLLY;
    int level_ = 1;
    float age_ = 0;
};

}  // namespace

void buildBuildings(World& world) { world.create("Siege").add<Siege>(); }

}  // namespace gallery
