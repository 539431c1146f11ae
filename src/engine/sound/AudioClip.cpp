#include "engine/sound/AudioClip.h"

#include <cstring>

#include "engine/base/Log.h"

namespace engine {

namespace {
template <class T>
T number(std::string_view bytes, std::size_t at) {
    T value;
    std::memcpy(&value, bytes.data() + at, sizeof value);
    return value;
}
}  // namespace

std::shared_ptr<const AudioClip> AudioClip::load(const files::Path& path) {
    auto broken = [&](const char* why) {
        log::error(path.string(), ": ", why);
        return nullptr;
    };
    std::optional<std::string> file = files::read(path);
    if (!file) return broken("no such sound");
    std::string_view bytes = *file;
    if (bytes.size() < 12 || bytes.substr(0, 4) != "RIFF" || bytes.substr(8, 4) != "WAVE") return broken("no WAV file");

    auto clip = std::make_shared<AudioClip>();
    clip->name = path.stem().string();
    bool known = false;
    for (std::size_t at = 12; at + 8 <= bytes.size();) {
        std::string_view kind = bytes.substr(at, 4);
        std::size_t length = number<std::uint32_t>(bytes, at + 4);
        at += 8;
        if (length > bytes.size() - at) return broken("it ends too early");
        if (kind == "fmt " && length >= 16) {
            clip->channels = number<std::uint16_t>(bytes, at + 2);
            known = number<std::uint16_t>(bytes, at) == 1 && (clip->channels == 1 || clip->channels == 2) &&
                    number<std::uint32_t>(bytes, at + 4) == kRate && number<std::uint16_t>(bytes, at + 14) == 16;
        } else if (kind == "data") {
            if (!known) return broken("sounds need 16 bits at 44100 a second");
            auto frame = static_cast<std::size_t>(clip->channels);
            clip->samples.resize(length / 2 / frame * frame);
            std::memcpy(clip->samples.data(), bytes.data() + at, clip->samples.size() * 2);
            return clip;
        }
        at += length + (length & 1);
    }
    return broken("it holds no sound");
}

}  // namespace engine
