#pragma once
// The talents that a player chose for one unit kind, level by level. A small value, which every unit has in its record.
#include <array>

#include "names/CharacterSoldierKind.h"

class Talent;
struct Ser_Soldier;

class TalentExecuteController {
public:
    TalentExecuteController() = default;  // without any
    explicit TalentExecuteController(const CharacterSoldierKind& kind);

    // Calls run(talent) for the talents of a unit of this level, which is 1 to 3; others have none.
    template <class Run>
    void forEach(int level, Run run) const {
        if (level > 3) return;
        for (int i = 0; i < level; ++i)
            if (const Talent* talent = chosen_[static_cast<std::size_t>(i)]) run(*talent);
    }
    bool IsHaveAnyTalentsAtLevel(int level) const;
    // Null when a unit of this level has no such talent.
    const Talent* GetTalent(int level, TALENT_ID talentID) const;
    // Lets the talents of the record's level change its figures.
    void ExecuteAtGetDesign(Ser_Soldier& record) const;

    CharacterSoldierKind SoldierKind;

private:
    std::array<const Talent*, 3> chosen_{};  // of each level; null for an empty branch
};
