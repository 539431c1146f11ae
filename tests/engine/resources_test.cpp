/*
 * Checks the store of loaded things, the packing of sprites into shared pages and the index that
 * turns paths into assets. A loader for a small test type counts its calls, returns nothing for
 * one path and throws for another, so the tests see when the store asks it again. The other tests
 * look at pixels and at the values of found assets.
 */
#include "engine/scene/Resources.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/pictures/PackSprites.h"
#include "engine/pictures/SpriteSet.h"
#include "engine/scene/TexturePages.h"

namespace engine {
namespace {

struct Thing {
    std::string path;
};
int loads = 0;
// Makes Thing known as a kind of resource. nullptr stands for what does not exist, an exception
// for what exists but cannot be read.
const Resources::Kind<Thing> things([](World&, const Asset& asset) -> std::shared_ptr<const Thing> {
    ++loads;
    if (asset.path == "broken") throw std::runtime_error("thing.xml:3: no number");
    return asset.path == "missing" ? nullptr : std::make_shared<Thing>(Thing{asset.path});
});

}  // namespace

TEST(Resources, AreLoadedOnceAndTellOnceWhatIsBroken) {
    World world;
    log::Capture lines;
    loads = 0;
    // Asking again must not tell again: of four requests one line is left, the text of the
    // exception. What is missing is not logged at all.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(load<Thing>("missing"), nullptr);
        EXPECT_EQ(load<Thing>("broken"), nullptr);
    }
    ASSERT_EQ(lines.lines().size(), 1u);
    EXPECT_EQ(lines.lines()[0].text, "thing.xml:3: no number");

    auto kept = share<Thing>("kept");
    load<Thing>("dropped");
    // Only kept is still held outside the store, so it alone survives; dropped has to be loaded
    // again below.
    world.part<Resources>().releaseUnused();
    loads = 0;
    EXPECT_EQ(share<Thing>("kept"), kept);
    EXPECT_EQ(loads, 0);
    load<Thing>("dropped");
    EXPECT_EQ(loads, 1);

    LoadRequest<Thing> request("kept");
    // A request is answered by a step at the earliest, even if the thing is loaded already.
    EXPECT_EQ(request.get(), nullptr);
    world.step();
    EXPECT_EQ(request.get(), kept);
}

TEST(Resources, PicturesCanBePackedForEveryScene) {
    World world;
    auto icons = share<SpriteSet>("screen/icons");
    ASSERT_TRUE(icons);
    // A reference into the shared set: packing changes its sprites in place, so coin.page shows
    // the new page.
    const Sprite& coin = *icons->find("icon_coin");
    auto pictures = [&] {
        Pixels all;
        for (const Sprite& sprite : icons->sprites) {
            const TexturePage& page = *texturePages().find(sprite.page);
            const Vec2 size{static_cast<float>(page.width), static_cast<float>(page.height)};
            // The corners of a sprite are fractions of its page; times the page's size they are
            // pixels. Copying these rows gives the picture itself, wherever it was packed.
            const Vec2 from = sprite.uv.min * size, to = sprite.uv.max * size;
            for (int y = roundToInt(from.y); y < roundToInt(to.y); ++y)
                all.insert(all.end(), page.row(y) + roundToInt(from.x), page.row(y) + roundToInt(to.x));
        }
        return all;
    };
    const Pixels before = pictures();
    for (int scene = 0; scene < 3; ++scene) {
        const PageId last = coin.page;
        // The beginning of a path is enough: "screen/ic" takes in "screen/icons".
        packSprites(world, {"screen/ic"});
        EXPECT_NE(coin.page, last);
        EXPECT_EQ(pictures(), before);
        // The first round starts from the page the icons were loaded on, which is left unchecked;
        // later ones start from a page made by the round before.
        if (scene > 0) {
            EXPECT_FALSE(texturePages().find(last));  // nobody needs the last scene's page
        }
    }
}

TEST(AssetIndex, MapsPatternsOfPaths) {
    // The maker gets an asset after its pattern has matched and can read the parts of the path,
    // here folder, as values. It has to be registered before an index names it.
    static const AssetMaker units("test", [](Asset& asset) { asset.values["drawing"] = asset.value("folder"); });
    AssetIndex index(R"(<index>
        <asset path="Effects/{name}Blue" file="effects/{name:lower}.xml"/>
        <asset path="Spines/{race}/{folder}/{side}/{any}" maker="test" looks="{side:lower}"/>
    </index>)");
    EXPECT_EQ(index.find("Effects/HitBlue").value("file"), "effects/hit.xml");
    // A name in braces stands for one part of a path and does not reach over a slash. An unknown
    // path gives an asset without values, no exception.
    EXPECT_EQ(index.find("Effects/Deep/HitBlue").value("file"), "");
    Asset skeleton = index.find("Spines/Orc/Axe/Red/Axe_Data");
    EXPECT_EQ(skeleton.value("looks"), "red");
    EXPECT_EQ(skeleton.value("drawing"), "Axe");
    // An asset without a path is an error as soon as the index is read.
    EXPECT_THROW(AssetIndex("<index>\n<asset/></index>"), std::runtime_error);
}

}  // namespace engine
