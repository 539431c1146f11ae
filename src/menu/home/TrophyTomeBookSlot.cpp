#include "menu/home/TrophyTomeBookSlot.h"

#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"
#include "services/ResourceManager.h"

using namespace engine;

namespace {
constexpr Color kUnavailable{0.35f, 0.35f, 0.35f, 1}, kWhite{1, 1, 1, 1};
}

void TrophyTomeBookSlot::Initialize(TROPHY_TOME_BOOK book) {
    TrophyBookIconImg->sprite = ResourceManager::GetTrophyTomeBookSprite(book);
    DisplayValueTxt->setText(join("+", DesignHelper::GetTrophyTomeBookBonus(book)));
    SetRemainText(0);
    SetTicked(false);
}

void TrophyTomeBookSlot::SetRemainText(int remain) {
    remain_ = remain;
    AmountBooksTxt->setText(text(remain));
    TrophyBookIconImg->setColor(remain > 0 ? kWhite : kUnavailable);
    BookBtn->isInteractable = remain > 0;
}

void TrophyTomeBookSlot::SetTicked(bool isTicked) {
    isTicked_ = isTicked;
    for (Image* mark : {SelectedTickImg, SelectedBGImg}) mark->setAlpha(isTicked ? 1 : 0);
}

COMPONENT(TrophyTomeBookSlot) {
    NEEDS(AmountBooksTxt, DisplayValueTxt, TrophyBookIconImg, SelectedTickImg, SelectedBGImg, BookBtn);
}
