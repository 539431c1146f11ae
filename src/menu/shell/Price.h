#pragma once
#include "engine/controls/TextControl.h"

// A price is red while the player has less. Answers whether he has enough.
inline bool showPrice(engine::TextControl& control, int price, int owned) {
    constexpr engine::Color kEnough{1, 1, 1, 1}, kTooMuch{1, 0.25f, 0.2f, 1};
    control.setText(engine::text(price));
    control.setColor(owned >= price ? kEnough : kTooMuch);
    return owned >= price;
}
