#include "engine/base/Faults.h"

#include <stdexcept>

#include "engine/base/Log.h"

namespace engine::detail {

void throwMissing(std::string_view type, const std::string* place) {
    throw std::logic_error(place ? join("there is no ", type, " in ", *place) : join("there is no ", type));
}
void logFault(const std::string& place) {
    try {
        throw;
    } catch (const std::exception& fault) {
        log::failure(place, fault.what());
    } catch (...) {
        log::failure(place, "unknown failure");
    }
}

}  // namespace engine::detail
