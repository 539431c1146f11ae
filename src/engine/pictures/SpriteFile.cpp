/*
 * Packs a sprite page into one string and unpacks it: a line of JSON, a line break, then the
 * pixels compressed with zstd. The first line break is the border, so the JSON must not contain
 * one.
 */
#include "engine/pictures/SpriteFile.h"

#include <zstd.h>

#include "engine/base/Json.h"

namespace engine {

std::string SpriteFile::encode() const {
    std::string content = json::toText(*this) + '\n';
    std::size_t head = content.size(), bytes = pixels.size() * sizeof(std::uint32_t);
    // Room for the worst case; the next resize() cuts it down to the compressed length.
    content.resize(head + ZSTD_compressBound(bytes));
    content.resize(head + ZSTD_compress(content.data() + head, content.size() - head, pixels.data(), bytes, 9));
    return content;
}

std::optional<SpriteFile> SpriteFile::decode(std::string_view content, std::string& error, Part part) {
    std::size_t head = content.find('\n');
    if (head == std::string_view::npos) {
        error = "no pixels";
        return std::nullopt;
    }
    auto file = json::fromText<SpriteFile>(content.substr(0, head), &error);
    if (!file) return std::nullopt;
    // Checked before memory is taken: at the limit the pixels fill 16384 * 16384 * 4 bytes, which
    // is 1 GiB.
    constexpr int kMaxSide = 16384;
    if (file->width < 0 || file->height < 0 || file->width > kMaxSide || file->height > kMaxSide) {
        error = "impossible size";
        return std::nullopt;
    }
    if (part == Part::DESCRIPTION) return file;
    content.remove_prefix(head + 1);
    file->pixels.resize(static_cast<std::size_t>(file->width) * static_cast<std::size_t>(file->height));
    std::size_t bytes = file->pixels.size() * sizeof(std::uint32_t);
    // The error codes of zstd are huge numbers, so one comparison catches errors as well as too
    // few pixels.
    if (ZSTD_decompress(file->pixels.data(), bytes, content.data(), content.size()) != bytes) {
        error = "damaged pixels";
        return std::nullopt;
    }
    return file;
}

}  // namespace engine
