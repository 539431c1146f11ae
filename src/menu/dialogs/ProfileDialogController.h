#pragma once
// The player at a glance: record, deck, favourites, lands and account. The words for a victory are chosen here.
#include "engine/controls/Image.h"
#include "engine/controls/SnapView.h"
#include "engine/controls/TextControl.h"
#include "engine/templates/Template.h"
#include "menu/shell/IDialogGUIPanel.h"
#include "services/ScrollViewSnapPagingController.h"

class ProfileDialogController : public IDialogGUIPanel {
public:
    void Initialize() override;
    void PrepareShowDialog() override;

    void OnBtnCloseTouch();
    void OnBtnAnnounerArrowTouch(bool isLeft);
    void OnScrollViewValueChange();  // of the words for a victory
    void OnBtnVipTouch();
    void OnLoginTouch();

    engine::TextControl *NameTxt = nullptr, *TrophyScroreTxt = nullptr, *LevelTxt = nullptr, *WinRateTxt = nullptr,
                        *NumberHoursTxt = nullptr;
    std::vector<engine::Image*> EquipmentSlots, MostUsedEquipmentSlots;  // pictures of cards
    engine::TextControl *AttackNumberTxt = nullptr, *HealthNumberTxt = nullptr, *EnergyNumberTxt = nullptr;

    engine::SnapView *AnnounerScrollview = nullptr, *HorizontalScrollSnap_GC = nullptr;
    engine::SceneObject *AnnounerScrollviewContent = nullptr, *LoadingScreenScrollViewContent = nullptr;
    engine::Checked<const engine::Template> AnnouncerScrollviewSlotPrefab, LoadingScreenSlotPrefab;
    engine::Image *AnnouncerLeftBtn = nullptr, *AnnouncerRightBtn = nullptr;
    ScrollViewSnapPagingController* Paging_GC = nullptr;

    engine::SceneObject* LoginBtn = nullptr;  // for a guest who can have an account
    engine::TextControl* GuestTxt = nullptr;  // for one who can't
    engine::TextControl *UIDTxt = nullptr, *LastSyncTimeTxt = nullptr;
    engine::Image* AuthenticationIcon = nullptr;
    std::string PrefixUIDTxtText;

private:
    void showRecord();
    void showDeck();
    void showMostUsed();
    void showAnnouncer();
    void showLands();
    void showAccount();
    void refreshArrows();

    bool _IsInit = true;  // until the first opening no turned page is the player's choice
    std::size_t shownLands_ = 0;
};
