#pragma once
// The chooser of trophy books, a board that grows out of the book button. At most one level is ticked, and every battle
// takes one book of it until the player changes his mind or has none left.
#include <array>

#include "menu/home/TomeBookButton.h"
#include "menu/home/TrophyTomeBookSlot.h"

class TomeBookBonusController : public VornGameObject {
public:
    void Initialize(TomeBookButton& button);
    void OnTrophyTomeBookTouch();  // the book button
    void OnHiddenTouch();          // beside the board
    void OnBookSlotTouch(int index);
    void Hide(bool isAnim);
    void RefreshTrophyInformation(bool isBought);  // from the profile

    engine::Image *BackgroundImg = nullptr, *SelectedArrowImg = nullptr;
    engine::SceneObject* BoardBookParent = nullptr;
    engine::TextControl* TitleTxt = nullptr;
    std::array<TrophyTomeBookSlot*, 5> Slots{};  // by level
    engine::Color BackgroundColor{0.1f, 0.06f, 0.13f, 0.62f};

private:
    void choose(int index);  // -1: none
    void refreshBadge();
    // The board between the book button and its own place, with the backdrop and the tip.
    void move(bool isOpening, std::function<void()> end);

    TomeBookButton* button_ = nullptr;
    engine::Vec3 boardPlace_;
    bool isShown_ = false, isMoving_ = false;
};
