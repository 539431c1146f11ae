/*
 * Carries the common life of the scene's components, from the cached object to the emptying of a
 * singleton's slot.
 */
#include "services/VornGameObject.h"

#include "engine/base/Log.h"

void VornGameObject::created() { C_Transform = &object(); }

void VornGameObject::destroyed() {
    // Null unless this object took a slot, so a duplicate leaves it alone.
    if (emptySlot_) emptySlot_(this);
}

void VornGameObject::DestroyVornGameObject(float delay) { object().destroy(delay); }

void VornGameObject::onDuplicate(bool isDeleteDuplicate) {
    engine::log::info("<>==### Duplicate Singleton ###==<>: ", object().name(),
                      " isDeleteDuplicate: ", isDeleteDuplicate);
    if (isDeleteDuplicate) DestroyVornGameObject(0);
}
