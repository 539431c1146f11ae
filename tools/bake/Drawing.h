#pragma once
// One drawing in the short form of assets/README.md.
#include <optional>
#include <pugixml.hpp>
#include <set>
#include <string>
#include <vector>

#include "bake/Job.h"
#include "engine/base/Files.h"
#include "engine/base/Vec.h"
#include "engine/pictures/SpriteFile.h"

struct Drawing {
    struct Part {
        std::string id;
        std::optional<engine::Rect> box;  // the whole picture, where it is more than what is painted
        std::array<float, 4> cuts{};      // left, top, right, bottom, in drawing units
    };
    struct Point {
        std::string name;
        engine::Vec2 place;
    };

    explicit Drawing(const engine::files::Path& path);
    // Of a document that was put together; the path is for messages.
    Drawing(const engine::files::Path& path, pugi::xml_document document);

    bool isFigure() const { return foot.has_value(); }
    const Point* point(const std::string& name) const;

    engine::files::Path path;
    engine::Rect view;                            // y down, like all places in a drawing
    float perPixel = 1;                           // drawing units to a logical pixel
    bool hasRim = false;                          // its body parts are baked a second time, see Rim.h
    std::vector<std::vector<std::string>> looks;  // of each group at most one sheet is laid over the base
    std::vector<Part> parts;                      // back to front
    std::vector<Point> points;
    std::optional<engine::Vec2> foot;
    std::string svg;                // plain, with light and outlines
    std::set<std::string> classes;  // that it uses

private:
    void readPoints(pugi::xml_node root);
    void readParts(pugi::xml_node root);
};

pugi::xml_document readSvg(const engine::files::Path& path);

// All its parts in one look, on a page of their own.
engine::SpriteFile paint(const Drawing& drawing, const std::string& sheet);

// The jobs for a sprite set of that name in all the looks that its drawing asks for.
void addSprites(Jobs& jobs, const std::string& name, const std::function<Drawing()>& read);
