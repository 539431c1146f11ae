#pragma once
// A sound in memory, no larger than its file: one channel, in Opus packets. What plays it reads an AudioStream.
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct AudioClip {
    static constexpr int kRate = 48000;          // samples a second
    static constexpr std::size_t kPacket = 960;  // samples in each, 0.02 seconds
    static constexpr std::size_t kGlide = 240;   // samples of a loop behind its end, for the way into the next
    static constexpr std::string_view kEnding = ".sound";            // of its file
    static constexpr std::string_view kForm = "brakmoor sound 1\n";  // begins the file; another number for another form

    std::string name;
    std::size_t size = 0;  // samples
    // Each behind its number of bytes. The sound begins with the second one: the first tunes the decoder in.
    std::string packets;

    float length() const { return static_cast<float>(size) / kRate; }  // seconds

    // The content of a sound file. Of a loop, end and beginning are made to fit each other.
    static std::string encode(const std::vector<float>& samples, bool isLoop, int bitRate = 64000);
    static std::optional<AudioClip> decode(std::string content);  // nothing when it is broken
    // Takes the first packet off; empty when there is no whole one.
    static std::string_view next(std::string_view& packets);
};

}  // namespace engine
