#include "battle/session/CommandRecord.h"

#include <algorithm>
#include <array>
#include <cstring>

namespace {

template <class T>
inline constexpr bool isList = false;
template <class T>
inline constexpr bool isList<std::vector<T>> = true;
template <class T, std::size_t size>
inline constexpr bool isList<std::array<T, size>> = true;
template <>
inline constexpr bool isList<JoiningDeck> = true;

// Numbers as they are in memory, the small ones in a byte or two, and texts by their place in a common list.
class Packer {
public:
    Packer(std::string& out, std::vector<std::string>& texts) : out_(out), texts_(texts) {}

    template <class Field>
    void operator()(std::string_view, const Field& field) {
        put(field);
    }
    // Seven bits a byte, negative ones between the others.
    void put(int number) {
        auto rest = static_cast<std::uint32_t>(number) << 1 ^ static_cast<std::uint32_t>(number >> 31);
        for (; rest >= 0x80; rest >>= 7) out_ += static_cast<char>(rest | 0x80);
        out_ += static_cast<char>(rest);
    }

private:
    template <class Field>
    void put(const Field& field) {
        if constexpr (engine::Record<Field>) {
            Field::visitFields(field, *this);
        } else if constexpr (isList<Field>) {
            if constexpr (requires(Field list) { list.resize(1); }) put(static_cast<int>(field.size()));
            for (const auto& one : field) put(one);
            if constexpr (std::is_same_v<Field, JoiningDeck>) put(field.HasSkins);
        } else {
            put(static_cast<int>(field));
        }
    }
    void put(float number) {
        char bytes[sizeof number];
        std::memcpy(bytes, &number, sizeof number);
        out_.append(bytes, sizeof number);
    }
    void put(const engine::Vec2& place) { put(place.x), put(place.y); }
    void put(const engine::Vec3& place) { put(place.x), put(place.y), put(place.z); }
    void put(const std::string& text) {
        const auto known = std::ranges::find(texts_, text);
        put(static_cast<int>(known - texts_.begin()));
        if (known == texts_.end()) texts_.push_back(text);
    }
    void put(const std::optional<std::string>& text) {
        put(text.has_value());
        if (text) put(*text);
    }

    std::string& out_;
    std::vector<std::string>& texts_;
};

class Unpacker {
public:
    Unpacker(const std::string& from, const std::vector<std::string>& texts) : at_(from.data()), texts_(texts) {}

    template <class Field>
    void operator()(std::string_view, Field& field) {
        take(field);
    }
    void take(int& number) {
        std::uint32_t all = 0;
        int shift = 0;
        for (; *at_ & 0x80; shift += 7) all |= static_cast<std::uint32_t>(*at_++ & 0x7f) << shift;
        all |= static_cast<std::uint32_t>(*at_++) << shift;
        number = static_cast<int>(all >> 1 ^ (0 - (all & 1)));
    }
    const char* at() const { return at_; }

private:
    template <class Field>
    void take(Field& field) {
        if constexpr (engine::Record<Field>) {
            Field::visitFields(field, *this);
        } else if constexpr (isList<Field>) {
            if constexpr (requires { field.resize(1); }) field.resize(static_cast<std::size_t>(takeInt()));
            for (auto& one : field) take(one);
            if constexpr (std::is_same_v<Field, JoiningDeck>) take(field.HasSkins);
        } else {
            field = static_cast<Field>(takeInt());
        }
    }
    void take(float& number) {
        std::memcpy(&number, at_, sizeof number);
        at_ += sizeof number;
    }
    void take(engine::Vec2& place) { take(place.x), take(place.y); }
    void take(engine::Vec3& place) { take(place.x), take(place.y), take(place.z); }
    void take(std::string& text) { text = texts_[static_cast<std::size_t>(takeInt())]; }
    void take(std::optional<std::string>& text) {
        if (takeInt()) take(text.emplace());
    }
    int takeInt() {
        int number = 0;
        take(number);
        return number;
    }

    const char* at_;
    const std::vector<std::string>& texts_;
};

template <class Record>
Command unpack(Unpacker& from) {
    Record record;
    Record::visitFields(record, from);
    return record;
}
// By the place of the record among all of them.
constexpr auto kUnpack = []<class... Records>(const std::variant<Records...>*) {
    return std::array{unpack<Records>...};
}(static_cast<const AnyCommand*>(nullptr));

}  // namespace

void CommandRecord::add(std::uint32_t frameIndex, const Command& command) {
    const auto recent = groups_.end() - std::min<std::ptrdiff_t>(5, std::ssize(groups_));
    auto group = std::find_if(recent, groups_.end(), [&](const Group& g) { return g.frameIndex == frameIndex; });
    if (group == groups_.end()) {
        // One roomy string goes from frame to frame, and leaves behind a copy that is cut to size.
        std::string roomy;
        if (!groups_.empty()) {
            roomy = groups_.back().commands;
            roomy.swap(groups_.back().commands);
            roomy.clear();
        }
        groups_.push_back({frameIndex, std::move(roomy)});
        group = groups_.end() - 1;
    }
    Packer packer(group->commands, texts_);
    packer.put(static_cast<int>(command.index()));
    std::visit([&](const auto& record) { record.visitFields(record, packer); }, command);
}

void CommandRecord::sort() { std::ranges::stable_sort(groups_, {}, &Group::frameIndex); }

std::vector<Command> CommandRecord::commandsOf(const Group& group) const {
    std::vector<Command> commands;
    Unpacker from(group.commands, texts_);
    while (from.at() != group.commands.data() + group.commands.size()) {
        int kind = 0;
        from.take(kind);
        commands.push_back(kUnpack[static_cast<std::size_t>(kind)](from));
    }
    return commands;
}
