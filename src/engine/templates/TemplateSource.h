#pragma once
#include <memory>
#include <pugixml.hpp>
#include <string>

namespace engine {

class World;

// A parsed file. Trees refer to its texts, so it stays loaded.
class TemplateSource {
public:
    TemplateSource(std::string file, std::string text);  // throws with file and line when it is no XML

    // The file of that name below the asset folder, or null.
    static std::shared_ptr<const TemplateSource> of(World& world, const std::string& file);

    pugi::xml_node root() const { return document_.document_element(); }
    std::string place(std::ptrdiff_t offset) const;  // "menu.xml:12"

private:
    std::string file_, text_;
    pugi::xml_document document_;
};

}  // namespace engine
