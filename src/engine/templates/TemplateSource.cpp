/*
 * Parses a template's XML and keeps it for each world by file name, so that a file used in many
 * trees is read and parsed once.
 */
#include "engine/templates/TemplateSource.h"

#include <map>
#include <stdexcept>

#include "engine/base/AssetFolder.h"
#include "engine/base/XmlPlace.h"
#include "engine/scene/World.h"

namespace engine {

namespace {
struct SourceStore {
    std::map<std::string, std::shared_ptr<const TemplateSource>> files;
};
}  // namespace

TemplateSource::TemplateSource(std::string file, std::string text) : file_(std::move(file)), text_(std::move(text)) {
    // load_buffer() parses a copy, so text_ stays as it was read and place() can find the line of
    // an offset in it.
    auto result = document_.load_buffer(text_.data(), text_.size());
    if (!result) throw std::runtime_error(join(place(result.offset), ": ", result.description()));
}

std::string TemplateSource::place(std::ptrdiff_t offset) const { return xmlPlace(file_, text_, offset); }

std::shared_ptr<const TemplateSource> TemplateSource::of(World& world, const std::string& file) {
    auto& files = world.part<SourceStore>().files;
    if (auto known = files.find(file); known != files.end()) return known->second;
    auto text = files::read(assetFolder() / file);
    // A missing file isn't remembered, so the next call looks for it again.
    if (!text) return nullptr;
    return files[file] = std::make_shared<TemplateSource>(file, std::move(*text));
}

}  // namespace engine
