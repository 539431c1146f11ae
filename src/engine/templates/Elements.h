#pragma once
#include <string_view>
#include <vector>

namespace engine {

// What an element of a template stands for. Said once:
//   static const Element sprite("sprite", {"SpriteRenderer"});
class Element {
public:
    enum class Place { ANYWHERE, CANVAS };  // on a canvas it has a rectangle in any case
    Element(std::string_view name, std::vector<std::string_view> components, Place place = Place::ANYWHERE);
    static const Element* find(std::string_view name);

    std::vector<std::string_view> components;
    Place place;
};

}  // namespace engine
