#pragma once
// How two devices pack what they tell each other: all calls of a seat as one stream, which begins when the seat is
// taken and outlives every cut of the line. So each call has to be unpacked once and in its turn.
#include <optional>
#include <string>
#include <string_view>

#include "services/PackedStream.h"

namespace online {

class PackedCalls {
public:
    static constexpr std::size_t kLongest = 256 * 1024;  // bytes of a call

    std::string pack(std::string_view call);
    // Nothing when the other device doesn't keep to the rules; then it can't be understood any more.
    std::optional<std::string> unpack(std::string_view packed);

private:
    PackingStream said_{PackingStream::Aim::SMALL};
    std::optional<UnpackingStream> heard_{std::in_place};  // until it can't be read any more
    bool hasBegun_ = false;
};

}  // namespace online
