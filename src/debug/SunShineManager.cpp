#include "debug/SunShineManager.h"

#include "engine/scene/ComponentTable.h"
#include "engine/scene/Screen.h"
#include "services/DeviceUtil.h"

using namespace engine;

namespace {
constexpr float kPeak = 0.25f;       // alpha of a ray in the middle of its way
constexpr float kTallScreen = 1.5f;  // world units that a 4:3 display shows the rays higher
}  // namespace

// ---- one set ----

void Sunshine::Initialize() {
    Random& dice = world().cosmetic;
    SunshineNumber = dice.within(3, 5);
    LIMIT_RIGHT = dice.real(0.2f, 0.6f);
    Speed = dice.real(0.025f, 0.075f);
    for (int i = 0; i < SunshineNumber; ++i) {
        SceneObject& ray = SunshinePrefab->spawn(&object());
        ray.setLocalPosition({static_cast<float>(i) * LIMIT_RIGHT / static_cast<float>(SunshineNumber), 0, 0});
        ray.setLocalScale(dice.real(0.5f, 1));
        Sunshines.push_back(ray.component<SpriteRenderer>());
    }
}

void Sunshine::UpdateSunShine(float dt) {
    const float half = LIMIT_RIGHT / 2;
    for (SpriteRenderer* ray : Sunshines) {
        const float x = ray->object().localPosition().x + Speed * dt;
        const float alpha = kPeak * (x < half ? x / half : std::max(1 - (x - half) / half, 0.0f));
        ray->setColor(ray->color().withAlpha(alpha));
        ray->object().setLocalPosition({x > LIMIT_RIGHT ? 0 : x, 0, 0});
    }
}

// ---- an arrangement ----

void SunshineGroup::Initialize() {
    for (Vec3 place : SunshinePosArray) {
        SceneObject& set = SunshinePrefab->spawn(&object());
        set.setPosition({place.x, place.y, object().position().z});
        SunshineList.push_back(set.component<Sunshine>());
        SunshineList.back()->Initialize();
    }
}

void SunshineGroup::UpdateSunShineGroup(float dt) {
    for (Sunshine* set : SunshineList) set->UpdateSunShine(dt);
}

void SunshineGroup::DeleteSunshineList() {
    for (Sunshine* set : SunshineList) set->object().destroy();
    SunshineList.clear();
}

void SunShineManager::Initialize() {
    if (SunshineGroupConfigs.empty()) return;
    const int chosen = world().cosmetic.within(0, static_cast<int>(SunshineGroupConfigs.size()) - 1);
    _SelectedGroup = SunshineGroupPrefab->spawn(&object()).component<SunshineGroup>();
    _SelectedGroup->object().setLocalPosition({});
    for (const SceneObject* place : SunshineGroupConfigs[static_cast<std::size_t>(chosen)]->SunshinePosArray)
        _SelectedGroup->SunshinePosArray.push_back(place->position());
    _SelectedGroup->Initialize();
    if (VornUtil::Is4x3Resolution(screen().pixels())) _SelectedGroup->object().setLocalPosition({0, kTallScreen, 0});
}

void SunShineManager::UpdateSunShineManager(float dt) {
    if (_SelectedGroup) _SelectedGroup->UpdateSunShineGroup(dt);
}

void SunShineManager::DeleteSunshineGroup() {
    if (_SelectedGroup) _SelectedGroup->DeleteSunshineList();
}

COMPONENT(Sunshine) { TAKES(SunshinePrefab); }
COMPONENT(SunshineGroup) { TAKES(SunshinePrefab); }
COMPONENT(SunshineGroupConfig) { NEEDS(SunshinePosArray); }
COMPONENT(SunShineManager) { TAKES(SunshineGroupPrefab, SunshineGroupConfigs); }
