/*
 * Plays the clips that present the units in the menu and judges them by what can be seen after a
 * given time. A ClipReviewController is put into the world of a test device, told which unit and
 * skin to display, and moved on with run() or step(). Strikes, transparency and the height of the
 * figures are then read back. A SpriteClip is also played alone, with ten blank sprites that are
 * told apart by their addresses.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/controls/Canvas.h"
#include "engine/pictures/Figure.h"
#include "engine/pictures/Skeleton.h"
#include "engine/scene/Resources.h"
#include "menu/cards/ClipReviewController.h"
#include "menu/cards/SpriteClip.h"
#include "names/AnimationNames.h"
#include "names/Cards.h"
#include "profile/Device.h"
#include "services/ResourceManager.h"

using namespace engine;

TEST(Clips, ShowEveryUnitAtWorkInAllItsSkins) {
    ::Device device;
    SceneObject& canvas = device.world.create("Canvas");
    canvas.add<Canvas>().fitScreen();
    // Stands before the loop so that it gathers the lines logged for all the units, which are
    // searched for errors at the end.
    log::Capture lines;
    for (const CharacterSoldierKind& kind : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS) {
        auto& holder = device.world.create("Clip", &canvas).add<ClipReviewController>();
        holder.DisplayReview(kind);
        if (!holder.clip()) {
            ADD_FAILURE() << "assets/clips.csv has no row for " << enumName(kind.SoldierClass);
            continue;
        }
        int strikes = 0;
        for (auto skin : {SOLDIER_SKIN_TYPE::NORMAL, SOLDIER_SKIN_TYPE::GOLDEN, SOLDIER_SKIN_TYPE::ULTIMATE}) {
            holder.ChangeSkin(skin);
            // At 0.6 seconds after a real change the clip is fully transparent, while NORMAL
            // changes nothing and stays visible. With the 13.4 seconds below, a skin gets 14
            // seconds in all.
            device.world.run(0.6f);
            const bool isGone = holder.clip()->object().component<CanvasGroup>()->alpha() == 0;
            EXPECT_EQ(isGone, skin != SOLDIER_SKIN_TYPE::NORMAL);  // which it wears already
            device.world.run(13.4f);
            // The count runs on from skin to skin, so it is compared with the one before. From 0
            // at least 2 strikes are needed; after 3 the next skin must reach 5.
            EXPECT_GT(holder.clip()->strikes(), strikes + 1) << enumName(kind.SoldierClass) << ' ' << enumName(skin);
            strikes = holder.clip()->strikes();
        }
        holder.StopReview();
        device.world.step();
        EXPECT_EQ(holder.object().childCount(), 0);
    }
    for (const log::Line& line : lines.lines()) EXPECT_FALSE(line.isError) << line.text;
}

TEST(Clips, PutOnASkinThatWasChosenAsTheyLeft) {
    constexpr CharacterSoldierKind kSwordsman{SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN};
    ::Device device;
    auto& holder = device.world.create("Clip").add<ClipReviewController>();
    holder.DisplayReview(kSwordsman);
    device.world.run(1);
    holder.ChangeSkin(SOLDIER_SKIN_TYPE::GOLDEN);
    for (bool isShown : {false, true}) {
        // No time passes between the choice of the skin and the hiding, so the change has to
        // survive being hidden for a second.
        holder.Display(isShown);  // the talents took its place for a while
        device.world.run(1);
    }
    const auto golden = share<Figure>(ResourceManager::GetSoldierSpineDataAssets(
        kSwordsman.SoldierRace, kSwordsman.SoldierClass, false, SOLDIER_SKIN_TYPE::GOLDEN));
    const auto figures = holder.object().findAll<Skeleton>();
    EXPECT_TRUE(std::ranges::any_of(figures, [&](const Skeleton* figure) { return figure->look() == golden->look; }));
}

// Only a weapon may leave the window, in a blow.
TEST(Clips, CutNoHeadOff) {
    ::Device device;
    SceneObject& canvas = device.world.create("Canvas");
    canvas.add<Canvas>().fitScreen();
    const float edge = canvas.position().y + 125;
    for (const CharacterSoldierKind& kind : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS) {
        auto& holder = device.world.create("Clip", &canvas).add<ClipReviewController>();
        holder.DisplayReview(kind);
        // Stays 0 for a unit without a clip, because the loop below then ends before its first
        // step.
        float top = 0;
        for (int i = 0; holder.clip() && i < 350; ++i) {
            device.world.step();
            // Figures that are inactive or play nothing are left out, and so are those in an
            // animation whose name starts with REVIEW, where a weapon may reach higher.
            for (const Skeleton* figure : holder.clip()->FightersPnl->object().findAll<Skeleton>())
                if (figure->object().isActive() && figure->current() &&
                    !figure->current()->name.starts_with(SOLDIER_ANIMATION_NAME::REVIEW))
                    top = std::max(top, figure->worldBounds().max.y);
        }
        EXPECT_LT(top, edge) << enumName(kind.SoldierClass);
        holder.StopReview();
    }
}

TEST(SpriteClip, GoesOnWhereItPaused) {
    World world;
    World::Use use(world);
    SceneObject& object = world.create("Clip");
    auto& image = object.add<Image>();
    SpriteClip* clip = nullptr;
    {
        World::Building building(world);  // so that it knows its image from the start
        clip = &object.add<SpriteClip>();
        clip->Clip = &image;
    }
    const std::vector<Sprite> sprites(10);
    std::vector<const Sprite*> pictures;
    for (const Sprite& sprite : sprites) pictures.push_back(&sprite);
    // Gives the index of the picture by its distance from the first sprite. This holds only while
    // the image shows one of the ten, so the null after StopClip is compared directly.
    auto shown = [&] { return image.sprite - sprites.data(); };

    clip->SetClipData(pictures);
    clip->PlayClip();
    world.run(0.31f);
    EXPECT_EQ(shown(), 3);
    clip->PauseClip();
    world.run(1);
    EXPECT_EQ(shown(), 3);
    clip->PlayClip();
    // Goes on from picture 3: seven more tenths of a second lead past picture 9 and round to 0.
    world.run(0.7f);
    EXPECT_EQ(shown(), 0);
    EXPECT_EQ(image.color().a, 1);
    clip->StopClip();
    EXPECT_EQ(image.sprite, nullptr);
    EXPECT_EQ(image.color().a, 0);
}
