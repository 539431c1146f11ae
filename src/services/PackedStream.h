#pragma once
// Text that is packed as one long stream (zstd), a part at a time. Each part can be unpacked as soon as it is there,
// and what has been said in the parts before costs next to nothing.
#include <memory>
#include <optional>
#include <string>
#include <string_view>

struct ZSTD_CCtx_s;
struct ZSTD_DCtx_s;

class PackingStream {
public:
    // Either takes 0.6 MB. SMALL makes a quarter less of what a battle says, in three times the time: 10 us a message.
    enum class Aim { QUICK, SMALL };
    explicit PackingStream(Aim aim = Aim::QUICK);
    // Appends to `packed`. After the end nothing follows.
    void pack(std::string_view part, std::string& packed, bool isEnd = false);

private:
    std::unique_ptr<ZSTD_CCtx_s, std::size_t (*)(ZSTD_CCtx_s*)> stream_;
};

class UnpackingStream {
public:
    UnpackingStream();  // takes 0.35 MB for what a PackingStream has made
    // Nothing when it is broken or would have more than `longest` bytes; then no later part can be read either.
    std::optional<std::string> unpack(std::string_view packed, std::size_t longest);
    bool isAtEnd() const { return isAtEnd_; }

private:
    std::unique_ptr<ZSTD_DCtx_s, std::size_t (*)(ZSTD_DCtx_s*)> stream_;
    bool isAtEnd_ = false;
};
