// What single scenes try out when they begin.
#include "debug/SunShineManager.h"
#include "engine/base/Log.h"
#include "engine/scene/ComponentTable.h"
#include "names/VornUtil.h"

using namespace engine;

class TestA : public Component {
public:
    void started() override { SunShineMG->Initialize(); }
    void update(float dt) override { SunShineMG->UpdateSunShineManager(dt); }
    SunShineManager* SunShineMG = nullptr;
};

class TestB : public Component {
public:
    void started() override {
        static constexpr Vec2 kPairs[4][2] = {
            {{0, 0.5f}, {0, 0.3f}}, {{0, 0.25f}, {1, 2}}, {{0.3f, 0.3f}, {0.9f, 0.9f}}, {{0, 0.5f}, {0, -0.3f}}};
        engine::log::info("<>==###: ", std::size(kPairs) * std::size(kPairs[0]));
        for (const auto& [first, second] : kPairs)
            engine::log::info("<>==== Is Same Direction: ", VornUtil::VectorsSameDirection(first, second));
    }
};

class TestScriptableObjectController : public Component {
public:
    void started() override {
        for (const char* number : {"1234", "12.34"}) tell(number, parseInt(number).has_value());
        tell("true", parseBool("true").has_value());
        for (const char* number : {"12d3", "12.3", "123"}) tell(number, parseFloat(number).has_value());
    }

private:
    static void tell(std::string_view text, bool isRead) { engine::log::info(text, isRead); }
};

COMPONENT(TestA) { NEEDS(SunShineMG); }
COMPONENT(TestB) {}
COMPONENT(TestScriptableObjectController) {}
