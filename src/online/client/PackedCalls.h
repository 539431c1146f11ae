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
    static constexpr std::size_t kLongest = 64 * 1024;  // bytes of a call
    // A few bytes on the line can be millions here. A crowd's host says 304 KB in a second, and 3 MB after a long cut.
    static constexpr double kMostAtOnce = 4'000'000, kMostInASecond = 1'000'000;

    std::string pack(std::string_view call);
    // Nothing when the other device doesn't keep to the rules; then it can't be understood any more. `now` in seconds.
    std::optional<std::string> unpack(std::string_view packed, double now);

private:
    PackingStream said_{PackingStream::Aim::SMALL};
    std::optional<UnpackingStream> heard_{std::in_place};  // until it can't be read any more
    bool hasBegun_ = false;
    double allowed_ = kMostAtOnce, unpacked_ = 0;  // bytes, and when the last ones came
};

}  // namespace online
