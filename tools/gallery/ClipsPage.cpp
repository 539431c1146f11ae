/*
 * Fills a grid with one window per character card and lets each play that card's clip.
 * buildClips() makes the windows and hands their controllers to Wardrobe, which starts them once
 * and then changes the skin of all of them together for as long as the page lives.
 */
#include "Gallery.h"
#include "engine/controls/Canvas.h"
#include "engine/controls/Image.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/Resources.h"
#include "menu/cards/ClipReviewController.h"
#include "names/Cards.h"
#include "profile/PlayerData.h"

namespace gallery {

using namespace engine;

namespace {

constexpr int kColumns = 4, kRows = 7;
constexpr Vec2 kWindow{770, 250};
constexpr float kSkinLasts = 12;  // seconds

// Begins them all and dresses them in one skin after the other.
class Wardrobe : public Component {
public:
    std::vector<ClipReviewController*> clips;

    // Clip i shows character i, so the list must keep the order of CHARACTERS. It is filled after
    // this component was added, hence the work waits for started().
    void started() override {
        for (std::size_t i = 0; i < clips.size(); ++i)
            clips[i]->DisplayReview(ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS[i]);
        start(change());
    }

private:
    Routine change() {
        // The skins asked for run 1, 2, 0, 1 and so on.
        for (int skin = 1;; ++skin) {
            co_await seconds(kSkinLasts);
            for (ClipReviewController* clip : clips) clip->ChangeSkin(static_cast<SOLDIER_SKIN_TYPE>(skin % 3));
        }
    }
};

}  // namespace

void buildClips(World& world) {
    world.create("Player").add<PlayerData>().LoadPlayerData();
    SceneObject& canvas = world.create("Canvas");
    canvas.add<Canvas>().fitScreen();
    auto& wardrobe = canvas.add<Wardrobe>();
    for (int i = 0; i < static_cast<int>(ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS.size()); ++i) {
        const Rect area = cell(i, kColumns, kRows);
        SceneObject& window = world.create("Clip", &canvas);
        Rectangle::of(window).setSize(kWindow);
        window.setPosition(Vec3(area.center()));
        // The tighter side decides: a cell of 311 by 74 gives min(0.40, 0.30), so the window is
        // about 228 by 74.
        window.setLocalScale(std::min(area.size().x / kWindow.x, area.size().y / kWindow.y));
        Image& sky = window.add<Image>();
        sky.sprite = load<Sprite>("screen/clip/window");
        wardrobe.clips.push_back(&window.add<ClipReviewController>());
    }
}

}  // namespace gallery
