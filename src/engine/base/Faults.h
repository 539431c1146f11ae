#pragma once
// Mistakes of the game's own code: how one is raised, and where it ends.
#include "engine/base/Fields.h"
#include "engine/base/Text.h"

namespace engine {

namespace detail {
[[noreturn]] void throwMissing(std::string_view type, const std::string* place);
void logFault(const std::string& place);  // the one that is being caught

template <class T>
[[noreturn, gnu::cold, gnu::noinline]] void throwMissing(const std::string* place) {
    throwMissing(className<T>(), place);
}
}  // namespace detail

// The object itself, where there must be one. Ref, Singleton and Checked ask for it whenever they are used.
template <class T>
T* existing(T* object, const std::string* place = nullptr) {
    if (!object) [[unlikely]]
        detail::throwMissing<std::remove_cv_t<T>>(place);
    return object;
}

// Makes the call, and goes on when it fails, which is false: the fault is logged with its place and counted. The parts
// of the place are joined only then.
template <class Call, class... Place>
bool guarded(Call&& call, const Place&... place) {
    try {
        call();
        return true;
    } catch (...) {
        detail::logFault(join(place...));
        return false;
    }
}

}  // namespace engine
