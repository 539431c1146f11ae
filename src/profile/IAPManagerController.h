#pragma once
// Everything that is bought with gems, coins or talent stones. Each purchase answers whether it went through; when the
// money does not suffice, nothing has changed. It is saved, and counts as progress.
#include "services/VornGameObject.h"

#include "names/CharacterSoldierKind.h"

struct SavedPlayerData;

class IAPManagerController : public VornGameObject {
public:
    static inline engine::Singleton<IAPManagerController> Instance;
    void created() override;

    // ---- for gems ----
    bool BuyMap(MINI_MAP mapID);
    bool BuyXpTomeBook(XP_TOME_BOOK levelBook, int price);
    bool BuyTrophyTomeBook(TROPHY_TOME_BOOK levelBook, int price);
    bool BuyTreasureTomeBook(int price);  // only pays: what lies in it is then got with BuyTrophyTomeBook for 0
    bool BuyGoldenAvatar(int price, const CharacterSoldierKind& goldenKind);  // one that is owned costs nothing
    bool BuyStickerSet(int price, STICKER_SET stickerSetID);
    bool BuyFullStamina();  // a gem for each point that is missing
    bool BuyTradingCoin(int price, int value);
    bool BuyTradingTalentStone(int price, int value);

    // ---- for coins ----
    bool BuySoldier(int price, SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass);

    // ---- for talent stones ----
    bool BuyTalent(int price, const CharacterSoldierKind& kind, const TalentTree& talentTree);
};
