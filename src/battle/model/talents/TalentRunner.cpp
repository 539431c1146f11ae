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
    if (hit.damage > 0) hit.target.IBattleObjectInjure(hit.attacker.blow(hit.damage));
}

void TalentRunner::ExecuteAtTakeDamage(int level, ServerSoldier& unit, Hit hit) {
    forEach(level, [&](const Talent& talent) { hit.Power = talent.ExecuteAtTakeDamage(unit, hit); });
    if (hit.Power <= 0) return;
    unit.AddHp(-hit.Power);
    // A unit without hit points takes no further injury, so explosions cannot set each other off for ever.
    if (unit.GetCurrentHP() == 0) forEach(level, [&](const Talent& talent) { talent.ExecuteAtDeath(unit); });
}

void installTalents() {
    talentHook = [](const CharacterSoldierKind& kind, Ser_Soldier& record) {
        auto runner = std::make_shared<TalentRunner>(kind);
        runner->ExecuteAtGetDesign(record);
        record.TalentExecution = std::move(runner);
    };
}
