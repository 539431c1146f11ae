// Processor time of the engine layer's own work. One iteration is one frame.
#include <benchmark/benchmark.h>

#include "engine/base/Text.h"
#include "engine/pictures/Particles.h"
#include "engine/pictures/Skeleton.h"
#include "engine/pictures/SpriteRenderer.h"
#include "engine/scene/Camera.h"
#include "engine/scene/TexturePages.h"
#include "engine/scene/World.h"
#include "engine/templates/Template.h"
#include "engine/templates/TemplateSource.h"

using namespace engine;

namespace {

// A figure of 20 bones, all of them swinging, with 12 pictures.
std::shared_ptr<const SkeletonData> walker() {
    // Bone i hangs on bone (i - 1) / 2, which makes a binary tree: bones 5 and 6 both hang on bone
    // 2, and bone 0 has no parent. A parent always stands before its children in the list.
    auto data = std::make_shared<SkeletonData>();
    SkeletonData::Animation walk{"walk", 0.6f, {}, {{0.3f, "step"}}};
    for (std::uint16_t i = 0; i < 20; ++i) {
        data->bones.push_back({join("bone", i), i ? (i - 1) / 2 : -1, {3, 8}});
        // Bones 8 to 19 carry pictures 0 to 11, so the number of sprites in clothes() has to stay
        // at 12 when this changes.
        if (i >= 8) data->parts.push_back({i, static_cast<std::uint16_t>(i - 8)});
        BonePose forward, back;
        forward.angle = 25;
        back.angle = -25;
        // The last key repeats the first pose, so a bone goes from 25 to -25 and back in 0.6
        // seconds and the loop closes without a jump.
        walk.tracks.push_back(
            {i, {{0, Ease::LINEAR, forward}, {0.3f, Ease::IN_OUT_CUBIC, back}, {0.6f, Ease::IN_OUT_CUBIC, forward}}});
    }
    data->animations.push_back(walk);
    return data;
}

// Every sprite is a copy of the soft spot with a size of its own. All units share the one set, as
// they share the bones.
std::shared_ptr<SpriteSet> clothes() {
    auto set = std::make_shared<SpriteSet>();
    for (int i = 0; i < 12; ++i) {
        Sprite part = softSpot();
        part.size = {20, 24};
        part.drawn = {{0, 0}, part.size};
        set->sprites.push_back(part);
    }
    return set;
}

// A battle's crowd: each unit with its shadow, health bar and a puff of dust.
void hundredUnits(benchmark::State& state) {
    World world;
    World::Use use(world);
    world.create("camera").add<Camera>();
    auto data = walker();
    auto look = clothes();
    for (int i = 0; i < 100; ++i) {
        SceneObject& unit = world.create("unit");
        unit.setPosition({world.cosmetic.real(-6, 6), world.cosmetic.real(-3, 3), 0});
        unit.add<Skeleton>(data, look).set("walk", true);
        for (const char* name : {"shadow", "bar", "health"}) {
            SceneObject& below = world.create(name, &unit);
            below.add<SpriteRenderer>(&softSpot()).size = {40, 8};
        }
        ParticleEffect dust;
        dust.loop = true;
        dust.rate = 15;
        dust.over = {{0, {}, 1}, {1, Color{}.withAlpha(0), 2}};
        world.create("dust", &unit).add<ParticleSystem>(dust);
    }
    // A second passes before the measuring, so that the dust is already in the air; at a rate of
    // 15 the first frames would otherwise have few particles to draw.
    world.run(1);
    DrawList list;
    for (auto _ : state) {
        // Moves every root a little, so no frame finds the units where they were. The camera is a
        // root too and moves along, which keeps the crowd in view.
        for (SceneObject* unit : world.roots()) unit->setX(unit->position().x + 0.001f);
        world.step();
        paintWorld(world, list);
    }
    // Both counters describe the last frame painted. A quad has four vertices, so 400 vertices are
    // 100 quads.
    state.counters["calls"] = static_cast<double>(list.batches().size());
    state.counters["quads"] = static_cast<double>(list.vertices().size() / 4);
}
BENCHMARK(hundredUnits)->Unit(benchmark::kMicrosecond);

// Unlike the units above, these sprites have no children and nobody moves them between frames.
void tenThousandSprites(benchmark::State& state) {
    World world;
    World::Use use(world);
    world.create("camera").add<Camera>();
    for (int i = 0; i < 10000; ++i) {
        SceneObject& one = world.create("one");
        one.setPosition({world.cosmetic.real(-6, 6), world.cosmetic.real(-3, 3), 0});
        one.add<SpriteRenderer>(&softSpot()).size = {8, 8};
    }
    DrawList list;
    for (auto _ : state) {
        world.step();
        paintWorld(world, list);
    }
    state.counters["calls"] = static_cast<double>(list.batches().size());
}
BENCHMARK(tenThousandSprites)->Unit(benchmark::kMicrosecond);

// From a scene of 10,000 objects that all do something to an empty one.
void clearTenThousandObjects(benchmark::State& state) {
    // Its update does nothing, so what is measured is the handling of the components and not their
    // work.
    struct Busy : Component {
        void update(float) override {}
    };
    World world;
    for (auto _ : state) {
        // Building the 10,000 objects, their first step and the call of loadScene are not timed;
        // just the step after it is.
        state.PauseTiming();
        SceneObject& field = world.create("field");
        for (int i = 0; i < 10000; ++i) {
            // Odd objects go below the field and even ones become roots, 5,000 of each, so both
            // ways of clearing are covered.
            SceneObject& one = world.create("one", i % 2 ? &field : nullptr);
            one.add<Busy>();
            tween::moveX(one, 1, 10);
        }
        world.step();
        world.loadScene("Empty");
        state.ResumeTiming();
        world.step();
    }
}
BENCHMARK(clearTenThousandObjects)->Unit(benchmark::kMillisecond);

// So many rows of a menu: a plate, a picture and a text each.
std::string rows(int count) {
    return join(
        "<canvas><group id='Rows'><image repeat='", count,
        "' size='300 60' step='0 1'><image size='40 40'/><text font='20' text='Knight {i}'/></image></group></canvas>");
}

// A menu whose widgets all stand far outside the screen.
void parkedWidgets(benchmark::State& state) {
    World world;
    World::Use use(world);
    // A row has three widgets, so 2000 gives 666 rows with 1,998 widgets. The run with 0 has no
    // rows and shows what an empty menu costs, to be subtracted from the other.
    auto source = std::make_shared<TemplateSource>("rows.xml", rows(static_cast<int>(state.range(0)) / 3));
    SceneObject& menu = Template(world, "rows", source).spawn();
    menu.child("Rows")->setLocalPosition({0, 10000, 0});
    DrawList list;
    for (auto _ : state) {
        world.step();
        paintWorld(world, list);
    }
}
BENCHMARK(parkedWidgets)->Arg(0)->Arg(2000)->Unit(benchmark::kMicrosecond);

void loadLayoutOf300Widgets(benchmark::State& state) {
    for (auto _ : state) {
        // The world is made and destroyed inside the loop, so the time includes both, besides
        // reading the template, spawning 100 rows of three widgets and the first step.
        World world;
        World::Use use(world);
        auto source = std::make_shared<TemplateSource>("rows.xml", rows(100));
        Template(world, "rows", source).spawn();
        world.step();
    }
}
BENCHMARK(loadLayoutOf300Widgets)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
