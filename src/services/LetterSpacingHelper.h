#pragma once
// Spaces the letters of every text of a screen, with a hard shadow where there was one, and writes all in capitals.
#include "engine/controls/TextControl.h"

class LetterSpacingHelper : public engine::Component {
public:
    static constexpr float Spacing = 0.08f;  // in parts of the font size
    static constexpr engine::Color ShadowColor{0, 0, 0, 1};
    static constexpr engine::Vec2 ShadowDistance{0, -2};
    static constexpr std::string_view ExceptTab =
        "NotAutoAddSpacingLetterComponent";  // texts with this tag keep theirs

    void started() override;

private:
    static void AddLetterSpacingEffect(engine::TextControl& uiText);
};
