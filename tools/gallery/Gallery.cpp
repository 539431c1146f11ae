#include "Gallery.h"

#include "engine/SceneObject.h"

namespace gallery {

using namespace engine;

const std::vector<Page>& pages() {
    static const std::vector<Page> all = {
        {"eases", "How a motion spreads over its time", buildEases},
        {"texts", "One font in all sizes, aligned, broken and marked up", buildTexts},
        {"paint", "Stretched plates, flashes, glow and windows", buildPaint},
        {"particles", "Small pictures that fly, glow and fade", buildParticles},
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
        draw_(painter.list, static_cast<float>(world().time() - began_));
    }
    Rect worldBounds() const override { return {{-99, -99}, {99, 99}}; }

private:
    std::function<void(DrawList&, float)> draw_;
    double began_ = 0;
};
}  // namespace

void paint(World& world, std::function<void(DrawList&, float)> draw) {
    world.create("painting").add<Painting>(std::move(draw)).sortingOrder = -1;
}

void write(DrawList& list, const std::string& text, Vec2 middle, TextStyle style) {
    TextBlock block(text, style);
    Vec2 corner = middle - block.size() / 2;
    block.paint(list, Affine::of(corner, 0, {1, 1}));
}

void well(DrawList& list, Rect area) { list.rectangle(area, {}, kNight.withAlpha(0.45f)); }

}  // namespace gallery
