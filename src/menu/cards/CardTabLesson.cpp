// The cards tab in the menu's first lesson: one card to look at and to drag into the one empty place of the deck.
#include <algorithm>

#include "engine/scene/Rectangle.h"
#include "menu/cards/CardTabGUIController.h"
#include "names/Cards.h"
#include "profile/PlayerData.h"

using namespace engine;

namespace {
const auto kFirstDeck = kindsOf({SOLDIER_CLASS::GIANT, SOLDIER_CLASS::SWORDMAN, SOLDIER_CLASS::AXE,
                                 SOLDIER_CLASS::HUNTRESS, SOLDIER_CLASS::CAVALRY});
constexpr std::size_t kLessonPlace = 4;  // of the cavalry
constexpr float kLockedFadesIn = 1;      // seconds

SceneObject* spawnHighlight(std::string_view name, SceneObject& parent) {
    const Template* highlight = load<Template>(join("Prefabs/GUI/Menu/Tutorial/", name));
    return highlight ? &highlight->spawn(&parent) : nullptr;
}
}  // namespace

void CardTabGUIController::PrepareForTutorial() {
    InitializeEquippmentScrollView(kFirstDeck);
    for (std::size_t i = 0; i < kDeckSlots; ++i) showInPlace(static_cast<int>(i), kFirstDeck[i]);
    for (EquippmentSlotGUI* card : ScrollViewSlots)
        card->object().setActive(card->Kind.isSameUnit(kFirstDeck[kLessonPlace]));
    RefreshCardScrollview();
    UpdateAvarageText();
    ScrollViewEquipmentTitleHiddenSpaceCanvasGroup->setAlpha(0);
    ScrollViewEquipmentHiddenCanvasGroup->setAlpha(0);
    LineCatelogyTitlePnl->setActive(false);  // nothing is seen below it
    LessonBanners->setAlpha(1);

    EquippmentSlotGUI &card = *collectionCard(kFirstDeck[kLessonPlace]), &seat = *EquippmentSlots[kLessonPlace];
    seat.SetEmpty(true);
    lesson_.Card = &card.object();
    lesson_.CardInfoBtn = card.InfoBtn;
    lesson_.DeckSlot = &seat.object();
    lesson_.FrameHighlight = spawnHighlight("TutMenuFrameHighlight", card.object());
    lesson_.InfoHighlight = spawnHighlight("TutInfoHighlight", card.object());
    lesson_.DeckSlotHighlight = spawnHighlight("TutBottomSlotHighlight", *seat.object().parent());
    if (lesson_.DeckSlotHighlight) lesson_.DeckSlotHighlight->setLocalPosition(seat.object().localPosition());
}

void CardTabGUIController::TutEquipCard() {
    Drag.cancel();
    EquippmentSlots[kLessonPlace]->SetEmpty(false);
    SetScrollable(true);
    selectDeck(0);
    for (EquippmentSlotGUI* card : ScrollViewSlots) card->SetActiveDisplay(false);
    RefreshCardScrollview();
    OnUpdateEquippentSlots();
    start(FadeInEquipmentScrollViewHiddenCanvasGroup());
}

Routine CardTabGUIController::FadeInEquipmentScrollViewHiddenCanvasGroup() {
    CanvasGroup &title = *ScrollViewEquipmentTitleHiddenSpaceCanvasGroup,
                &cards = *ScrollViewEquipmentHiddenCanvasGroup;
    tween::fade(title.object(), title, 1, kLockedFadesIn);
    tween::fade(LessonBanners->object(), *LessonBanners, 0, kLockedFadesIn / 3);
    co_await tween::fade(cards.object(), cards, 1, kLockedFadesIn);
    if (ILesson* lesson = menuScreen().lesson()) {
        lesson->CompleteTutStep();
        lesson->DisplayTutorial();
    }
}
