#pragma once
// What was bought or won rises from its place over everything else, and is gone after a moment.
#include <functional>
#include <optional>

#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "menu/shell/Menu.h"
#include "services/VornGameObject.h"

// As large as the picture that it leaves. A number of 0 is not shown. Up there it flies on to the tab where the player
// finds it, or fades.
void floatBoughtItem(const engine::Image& picture, int number, std::optional<TAB_GUI> home = std::nullopt);
void floatPrice(const engine::TextControl& price);  // "-200" with a gem, in the price's own letters
void floatBonus(const engine::TextControl& amount, engine::Color color);

// A copy of a picture jumps up and flies on a bow to where it is kept; the call comes when it is there. It leaves the
// picture itself, or grows out of another place.
struct Flight {
    engine::Vec3 to;
    float delay = 0;  // seconds
    std::optional<engine::Vec3> from = std::nullopt;
};
void flyAway(const engine::Image& picture, const Flight& way, std::function<void()> then);

// ---- the templates of these ----

class FloatingItem : public VornGameObject {
public:
    void created() override;
    void StartAnimation(const engine::SceneObject& from, float above = 0);  // in its heights
    engine::CanvasGroup* CanvasGroup_GC = nullptr;

private:
    engine::Routine AnimationCoroutine();
};

class FloatingBoughtItem : public FloatingItem {
public:
    void AssignData(const engine::Image& picture, int quanlity);
    engine::Image *DisplayImg = nullptr, *QuanlityBgImg = nullptr;
    engine::TextControl* QuanlityTxt = nullptr;
};

class FloatingTextBoughtItem : public FloatingItem {
public:
    void AssignData(const std::string& text, const engine::TextControl& source, bool isGem);
    engine::TextControl* CostText = nullptr;
    engine::Image* GemImg = nullptr;
};
