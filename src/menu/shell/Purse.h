#pragma once
// One kind of money in the top bar. Its number runs to what the player has. What he wins flies there from where it was
// won and counts when it arrives; meanwhile the plate stands over everything, dialogs too.
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "services/VornGameObject.h"

class Purse : public VornGameObject {
public:
    void Show(int owned);
    // For money that the player has just got; Show is told the whole. It leaves its place after the delay.
    void Receive(int amount, engine::Vec3 from, float delay);

    engine::Image* KindImg = nullptr;
    engine::TextControl* NumberTxt = nullptr;

private:
    void count();
    void arrive(int amount);
    void stepForward();
    void stepBack();

    int owned_ = 0, flying_ = 0;          // the second is a part of the first
    int shown_ = -1;                      // nothing yet
    engine::SceneObject* bar_ = nullptr;  // while it stands over everything: where it belongs
    engine::Vec3 place_;                  // and where there
};
