#pragma once
// Tells the player, in every scene, that what he wins now cannot be saved, for as long as that is so. Where it is the
// browser that keeps nothing, once is enough: he can do little about it.
#include "engine/controls/CanvasGroup.h"
#include "services/VornGameObject.h"

class SaveNotice : public VornGameObject {
public:
    void created() override;
    void update(float) override;

    engine::CanvasGroup *Notice = nullptr, *BrowserNotice = nullptr;

private:
    float browserSeconds_ = 10;  // for which the second one is still to be seen
};
