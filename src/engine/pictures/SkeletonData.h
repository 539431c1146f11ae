#pragma once
// Bones and animations of one drawing, shared by all that move with them: the rig of its family (assets/rigs/) laid
// over its own joints, with attacks stretched to its own times. Looks of a drawing share this and differ in sprites.
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Ease.h"
#include "engine/base/Vec.h"
#include "engine/pictures/SpriteSet.h"

namespace engine {

// What a bone adds to its place in the drawing: degrees against the clock, logical pixels forward and up.
struct BonePose {
    float angle = 0;
    Vec2 move, scale{1, 1};
    float alpha = 1;
};

struct SkeletonData {
    struct Bone {
        std::string name;
        int parent = -1;        // stands before it in the list; the first bone, "root", is the foot
        Vec2 place;             // from the parent's joint, logical pixels, y up
        bool isHidden = false;  // but in animations that move it
    };
    struct Part {  // in drawing order
        std::uint16_t bone, sprite;
        bool isShadow = false;  // lies on the ground: the flash of a hit leaves it alone
    };
    struct Key {
        float time;  // seconds
        Ease ease;   // how it is reached from the key before
        BonePose pose;
    };
    struct Track {
        std::uint16_t bone;
        std::vector<Key> keys;  // by time, never empty
    };
    struct Event {
        float time;
        std::string name;
    };
    struct Animation {
        std::string name;
        float seconds = 0;
        std::vector<Track> tracks;
        std::vector<Event> events;  // by time
    };

    std::vector<Bone> bones;
    std::vector<Part> parts;
    std::vector<Animation> animations;

    int bone(std::string_view name) const;  // the first of that name, or -1
    const Animation* animation(std::string_view name) const;
};

// The times that a rig's fitting animations are stretched to, in seconds. Who never rises has no time for it.
struct SkeletonTimes {
    float attack = 1, hit = 0.5f, raise = 1;
};

// Null when the rig is missing or broken or does not fit the drawing; one line then names the file and the reason.
std::shared_ptr<const SkeletonData> loadSkeletonData(std::string_view rig, const SpriteSet& drawing,
                                                     SkeletonTimes times = {});

}  // namespace engine
