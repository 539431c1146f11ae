#pragma once
// Safe handles to objects that something else may destroy.
//
// Keep a Ref<T> whenever a pointer would have to outlive the current frame. get() answers a pointer for use now, or
// null once the object is gone; -> throws then. An object that a pool gives out again is retired first: references to
// its last life are then as dead as if it had been destroyed.
#include <cstdint>
#include <type_traits>
#include <utility>

#include "engine/base/Checked.h"

namespace engine {

namespace detail {
// A cell counts the lives that ended in it. Cells are handed on but never freed, so a stale Ref may always look.
struct LifeCell {
    std::uint32_t ended = 0;
    std::uint32_t freed = 0;  // of them by destruction, not by a pool
    LifeCell* nextFree = nullptr;
};
LifeCell* takeLifeCell();
void giveLifeCell(LifeCell*);
}  // namespace detail

// Base of everything that a Ref can point to.
class Referable {
public:
    Referable() : cell_(detail::takeLifeCell()) {}
    Referable(const Referable&) = delete;
    Referable& operator=(const Referable&) = delete;
    virtual ~Referable() {
        endReferences();
        detail::giveLifeCell(cell_);
    }

    // Every reference given out so far answers null from now on; later ones are alive.
    void endReferences() { ++cell_->ended; }

private:
    template <class>
    friend class Ref;
    friend class Existence;
    detail::LifeCell* cell_;
};

// How long an object exists. Unlike a Ref it goes on when a pool gives the object out again.
class Existence {
public:
    Existence(const Referable& object) : cell_(object.cell_), freed_(cell_->freed) {}
    bool isOver() const { return cell_->freed != freed_; }

private:
    const detail::LifeCell* cell_;
    std::uint32_t freed_;
};

template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) { set(target); }
    Ref(T& target) { set(&target); }
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(Checked<U> target) { set(target); }
    template <class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>) Ref(const Ref<U>& o)
        : target_(o.target_), cell_(o.cell_), life_(o.life_) {}

    T* get() const { return cell_ && cell_->ended == life_ ? target_ : nullptr; }
    T* operator->() const { return existing(get()); }
    explicit operator bool() const { return get() != nullptr; }

    // "Never pointed anywhere" and "what it pointed to is gone" are two different answers.
    bool wasSet() const { return cell_ != nullptr; }
    bool isDead() const { return cell_ && cell_->ended != life_; }
    void reset() { *this = Ref(); }

    friend bool operator==(const Ref& a, const Ref& b) { return a.get() == b.get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.get() == b; }

private:
    template <class>
    friend class Ref;

    void set(T* target) {
        if (!target) return;
        const Referable* owner;
        if constexpr (std::is_convertible_v<T*, const Referable*>)
            owner = target;
        else
            owner = dynamic_cast<const Referable*>(target);  // T is an interface of a referable object
        if (!owner) return;
        target_ = target;
        cell_ = owner->cell_;
        life_ = cell_->ended;
    }

    T* target_ = nullptr;
    const detail::LifeCell* cell_ = nullptr;
    std::uint32_t life_ = 0;
};

}  // namespace engine
