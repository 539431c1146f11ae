#pragma once
// Small pictures that fly, glow and fade: dust, sparks, splashes, confetti.
//
// An effect is data, a file below assets/ or an element of a template:
//   <particles duration="1" loop="false" sprite="effects/star" glow="true" max="50">
//     <emit rate="20"/> <burst at="0" count="8"/>
//     <shape angle="90" spread="40" radius="0.1"/>
//     <life from="0.4" to="0.8"/> <speed from="1" to="2"/> <size from="12" to="20"/> <turn from="-90" to="90"/>
//     <color t="0" value="#ffe27a" alpha="1" size="1"/> <color t="1" value="#ff8030" alpha="0" size="0.2"/>
//   </particles>
// Lengths are world units, sizes logical pixels, angles degrees, times seconds.
#include <memory>
#include <string>
#include <vector>

#include "engine/Drawable.h"
#include "engine/World.h"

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
    float angle = 90, spread = 360;  // direction of flight and how far it may differ, all together
    float radius = 0;                // of the circle in which they begin
    Range life{0.5f, 0.5f}, speed, size{16, 16}, turn, startAngle;
    Vec2 gravity;    // world units a second, every second
    float drag = 0;  // part of the speed that is lost in a second
    std::vector<Key> over;
};

enum class Below { LEAVE, WITH };  // whether the particle systems below the object do the same

class ParticleSystem : public Drawable {
public:
    ParticleEffect effect;  // its own copy: duration, loop, life and colour may be changed at any time

    void play(Below below = Below::WITH);     // goes on where it stopped
    void restart(Below below = Below::WITH);  // from time 0, without the old particles
    void stop(Below below = Below::WITH);     // nothing new; what flies plays out
    void clear(Below below = Below::WITH);    // stops, and what flies vanishes
    bool isPlaying() const { return playing_ || !particles_.empty(); }
    int count() const { return static_cast<int>(particles_.size()); }

    void activated(bool active) override;
    void paint(const Painter& painter) const override;
    Rect worldBounds() const override;
    void advance(float seconds);  // called every frame

private:
    struct Particle {
        Vec2 at, speed;
        float age, life, size, angle, turn;
    };
    void emit(int count);

    std::vector<Particle> particles_;
    float time_ = 0, owed_ = 0;
    bool playing_ = false;
};

}  // namespace engine
