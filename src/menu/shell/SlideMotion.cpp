#include "menu/shell/SlideMotion.h"

#include "engine/scene/Rectangle.h"
#include "engine/scene/Screen.h"

using namespace engine;

void setLocalY(SceneObject& object, float y) {
    Vec3 place = object.localPosition();
    place.y = y;
    object.setLocalPosition(place);
}

float SlideMotion::below(const SceneObject& panel) {
    constexpr float kOver = 60;  // pixels that a ribbon or a button may stand out
    return -(screen().visible().size().y + panel.rectangle()->size().y) / 2 - kOver;
}

void SlideMotion::play(SceneObject& panel, CanvasGroup& group, const Way& way, Action end) {
    cut();
    setLocalY(panel, way.FromY);
    group.setAlpha(way.FromAlpha);
    Sequence motion = tween::sequence(panel);
    motion.append(tween::fade(panel, group, way.ToAlpha, way.FadeSeconds));
    motion.join(tween::moveLocalY(panel, way.ToY, way.MoveSeconds).ease(way.MoveEase));
    if (end) motion.then(std::move(end));
    running_ = Ref<Tween>(motion.tween());
}

void SlideMotion::cut() {
    if (Tween* motion = running_.get()) motion->cancel();
}

void SlideMotion::finish() {
    if (Tween* motion = running_.get()) motion->finish();
}

void SlideMotion::rise(SceneObject& panel, CanvasGroup& group, float seconds, Action end) {
    play(panel, group, {below(panel), 0, seconds, Ease::OUT_CUBIC}, std::move(end));
}

void SlideMotion::sink(SceneObject& panel, CanvasGroup& group, float seconds, Action end) {
    const float y = panel.localPosition().y;
    play(panel, group, {y, below(panel), seconds, Ease::IN_CUBIC}, std::move(end));
}
