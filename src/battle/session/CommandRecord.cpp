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
    void put(float number) { putAsItIs(number); }
    void put(const engine::Vec2& place) { putAsItIs(place); }
    void put(const engine::Vec3& place) { putAsItIs(place); }
    template <class Value>
    void putAsItIs(const Value& value) {
        out_.append(reinterpret_cast<const char*>(&value), sizeof value);
    }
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
    Unpacker(const char* from, const std::vector<std::string>& texts) : at_(from), texts_(texts) {}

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
    void take(float& number) { takeAsItIs(number); }
    void take(engine::Vec2& place) { takeAsItIs(place); }
    void take(engine::Vec3& place) { takeAsItIs(place); }
    template <class Value>
    void takeAsItIs(Value& value) {
        std::memcpy(&value, at_, sizeof value);
        at_ += sizeof value;
    }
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

// Memory that was never used costs a frame as much as many of its commands do, a page at a time. So it is taken for
// many frames at once, and filled, for only that makes it real.
template <class List>
void takeMemory(List& list, std::size_t size) {
    list.resize(size);
    list.clear();
}
constexpr std::size_t kSomeGroups = 1 << 12;
constexpr std::size_t kBlock = 1 << 16, kLongGroup = 1 << 14;  // bytes

}  // namespace

void CommandRecord::add(std::uint32_t frameIndex, const Command& command) {
    if (groups_.empty()) takeMemory(groups_, kSomeGroups);
    Group& group = groupOf(frameIndex);
    if (blocks_.empty() || group.block != blocks_.size() - 1 || group.end != blocks_.back().size()) moveToEnd(group);

    std::string& block = blocks_.back();
    Packer packer(block, texts_);
    packer.put(static_cast<int>(command.index()));
    std::visit([&](const auto& record) { record.visitFields(record, packer); }, command);
    group.end = static_cast<std::uint32_t>(block.size());
}

// Groups can arrive a little out of order, never by more than a few.
CommandRecord::Group& CommandRecord::groupOf(std::uint32_t frameIndex) {
    for (std::size_t i = groups_.size(); i > 0 && i + 5 > groups_.size(); --i)
        if (groups_[i - 1].frameIndex == frameIndex) return groups_[i - 1];
    return groups_.emplace_back(Group{frameIndex});
}

// A group lies in one piece: it starts at the end, and goes there again when others have come since.
void CommandRecord::moveToEnd(Group& group) {
    const std::string early = blocks_.empty() ? "" : blocks_[group.block].substr(group.begin, group.end - group.begin);
    if (blocks_.empty() || blocks_.back().size() + kLongGroup > kBlock) takeMemory(blocks_.emplace_back(), kBlock);
    group.block = static_cast<std::uint32_t>(blocks_.size() - 1);
    group.begin = static_cast<std::uint32_t>(blocks_.back().size());
    blocks_.back() += early;
}

void CommandRecord::sort() { std::ranges::stable_sort(groups_, {}, &Group::frameIndex); }

std::vector<Command> CommandRecord::commandsOf(const Group& group) const {
    constexpr std::uint32_t kCommand = 24;  // bytes, most of them
    std::vector<Command> commands;
    commands.reserve((group.end - group.begin) / kCommand + 2);
    const char* const block = blocks_[group.block].data();
    Unpacker from(block + group.begin, texts_);
    while (from.at() != block + group.end) {
        int kind = 0;
        from.take(kind);
        commands.push_back(kUnpack[static_cast<std::size_t>(kind)](from));
    }
    return commands;
}
