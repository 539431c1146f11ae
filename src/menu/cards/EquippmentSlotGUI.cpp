/*
 * Fills a unit's card and manages its picture, which can hang under another parent and come back.
 * created() notes the picture's position and its index among the card's children, and the way home
 * relies on both. LiftAvatar sets away_, and the return methods do nothing while it is empty, so a
 * lift has to come before a return. The card's own fades and slides run on its object, flights on
 * the picture's, so stopping a flight leaves the card's fade alone.
 */
#include "menu/cards/EquippmentSlotGUI.h"

#include "design/DesignHelper.h"
#include "engine/pictures/Particles.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"
#include "menu/shell/Menu.h"
#include "services/AudioController.h"
#include "services/ResourceManager.h"

using namespace engine;

namespace {
constexpr float kEffectPlaysOut = 1;  // seconds
}  // namespace

void EquippmentSlotGUI::created() {
    VornGameObject::created();
    CanvasGroupSlot = object().component<CanvasGroup>();
    home_ = avatar().localPosition();
    homeIndex_ = avatar().siblingIndex();
}

// A lifted picture is no child of the card at that moment and wouldn't go with it, so it is
// destroyed here by hand.
void EquippmentSlotGUI::destroyed() {
    if (SceneObject* picture = away_.get()) picture->destroy();
    VornGameObject::destroyed();
}

void EquippmentSlotGUI::AssignData(const CharacterSoldierKind& kind) {
    Kind = kind;
    const auto [first, second, third] = kind.TalentBranchSelectedIndices;
    const Ser_Soldier soldier =
        DesignHelper::GetDesignSoldierData(kind.SoldierRace, kind.SoldierClass, 1, first, second, third);
    CostNumber = soldier.Cost;
    SoldierName = DesignHelper::GetDesignLanguageSoldierName(soldier.SoldierNameTxtID);
    if (SoldierNameTxt) SoldierNameTxt->setText(std::string(SoldierName));
    if (TroopNameTxt) TroopNameTxt->setText(std::string(DesignHelper::GetRaceNameText(kind.SoldierRace)));
    if (NumberEnergyTxt) NumberEnergyTxt->setText(text(CostNumber));
    // Kind has to be filled before this, since ChangeSkin takes race and class from it to find the
    // sprite.
    ChangeSkin(kind.SoldierSkinType);
    DisplayRotationHeroesTxt(false);
}

void EquippmentSlotGUI::ChangeSkin(SOLDIER_SKIN_TYPE skinType) {
    Kind.SoldierSkinType = skinType;
    AvatarImg->sprite = ResourceManager::GetSlotSprite(Kind.SoldierRace, Kind.SoldierClass, false, false, skinType);
    if (FixAvatarImg) FixAvatarImg->sprite = AvatarImg->sprite;
}

void EquippmentSlotGUI::DisplayRotationHeroesTxt(bool isDisplay) {
    if (RotationHeroesTxt) RotationHeroesTxt->setAlpha(isDisplay ? 1 : 0);
}

void EquippmentSlotGUI::SetNewLabel(bool isActive) {
    if (NewLabelImg) NewLabelImg->object().setActive(isActive);
}

void EquippmentSlotGUI::SetHightLight(bool isHightLight, bool isAnim) {
    StopNewCardEffect();
    // A fade still under way would go on writing its own alpha over the one set below.
    tween::cancel(ChosenImg->object());
    const float alpha = isHightLight ? 1 : 0;
    if (isAnim)
        tween::fade(ChosenImg->object(), *ChosenImg, alpha, EquipAnimTime * 0.5f);
    else
        ChosenImg->setAlpha(alpha);
}

void EquippmentSlotGUI::SetEmpty(bool isEmpty) {
    AvatarImg->setAlpha(isEmpty ? 0 : 1);
    EnergyPnl->setActive(!isEmpty);
}

void EquippmentSlotGUI::FadeSlot(float alpha) { tween::fade(object(), *CanvasGroupSlot, alpha, EquipAnimTime); }

void EquippmentSlotGUI::SetActiveDisplay(bool isActive) {
    // The picture goes home first: hanging on another layer, it would stay in sight after its card
    // is switched off.
    if (!isActive) PutAvatarHome();
    object().setActive(isActive);
    if (!isActive) return;
    CanvasGroupSlot->setAlpha(0);
    FadeSlot(1);
}

