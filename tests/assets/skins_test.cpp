// A skin is bought for its looks: its card has to show them.
#include <gtest/gtest.h>

#include "engine/base/AssetFolder.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/pictures/SpriteFile.h"
#include "names/UnitClass.h"

using namespace engine;

namespace {

// The open card without its frame, row by row.
std::vector<std::uint32_t> inside(const std::string& set) {
    constexpr int kFrame = 22, kLip = 34;  // pixels of the page
    std::string error;
    const auto file = SpriteFile::decode(files::read(bakedFolder() / (set + ".sprites")).value_or(""), error);
    if (!file || file->pictures[0].name != "card") return {};
    const auto [left, top, width, height] = file->pictures[0].place;
    std::vector<std::uint32_t> pixels;
    for (int y = top + kFrame; y < top + height - kLip; ++y)
        for (int x = left + kFrame; x < left + width - kFrame; ++x)
            pixels.push_back(file->pixels[static_cast<std::size_t>(y * file->width + x)]);
    return pixels;
}

int channel(std::uint32_t pixel, int index) { return pixel >> 8 * index & 0xff; }

bool isGold(std::uint32_t pixel) {
    const int red = channel(pixel, 0), green = channel(pixel, 1), blue = channel(pixel, 2);
    return red > 180 && red > green && green > blue + 60;
}

// So that one sees it: behind orcs and humans the card itself is yellow.
bool differs(std::uint32_t a, std::uint32_t b) {
    int sum = 0;
    for (int i = 0; i < 3; ++i) sum += std::abs(channel(a, i) - channel(b, i));
    return sum > 60;
}

}  // namespace

TEST(Skins, GoldenCardsShowGold) {
    constexpr double kAtAGlance = 0.05;  // of the card
    int cards = 0;
    for (int i = 0; i < enumCount<SOLDIER_CLASS>; ++i) {
        const UnitClass& unit = unitClass(static_cast<SOLDIER_CLASS>(i));
        if (!unit.isCard()) continue;
        const auto normal = inside(join("cards/", unit.CardSprite));
        const auto golden = inside(join("cards/", unit.CardSprite, ".golden"));
        ASSERT_FALSE(normal.empty()) << unit.CardSprite;
        ASSERT_EQ(normal.size(), golden.size()) << unit.CardSprite;
        double gilded = 0;
        for (std::size_t p = 0; p < normal.size(); ++p) gilded += isGold(golden[p]) && differs(golden[p], normal[p]);
        EXPECT_GT(gilded / static_cast<double>(normal.size()), kAtAGlance) << unit.CardSprite;
        ++cards;
    }
    EXPECT_GT(cards, 0);
}
