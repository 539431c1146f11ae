#pragma once
// The book button of the home tab. It shows the book that the next battle takes, or a badge while one could be chosen.
#include <string>

#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "engine/pictures/Particles.h"
#include "services/VornGameObject.h"

class TomeBookButton : public VornGameObject {
public:
    void created() override;
    void SetTrophyDisplayInfo(const engine::Sprite* book, const std::string& bonus);  // null: none is chosen
    void SetNotification(bool isShown) { TrophyNotificationCanvasGroup->setAlpha(isShown ? 1 : 0); }

    engine::Image* TrophyDisplayImg = nullptr;
    engine::TextControl* TrophyDisplayInfoTxt = nullptr;
    engine::CanvasGroup* TrophyNotificationCanvasGroup = nullptr;
    engine::ParticleSystem* TrophySelectedEffect = nullptr;
    const engine::Sprite* TrophyDisplayNotSelectedSprite = nullptr;
    std::string TomeBookNotUseText = "Books";
};
