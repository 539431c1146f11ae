// Loads every template, scene and layout of the game, with all classes that they may name.
#include <gtest/gtest.h>

#include <set>

#include "engine/base/AssetFolder.h"
#include "engine/base/Log.h"
#include "engine/templates/Template.h"
#include "engine/templates/TemplateSource.h"

using namespace engine;

namespace {

// The layouts that an element puts into another file.
void collectUsed(const pugi::xml_node& element, std::set<std::string>& used) {
    for (pugi::xml_node inner : element.children()) {
        if (std::string_view(inner.name()) == "use") used.insert(join("layouts/", inner.attribute("file").value()));
        collectUsed(inner, used);
    }
}

// The places of buttons that do nothing when they are pressed. A <use> may say what the root of its file does.
void findDeafButtons(World& world, const TemplateSource& source, const pugi::xml_node& element, bool isHeard,
                     std::set<std::string>& places) {
    isHeard = isHeard || element.attribute("on-click");
    if (std::string_view(element.name()) == "use") {
        const auto used = TemplateSource::of(world, join("layouts/", element.attribute("file").value()));
        return findDeafButtons(world, *used, used->root(), isHeard, places);
    }
    if (std::string_view(element.name()) == "button" && !isHeard) places.insert(source.place(element.offset_debug()));
    for (pugi::xml_node inner : element.children()) findDeafButtons(world, source, inner, false, places);
}

}  // namespace

TEST(Templates, AllFilesLoad) {
    std::set<std::string> files, used, deaf;
    World world;
    for (const char* folder : {"Prefabs", "Scenes", "layouts"}) {
        if (!files::exists(assetFolder() / folder)) continue;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(assetFolder() / folder))
            if (entry.path().extension() == ".xml")
                files.insert(std::filesystem::relative(entry.path(), assetFolder()).generic_string());
    }
    for (const std::string& file : files) {
        try {
            collectUsed(TemplateSource::of(world, file)->root(), used);
        } catch (const std::exception&) {
        }  // told below
    }
    for (const std::string& file : files) {
        if (used.contains(file)) continue;  // loaded in its place, where its events find their handlers
        log::Capture lines;
        bool loaded = load<Template>(file.substr(0, file.size() - 4)) != nullptr;
        std::string told;
        for (const log::Line& line : lines.lines()) told += "\n" + line.text;
        EXPECT_TRUE(loaded && told.empty()) << file << told;
        if (!loaded || file.starts_with("layouts/gallery/")) continue;  // its pages listen to their buttons
        const auto source = TemplateSource::of(world, file);
        findDeafButtons(world, *source, source->root(), false, deaf);
    }
    for (const std::string& place : deaf) ADD_FAILURE() << place << ": a button without on-click";
}
