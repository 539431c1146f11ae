#pragma once
// The versus screen that opens every battle: swords clash, both names slide in with what the players have to say, and
// the curtain goes. It lasts BattlePace::kVersusSeconds from the call.
#include "battle/screen/ScreenPanels.h"
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "engine/pictures/Skeleton.h"
#include "engine/scene/Rectangle.h"
#include "services/VornGameObject.h"

class GUIStartBattleManager : public VornGameObject, public IStartBattleGUI {
public:
    void Initialize(const std::string& homeName, const std::string& visitorName) override;
    void SetHomeName(const std::string& name) override;
    void SetVisitorName(const std::string& name) override;
    void SetHomeSlogan(const std::string& slogan) override;
    void SetVisitorSlogan(const std::string& slogan) override;
    void update(float updateTime) override;
    void PlayStartBattleAnim(PanelCallback onGone) override;
    void PlayStartBattleForTutorialAnim(PanelCallback onGone) override;

    engine::Image *PanelImage = nullptr, *LineBgImg = nullptr, *LeftSlideImg = nullptr, *RightSlideImg = nullptr;
    engine::Skeleton* _StartVornAnimation = nullptr;
    engine::Rectangle *HomeNamePlateImg = nullptr, *VisitorNamePlateImg = nullptr;
    engine::TextControl *HomeName = nullptr, *VisitorName = nullptr, *HomeSloganTxt = nullptr,
                        *VisitorSloganTxt = nullptr;

private:
    void PrepareStartBattleAnim();
    void strike();

    PanelCallback onGone_;
    double goesAt_ = 0;  // world time; 0 when it doesn't play, or goes

    // As they are laid out: where the pieces come to rest.
    engine::Vec2 HomeNamePlateImgOriginalPos, VisitorPlateImgOriginalPos, LineBgImgOriginalPos;
};
