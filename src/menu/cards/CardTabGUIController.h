#pragma once
// The cards tab: the units that the player has, those he can get, and below them the five units of one of his decks.
//
// Every unit kind has one card in the collection; while it is in the deck shown, that card is hidden and a card of the
// deck row shows it. Whatever changes the deck is saved at once, and makes it the deck of the next battle.
#include <array>
#include <span>
#include <vector>

#include "engine/controls/ScrollView.h"
#include "menu/cards/CardDrag.h"
#include "menu/cards/EquippmentHideSlotGUI.h"
#include "menu/cards/EquippmentSlotGUI.h"
#include "menu/shell/TabGUI.h"
#include "profile/Decks.h"

class CardTabGUIController : public TabGUI, public ICardsTab {
public:
    static inline engine::Singleton<CardTabGUIController> Instance;

    void created() override;
    void Initialize() override;
    void update(float) override;    // what a wide window shows beside the screen takes cards too
    void OnPrepareOpen() override;  // nothing is new any more
    void Rebuild() override;

    const std::array<CharacterSoldierKind, 5>& EquippedCharacters() const override { return equipped_; }
    bool IsDraggingCard() const override { return Drag.card() != nullptr; }

    // ---- decks ----

    void OnDeckPressed(int deckIndex);
    void ChangeBottomDeck(int deckIndex, bool isAnim);
    bool IsChangingDeck() const { return deckChange_.isRunning(); }
    // The card goes into that place of the deck, and the unit that was there back into the collection.
    void SetSlot(int place, EquippmentSlotGUI& card, engine::Vec3 fromPlace);
    void SwapSlot(int place1, int place2);  // not while one of them still slides
    int placeOf(const EquippmentSlotGUI& deckCard) const;

    // ---- new units ----

    void UnlockHideCardSlot(const CharacterSoldierKind& kind) override;
    bool BuyHideCard(const CharacterSoldierKind& kind, int money) override;
    void UpdateUnlockRotationHeroes(const std::vector<CharacterSoldierKind>& rotationUnits) override;
    void DisplayNewUnitEffect(bool isShow) override;
    void RefreshSkinSlot(const CharacterSoldierKind& kind) override;

    // ---- the menu's first lesson ----

    Lesson lesson() override { return lesson_; }
    void SetScrollable(bool isScrollable) override { EquippedScrollview->setEnabled(isScrollable); }
    void TutEquipCard();  // the drop that it waits for

    CardDrag Drag{*this};
    std::vector<EquippmentSlotGUI*> ScrollViewSlots;
    std::vector<EquippmentHideSlotGUI*> ScrollViewHideSlots;  // hidden once their unit is unlocked
    int SelectedDeckIndex = -1;

    engine::ScrollView* EquippedScrollview = nullptr;
    engine::Checked<const engine::Template> ScrollViewEquippmentSlotPrefab, ScrollViewEquippmentHideSlotPrefab;
    engine::SceneObject *CardEquipmentPnl = nullptr, *TitleCardCollectionPnl = nullptr, *LineCatelogyTitlePnl = nullptr;
    engine::SceneObject *CardHiddenEquipmentPnl = nullptr, *TitleHiddenCardPnl = nullptr,
                        *ScrollViewHideContent = nullptr;
    engine::CanvasGroup *ScrollViewEquipmentTitleHiddenSpaceCanvasGroup = nullptr,
                        *ScrollViewEquipmentHiddenCanvasGroup = nullptr;
    engine::Rectangle* BottomEquipmentCardPnl = nullptr;
    std::array<EquippmentSlotGUI*, kDeckSlots> EquippmentSlots{};  // by place; they trade places
    std::array<engine::Image*, kDecks> DeckActiveImgs{};
    engine::TextControl *AverageTxt = nullptr, *DragCardInfoTxt = nullptr;
    engine::Image* LessonBanners = nullptr;  // in place of the locked cards

private:
    using Kinds = std::span<const CharacterSoldierKind>;

    std::vector<CharacterSoldierKind> GetUnlockCharacterKinds() const;
    void InitializeEquippmentScrollView(Kinds kinds);
    void InitializeHideEquippmentScrollView();
    EquippmentSlotGUI& addCard(const CharacterSoldierKind& kind);
    EquippmentHideSlotGUI& CreateHideEquippmentSlotGUI(const CharacterSoldierKind& kind);
    EquippmentSlotGUI* collectionCard(const CharacterSoldierKind& kind) const;  // null when there is none
    void RefreshCardScrollview();
    void RefreshRotationHeroesText(Kinds units);
    void UpdateAvarageText();

    void selectDeck(int deckIndex);  // lights its number
    void showInPlace(int place, const CharacterSoldierKind& kind);
    void RefreshCardGUIFollowDeck();
    void OnUpdateEquippentSlots();
    engine::Routine changeDeck();
    void endDeckChange();  // at once

    void RemoveUnlockRotationHeroes(Kinds units);
    void UnlockRotationHeroes(Kinds units);
    void ResetEquippedCards();

    void PrepareForTutorial();
    engine::Routine FadeInEquipmentScrollViewHiddenCanvasGroup();

    std::array<CharacterSoldierKind, kDeckSlots> equipped_;
    std::array<engine::Vec3, kDeckSlots> places_;  // of the deck cards, local
    engine::RoutineHandle deckChange_;
    float moreWidth_ = 0;  // of the lists, in a wide window
    Lesson lesson_;
};
