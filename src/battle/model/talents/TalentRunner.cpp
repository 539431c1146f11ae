#include "battle/model/talents/TalentRunner.h"

#include "battle/model/ServerSoldier.h"
#include "battle/model/talents/TalentTrees.h"
#include "design/TalentHook.h"

TalentRunner::TalentRunner(const CharacterSoldierKind& kind) : TalentExecuteController(kind) {
    const SoldierTalentDesign* tree = GetTalentBySoldier(kind.SoldierClass);
    if (!tree) return;
    for (std::size_t i = 0; i < chosen_.size(); ++i)
        chosen_[i] = tree->at(static_cast<int>(i) + 1, kind.TalentBranchSelectedIndices[i]);
}

template <class Run>
void TalentRunner::forEach(int level, Run run) const {
    if (level > 3) return;
    for (int i = 0; i < level; ++i)
        if (const Talent* talent = chosen_[static_cast<std::size_t>(i)]) run(*talent);
}

bool TalentRunner::IsHaveAnyTalentsAtLevel(int level) const {
    bool hasAny = false;
    forEach(level, [&](const Talent&) { hasAny = true; });
    return hasAny;
}

const Talent* TalentRunner::GetTalent(int level, TALENT_ID talentID) const {
    const Talent* found = nullptr;
    forEach(level, [&](const Talent& talent) {
        if (!found && talent.GetTalentID() == talentID) found = &talent;
    });
    return found;
}

void TalentRunner::ExecuteAtGetDesign(Ser_Soldier& record) const {
    forEach(record.Level, [&](const Talent& talent) { talent.ExecuteAtGetDesign(record); });
}

void TalentRunner::ExecuteAtDealDamage(int level, DealDamage hit) {
    forEach(level, [&](const Talent& talent) { hit.damage = talent.ExecuteAtDealDamage(hit); });
    const ServerSoldier& unit = hit.attacker;
    if (hit.damage > 0)
        hit.target.IBattleObjectInjure(hit.damage, true, unit.Race, unit.JobClass, unit.ClientID, unit.TeamID,
                                       unit.SoldierID, -1);
}

void TalentRunner::ExecuteAtTakeDamage(int level, TakeDamage hit) {
    forEach(level, [&](const Talent& talent) { hit.damage = talent.ExecuteAtTakeDamage(hit); });
    if (hit.damage <= 0) return;
    hit.unit.AddHp(-hit.damage);
    // A unit without hit points takes no further injury, so explosions cannot set each other off for ever.
    if (hit.unit.GetCurrentHP() == 0) forEach(level, [&](const Talent& talent) { talent.ExecuteAtDeath(hit.unit); });
}

void installTalents() {
    talentHook = [](const CharacterSoldierKind& kind, Ser_Soldier& record) {
        auto runner = std::make_shared<TalentRunner>(kind);
        runner->ExecuteAtGetDesign(record);
        record.TalentExecution = std::move(runner);
    };
}
