#include "menu/home/TomeBookBonusController.h"

#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"
#include "menu/shell/SlideMotion.h"
#include "profile/PlayerData.h"

using namespace engine;

namespace {
constexpr float kMoveSeconds = 0.35f, kFadeSeconds = 0.175f;
}

void TomeBookBonusController::Initialize(TomeBookButton& button) {
    button_ = &button;
    boardPlace_ = BoardBookParent->localPosition();
    TitleTxt->setText(upperCase(DesignHelper::GetDesignText(LANGUAGE_TEXT_ID::SHOP_TAB_TITLE_BOOK_OF_TROPHY_ID)));
    for (std::size_t i = 0; i < Slots.size(); ++i) Slots[i]->Initialize(static_cast<TROPHY_TOME_BOOK>(i));
    Hide(false);
    RefreshTrophyInformation(false);
    choose(PlayerData::Instance->PlayerDataFile.PrevUseTrophyTomeBook);
}

void TomeBookBonusController::RefreshTrophyInformation(bool isBought) {
    for (const TrophyTomeBookData& books : PlayerData::Instance->PlayerDataFile.PlayerTrophyTomeBookRemain)
        if (const auto level = static_cast<std::size_t>(books.ID); level < Slots.size())
            Slots[level]->SetRemainText(books.number);
    refreshBadge();
    if (isBought) button_->SetNotification(true);
}

void TomeBookBonusController::refreshBadge() {
    const bool hasBooks = std::ranges::any_of(Slots, [](const auto* slot) { return slot->Remain() > 0; });
    const bool isChosen = std::ranges::any_of(Slots, [](const auto* slot) { return slot->IsTicked(); });
    button_->SetNotification(hasBooks && !isChosen);
}

// ---- choosing ----

void TomeBookBonusController::OnBookSlotTouch(int index) {
    choose(Slots[static_cast<std::size_t>(index)]->IsTicked() ? -1 : index);
}

void TomeBookBonusController::choose(int index) {
    const TrophyTomeBookSlot* chosen = nullptr;
    for (std::size_t i = 0; i < Slots.size(); ++i) {
        Slots[i]->SetTicked(static_cast<int>(i) == index && Slots[i]->Remain() > 0);
        if (Slots[i]->IsTicked()) chosen = Slots[i];
    }
    button_->SetTrophyDisplayInfo(chosen ? chosen->TrophyBookIconImg->sprite : nullptr,
                                  chosen ? chosen->DisplayValueTxt->text() : std::string());
    int& saved = PlayerData::Instance->PlayerDataFile.PrevUseTrophyTomeBook;
    const int choice = chosen ? index : -1;
    if (std::exchange(saved, choice) != choice) PlayerData::Instance->SavePlayerFileData();
    refreshBadge();
}

// ---- the board ----

void TomeBookBonusController::OnTrophyTomeBookTouch() {
    if (isShown_ || isMoving_) return;
    isShown_ = true;
    setLocalY(object(), 0);
    move(true, nullptr);
}

void TomeBookBonusController::OnHiddenTouch() {
    if (!isMoving_) Hide(true);
}

void TomeBookBonusController::Hide(bool isAnim) {
    auto end = [this] {
        isShown_ = false;
        setLocalY(object(), SlideMotion::kHiddenY);
    };
    if (isAnim) return move(false, end);
    for (SceneObject* part : {BoardBookParent, &BackgroundImg->object(), &SelectedArrowImg->object()})
        tween::cancel(*part);
    isMoving_ = false;
    end();
}

void TomeBookBonusController::move(bool isOpening, std::function<void()> end) {
    SceneObject& board = *BoardBookParent;
    const Color clear = BackgroundColor.withAlpha(0);
    const Vec3 buttonPlace = object().toLocal(button_->TrophyDisplayImg->object().position());
    const Vec3 from = isOpening ? buttonPlace : boardPlace_, to = isOpening ? boardPlace_ : buttonPlace;
    const float size = isOpening ? 1 : 0;
    const Ease ease = isOpening ? Ease::OUT_BACK : Ease::IN_BACK;

    isMoving_ = true;
    BackgroundImg->setColor(isOpening ? clear : BackgroundColor);
    SelectedArrowImg->setAlpha(1 - size);
    board.setLocalPosition(from);
    board.setLocalScale(1 - size);
    tween::color(BackgroundImg->object(), *BackgroundImg, isOpening ? BackgroundColor : clear, kFadeSeconds);
    tween::fade(SelectedArrowImg->object(), *SelectedArrowImg, size, kFadeSeconds);
    tween::moveLocal(board, to, kMoveSeconds).ease(ease);
    tween::scale(board, {size, size, size}, kMoveSeconds).ease(ease).then([this, end = std::move(end)] {
        isMoving_ = false;
        if (end) end();
    });
}

COMPONENT(TomeBookBonusController) {
    NEEDS(BackgroundImg, SelectedArrowImg, BoardBookParent, TitleTxt, Slots);
    TAKES(BackgroundColor);
    HANDLES(OnHiddenTouch, OnBookSlotTouch);
}
