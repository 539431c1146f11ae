// Lists what code can ask for and no asset answers. The names come from the code itself: its functions make them for
// all values of their enumerations, and fixed paths and names are read from its text.
#include <gtest/gtest.h>

#include <pugixml.hpp>
#include <regex>

#include "battle/client/LevelUpLooks.h"
#include "battle/client/PoolingSystemHelper.h"
#include "design/DesignHelper.h"
#include "engine/base/AssetFolder.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/pictures/Figure.h"
#include "engine/sound/AudioClip.h"
#include "engine/templates/Template.h"
#include "names/UnitClass.h"
#include "profile/StickerHelper.h"
#include "services/AudioController.h"
#include "services/ResourceManager.h"

using namespace engine;

namespace {

// Counts from 0 to enumCount, so it fits enumerations whose values follow one another from 0
// without gaps.
template <class E>
std::vector<E> all() {
    std::vector<E> values;
    for (int i = 0; i < enumCount<E>; ++i) values.push_back(static_cast<E>(i));
    return values;
}

// Collects what is missing instead of stopping at the first. The tests call needs() for each
// thing, and TearDown() makes one failure of the whole list. As a set it names a thing once,
// however often it was asked for, and in order.
class MissingAssets : public testing::Test {
protected:
    void needs(bool isThere, std::string_view what) {
        if (!isThere) missing_.insert(std::string(what));
    }
    // Missing means here that the path cannot be loaded as a T; the path itself goes into the
    // list.
    template <class T>
    void needs(const std::string& path) {
        needs(load<T>(path) != nullptr, path);
    }
    void TearDown() override {
        std::string list;
        for (const std::string& what : missing_) list += "\n  " + what;
        EXPECT_TRUE(missing_.empty()) << missing_.size() << " missing:" << list;
    }

    World world_;
    // Makes world_ the current one for the loading functions. It is declared after world_ and so
    // ends before it does.
    World::Use use_{world_};

private:
    std::set<std::string> missing_;
};

// Looks through subfolders too. A folder that does not exist throws, and "src" is relative, so the
// tests must be started in the root of the project.
std::vector<files::Path> filesBelow(const files::Path& folder) {
    std::vector<files::Path> found;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.is_regular_file()) found.push_back(entry.path());
    return found;
}

// Returns the first group in parentheses of each match, not the whole match, so a pattern needs a
// group around what is wanted.
std::vector<std::string> matchesIn(const std::string& text, const char* pattern) {
    const std::regex expression(pattern);
    std::vector<std::string> found;
    // An iterator built without arguments is the end of the search.
    for (std::sregex_iterator i(text.begin(), text.end(), expression), end; i != end; ++i) found.push_back((*i)[1]);
    return found;
}

}  // namespace

TEST_F(MissingAssets, OfUnits) {
    for (SOLDIER_CLASS kind : all<SOLDIER_CLASS>()) {
        const UnitClass& unit = unitClass(kind);
        // A unit without a drawing asks for no picture, neither prefab nor figure nor card.
        if (unit.Drawing.empty()) continue;
        for (bool isEnemy : {false, true}) {
            // The helper asks whether the unit is one's own, the reverse of isEnemy.
            for (const std::string& name : PoolingSystemHelper::GetPrefabNameForUnit(kind, !isEnemy))
                needs<Template>("Prefabs/Pool/" + name);
            for (SOLDIER_SKIN_TYPE skin : all<SOLDIER_SKIN_TYPE>()) {
                // Only units with a card are asked for in other skins; the rest need the normal
                // one.
                if (!unit.isCard() && skin != SOLDIER_SKIN_TYPE::NORMAL) continue;
                needs<Figure>(ResourceManager::GetSoldierSpineDataAssets(unit.Race, kind, isEnemy, skin));
                // For one with a card, each side and skin needs one figure and two pictures of the
                // card, locked and not. Three skins would make 6 figures and 12 pictures. Without
                // a card the condition holds at once and no picture is looked for.
                for (bool isLocked : {false, true})
                    needs(!unit.isCard() || ResourceManager::GetSlotSprite(unit.Race, kind, isEnemy, isLocked, skin),
                          join("card of ", enumName(kind), isEnemy ? " red " : " blue ", enumName(skin)));
            }
        }
    }
}

TEST_F(MissingAssets, OfBuildings) {
    // The queen depends on side and land; castle, wall and fence also on the level. The cannon
    // depends on the level alone and is asked for again with each land, which changes nothing,
    // since the list holds each name once.
    for (MINI_MAP map : all<MINI_MAP>())
        for (bool isHome : {true, false}) {
            needs<Figure>(LevelUpLooks::GetQueenPath(isHome, map));
            for (int level : {1, 2, 3}) {
                needs<Figure>(LevelUpLooks::GetCastlePath(isHome, level, map));
                needs<Figure>(LevelUpLooks::GetWallPath(isHome, level, map));
                needs<Figure>(LevelUpLooks::GetCannonPath(level));
                for (bool isTop : {true, false})
                    for (bool isBroken : {true, false})
                        needs(
                            LevelUpLooks::fence(isHome, isTop, isBroken, level, map),
                            join(LevelUpLooks::GetFenceSpriteName(isHome, isTop, level, map), isBroken ? " ruin" : ""));
            }
        }
}

