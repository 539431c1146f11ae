#include "services/SaveGame.h"

#include <zstd.h>

#include "engine/base/Log.h"

namespace files = engine::files;

namespace {
// Far above the longest battle. Whoever made the file, reading it takes no more memory than a few times this.
constexpr std::size_t kMaxSize = 64 << 20;

std::string compressed(std::string_view text) {
    std::string packed(ZSTD_compressBound(text.size()), '\0');
    std::size_t size = ZSTD_compress(packed.data(), packed.size(), text.data(), text.size(), ZSTD_CLEVEL_DEFAULT);
    if (ZSTD_isError(size)) return std::string(text);
    packed.resize(size);
    return packed;
}

bool isCompressed(std::string_view content) {
    return content.starts_with("\x28\xB5\x2F\xFD");  // how every such file begins; a plain record begins with "{"
}

std::optional<std::string> unpacked(std::string_view content) {
    UnpackingStream stream;
    std::optional<std::string> text = stream.unpack(content, kMaxSize);
    return stream.isAtEnd() ? std::move(text) : std::nullopt;  // else it is cut off
}
}  // namespace

bool SaveGameHelper::write(const Path& fullName, std::string_view text, PACKING packing) {
    std::string error;
    if (files::write(fullName, packing == PACKING::COMPRESSED ? compressed(text) : text, &error)) return true;
    bool isOpened = !error.starts_with("open");
    engine::log::error(isOpened ? "### Save ERROR ==> filename: " : "<>==### Save ERROR ==> FileStream error: ",
                       fullName.string(), " Error: ", error);
    return false;
}

std::optional<std::string> SaveGameHelper::read(const Path& fullName, SAVED_FILE& state) {
    state = SAVED_FILE::MISSING;
    if (!files::exists(fullName)) return std::nullopt;
    state = SAVED_FILE::DAMAGED;
    std::error_code ignored;
    if (auto size = std::filesystem::file_size(fullName, ignored); !ignored && size > kMaxSize) {
        loadFailed(fullName, "too large");
        return std::nullopt;
    }
    std::optional<std::string> content = files::read(fullName);
    if (!content) {
        state = SAVED_FILE::UNREADABLE;
        engine::log::error("<>==### Load ERROR ==> FileStream error: ", fullName.string(), " Error: cannot be read");
        return std::nullopt;
    }
    if (isCompressed(*content)) {
        content = unpacked(*content);
        if (!content) loadFailed(fullName, "broken compression");
    }
    if (content) state = SAVED_FILE::READ;
    return content;
}

void SaveGameHelper::leftOut(const Path& fullName, int values, std::string_view first) {
    engine::log::error("### Load ", fullName.string(), ": left out what does not fit: ", first,
                       values > 1 ? engine::join(", and ", values - 1, " more") : "");
}

void SaveGameHelper::loadFailed(const Path& fullName, std::string_view reason) {
    engine::log::error("### Load ERROR ==> fullName: ", fullName.string(), " exception: ", reason);
}

void SaveGameHelper::MoveAside(const Path& name) {
    if (!files::exists(name)) return;
    std::error_code ignored;
    const Path fullName = std::filesystem::canonical(name, ignored);  // a link stays where it is
    Path aside = fullName;
    aside += ".damaged";
    for (int i = 2; files::exists(aside); ++i) {
        aside = fullName;
        aside += engine::join(".damaged-", i);
    }
    bool isMoved = files::rename(fullName, aside);
    engine::log::error(isMoved ? "Kept an unreadable file as " : "Could not keep an unreadable file as ",
                       aside.string());
}

bool SaveGameHelper::DeleteSaveGame(const Path& fullName) {
    if (!files::exists(fullName) || files::remove(fullName)) return true;
    engine::log::error("### Delete Save ERROR ==>: ", fullName.string());
    return false;
}

std::string SaveGameHelper::LoadGameWithString(const Path& fullNamePath) {
    if (!files::exists(fullNamePath)) {
        engine::log::error("<>==## Load Game With String FILE DONT EXIST");
        return {};
    }
    std::optional<std::string> text = files::read(fullNamePath);
    if (!text) engine::log::info("<>==### Load game with String Exception Error: cannot be read");
    return text.value_or("");
}

void SaveGameHelper::SaveGameWithString(const Path& fullNamePath, std::string_view fileContents) {
    std::string error;
    if (!files::write(fullNamePath, fileContents, &error))
        engine::log::info("<>==### Save game with String Exception Error: ", error);
}

// ---- a part at a time ----

LongSave::LongSave(std::string_view name, std::string_view record)
    : text_(engine::join("{\"", name, "\":", record.substr(0, record.size() - 2))) {}  // "]}" comes at the end

void LongSave::pack(bool isEnd) {
    stream_.pack(text_, packed_, isEnd);
    text_.clear();
}

bool LongSave::save(const files::Path& fullName) {
    text_ += "]}}";
    pack(true);
    return SaveGameHelper::write(fullName, packed_, PACKING::PLAIN);
}
