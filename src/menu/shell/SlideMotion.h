#pragma once
// The motion that brings tabs and dialogs in from below and takes them out again.
#include "engine/controls/CanvasGroup.h"
#include "menu/shell/Menu.h"

class SlideMotion {
public:
    static constexpr float kHiddenY = 10000;  // local; there a panel lives on, but costs nothing
    // Just below what is seen, for a panel whose rest is the middle of the screen. What stands on plates goes there
    // whole: faded, each part would show those behind it.
    static float below(const engine::SceneObject& panel);

    struct Way {
        float FromY = 0, ToY = 0;  // local
        float MoveSeconds = 0;
        engine::Ease MoveEase{};
        float FromAlpha = 1, ToAlpha = 1, FadeSeconds = 0;
    };
    // A new motion cuts the running one where it is, and what that would have called at its end never comes.
    void play(engine::SceneObject& panel, engine::CanvasGroup& group, const Way& way, Action end);
    void cut();
    void finish();  // at once, with what it calls at its end

    // In and out as tabs do it.
    void rise(engine::SceneObject& panel, engine::CanvasGroup& group, float seconds, Action end);
    void sink(engine::SceneObject& panel, engine::CanvasGroup& group, float seconds, Action end);

private:
    engine::Ref<engine::Tween> running_;
};

void setLocalY(engine::SceneObject& object, float y);
