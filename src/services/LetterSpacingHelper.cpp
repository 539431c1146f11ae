/*
 * Goes once over all texts below its object when it starts, setting the spacing where it is still
 * 0 and rewriting each text in capitals.
 */
#include "services/LetterSpacingHelper.h"

#include "engine/base/Text.h"
#include "engine/controls/TextControl.h"
#include "engine/scene/ComponentTable.h"

namespace {
constexpr float kSpacing = 0.08f;  // of the font size

// Tags stay as they are.
std::string capitals(std::string_view text) {
    std::string all;
    while (!text.empty()) {
        const bool isTag = text.front() == '<';
        const std::size_t end = text.find(isTag ? '>' : '<');
        // A tag takes its '>' along: "<b>Go</b>" splits into "<b>", "Go" and "</b>". A '<' that is
        // never closed leaves the rest unchanged. No part is empty, so the loop ends.
        const std::string_view part = text.substr(0, end == text.npos ? end : end + isTag);
        all += isTag ? std::string(part) : engine::upperCase(part);
        text.remove_prefix(part.size());
    }
    return all;
}
}  // namespace

void LetterSpacingHelper::started() {
    for (engine::TextControl* text : object().findAll<engine::TextControl>()) {
        if (text->spacing() == 0 && text->object().tag() != "NotAutoAddSpacingLetterComponent")
            text->setSpacing(kSpacing);
        text->setText(capitals(text->text()));
    }
}

COMPONENT(LetterSpacingHelper) {}
