#include <gtest/gtest.h>

#include <set>

#include "engine/controls/TextControl.h"
#include "engine/pictures/Figure.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Screen.h"
#include "services/ExtensionHelper.h"
#include "services/LetterSpacingHelper.h"
#include "services/ResourceManager.h"
#include "services/SetScreenSizeController.h"
#include "services/UITextAutoScaleFontSizeController.h"

using enum SOLDIER_SKIN_TYPE;

TEST(Pictures, AreFoundByKindSideAndSkin) {
    engine::World world;
    engine::World::Use use(world);
    auto card = [](SOLDIER_RACE race, bool isEnemy, bool isLocked, SOLDIER_SKIN_TYPE skin) {
        return ResourceManager::GetSlotSprite(race, SOLDIER_CLASS::SWORDMAN, isEnemy, isLocked, skin);
    };
    std::set<const engine::Sprite*> pictures;
    for (SOLDIER_SKIN_TYPE skin : {NORMAL, GOLDEN, ULTIMATE})
        for (int i = 0; i < 4; ++i) pictures.insert(card(SOLDIER_RACE::HUMAN, i & 1, i & 2, skin));
    EXPECT_EQ(pictures.size(), 12u);
    EXPECT_FALSE(pictures.count(nullptr));
    EXPECT_FALSE(card(SOLDIER_RACE::ELF, false, false, NORMAL));
    EXPECT_TRUE(ResourceManager::GetSlotSprite(SOLDIER_RACE::NONE, SOLDIER_CLASS::NONE, true, false, NORMAL))
        << "a deck may lack a card";

    EXPECT_TRUE(ResourceManager::GetStickerSprite(STICKER_SET::USED_STICKERS, "clock"));
    EXPECT_FALSE(ResourceManager::GetStickerSprite(static_cast<STICKER_SET>(9), "clock"));
}

TEST(Skeletons, AreFoundByKindSideAndSkin) {
    engine::World world;
    engine::World::Use use(world);
    EXPECT_EQ(ResourceManager::GetSoldierSpineDataAssets(SOLDIER_RACE::ORC, SOLDIER_CLASS::BEAST, false, NORMAL),
              "Spines/Chars/Orc/Beast/Blue/Giant_Blue_Orc_Skel_SkeletonData");
    std::string swordman =
        ResourceManager::GetSoldierSpineDataAssets(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN, true, GOLDEN);
    EXPECT_EQ(swordman, "Spines/Chars/Human/Swordman_Golden/Red/Swordman_Gold_Red_Ske_SkeletonData");
    EXPECT_TRUE(engine::load<engine::Figure>(swordman));
}

TEST(Effects, AreThinnedForOldPhones) {
    for (auto [version, max, below, bursts] : {std::tuple{0, 100, 101, 7}, {21, 100, 101, 0}, {22, 25, 50, 3}}) {
        engine::World world;
        engine::World::Use use(world);
        engine::device().androidVersion = version;
        world.create("thinner").add<ParticleOptimizeHelperController>();
        engine::SceneObject& object = world.create("effect");
        auto& effect = object.add<engine::ParticleSystem>();
        auto& child = world.create("sparks", &object).add<engine::ParticleSystem>();
        effect.effect.max = 100;
        child.effect.max = 101;
        child.effect.bursts = {{0, 7}};
        ExtensionHelper::InitializeOptimize(effect);
        EXPECT_EQ(effect.effect.max, max);
        EXPECT_EQ(child.effect.max, below);
        EXPECT_EQ(child.effect.bursts.empty() ? 0 : child.effect.bursts[0].count, bursts);
    }
}

TEST(OldPhones, PaintFewerPixels) {
    struct {
        float width, height;
        int version;
        float painted;
    } cases[] = {{1920, 1080, 23, 1334},
                 {1920, 1080, 21, 1536},
                 {1920, 1080, 24, 1920},
                 {1920, 1080, 0, 1920},
                 {1280, 720, 22, 1280}};
    for (const auto& c : cases) {
        engine::World world;
        engine::World::Use use(world);
        engine::screen() = engine::Screen::of(c.width, c.height);
        engine::device().androidVersion = c.version;
        for (int i = 0; i < 2; ++i) {  // a second one makes it no smaller
            world.create("size").add<SetScreenSizeController>();
            world.step();
        }
        EXPECT_NEAR(engine::device().paintedPart * c.width, c.painted, 0.5f) << c.width << " on " << c.version;
    }
}

TEST(LetterSpacing, GivesTitlesRoomAndCapitals) {
    engine::World world;
    engine::World::Use use(world);
    auto& title = world.create("title").add<LetterSpacingHelper>().object();
    auto add = [&](const char* tag) -> engine::TextControl& {
        auto& text = world.create("text", &title).add<engine::TextControl>();
        text.object().setTag(tag);
        text.setText("New <color=#ff0000>land</color>");
        return text;
    };
    engine::TextControl &wide = add(""), &narrow = add("NotAutoAddSpacingLetterComponent");
    const float before = narrow.textSize().x;
    world.step();
    EXPECT_EQ(wide.text(), "NEW <color=#ff0000>LAND</color>");
    EXPECT_EQ(narrow.text(), wide.text());
    EXPECT_GT(narrow.textSize().x, before);
    EXPECT_GT(wide.textSize().x, narrow.textSize().x + 5);
}

TEST(FontSizes, FallWithTheLengthOfTheText) {
    engine::World world;
    engine::World::Use use(world);
    auto& text = world.create("text").add<engine::TextControl>();
    auto& sizes = text.object().add<UITextAutoScaleFontSizeController>();
    sizes.TextCharNumberLevels = {10, 20};
    sizes.TextFontSizeLevels = {40, 30, 25, 20};
    for (auto [length, size] : {std::pair{5, 40}, {10, 40}, {20, 30}, {21, 20}}) {
        text.setText(std::string(static_cast<std::size_t>(length), 'x'));
        world.run(0.4f);
        EXPECT_EQ(text.fontSize(), static_cast<float>(size)) << length;
    }
}
