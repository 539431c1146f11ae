#pragma once
// What a summoned unit is worth, in a bubble on the info button of its summoner. A touch anywhere closes it.
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "names/CharacterSoldierKind.h"
#include "services/VornGameObject.h"

class SummonDetailInfo : public VornGameObject {
public:
    void AssignData(const CharacterSoldierKind& minion);
    void Show(const engine::SceneObject& infoButton);
    void Hide(bool isAnim);
    void OnTouchArea() { Hide(true); }

    engine::TextControl *NameTitleTxt = nullptr, *MoveSpeedTxt = nullptr, *HitPointsTxt = nullptr, *DamageTxt = nullptr,
                        *AtkSpeedTxt = nullptr;
    engine::CanvasGroup* StatePnl = nullptr;
};
