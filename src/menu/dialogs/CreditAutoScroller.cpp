#include "menu/dialogs/CreditAutoScroller.h"

#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"

using namespace engine;

void CreditAutoScroller::Initialize() {
    _TextChilds = object().findAll<TextControl>();
    Reset();
}

void CreditAutoScroller::Reset() {
    const Rect window = object().rectangle()->worldBounds(), lines = Content->rectangle()->worldBounds();
    Content->setPosition(Content->position() + Vec3{0, window.min.y - lines.max.y, 0});
}

void CreditAutoScroller::StartAnim() {
    rising_.stop();
    rising_ = start(UpdateScrollCoroutine());
}

Routine CreditAutoScroller::UpdateScrollCoroutine() {
    for (;;) {
        const Rect window = object().rectangle()->worldBounds();
        Content->setPosition(Content->position() + Vec3{0, Speed * world().deltaTime(), 0});
        if (window.max.y < Content->rectangle()->worldBounds().min.y) Reset();
        for (TextControl* line : _TextChilds) UpdateTextColor(*line, window);
        co_await nextFrame();
    }
}

void CreditAutoScroller::UpdateTextColor(TextControl& line, Rect window) const {
    const Rect place = line.object().rectangle()->worldBounds();
    const float height = place.center().y, band = 2 * place.size().y;
    line.setAlpha(clamp01(std::min(window.max.y - height, height - window.min.y) / band));
}

COMPONENT(CreditAutoScroller) {
    NEEDS(Content);
    TAKES(Speed);
}
