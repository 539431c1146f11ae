/*
 * Holds the table of pages, builds the frame around a page and offers the drawing helpers that the
 * pages share. buildPage() finds the page by its scene name, sets up camera, backdrop and shell,
 * and calls the page's own builder last. Turning a page loads another scene, which comes through
 * buildPage() again. The helpers count in screen pixels with y upwards.
 */
#include "Gallery.h"

#include "engine/base/Log.h"
#include "engine/controls/Button.h"
#include "engine/controls/TextControl.h"
#include "engine/scene/Camera.h"
#include "engine/templates/Template.h"

namespace gallery {

using namespace engine;

// The order here is the order of turning and numbering, and the first page also serves for unknown
// names.
const std::vector<Page>& pages() {
    static const std::vector<Page> all = {
        {"eases", "How a motion spreads over its time", buildEases},
        {"texts", "One font in all sizes, aligned, broken and marked up", buildTexts},
        {"paint", "Stretched plates, flashes, glow and windows", buildPaint},
        {"particles", "Small pictures that fly, glow and fade", buildParticles},
        {"effects", "Every effect of the game, from its beginning to its end", buildEffects},
        {"skeletons", "Every animation of some figures, and what they tell", buildSkeletons},
        {"controls", "Controls to press, drag and swipe", buildControls},
        {"lists", "Fields to type into, fighters in a list", buildLists},
        {"screens", "One layout on three screens", buildScreens},
        {"units", "Every unit comes, fights and falls", buildUnits},
        {"buildings", "Castle, wall and cannon in all lands, at all levels, and how they fall", buildBuildings},
        {"stickers", "All stickers that a player can send, and the pictures of their buttons", buildStickers},
        {"clips", "Clips of the unit cards, every skin for 12 seconds", buildClips},
        {"sprites", "Ten thousand pictures in one call", buildSprites},
    };
    return all;
}

namespace {
class Painting : public Drawable {
public:
    explicit Painting(std::function<void(DrawList&, float)> draw) : draw_(std::move(draw)) {}
    void created() override { began_ = world().time(); }
    void paint(const Painter& painter) const override {
        // Subtracted as doubles first, so the short span stays exact even when the world has run
        // for long.
        draw_(painter.list, static_cast<float>(world().time() - began_));
    }
    // Wide enough for any screen: 99 units are 9900 pixels to each side.
    Rect worldBounds() const override { return {{-99, -99}, {99, 99}}; }

private:
    std::function<void(DrawList&, float)> draw_;
    double began_ = 0;
};
}  // namespace

// Backdrop and page paintings share the order -1, so equal orders have to be drawn as they were
// created.
void paint(World& world, std::function<void(DrawList&, float)> draw) {
    world.create("painting").add<Painting>(std::move(draw)).sortingOrder = -1;
}

void write(DrawList& list, const std::string& text, Vec2 middle, TextStyle style) {
    TextBlock block(text, style);
    Vec2 corner = middle - block.size() / 2;
    block.paint(list, Affine::of(corner, 0, {1, 1}));
}

void buildPage(World& world, const std::string& name) {
    std::size_t count = pages().size(), number = 0;
    while (number < count && pages()[number].name != name) ++number;
    // The fallback is looked up by a name from the table itself, so it cannot fail in turn.
    if (number == count) {
        log::error("the gallery has no page ", name);
        return world.loadScene(pages()[0].name);
    }
    const Page& page = pages()[number];
    // Half the screen height in units: 750 pixels give 3.75.
    world.create("camera").add<Camera>().orthographicSize = screen().height / 2 / kPixelsPerUnit;
    paint(world, [](DrawList& list, float) {
        Rect all = list.visible();
        Color top = Color::rgb(0x8a6bb0), low = Color::rgb(0x4a3560);
        // Corners and colours run alike: lower left, lower right, upper right, upper left.
        list.quad(0, {all.min, {all.max.x, all.min.y}, all.max, {all.min.x, all.max.y}}, {}, {low, low, top, top});
    });

    SceneObject& shell = load<Template>("layouts/gallery/shell")->spawn();
    shell.child("Title")->component<TextControl>()->setText(page.title);
    shell.child("Number")->component<TextControl>()->setText(join(number + 1, " of ", count));
    // The click comes long after this function is over, so `to` is copied into the handler.
    auto turn = [&](const char* button, std::size_t to) {
        shell.child(button)->component<Button>()->clicked.subscribe(
            shell, [&world, to] { world.loadScene(pages()[to % pages().size()].name); });
    };
    // Adding count avoids going below zero in an unsigned number: from page 0 of 14 it leads to
    // 13.
    turn("Previous", number + count - 1);
    turn("Next", number + 1);
    page.build(world);
}

void well(DrawList& list, Rect area) { list.rectangle(area, {}, kNight.withAlpha(0.45f)); }

Rect pageArea() { return Rect::around({kScreenWidth / 2, screen().height / 2 - 5}, {1280, 590}); }

// The page is widened by one gap because each step includes one, the last too. For cell(5, 3, 2)
// the step is about 430.7 by 301, which gives column 2, row 1 and a lower edge exactly on that of
// the page.
Rect cell(int number, int columns, int rows) {
    constexpr float kGap = 12;
    Rect page = pageArea();
    Vec2 step{(page.size().x + kGap) / static_cast<float>(columns), (page.size().y + kGap) / static_cast<float>(rows)};
    Vec2 corner{page.min.x + static_cast<float>(number % columns) * step.x,
                page.max.y + kGap - static_cast<float>(number / columns + 1) * step.y};
    return {corner, corner + step - Vec2{kGap, kGap}};
}

}  // namespace gallery
