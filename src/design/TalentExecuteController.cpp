#include "design/TalentExecuteController.h"

#include "design/TalentTrees.h"

TalentExecuteController::TalentExecuteController(const CharacterSoldierKind& kind) : SoldierKind(kind) {
    const SoldierTalentDesign* tree = GetTalentBySoldier(kind.SoldierClass);
    if (!tree) return;
    for (std::size_t i = 0; i < chosen_.size(); ++i)
        chosen_[i] = tree->at(static_cast<int>(i) + 1, kind.TalentBranchSelectedIndices[i]);
}

bool TalentExecuteController::IsHaveAnyTalentsAtLevel(int level) const {
    bool hasAny = false;
    forEach(level, [&](const Talent&) { hasAny = true; });
    return hasAny;
}

const Talent* TalentExecuteController::GetTalent(int level, TALENT_ID talentID) const {
    const Talent* found = nullptr;
    forEach(level, [&](const Talent& talent) {
        if (!found && talent.GetTalentID() == talentID) found = &talent;
    });
    return found;
}

void TalentExecuteController::ExecuteAtGetDesign(Ser_Soldier& record) const {
    forEach(record.Level, [&](const Talent& talent) { talent.ExecuteAtGetDesign(record); });
}
