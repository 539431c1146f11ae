// The unit dialog: skins to wear or to dream of, and the purchase of the unit.
#include <algorithm>

#include "engine/scene/Rectangle.h"
#include "menu/cards/CharacterDetailDialogController.h"
#include "profile/IAPManagerController.h"
#include "profile/PlayerData.h"
#include "services/ResourceManager.h"

using namespace engine;

namespace {
constexpr float kLightGoes = 0.1f, kLightComes = 0.5f, kPulse = 0.5f, kPulseSize = 1.05f, kPulseAlpha = 0.65f;
constexpr float kAvatarWaits = 0.2f, kAvatarFade = 0.5f, kAvatarSinks = 10;  // seconds, logical pixels
constexpr float kUnlock = 0.3f, kUnlockSize = 1.1f;
constexpr float kLockFlies = 5;                    // times its width, to the right and up
constexpr float kLockTurns = -900, kTurn = 0.35f;  // degrees in so many seconds

// Cancelling comes first, because a lit frame carries two endless pulses that would go on writing
// its alpha and scale. The scale jumps back to 1, since the pulse may be caught anywhere up to
// 1.05.
void putOut(Image& light, bool isAnim) {
    SceneObject& object = light.object();
    tween::cancel(object);
    if (!isAnim) light.setAlpha(0);
    if (isAnim) tween::fade(object, light, 0, kLightGoes);
    object.setLocalScale(1);
}
}  // namespace

// The normal skin needs no entry in the profile. Golden looks in its own list and whatever else in
// the ultimate list, so a further skin type would need its own case here.
bool CharacterDetailDialogController::isOwned(SOLDIER_SKIN_TYPE skin) const {
    const SavedPlayerData& profile = PlayerData::Instance->PlayerDataFile;
    if (skin == SOLDIER_SKIN_TYPE::NORMAL) return true;
    return std::ranges::any_of(
        skin == SOLDIER_SKIN_TYPE::GOLDEN ? profile.UnlockGoldenSkinTypes : profile.UnlockUltimateSkinTypes,
        [&](const CharacterSoldierKind& owned) { return owned.isSameUnit(kind_); });
}

void CharacterDetailDialogController::showSkins() {
    // A button's index is cast to its skin type, so SkinBtnImages must keep the order of the
    // enumeration, and so must SkinHighlightImgs.
    for (std::size_t i = 0; i < SkinBtnImages.size(); ++i) {
        const auto skin = static_cast<SOLDIER_SKIN_TYPE>(i);
        SkinBtnImages[i]->sprite =
            ResourceManager::GetSlotSprite(kind_.SoldierRace, kind_.SoldierClass, false, !isOwned(skin), skin);
        // The best one is a surprise.
        SkinBtnImages[i]->object().setActive(skin != SOLDIER_SKIN_TYPE::ULTIMATE || isOwned(skin));
    }
    // OnSkinBtnTouch may have left a skin in kind_ that was only looked at, so the equipped one is
    // read again from the profile.
    kind_.SoldierSkinType =
        PlayerData::Instance->GetDataSoldierWithSkinAndTalents(kind_.SoldierRace, kind_.SoldierClass).SoldierSkinType;
    lightUp(kind_.SoldierSkinType, false);
    showAvatar();
}

// The frame around the equipped skin breathes.
void CharacterDetailDialogController::lightUp(SOLDIER_SKIN_TYPE skin, bool isAnim) {
    for (Image* light : SkinHighlightImgs) putOut(*light, isAnim);
    Image& light = *SkinHighlightImgs[static_cast<std::size_t>(skin)];
    SceneObject& object = light.object();
    // With isAnim the loop has just begun to fade this frame out too; that fade must not pull
    // against the one to 0.65.
    tween::cancel(object);
    tween::fade(object, light, kPulseAlpha, kLightComes).then([&light, &object] {
        tween::scale(object, {kPulseSize, kPulseSize, 1}, kPulse).thereAndBack(Tween::kForever);
        tween::fade(object, light, 1, kPulse).thereAndBack(Tween::kForever);
    });
}