TEST_F(MissingAssets, OfStickersAndIcons) {
    for (STICKER_SET set : all<STICKER_SET>()) {
        needs(StickerHelper::GetDefaultAvatarStickerSprite(set), join("cover of the stickers ", enumName(set)));
        // This set needs a cover, but no figure or stickers of its own are asked of it.
        if (set == STICKER_SET::USED_STICKERS) continue;
        // May be empty. The check below looks at that first, so each animation of the set is
        // listed as missing instead of the test crashing.
        auto figure = share<Figure>(StickerHelper::GetSpineDataAsset(set));
        for (const Sticker& sticker : StickerHelper::GetStickers(set)) {
            needs(StickerHelper::GetAvatarStickerSprite(sticker), join(enumName(set), " picture ", sticker.AnimNameID));
            needs(figure && figure->data->animation(sticker.AnimNameID),
                  join(enumName(set), " animation ", sticker.AnimNameID));
        }
    }
    for (XP_TOME_BOOK book : all<XP_TOME_BOOK>())
        needs(ResourceManager::GetXpTomeBookSprite(book), join("book of knowledge ", enumName(book)));
    for (TROPHY_TOME_BOOK book : all<TROPHY_TOME_BOOK>())
        needs(ResourceManager::GetTrophyTomeBookSprite(book), join("book of trophies ", enumName(book)));
    for (AUTHENTICATION_METHOD method : {AUTHENTICATION_METHOD::ANONYMOUS, AUTHENTICATION_METHOD::EMAIL_PASSWORD,
                                         AUTHENTICATION_METHOD::GOOGLE, AUTHENTICATION_METHOD::FACEBOOK})
        needs(ResourceManager::GetAuthenticationIconSprite(method), enumName(method));
}

TEST_F(MissingAssets, OfSounds) {
    // The controller itself makes the names of attack and death and hands them to the callback, so
    // the test asks for the same sounds as the game and has no list of its own to keep up.
    for (SOLDIER_CLASS kind : all<SOLDIER_CLASS>())
        AudioController::PlayBasicSoundSoldier(unitClass(kind).Race, kind, [&](const auto& attack, const auto& death) {
            needs<AudioClip>("sounds/" + attack);
            needs<AudioClip>("sounds/" + death);
        });
    const std::string header = files::read("src/services/AudioController.h").value();
    // A name counts when the whole text between the quotes fits: capitals and underscores, and for
    // music digits too.
    const auto effects = matchesIn(header, "\"(EFFECT_[A-Z_]+)\""), music = matchesIn(header, "\"(BG_[A-Z_0-9]+)\"");
    // If the header changed so that the patterns found nothing, the loops below would check
    // nothing and still pass.
    EXPECT_FALSE(effects.empty() || music.empty());
    for (const std::string& name : effects) needs<AudioClip>("sounds/" + name);
    for (const std::string& name : music) needs<AudioClip>("music/" + name);
}

