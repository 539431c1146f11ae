#include "battle/client/FieldController.h"

#include <algorithm>

#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/session/GameManagerController.h"
#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"

using engine::Rect;
using engine::Vec2;

namespace {

// Wall archers, and teams that wait, drop in or are dead, hold no ground.
bool holdsGround(const ClientTeamSoldier& team) {
    return team.TeamBestJob != SOLDIER_CLASS::BOW_MAN && team.State != TEAM_STATE::DEATH &&
           team.State != TEAM_STATE::DEPLOY && team.State != TEAM_STATE::STAND;
}

// One that has not joined yet counts as whole, with nobody on the field.
DeployLimitLine::Side lineSide(const ClientKingdom* kingdom) {
    if (!kingdom) return {};
    constexpr float kAhead = 0.3f;  // of the own front
    DeployLimitLine::Side side{kingdom->side().HasCastle, kingdom->side().HasWall, std::nullopt};
    for (const ClientTeamSoldier* team : kingdom->Army) {
        if (!holdsGround(*team)) continue;
        for (const ClientSoldier* soldier : team->Soldiers) {
            const float x = soldier->object().position().x, body = soldier->GetBoundRange();
            const float edge = kingdom->IsHome() ? x + body + kAhead : x - body;
            if (!side.Front || (kingdom->IsHome() ? edge > *side.Front : edge < *side.Front)) side.Front = edge;
        }
    }
    return side;
}

Rect body(const ClientSoldier& soldier) {
    const float size = soldier.GetBoundRange();
    return Rect::around((soldier.object().position() + soldier.GetBoundOffset()).xy(), {size, size});
}

}  // namespace

void FieldController::created() {
    VornGameObject::created();
    CreateSingleton(Instance, false, false);
    GameManagerController::Instance->Field_GC = this;
}

void FieldController::Initialize() {
    background_ = object().find<IBattleBackground>();
    if (background_) background_->Initialize();
    line_.emplace(DesignHelper::GetDesignReturnDeployFieldSizeSpeed());
}

void FieldController::UpdateController(float updateTime) {
    const KingdomManagerClient* client = KingdomManagerClient::current();
    if (client) line_->update(lineSide(client->HomeKingdom()), lineSide(client->EnemyKingdom()), updateTime);
    if (background_) background_->UpdateBackgroundController(updateTime);
}

// ---- deployment ----

std::optional<Vec2> FieldController::CheckDeployInField(const ClientTeamSoldier& team) const {
    return FieldGeometry::get().placeInField(team.object().position().xy(), team.GetSizeBound(), LimitPos());
}

const engine::CircleArea* FieldController::CheckDeployOnCastle(const ClientTeamSoldier& team) const {
    const KingdomManagerClient* client = KingdomManagerClient::current();
    if (!client || team.TeamType == SOLDIER_TYPE::AIR) return nullptr;
    for (const ClientSoldier* soldier : team.Soldiers)
        for (const ClientKingdom* kingdom : {client->HomeKingdom(), client->EnemyKingdom()})
            if (const ClientCastle* castle = kingdom ? kingdom->GetMainCastle() : nullptr;
                castle && castle->BoundBox().overlaps(body(*soldier)))
                return castle->object().component<engine::CircleArea>();
    return nullptr;
}

const Rect* FieldController::CheckDeployOnWall(const ClientTeamSoldier& team) const {
    if (team.TeamType == SOLDIER_TYPE::AIR) return nullptr;
    for (const ClientSoldier* soldier : team.Soldiers)
        if (const Rect* fence = FieldGeometry::get().fenceAt(body(*soldier))) return fence;
    return nullptr;
}

// ---- scenery ----

void FieldController::GenerateMap(const std::string& clientID, MINI_MAP map) {
    if (!background_) return;
    const bool isHome = GameManagerController::Instance->GetIsHome(clientID);
    if (isHome)
        background_->CreateHomeMap(map);
    else
        background_->CreateEnemyMap(map);
    background_->LevelUpFenceAnim(1, isHome);
}

void FieldController::GenerateWeather() {
    const BattleSides& sides = GameManagerController::Instance->Sides;
    if (background_) background_->CreateWeather(sides.home()->MiniMap, sides.enemy()->MiniMap);
}

void FieldController::LevelUpFenceAnim(int level, bool isHome) {
    if (background_) background_->LevelUpFenceAnim(level, isHome);
}

void FieldController::FlashFence(bool isHome) {
    if (background_) background_->FlashFence(isHome);
}

void FieldController::PlayFenceDamageEffect(bool isHome) {
    if (background_) background_->PlayFenceDamageEffect(isHome);
}

void FieldController::SetFenceColorBreak(bool isHome, bool isBroken) {
    if (background_) background_->SetFenceColorBreak(isHome, isBroken);
}

COMPONENT(FieldController) {}
