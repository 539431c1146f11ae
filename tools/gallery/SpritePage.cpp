/*
 * Moves ten thousand objects with the same picture along flattened circles around the middle.
 * created() draws their size, colour and course at random, and update() computes each place from
 * the total time, so errors do not add up. objects_ and circles_ belong together by index.
 */
#include "Gallery.h"
#include "engine/pictures/SpriteRenderer.h"
#include "engine/scene/TexturePages.h"

namespace gallery {

using namespace engine;

namespace {
class Swarm : public Component {
public:
    void created() override {
        for (int i = 0; i < 10000; ++i) {
            SceneObject& one = world().create("one", &object());
            auto& look = one.add<SpriteRenderer>(&softSpot());
            float size = world().cosmetic.real(6, 18);
            look.size = {size, size};
            look.setColor(lerp(kGold, kTeam, world().cosmetic.unit()));
            objects_.push_back(&one);
            circles_.push_back({world().cosmetic.unit() * 6.28f, world().cosmetic.real(0.3f, 6.3f)});
        }
    }
    void update(float dt) override {
        time_ += dt;
        for (std::size_t i = 0; i < objects_.size(); ++i) {
            auto [start, far] = circles_[i];
            // Far ones are slower: a radius of 0.3 takes about 5 seconds for a turn, 6.3 about 43.
            float way = start + time_ / (0.5f + far);
            objects_[i]->setLocalPosition({std::cos(way) * far, std::sin(way) * far * 0.42f - 0.05f, 0});
        }
    }

private:
    std::vector<SceneObject*> objects_;
    std::vector<Vec2> circles_;  // start and radius
    float time_ = 0;
};
}  // namespace

void buildSprites(World& world) { world.create("swarm").add<Swarm>(); }

}  // namespace gallery