// A path that is put together must begin like some asset.
TEST_F(MissingAssets, OfPathsInTheCode) {
    // Filled with the known paths, whole or up to the point where they vary, and later compared
    // with the paths in the code.
    std::vector<std::string> beginnings;
    // Grows into the alternatives of a regular expression, one for each folder of baked files
    // besides these four.
    std::string groups = "Prefabs|Scenes|Spines|layouts";  // with which a path can begin
    for (const std::string& group : files::folders(bakedFolder())) {
        groups += "|" + group;
        for (const std::string& file : files::list(bakedFolder() / group)) {
            // The ending is dropped, as code names a set without it. A file "menu.sprites" in a
            // group "icons" would give "icons/menu", and a picture "crown" in it
            // "icons/menu/crown".
            const std::string set = join(group, "/", file.substr(0, file.rfind('.')));
            beginnings.push_back(set);
            if (!file.ends_with(".sprites")) continue;
            const auto pictures = loadSpriteSet(set);
            for (const Sprite& picture : pictures->sprites) beginnings.push_back(join(set, "/", picture.name));
        }
    }
    // These keep their file ending, which is why a path is later also compared with a dot behind
    // it.
    for (const char* folder : {"Prefabs", "Scenes", "layouts"})
        for (const files::Path& file : filesBelow(assetFolder() / folder))
            beginnings.push_back(std::filesystem::relative(file, assetFolder()).generic_string());
    pugi::xml_document index;
    ASSERT_TRUE(index.load_file((assetFolder() / "index.xml").c_str()));
    for (pugi::xml_node row : index.document_element().children()) {
        const std::string path = row.attribute("path").value();
        // A brace marks a part that varies, so only what stands before it is known:
        // "Spines/{name}" gives "Spines/". Without a brace the whole path is taken.
        beginnings.push_back(path.substr(0, path.find('{')));
        // A path with a varying part cannot be loaded as it stands. For the others each attribute
        // tells as what the path must load, and a row can have several.
        if (path.find('{') != path.npos) continue;
        if (row.attribute("sprite")) needs<Sprite>(path);
        if (row.attribute("drawing")) needs<Figure>(path);
        if (row.attribute("file")) needs<Template>(path);
    }

    int paths = 0;
    for (const files::Path& file : filesBelow("src")) {
        // Comments are cut out, so that paths in them do not count. The first alternative takes
        // everything from "// Unread" up to the next closing brace. It must stand before the
        // second, which would end with the line.
        const std::string code =
            std::regex_replace(files::read(file).value(), std::regex("// Unread[^}]*|//[^\n]*"), "");
        // The inner group does not capture, so the first group is the whole path between the
        // quotes.
        for (const std::string& path : matchesIn(code, join("\"((?:", groups, ")/[^\"]*)\"").c_str())) {
            ++paths;
            // The code does not tell here what kind of asset is meant, so one that loads is
            // enough. What lies below "Spines/" is not tried as a template.
            if (share<Figure>(path) || load<Sprite>(path) || (!path.starts_with("Spines/") && load<Template>(path)))
                continue;
            // The dot or slash behind it makes sure that a whole name was met: "layouts/a" fits
            // "layouts/a.xml", but not "layouts/ab.xml".
            if (std::ranges::any_of(beginnings, [&](const std::string& known) {
                    return known.starts_with(path + ".") || known.starts_with(path + "/");
                }))
                continue;  // a set of pictures
            // Three signs that the code goes on building the path: it is the first argument of
            // join, it ends with a slash, or it is the value of a FOLDER_PATH. Without one of them
            // it had to be found above and is now listed as missing.
            const bool isBeginning = code.find(join("join(\"", path, "\",")) != code.npos || path.ends_with('/') ||
                                     code.find(join("FOLDER_PATH = \"", path, '"')) != code.npos;
            // Either one may be the longer. "Spines/Un" begins a known "Spines/Units", while
            // "Spines/Units/Red" goes beyond a path that the index cuts at its brace, such as
            // "Spines/Units/".
            needs(isBeginning && std::any_of(beginnings.begin(), beginnings.end(),
                                             [&](const std::string& known) {
                                                 return known.starts_with(path) || path.starts_with(known);
                                             }),
                  join(path, " in ", file.string()));
        }
    }
    // Without a single path found, the search itself has stopped working.
    EXPECT_GT(paths, 0);
}

TEST_F(MissingAssets, OfTextsInTheCode) {
    const log::Capture quiet;  // of each one missing
    for (SOLDIER_CLASS kind : all<SOLDIER_CLASS>()) {
        const UnitClass& unit = unitClass(kind);
        // An empty ID asks for no text. With any other the text must exist and must not be empty.
        needs(unit.NameTxtID.empty() || !DesignHelper::GetDesignText(unit.NameTxtID).empty(),
              join("\"", unit.NameTxtID, "\" in parameters_text, for ", enumName(kind)));
        needs(unit.DescriptionTxtID.empty() || !DesignHelper::GetSoldierDesc(unit.DescriptionTxtID).empty(),
              join("\"", unit.DescriptionTxtID, "\" in desc_unit, for ", enumName(kind)));
    }
    // Constants, and what is asked for without one.
    std::vector<std::string> ids = matchesIn(files::read("src/names/TextIds.h").value(), "= \"([^\"]*)\"");
    EXPECT_FALSE(ids.empty());
    // Finds only calls with a text written directly in them. Calls through a constant are covered
    // by the IDs read from the header above.
    for (const files::Path& file : filesBelow("src"))
        for (std::string& id : matchesIn(files::read(file).value(), "GetDesignText\\(\"([^\"]*)\""))
            ids.push_back(std::move(id));
    for (const std::string& id : ids)
        needs(!DesignHelper::GetDesignText(id).empty(), join("\"", id, "\" in parameters_text"));
}

// The constants of SPRITE_NAME_RESOURCE. What stands there below a line "// Unread" needs no picture.
TEST_F(MissingAssets, OfNamesInTheCode) {
    const std::string header = files::read("src/names/AssetNames.h").value();
    const std::size_t begin = header.find("struct SPRITE_NAME_RESOURCE");
    // Without the struct, begin would be npos and substr below would throw.
    ASSERT_NE(begin, header.npos);
    // Stops at the end of the struct or at the "Unread" line, whichever is first. find returns the
    // largest number for what it does not find, so min then takes the other.
    const std::size_t end = std::min(header.find("\n};", begin), header.find("// Unread", begin));
    // One of the four sources is enough, because the constant does not tell from which of them it
    // is read.
    for (const std::string& name : matchesIn(header.substr(begin, end - begin), "\"([^\"]*)\""))
        needs(ResourceManager::GetMenuGUISprite(name) || ResourceManager::GetSpriteIntoMenuAtlas(name) ||
                  ResourceManager::GetGUISprite(name) || ResourceManager::GetMiniMapSprite(name),
              name);
}
