#include <deque>

#include "Gallery.h"
#include "engine/Resources.h"
#include "engine/Skeleton.h"

namespace gallery {

using namespace engine;

namespace {
struct Figure {
    const char *set, *rig;
};
constexpr Figure kFigures[] = {{"units/human_swordsman", "biped"},      {"units/human_rider", "rider"},
                               {"units/elf_huntress.golden", "archer"}, {"units/elf_treant", "treant"},
                               {"units/orc_axe.red", "biped"},          {"units/undead_bat.red", "bat"}};

// Plays all animations of its figure one after the other and writes down what the skeleton tells.
class Player : public Component {
public:
    explicit Player(Skeleton& skeleton) : skeleton_(skeleton) {}
    void created() override {
        skeleton_.onEvent([this](const std::string& event, const SkeletonEntryPtr&) { tell(event); });
        skeleton_.onComplete([this](const SkeletonEntryPtr&) { tell("complete"); });
        skeleton_.onEnd([this](const SkeletonEntryPtr& entry, bool replaced) {
            if (!replaced) next();
            tell(join("end of ", entry->name));
        });
        next();
    }
    void paint(DrawList& list, Vec2 at) const {
        write(list, skeleton_.current()->name, at, {.size = 18, .color = kGold});
        for (std::size_t i = 0; i < told_.size(); ++i)
            write(list, told_[i], at - Vec2{0, 24 + static_cast<float>(i) * 20}, {.size = 14});
    }

private:
    void next() {
        const auto& all = skeleton_.data()->animations;
        skeleton_.set(all[number_++ % all.size()].name, false);
    }
    void tell(std::string what) {
        told_.push_front(std::move(what));
        if (told_.size() > 3) told_.pop_back();
    }

    Skeleton& skeleton_;
    std::size_t number_ = 0;
    std::deque<std::string> told_;
};
}  // namespace

void buildSkeletons(World& world) {
    std::vector<const Player*> players;
    for (const Figure& figure : kFigures) {
        auto look = share<SpriteSet>(figure.set);
        auto data = look ? loadSkeletonData(figure.rig, *look) : nullptr;
        if (!data) continue;
        SceneObject& object = world.create(figure.set);
        float column = static_cast<float>(players.size() % 3), row = static_cast<float>(players.size() / 3);
        object.setPosition({-4.3f + column * 4.3f, 0.9f - row * 3, 0});
        object.setLocalScale(1.6f);
        players.push_back(&object.add<Player>(object.add<Skeleton>(data, look)));
    }
    paint(world, [players](DrawList& list, float) {
        for (std::size_t i = 0; i < players.size(); ++i) {
            Vec2 middle{237 + static_cast<float>(i % 3) * 430, 530 - static_cast<float>(i / 3) * 300};
            well(list, Rect::around(middle, {420, 290}));
            players[i]->paint(list, middle - Vec2{0, 78});
        }
    });
}

}  // namespace gallery
