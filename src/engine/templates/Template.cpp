/*
 * Turns XML sources into templates and templates into objects. The constructor builds one original
 * tree below an inactive root, which proves the source and serves find(); spawn() and
 * spawnContent() then build new trees from the same source. useSceneFiles() hooks this up to the
 * world, for building scenes and for giving memory back.
 */
#include "engine/templates/Template.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

#include <stdexcept>

#include "engine/base/Log.h"
#include "engine/pictures/PackSprites.h"
#include "engine/scene/Glyphs.h"
#include "engine/templates/TreeBuilder.h"

namespace engine {

namespace {

std::string joined(const std::vector<std::string>& lines) {
    std::string all;
    for (const std::string& line : lines) all += (all.empty() ? "" : "; ") + line;
    return all;
}

// Holds the trees that are only there to be read; they go with the scene that read them.
struct Originals {
    Ref<SceneObject> root;
};
SceneObject* originals(World& world) {
    Ref<SceneObject>& root = world.part<Originals>().root;
    // The reference is empty the first time and after the old root was destroyed; both times a new
    // one is made.
    if (!root) {
        root = world.create("Templates");
        root->setActive(false);
    }
    return root.get();
}

std::shared_ptr<const Template> loadTemplate(World& world, const Asset& asset) {
    std::shared_ptr<const TemplateSource> source;
    // A text in "xml" comes before any file. Without either value the path itself names the file:
    // "units/a" is read from "units/a.xml".
    if (std::string_view xml = asset.value("xml"); !xml.empty()) {
        source = std::make_shared<TemplateSource>(asset.path, std::string(xml));
    } else {
        std::string_view file = asset.value("file");
        source = TemplateSource::of(world, file.empty() ? asset.path + ".xml" : std::string(file));
    }
    return source ? std::make_shared<Template>(world, asset.path, std::move(source)) : nullptr;
}
const Resources::Kind<Template> templates(loadTemplate);

}  // namespace

Template::Template(World& world, std::string path, std::shared_ptr<const TemplateSource> source)
    : world_(world), path_(std::move(path)), source_(std::move(source)) {
    World::Building forReading(world, true);
    TreeBuilder builder(world);
    original_ = builder.build(*source_, source_->root(), originals(world));
    // Only now, as fields and events may point to objects anywhere in the tree.
    builder.bind();
    // A missing picture or sound is only logged and the template still works, while a problem in
    // the tree makes it fail.
    for (const std::string& missing : builder.missingAssets()) log::error(missing);
    if (builder.problems().empty()) return;
    // The scene would otherwise keep the half-made tree, as no destructor runs for a constructor
    // that throws.
    if (original_) original_->destroy();
    throw std::runtime_error(joined(builder.problems()));
}

SceneObject& Template::spawn(SceneObject* parent) const {
    World::Building building(world_);
    // The builder's problems aren't asked for here, since the constructor has already thrown if
    // this source had any.
    TreeBuilder builder(world_);
    SceneObject* made = builder.build(*source_, source_->root(), parent);
    builder.bind();
    return *made;
}

void Template::spawnContent() const {
    World::Building building(world_);
    TreeBuilder builder(world_);
    // Comments and text between the elements are passed over. One builder takes all of them, so a
    // single bind() at the end is enough.
    for (pugi::xml_node element : source_->root().children())
        if (element.type() == pugi::node_element) builder.build(*source_, element, nullptr);
    builder.bind();
}

void useSceneFiles(World& world) {
#ifdef __GLIBC__
    // Blocks from 96 KiB on are mapped one by one and go back when freed. The heap's free top is
    // kept up to 128 MiB. Setting these also stops glibc from moving the limits by itself.
    mallopt(M_MMAP_THRESHOLD, 96 << 10);  // pictures go back to the system, what a driver draws with stays
    mallopt(M_TRIM_THRESHOLD, 1 << 27);   // so does what a frame takes
#endif
    world.setSceneBuilder([](World&, const std::string& name) {
        if (const Template* scene = load<Template>("Scenes/" + name))
            scene->spawnContent();
        else
            log::error("there is no scene ", name);
    });
    world.setReleaseUnused([](World& w) {
        unpackSprites(w);
        w.part<Resources>().releaseUnused();
        glyphs::forget();
#ifdef __GLIBC__
        // Last, because it can only give back what the steps before it have freed.
        malloc_trim(0);  // back to the system
#endif
    });
}

}  // namespace engine
