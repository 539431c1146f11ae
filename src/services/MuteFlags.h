#pragma once
// What the player has silenced. Audio asks whenever a sound starts; the player's profile answers.
#include "engine/scene/World.h"

class IMuteFlags {
public:
    static inline engine::Singleton<IMuteFlags> Instance;  // none: nothing is silenced
    virtual ~IMuteFlags() = default;
    virtual bool isSoundMute() const = 0;
    virtual bool isMusicMute() const = 0;
};
