#pragma once
// The short form of drawings: a form is a shape and a material, and gets its light here.
#include <array>
#include <pugixml.hpp>

// Replaces every <f> below the node by plain SVG: shade, base tone, rim light, what is painted on it, outline.
void expandForms(pugi::xml_node root);

// The numbers of an attribute. Throws when there are more, fewer or none.
template <std::size_t N>
std::array<float, N> numbers(pugi::xml_node node, const char* attribute);
