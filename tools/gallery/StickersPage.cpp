/*
 * Gives each sticker set a column where its figure plays one sticker after the other above the
 * pictures of the buttons. Sender holds the number of the current sticker; the skeleton's
 * completion moves it on, and the painting reads it to write the name and to highlight the button.
 */
#include "Gallery.h"
#include "engine/pictures/Figure.h"
#include "engine/pictures/Skeleton.h"
#include "engine/scene/Resources.h"
#include "profile/StickerHelper.h"

namespace gallery {

using namespace engine;

namespace {

constexpr STICKER_SET kSets[] = {STICKER_SET::TEXT, STICKER_SET::GUNNER, STICKER_SET::TREANT, STICKER_SET::AXE,
                                 STICKER_SET::QUEEN};
constexpr int kColumns = std::size(kSets);

// Sends all stickers of its set, one after the other.
class Sender : public Component {
public:
    Sender(STICKER_SET set, Skeleton& skeleton) : stickers_(StickerHelper::GetStickers(set)), skeleton_(skeleton) {}

    void created() override {
        // Each sticker plays once, and its completion sends the next, so no timer is needed.
        skeleton_.onComplete(*this, [this](const SkeletonEntryPtr&) { send(shown_ + 1); });
        send(0);
    }
    void paint(DrawList& list, Rect field) const {
        well(list, field);
        write(list, stickers_[shown_].AnimNameID, {field.center().x, field.max.y - 22}, {.size = 18, .color = kGold});
        for (std::size_t i = 0; i < stickers_.size(); ++i) {
            const Sprite* picture = StickerHelper::GetAvatarStickerSprite(stickers_[i]);
            // A sticker without a picture leaves its place empty, and the others keep theirs.
            if (!picture) continue;
            // Two rows of three: number 4 stands at x 115, y 40. The rows have room for six.
            const Vec2 place = field.min + Vec2{45.0f + 70 * static_cast<float>(i % 3), i < 3 ? 110.0f : 40.0f};
            // The longer side becomes 60 pixels: 120 by 90 is drawn at 0.5.
            const float size = 60 / std::max(picture->size.x, picture->size.y);
            list.sprite(*picture, Affine::of(place, 0, {size, size}),
                        i == shown_ ? Color{1, 1, 1, 1} : Color{1, 1, 1, 0.5f});
        }
    }

private:
    void send(std::size_t number) {
        // Wraps to the first after the last; the set must not be empty.
        shown_ = number % stickers_.size();
        skeleton_.set(stickers_[shown_].AnimNameID, false);
    }

    std::vector<Sticker> stickers_;
    Skeleton& skeleton_;
    std::size_t shown_ = 0;
};

}  // namespace

void buildStickers(World& world) {
    std::vector<const Sender*> senders;
    for (STICKER_SET set : kSets) {
        auto figure = share<Figure>(StickerHelper::GetSpineDataAsset(set));
        if (!figure) continue;
        SceneObject& object = world.create(std::string(enumName(set)));
        // Sets without a figure are skipped before this, so the columns fill from the left.
        const Rect field = cell(static_cast<int>(senders.size()), kColumns, 1);
        object.setPosition((field.center() + Vec2{0, 30} - screen().size() / 2) / kPixelsPerUnit);
        object.setLocalScale(set == STICKER_SET::TEXT ? 0.62f : 1.2f);  // words are wide
        senders.push_back(&object.add<Sender>(set, object.add<Skeleton>(figure->data, figure->look)));
    }
    paint(world, [senders](DrawList& list, float) {
        for (std::size_t i = 0; i < senders.size(); ++i)
            senders[i]->paint(list, cell(static_cast<int>(i), kColumns, 1));
    });
}

}  // namespace gallery
