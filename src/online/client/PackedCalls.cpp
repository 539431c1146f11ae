#include "online/client/PackedCalls.h"

#include <algorithm>
#include <utility>

namespace online {

namespace {
// How every such stream begins. The window that it names is all that the other device can make this one keep.
constexpr std::string_view kBeginning("\x28\xB5\x2F\xFD\x00\x30", 6);
}  // namespace

std::string PackedCalls::pack(std::string_view call) {
    std::string packed;
    said_.pack(call, packed);
    return packed;
}

std::optional<std::string> PackedCalls::unpack(std::string_view packed, double now) {
    allowed_ = std::min(allowed_ + (now - std::exchange(unpacked_, now)) * kMostInASecond, kMostAtOnce);
    const bool isWrongFromTheStart = !std::exchange(hasBegun_, true) && !packed.starts_with(kBeginning);
    std::optional<std::string> call;
    if (heard_ && !isWrongFromTheStart)
        call = heard_->unpack(packed, std::min(kLongest, static_cast<std::size_t>(allowed_)));
    if (call) allowed_ -= static_cast<double>(call->size());
    // After its end another one could begin, of any kind.
    if (call && !heard_->isAtEnd()) return call;
    heard_.reset();
    return std::nullopt;
}

}  // namespace online
