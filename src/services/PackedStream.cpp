/*
 * Wraps one zstd context per direction, which remembers the earlier parts of the stream. Parts
 * must therefore be unpacked in the order in which they were packed, each by the same
 * UnpackingStream.
 */
#include "services/PackedStream.h"

#include <zstd.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

PackingStream::PackingStream(Aim aim) : stream_(ZSTD_createCCtx(), ZSTD_freeCCtx) {
    // Smaller tables than usual, since they are cleared at the start. Saved battles become 4 % longer.
    for (const auto& [parameter, value] :
         {std::pair(ZSTD_c_windowLog, 16), {ZSTD_c_hashLog, 14}, {ZSTD_c_chainLog, 14}})
        ZSTD_CCtx_setParameter(stream_.get(), parameter, value);
    if (aim == Aim::QUICK) return;
    for (const auto& [parameter, value] :
         {std::pair(ZSTD_c_strategy, int{ZSTD_lazy2}), {ZSTD_c_searchLog, 6}, {ZSTD_c_minMatch, 5}})
        ZSTD_CCtx_setParameter(stream_.get(), parameter, value);
}

void PackingStream::pack(std::string_view part, std::string& packed, bool isEnd) {
    ZSTD_inBuffer in{part.data(), part.size(), 0};
    std::size_t size = packed.size();
    // The flush makes this part readable without the next one. zstd returns how much it still
    // holds back, so the loop grows the buffer until that is 0; `size` marks the true end of the
    // text.
    for (std::size_t rest = 1; rest > 0;) {
        packed.resize(size + ZSTD_compressBound(part.size() - in.pos));
        ZSTD_outBuffer out{packed.data(), packed.size(), size};
        rest = ZSTD_compressStream2(stream_.get(), &out, &in, isEnd ? ZSTD_e_end : ZSTD_e_flush);
        if (ZSTD_isError(rest)) throw std::runtime_error(ZSTD_getErrorName(rest));
        size = out.pos;
    }
    packed.resize(size);
}

UnpackingStream::UnpackingStream() : stream_(ZSTD_createDCtx(), ZSTD_freeDCtx) {}

std::optional<std::string> UnpackingStream::unpack(std::string_view packed, std::size_t longest) {
    ZSTD_inBuffer in{packed.data(), packed.size(), 0};
    std::string text;
    for (std::size_t size = 0; size <= longest;) {
        // The extra byte reveals a text that is too long. With 100 packed bytes and a limit of
        // 1000 the buffer has 801 bytes, then 1001; if that fills up too, the loop ends without a
        // result.
        text.resize(std::min(std::max(2 * size, 8 * packed.size()), longest) + 1);
        ZSTD_outBuffer out{text.data(), text.size(), size};
        const std::size_t rest = ZSTD_decompressStream(stream_.get(), &out, &in);
        if (ZSTD_isError(rest)) return std::nullopt;
        size = out.pos;
        isAtEnd_ = rest == 0;
        // A full buffer may mean that zstd holds more text, so it is asked again with more room.
        if (!isAtEnd_ && size == text.size()) continue;
        text.resize(size);
        return text;
    }
    return std::nullopt;
}
