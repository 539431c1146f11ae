#pragma once
// Where the units of a kingdom stand, for the question who is near. It is asked for every pair in every frame, so it is
// answered for four at a time, and without a branch that the processor could guess wrong.
#include <cstdint>
#include <cstring>
#include <limits>
#include <vector>

#include "engine/base/Vec.h"

class ServerSoldier;

class UnitPlaces {
public:
    void clear() { xs_.clear(), ys_.clear(), radii_.clear(), units_.clear(); }
    std::size_t add(ServerSoldier& unit, float radius);  // answers its index; its place is set next
    void move(std::size_t index, engine::Vec2 place) { xs_[index] = place.x, ys_[index] = place.y; }

    // Calls visit(unit, way to it) for each whose circle touches this one, in the order of adding. The visitor may not
    // ask again.
    template <class Visit>
    void touching(engine::Vec2 center, float radius, Visit visit) {
        std::uint32_t count = 0;
        for (std::uint32_t i = 0; i < xs_.size(); i += kWidth) {
            const Floats x = at(xs_, i) - center.x, y = at(ys_, i) - center.y, reach = at(radii_, i) + radius;
            const auto isNear = x * x + y * y <= reach * reach;  // -1 where it is so
#pragma GCC unroll 4
            for (std::uint32_t k = 0; k < kWidth; ++k) {
                near_[count] = i + k;
                count -= isNear[k];
            }
        }
        for (std::uint32_t k = 0; k < count; ++k) {
            const std::uint32_t i = near_[k];
            visit(*units_[i], engine::Vec2{xs_[i] - center.x, ys_[i] - center.y});
        }
    }

private:
    static constexpr std::uint32_t kWidth = 4;
    using Floats __attribute__((vector_size(kWidth * sizeof(float)))) = float;

    static Floats at(const std::vector<float>& values, std::size_t index) {
        Floats floats;
        std::memcpy(&floats, values.data() + index, sizeof floats);
        return floats;
    }

    std::vector<float> xs_, ys_, radii_;  // filled up to full groups, with places that nobody touches
    std::vector<ServerSoldier*> units_;
    std::vector<std::uint32_t> near_;  // the answer, with room for one more
};

inline std::size_t UnitPlaces::add(ServerSoldier& unit, float radius) {
    if (units_.size() == xs_.size()) {
        constexpr float kNowhere = std::numeric_limits<float>::infinity();
        for (std::vector<float>* values : {&xs_, &ys_}) values->resize(values->size() + kWidth, kNowhere);
        radii_.resize(xs_.size());
        near_.resize(xs_.size() + 1);
    }
    radii_[units_.size()] = radius;
    units_.push_back(&unit);
    return units_.size() - 1;
}
