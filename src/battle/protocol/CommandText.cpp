#include "battle/protocol/CommandText.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "engine/base/Characters.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"

namespace {

constexpr int kLargest = 1'000'000;  // no place, direction, amount or id of a battle comes near it
constexpr int kFirstOfDeck = 10;     // a join says at which of its fields the deck begins
constexpr double kVisible = 1'000;   // parts of a length

template <class T>
inline constexpr bool isList = false;
template <class T>
inline constexpr bool isList<std::vector<T>> = true;

// ---- writing ----

enum class Form { WORDS, JSON };

template <Form form>
class Writer {
public:
    explicit Writer(std::string& out, Digits digits = Digits::ALL) : out_(out), digits_(digits) {}

    template <class Field>
    void operator()(std::string_view, const Field& field) {
        write(field);
    }

private:
    template <class Field>
    void write(const Field& field) {
        if constexpr (engine::Record<Field>) {
            Field::visitFields(field, *this);
        } else if constexpr (engine::NamedEnum<Field>) {
            if constexpr (kTravelsByName<Field>)
                value(engine::enumName(field));
            else
                value(static_cast<int>(field));
        } else {
            value(field);
        }
    }
    void write(const engine::Vec2& place) { value(place.x), value(place.y); }
    void write(const engine::Vec3& place) { value(place.x), value(place.y), value(place.z); }
    void write(const std::optional<std::string>& text) {
        if (text) write(*text);
    }
    template <class Field>
    void write(const std::vector<Field>& list) {
        for (const Field& field : list) write(field);
    }
    template <class Field, std::size_t size>
    void write(const std::array<Field, size>& list) {
        for (const Field& field : list) write(field);
    }
    void write(const JoiningDeck& deck) {
        std::vector<TalentTree> trees;
        for (const CharacterSoldierKind& kind : deck) trees.push_back(kind.TalentBranchSelectedIndices);
        write(ZaviVaviraGameUtil::PackingTalentDesignInfo(trees));
        value(kFirstOfDeck);
        for (const CharacterSoldierKind& kind : deck) write(kind.SoldierRace), write(kind.SoldierClass);
        if (deck.HasSkins)
            for (const CharacterSoldierKind& kind : deck) write(kind.SoldierSkinType);
    }
    void write(const std::string& text) {
        const std::size_t begin = out_.size() + 1;
        if constexpr (form == Form::JSON) {
            separate();
            engine::json::writeText(out_, text);
        } else {
            value(text);
        }
        std::replace(out_.begin() + static_cast<std::ptrdiff_t>(begin), out_.end(), ' ', '|');
    }

    void value(float number) {
        if (digits_ == Digits::VISIBLE)  // and never -0
            number = static_cast<float>(std::nearbyint(number * kVisible) / kVisible + 0.0);
        this->number(number);
    }
    void value(int number) { this->number(static_cast<std::int64_t>(number)); }
    // Most of a battle's record are numbers, so each is written at one go.
    template <class Number>
    void number(Number number) {
        char piece[engine::kLongestNumber + 3];
        char* at = piece;
        if constexpr (form == Form::WORDS) *at++ = ' ';
        if constexpr (form == Form::JSON) {
            if (!std::exchange(isFirst_, false)) *at++ = ',';
            *at++ = '"';
        }
        at = engine::writeNumber(at, number);
        if constexpr (form == Form::JSON) *at++ = '"';
        out_.append(piece, static_cast<std::size_t>(at - piece));
    }
    template <class Value>
    void value(const Value& value) {
        separate();
        if constexpr (form == Form::JSON) out_ += '"';
        engine::appendText(out_, value);
        if constexpr (form == Form::JSON) out_ += '"';
    }
    void separate() {
        if constexpr (form == Form::JSON) {
            if (!isFirst_) out_ += ',';
            isFirst_ = false;
        } else {
            out_ += ' ';
        }
    }

    std::string& out_;
    const Digits digits_;
    bool isFirst_ = true;
};

// ---- reading ----

// How many fields a record has when all that may be left out is left out.
struct Counter {
    int count = 0;
    template <class Field>
    void operator()(std::string_view, const Field& field) {
        if constexpr (engine::Record<Field>)
            Field::visitFields(field, *this);
        else if constexpr (std::is_same_v<Field, engine::Vec2>)
            count += 2;
        else if constexpr (std::is_same_v<Field, engine::Vec3>)
            count += 3;
        else if constexpr (!std::is_same_v<Field, std::optional<std::string>> && !isList<Field>)
            ++count;
    }
};

class Reader {
public:
    Reader(std::span<const std::string> fields, int least, std::size_t longestText)
        : fields_(fields), hasOptional_(static_cast<int>(fields.size()) > least), longestText_(longestText) {}

