/*
 * Steps a game world through its frames and keeps its objects from creation to removal. step()
 * drives the rest in a fixed order, walking lists of components, routines and systems. Hooks may
 * add to these lists during a walk, so the walks go by index and entries are erased only
 * afterwards. Removal, too, is only marked until removeDead() runs the destruction hooks, purges
 * the lists and frees the memory.
 */
#include "engine/scene/World.h"

#include <algorithm>
#include <utility>

#include "engine/base/Log.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Rectangle.h"

namespace engine {

namespace {
thread_local World* currentWorld = nullptr;
constexpr std::size_t kNoSlot = std::numeric_limits<std::size_t>::max();  // of an object that is gone from the store

// Takes its arguments by value, since they must live in the coroutine while it waits; references
// could outlast what they name.
Routine callAfter(float delay, std::function<void()> call) {
    co_await seconds(delay);
    call();
}
}  // namespace

// ---- life of a world ----

World::World() : World(Options{}) {}

World::World(Options options) : dataFolder_(std::move(options.dataFolder)) {
    reseed(options.seed);
    if (dataFolder_.empty()) {
        ownFolder_ = std::make_unique<files::TemporaryFolder>();
        dataFolder_ = ownFolder_->path() / "data";  // with room beside it for what is no game data
    }
    if (!files::makeFolder(dataFolder_)) log::error("Nothing can be saved: there is no folder ", dataFolder_.string());
    if (!currentWorld) currentWorld = this;
}

void World::reseed(std::uint64_t seed) {
    seed_ = seed;
    sim.reseed(seed);
    pace.reseed(seed + 1);
    cosmetic.reseed(seed + 2);
}

World::~World() {
    {
        Use use(*this);
        // Kept roots go second, so the hooks of the others still find them. It all happens inside
        // the Use, for hooks and destructors that ask for the current world.
        destroyAll(false);
        destroyAll(true);
        routines_.clear();
        systems_.clear();
        values_.clear();
    }
    // After the block, because the end of the Use puts the former pointer back, which may be this
    // very world.
    if (currentWorld == this) currentWorld = nullptr;
}

World& World::current() { return *existing(currentWorld); }

bool World::hasCurrent() { return currentWorld != nullptr; }

World::Use::Use(World& world) : before_(std::exchange(currentWorld, &world)) {}
World::Use::~Use() { currentWorld = before_; }

// ---- frame ----

// The order of everything that happens in a frame. Drawing comes after it and changes nothing.
void World::step() {
    Use use(*this);
    // Fixed for the whole frame. At a scale of 0.5, time_ gains half a kStep and unscaledTime_ a
    // whole one.
    timeScale_ = nextTimeScale_;
    deltaTime_ = kStep * timeScale_;
    ++frame_;
    time_ += deltaTime_;
    unscaledTime_ += kStep;

    runPosted();
    runStage(Stage::EVENTS);
    runStage(Stage::POINTERS);
    // Before the updates, so what a posted call has made can start and update in this same frame.
    // What an update makes is skipped by runUpdates() until its start hook has had its turn.
    runStartHooks();
    runUpdates();
    runRoutines(false);
    tweens_.step(deltaTime_, kStep);
    runStage(Stage::SKELETONS);
    runStage(Stage::NOTICES);
    runStage(Stage::PARTICLES);
    runStage(Stage::LAYOUT);
    runRoutines(true);
    removeDead();
    changeScene();
}

void World::run(float seconds) {
    for (int i = roundToInt(seconds / kStep); i > 0; --i) step();
}

void World::runStage(Stage stage) {
    for (std::size_t i = 0; i < systems_.size(); ++i) {
        if (systems_[i].first != stage) continue;
        // A step may ask for a system not made yet, which can move the entries of systems_; the
        // system itself stays where it is, so the plain pointer holds.
        FrameSystem* system = systems_[i].second.get();
        guarded([&] { system->step(*this, deltaTime_); }, "frame");
    }
}

void World::runPosted() {
    std::vector<std::function<void()>> calls;
    {
        std::lock_guard lock(postMutex_);
        // Swapped out so that the calls run without the lock: one that posts again would otherwise
        // block on it.
        calls.swap(posted_);
    }
    for (auto& call : calls) guarded(call, "posted call");
}

void World::post(std::function<void()> call) {
    std::lock_guard lock(postMutex_);
    posted_.push_back(std::move(call));
}

void World::runStartHooks() {
    for (std::size_t i = 0; i < toStart_.size(); ++i) {
        Component* c = toStart_[i];
        if (!c || !c->object().isActive()) continue;  // an inactive one is asked again next frame
        // Struck off and marked before the hook runs, so a hook that fails is not tried again.
        toStart_[i] = nullptr;
        c->started_ = true;
        guarded([&] { c->started(); }, "start of ", c->object().name());
    }
    std::erase(toStart_, nullptr);
}

void World::runUpdates() {
    for (std::size_t i = 0; i < updates_.size(); ++i) {
        Component* c = updates_[i];
        if (!c || !c->started_ || !c->enabled_ || !c->object().isActive()) continue;
        guarded([&] { c->update(deltaTime_); }, "update of ", c->object().name());
    }
    std::erase(updates_, nullptr);
}

void World::setPaused(bool paused) {
    Use use(*this);
    for (std::size_t i = 0; i < objects_.size(); ++i)
        for (std::size_t k = 0; objects_[i]->isActive() && k < objects_[i]->components_.size(); ++k) {
            Component& c = *objects_[i]->components_[k];
            if (c.hooks_ & detail::kPaused) guarded([&] { c.paused(paused); }, "pause notice of ", c.object().name());
        }
}

// ---- routines ----

RoutineHandle Component::start(Routine routine) { return world().startRoutine(*this, std::move(routine)); }

RoutineHandle Component::startDelayed(float seconds, std::function<void()> call) {
    return start(callAfter(seconds, std::move(call)));
}

World& Component::world() const { return object_->world(); }

RoutineHandle World::startRoutine(Component& owner, Routine routine) {
    if (!owner.object().isActive() || owner.dying_) return {};
    RoutineTask* task = routines_.emplace_back(std::make_unique<RoutineTask>(owner, *this, std::move(routine))).get();
    RoutineHandle handle(task);
    // Set before the first stretch of the routine, which runs right here: if that ends its owner's
    // routines, endRoutines() would pass over this one without the flag.
    owner.hasRoutines_ = true;
    task->resume();
    return handle;
}

void World::endRoutines(Component& owner) {
    // The flag spares owners without routines the walk. Stopped tasks stay listed until they are
    // erased elsewhere, since this may be called in the middle of runRoutines().
    if (!std::exchange(owner.hasRoutines_, false)) return;
    for (std::size_t i = 0; i < routines_.size(); ++i)
        if (&routines_[i]->owner() == &owner && !routines_[i]->isOver()) routines_[i]->stop();
}

void World::runRoutines(bool atEndOfFrame) {
    for (std::size_t i = 0; i < routines_.size(); ++i) {
        RoutineTask* task = routines_[i].get();
        const auto goOn = [&] {
            if (task->isDue(atEndOfFrame)) task->resume();
        };
        // Only the condition it waits for fails here.
        if (!guarded(goOn, "routine of ", task->owner().object().name())) task->stop();
    }
    std::erase_if(routines_, [](const auto& task) { return task->isOver(); });
}

// ---- making objects ----

SceneObject& World::create(std::string name, SceneObject* parent) {
    auto& object = *objects_.emplace_back(new SceneObject(*this, std::move(name)));
    object.slot_ = objects_.size() - 1;
    object.parent_ = parent;
    object.siblings().push_back(&object);
    object.active_ = !parent || parent->active_;
    return object;
}

World::Building::Building(World& world, bool forReading)
    : world_(world), forReading_(forReading), outer_(std::exchange(world.building_, &added_)) {}

World::Building::~Building() {
    world_.building_ = nullptr;  // hooks that build something themselves do it at once
    for (std::size_t i = 0; i < added_.size(); ++i) {
        // Already marked gone, a component that was only read gets no destruction hook from
        // callDestroyed() either.
        if (forReading_)
            added_[i]->gone_ = true;
        else
            world_.callCreated(*added_[i]);
    }
    world_.building_ = outer_;
}

void World::componentAdded(Component& component) {
    if (building_)
        building_->push_back(&component);
    else
        callCreated(component);
}

void World::callCreated(Component& component) {
    if (component.hooks_ & detail::kUpdate) updates_.push_back(&component);
    // A component with only an update hook is listed too, since runUpdates() passes over whatever
    // has not been started.
    if (component.hooks_ & (detail::kStarted | detail::kUpdate)) toStart_.push_back(&component);
    guarded([&] { component.created(); }, "creation of ", component.object().name());
}

Checked<SceneObject> World::find(std::string_view name) const {
    // Depth first, so a match deep below the first root comes before the second root itself. An
    // inactive object hides all below it.
    auto search = [&](auto& self, const std::vector<SceneObject*>& level) -> SceneObject* {
        for (SceneObject* o : level) {
            if (!o->active_) continue;
            if (o->name_ == name) return o;
            if (SceneObject* found = self(self, o->children_)) return found;
        }
        return nullptr;
    };
    return search(search, roots_);
}

// ---- removing them ----

void World::destroyLater(SceneObject& object, float delay) {
    double end = time_ + std::max(delay, 0.0f);
    // The earliest end wins. At time 10, a delay of 5 sets the end to 15, one of 2 brings it
    // forward to 12, and one of 8 then changes nothing. Infinity stands for no end yet, so the
    // object is listed just once.
    if (end >= object.endsAt_) return;
    if (object.endsAt_ == std::numeric_limits<double>::infinity()) dying_.push_back(&object);
    object.endsAt_ = end;
}

void World::removeLater(Component& component) {
    if (!std::exchange(component.dying_, true)) dyingComponents_.push_back(&component);
}

// Destruction hooks may ask for more to go; that still goes here. Memory stays until all hooks have run and no list
// names it any more, so that clearing a large scene takes one walk through the lists.
void World::removeDead() {
    if (dying_.empty() && dyingComponents_.empty()) return;
    // time_ is a sum of many steps and may come out a hair low; an end of 2.0 counts as reached at
    // 1.999995.
    constexpr double kAlmost = 1e-5;
    // Goes round until no object was due, so that components given up by the hooks of the last
    // objects are still taken off.
    for (bool more = true; more;) {
        more = false;
        for (std::size_t i = 0; i < dyingComponents_.size(); ++i) {
            Component& c = *dyingComponents_[i];
            endRoutines(c);
            callDestroyed(c);
            takeOff(c);
        }
        dyingComponents_.clear();
        for (std::size_t i = 0; i < dying_.size(); ++i) {
            SceneObject& object = *dying_[i];
            // Without a slot it went with its parent, and only its memory is left. One whose end
            // is still to come stays listed for a later frame.
            if (object.slot_ == kNoSlot || object.endsAt_ > time_ + kAlmost) continue;
            more = true;
            callDestroyed(object);
            std::erase(object.siblings(), &object);
            takeOut(object);
        }
    }
    if (goneObjects_.empty() && goneComponents_.empty()) return;
    auto isGone = [](const Component* c) { return !c || c->gone_; };
    // The lists are purged before anything is freed, since the tests read the flags of the very
    // components that go.
    std::erase_if(updates_, isGone);
    std::erase_if(toStart_, isGone);
    std::erase_if(routines_, [](const auto& task) { return task->owner().gone_; });
    std::erase_if(dying_, [](const SceneObject* object) { return object->slot_ == kNoSlot; });
    goneComponents_.clear();
    goneObjects_.clear();
}

void World::callDestroyed(SceneObject& object) {
    // Shared by all calls of callBelow, so each child gets one turn, and one added by a
    // component's hook is taken up where the count stopped.
    std::size_t child = 0;
    auto callBelow = [&] {
        while (child < object.children_.size()) callDestroyed(*object.children_[child++]);
    };
    callBelow();
    object.endRoutines();
    for (std::size_t i = 0; i < object.components_.size(); ++i) {
        callDestroyed(*object.components_[i]);
        callBelow();  // a hook may have hung something on the object
    }
}

// The hook runs once, even if the component was to be removed by itself and its object goes too.
// With dying_ set, startRoutine() refuses it and removeLater() ignores it.
void World::callDestroyed(Component& component) {
    component.dying_ = true;
    if (!std::exchange(component.gone_, true))
        guarded([&] { component.destroyed(); }, "destruction of ", component.object().name());
}

void World::takeOff(Component& component) {
    SceneObject& object = component.object();
    if (object.rectangle_ == &component) object.rectangle_ = nullptr;
    if (object.drawable_ == &component) object.drawable_ = nullptr;
    component.endReferences();
    auto held = std::find_if(object.components_.begin(), object.components_.end(),
                             [&](const auto& c) { return c.get() == &component; });
    // Set aside, not freed: updates_, toStart_ and routines_ may still point to it.
    goneComponents_.push_back(std::move(*held));
    object.components_.erase(held);
}

// With all that hangs below it.
void World::takeOut(SceneObject& object) {
    for (SceneObject* child : object.children_) takeOut(*child);
    for (const auto& c : object.components_) c->endReferences();
    object.endReferences();
    std::size_t slot = std::exchange(object.slot_, kNoSlot);
    goneObjects_.push_back(std::move(objects_[slot]));
    // The last object fills the gap. With five in the store and slot 1 taken out, the one from
    // slot 4 moves to 1 and its slot_ follows, so objects_ does not keep the order of creation.
    if (slot + 1 != objects_.size()) {
        objects_[slot] = std::move(objects_.back());
        objects_[slot]->slot_ = slot;
    }
    objects_.pop_back();
}

void World::destroyAll(bool keptToo) {
    for (std::size_t i = 0; i < roots_.size(); ++i)
        if (keptToo || !roots_[i]->kept_) destroyLater(*roots_[i], 0);
    removeDead();
}

// ---- scenes ----

void World::changeScene() {
    while (!wantedScene_.empty()) {  // a scene whose start hooks ask for another is never shown
        // Emptied before anything is built, so that a request made by the new scene is seen as a
        // new one and brings another round.
        sceneName_ = std::exchange(wantedScene_, {});
        destroyAll(false);
        if (releaseUnused_) releaseUnused_(*this);
        if (sceneBuilder_) {
            // Its end runs the creation hooks, once the whole scene stands and before the start
            // hooks below.
            Building building(*this);
            sceneBuilder_(*this, sceneName_);
        }
        // The stages of this frame are over, so start and layout are made up for here, before the
        // scene is drawn.
        runStartHooks();
        runStage(Stage::LAYOUT);
    }
}

// ---- slots ----

namespace {
// Type numbers are counted for the whole process, so a world may meet one far beyond its vector;
// new slots are null. The reference holds only until the vector grows again.
template <class T>
T& slotOf(std::vector<T>& slots, std::size_t number) {
    if (number >= slots.size()) slots.resize(number + 1);
    return slots[number];
}
}  // namespace

void*& World::singletonSlot(std::size_t number) { return slotOf(singletons_, number); }
std::shared_ptr<void>& World::valueSlot(std::size_t number) { return slotOf(values_, number); }
FrameSystem*& World::systemSlot(std::size_t number) { return slotOf(systemSlots_, number); }

void World::addSystem(std::size_t number, Stage stage, std::unique_ptr<FrameSystem> system) {
    systemSlot(number) = system.get();
    systems_.emplace_back(stage, std::move(system));
}

}  // namespace engine
