#include "engine/pictures/Particles.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Screen.h"
#include "engine/scene/TexturePages.h"

namespace engine {

namespace {
float sizeOf(const Affine& place) { return std::sqrt(std::abs(place.determinant())); }
}  // namespace

// Steps what plays; particle systems at rest cost nothing.
class ParticleClock : public FrameSystem {
public:
    static constexpr Stage kStage = Stage::PARTICLES;

    void add(ParticleSystem& system) { awake_.push_back(&system); }
    void remove(ParticleSystem& system) { std::erase(awake_, &system); }
    void step(World&, float dt) override {
        std::erase_if(awake_, [dt](ParticleSystem* p) {
            // On a canvas they go on while the game's time stands still.
            p->awake_ = p->advance(p->isOnCanvas() ? kStep : dt);
            return !p->awake_;
        });
    }

private:
    std::vector<ParticleSystem*> awake_;
};

template <class Call>
void ParticleSystem::withThose(Below below, Call call) {
    if (below == Below::LEAVE) return call(*this);
    for (ParticleSystem* p : object().findAll<ParticleSystem>()) call(*p);
}

void ParticleSystem::play(Below below) {
    withThose(below, [](ParticleSystem& p) {
        if (p.playing_ || !p.object().isActive()) return;
        p.playing_ = true;
        p.time_ = p.owed_ = 0;
        p.wake();
    });
}

void ParticleSystem::restart(Below below) {
    clear(below);
    play(below);
}

void ParticleSystem::stop(Below below) {
    withThose(below, [](ParticleSystem& p) { p.playing_ = false; });
}

void ParticleSystem::clear(Below below) {
    withThose(below, [](ParticleSystem& p) {
        p.playing_ = false;
        p.particles_.clear();
    });
}

void ParticleSystem::created() {
    if (effect.playOnActive) play(Below::LEAVE);
}

void ParticleSystem::activated(bool active) {
    clear(Below::LEAVE);
    if (active && effect.playOnActive) play(Below::LEAVE);
}

void ParticleSystem::destroyed() {
    if (awake_) world().system<ParticleClock>().remove(*this);
}

void ParticleSystem::wake() {
    if (awake_) return;
    awake_ = true;
    world().system<ParticleClock>().add(*this);
}

bool ParticleSystem::isOnCanvas() const {
    for (const SceneObject* o = &object(); o; o = o->parent())
        if (o->rectangle()) return true;
    return false;
}

Affine ParticleSystem::space() const {
    float unit = isOnCanvas() ? 1 : 1 / kPixelsPerUnit;
    Affine pixels{unit, 0, 0, unit, 0, 0};
    return effect.local ? pixels : object().transform() * pixels;
}

bool ParticleSystem::advance(float seconds) {
    if (seconds <= 0) return true;
    Vec2 fall = effect.gravity * sizeOf(space());
    float keep = std::max(0.0f, 1 - effect.drag * seconds);
    for (Particle& p : particles_) {
        p.age += seconds;
        p.speed = (p.speed + fall * seconds) * keep;
        p.at += p.speed * seconds;
        p.angle += p.turn * seconds;
    }
    std::erase_if(particles_, [](const Particle& p) { return p.age >= p.life; });

    if (playing_) {
        float from = time_;
        time_ += seconds;
        int count = 0;
        for (const auto& burst : effect.bursts)
            if (burst.at >= from && burst.at < time_) count += burst.count;
        owed_ += effect.rate * seconds;
        auto whole = floorToInt(owed_);
        owed_ -= static_cast<float>(whole);
        emit(count + whole);
        if (time_ >= effect.duration) {
            playing_ = effect.loop;
            time_ = 0;
        }
    }
    return isPlaying();
}

void ParticleSystem::emit(int count) {
    count = std::min(count, effect.max - this->count());
    if (count <= 0) return;
    Random& random = world().cosmetic;
    auto pick = [&random](Range r) { return random.real(r.from, r.to); };
    Affine place = space();
    float scale = sizeOf(place);
    for (int i = 0; i < count; ++i) {
        Vec2 from = random.inCircle() * effect.area;
        float way = effect.direction + random.real(-0.5f, 0.5f) * effect.spread;
        Vec2 speed = Affine::of({}, way, {1, 1}).applyDirection({pick(effect.speeds), 0});
        particles_.push_back({place.apply(from), place.applyDirection(speed), 0,
                              std::max(pick(effect.lifetimes), 0.01f), pick(effect.sizes) * scale, pick(effect.angles),
                              pick(effect.turns)});
    }
}

void ParticleSystem::paint(const Painter& painter) const {
    const Sprite& sprite = effect.sprite ? *effect.sprite : softSpot();
    Affine way = effect.local ? painter.view * object().transform() : painter.view;
    float pixel = 1 / std::max(sprite.size.x, 1.0f);
    painter.list.setBlend(effect.glow ? Blend::GLOW : Blend::NORMAL);
    for (const Particle& p : particles_) {
        Color color = effect.color;
        float size = p.size * pixel;
        if (const auto& keys = effect.over; !keys.empty()) {
            float t = p.age / p.life;
            std::size_t next = 0;
            while (next < keys.size() && keys[next].t < t) ++next;
            const auto &a = keys[next ? next - 1 : 0], &b = keys[std::min(next, keys.size() - 1)];
            float between = inverseLerp(a.t, b.t, t);
            color = color * lerp(a.color, b.color, between);
            size *= lerp(a.size, b.size, between);
        }
        color.a *= painter.alpha;
        painter.list.sprite(sprite, way * Affine::of(p.at, p.angle, {size, size}), color);
    }
}

Rect ParticleSystem::worldBounds() const {
    Vec2 at = object().position().xy();
    Rect bounds{at, at};
    float margin = 0, most = 1;
    for (const auto& key : effect.over) most = std::max(most, key.size);
    for (const Particle& p : particles_) {
        bounds.include(effect.local ? object().transform().apply(p.at) : p.at);
        margin = std::max(margin, p.size * most);
    }
    return {bounds.min - Vec2{margin, margin}, bounds.max + Vec2{margin, margin}};
}

}  // namespace engine
