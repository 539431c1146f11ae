/*
 * Decodes a baked sprite set, brings its pixels into the form that libwebp expects and encodes
 * them in memory with settings for drawings.
 */
#include "tools/pack/WebP.h"

#include <webp/encode.h>

#include <algorithm>
#include <stdexcept>

#include "engine/base/Text.h"
#include "engine/pictures/SpriteFile.h"

namespace {
// The packer keeps finished pictures in a folder named by kWebPForm and compares only dates, so a
// change here or in the settings below needs a new name there.
constexpr float kQuality = 85;

// Ours are premultiplied, those of a file are not.
void unmultiply(std::vector<std::uint32_t>& pixels) {
    for (std::uint32_t& pixel : pixels) {
        const std::uint32_t alpha = pixel >> 24;
        // Zero can't be divided by, and at 255 both forms are the same.
        if (alpha == 0 || alpha == 255) continue;
        auto channel = [&](int shift) {
            // Half of alpha is added to round: a channel of 64 at alpha 128 gives (16320 + 64) /
            // 128 = 128. The limit keeps a channel greater than its alpha from spilling into its
            // neighbour.
            return std::min(((pixel >> shift & 255) * 255 + alpha / 2) / alpha, 255u) << shift;
        };
        pixel = alpha << 24 | channel(16) | channel(8) | channel(0);
    }
}
}  // namespace

std::string webPOf(const engine::files::Path& sprites) {
    std::string error = "cannot be read";
    auto file = engine::SpriteFile::decode(engine::files::read(sprites).value_or(""), error);
    if (!file) throw std::runtime_error(engine::join(sprites.string(), ": ", error));
    unmultiply(file->pixels);

    WebPConfig config;
    WebPPicture picture;
    WebPMemoryWriter writer;
    WebPMemoryWriterInit(&writer);
    bool isFine = WebPConfigPreset(&config, WEBP_PRESET_DRAWING, kQuality) && WebPPictureInit(&picture);
    // Own settings come after the preset and the init, which fill the structs with their defaults.
    config.use_sharp_yuv = 1;  // outlines keep their colour
    config.alpha_quality = 80;
    config.method = 6;
    picture.width = file->width;
    picture.height = file->height;
    picture.writer = WebPMemoryWrite;
    picture.custom_ptr = &writer;
    isFine =
        isFine &&
        WebPPictureImportRGBA(&picture, reinterpret_cast<const std::uint8_t*>(file->pixels.data()), file->width * 4) &&
        WebPEncode(&config, &picture);
    std::string content(reinterpret_cast<const char*>(writer.mem), writer.size);
    WebPPictureFree(&picture);
    WebPMemoryWriterClear(&writer);
    // Thrown only after both buffers are freed, so a failure leaks nothing.
    if (!isFine) throw std::runtime_error(engine::join(sprites.string(), ": no WebP can be made of it"));
    return content;
}