// A skin that the player doesn't own is only looked at.
void CharacterDetailDialogController::OnSkinBtnTouch(SOLDIER_SKIN_TYPE skin) {
    // kind_ holds the skin on view, which need not be the equipped one. After a look at a skin not
    // owned, a touch on the equipped one therefore passes and brings its picture back.
    if (skin == kind_.SoldierSkinType) return;
    kind_.SoldierSkinType = skin;
    if (isOwned(skin)) {
        PlayerData::Instance->ChangeDataSoldierSkin(kind_.SoldierRace, kind_.SoldierClass, skin);
        if (ICardsTab* cards = menuScreen().GetTabCardEquipment()) cards->RefreshSkinSlot(kind_);
        lightUp(skin, true);
    }
    // A quick second touch must not leave two routines working on one portrait.
    avatarChange_.stop();
    avatarChange_ = start(changeAvatar());
    ClipReview_GC->ChangeSkin(skin);
}

void CharacterDetailDialogController::showAvatar() {
    AvatarImg->sprite =
        ResourceManager::GetLargeSlotSprite(kind_.SoldierRace, kind_.SoldierClass, kind_.SoldierSkinType, false, false);
}

Routine CharacterDetailDialogController::changeAvatar() {
    SceneObject& avatar = AvatarImg->object();
    co_await seconds(kAvatarWaits);
    tween::moveLocalY(avatar, avatarPlace_.y - kAvatarSinks, kAvatarFade);
    // The sinking isn't awaited but lasts the same 0.5 seconds, so the picture is exchanged about
    // 0.7 seconds after the touch, while it can't be seen. Starting from 1 ignores the alpha that
    // a stopped change left behind.
    co_await tween::fade(avatar, *AvatarImg, 0, kAvatarFade).from(1);
    showAvatar();
    tween::moveLocalY(avatar, avatarPlace_.y, kAvatarFade);
    tween::fade(avatar, *AvatarImg, 1, kAvatarFade);
}

// ---- purchase ----

void CharacterDetailDialogController::OnInstantBuyTouch() {
    if (!isLocked_) return;
    IMenuScreen& screen = menuScreen();
    if (!IAPManagerController::Instance->BuySoldier(price_, kind_.SoldierRace, kind_.SoldierClass)) {
        auto offerCoins = [&screen] {
            screen.SelectTab(TAB_GUI::SHOP, false);
            if (IShopTab* shop = screen.GetTabShopGUI()) shop->ScrollToGoldItems();
        };
        return screen.dialogs()->HideAllDialog(offerCoins, true);
    }
    // Cleared before the animation, so that a touch while the button fades doesn't buy again.
    isLocked_ = false;
    if (ICardsTab* cards = screen.GetTabCardEquipment()) cards->UnlockHideCardSlot(kind_);
    screen.RefreshTopGUI();
    screen.RefreshLeftTab();
    unlocking_ = start(unlock());
}

// The padlock spins away, the portrait swells, and talents take the place of the purchase.
Routine CharacterDetailDialogController::unlock() {
    setReviewInteractable(false);
    tween::scale(AvatarImg->object(), {kUnlockSize, kUnlockSize, 1}, kUnlock).thereAndBack();
    SceneObject& lock = LockImg->object();
    // A lock 40 wide flies 200 to the right and 200 up.
    const Vec3 away = lock.position() + Vec3{1, 1, 0} * (kLockFlies * lock.rectangle()->size().x);
    tween::turn(lock, kLockTurns, kTurn).repeat(Tween::kForever);
    tween::moveX(lock, away.x, kUnlock).ease(Ease::IN_CUBIC);
    tween::moveY(lock, away.y, 2 * kUnlock).ease(Ease::OUT_CUBIC);
    // The fade ends after 0.105 + 0.25 = 0.355 seconds, before the climb of 0.6 is over;
    // putLockAway then stops the climb and the endless turning.
    tween::fade(lock, *LockImg, 0, 0.25f).delay(0.35f * kUnlock).then([this] { putLockAway(); });

    tween::fade(InstantBuyBtn->object(), *InstantBuyBtn, 0, kUnlock);
    // Both buttons fade for 0.3 seconds, so waiting for one is enough before the purchase
    // disappears and the talent button jumps, unseen, to the middle.
    co_await tween::fade(TalentBtn->object(), *TalentBtn, 0, kUnlock);
    InstantBuyBtn->object().setActive(false);
    TalentBtn->object().setLocalPosition(TalentBtnCenterPos);
    co_await tween::fade(TalentBtn->object(), *TalentBtn, 1, kUnlock / 2);
    setReviewInteractable(true);
}

void CharacterDetailDialogController::putLockAway() {
    SceneObject& lock = LockImg->object();
    // Cancelled first, or the running tweens would overwrite the place and angle set below.
    tween::cancel(lock);
    lock.setLocalPosition(lockPlace_);
    lock.setLocalEulerAngles({});
}
