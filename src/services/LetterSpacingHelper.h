#pragma once
// Titles: gives every text below its object room between the letters, and capitals. A text with the tag
// NotAutoAddSpacingLetterComponent, or with a spacing of its own, gets only the capitals.
#include "engine/scene/Component.h"

class LetterSpacingHelper : public engine::Component {
public:
    void started() override;
};
