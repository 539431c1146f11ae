#include "bake/Drawing.h"

#include <sstream>

#include "bake/Forms.h"
#include "bake/Job.h"
#include "engine/base/Text.h"

using engine::join;
using engine::Vec2;

namespace {
const std::string_view kPoint = "-pivot";

void collectClasses(pugi::xml_node node, std::set<std::string>& classes) {
    for (const std::string& name : engine::split(node.attribute("class").value(), ' '))
        if (!name.empty()) classes.insert(name);
    for (pugi::xml_node child : node.children()) collectClasses(child, classes);
}
}  // namespace

pugi::xml_document readSvg(const engine::files::Path& path) {
    pugi::xml_document document;
    pugi::xml_parse_result result = document.load_file(path.c_str());
    if (!result) throw BakeError(join(path.string(), ": ", result.description(), " at byte ", result.offset));
    return document;
}

namespace {
// <svg of="units/orc_axe" per-pixel="1"/> is that other drawing with the attributes and the further groups given here.
pugi::xml_document readDrawing(const engine::files::Path& path) {
    pugi::xml_document own = readSvg(path);
    std::string_view other = own.child("svg").attribute("of").value();
    if (other.empty()) return own;
    pugi::xml_document document = readSvg(path.parent_path().parent_path() / join(other, ".svg"));
    pugi::xml_node root = document.child("svg");
    for (pugi::xml_attribute a : own.child("svg").attributes()) {
        root.remove_attribute(a.name());
        if (std::string_view(a.name()) != "of") root.append_copy(a);
    }
    for (pugi::xml_node group : own.child("svg").children()) root.append_copy(group);
    return document;
}
}  // namespace

Drawing::Drawing(const engine::files::Path& path) : Drawing(path, readDrawing(path)) {}

Drawing::Drawing(const engine::files::Path& path, pugi::xml_document document) : path(path) {
    pugi::xml_node root = document.child("svg");
    try {
        auto box = numbers<4>(root, "viewBox");
        view = {{box[0], box[1]}, {box[0] + box[2], box[1] + box[3]}};
        perPixel = root.attribute("per-pixel").as_float(1);
        if (view.empty() || perPixel <= 0) throw BakeError("no size");
        if (std::string_view all = root.attribute("looks").value(); !all.empty())
            for (const std::string& group : engine::split(all, ',')) {
                looks.emplace_back();
                for (std::string& sheet : engine::split(group, ' '))
                    if (!sheet.empty()) looks.back().push_back(std::move(sheet));
            }
        readPoints(root);
        readParts(root);
        expandForms(root);
        collectClasses(root, classes);
    } catch (const std::exception& e) {
        throw BakeError(join(path.string(), ": ", e.what()));
    }
    std::ostringstream out;
    document.save(out, "", pugi::format_raw);
    svg = out.str();
}

const Drawing::Point* Drawing::point(const std::string& name) const {
    for (const Point& p : points)
        if (p.name == name) return &p;
    return nullptr;
}

void Drawing::readPoints(pugi::xml_node root) {
    for (pugi::xpath_node found : root.select_nodes("//circle[@id]")) {
        pugi::xml_node node = found.node();
        std::string id = node.attribute("id").value();
        if (!id.ends_with(kPoint)) continue;
        id.resize(id.size() - kPoint.size());
        if (point(id)) throw BakeError(join("two points \"", id, "\""));
        points.push_back({id, {numbers<1>(node, "cx")[0], numbers<1>(node, "cy")[0]}});
        if (id == "foot") foot = points.back().place;
    }
}

void Drawing::readParts(pugi::xml_node root) {
    for (pugi::xml_node node : root.children()) {
        std::string_view kind = node.name();
        std::string id = node.attribute("id").value();
        if (kind == "defs" || kind.empty() || id.ends_with(kPoint) || id == "pivots") continue;
        if (kind != "g" || id.empty()) throw BakeError(join("<", kind, "> stands outside of the named groups"));
        for (const Part& other : parts)
            if (other.id == id) throw BakeError(join("two parts \"", id, "\""));
        if (isFigure() && !point(id) && !node.attribute("box"))
            throw BakeError(join("the part \"", id, "\" has no ", id, kPoint));

        Part& part = parts.emplace_back();
        part.id = id;
        if (node.attribute("box")) {
            auto box = numbers<4>(node, "box");
            part.box = engine::Rect{{box[0], box[1]}, {box[0] + box[2], box[1] + box[3]}};
        }
        if (pugi::xml_node cut = node.attribute("cuts") ? node : root; cut.attribute("cuts"))
            part.cuts = numbers<4>(cut, "cuts");
    }
    if (parts.empty()) throw BakeError("nothing is drawn");
}
