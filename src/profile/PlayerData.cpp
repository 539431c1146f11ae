#include "profile/PlayerData.h"

#include <algorithm>
#include <set>

#include "design/DesignHelper.h"
#include "engine/base/Characters.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Screen.h"
#include "names/AnnouncerText.h"
#include "names/UnitClass.h"
#include "profile/AchievementManagerController.h"
#include "profile/GameDataHelper.h"
#include "profile/LastCopy.h"
#include "services/SaveQueue.h"

namespace {

// The stored form of a list of kinds is two lists that belong together.
std::vector<CharacterSoldierKind> joined(const std::vector<SOLDIER_RACE>& races,
                                         const std::vector<SOLDIER_CLASS>& classes) {
    std::vector<CharacterSoldierKind> kinds;
    for (std::size_t i = 0; i < races.size(); ++i) kinds.emplace_back(races[i], classes[i]);
    return kinds;
}

void divide(const std::vector<CharacterSoldierKind>& kinds, std::vector<SOLDIER_RACE>& races,
            std::vector<SOLDIER_CLASS>& classes) {
    races.clear();
    classes.clear();
    for (const CharacterSoldierKind& kind : kinds) {
        races.push_back(kind.SoldierRace);
        classes.push_back(kind.SoldierClass);
    }
}

std::vector<PlayerUsageUnit> unused(const std::vector<CharacterSoldierKind>& kinds) {
    std::vector<PlayerUsageUnit> units;
    for (const CharacterSoldierKind& kind : kinds) units.push_back({kind.SoldierRace, kind.SoldierClass, 0});
    return units;
}

bool isCard(const CharacterSoldierKind& kind) {
    const UnitClass& unit = unitClass(kind.SoldierClass);
    return unit.isCard() && unit.Race == kind.SoldierRace;
}

}  // namespace

void PlayerData::created() {
    VornGameObject::created();
    CreateSingleton(Instance, true, true);
    countedUntil_ = world().clock().uptime();
    if (Instance != this) return;
    IMuteFlags::Instance = this;
    start(saveChanges());
}

void PlayerData::destroyed() {
    if (Instance == this) flush();
    if (IMuteFlags::Instance == this) IMuteFlags::Instance = nullptr;
    VornGameObject::destroyed();
}

void PlayerData::LoadPlayerData() {
    engine::log::info("<>==### LOAD DATA PLAYER 1");
    SAVED_FILE state;
    std::optional<SavedPlayerData> saved = GameDataHelper::LoadPlayerData(&state);
    untouchable_ = state == SAVED_FILE::UNREADABLE ? PROFILE | DECKS | SYNC : 0;
    if (saved)
        SetPlayerData(std::move(*saved));
    else
        createGuest();
    flush();
}

void PlayerData::SetPlayerData(SavedPlayerData data) {
    PlayerDataFile = std::move(data);
    UpdatePlayerData();
}

void PlayerData::createGuest() {
    UnlockSoldierKinds = DesignHelper::GetDesignUnlockNewCharacterByLevel(1);
    BonusSoldierKinds.clear();
    UsageUnits = unused(UnlockSoldierKinds);
    UnlockMap = {MINI_MAP::HOLLY};

    SavedPlayerData& data = PlayerDataFile = SavedPlayerData();
    data.Design_Data = DesignHelper::GetDesignPlayerData(data.Level);
    giveIdentity();
    data.WinnerAnnouncer = ANNOUNCER_TEXT::ANNOUNCER_TEXT_1;
    data.PlayerAchievement = DesignHelper::GetDesignAllAchievementData();
    beginDailyRewards(world().clock().localNow() - engine::TimeSpan::hours(48));  // the first one is ready at once
    data.UnlockableStickerSets = {STICKER_SET::GUNNER, STICKER_SET::TEXT};
    data.MaxRemainStaminaForEnterBattle = data.RemainStaminaForEnterBattle =
        DesignHelper::GetDesignMaxStaminaAtLevel(data.Level);
    data.LastestTimeGiveStamina = data.LastestUpdateFirebaseStorgeTime = world().clock().utcNow();
    SavePlayerData();
    CreateNewPlayerStuffData();
}

