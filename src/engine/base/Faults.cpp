#include "engine/base/Faults.h"

#include <stdexcept>

#include "engine/base/Log.h"

namespace engine::detail {

void throwMissing(std::string_view type) { throw std::logic_error(join("there is no ", type)); }
void logFault(const std::string& place, const std::exception& fault) { log::failure(place, fault.what()); }

}  // namespace engine::detail
