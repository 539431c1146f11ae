#include "menu/shell/FloatingItems.h"

#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/Resources.h"
#include "engine/templates/Template.h"

using namespace engine;

namespace {

constexpr float kRise = 80, kRiseSeconds = 1.35f, kFadeIn = 0.2f, kFadeOutPart = 0.3f, kRest = 0.1f;

// Over all that stands on the same canvas.
template <class T>
T* spawnOver(const SceneObject& source, const char* path) {
    const auto* prefab = load<Template>(path);
    if (!prefab) return nullptr;
    SceneObject* top = source.parent();
    while (top->parent()) top = top->parent();
    return prefab->spawn(top).component<T>();
}

void floatText(const std::string& text, const TextControl& source, bool isGem, Color color) {
    auto* item = spawnOver<FloatingTextBoughtItem>(source.object(), "layouts/shop/floating_text");
    if (!item) return;
    item->AssignData(text, source, isGem);
    item->CostText->setColor(color);
    item->StartAnimation(source.object());
}

}  // namespace

void floatBoughtItem(const Image& picture, int number) {
    auto* item = spawnOver<FloatingBoughtItem>(picture.object(), "layouts/shop/floating_item");
    if (!item) return;
    item->AssignData(picture, number);
    item->StartAnimation(picture.object());
}

void floatPrice(const TextControl& price) { floatText("-" + price.text(), price, true, {1, 1, 1, 1}); }
void floatBonus(const TextControl& amount, Color color) { floatText(amount.text(), amount, false, color); }

void FloatingItem::created() {
    VornGameObject::created();
    CanvasGroup_GC->setAlpha(0);
}

void FloatingItem::StartAnimation(const SceneObject& from) {
    object().setPosition(Vec3(from.rectangle()->worldBounds().center()));
    start(AnimationCoroutine());
}

Routine FloatingItem::AnimationCoroutine() {
    SceneObject& item = object();
    tween::fade(item, *CanvasGroup_GC, 1, kFadeIn).then([this] { onShown(); });
    tween::moveY(item, item.position().y + kRise, kRiseSeconds);
    tween::fade(item, *CanvasGroup_GC, 0, kRiseSeconds * kFadeOutPart).delay(kRiseSeconds * (1 - kFadeOutPart));
    co_await seconds(kRiseSeconds + kRest);
    item.destroy();
}

void FloatingBoughtItem::AssignData(const Image& picture, int quanlity) {
    DisplayImg->sprite = picture.sprite;
    DisplayImg->object().rectangle()->setSize(picture.object().rectangle()->size());
    DisplayImg->object().setLocalScale(picture.object().worldScale() / object().worldScale().x);
    QuanlityTxt->setText(join("+", quanlity));
    for (Graphic* part : {static_cast<Graphic*>(QuanlityBgImg), static_cast<Graphic*>(QuanlityTxt)})
        part->setAlpha(quanlity > 0 ? 1 : 0);
}

void FloatingTextBoughtItem::AssignData(const std::string& text, const TextControl& source, bool isGem) {
    CostText->setText(text);
    CostText->setFontSize(source.fontSize());
    CostText->setAlign(source.alignX(), source.alignY());
    object().setLocalScale(object().localScale() * source.object().worldScale().x);
    GemImg->setAlpha(isGem ? 1 : 0);
}

COMPONENT(FloatingBoughtItem) { NEEDS(CanvasGroup_GC, DisplayImg, QuanlityBgImg, QuanlityTxt, FireworkDusk); }
COMPONENT(FloatingTextBoughtItem) { NEEDS(CanvasGroup_GC, CostText, GemImg); }