    template <class Field>
    void operator()(std::string_view, Field& field) {
        read(field);
    }
    bool isAtEnd() const { return next_ == fields_.size(); }

private:
    template <class Field>
    void read(Field& field) {
        if constexpr (engine::Record<Field>)
            Field::visitFields(field, *this);
        else if constexpr (engine::NamedEnum<Field>)
            take(field, engine::enumFromText<Field>, "a member of an enumeration");
        else
            take(field, engine::parseBool, "a flag");
    }
    void read(int& value) { takeNumber(value, engine::parseInt, "a whole number"); }
    void read(float& value) { takeNumber(value, engine::parseFloat, "a number"); }
    void read(engine::Vec2& place) { read(place.x), read(place.y); }
    void read(engine::Vec3& place) { read(place.x), read(place.y), read(place.z); }
    void read(std::string& text) {
        text = take();
        if (text.size() > longestText_) throw CommandError("a text is too long");
        std::replace(text.begin(), text.end(), '|', ' ');
    }
    void read(std::optional<std::string>& text) {
        if (hasOptional_) read(text.emplace());
    }
    template <class Field>
    void read(std::vector<Field>& list) {
        while (!isAtEnd()) read(list.emplace_back());
    }
    template <class Field, std::size_t size>
    void read(std::array<Field, size>& list) {
        for (Field& field : list) read(field);
    }
    void read(JoiningDeck& deck) {
        const std::vector<TalentTree> trees = ZaviVaviraGameUtil::ExtractTalentDesignInfo(take(), deck.size());
        int first = 0;
        read(first);
        if (first != kFirstOfDeck) throw CommandError("the deck does not begin where it must");
        for (CharacterSoldierKind& kind : deck) read(kind.SoldierRace), read(kind.SoldierClass);
        for (std::size_t i = 0; i < deck.size(); ++i) deck[i].TalentBranchSelectedIndices = trees[i];
        deck.HasSkins = !isAtEnd();
        if (deck.HasSkins)
            for (CharacterSoldierKind& kind : deck) read(kind.SoldierSkinType);
    }

    const std::string& take() {
        if (isAtEnd()) throw CommandError("has too few fields");
        return fields_[next_++];
    }
    template <class Value, class Parse>
    void take(Value& value, Parse parse, std::string_view wanted) {
        const std::string& text = take();
        const std::optional<Value> parsed = parse(text);
        if (!parsed) throw CommandError(engine::join("\"", engine::firstCharacters(text, 40), "\" is not ", wanted));
        value = *parsed;
    }
    template <class Number, class Parse>
    void takeNumber(Number& value, Parse parse, std::string_view wanted) {
        take(value, parse, wanted);
        constexpr Number kMost = kLargest;
        if (!(value >= -kMost && value <= kMost)) throw CommandError(engine::join(value, " is too large"));
    }

    std::span<const std::string> fields_;
    std::size_t next_ = 0;
    bool hasOptional_;
    std::size_t longestText_;  // bytes
};

template <class Record>
Command readRecord(std::span<const std::string> fields) {
    static const int least = [] {
        Counter counter;
        const Record record;
        Record::visitFields(record, counter);
        return counter.count;
    }();
    std::size_t longestText = kLongestText;
    if constexpr (requires { Record::kLongestText; }) longestText = Record::kLongestText;
    Record record;
    Reader reader(fields, least, longestText);
    Record::visitFields(record, reader);
    if (!reader.isAtEnd()) throw CommandError("has too many fields");
    if constexpr (requires { record.isPossible(); })
        if (!record.isPossible()) throw CommandError("says what cannot be");
    if constexpr (requires { record.cutTexts(); }) record.cutTexts();
    return record;
}

using ReadRecord = Command (*)(std::span<const std::string>);
constexpr auto kReaders = []<class... Records>(const std::variant<Records...>*) {
    std::array<ReadRecord, engine::enumCount<COMMAND_ID>> readers{};
    ((readers[static_cast<std::size_t>(Records::ID)] = readRecord<Records>), ...);
    return readers;
}(static_cast<const AnyCommand*>(nullptr));

}  // namespace

void appendWords(std::string& out, const Command& command) {
    engine::appendText(out, static_cast<int>(command.id()));
    Writer<Form::WORDS> writer(out);
    std::visit([&](const auto& record) { record.visitFields(record, writer); }, command);
}

void appendJson(std::string& out, const Command& command, Digits digits) {
    out += "{\"C\":";
    engine::appendText(out, static_cast<int>(command.id()));
    out += ",\"P\":[";
    Writer<Form::JSON> writer(out, digits);
    std::visit([&](const auto& record) { record.visitFields(record, writer); }, command);
    out += "]}";
}

std::string commandText(const Command& command) {
    std::string text;
    appendWords(text, command);
    return text;
}

Command readCommand(int id, std::span<const std::string> fields) {
    if (!engine::enumHas<COMMAND_ID>(id)) throw CommandError(engine::join("there is no command ", id));
    const ReadRecord read = kReaders[static_cast<std::size_t>(id)];
    if (!read) throw CommandError("is never sent");
    return read(fields);
}
