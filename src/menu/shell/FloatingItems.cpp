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
    const auto prefab = load<Template>(path);
    return prefab ? prefab->spawn(&source.parent()->topmost()).component<T>() : nullptr;
}

void floatText(const std::string& text, const TextControl& source, bool isGem, Color color) {
    auto* item = spawnOver<FloatingTextBoughtItem>(source.object(), "layouts/shop/floating_text");
    if (!item) return;
    item->AssignData(text, source, isGem);
    item->CostText->setColor(color);
    item->StartAnimation(source.object(), 1);  // on the number itself neither could be read
}

}  // namespace

void floatBoughtItem(const Image& picture, int number, std::optional<TAB_GUI> home) {
    auto* item = spawnOver<FloatingBoughtItem>(picture.object(), "layouts/shop/floating_item");
    if (!item) return;
    item->AssignData(picture, number);
    item->StartAnimation(picture.object());
    if (!home) return;
    tween::wait(item->object(), kRiseSeconds * (1 - kFadeOutPart)).then([item, home] {
        menuScreen().FlyToTab(*home, *item->DisplayImg, 0);
        item->DisplayImg->setAlpha(0);
    });
}

void floatPrice(const TextControl& price) { floatText("-" + price.text(), price, true, {1, 1, 1, 1}); }
void floatBonus(const TextControl& amount, Color color) { floatText(amount.text(), amount, false, color); }

void flyAway(const Image& picture, const Flight& way, std::function<void()> then) {
    constexpr float kJump = 0.22f, kFly = 0.45f, kSmall = 0.4f;  // seconds, and size at the end
    constexpr float kSpray = 70, kBow = 160;
    auto* copy = spawnOver<Image>(picture.object(), "layouts/shop/flying_item");
    if (!copy) return;
    SceneObject& item = copy->object();
    copy->sprite = picture.sprite;
    item.rectangle()->setSize(picture.object().rectangle()->size());
    const Vec3 from = way.from.value_or(picture.object().position());
    const float size = way.from ? 1 : picture.object().worldScale().x / item.worldScale().x;
    item.setPosition(from);
    item.setLocalScale(way.from ? 0 : size);
    Random& dice = item.world().cosmetic;
    const Vec3 top = from + Vec3{dice.real(-kSpray, kSpray), dice.real(0, kSpray), 0};
    const Vec3 aside{dice.real(-kBow, kBow), kBow / 2, 0};
    Sequence flight = tween::sequence(item);
    flight.wait(way.delay).append(tween::move(item, top, kJump).ease(Ease::OUT_CUBIC));
    flight.join(tween::scale(item, {size, size, 1}, kJump).ease(Ease::OUT_BACK));
    flight.append(
        tween::moveAlong(item, {top, top + aside, way.to - Vec3{0, kBow, 0}, way.to}, kFly).ease(Ease::IN_CUBIC));
    flight.join(tween::scale(item, {kSmall, kSmall, 1}, kFly));
    flight.then([&item, then = std::move(then)] {
        item.destroy();
        if (then) then();
    });
}

void FloatingItem::created() {
    VornGameObject::created();
    CanvasGroup_GC->setAlpha(0);
}

void FloatingItem::StartAnimation(const SceneObject& from, float above) {
    const Rect place = from.rectangle()->worldBounds();
    object().setPosition(Vec3(place.center() + Vec2{0, above * place.size().y}));
    start(AnimationCoroutine());
}

Routine FloatingItem::AnimationCoroutine() {
    SceneObject& item = object();
    tween::fade(item, *CanvasGroup_GC, 1, kFadeIn);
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

COMPONENT(FloatingBoughtItem) { NEEDS(CanvasGroup_GC, DisplayImg, QuanlityBgImg, QuanlityTxt); }
COMPONENT(FloatingTextBoughtItem) { NEEDS(CanvasGroup_GC, CostText, GemImg); }
