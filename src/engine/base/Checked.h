#pragma once
#include <string>

#include "engine/base/Faults.h"

namespace engine {

// A pointer that may be null, and throws when it is used then. What looks for something answers one; it may know the
// name of where it looked, which must live as long as the pointer.
template <class T>
class Checked {
public:
    Checked(T* object = nullptr, const std::string* place = nullptr) : object_(object), place_(place) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Checked(const Checked<U>& other) : Checked(other.object_, other.place_) {}

    T* get() const { return object_; }
    T* operator->() const { return existing(object_, place_); }
    T& operator*() const { return *existing(object_, place_); }
    operator T*() const { return object_; }

private:
    template <class>
    friend class Checked;
    T* object_;
    const std::string* place_;
};

}  // namespace engine
