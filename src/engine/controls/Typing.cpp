/*
 * Gathers what is typed and hands it over once a frame, in the order it came, to the typist of
 * that moment.
 */
#include "engine/controls/Typing.h"

#include <utility>

#include "engine/base/Faults.h"

namespace engine {

void Typing::type(std::string text) {
    if (!text.empty()) waiting_.push_back({Typed::TEXT, std::move(text), {}});
}

void Typing::setTypist(SceneObject* object) {
    SceneObject* before = typist();
    if (before == object) return;
    // Set before the old one is told, so its OnEndTyping() already finds the new typist.
    typist_ = Ref<SceneObject>(object);
    if (auto handler = before ? before->component<TypingHandler>() : nullptr) handler->OnEndTyping();
}

void Typing::step(World& world, float) {
    // The list is emptied first, so what a handler types itself waits for the next frame.
    for (const Typed& typed : std::exchange(waiting_, {})) {
        // Asked for each entry, since a handler may pass the typing on. Without a handler the
        // entry is dropped.
        SceneObject* object = typist();
        auto handler = object && object->isActive() ? object->component<TypingHandler>() : nullptr;
        if (!handler) continue;
        const auto handOver = [&] {
            if (typed.kind == Typed::TEXT) handler->OnType(typed.text);
            if (typed.kind == Typed::WHOLE) handler->OnTypeWhole(typed.text);
            if (typed.kind == Typed::KEY) handler->OnKey(typed.key);
        };
        guarded(handOver, "typing into ", object->name());
    }
    const Input& input = world.system<Input>();
    if (typist() && input.pointerWentDown() && Input::hit(world, input.pointerPosition()) != typist())
        setTypist(nullptr);
}

}  // namespace engine
