/*
 * Hangs particle effects from templates on the object of a unit's skeleton, so that their places
 * are relative to it. Everything goes through addEffect(): addBodyEffect() adds a component that
 * keeps the effect at the body, and showOnce() plays it and has it destroyed after the given time.
 * Without a template the first two return null and the last shows nothing.
 */
#include "battle/visuals/Effects.h"

#include "engine/scene/Resources.h"

using engine::ParticleSystem;

namespace {
class BodyFollower : public engine::Component {
public:
    BodyFollower(ClientSoldier& unit, ParticleSystem& effect) : unit_(unit), effect_(effect) {}
    void update(float) override {
        // Only x and y follow the body; the depth stays as it was given.
        if (effect_.isPlaying()) object().setLocalPosition({unit_.bodyPlace(), object().localPosition().z});
    }

private:
    ClientSoldier& unit_;  // above it in the tree
    ParticleSystem& effect_;
};
}  // namespace

engine::ParticleSystem* addEffect(ClientSoldier& unit, std::string_view path, engine::Vec3 place) {
    const auto prefab = engine::load<engine::Template>(path);
    if (!prefab) return nullptr;
    engine::SceneObject& effect = prefab->spawn(&unit.GetSpineSkeleton().object());
    effect.setLocalPosition(place);
    return effect.find<ParticleSystem>();
}

engine::ParticleSystem* addBodyEffect(ClientSoldier& unit, std::string_view path, float depth) {
    ParticleSystem* effect = addEffect(unit, path, {0, 0, depth});
    if (effect) effect->object().add<BodyFollower>(unit, *effect);
    return effect;
}

void showOnce(ClientSoldier& unit, std::string_view path, engine::Vec3 place, float seconds) {
    ParticleSystem* effect = addEffect(unit, path, place);
    if (!effect) return;
    effect->restart();
    effect->object().destroy(seconds);
}
