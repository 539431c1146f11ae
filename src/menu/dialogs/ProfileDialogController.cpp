/*
 * Fills the profile dialog from the player's data and saves the victory words picked there.
 * Initialize spawns one page for each entry of kWords, and PrepareShowDialog runs the six show
 * methods at each opening. The number of a page is the index of its words; showAnnouncer and
 * OnScrollViewValueChange both count on that. _IsInit tells a page turned by code from one turned
 * by the player, and while it is set no choice is saved. The pictures of the lands are kept
 * between openings until the number of unlocked lands changes.
 */
#include "menu/dialogs/ProfileDialogController.h"

#include <algorithm>
#include <cmath>

#include "design/DesignHelper.h"
#include "engine/base/Log.h"
#include "engine/scene/ComponentTable.h"
#include "names/AnnouncerText.h"
#include "names/AssetNames.h"
#include "names/VornUtil.h"
#include "online/client/AuthenticationController.h"
#include "online/client/FirebaseModuleManagerController.h"
#include "online/client/IdentityProvider.h"
#include "profile/PlayerData.h"
#include "services/PlayerText.h"
#include "services/ResourceManager.h"

using namespace engine;

namespace {

constexpr auto& kWords = ANNOUNCER_TEXT::ALL;

std::string_view loadingPictureOf(MINI_MAP land) {
    switch (land) {
        case MINI_MAP::HOLLY: return SPRITE_NAME_RESOURCE::SPLASH_SCREEN_DEFAULT;
        case MINI_MAP::ICE: return SPRITE_NAME_RESOURCE::SPLASH_SCREEN_ICEBERG;
        case MINI_MAP::SMUG: return SPRITE_NAME_RESOURCE::SPLASH_SCREEN_SMUGLAND;
        case MINI_MAP::VOLCANO: return SPRITE_NAME_RESOURCE::SPLASH_SCREEN_VOCALNO;
    }
    return "";
}

// The skin comes with the kind: showDeck passes a kind read from the player's data, showMostUsed
// gives only race and class and leaves the rest at its default.
void showCard(Image& card, const CharacterSoldierKind& kind) {
    card.sprite =
        ResourceManager::GetSlotSprite(kind.SoldierRace, kind.SoldierClass, false, false, kind.SoldierSkinType);
}

}  // namespace

void ProfileDialogController::Initialize() {
    IDialogGUIPanel::Initialize();
    for (std::string_view words : kWords)
        AnnouncerScrollviewSlotPrefab->spawn(AnnounerScrollviewContent)
            .find<TextControl>()
            ->setText(std::string(words));
}

void ProfileDialogController::PrepareShowDialog() {
    _IsInit = false;
    showRecord();
    showDeck();
    showMostUsed();
    showAnnouncer();
    showLands();
    showAccount();
}

void ProfileDialogController::showRecord() {
    const SavedPlayerData& player = PlayerData::Instance->PlayerDataFile;
    // The sum is made in 64 bits, which leaves room for the multiplication by 100 below.
    const std::uint64_t won = player.TotalWin, battles = won + player.TotalLose;
    setPlayerText(*NameTxt, player.PlayerName);
    TrophyScroreTxt->setText(text(player.TrophyEXP));
    LevelTxt->setText(text(player.Level));
    // Whole division cuts the fraction: 2 wins and 1 defeat give 200 / 3, shown as 66%. A player
    // without battles gets 0, as there is nothing to divide by.
    WinRateTxt->setText(join(battles ? won * 100 / battles : 0, "%"));
    NumberHoursTxt->setText(text(PlayerData::Instance->GetHoursFromBeginningToNow()));
}

