#pragma once
// The menu's first lesson. A hand and lights point at what the player shall do next:
//
//   1 look at a card        its info button advances
//   2 close its details     the details do
//   3 drag it into the deck the cards tab does
//   4 go to the home tab    the tab bar does
//   5 enter a name          closing the account dialog does
//
// Who leaves the menu before the end begins anew.
#include "engine/controls/Image.h"
#include "menu/shell/Menu.h"
#include "services/VornGameObject.h"

class TutorialMenuController : public VornGameObject, public ILesson {
public:
    // The light is the one around the button of the home tab.
    void Initialize(IMenuScreen& screen, engine::SceneObject& tabHighlight, bool isLesson);

    void update(float) override;

    int CurrentStep() const override { return step_; }
    void DisplayTutorial() override;
    void HideTutorial() override;
    void CompleteTutStep() override;

    engine::Image* TutHand = nullptr;

private:
    engine::Routine showCard();
    engine::Routine showCloseButton();
    engine::Routine showDrag();
    engine::Routine showPlace(engine::SceneObject* light);  // a tapping hand on it

    struct Lights {
        std::array<engine::SceneObject*, 3> all{};  // of the step, null where there is none
    };
    Lights lightsOf(int step) const;
    engine::SceneObject* closeHighlight() const;
    void tap(float seconds, engine::Ease ease);

    void resetFrame(engine::SceneObject& frame) const;

    IMenuScreen* screen_ = nullptr;
    engine::SceneObject* tabHighlight_ = nullptr;
    engine::Vec3 framePlace_;  // of the light around the card
    int step_ = 0;
    bool isShown_ = false;
    engine::Vec2 shownOn_;  // the size of the screen
    engine::RoutineHandle display_;
};