void EquippmentSlotGUI::PlaySwapAnimation(Vec3 localPlace) {
    tween::moveLocal(object(), localPlace, EquipAnimTime * 0.5f);
}

// ---- the picture away from its card ----

void EquippmentSlotGUI::LiftAvatar(SceneObject& layer) {
    tween::cancel(avatar());
    // Keep::WORLD holds the picture where it is seen although its parent changes, so a drag starts
    // without a jump.
    avatar().setParent(&layer, Keep::WORLD);
    AvatarImg->catchesTouches = false;  // what lies below takes them
    away_ = avatar();
}

void EquippmentSlotGUI::PlayEquipFromScrollViewAnim(Vec3 fromPlace) {
    LiftAvatar(menuScreen().dragLayer());
    avatar().setPosition(fromPlace);
    ReturnAvatar();
}

// Its card may move meanwhile: the list scrolls, the grid closes up, the screen turns.
void EquippmentSlotGUI::ReturnAvatar() {
    if (!away_) return;
    // A card that is switched off or parked is no place to fly to, so the picture skips the
    // flight.
    if (!object().isActive() || object().rectangle()->isParked()) return PutAvatarHome();
    tween::cancel(avatar());
    const Vec3 from = avatar().position();
    // Only the start is fixed. The goal is worked out again at each step from the card's present
    // place, so at way 0.5 the picture is halfway between its start and where its home is now.
    tween::value(avatar(), 0, 1, EquipAnimTime, [this, from](float way) {
        avatar().setPosition(lerp(from, object().toWorld(home_), way));
    }).then([this] { PutAvatarHome(); });
}

void EquippmentSlotGUI::PutAvatarHome() {
    if (!away_) return;
    // Emptied before the rest, so that a further call returns at the top.
    away_.reset();
    tween::cancel(avatar());
    avatar().setParent(&object(), Keep::LOCAL);
    // The old index puts the picture back between the same neighbours; otherwise it could cover,
    // or be covered by, the wrong children of the card.
    avatar().setSiblingIndex(homeIndex_);
    avatar().setLocalPosition(home_);
    AvatarImg->catchesTouches = true;
}

// ---- what is new ----

void EquippmentSlotGUI::ShowNewCardEffect() {
    // One effect at a time: while newCardEffect_ refers to one, further calls change nothing.
    if (newCardEffect_ || !NewCardUnitPrefab) return;
    SceneObject& effect = NewCardUnitPrefab->spawn(&object());
    effect.setLocalPosition(home_);
    newCardEffect_ = effect;
}

void EquippmentSlotGUI::StopNewCardEffect() {
    SceneObject* effect = newCardEffect_.get();
    if (!effect) return;
    // Let go at once, although the old sparkles remain for another second to play out.
    // ShowNewCardEffect can thus start a new effect in the meantime.
    newCardEffect_.reset();
    effect->component<ParticleSystem>()->stop();
    effect->destroy(kEffectPlaysOut);
}

// The menu's first lesson lets the player look at a unit at its beginning alone.
void EquippmentSlotGUI::OnBtnInfoPressed() {
    ILesson* lesson = menuScreen().lesson();
    if (lesson && !lesson->IsInStep(0) && !lesson->IsInStep(1)) return;
    AudioController::get().PlayButtonSound();
    showUnitDetail(Kind);
    if (lesson) lesson->CompleteTutStep();
    StopNewCardEffect();
}

void showUnitDetail(const CharacterSoldierKind& kind) {
    menuScreen().dialogs()->ShowCharacterDetailInfoDialog({{kind.SoldierRace, kind.SoldierClass}}, true);
}

COMPONENT(EquippmentSlotGUI) {
    NEEDS(AvatarImg, ChosenImg, EnergyPnl);
    TAKES(FixAvatarImg, NewLabelImg, InfoBtn, SoldierNameTxt, TroopNameTxt, NumberEnergyTxt, RotationHeroesTxt);
    TAKES(NewCardUnitPrefab, IsOnScrollView);
    HANDLES(OnBtnInfoPressed);
}
