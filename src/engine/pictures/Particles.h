#pragma once
// Small pictures that fly, glow and fade: dust, sparks, splashes, confetti.
//
// An effect is an element of a template, with an attribute for every field of ParticleEffect; one number for a range
// has no spread. Lengths are logical pixels, in the world too; angles are degrees, times seconds.
//   <particles duration="1" sprite="effects/star" glow="true" bursts="0 8; 0.2 4" direction="90" spread="40"
//              lifetimes="0.4 0.8" speeds="100 200" sizes="12 20" gravity="0 -300" over="0 #ffe27a 1; 1 #ff803000
//              0.2"/>
#include <vector>

#include "engine/scene/Drawable.h"
#include "engine/scene/World.h"

namespace engine {

struct Range {
    float from = 0, to = 0;
};

struct ParticleEffect {
    struct Burst {
        float at = 0;
        int count = 0;
    };
    struct Key {
        float t = 0;  // of the particle's life, 0 to 1
        Color color;
        float size = 1;  // times its size at the start
    };
    float duration = 1;  // of one run
    bool loop = false;
    bool playOnActive = true;  // starts whenever the object becomes active
    bool glow = false;         // adds light instead of covering
    bool local = false;        // particles follow the object
    int max = 100;
    const Sprite* sprite = nullptr;  // none: a soft round spot
    Color color;                     // at the start

    float rate = 0;  // a second
    std::vector<Burst> bursts;
    float direction = 90, spread = 360;  // of flight, and how far it may differ, both sides together
    Vec2 area;                           // half the width and height of the ellipse in which they begin
    Range lifetimes{0.5f, 0.5f}, speeds, sizes{16, 16}, angles, turns;
    Vec2 gravity;           // change of speed in a second
    float drag = 0;         // part of the speed that is lost in a second
    std::vector<Key> over;  // colour and size over life, by t
};

enum class Below { LEAVE, WITH };  // whether the particle systems below the object do the same

class ParticleSystem : public Drawable {
public:
    ParticleSystem() = default;
    explicit ParticleSystem(ParticleEffect effect) : effect(std::move(effect)) {}

    ParticleEffect effect;  // its own copy: duration, loop, life and colour may be changed at any time

    void play(Below below = Below::WITH);     // a new run, unless one is on
    void restart(Below below = Below::WITH);  // from time 0, without the old particles
    void stop(Below below = Below::WITH);     // nothing new; what flies plays out
    void clear(Below below = Below::WITH);    // stops, and what flies vanishes
    bool isPlaying() const { return playing_ || !particles_.empty(); }
    int count() const { return static_cast<int>(particles_.size()); }

    void created() override;
    void activated(bool active) override;
    void destroyed() override;
    void paint(const Painter& painter) const override;
    Rect worldBounds() const override;
    bool reaches(const Rect& area) const override { return !particles_.empty() && Drawable::reaches(area); }

private:
    friend class ParticleClock;
    struct Particle {
        Vec2 at, speed;  // in the object's space if they follow it, else in the world's
        float age, life, size, angle, turn;
    };
    template <class Call>
    void withThose(Below below, Call call);
    void wake();
    bool advance(float seconds);  // false when there is nothing left to do
    void emit(int count);
    bool isOnCanvas() const;
    Affine space() const;  // leads from pixels around the object to where the particles fly

    std::vector<Particle> particles_;
    float time_ = 0, owed_ = 0;
    bool playing_ = false;  // emitting
    bool awake_ = false;    // known to the clock
};

}  // namespace engine
