#include "battle/visuals/Effects.h"

#include "engine/Resources.h"

using engine::ParticleSystem;

engine::ParticleSystem* addEffect(ClientSoldier& unit, std::string_view path, engine::Vec3 place) {
    const auto* prefab = engine::load<engine::Template>(path);
    if (!prefab) return nullptr;
    engine::SceneObject& effect = prefab->spawn(&unit.object());
    effect.setLocalPosition(place);
    return effect.find<ParticleSystem>();
}

void showOnce(ClientSoldier& unit, std::string_view path, engine::Vec3 place, float seconds) {
    ParticleSystem* effect = addEffect(unit, path, place);
    if (!effect) return;
    effect->restart();
    effect->object().destroy(seconds);
}