void ProfileDialogController::showDeck() {
    const PlayerData& player = *PlayerData::Instance;
    const SoldierEquippedSlotDeck& deck = player.PlayerDecksData.Decks[player.PlayerDecksData.DeckActiveIndex];
    int damage = 0, health = 0, cost = 0;
    // The slots set the number of turns, so slot i, RACES and CLASSES must agree in order, and the
    // deck needs an entry for each slot.
    for (std::size_t i = 0; i < EquipmentSlots.size(); ++i) {
        const auto kind = player.GetDataSoldierWithSkinAndTalents(deck.RACES.at(i), deck.CLASSES.at(i));
        const auto [first, second, third] = kind.TalentBranchSelectedIndices;
        const Ser_Soldier design =
            DesignHelper::GetDesignSoldierData(kind.SoldierRace, kind.SoldierClass, 1, first, second, third);
        showCard(*EquipmentSlots[i], kind);
        // A unit counts with the larger of its two damage values, not with their sum.
        damage += std::max(design.MaxDamage, design.Area_Damage);
        health += design.Hp;
        cost += design.Cost;
    }
    // The average is rounded up, and the division must be done in float for that: a sum of 33 over
    // 8 slots is 4.125 and shows 5, where whole division would already have cut it to 4. The
    // divisor is the number of slots, so they can't be empty.
    auto showAverage = [&](TextControl& control, int sum) {
        control.setText(text(cutToInt(std::ceil(static_cast<float>(sum) / static_cast<float>(EquipmentSlots.size())))));
    };
    showAverage(*AttackNumberTxt, damage);
    showAverage(*HealthNumberTxt, health);
    showAverage(*EnergyNumberTxt, cost);
}

void ProfileDialogController::showMostUsed() {
    // A copy, so that the sorting leaves the player's own list in its order.
    std::vector<PlayerUsageUnit> units = PlayerData::Instance->UsageUnits;
    // Sorts by exchange, most used first: counts 3, 5, 9 become 5, 3, 9, then 9, 3, 5, and the
    // second round makes 9, 5, 3. Units with equal counts may change places with each other.
    for (std::size_t i = 0; i < units.size(); ++i)
        for (std::size_t j = i + 1; j < units.size(); ++j)
            if (units[j].NumberUsage > units[i].NumberUsage) std::swap(units[i], units[j]);
    for (std::size_t i = 0; i < MostUsedEquipmentSlots.size(); ++i) {
        // With fewer units than slots the slots left over are hidden, and the second check keeps
        // the index inside the list.
        MostUsedEquipmentSlots[i]->object().setActive(i < units.size());
        if (i < units.size()) showCard(*MostUsedEquipmentSlots[i], {units[i].SoldierRace, units[i].SoldierClass});
    }
}

// ---- words for a victory ----

void ProfileDialogController::showAnnouncer() {
    const auto chosen = std::ranges::find(kWords, PlayerData::Instance->PlayerDataFile.WinnerAnnouncer);
    // Words of another time are on no page, and stay until the player turns one.
    _IsInit = true;
    // The distance from the first entry is the page. Unknown words end at kWords.end() and show
    // page 0; the flag around the jump keeps that page from being saved in their place.
    AnnounerScrollview->jumpToPage(chosen == kWords.end() ? 0 : static_cast<int>(chosen - kWords.begin()));
    _IsInit = false;
    // Called here because OnScrollViewValueChange returns before its own refresh while the flag is
    // set.
    refreshArrows();
}

void ProfileDialogController::OnBtnAnnounerArrowTouch(bool isLeft) {
    isLeft ? AnnounerScrollview->previousPage() : AnnounerScrollview->nextPage();
}

void ProfileDialogController::OnScrollViewValueChange() {
    if (_IsInit) return;
    refreshArrows();
    const std::string_view words = kWords.at(static_cast<std::size_t>(AnnounerScrollview->currentPage()));
    // A reference into the saved data: the assignment below changes the record itself, and the
    // save that follows writes it.
    std::string& chosen = PlayerData::Instance->PlayerDataFile.WinnerAnnouncer;
    // Coming back to the words already chosen costs no write to disk.
    if (chosen == words) return;
    chosen = words;
    PlayerData::Instance->SavePlayerFileData();
    if (IHomeTab* home = menuScreen().GetTabStartBattleGUI()) home->SetAnnouceText(chosen);
}

// Only the colour changes here. With a single page both arrows are dim, since page 0 is then the
// first and the last.
void ProfileDialogController::refreshArrows() {
    constexpr Color kThere{1, 1, 1, 1}, kAtTheEnd{0.5f, 0.5f, 0.5f, 0.5f};
    const int page = AnnounerScrollview->currentPage();
    AnnouncerLeftBtn->setColor(page == 0 ? kAtTheEnd : kThere);
    AnnouncerRightBtn->setColor(page + 1 == AnnounerScrollview->pageCount() ? kAtTheEnd : kThere);
}

