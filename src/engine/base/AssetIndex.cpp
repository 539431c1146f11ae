/*
 * Reads the index into a list of patterns with their attributes, and answers a path from the first
 * one that fits. find() takes the named parts out of the path, fills them into the attributes and
 * lets the row's maker, if it has one, work on the result last. Makers enter themselves in a table
 * by name when an AssetMaker is constructed.
 */
#include "engine/base/AssetIndex.h"

#include <pugixml.hpp>
#include <stdexcept>

#include "engine/base/AssetFolder.h"
#include "engine/base/Log.h"
#include "engine/base/XmlPlace.h"

namespace engine {

namespace {
using Values = std::map<std::string, std::string, std::less<>>;

// Built on first use, because an AssetMaker that is a static object of another source file may be
// constructed before the statics of this one.
std::map<std::string, void (*)(Asset&), std::less<>>& makers() {
    static std::map<std::string, void (*)(Asset&), std::less<>> all;
    return all;
}

// Fills in what the {names} of the pattern stand for.
bool matches(std::string_view pattern, std::string_view path, Values& parts) {
    // Each call settles the first {name} and leaves the rest of the pattern to a call of itself,
    // trying the shortest text first. "{name}Blue" on "FireBlue" tries "", "F", "Fi", "Fir" and
    // then "Fire", where the rest is equal. Parts are written only once everything behind them has
    // matched, so a row that fails leaves none.
    std::size_t open = pattern.find('{'), close = pattern.find('}');
    if (open == pattern.npos || close == pattern.npos) return pattern == path;
    if (path.substr(0, open) != pattern.substr(0, open)) return false;
    std::string_view name = pattern.substr(open + 1, close - open - 1), rest = path.substr(open);
    for (std::size_t length = 0; length <= rest.size(); ++length) {
        if (matches(pattern.substr(close + 1), rest.substr(length), parts)) {
            parts.insert_or_assign(std::string(name), std::string(rest.substr(0, length)));
            return true;
        }
        // The text may end before a slash but not run across it.
        if (length < rest.size() && rest[length] == '/') break;
    }
    return false;
}

std::string filledIn(std::string_view text, const Values& parts) {
    std::string out;
    while (!text.empty()) {
        std::size_t open = text.find('{'), close = text.find('}', open == text.npos ? 0 : open);
        out += text.substr(0, open);
        if (open == text.npos || close == text.npos) break;
        std::string_view name = text.substr(open + 1, close - open - 1);
        bool lower = name.ends_with(":lower");
        if (lower) name.remove_suffix(6);
        // A name that the path didn't supply leaves nothing in its place.
        if (auto part = parts.find(name); part != parts.end()) out += lower ? lowerCase(part->second) : part->second;
        text.remove_prefix(close + 1);
    }
    return out;
}
}  // namespace

AssetMaker::AssetMaker(std::string name, void (*fill)(Asset&)) { makers()[std::move(name)] = fill; }

AssetIndex::AssetIndex(const std::string& xml, const std::string& fileName) {
    pugi::xml_document document;
    auto fail = [&](std::ptrdiff_t offset, std::string_view what) {
        throw std::runtime_error(join(xmlPlace(fileName, xml, offset), ": ", what));
    };
    if (auto result = document.load_buffer(xml.data(), xml.size()); !result) fail(result.offset, result.description());
    for (pugi::xml_node row : document.document_element().children()) {
        std::string_view path = row.attribute("path").value();
        if (std::string_view(row.name()) != "asset" || path.empty())
            fail(row.offset_debug(), "a row is an <asset> with a path");
        Row& added = rows_.emplace_back(Row{std::string(path), {}});
        for (pugi::xml_attribute a : row.attributes())
            if (std::string_view(a.name()) != "path") added.values.emplace_back(a.name(), a.value());
    }
}

const AssetIndex& AssetIndex::shared() {
    // Without an index, or with a broken one, the list is empty and each path stands for itself.
    static const AssetIndex index = [] {
        auto xml = files::read(assetFolder() / "index.xml");
        try {
            return AssetIndex(xml.value_or("<index/>"));
        } catch (const std::exception& e) {
            log::error(e.what());
            return AssetIndex("<index/>");
        }
    }();
    return index;
}

Asset AssetIndex::find(std::string_view path) const {
    Asset asset{std::string(path), {}};
    for (const Row& row : rows_) {
        if (!matches(row.pattern, path, asset.values)) continue;
        // The copy holds only what came from the path. An attribute can therefore replace a part
        // of the same name without changing what later attributes are filled with.
        Values parts = asset.values;
        for (auto& [name, value] : row.values) asset.values.insert_or_assign(name, filledIn(value, parts));
        if (std::string_view maker = asset.value("maker"); !maker.empty()) {
            // The maker sees the filled values and may change them. A name that nobody registered
            // throws, so a caller of find() has to expect that.
            auto found = makers().find(maker);
            if (found == makers().end()) throw std::runtime_error(join(path, ": nobody is the maker ", maker));
            found->second(asset);
        }
        break;
    }
    return asset;
}

}  // namespace engine
