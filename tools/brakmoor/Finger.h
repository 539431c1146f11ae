#pragma once
// Presses one control after the other, so that a picture can be taken of what opens: "Cards InfoBtn TalentBtn". A drag is
// written "AvatarImg>AverageTxt"; the last one of the list keeps the finger down.
#include <sstream>

#include "engine/controls/Input.h"
#include "engine/scene/Rectangle.h"

class Finger : public engine::Component {
public:
    explicit Finger(const std::string& controls) : next_(controls) {}
    static void add(engine::World& world, const std::string& controls) {
        engine::SceneObject& object = world.create("Finger");
        object.keep();
        object.add<Finger>(controls);
    }

    void started() override { start(press()); }

private:
    engine::Routine press() {
        engine::Input& input = world().system<engine::Input>();
        for (std::string control; next_ >> control;) {
            co_await engine::seconds(1.2f);
            const std::size_t arrow = control.find('>');
            const engine::Vec2 from = placeOf(control.substr(0, arrow));
            input.press(0, from);
            if (arrow == std::string::npos) {
                input.release(0, from);
                continue;
            }
            const engine::Vec2 to = placeOf(control.substr(arrow + 1));
            for (int i = 1; i <= 10; ++i) {
                co_await engine::nextFrame();
                input.move(0, engine::lerp(from, to, static_cast<float>(i) / 10));
            }
            if (next_.peek() != EOF) input.release(0, to);
        }
    }
    engine::Vec2 placeOf(const std::string& name) const {
        const engine::SceneObject* control = world().find(name);
        return control && control->rectangle() ? control->rectangle()->worldBounds().center() : engine::Vec2();
    }

    std::istringstream next_;
};
