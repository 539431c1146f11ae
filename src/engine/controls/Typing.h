#pragma once
// What is typed goes to the one control that has asked for it, until a touch hits another one.
#include <string>
#include <string_view>
#include <vector>

#include "engine/controls/Input.h"

namespace engine {

enum class TypingKey { LEFT, RIGHT, HOME, END, BACKSPACE, DELETE, ENTER };

struct TypingHandler {
    virtual void OnType(std::string_view text) = 0;
    virtual void OnKey(TypingKey key) = 0;
    virtual void OnEndTyping() = 0;
    // For a text field of the platform, which stands in the control's place and knows the text as a whole.
    virtual void OnTypeWhole(std::string_view text) = 0;
};

// That of a world: world.system<Typing>().
class Typing final : public FrameSystem {
public:
    static constexpr Stage kStage = Stage::POINTERS;

    // From the platform or a test; it takes effect in the next frame.
    void type(std::string text);
    void press(TypingKey key) { waiting_.push_back({Typed::KEY, "", key}); }
    void typeWhole(std::string text) { waiting_.push_back({Typed::WHOLE, std::move(text), {}}); }

    // Who gets it, or null. The platform shows a phone's keyboard while there is somebody.
    SceneObject* typist() const { return typist_.get(); }
    void setTypist(SceneObject* object);  // one with a TypingHandler; the one before is told that it is over

    // The platform shows the text and its caret, so the control doesn't.
    bool isShownByPlatform = false;

    void step(World& world, float dt) override;

private:
    struct Typed {
        enum { TEXT, WHOLE, KEY } kind;
        std::string text;
        TypingKey key;
    };
    std::vector<Typed> waiting_;
    Ref<SceneObject> typist_;
};

}  // namespace engine
