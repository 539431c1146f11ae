// Pictures that somebody can wait for are read beside the game, two pages at a time.
#include "platform/Pictures.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

namespace {

using engine::Pixels;
using engine::TexturePage;

constexpr int kSide = 8;
std::atomic<bool> isSlow;  // the disk
std::atomic<int> begun;

Pixels draw(const std::string& name) {
    ++begun;
    while (isSlow) std::this_thread::yield();
    Pixels pixels;
    for (std::uint32_t i = 0; i < kSide * kSide; ++i)
        pixels.push_back(i * 0x01020304 + static_cast<std::uint32_t>(name.back()));
    return pixels;
}

TexturePage pageOf(const std::string& name) {
    static int made = 1'000'000;
    TexturePage page;
    page.width = page.height = kSide;
    page.number = ++made;
    const auto file = std::make_shared<const engine::PictureFile>(engine::PictureFile{name, kSide, kSide, draw});
    page.pieces = {{file, 0, 0, kSide / 2, kSide, kSide / 2, 0}, {file, kSide / 2, 0, kSide / 2, kSide, 0, 0}};
    return page;
}

TEST(Pictures, AreReadBesideTheGameAndLookTheSame) {
    const TexturePage pages[] = {pageOf("a"), pageOf("b"), pageOf("c")};
    std::vector<platform::pictures::Levels> expected;
    for (const TexturePage& page : pages) expected.push_back(*platform::pictures::read(page, 2, false));

    begun = 0;
    isSlow = true;
    for (int frame = 0; frame < 50 || begun < 2; ++frame)
        for (const TexturePage& page : pages) ASSERT_FALSE(platform::pictures::read(page, 2, true));
    EXPECT_EQ(begun, 2) << "each holds all pixels of its page";
    isSlow = false;

    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    for (std::size_t i = 0; i < std::size(pages); ++i) {
        // Whoever needs the last one at once gets it, though nobody has begun with it perhaps.
        const bool canWait = i + 1 < std::size(pages);
        auto levels = platform::pictures::read(pages[i], 2, canWait);
        while (!levels && std::chrono::steady_clock::now() < end)
            levels = platform::pictures::read(pages[i], 2, canWait);
        ASSERT_TRUE(levels);
        EXPECT_EQ(levels->page.pixels(), expected[i].page.pixels());
        EXPECT_EQ(levels->smaller, expected[i].smaller);
        EXPECT_EQ(levels->smaller.back().size(), 4u);
    }
}

TEST(Pictures, ThatNobodyWantsAnyMoreAreReadAnew) {
    const TexturePage page = pageOf("d");
    ASSERT_FALSE(platform::pictures::read(page, 2, true));
    platform::pictures::forget(page.number);
    begun = 0;
    EXPECT_TRUE(platform::pictures::read(page, 2, false));
    EXPECT_EQ(begun, 1);
}

}  // namespace
