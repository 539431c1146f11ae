#pragma once
// One talent: a small rule that changes a unit's design record, or the hits that it deals and takes; those rules stand
// with the units in the battle's model. Holds nothing but its parameters, so units share it.
#include <array>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "design/Records.h"

struct TalentKind;

class Talent {
public:
    // Broken or missing values are logged, and the talent then changes nothing. `shown` are the texts for its
    // description where the values themselves don't say what it does.
    Talent(TALENT_ID id, std::span<const std::string_view> values, std::vector<std::string> shown = {});

    TALENT_ID GetTalentID() const;
    float value(std::size_t index) const { return values_[index]; }
    // What stands for [param1], [param2] … in the text of its branch.
    std::vector<std::string> GetDisplayValueParameter() const;

    void ExecuteAtGetDesign(Ser_Soldier& record) const;

private:
    const TalentKind* kind_;
    std::array<float, 3> values_{};
    std::vector<std::string> shown_;
};

// What tells one kind from the others. The parameters are one letter each: % a percentage, . a real number, # a whole
// one.
struct TalentKind {
    TALENT_ID Id;
    std::string_view LogText;
    std::string_view Parameters;
};
