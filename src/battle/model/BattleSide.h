#pragma once
// What this device knows of the two sides of a battle, with or without a window: built from their joins and kept up to
// date by the commands that follow. Bot, timing, views and battle screen all read it here.
#include <memory>
#include <string_view>

#include "battle/model/StaminaObject.h"
#include "battle/model/UpgradeObject.h"
#include "battle/protocol/KingdomJoin.h"
#include "design/Records.h"

struct BattleReady;
struct Command;
struct KingdomUpgraded;
struct PillarDestroyed;
struct StaminaUpdate;
struct TeamStartDeploy;
struct UpgradeAvailable;

class BattleSide : public KingdomJoin {  // Level is the kingdom's present level
public:
    BattleSide(const KingdomJoin& join, bool isHome);

    // The card of that kind; null for minions, titans and archers.
    const CharacterSoldierKind* card(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const;
    std::vector<CharacterSoldierKind> SoldierKinds() const;  // of its cards, then of the archers on its wall
    // A unit of this side with the talents of its card, at the kingdom's present level or at another one.
    Ser_Soldier design(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) const {
        return design(race, soldierClass, Level);
    }
    Ser_Soldier design(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level) const;
    // The next kingdom level, paid as far as the stamina goes. Nothing at the last one.
    void upgrade();

    bool IsHome;  // this device's own side
    StaminaObject StaminaManager;
    UpgradeObject UpgradeManager;
    bool ServerUpgradeAvaible = false;  // the host allows the next level
    bool HasCastle = true, HasWall = true;
    int Scores = 0;  // buildings of the other side that fell

private:
    friend class BattleSides;
    void raiseLevel(bool isTutorial);  // the tutorial's upgrade is free
};

class BattleSides {
public:
    const std::string& homeID() const { return homeID_; }  // this device's client id, once the roles are chosen
    void setHomeID(std::string clientID) { homeID_ = std::move(clientID); }

    BattleSide* home() const { return home_.get(); }    // null before its join
    BattleSide* enemy() const { return enemy_.get(); }  // null before its join
    BattleSide* find(std::string_view clientID) const;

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
