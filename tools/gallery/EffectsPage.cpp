/*
 * Shows the effects found in the asset folders, a screenful at a time, each as a row of copies
 * that started at different moments. Effects keeps one clock, age_, for the whole screen: update()
 * spawns the copies as it passes their moments, and at the end of a round removes them and moves
 * first_ on. The painted captions read first_ in each frame and so follow by themselves.
 */
#include "Gallery.h"
#include "engine/base/AssetFolder.h"
#include "engine/pictures/Particles.h"
#include "engine/pictures/Skeleton.h"
#include "engine/templates/Template.h"

namespace gallery {

using namespace engine;

namespace {

constexpr Color kGrass = Color::rgb(0xa9d05a);
constexpr int kMoments = 6;
constexpr float kStep = 0.14f, kRound = 2.8f;  // seconds between two moments, and until an effect comes again
constexpr Vec2 kField{108, 118};               // for one moment

std::vector<std::string> effects() {
    std::vector<std::string> found;
    for (const char* folder : {"Effects", "Effects/Particle", "Effects/Spines", "Pool", "GUI/Effects"})
        for (const std::string& file : files::list(assetFolder() / "Prefabs" / folder))
            found.push_back(join("Prefabs/", folder, "/", file.substr(0, file.rfind('.'))));
    return found;
}

// So that it fits its field.
float scaleOf(const SceneObject& effect) {
    // Starting at 1 keeps the division sound for effects without particles, which get 0.8. A size
    // of 250 gives 100 / 250 = 0.4.
    float size = 1;
    for (const auto* particles : effect.findAll<ParticleSystem>())
        size = std::max({size, particles->effect.sizes.to, 2 * particles->effect.area.x});
    return std::min(100 / size, 0.8f);
}

// All effects in rows, each at several moments at once: the copies on the right began earlier. What has no room on the
// screen follows when the others have been seen.
class Effects : public Component {
public:
    void created() override {
        const Rect page{{0, 80}, {kScreenWidth, screen().height - 70}};
        // At least one row, even on a low screen, so that first_ can move on.
        rows_ = std::max(1, static_cast<int>(page.size().y / kField.y));
        paths_ = effects();
        // The painting keeps `this`, so the component must live as long as it does.
        paint(world(), [this](DrawList& list, float) {
            for (int i = 0; i < shown(); ++i) {
                const Vec2 corner = cornerOf(i);
                list.rectangle({corner + Vec2{4, 4}, corner + Vec2{kField.x * kMoments, kField.y}}, {}, kGrass);
                const std::string& path = paths_[static_cast<std::size_t>(first_ + i)];
                TextBlock(path.substr(path.find('/') + 1), {.size = 13, .color = kNight, .outlineWidth = 0})
                    .paint(list, Affine::of(corner + Vec2{10, kField.y - 20}, 0, {1, 1}));
            }
        });
    }
    void update(float dt) override {
        for (int i = 0; i < shown(); ++i)
            for (int k = 0; k < kMoments; ++k)
                if (const float begin = kStep * static_cast<float>(kMoments - 1 - k);
                    age_ <= begin && age_ + dt > begin)
                    show(i, k);
        age_ += dt;
        if (age_ < kRound) return;
        age_ = 0;
        // Counting upwards reaches all copies only while destroy() leaves the children in their
        // places during the loop.
        for (int i = 0; i < object().childCount(); ++i) object().child(i)->destroy();
        // With 5 rows and 23 effects, first_ goes 0, 10, 20 and back to 0; the last screen shows
        // 3.
        first_ = first_ + 2 * rows_ < static_cast<int>(paths_.size()) ? first_ + 2 * rows_ : 0;
    }

private:
    int shown() const { return std::min(2 * rows_, static_cast<int>(paths_.size()) - first_); }
    Vec2 cornerOf(int number) const {
        return {9 + static_cast<float>(number % 2) * (kField.x * kMoments + 12),
                screen().height - 70 - kField.y * static_cast<float>(number / 2 + 1)};
    }
    void show(int number, int moment) {
        const auto effect = load<Template>(paths_[static_cast<std::size_t>(first_ + number)]);
        if (!effect) return;
        const Vec2 place = cornerOf(number) + kField * Vec2{static_cast<float>(moment) + 0.5f, 0.35f};
        SceneObject& copy = effect->spawn(&object());
        copy.setPosition((place - screen().size() / 2) / kPixelsPerUnit);
        copy.setLocalScale(scaleOf(copy));
        for (auto* particles : copy.findAll<ParticleSystem>()) particles->restart(Below::LEAVE);
        for (auto* figure : copy.findAll<Skeleton>())
            if (!figure->data()->animations.empty()) figure->set(figure->data()->animations.front().name, true);
    }

    std::vector<std::string> paths_;
    int rows_ = 1, first_ = 0;
    float age_ = 0;
};

}  // namespace

void buildEffects(World& world) { world.create("Effects").add<Effects>(); }

}  // namespace gallery
