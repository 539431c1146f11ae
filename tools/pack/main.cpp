// Makes the folder that a browser plays from: `pack SITE FILE...`, where the files are the program and its page.
//
// game.texts holds all that is small: tables, layouts and the descriptions of the picture sets. The pictures
// themselves, as WebP, and the sounds come in packs, by what a new player needs first; Needs.h says which. The texts
// begin with a line of JSON that names the files of all of them with their sizes, in the order in which they lie there.
#include <algorithm>
#include <atomic>
#include <cstdio>
#include <filesystem>
#include <span>
#include <thread>

#include "bake/Job.h"
#include "engine/base/AssetFolder.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "tools/pack/Needs.h"
#include "tools/pack/PagePictures.h"
#include "tools/pack/Site.h"
#include "tools/pack/WebP.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

struct Entry {
    std::string path;
    std::size_t size = 0;
    FIELDS(path, size)
};
struct Content {
    std::string file;
    std::vector<Entry> entries;
    FIELDS(file, entries)
};

std::string readOrThrow(const files::Path& path) {
    auto content = files::read(path);
    if (!content) throw std::runtime_error("cannot read " + path.string());
    return std::move(*content);
}

std::vector<files::Path> filesBelow(const files::Path& folder) {
    std::vector<files::Path> found;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file()) found.push_back(entry.path());
    std::ranges::sort(found);
    return found;
}

// Pictures take long, so what was made of an unchanged set is kept beside the baked ones.
class Pictures {
public:
    explicit Pictures(std::vector<files::Path> sets) : sets_(std::move(sets)) {
        files::makeFolder(folder_);
        std::atomic<std::size_t> next{0};
        std::atomic<bool> isFine{true};
        std::vector<std::thread> crew;
        for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
            crew.emplace_back([&] {
                for (std::size_t k; (k = next++) < sets_.size();) try {
                        make(sets_[k]);
                    } catch (const std::exception& e) {
                        log::error(e.what());
                        isFine = false;
                    }
            });
        for (std::thread& t : crew) t.join();
        if (!isFine) throw std::runtime_error("not all pictures can be packed");
    }
    std::string of(const files::Path& set) const { return readOrThrow(fileOf(set)); }

private:
    files::Path fileOf(const files::Path& set) const {
        std::string name = set.lexically_relative(bakedFolder()).generic_string();
        std::ranges::replace(name, '/', ' ');
        return folder_ / (name + ".webp");
    }
    void make(const files::Path& set) const {
        const files::Path file = fileOf(set);
        if (!files::exists(file) || fs::last_write_time(file) < fs::last_write_time(set))
            files::write(file, webPOf(set));
    }

    const std::vector<files::Path> sets_;
    const files::Path folder_ = bakedFolder() / ".." / kWebPForm;
};

bool isPicture(const files::Path& path) { return path.extension() == ".sprites"; }

// What the bake alone reads stays behind, and so do the scenes that the page's own pictures are taken of.
bool isForTheGame(const std::string& asset) {
    return std::ranges::none_of(
               std::initializer_list<std::string_view>{"drawings/", "looks/", "music/", "sounds/", "Scenes/Page/"},
               [&](std::string_view folder) { return asset.starts_with(folder); }) &&
           !asset.ends_with(".md");
}

Site packAll() {
    std::vector<Content> contents{{"game.texts", {}}};
    std::string texts;
    auto addText = [&](const std::string& path, std::string_view content) {
        contents[0].entries.push_back({path, content.size()});
        texts += content;
    };
    for (const files::Path& file : filesBelow(assetFolder()))
        if (const std::string name = file.lexically_relative(assetFolder()).generic_string(); isForTheGame(name))
            addText("assets/" + name, readOrThrow(file));
    const files::Path font = "/usr/share/fonts/opentype/league-spartan/LeagueSpartan-Black.otf";
    addText("assets/fonts/" + font.filename().string(), readOrThrow(font));

    std::vector<files::Path> baked = filesBelow(bakedFolder()), sets;
    std::erase_if(baked, [](const files::Path& file) {  // the bake's own, and what those scenes alone show
        return file.parent_path() == bakedFolder() || file.parent_path() == bakedFolder() / "page";
    });
    std::ranges::copy_if(baked, std::back_inserter(sets), isPicture);
    const Pictures pictures(sets);
    std::vector<Pack> packs = findPacks();
    // What he needs later comes by its folders.
    for (const std::string& folder : files::folders(bakedFolder()))
        if (folder != "page") packs.push_back({folder, {}});
    // Those of a pack lie there in the order in which they are needed.
    auto placeOf = [&](const files::Path& file) -> std::pair<std::size_t, std::uint64_t> {
        const std::string name = isPicture(file) ? file.string() : file.stem().string();
        for (std::size_t i = 0; i < packs.size(); ++i)
            if (auto found = packs[i].needs.find(name); found != packs[i].needs.end()) return {i, found->second};
        const std::string folder = file.parent_path().filename().string();
        return {std::ranges::find(packs, folder, &Pack::name) - packs.begin(), 0};
    };
    std::ranges::stable_sort(baked, {}, placeOf);
    Site site;
    for (const Pack& pack : packs) contents.push_back({pack.name + ".pack", {}});
    for (const files::Path& file : baked) {
        const std::string path = "baked/" + file.lexically_relative(bakedFolder()).generic_string();
        std::string content = readOrThrow(file);
        if (isPicture(file)) {
            addText(path, std::string_view(content).substr(0, content.find('\n') + 1));
            content = pictures.of(file);
        }
        Content& pack = contents[1 + placeOf(file).first];
        pack.entries.push_back({path, content.size()});
        site[pack.file] += content;
    }
    for (const auto& [name, content] : site)
        std::printf("%s: %.2f MB\n", name.c_str(), static_cast<double>(content.size()) / 1e6);
    site[contents[0].file] = json::toText(contents) + '\n' + texts;
    return site;
}

}  // namespace

int main(int argc, char** argv) try {
    std::vector<std::string> words;
    CommandLine line("pack: makes the folder that a browser plays from",
                     {{"", "SITE FILE…", "that folder, and the program with its page", words}});
    if (!line.read(argc, argv)) return line.status();
    if (words.size() < 2) return line.refuse("SITE or FILE is missing");
    Site site = packAll();
    addPagePictures(site);
    for (const files::Path file : std::span(words).subspan(1)) site[file.filename().string()] = readOrThrow(file);
    writeSite(site, words[0]);
    return 0;
} catch (const std::exception& e) {
    log::error(e.what());
    return 1;
}
