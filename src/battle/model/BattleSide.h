#pragma once
// What this device knows of the two sides of a battle, with or without a window: built from their joins and kept up to
// date by the commands that follow. Bot, timing, views and battle screen all read it here.
#include <memory>
#include <string_view>

#include "battle/model/BattleKind.h"
#include "battle/model/KingdomEconomy.h"
#include "engine/base/Checked.h"

struct BattleReady;
struct Command;
struct KingdomUpgraded;
struct PillarDestroyed;
struct StaminaUpdate;
struct TeamStartDeploy;
struct UpgradeAvailable;

class BattleSide : public KingdomEconomy {
public:
    BattleSide(const KingdomJoin& join, bool isHome) : KingdomEconomy(join), IsHome(isHome) {}

    std::vector<CharacterSoldierKind> SoldierKinds() const;  // of its cards, then of the archers on its wall
    // The next kingdom level, paid as far as the stamina goes. Nothing at the last one.
    void upgrade() { rise(false); }

    bool IsHome;                        // this device's own side
    bool ServerUpgradeAvaible = false;  // the host allows the next level
    bool HasCastle = true, HasWall = true;
    int Scores = 0;  // buildings of the other side that fell

private:
    friend class BattleSides;
    void rise(bool isGift);
};

class BattleSides {
public:
    BattleKind Kind;  // of the battle; told before the first command

    const std::string& homeID() const { return homeID_; }  // this device's client id, once the roles are chosen
    void setHomeID(std::string clientID) { homeID_ = std::move(clientID); }

    engine::Checked<BattleSide> home() const { return home_.get(); }    // null before its join
    engine::Checked<BattleSide> enemy() const { return enemy_.get(); }  // null before its join
    engine::Checked<BattleSide> find(std::string_view clientID) const;

    void apply(const Command& command);
    void update(float updateTime);  // stamina and upgrade clocks
    void startClocks();

private:
    void on(const KingdomJoin& join);
    void on(const BattleReady& command);
    void on(const KingdomUpgraded& command);
    void on(const UpgradeAvailable& command);
    void on(const PillarDestroyed& command);
    void on(const TeamStartDeploy& command);
    void on(const StaminaUpdate& command);

    std::string homeID_;
    std::unique_ptr<BattleSide> home_, enemy_;
};
