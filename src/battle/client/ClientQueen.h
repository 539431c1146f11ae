#pragma once
// The queen on her castle. She idles, gives an order for each team of her side that drops in, cheers and falls.
#include <string_view>

#include "engine/pictures/Skeleton.h"
#include "names/Enumerations.h"
#include "services/VornGameObject.h"

class ClientQueen : public VornGameObject {
public:
    void created() override;
    void RefreshSpineQueen(bool isHome, MINI_MAP map);  // the looks of her land

    void PlayStandAnimation();
    void PlayOrderAnimation();
    void PlayWinAnimation(bool isLoop);
    void PlayDeathAnimation();

    engine::Skeleton& skeleton() const { return *skeleton_; }

private:
    void play(std::string_view animation, bool isLoop);

    engine::Checked<engine::Skeleton> skeleton_;
};