void PlayerData::giveIdentity() {
    SavedPlayerData& data = PlayerDataFile;
    if (data.PlayerID.empty()) data.PlayerID = engine::newIdentity();
    if (engine::trim(engine::plainLine(data.PlayerName)).empty())  // nobody could see it
        data.PlayerName =
            "Guest_" + data.PlayerID.substr(data.PlayerID.size() - std::min(data.PlayerID.size(), std::size_t{8}));
}

void PlayerData::UpdatePlayerData() {
    SavedPlayerData& data = PlayerDataFile;
    const std::size_t achievements = data.PlayerAchievement.size();
    bringIntoLimits(data);
    forgetFuture();
    if (data.PlayerAchievement.size() != achievements) SaveAchievements();
    giveIdentity();

    UnlockSoldierKinds = joined(data.UnlockSoldierRaces, data.UnlockSoldierClasses);
    if (UnlockSoldierKinds.empty()) UnlockSoldierKinds = DesignHelper::GetDesignUnlockNewCharacterByLevel(1);
    for (const CharacterSoldierKind& kind : UnlockSoldierKinds)
        engine::log::info("<>==### LoadPlayerData() UnlockSoldierRace: ", kind.SoldierClass, ' ',
                          static_cast<int>(kind.SoldierClass));
    BonusSoldierKinds = joined(data.BonusSoldierRaces, data.BonusSoldierClasses);
    UsageUnits = data.UsageUnits;
    if (UsageUnits.empty()) UsageUnits = unused(UnlockSoldierKinds);
    UnlockMap = data.UnlockMap;
    if (UnlockMap.empty()) {
        UnlockMap = {MINI_MAP::HOLLY};
        data.SelectedMiniMap = MINI_MAP::HOLLY;
    }
    if (data.WinnerAnnouncer.empty()) data.WinnerAnnouncer = ANNOUNCER_TEXT::ANNOUNCER_TEXT_1;

    if (data.DailyCurrentVip == 0) beginDailyRewards(world().clock().localNow().endOfDay());
    loadStuffData();

    int energy = DesignHelper::GetDesignMaxStaminaAtLevel(data.Level);
    if (data.MaxRemainStaminaForEnterBattle == 0) {
        data.RemainStaminaForEnterBattle = energy;
        data.LastestTimeGiveStamina = world().clock().utcNow();
    }
    data.MaxRemainStaminaForEnterBattle = energy;
    data.RemainStaminaForEnterBattle = std::min(data.RemainStaminaForEnterBattle, energy);
}

void PlayerData::forgetFuture() {
    SavedPlayerData& data = PlayerDataFile;
    const engine::DateTime midnight = world().clock().localNow().endOfDay(), now = world().clock().utcNow();
    if (data.DailyDateDayBeginTimeData <= midnight && data.LastestTimeGiveStamina <= now) return;
    data.DailyDateDayBeginTimeData = std::min(data.DailyDateDayBeginTimeData, midnight);
    data.LastestTimeGiveStamina = std::min(data.LastestTimeGiveStamina, now);
    SavePlayerData();
}

void PlayerData::beginDailyRewards(engine::DateTime firstReward) {
    PlayerDataFile.DailyCurrentDay = PlayerDataFile.DailyCurrentVip = 1;
    PlayerDataFile.IsMaxVip = false;
    PlayerDataFile.DailyDateDayBeginTimeData = firstReward;
}

// ---- saving ----

engine::Routine PlayerData::saveChanges() {
    for (std::string scene;;) {
        co_await engine::endOfFrame();
        const std::string& now = world().sceneName();
        const bool isNewScene = scene != now;
        if (isNewScene) scene = now;
        const bool isMenu = now == SCENE_NAME::MENU || now == SCENE_NAME::TUT_MENU;
        if (isNewScene || (changed_ && isMenu))
            flush();
        else
            writeChanges();
        if (!engine::device().isLate) world().part<SaveQueue>().step();
    }
}

void PlayerData::paused(bool isInBackground) {
    if (isInBackground)
        flush();  // the system may end the game there without a word
    else
        forgetFuture();
}

