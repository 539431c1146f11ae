#pragma once
// Two places for stars on each side: the first is won with the other side's wall, the main one with its castle. A star
// that is won shows itself large under the winner's name and then flies to its place.
#include "battle/screen/ScreenPanels.h"
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "engine/pictures/Particles.h"
#include "services/VornGameObject.h"

class GUIStarController : public VornGameObject, public IStarController {
public:
    void created() override;
    void Reset() override;
    void SetHomePlayerName(const std::string& name) override;
    void SetEnemyPlayerName(const std::string& name) override;
    void PlayHomeGettingStarAnim(bool isMain) override;
    void PlayVisitorGettingStarAnim(bool isMain) override;
    void FadeOutGUIWhenEndBattle(float time) override;

    engine::CanvasGroup *GettingHomeStarPanel = nullptr, *GettingVisitorStarPanel = nullptr;
    engine::Image *GettingHomeMainStarCore = nullptr, *GettingHomeFirstStarCore = nullptr,
                  *GettingVisitorMainStarCore = nullptr, *GettingVisitorFirstStarCore = nullptr;
    engine::TextControl *GettingHomePlayerNameTxt = nullptr, *GettingVisitorPlayerNameTxt = nullptr;
    engine::CanvasGroup *CurrentHomeCG = nullptr, *CurrentVisitorCG = nullptr;
    engine::Image *CurrentHomeMainStarCore = nullptr, *CurrentHomeFirstStarCore = nullptr,
                  *CurrentVisitorMainStarCore = nullptr, *CurrentVisitorFirstStarCore = nullptr;
    engine::ParticleSystem *CurrentHomeMainStarCoreParticle = nullptr, *CurrentHomeFirstStarCoreParticle = nullptr,
                           *CurrentVisitorMainStarCoreParticle = nullptr,
                           *CurrentVisitorFirstStarCoreParticle = nullptr;

private:
    void PlayGetStarAnim(engine::CanvasGroup& starPanel, engine::Image& gettingStar, engine::Image& currentStar,
                         engine::ParticleSystem& gettingEffect);
    void stopGlows();
};
