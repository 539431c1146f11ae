#pragma once
// The line (x) up to which a player may deploy. It follows the fighting: forward with the own army, back with the
// enemy's, and travels there at a fixed speed.
#include <optional>

class DeployLimitLine {
public:
    // One side as the line sees it, with its own side on the left.
    struct Side {
        bool CastleStands = true, WallStands = true;
        // The foremost edge of its army, if any: its largest x for the own side, its smallest for the enemy's. Wall
        // archers and teams that deploy, stand or are dead do not count.
        std::optional<float> Front;
    };

    // Units a second.
    explicit DeployLimitLine(float returnSpeed) : FieldReturnBackSpeed(returnSpeed) {}
    void update(const Side& home, const Side& enemy, float updateTime);

    float LimitPos = 0;
    float DesLimitPos = 0;  // where it is heading
    float FieldReturnBackSpeed;

private:
    void chooseTarget(const Side& home, const Side& enemy);
    bool _IsInvasion = false;  // the armies have moved it off its base
};
