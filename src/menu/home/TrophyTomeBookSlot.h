#pragma once
// One level of trophy books in the chooser: how many the player has, and what each brings.
#include "engine/controls/Button.h"
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "names/Enumerations.h"
#include "services/VornGameObject.h"

class TrophyTomeBookSlot : public VornGameObject {
public:
    void Initialize(TROPHY_TOME_BOOK book);
    void SetRemainText(int remain);
    void SetTicked(bool isTicked);
    bool IsTicked() const { return isTicked_; }
    int Remain() const { return remain_; }

    engine::TextControl *AmountBooksTxt = nullptr, *DisplayValueTxt = nullptr;
    engine::Image *TrophyBookIconImg = nullptr, *SelectedTickImg = nullptr, *SelectedBGImg = nullptr;
    engine::Button* BookBtn = nullptr;

private:
    int remain_ = 0;
    bool isTicked_ = false;
};
