#include <gtest/gtest.h>

#include "design/DesignHelper.h"
#include "engine/base/Log.h"
#include "engine/controls/TextControl.h"
#include "engine/pictures/Figure.h"
#include "engine/scene/Resources.h"
#include "profile/Device.h"
#include "profile/LocalizationManager.h"
#include "profile/StickerHelper.h"
#include "services/ResourceManager.h"

TEST(StickerHistory, HoldsTheLastSixOnce) {
    engine::log::Capture log;
    Device device;
    for (const Sticker& sticker : StickerHelper::GetStickers(STICKER_SET::AXE))
        StickerHelper::AddStickerToHistories(sticker);
    StickerHelper::AddStickerToHistories({STICKER_SET::AXE, "angry"});  // the oldest becomes the newest
    StickerHelper::AddStickerToHistories({STICKER_SET::USED_STICKERS, "angry"});
    StickerHelper::AddStickerToHistories({STICKER_SET::GUNNER, "angry"});
    std::vector<std::string> names;
    for (const Sticker& sticker : StickerHelper::GetStickers(STICKER_SET::USED_STICKERS))
        names.push_back(sticker.AnimNameID);
    EXPECT_EQ(names, (std::vector<std::string>{"happy", "cry", "surprise", "taunt", "angry", "angry"}));
}

TEST(Stickers, HaveAnAnimationAndAPictureForTheirButton) {
    engine::World world;
    engine::World::Use use(world);
    for (STICKER_SET set :
         {STICKER_SET::TEXT, STICKER_SET::GUNNER, STICKER_SET::TREANT, STICKER_SET::AXE, STICKER_SET::QUEEN}) {
        auto figure = engine::load<engine::Figure>(StickerHelper::GetSpineDataAsset(set));
        ASSERT_TRUE(figure) << engine::enumName(set);
        EXPECT_TRUE(StickerHelper::GetDefaultAvatarStickerSprite(set));
        for (const Sticker& sticker : StickerHelper::GetStickers(set)) {
            EXPECT_TRUE(figure->data->animation(sticker.AnimNameID)) << sticker.AnimNameID;
            EXPECT_TRUE(StickerHelper::GetAvatarStickerSprite(sticker)) << sticker.AnimNameID;
            EXPECT_LT(figure->data->bone(sticker.AnimNameID), 0) << "the button's picture is no part of the figure";
        }
    }
}

TEST(Localization, ReplacesTextsOnceALanguageIsSet) {
    engine::World world;
    engine::World::Use use(world);
    auto& manager = world.create("Localization").add<LocalizationManager>();
    auto text = [&](const char* content) -> engine::TextControl& {
        engine::SceneObject& object = world.create("text");
        auto& control = object.add<engine::TextControl>();
        control.setText(content);
        object.add<LocalizationTextController>();
        return control;
    };
    auto &known = text("golden avatar"), &unknown = text("Hello");
    world.step();
    manager.LocalizeGameTexts();
    EXPECT_EQ(known.text(), "golden avatar");
    manager.SetLanguage(LANGUAGE::GERMANY);
    manager.LocalizeGameTexts();
    manager.LocalizeGameTexts();
    EXPECT_EQ(known.text(), DesignHelper::GetDesignText("golden avatar"));
    EXPECT_NE(known.text(), "golden avatar");
    EXPECT_EQ(unknown.text(), "Hello");
}