bool PlayerData::flush() {
    SaveQueue& queue = world().part<SaveQueue>();
    queue.wait();
    changed_ |= failed_.exchange(0) | canWait_;
    writeChanges();
    queue.wait();
    queue.step();
    return IsSaved();
}

template <auto save, class Record>
void PlayerData::write(unsigned file, const Record& record) {
    world().part<SaveQueue>().add([this, file, record] {
        if (!(untouchable_ & file) && save(record))
            failed_ &= ~file;
        else
            failed_ |= file;
    });
}

void PlayerData::writeChanges() {
    const unsigned files = std::exchange(changed_, 0);
    canWait_ &= ~files;
    if (files & PROFILE) {
        divide(UnlockSoldierKinds, PlayerDataFile.UnlockSoldierRaces, PlayerDataFile.UnlockSoldierClasses);
        divide(BonusSoldierKinds, PlayerDataFile.BonusSoldierRaces, PlayerDataFile.BonusSoldierClasses);
        PlayerDataFile.UsageUnits = UsageUnits;
        PlayerDataFile.UnlockMap = UnlockMap;
        PlayerDataFile.TotalPlayedTimeTicks += unsavedPlayTicks();
        countedUntil_ = world().clock().uptime();
        write<GameDataHelper::SavePlayerData>(PROFILE, PlayerDataFile);
    }
    if (files & DECKS) write<GameDataHelper::SavePlayerEquipmentDeckCard>(DECKS, PlayerDecksData);
    if (files & SYNC) write<GameDataHelper::SavePlayerStuffData>(SYNC, PlayerStuffDataFile);
}

std::int64_t PlayerData::unsavedPlayTicks() const {
    return engine::TimeSpan::seconds(world().clock().uptime() - countedUntil_).Ticks;
}

int PlayerData::GetHoursFromBeginningToNow() const {
    return static_cast<int>((PlayerDataFile.TotalPlayedTimeTicks + unsavedPlayTicks()) /
                            engine::TimeSpan::hours(1).Ticks);
}

// ---- decks ----

// The cards of a first deck, and what takes the place of a card that nobody knows.
std::vector<CharacterSoldierKind> PlayerData::firstCards() const {
    std::vector<CharacterSoldierKind> cards = UnlockSoldierKinds;
    for (const CharacterSoldierKind& kind : DesignHelper::GetDesignUnlockNewCharacterByLevel(1)) cards.push_back(kind);
    std::set<SOLDIER_CLASS> seen;
    std::erase_if(cards, [&](const CharacterSoldierKind& kind) {
        return !isCard(kind) || !seen.insert(kind.SoldierClass).second;
    });
    return cards;
}

void PlayerData::InitializePlayerDeckData() {
    SAVED_FILE state;
    std::optional<PlayerDecks> saved = GameDataHelper::LoadPlayerEquipmentDeckCard(&state);
    if (state == SAVED_FILE::UNREADABLE) untouchable_ |= DECKS;
    if (!saved) engine::log::info("<>==### InitializePlayerDeckData DECK DATA == NULL ");
    PlayerDecks decks = saved.value_or(PlayerDecks());
    const std::vector<CharacterSoldierKind> cards = firstCards();
    for (SoldierEquippedSlotDeck& deck : decks.Decks)
        for (std::size_t i = 0; i < kDeckSlots; ++i) {
            if (isCard({deck.RACES[i], deck.CLASSES[i]})) continue;
            const auto free = std::ranges::find_if(cards, [&](const CharacterSoldierKind& card) {
                return std::ranges::find(deck.CLASSES, card.SoldierClass) == deck.CLASSES.end();
            });
            if (free == cards.end()) continue;
            deck.RACES[i] = free->SoldierRace;
            deck.CLASSES[i] = free->SoldierClass;
        }
    SetDeckData(decks);        // reaches its file when the player changes a deck
    world().part<LastCopy>();  // has to know what the game begins with
}

void PlayerData::SetDeckData(const PlayerDecks& decks) {
    PlayerDecksData = decks;
    UpdatePlayerDeckData();
}

