#pragma once
// Tells the player, in every scene, that what he wins now cannot be saved, for as long as that is so.
#include "engine/controls/CanvasGroup.h"
#include "services/VornGameObject.h"

class SaveNotice : public VornGameObject {
public:
    void created() override;
    void update(float) override;

    engine::CanvasGroup* Notice = nullptr;
};
