#pragma once
// Values as templates and layouts write them: numbers, "true", texts, "1 2.5 0", "#RRGGBB" or "#RRGGBBAA", members of
// enumerations by name, paths for what the resource store holds, and lists of all these with ";" between.
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Text.h"
#include "engine/base/Vec.h"
#include "engine/scene/Resources.h"

namespace engine {

bool readValue(std::string_view text, bool& value);
bool readValue(std::string_view text, float& value);
bool readValue(std::string_view text, Vec2& value);
bool readValue(std::string_view text, Vec3& value);
bool readValue(std::string_view text, Color& value);
inline bool readValue(std::string_view text, std::string& value) { return value = text, true; }

template <class T>
requires std::is_integral_v<T>
bool readValue(std::string_view text, T& value) {
    auto number = parseInt(text);
    return number && (value = static_cast<T>(*number), true);
}

template <NamedEnum E>
bool readValue(std::string_view text, E& value) {
    auto member = enumFromText<E>(text);
    return member && (value = *member, true);
}

// Something from the resource store. An asset that is missing leaves null and is noted, for who knows the place.
void noteMissingAsset(std::string_view path);
std::vector<std::string> takeMissingAssets();
template <class T>
bool readValue(std::string_view text, const T*& value) {
    value = text.empty() ? nullptr : load<T>(text);
    if (!value && !text.empty()) noteMissingAsset(text);
    return true;
}

template <class T>
bool readValue(std::string_view text, Checked<const T>& value) {
    const T* found = nullptr;
    readValue(text, found);
    value = found;
    return true;
}

template <class T>
bool readValue(std::string_view text, std::shared_ptr<const T>& value) {
    value = text.empty() ? nullptr : share<T>(text);
    if (!value && !text.empty()) noteMissingAsset(text);
    return true;
}

template <class T>
bool readValue(std::string_view text, std::vector<T>& values) {
    values.clear();
    for (const std::string& part : split(text, ';')) {
        T value{};
        if (!readValue(trim(part), value)) return false;
        values.push_back(value);
    }
    return true;
}

template <class T, std::size_t N>
bool readValue(std::string_view text, std::array<T, N>& values) {
    std::vector<T> list;
    if (!readValue(text, list) || list.size() != N) return false;
    std::copy(list.begin(), list.end(), values.begin());
    return true;
}

}  // namespace engine
