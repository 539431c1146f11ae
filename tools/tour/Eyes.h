#pragma once
// What a player could not read or reach on the screen that is shown:
//
//   for (const std::string& fault : Eyes(world).faults()) …
//
// It knows texts, the plates that they stand on, buttons, and whether the picture reaches the sides.
#include <cmath>
#include <optional>
#include <string>
#include <vector>

#include "engine/controls/Button.h"
#include "engine/controls/Canvas.h"
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "engine/pictures/SpriteRenderer.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/Screen.h"

class Eyes {
public:
    explicit Eyes(engine::World& world) : world_(world) {
        for (const engine::Canvas* canvas : engine::screenCanvases(world))
            for (int i = 0; i < canvas->object().childCount(); ++i)
                look(*canvas->object().child(i), {engine::screen().visible(), 1});
    }

    std::vector<std::string> faults() const {
        std::vector<std::string> all;
        const engine::Screen& screen = engine::screen();
        const engine::Rect free{{-screen.margin, 0}, {engine::kScreenWidth + screen.margin, screen.height}};
        for (const Text& text : texts_) {
            const std::string name = engine::join(pathOf(*text.object), " \"", text.text, "\"");
            if (text.size < kSmallest) all.push_back(engine::join(name, " is small: ", text.size));
            if (text.plate && !holds(*text.plate, text.ink)) all.push_back(engine::join(name, " leaves its plate"));
            if (text.isCut) all.push_back(engine::join(name, " is half hidden"));
            if (!holds(free, text.ink)) all.push_back(engine::join(name, " leaves the screen"));
            for (const Text* other = texts_.data(); other != &text; ++other)
                if (touch(other->ink, text.ink))
                    all.push_back(engine::join(name, " lies on ", pathOf(*other->object), " \"", other->text, "\""));
        }
        constexpr int kSteps = 10;
        for (int i = 0; i <= kSteps; ++i)
            for (const bool isRight : {false, true})
                if (const engine::Vec2 place = onTheEdge(isRight, static_cast<float>(i) / kSteps); !isPainted(place))
                    all.push_back(engine::join("nothing is painted at ", place.x, " ", place.y));
        constexpr float kBackdrop = 2000;  // pixels: what is wider is meant to fill the screen
        for (const Picture& picture : pictures_)
            if (const engine::Rect seen = screen.visible();
                picture.area.size().x > kBackdrop &&
                (picture.area.min.x > seen.min.x + 1 || picture.area.max.x < seen.max.x - 1))
                all.push_back(engine::join(pathOf(*picture.object), " ends beside the screen's edge"));
        for (const Button& button : buttons_)
            if (!holds(free, button.area) && !holds(button.area, free))
                all.push_back(engine::join(pathOf(*button.object), " leaves the screen"));
        return all;
    }

private:
    static engine::Vec2 onTheEdge(bool isRight, float height) {
        const engine::Rect seen = engine::screen().visible();
        return {isRight ? seen.max.x - 2 : seen.min.x + 2, engine::lerp(seen.min, seen.max, 0.01f + 0.98f * height).y};
    }
    bool isPainted(engine::Vec2 place) const {
        for (const Picture& picture : pictures_)
            if (picture.area.contains(place)) return true;
        const engine::Camera* camera = engine::Camera::main();
        for (const engine::SpriteRenderer* sprite : world_.findAll<engine::SpriteRenderer>())
            if (sprite->worldBounds().contains(camera->screenToWorld(place).xy())) return true;
        return false;
    }

    static constexpr float kSmallest = 18;  // logical pixels: 9 points on a phone that is 375 high

    struct Text {
        const engine::SceneObject* object;
        std::string text;
        float size;
        engine::Rect ink;
        std::optional<engine::Rect> plate;
        bool isInList;       // and can be drawn to where it is seen
        bool isCut = false;  // by a plate in front of it
    };
    struct Picture {
        const engine::SceneObject* object;
        engine::Rect area;
        bool isPlate;  // stretched around what stands on it
    };
    struct Button {
        const engine::SceneObject* object;
        engine::Rect area;
    };
    struct Above {
        engine::Rect clip;
        float alpha;
    };

