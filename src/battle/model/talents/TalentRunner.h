#pragma once
// Runs the talents that a player chose for one unit kind, level by level.
#include <array>

#include "battle/model/TalentExecuteController.h"

class Talent;
struct Ser_Soldier;

class TalentRunner final : public TalentExecuteController {
public:
    explicit TalentRunner(const CharacterSoldierKind& kind);

    bool IsHaveAnyTalentsAtLevel(int level) const override;
    void ExecuteAtDealDamage(int level, DealDamage hit) override;
    void ExecuteAtTakeDamage(int level, ServerSoldier& unit, Hit hit) override;
    const Talent* GetTalent(int level, TALENT_ID talentID) const override;
    void ExecuteAtGetDesign(Ser_Soldier& record) const;

private:
    // Calls run(talent) for the talents of a unit of this level, which is 1 to 3; others have none.
    template <class Run>
    void forEach(int level, Run run) const;

    std::array<const Talent*, 3> chosen_{};  // of each level; null for an empty branch
};

// From now on design records come with their talents.
void installTalents();
