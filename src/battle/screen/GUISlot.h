#pragma once
// One card of a battle. It shows what its unit costs and how far the stamina is from it; on the own side a finger takes
// its face up and carries it towards the field, where the team takes over (SpawnController, which follows the finger).
//
// The opponent's cards lie covered until he has used them.
#include "engine/controls/Image.h"
#include "engine/controls/Input.h"
#include "engine/controls/TextControl.h"
#include "engine/scene/Rectangle.h"
#include "names/CharacterSoldierKind.h"
#include "services/VornGameObject.h"

class GUISlot : public VornGameObject, public engine::PointerDownHandler {
public:
    void Initialize(const CharacterSoldierKind& kind, int cost, bool isEnemy);
    void UpdateSlot(float currentStamina);
    void OnPointerDown(const engine::PointerEvent& event) override;
    void SetCost(int cost);
    void ShowCard();  // takes the cover away
    // The face under the finger; `isWaiting` while the team hangs on another one.
    void follow(engine::Vec2 finger, bool isWaiting);
    void returnFace();
    void Reset();   // puts the face back at once
    void refuse();  // too dear

    CharacterSoldierKind Kind;
    int Cost = 0;
    bool IsShowed = true;

    engine::Rectangle* ContentPnl = nullptr;  // the face
    engine::Image* ActiveImage = nullptr;
    engine::Image* DisableImage = nullptr;  // the veil that sinks as the stamina rises
    engine::Image* PossibleDeployImg = nullptr;
    engine::Image* HiddeImg = nullptr;
    engine::TextControl* CostTxt = nullptr;
    engine::SceneObject* TutHighlight = nullptr;
    float CostFontSizeBig = 24;  // in the smaller row of the opponent

private:
    void showCharge(float part);  // of the cost, 0 to 1
    void becomeReady();
    void becomePoor();
    void PlayPossibleDeployImgAnim();
    void lift(bool isUp);

    bool IsEnemySlot = false, IsReady = true;
    bool isCarried_ = false;  // the face, by a finger
    engine::Vec2 veilSize_;
};
