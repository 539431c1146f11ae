#include "services/PlayerText.h"

#include "engine/base/Characters.h"
#include "engine/base/Text.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/SceneObject.h"

using namespace engine;

void setPlayerText(TextControl& control, const std::string& text) {
    constexpr float kLeastSize = 13;  // logical pixels; shorter beyond that
    constexpr float kNarrowest = 2;   // of that size; no end of a longer text could be seen
    const float room = control.object().rectangle()->size().x;
    const std::string plain = plainLine(text);
    const std::string_view seen = firstCharacters(plain, static_cast<int>(room / kNarrowest));
    control.setTagged(false);
    control.setText(std::string(seen));
    // Step by step, since the width doesn't follow the size exactly.
    while (control.textSize().x > room && control.fontSize() > kLeastSize)
        control.setFontSize(std::max(kLeastSize, control.fontSize() - 0.5f));
    for (int length = countCharacters(seen) - 1; length > 0 && control.textSize().x > room; --length)
        control.setText(join(firstCharacters(seen, length), "…"));
}
