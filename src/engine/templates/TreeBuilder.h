#pragma once
// Makes the objects that a template, scene or layout describes. Template.h tells what the files may say.
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/ComponentTable.h"
#include "engine/templates/TemplateSource.h"

namespace engine {

class TreeBuilder {
public:
    explicit TreeBuilder(World& world) : world_(world) {}

    // The hooks of what it makes wait for the caller's World::Building.
    SceneObject* build(const TemplateSource& source, pugi::xml_node element, SceneObject* parent);
    // Ties fields and events together, once all is built.
    void bind();

    // What was wrong, each with file and line; the rest is built all the same.
    const std::vector<std::string>& problems() const { return problems_; }
    const std::vector<std::string>& missingAssets() const { return missingAssets_; }

private:
    struct Attribute {
        std::string_view name;
        std::string value;
        const TemplateSource* source;
        std::ptrdiff_t offset;
        bool used = false;
    };
    using Attributes = std::vector<Attribute>;
    struct Part {
        Component* component;
        const ComponentClass* table;
    };
    struct Node {
        SceneObject* object;
        std::string id;
        int parent, depth;
        const TemplateSource* source;
        std::ptrdiff_t offset;
        std::size_t end;          // behind its last descendant
        std::vector<Part> parts;  // first those of the element, then those of class="…"
        std::size_t ownParts;     // where the latter begin
        Attributes later;         // ref-… and on-…
    };
    struct Copy {  // which one of a repeated element
        int number = -1;
        Vec3 shift;
    };

    SceneObject* element(const TemplateSource& source, pugi::xml_node xml, SceneObject* parent, int above,
                         const Attributes& overrides, Copy copy);
    SceneObject* use(pugi::xml_node xml, const TemplateSource& source, SceneObject* parent, int above,
                     Attributes attributes, Copy copy);
    SceneObject* make(pugi::xml_node xml, const TemplateSource& source, SceneObject* parent, int above,
                      Attributes attributes, Copy copy);
    void addPart(Node& node, std::string_view className);
    void setPlace(SceneObject& object, Attributes& attributes, Vec3 shift);
    bool setAttribute(Node& node, const Attribute& attribute);
    void bindChild(std::size_t node, Part& part, const ComponentClass::Child& child);
    void bindEvent(std::size_t node, const Attribute& event);
    std::vector<SceneObject*> nearest(std::size_t node, std::string_view id, bool all) const;
    SceneObject* follow(std::size_t node, std::string_view path) const;

    template <class T>
    T read(Attributes& attributes, std::string_view name, T otherwise);
    template <class... Parts>
    void problem(const TemplateSource* source, std::ptrdiff_t offset, const Parts&... parts) {
        problems_.push_back(join(source->place(offset), ": ", parts...));
    }

    World& world_;
    std::vector<Node> nodes_;  // in tree order
    std::vector<std::string> problems_, missingAssets_;
    int uses_ = 0;  // files inside files
};

}  // namespace engine
