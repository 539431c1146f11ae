#pragma once
// Keeps the last battle against the computer so that it can be played again: the file kFile in the data folder holds
// its options and the player's moves as `battle --script` reads them.
#include <string>

#include "engine/base/Vec.h"
#include "engine/scene/Component.h"
#include "names/CharacterSoldierKind.h"

class BattleScript : public engine::Component {
public:
    static constexpr const char* kFile = "lastbattle";

    void created() override;  // before anything else of the battle: gives it a seed of its own
    void update(float updateTime) override;
    void tellDeploy(const CharacterSoldierKind& card, engine::Vec2 place);
    void tellUpgrade();

private:
    void tell(const std::string& move);
    void save() const;
    std::string text_;
    float time_ = 0;  // of the battle's clock, after the last whole frame: scripted players move between frames
};
