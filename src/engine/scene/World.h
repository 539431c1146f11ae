#pragma once
// Everything that changes while a game runs belongs to a world: scenes, clocks, random streams, data folder, and the
// singletons and settings of the game. Two worlds in one process are two devices that know nothing of each other.
#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/DateTime.h"
#include "engine/base/Files.h"
#include "engine/base/Random.h"
#include "engine/base/Step.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Tween.h"

namespace engine {

// The places in a frame where the systems of the engine layer do their work, in this order.
enum class Stage { EVENTS, POINTERS, SKELETONS, NOTICES, PARTICLES, LAYOUT };

// What the numbers of slots count; declared here, since a name first used inside a template is its own.
struct SingletonFamily;
struct ValueFamily;

class FrameSystem {
public:
    virtual ~FrameSystem() = default;
    virtual void step(World& world, float dt) = 0;
};

class World {
public:
    struct Options {
        std::uint64_t seed = 1;
        files::Path dataFolder;  // empty: a fresh one that goes with the world
    };
    World();
    explicit World(Options options);
    ~World();
    World(const World&) = delete;
    World& operator=(const World&) = delete;

    // The world that the running code belongs to. step() sees to it; code outside a step holds a Use.
    static World& current();
    static bool hasCurrent();
    class Use {
    public:
        explicit Use(World& world);
        ~Use();
        Use(const Use&) = delete;
        Use& operator=(const Use&) = delete;

    private:
        World* before_;
    };

    // ---- frame ----
    void step();              // one frame of kStep seconds
    void run(float seconds);  // as many steps
    std::uint64_t frame() const { return frame_; }
    double time() const { return time_; }  // seconds of game time
    double unscaledTime() const { return unscaledTime_; }
    float deltaTime() const { return deltaTime_; }  // of this frame, scaled
    float timeScale() const { return nextTimeScale_; }
    void setTimeScale(float scale) { nextTimeScale_ = scale; }  // valid from the next frame

    // ---- objects ----
    SceneObject& create(std::string name, SceneObject* parent = nullptr);
    const std::vector<SceneObject*>& roots() const { return roots_; }
    Checked<SceneObject> find(std::string_view name) const;  // active ones only, in all loaded scenes
    template <class T>
    std::vector<T*> findAll() const {  // active ones only
        std::vector<T*> found;
        for (SceneObject* root : roots_)
            for (T* match : root->findAll<T>())
                if (dynamic_cast<Component*>(match)->object().isActive()) found.push_back(match);
        return found;
    }
    // While one of these lives, creation hooks wait until the whole tree is built, filled and bound. A tree that is
    // only there to be read never gets any hook.
    class Building {
    public:
        explicit Building(World& world, bool forReading = false);
        ~Building();
        Building(const Building&) = delete;
        Building& operator=(const Building&) = delete;

    private:
        World& world_;
        bool forReading_;
        std::vector<Component*> added_;
        std::vector<Component*>* outer_;
    };

    // ---- scenes ----
    // Asks for another scene; it comes at the end of this frame, and the newest request wins.
    void loadScene(std::string name) { wantedScene_ = std::move(name); }
    const std::string& sceneName() const { return sceneName_; }
    // Who builds a scene of that name, and who lets go of what the old one used.
    void setSceneBuilder(std::function<void(World&, const std::string&)> builder) {
        sceneBuilder_ = std::move(builder);
    }
    void setReleaseUnused(std::function<void(World&)> release) { releaseUnused_ = std::move(release); }

    // ---- services ----
    TweenSystem& tweens() { return tweens_; }
    Clock& clock() { return clock_; }
    const files::Path& dataFolder() const { return dataFolder_; }
    bool isTemporary() const { return ownFolder_ != nullptr; }  // its data goes with it
    std::uint64_t seed() const { return seed_; }
    void reseed(std::uint64_t seed);  // chance goes on as in a new world of that seed
    Random sim, pace, cosmetic;       // the battle's decisions | delays that feed back into it | looks alone

    // A part of the engine layer, made when it is first asked for.
    template <class T>
    T& system() {
        std::size_t number = typeNumber<FrameSystem, T>();
        if (!systemSlot(number)) addSystem(number, T::kStage, std::make_unique<T>());
        return *static_cast<T*>(systemSlot(number));
    }

    // The same for a part that has no work of its own in a frame.
    template <class T>
    T& part() {
        std::size_t number = typeNumber<ValueFamily, T>();
        if (!valueSlot(number)) {
            std::shared_ptr<T> made;
            if constexpr (std::is_constructible_v<T, World&>)
                made = std::make_shared<T>(*this);
            else
                made = std::make_shared<T>();
            valueSlot(number) = std::move(made);  // a new look-up: making it may have made other parts
        }
        return *static_cast<T*>(valueSlot(number).get());
    }

