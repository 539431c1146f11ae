#pragma once
// Sets of sun rays that glide over the field, brighten and fade. The battle's own sunshine is an effect of its weather.
#include "engine/pictures/SpriteRenderer.h"
#include "engine/templates/Template.h"
#include "services/VornGameObject.h"

// One set: 3 to 5 rays on a short way to the right, over and over.
class Sunshine : public VornGameObject {
public:
    void Initialize();
    void UpdateSunShine(float dt);

    engine::Checked<const engine::Template> SunshinePrefab;  // a ray
    int SunshineNumber = 0;
    float LIMIT_RIGHT = 0, Speed = 0;  // the end of the way, and units of it a second
    std::vector<engine::Checked<engine::SpriteRenderer>> Sunshines;
};

class SunshineGroup : public VornGameObject {
public:
    void Initialize();
    void UpdateSunShineGroup(float dt);
    void DeleteSunshineList();

    engine::Checked<const engine::Template> SunshinePrefab;  // a set
    std::vector<engine::Vec3> SunshinePosArray;              // in the world
    std::vector<engine::Checked<Sunshine>> SunshineList;
};

// An arrangement to choose from: an object for the place of each set.
class SunshineGroupConfig : public engine::Component {
public:
    std::vector<engine::SceneObject*> SunshinePosArray;
};

class SunShineManager : public VornGameObject {
public:
    void Initialize();  // chooses an arrangement by chance
    void UpdateSunShineManager(float dt);
    void DeleteSunshineGroup();

    engine::Checked<const engine::Template> SunshineGroupPrefab;
    std::vector<SunshineGroupConfig*> SunshineGroupConfigs;
    SunshineGroup* selected() const { return _SelectedGroup; }

private:
    engine::Checked<SunshineGroup> _SelectedGroup;
};
