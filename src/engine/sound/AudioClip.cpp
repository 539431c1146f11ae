/*
 * Packs mono samples into the content of a sound file and takes such content apart again. encode()
 * writes a header with the sample count, then the packets, each behind its length; decode() checks
 * header and packets by way of next() but decodes no audio. Both rest on the same packet count, so
 * the loop of one and the test of the other must change together.
 */
#include "engine/sound/AudioClip.h"

#include <opus.h>

#include <memory>
#include <stdexcept>

namespace engine {

namespace {

constexpr std::size_t kMostBytes = 1275;  // of a packet

// Lowest byte first: 960 in two bytes is 0xC0, 0x03, which number() reads from the back as 3 * 256
// + 192.
void put(std::string& out, std::size_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) out += static_cast<char>(value >> 8 * i & 0xff);
}
std::size_t number(std::string_view bytes) {
    std::size_t value = 0;
    for (std::size_t i = bytes.size(); i-- > 0;) value = value << 8 | static_cast<unsigned char>(bytes[i]);
    return value;
}

}  // namespace

std::string_view AudioClip::next(std::string_view& packets) {
    // The view is left as it was when no whole packet is there. A packet of length zero also comes
    // back empty, which decode() takes for broken.
    if (packets.size() < 2) return {};
    const std::size_t size = number(packets.substr(0, 2));
    if (size > packets.size() - 2) return {};
    const std::string_view packet = packets.substr(2, size);
    packets.remove_prefix(2 + size);
    return packet;
}

std::optional<AudioClip> AudioClip::decode(std::string content) {
    if (!content.starts_with(kForm) || content.size() < kForm.size() + 4) return std::nullopt;
    AudioClip clip;
    clip.size = number(std::string_view(content).substr(kForm.size(), 4));
    clip.packets = std::move(content.erase(0, kForm.size() + 4));
    std::size_t count = 0;
    for (std::string_view rest = clip.packets; !rest.empty(); ++count)
        if (next(rest).empty()) return std::nullopt;
    // One packet to tune in, the others enough for size + kGlide: 48000 samples need 1 + 49199 /
    // 960 = 52.
    if (clip.size == 0 || count != 1 + (clip.size + kGlide + kPacket - 1) / kPacket) return std::nullopt;
    return clip;
}

std::string AudioClip::encode(const std::vector<float>& samples, bool isLoop, int bitRate) {
    int error = 0;
    const std::unique_ptr<OpusEncoder, decltype(&opus_encoder_destroy)> encoder(
        opus_encoder_create(kRate, 1, OPUS_APPLICATION_AUDIO, &error), opus_encoder_destroy);
    if (!encoder) throw std::runtime_error(opus_strerror(error));
    opus_encoder_ctl(encoder.get(), OPUS_SET_BITRATE(bitRate));
    opus_encoder_ctl(encoder.get(), OPUS_SET_SIGNAL(OPUS_SIGNAL_MUSIC));
    opus_int32 late = 0;  // samples by which the decoder's are behind
    opus_encoder_ctl(encoder.get(), OPUS_GET_LOOKAHEAD(&late));

    // Around a loop there is more of it, around anything else silence.
    const auto size = static_cast<std::ptrdiff_t>(samples.size());
    const auto at = [&](std::ptrdiff_t i) {
        // The remainder keeps its sign: with 1000 samples, -648 stays -648 and needs the added
        // size to become 352.
        if (isLoop) i = (i % size + size) % size;
        return i >= 0 && i < size ? samples[static_cast<std::size_t>(i)] : 0;
    };
    constexpr std::ptrdiff_t kStep = kPacket, kMore = kGlide;
    std::string content(kForm);
    put(content, samples.size(), 4);
    // Reads ahead by late to make up for the delay. If late is 312, the first packet holds samples
    // -648 to 311, and the decoder gives out sample 0 at the start of the second.
    for (std::ptrdiff_t begin = late - kStep; begin - late < size + kMore; begin += kStep) {
        float part[kPacket];
        for (std::ptrdiff_t i = 0; i < kStep; ++i) part[i] = at(begin + i);
        unsigned char packet[kMostBytes];
        const int bytes = opus_encode_float(encoder.get(), part, kPacket, packet, kMostBytes);
        if (bytes < 0) throw std::runtime_error(opus_strerror(bytes));
        put(content, static_cast<std::size_t>(bytes), 2);
        content.append(reinterpret_cast<const char*>(packet), static_cast<std::size_t>(bytes));
    }
    return content;
}

}  // namespace engine
