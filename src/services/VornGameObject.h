#pragma once
// Base of nearly every object class of the game that lives in a scene.
#include "engine/scene/World.h"

class VornGameObject : public engine::Component {
public:
    // Overrides call the base first and then do their own set-up.
    void created() override;
    void destroyed() override;

    // Destroys the whole scene object after so many seconds of game time; with 0 it is still there for the rest of the
    // frame. Overrides clean up first and then call this one.
    virtual void DestroyVornGameObject(float delay = 0);

    engine::SceneObject* C_Transform = nullptr;

protected:
    // Makes this object the one that T::Instance answers, if there is none yet; a duplicate logs a line and goes if
    // asked to. Called from the creation hook. The slot is empty again once the object is destroyed.
    template <class T>
    void CreateSingleton(engine::Singleton<T>& instance, bool isDontDestroyOnUnload, bool isDeleteDuplicate) {
        if (instance.get()) return onDuplicate(isDeleteDuplicate);
        instance = static_cast<T*>(this);
        emptySlot_ = [](VornGameObject* self) {
            engine::Singleton<T> slot;
            if (slot.get() == static_cast<T*>(self)) slot = nullptr;
        };
        if (isDontDestroyOnUnload) object().keep();
    }

private:
    void onDuplicate(bool isDeleteDuplicate);
    void (*emptySlot_)(VornGameObject*) = nullptr;
};
