#pragma once
// Tells which units are lent to every player now. It leads to the cards, where they wait.
#include <array>

#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "menu/shell/IDialogGUIPanel.h"

class RotationUnitDialogController : public IDialogGUIPanel, public ITakes<RotationUnitArguments> {
public:
    void AssignData(const RotationUnitArguments& arguments) override;
    void HideDialog(Action callback, bool isAnim) override;
    void OnOkBtnTouch();

    std::array<engine::SceneObject*, 4> Portraits{};  // with what belongs to them
    std::array<engine::Image*, 4> RotationUnitImages{};
    std::array<engine::TextControl*, 4> RotationUnitTexts{};
};
