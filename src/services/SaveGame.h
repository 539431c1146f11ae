#pragma once
// Records that are kept on the device, one whole record a file, with the name of its class and of every field:
//
//   {"PlayerDecks":{"SaveGameId":0,"Decks":[…],"DeckActiveIndex":1}}
//
// A field that a file lacks keeps its default, so records may grow; never rename a class or a field, and never change
// what its numbers mean.
#include <concepts>
#include <optional>
#include <string>
#include <utility>

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "services/PackedStream.h"

struct SaveGame {
    int SaveGameId = 0;  // the number of the folder that a battle's records lie in; 0 in all others
    FIELDS(SaveGameId)
};

enum class PACKING { PLAIN, COMPRESSED };

enum class SAVED_FILE {
    READ,
    MISSING,
    DAMAGED,
    UNREADABLE,  // just now; what it holds may be whole, so nobody may write over it
};

// No operation throws: a failure is an error line and a false or empty result.
class SaveGameHelper {
public:
    using Path = engine::files::Path;

    // Replaces the file in one move; when it fails, the old file is as it was.
    template <std::derived_from<::SaveGame> T>
    static bool SaveGame(const T& saveGame, const Path& fullName, PACKING packing = PACKING::PLAIN) {
        return write(fullName, textOf(saveGame), packing);
    }
    template <std::derived_from<::SaveGame> T>
    static std::string textOf(const T& saveGame) {
        std::string text = engine::join("{\"", engine::className<T>(), "\":");
        engine::json::write(text, saveGame);
        text += '}';
        return text;
    }

    // Nothing when there is no such file (silently), and when it cannot be read or holds anything but a T. A value in
    // it that does not fit its field is left out alone.
    template <std::derived_from<::SaveGame> T>
    static std::optional<T> LoadGame(const Path& fullName, SAVED_FILE* state = nullptr) {
        SAVED_FILE ignored;
        if (!state) state = &ignored;
        std::optional<std::string> text = read(fullName, *state);
        if (!text) return std::nullopt;
        engine::json::Reader in(*text, true);
        std::optional<T> record(std::in_place);
        in.enter('{');
        if (in.readText() != engine::className<T>()) in.fail(engine::join("no ", engine::className<T>()));
        in.expect(':');
        if (in.next() != '{') in.fail("no fields");
        engine::json::read(in, *record);
        in.expect('}');
        if (!in.atEnd()) in.fail("text goes on after its end");
        if (!in.failed()) {
            if (in.misfits() > 0) leftOut(fullName, in.misfits(), in.firstMisfit());
            return record;
        }
        *state = SAVED_FILE::DAMAGED;
        loadFailed(fullName, in.error());
        return std::nullopt;
    }

    // Loads a file that will be written again: a damaged one is kept beside it.
    template <std::derived_from<::SaveGame> T>
    static std::optional<T> LoadOrMoveAside(const Path& fullName, SAVED_FILE* state = nullptr) {
        SAVED_FILE ignored;
        if (!state) state = &ignored;
        std::optional<T> record = LoadGame<T>(fullName, state);
        if (*state == SAVED_FILE::DAMAGED) MoveAside(fullName);
        return record;
    }
    static void MoveAside(const Path& fullName);  // to "<name>.damaged", or "….damaged-2" when that is taken

    static bool DoesSaveGameExist(const Path& fullName) { return engine::files::exists(fullName); }
    static bool DeleteSaveGame(const Path& fullName);  // true also when there was none

    // Plain text files; empty when there is none.
    static std::string LoadGameWithString(const Path& fullNamePath);
    static void SaveGameWithString(const Path& fullNamePath, std::string_view fileContents);

private:
    friend class LongSave;
    static bool write(const Path& fullName, std::string_view text, PACKING packing);
    static std::optional<std::string> read(const Path& fullName, SAVED_FILE& state);
    static void loadFailed(const Path& fullName, std::string_view reason);
    static void leftOut(const Path& fullName, int values, std::string_view first);
};

// Saves a record that is too long to be written in one go, compressed. Its last field is a list, which it gets without
// elements; these follow one by one.
class LongSave {
public:
    template <std::derived_from<SaveGame> T>
    explicit LongSave(const T& record) : LongSave(engine::className<T>(), engine::json::toText(record)) {}
    template <class Element>
    void add(const Element& element) {
        if (!std::exchange(isFirst_, false)) text_ += ',';
        engine::json::write(text_, element);
    }
    std::size_t waiting() const { return text_.size(); }  // bytes that the next call of pack() will compress
    void pack(bool isEnd = false);
    bool save(const engine::files::Path& fullName);  // the end of it

private:
    LongSave(std::string_view name, std::string_view record);

    std::string text_, packed_;
    bool isFirst_ = true;
    PackingStream stream_;
};
