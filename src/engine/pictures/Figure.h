#pragma once
#include <memory>

#include "engine/pictures/SkeletonData.h"

namespace engine {

// What a path of a skeleton stands for: its bones and animations, and one of its looks.
struct Figure {
    std::shared_ptr<const SkeletonData> data;
    std::shared_ptr<const SpriteSet> look;
};

}  // namespace engine
