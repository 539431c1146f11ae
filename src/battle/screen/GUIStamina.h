#pragma once
// The battle stamina of one side: a bar with its whole number, divided by marks into units of stamina.
//
// The home side's bar (GUIStaminaType2) also shows each unit as it is won or spent, what a dragged card will cost, and
// that the player should spend some when it is full.
#include <string>
#include <vector>

#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "engine/scene/Rectangle.h"
#include "services/VornGameObject.h"

class GUIStamina : public VornGameObject {
public:
    virtual void Initialize(const std::string& clientID);
    virtual void UpdateGUIStamina(float currentEnergy, float maxEnergy, float updateTime);

    std::string ClientID;

    engine::Rectangle* EnergyCore = nullptr;  // the fill; in the layout it has the length of a full bar
    engine::TextControl *EnergyCurrentText = nullptr, *EnergyMaxText = nullptr;
    engine::SceneObject* SpacingLineGroup = nullptr;  // begins where the bar does
    engine::Vec2 SpacingLineSize{2, 18};

protected:
    // What the bar is long for so much stamina.
    float lengthOf(float energy) const;
    void showFigures(float currentEnergy, float maxEnergy);
    virtual bool showsLines() const;

    engine::Vec2 MaxSizeEnergyCore;
    float _MaxEnergy = 0;

private:
    void RefreshSpacingLines();
    std::vector<engine::SceneObject*> _SpacingLines;
};

class GUIStaminaType2 : public GUIStamina {
public:
    void Initialize(const std::string& clientID) override;
    void UpdateGUIStamina(float currentEnergy, float maxEnergy, float updateTime) override;
    void DisplayConsumeArea(float consumedEnergy);  // the part of the bar that a card will take
    void HideConsumeArea();
    void ShowMissing(float neededEnergy);  // what lacks of it blinks

    engine::Rectangle* EnergyCoreUnder = nullptr;  // grows evenly, while EnergyCore jumps from unit to unit
    engine::Image* ArrowImg = nullptr;             // flashes at the end of the fill
    engine::Image* MissingImg = nullptr;           // from the end of the fill to what was needed
    engine::Image* LongArrowImg = nullptr;         // runs along a full bar; its pivot is its head
    engine::Image *WhiteFrameImg = nullptr, *WhiteFrameAllImg = nullptr;  // open at its end; closed when all is taken

private:
    bool showsLines() const override;
    void UpdateWhenFullStamina(float updateTime);

    int _StoreCurrentEnergy = 0;
    float _LongArrowOriginWidth = 0;
};