    // From any thread: runs once, at the beginning of the next frame.
    void post(std::function<void()> call);
    // The application went to the background, or came back.
    void setPaused(bool paused);

    // Slots behind Singleton<T> and WorldValue<T>.
    void*& singletonSlot(std::size_t number);
    std::shared_ptr<void>& valueSlot(std::size_t number);

    template <class Family, class T>
    static std::size_t typeNumber() {
        static const std::size_t number = nextNumber<Family>();
        return number;
    }
    template <class Family>
    static std::size_t nextNumber() {
        static std::atomic<std::size_t> next{0};
        return next++;
    }

private:
    friend class Component;
    friend class SceneObject;

    RoutineHandle startRoutine(Component& owner, Routine routine);
    void endRoutines(Component& owner);
    void runRoutines(bool atEndOfFrame);
    void componentAdded(Component& component);
    void callCreated(Component& component);
    void removeLater(Component& component);
    void destroyLater(SceneObject& object, float delay);
    void runStage(Stage stage);
    void runPosted();
    void runStartHooks();
    void runUpdates();
    void removeDead();
    void callDestroyed(SceneObject& object);
    void callDestroyed(Component& component);
    void takeOff(Component& component);  // from its object
    void takeOut(SceneObject& object);   // from the store
    void changeScene();
    void destroyAll(bool keptToo);
    FrameSystem*& systemSlot(std::size_t number);
    void addSystem(std::size_t number, Stage stage, std::unique_ptr<FrameSystem> system);

    std::vector<std::unique_ptr<SceneObject>> objects_;
    std::vector<SceneObject*> roots_;
    std::vector<Component*> updates_;  // in the order of creation; null where one is gone
    std::vector<Component*> toStart_;
    std::vector<SceneObject*> dying_;
    std::vector<Component*> dyingComponents_;
    std::vector<std::unique_ptr<SceneObject>> goneObjects_;  // destroyed, and freed at the end of the flush
    std::vector<std::unique_ptr<Component>> goneComponents_;
    std::vector<std::unique_ptr<RoutineTask>> routines_;  // in the order of their start
    std::vector<Component*>* building_ = nullptr;

    std::uint64_t frame_ = 0;
    double time_ = 0, unscaledTime_ = 0;
    float deltaTime_ = kStep, timeScale_ = 1, nextTimeScale_ = 1;
    std::uint64_t seed_;

    std::string sceneName_, wantedScene_;
    std::function<void(World&, const std::string&)> sceneBuilder_;
    std::function<void(World&)> releaseUnused_;

    TweenSystem tweens_;
    Clock clock_;
    std::unique_ptr<files::TemporaryFolder> ownFolder_;
    files::Path dataFolder_;
    std::vector<FrameSystem*> systemSlots_;
    std::vector<std::pair<Stage, std::unique_ptr<FrameSystem>>> systems_;
    std::vector<void*> singletons_;
    std::vector<std::shared_ptr<void>> values_;
    std::mutex postMutex_;
    std::vector<std::function<void()>> posted_;
};

// The one object of a class in the current world: static inline Singleton<AudioController> Instance;
// As a pointer it may be null; to use it without one throws.
template <class T>
class Singleton {
public:
    T* get() const { return static_cast<T*>(slot()); }
    T* operator->() const { return existing(get()); }
    T& operator*() const { return *existing(get()); }
    operator T*() const { return get(); }
    Singleton& operator=(T* object) {
        slot() = object;
        return *this;
    }

private:
    static void*& slot() { return World::current().singletonSlot(World::typeNumber<SingletonFamily, T>()); }
};

// A changing static of the game, with its own copy in every world:
//   static inline WorldValue<int> REPLAY_BATTLE_ID{0};
template <class T>
class WorldValue {
public:
    WorldValue(T initial = T()) : initial_(std::move(initial)), number_(World::nextNumber<ValueFamily>()) {}
    WorldValue(const WorldValue&) = delete;

    T& get() const {
        std::shared_ptr<void>& slot = World::current().valueSlot(number_);
        if (!slot) slot = std::make_shared<T>(initial_);
        return *static_cast<T*>(slot.get());
    }
    operator T&() const { return get(); }
    T* operator->() const { return &get(); }
    WorldValue& operator=(T value) {
        get() = std::move(value);
        return *this;
    }

private:
    T initial_;
    std::size_t number_;
};
}  // namespace engine