    static bool holds(const engine::Rect& room, const engine::Rect& area) {
        const engine::Rect roomy{room.min - engine::Vec2{1, 1}, room.max + engine::Vec2{1, 1}};
        return roomy.contains(area.min) && roomy.contains(area.max);
    }
    static bool touch(const engine::Rect& one, const engine::Rect& other) {
        constexpr float kShared = 2;  // pixels that letters may share
        const engine::Vec2 both = one.cut(other).size();
        return both.x > kShared && both.y > kShared;
    }
    static std::string pathOf(const engine::SceneObject& object) {
        constexpr int kLevels = 4;
        std::string path = object.name();
        const engine::SceneObject* above = object.parent();
        for (int i = 1; above && i < kLevels; ++i, above = above->parent())
            path = engine::join(above->name(), "/", path);
        return path;
    }

    void look(const engine::SceneObject& object, Above above) {
        constexpr float kFaint = 0.3f;  // it comes, goes, or is not meant to be read
        const engine::Rectangle* rectangle = object.rectangle();
        if (!object.isActive() || (rectangle && rectangle->isParked())) return;
        if (rectangle && rectangle->group) above.alpha *= rectangle->group->alpha();
        if (above.alpha < kFaint) return;
        const engine::Drawable* picture = object.drawable();
        if (picture && picture->isEnabled()) {
            const auto* text = dynamic_cast<const engine::TextControl*>(picture);
            if (text && text->color().a * above.alpha >= kFaint) read(*text, above.clip);
            if (const auto* image = dynamic_cast<const engine::Image*>(picture)) see(*image, above);
        }
        if (object.component<engine::Button>() && isInFront(object))
            if (const engine::Rect area = rectangle->worldBounds().cut(above.clip); !area.empty())
                buttons_.push_back({&object, area});
        if (rectangle && rectangle->clips) above.clip = above.clip.cut(rectangle->worldBounds());
        if (above.clip.empty()) return;
        for (int i = 0; i < object.childCount(); ++i) look(*object.child(i), above);
    }
    bool isInFront(const engine::SceneObject& object) const {
        const engine::SceneObject* hit = engine::Input::hit(world_, object.rectangle()->worldBounds().center());
        while (hit && hit != &object) hit = hit->parent();
        return hit;
    }

    // What a list shows in part is still to come.
    void read(const engine::TextControl& text, const engine::Rect& clip) {
        const engine::Rect ink = text.worldInk();
        const float scale = std::sqrt(std::abs(text.object().transform().determinant()));
        if (ink.empty() || scale < 0.1f || !clip.contains(ink.min) || !clip.contains(ink.max)) return;
        std::optional<engine::Rect> plate;
        for (const Picture& picture : pictures_)
            if (picture.area.contains(ink.center()))
                plate = picture.isPlate ? std::optional(picture.area) : std::nullopt;
        texts_.push_back({&text.object(), text.text(), text.fontSize() * scale, ink, plate,
                          clip.size() != engine::screen().visible().size()});
    }
    // Covers what lies behind it.
    void see(const engine::Image& image, const Above& above) {
        constexpr float kDense = 0.5f;
        const engine::Rect whole = image.worldBounds(), area = whole.cut(above.clip);
        if (image.color().a * above.alpha < kDense || area.empty()) return;
        std::erase_if(texts_, [&](const Text& text) { return area.contains(text.ink.center()); });
        const bool isPlate = image.sprite && image.sprite->left + image.sprite->top > 0;
        for (Text& text : texts_) text.isCut |= isPlate && !text.isInList && touch(text.ink, area);
        pictures_.push_back({&image.object(), whole, isPlate});
    }

    engine::World& world_;
    std::vector<Text> texts_;
    std::vector<Button> buttons_;
    std::vector<Picture> pictures_;  // back to front
};
