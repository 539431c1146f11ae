// What a browser loads.
#include <gtest/gtest.h>
#include <webp/decode.h>

#include "engine/base/AssetFolder.h"
#include "engine/pictures/SpriteFile.h"
#include "tools/pack/PagePictures.h"
#include "tools/pack/Site.h"
#include "tools/pack/WebP.h"

using namespace engine;

TEST(Site, NamesEveryFileAfterItsContentAlsoWhereOthersSpeakOfIt) {
    files::TemporaryFolder folder;
    const Site first{{"index.html", "<script src=\"page.js\"></script>"},
                     {"page.js", "fetch('game.wasm'); say('another.js')"},
                     {"page.css", "canvas {}"},
                     {"game.wasm", "old"}};
    auto nameOf = [&](std::string_view beginning, std::string_view ending) {
        for (const std::string& name : files::list(folder.path()))
            if (name.starts_with(beginning) && name.ends_with(ending)) return name;
        return std::string();
    };
    auto textOf = [&](const std::string& name) { return files::read(folder.path() / name).value_or("nothing"); };
    writeSite(first, folder.path());
    const std::string script = nameOf("page.", ".js"), program = nameOf("game.", ".wasm"),
                      look = nameOf("page.", ".css");
    EXPECT_EQ(textOf("index.html"), "<script src=\"" + script + "\"></script>");
    EXPECT_EQ(textOf(script), "fetch('" + program + "'); say('another.js')");
    EXPECT_EQ(textOf(program + ".gz").substr(0, 2), "\x1f\x8b");

    Site second = first;
    second["game.wasm"] = "new";
    writeSite(second, folder.path());
    EXPECT_NE(nameOf("game.", ".wasm"), program);
    EXPECT_NE(nameOf("page.", ".js"), script) << "a browser would go on with the old program";
    EXPECT_EQ(nameOf("page.", ".css"), look);
    EXPECT_EQ(textOf(program), "nothing");
}

TEST(WebP, LooksLikeTheBakedPicture) {
    const files::Path path = bakedFolder() / "units/human_swordsman.sprites";
    std::string error;
    const auto file = SpriteFile::decode(files::read(path).value_or(""), error);
    ASSERT_TRUE(file) << error;
    const std::string packed = webPOf(path);
    int width = 0, height = 0;
    const std::unique_ptr<std::uint8_t, decltype(&WebPFree)> pixels(
        WebPDecodeRGBA(reinterpret_cast<const std::uint8_t*>(packed.data()), packed.size(), &width, &height), WebPFree);
    ASSERT_TRUE(pixels);
    ASSERT_EQ(width, file->width);
    ASSERT_EQ(height, file->height);
    double off = 0;
    for (std::size_t i = 0; i < file->pixels.size(); ++i) {
        const std::uint8_t* pixel = pixels.get() + i * 4;
        for (int channel = 0; channel < 4; ++channel) {
            const int value = channel < 3 ? pixel[channel] * pixel[3] / 255 : pixel[3];
            off += std::abs(value - static_cast<int>(file->pixels[i] >> channel * 8 & 255));
        }
    }
    EXPECT_LT(off / static_cast<double>(file->pixels.size() * 4), 3);  // of 255
}

TEST(PagePictures, ShowSomethingAndAreSmallEnoughForMessengers) {
    Site site;
    addPagePictures(site);
    const std::string& link = site["link.jpg"];
    EXPECT_EQ(link.substr(0, 2), "\xff\xd8");
    EXPECT_GT(link.size(), 50'000) << "an empty one has 12,000";
    EXPECT_LT(link.size(), 300'000);
    EXPECT_GT(site["icon.png"].size(), 10'000) << "an empty one has 600";
}
