/*
 * Measures the text's length about three times a second and sets the font size of the first level
 * that holds it. The routine starts only with a text and at least one size, on which its index
 * arithmetic relies.
 */
#include "services/UITextAutoScaleFontSizeController.h"

#include <algorithm>

#include "engine/base/Characters.h"
#include "engine/scene/ComponentTable.h"

namespace {
constexpr float kBetweenLooks = 0.33f;  // seconds
}  // namespace

void UITextAutoScaleFontSizeController::created() {
    if (!UIText) UIText = object().component<engine::TextControl>();
}

void UITextAutoScaleFontSizeController::started() {
    if (UIText && !TextFontSizeLevels.empty()) start(follow());
}

engine::Routine UITextAutoScaleFontSizeController::follow() {
    for (;;) {
        const int length = engine::countCharacters((RelationTxt ? RelationTxt : UIText)->text());
        // With limits 10 and 20 and sizes 40, 30 and 20, a length of 10 gives 40, 11 gives 30 and
        // 21 gives 20.
        const auto level = std::ranges::lower_bound(TextCharNumberLevels, length);
        std::size_t size = TextFontSizeLevels.size() - 1;
        if (level != TextCharNumberLevels.end())
            size = std::min(size, static_cast<std::size_t>(level - TextCharNumberLevels.begin()));
        UIText->setFontSize(static_cast<float>(TextFontSizeLevels[size]));
        co_await engine::seconds(kBetweenLooks);
    }
}

COMPONENT(UITextAutoScaleFontSizeController) { TAKES(TextCharNumberLevels, TextFontSizeLevels, RelationTxt, UIText); }
