#pragma once
// The battlefield as this device's player sees it: how far he may deploy now, and what a dragged team stands on. The
// scenery around it hears from here what the two sides bring and suffer.
#include <optional>
#include <string>

#include "battle/model/FieldGeometry.h"
#include "battle/session/BattleInterfaces.h"
#include "battle/session/DeployLimitLine.h"
#include "engine/scene/Areas.h"
#include "services/VornGameObject.h"

class ClientKingdom;
class ClientTeamSoldier;

// The scenery: lands, weather and fences. Sits on the field's object or below it.
class IBattleBackground {
public:
    virtual ~IBattleBackground() = default;
    virtual void Initialize() = 0;
    virtual void UpdateBackgroundController(float updateTime) = 0;
    virtual void CreateHomeMap(MINI_MAP map) = 0;
    virtual void CreateEnemyMap(MINI_MAP map) = 0;
    virtual void CreateWeather(MINI_MAP homeMap, MINI_MAP enemyMap) = 0;
    virtual void LevelUpFenceAnim(int level, bool isHome) = 0;
    virtual void FlashFence(bool isHome) = 0;  // it was hit
    virtual void PlayFenceDamageEffect(bool isHome) = 0;
    virtual void SetFenceColorBreak(bool isHome, bool isBroken) = 0;  // else it only smokes
};

class FieldController : public VornGameObject, public IBattleController {
public:
    static inline engine::Singleton<FieldController> Instance;

    void created() override;
    void Initialize() override;
    void UpdateController(float updateTime) override;

    // ---- deployment ----
    float LimitPos() const { return line_ ? line_->LimitPos : 0; }  // x; the own side is on the left
    const engine::Rect& BoxField() const { return FieldGeometry::get().BoxField; }
    // Where the team comes to stand; nothing when it is outside the field or beyond the line.
    std::optional<engine::Vec2> CheckDeployInField(const ClientTeamSoldier& team) const;
    // What a ground team would stand on, if anything.
    const engine::CircleArea* CheckDeployOnCastle(const ClientTeamSoldier& team) const;
    const engine::Rect* CheckDeployOnWall(const ClientTeamSoldier& team) const;

    // ---- scenery ----
    void GenerateMap(const std::string& clientID, MINI_MAP map);
    void GenerateWeather();  // once both sides are there
    void LevelUpFenceAnim(int level, bool isHome);
    void FlashFence(bool isHome);
    void PlayFenceDamageEffect(bool isHome);
    void SetFenceColorBreak(bool isHome, bool isBroken);

private:
    std::optional<DeployLimitLine> line_;
    IBattleBackground* background_ = nullptr;
};
