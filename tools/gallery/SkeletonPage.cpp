/*
 * Lets several figures play through all their animations and lists the latest signals of each
 * skeleton. A Player drives itself: the end of one animation starts the next, and every signal
 * adds a line to told_. One painting for the whole page asks the players to draw their fields.
 */
#include <deque>

#include "Gallery.h"
#include "engine/pictures/Skeleton.h"
#include "engine/scene/Resources.h"

namespace gallery {

using namespace engine;

namespace {
struct Figure {
    // The sprite set gives the looks, the rig the bones and animations, so two figures can share a
    // rig.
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
        // The handlers are in place before the first animation starts, so none of its signals is
        // missed.
        skeleton_.onEvent(*this, [this](const std::string& event, const SkeletonEntryPtr&) { tell(event); });
        skeleton_.onComplete(*this, [this](const SkeletonEntryPtr&) { tell("complete"); });
        skeleton_.onEnd(*this, [this](const SkeletonEntryPtr& entry, bool replaced) {
            // An animation that was replaced already has a successor; starting another would cut
            // that one off.
            if (!replaced) next();
            tell(join("end of ", entry->name));
        });
        next();
    }
    void paint(DrawList& list, Rect field) const {
        well(list, field);
        Vec2 middle{field.center().x, field.max.y - 22};
        write(list, skeleton_.current()->name, middle, {.size = 18, .color = kGold});
        std::string told;
        for (const std::string& line : told_) told += line + "\n";
        TextBlock(told, {.size = 14}).paint(list, Affine::of(field.min + Vec2{14, 0}, 0, {1, 1}));
    }

private:
    void next() {
        const auto& all = skeleton_.data()->animations;
        // Begins again after the last one; the figure needs at least one animation.
        skeleton_.set(all[number_++ % all.size()].name, false);
    }
    void tell(std::string what) {
        // The newest line stands on top and the fourth drops out.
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
        // Counted by players, not by figures, so one that cannot be loaded leaves no hole.
        Rect field = cell(static_cast<int>(players.size()), 3, 2);
        object.setPosition((Vec2{field.center().x + 50, field.min.y + 50} - screen().size() / 2) / kPixelsPerUnit);
        object.setLocalScale(1.6f);
        players.push_back(&object.add<Player>(object.add<Skeleton>(data, look)));
    }
    paint(world, [players](DrawList& list, float) {
        for (std::size_t i = 0; i < players.size(); ++i) players[i]->paint(list, cell(static_cast<int>(i), 3, 2));
    });
}

}  // namespace gallery