void PlayerData::UpdatePlayerDeckData() {
    if (PlayerDecksData.DeckActiveIndex >= kDecks) PlayerDecksData.DeckActiveIndex = 0;
    for (int i = 0; i < kDecks; ++i) {
        EQUIPPMENT_SLOTS::SOLDIER_RACES.get()[i] = PlayerDecksData.Decks[i].RACES;
        EQUIPPMENT_SLOTS::SOLDIER_CLASSES.get()[i] = PlayerDecksData.Decks[i].CLASSES;
    }
    const SoldierEquippedSlotDeck& active = PlayerDecksData.Decks[PlayerDecksData.DeckActiveIndex];
    for (int i = 0; i < kDeckSlots; ++i) PLAYER_SCENE_DATA::SLOTS.get()[i] = {active.RACES[i], active.CLASSES[i]};
}

void PlayerData::SavePlayerDeckData(int selectDeck) {
    PlayerDecksData.DeckActiveIndex = static_cast<std::uint8_t>(selectDeck);
    for (int i = 0; i < kDecks; ++i)
        PlayerDecksData.Decks[i] = {EQUIPPMENT_SLOTS::SOLDIER_RACES.get()[i],
                                    EQUIPPMENT_SLOTS::SOLDIER_CLASSES.get()[i]};
    changed_ |= DECKS;
}

// ---- sync record ----

void PlayerData::loadStuffData() {
    SAVED_FILE state;
    std::optional<SavedPlayerStuffData> saved = GameDataHelper::LoadPlayerStuffData(&state);
    if (state == SAVED_FILE::UNREADABLE) untouchable_ |= SYNC;
    if (!saved) return CreateOldPlayerStuffData();
    PlayerStuffDataFile = *saved;
    bringIntoLimits(PlayerStuffDataFile);
    if (PlayerStuffDataFile.SyncXp != 0) return;
    InitSyncXp();
    SavePlayerStuffData();
}

void PlayerData::CreateNewPlayerStuffData() { createStuffData(GAME_SETTING::LASTEST_VERSION); }
// Version 0 starts with the lowest counter, so that any copy in the cloud wins once.
void PlayerData::CreateOldPlayerStuffData() { createStuffData(0); }

void PlayerData::createStuffData(int gameVersion) {
    PlayerStuffDataFile = SavedPlayerStuffData();
    PlayerStuffDataFile.GameVersion = gameVersion;
    PlayerStuffDataFile.Level = PlayerDataFile.Level;
    PlayerStuffDataFile.LevelXp = PlayerDataFile.LevelXP;
    PlayerStuffDataFile.LastSyncFirebaseStorageTime = world().clock().localNow();
    if (gameVersion > 0) InitSyncXp();
    SavePlayerStuffData();
}

void PlayerData::InitSyncXp() {
    engine::log::info("<>==####PlayerStuffDataFile.SyncXp: ", PlayerStuffDataFile.SyncXp);
    if (PlayerStuffDataFile.SyncXp != 0) return;
    PlayerStuffDataFile.SyncXp = ConvertSyncXpFromOldData(PlayerDataFile.Level, PlayerDataFile.LevelXP);
    engine::log::info("<>==####PlayerStuffDataFile.SyncXp 2: ", PlayerStuffDataFile.SyncXp);
}

std::uint64_t PlayerData::ConvertSyncXpFromOldData(int level, int levelXp) {
    return static_cast<std::uint64_t>(std::int64_t{level} * 30000 + levelXp);
}

void PlayerData::AddSyncXp(std::int64_t amount) {
    PlayerStuffDataFile.SyncXp += static_cast<std::uint64_t>(amount);
    SavePlayerStuffData();
}

void PlayerData::IncreaseSyncGameProcessPerBattle(int number) {
    PlayerStuffDataFile.SyncGameProcessPerBattle += number;
    SavePlayerStuffData();
}

void PlayerData::SetAuthenticationMethod(AUTHENTICATION_METHOD method) {
    PlayerStuffDataFile.AuthenticationMethod = method;
    SavePlayerStuffData();
}

void PlayerData::UpdateLastSyncFirebaseStorageTime() {
    PlayerStuffDataFile.LastSyncFirebaseStorageTime = world().clock().localNow();
    SavePlayerStuffData();
}

COMPONENT(PlayerData) {}
