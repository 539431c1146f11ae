/*
 * Fits a text into its control's width, first by a smaller font and then by cutting its end.
 */
#include "battle/screen/PlayerText.h"

#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"

using namespace engine;

void setPlayerText(TextControl& control, const std::string& text) {
    constexpr float kLeastSize = 13;  // logical pixels; shorter beyond that
    control.setTagged(false);
    control.setText(text);
    float room = control.object().rectangle()->size().x;
    // Size 20 with 200 wide in 100 of room gives 10, raised to 13; the loop below then cuts.
    if (float width = control.textSize().x; width > room)
        control.setFontSize(std::max(kLeastSize, control.fontSize() * room / width));
    for (int length = static_cast<int>(text.size()); length > 0 && control.textSize().x > room; --length)
        control.setText(join(firstCharacters(text, length), "…"));
}
