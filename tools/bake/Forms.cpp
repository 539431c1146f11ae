#include "bake/Forms.h"

#include <cmath>

#include "bake/Job.h"
#include "engine/base/Text.h"
#include "engine/base/Vec.h"

using engine::join;
using engine::Vec2;

namespace {

std::vector<float> parseNumbers(std::string_view text) {
    std::vector<float> values;
    for (const std::string& word : engine::split(text, ' ')) {
        if (word.empty()) continue;
        auto value = engine::parseFloat(word);
        if (!value) throw BakeError(join("\"", text, "\" are no numbers"));
        values.push_back(*value);
    }
    return values;
}

std::string ellipse(float x, float y, float rx, float ry) {
    return join("M", x - rx, " ", y, "a", rx, " ", ry, " 0 1 1 ", 2 * rx, " 0a", rx, " ", ry, " 0 1 1 ", -2 * rx,
                " 0Z");
}

// Two circles and the two lines that touch both.
std::string limb(Vec2 a, float ra, Vec2 b, float rb) {
    float turn = std::atan2(b.y - a.y, b.x - a.x);
    float touch = std::acos(std::min(1.0f, std::max(-1.0f, (ra - rb) / engine::distance(a, b))));
    auto at = [](Vec2 center, float r, float angle) {
        return join(center.x + r * std::cos(angle), " ", center.y + r * std::sin(angle));
    };
    int wideStart = touch < 1.5707963f, wideEnd = !wideStart;
    return join("M", at(a, ra, turn + touch), "A", ra, " ", ra, " 0 ", wideStart, " 1 ", at(a, ra, turn - touch), "L",
                at(b, rb, turn - touch), "A", rb, " ", rb, " 0 ", wideEnd, " 1 ", at(b, rb, turn + touch), "Z");
}

std::string outline(pugi::xml_node form) {
    if (form.attribute("limb")) {
        auto n = numbers<6>(form, "limb");
        return limb({n[0], n[1]}, n[2], {n[3], n[4]}, n[5]);
    }
    if (form.attribute("e")) {
        auto n = parseNumbers(form.attribute("e").value());
        if (n.size() != 3 && n.size() != 4) throw BakeError("an ellipse is \"x y rx ry\"");
        return ellipse(n[0], n[1], n[2], n.back());
    }
    if (form.attribute("d")) return form.attribute("d").value();
    throw BakeError("a form without a shape (d, e or limb)");
}

class Expander {
public:
    void expandBelow(pugi::xml_node node) {
        for (pugi::xml_node child = node.first_child(); child;) {
            pugi::xml_node next = child.next_sibling();
            expandBelow(child);
            if (std::string_view(child.name()) == "f") {
                expand(child);
                node.remove_child(child);
            }
            child = next;
        }
    }

private:
    void expand(pugi::xml_node form) {
        for (pugi::xml_attribute a : form.attributes())
            if (std::string_view("|c|d|e|limb|sh|hi|line|").find(join("|", a.name(), "|")) == std::string_view::npos)
                throw BakeError(join("a form has no \"", a.name(), "\""));
        const std::string color = form.attribute("c").value(), line = form.attribute("line").as_string("ol");
        const std::string d = outline(form);
        auto shade = form.attribute("sh") ? numbers<2>(form, "sh") : std::array<float, 2>{5, -6};
        const Vec2 light{shade[0], shade[1]};
        const float rim = form.attribute("hi") ? numbers<1>(form, "hi")[0] : 3;
        if (color.empty()) throw BakeError("a form without a material (c)");

        auto path = [&](pugi::xml_node parent, const std::string& style, Vec2 moved = {}) {
            pugi::xml_node node = parent.append_child("path");
            if (!style.empty()) node.append_attribute("class") = style.c_str();
            node.append_attribute("d") = d.c_str();
            if (moved.length() > 0)
                node.append_attribute("transform") = join("translate(", moved.x, " ", moved.y, ")").c_str();
        };
        // What is painted into the answer never leaves the form, moved by so much.
        auto window = [&](pugi::xml_node parent, Vec2 moved = {}) {
            const std::string id = join("form", ++count_);
            pugi::xml_node clip = parent.append_child("clipPath");
            clip.append_attribute("id") = id.c_str();
            path(clip, "", moved);
            pugi::xml_node group = parent.append_child("g");
            group.append_attribute("clip-path") = join("url(#", id, ")").c_str();
            return group;
        };

        pugi::xml_node out = form.parent().insert_child_before("g", form);
        const bool flat = light.length() == 0;
        path(out, flat ? color : color + "-d");
        if (!flat || form.first_child()) {
            pugi::xml_node inside = window(out);
            if (!flat && rim > 0) {
                // The base tone lies where two moved copies meet; the rim of the first one stays light.
                path(inside, color + "-l", light);
                path(window(inside, light), color, light * (-rim / light.length()));
            } else if (!flat) {
                path(inside, color, light);
            }
            while (form.first_child()) inside.append_move(form.first_child());
        }
        if (line != "0") path(out, line);
    }

    int count_ = 0;
};

}  // namespace

void expandForms(pugi::xml_node root) { Expander().expandBelow(root); }

template <std::size_t N>
std::array<float, N> numbers(pugi::xml_node node, const char* attribute) {
    auto values = parseNumbers(node.attribute(attribute).value());
    if (values.size() != N)
        throw BakeError(join("<", node.name(), " ", attribute, "=\"", node.attribute(attribute).value(), "\"> needs ",
                             N, N == 1 ? " number" : " numbers"));
    std::array<float, N> found{};
    std::copy(values.begin(), values.end(), found.begin());
    return found;
}
template std::array<float, 1> numbers(pugi::xml_node, const char*);
template std::array<float, 2> numbers(pugi::xml_node, const char*);
template std::array<float, 4> numbers(pugi::xml_node, const char*);
template std::array<float, 6> numbers(pugi::xml_node, const char*);
