#include "services/LetterSpacingHelper.h"

#include "engine/base/Text.h"
#include "engine/scene/ComponentTable.h"

void LetterSpacingHelper::started() {
    for (engine::TextControl* text : object().findAll<engine::TextControl>()) {
        AddLetterSpacingEffect(*text);
        text->setText(engine::upperCase(text->text()));
    }
}

void LetterSpacingHelper::AddLetterSpacingEffect(engine::TextControl& uiText) {
    if (uiText.object().tag() == ExceptTab) return;
    uiText.setSpacing(Spacing);
    if (uiText.shadow.color.a > 0) uiText.shadow = {ShadowColor, ShadowDistance};
}

COMPONENT(LetterSpacingHelper) {}
