#pragma once
// Lines drawn over the game, for whoever looks for a fault: ranges, targets, touch areas. Each shows for one frame.
#include <vector>

#include "engine/scene/World.h"

namespace engine {

class DebugLines : public FrameSystem {
public:
    static constexpr Stage kStage = Stage::EVENTS;

    struct Line {
        Vec2 from, to;  // in the world
        Color color;
    };
    void line(Vec3 from, Vec3 to, Color color = {}) { lines_.push_back({from.xy(), to.xy(), color}); }
    void rectangle(const Rect& area, Color color = {});
    void circle(Vec3 middle, float radius, Color color = {});

    const std::vector<Line>& lines() const { return lines_; }
    void step(World&, float) override { lines_.clear(); }

private:
    std::vector<Line> lines_;
};

}  // namespace engine