// ---- lands and account ----

void ProfileDialogController::showLands() {
    const std::vector<MINI_MAP>& lands = PlayerData::Instance->UnlockMap;
    // The number stands for the whole list: while it is the same, the slots of the last opening
    // stay. Otherwise all are discarded and spawned anew; that loop ends because each discard
    // takes the first child out of the count.
    if (shownLands_ == lands.size()) return;
    while (LoadingScreenScrollViewContent->childCount() > 0) LoadingScreenScrollViewContent->child(0)->discard();
    for (MINI_MAP land : lands)
        LoadingScreenSlotPrefab->spawn(LoadingScreenScrollViewContent).child(1)->find<Image>()->sprite =
            ResourceManager::GetSplashScreenMini(loadingPictureOf(land));
    shownLands_ = lands.size();
    // The jump and the paging come after the spawning, when the new pages are in place.
    HorizontalScrollSnap_GC->jumpToPage(0);
    Paging_GC->Initialize(*HorizontalScrollSnap_GC);
}

void ProfileDialogController::showAccount() {
    const FirebaseModuleManagerController* online = FirebaseModuleManagerController::Instance;
    // Without the online module there is no user, and the player is shown as a guest.
    const auto user = online ? online->Authentication_GC->User : nullptr;
    const bool isLinked = user && !user->IsAnonymous;
    engine::log::info("<>==###IsAnonymous: ", !isLinked);
    // LoginBtn must be set before GuestTxt, which reads its state. A linked player sees neither, a
    // guest sees the button if some provider is offered and the text if not.
    LoginBtn->setActive(!isLinked && IdentityProvider::IsAnyOffered());
    GuestTxt->object().setActive(!isLinked && !LoginBtn->isActiveSelf());
    UIDTxt->object().setActive(isLinked);
    LastSyncTimeTxt->object().setActive(isLinked);
    const SavedPlayerStuffData& stuff = PlayerData::Instance->PlayerStuffDataFile;
    AuthenticationIcon->sprite = ResourceManager::GetAuthenticationIconSprite(
        isLinked ? stuff.AuthenticationMethod : AUTHENTICATION_METHOD::ANONYMOUS);
    // Past this line user is known to exist; for a guest it may be null, and UserId can't be read.
    if (!isLinked) return;
    UIDTxt->setText(PrefixUIDTxtText + user->UserId);
    LastSyncTimeTxt->setText(
        VornUtil::GetDatetimeString(world().clock().localNow(), stuff.LastSyncFirebaseStorageTime));
}

// Opens the login to link an account to the present player, and hands over the name the player has
// now.
void ProfileDialogController::OnLoginTouch() {
    LoginArguments link;
    link.IsLinkCredential = true;
    link.LockedName = PlayerData::Instance->PlayerDataFile.PlayerName;
    menuScreen().ShowLogin(link);
}

void ProfileDialogController::OnBtnVipTouch() { menuScreen().dialogs()->ShowDailyRewardDialog({}, true); }

void ProfileDialogController::OnBtnCloseTouch() { menuScreen().HideDialog(true); }

COMPONENT(ProfileDialogController) {
    EXTENDS(IDialogGUIPanel);
    NEEDS(NameTxt, TrophyScroreTxt, LevelTxt, WinRateTxt, NumberHoursTxt);
    NEEDS(EquipmentSlots, MostUsedEquipmentSlots, AttackNumberTxt, HealthNumberTxt, EnergyNumberTxt);
    NEEDS(AnnounerScrollview, AnnounerScrollviewContent, AnnouncerLeftBtn, AnnouncerRightBtn);
    NEEDS(HorizontalScrollSnap_GC, LoadingScreenScrollViewContent, Paging_GC);
    NEEDS(LoginBtn, GuestTxt, UIDTxt, LastSyncTimeTxt, AuthenticationIcon);
    TAKES(AnnouncerScrollviewSlotPrefab, LoadingScreenSlotPrefab, PrefixUIDTxtText);
    HANDLES(OnBtnCloseTouch, OnBtnAnnounerArrowTouch, OnScrollViewValueChange, OnBtnVipTouch, OnLoginTouch);
}
