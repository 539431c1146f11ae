#include "profile/PlayerData.h"

#include <algorithm>

#include "design/DesignHelper.h"
#include "engine/base/Log.h"
#include "engine/scene/ComponentTable.h"
#include "names/AnnouncerText.h"
#include "names/UnitClass.h"
#include "profile/AchievementManagerController.h"
#include "profile/GameDataHelper.h"
#include "services/SaveQueue.h"

namespace {

bool isKnown(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
    const UnitClass& unit = unitClass(soldierClass);
    return unit.Class != SOLDIER_CLASS::NONE && unit.Race == race;
}
bool isKnown(const CharacterSoldierKind& kind) { return isKnown(kind.SoldierRace, kind.SoldierClass); }
bool isKnown(const PlayerUsageUnit& unit) { return isKnown(unit.SoldierRace, unit.SoldierClass); }
template <engine::NamedEnum E>
bool isKnown(E value) {
    return engine::enumHas<E>(static_cast<int>(value));
}

// What a stored file names and this game doesn't know is left out; the rest of the profile counts.
template <class T>
void dropUnknown(std::vector<T>& list) {
    std::erase_if(list, [](const T& entry) { return !isKnown(entry); });
}

// The stored form of a list of kinds is two lists that belong together.
std::vector<CharacterSoldierKind> joined(const std::vector<SOLDIER_RACE>& races,
                                         const std::vector<SOLDIER_CLASS>& classes) {
    std::vector<CharacterSoldierKind> kinds;
    for (std::size_t i = 0; i < std::min(races.size(), classes.size()); ++i) kinds.emplace_back(races[i], classes[i]);
    dropUnknown(kinds);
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

bool isUsable(const PlayerDecks& decks) {
    for (const SoldierEquippedSlotDeck& deck : decks.Decks)
        for (int i = 0; i < kDeckSlots; ++i)
            if (!isKnown(deck.RACES[i], deck.CLASSES[i]) || !unitClass(deck.CLASSES[i]).isCard()) return false;
    return true;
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
    if (std::optional<SavedPlayerData> saved = GameDataHelper::LoadPlayerData())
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
    auto& slots = PLAYER_SCENE_DATA::SLOTS.get();  // the first decks are made of them
    std::copy_n(UnlockSoldierKinds.begin(), std::min(UnlockSoldierKinds.size(), slots.size()), slots.begin());

    SavedPlayerData& data = PlayerDataFile = SavedPlayerData();
    data.Design_Data = DesignHelper::GetDesignPlayerData(data.Level);
    data.PlayerID = engine::newIdentity();
    data.PlayerName = "Guest_" + data.PlayerID.substr(data.PlayerID.size() - 8);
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

void PlayerData::UpdatePlayerData() {
    SavedPlayerData& data = PlayerDataFile;
    data.Level = std::max(data.Level, 1);
    if (data.Design_Data.NextLevelExpPoint <= 0)  // else every battle would raise the level
        data.Design_Data = DesignHelper::GetDesignPlayerData(std::min(data.Level, GAME_SETTING::MAX_PLAYER_LEVEL));
    if (!isKnown(data.SelectedMiniMap)) data.SelectedMiniMap = MINI_MAP::HOLLY;
    for (auto* kinds :
         {&data.UnlockGoldenSkinTypes, &data.UnlockUltimateSkinTypes, &data.EquippedSkinTypes, &data.NewUnits})
        dropUnknown(*kinds);
    dropUnknown(data.UnlockableStickerSets);
    for (CharacterSoldierKind& kind : data.EquippedSkinTypes)
        for (int& branch : kind.TalentBranchSelectedIndices)
            if (branch < 0 || branch > 9) branch = 0;  // they travel as one digit each
    for (CharacterSoldierKind& hero : data.RotationHeroes)
        if (!isKnown(hero)) hero = {};

    UnlockSoldierKinds = joined(data.UnlockSoldierRaces, data.UnlockSoldierClasses);
    for (const CharacterSoldierKind& kind : UnlockSoldierKinds)
        engine::log::info("<>==### LoadPlayerData() UnlockSoldierRace: ", kind.SoldierClass, ' ',
                          static_cast<int>(kind.SoldierClass));
    BonusSoldierKinds = joined(data.BonusSoldierRaces, data.BonusSoldierClasses);
    UsageUnits = data.UsageUnits;
    dropUnknown(UsageUnits);
    if (UsageUnits.empty()) UsageUnits = unused(UnlockSoldierKinds);
    UnlockMap = data.UnlockMap;
    dropUnknown(UnlockMap);
    if (UnlockMap.empty()) {
        UnlockMap = {MINI_MAP::HOLLY};
        data.SelectedMiniMap = MINI_MAP::HOLLY;
    }
    if (data.WinnerAnnouncer.empty()) data.WinnerAnnouncer = ANNOUNCER_TEXT::ANNOUNCER_TEXT_1;

    std::vector<AchievementData> all = DesignHelper::GetDesignAllAchievementData();
    if (std::size_t known = data.PlayerAchievement.size(); known < all.size()) {
        data.PlayerAchievement.insert(data.PlayerAchievement.end(), all.begin() + static_cast<std::ptrdiff_t>(known),
                                      all.end());
        SaveAchievements();
    }
    if (data.DailyCurrentVip == 0) beginDailyRewards(world().clock().localNow().endOfDay());
    loadStuffData();

    int energy = DesignHelper::GetDesignMaxStaminaAtLevel(data.Level);
    if (data.MaxRemainStaminaForEnterBattle == 0) {
        data.RemainStaminaForEnterBattle = energy;
        data.LastestTimeGiveStamina = world().clock().utcNow();
    }
    data.MaxRemainStaminaForEnterBattle = energy;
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
        const bool isNewScene = std::exchange(scene, now) != now;
        const bool isBattle = now == SCENE_NAME::GAMEPLAY || now == SCENE_NAME::TUT_GAMEPLAY;
        if (isNewScene || (changed_ && !isBattle))
            flush();
        else
            writeChanges();
        world().part<SaveQueue>().report();
    }
}

void PlayerData::paused(bool isInBackground) {
    if (isInBackground) flush();  // the system may end the game there without a word
}

bool PlayerData::flush() {
    SaveQueue& queue = world().part<SaveQueue>();
    queue.wait();
    changed_ |= failed_.exchange(0);
    writeChanges();
    queue.wait();
    queue.report();
    return IsSaved();
}

template <auto save, class Record>
void PlayerData::write(unsigned file, const Record& record) {
    world().part<SaveQueue>().add([this, file, record] {
        if (save(record))
            failed_ &= ~file;
        else
            failed_ |= file;
    });
}

void PlayerData::writeChanges() {
    const unsigned files = std::exchange(changed_, 0);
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

void PlayerData::InitializePlayerDeckData() {
    std::optional<PlayerDecks> saved = GameDataHelper::LoadPlayerEquipmentDeckCard();
    if (saved && isUsable(*saved)) return SetDeckData(*saved);
    engine::log::info("<>==### InitializePlayerDeckData DECK DATA == NULL ");
    PlayerDecks decks;
    for (SoldierEquippedSlotDeck& deck : decks.Decks)
        for (int i = 0; i < kDeckSlots; ++i) {
            deck.RACES[i] = PLAYER_SCENE_DATA::SLOTS.get()[i].SoldierRace;
            deck.CLASSES[i] = PLAYER_SCENE_DATA::SLOTS.get()[i].SoldierClass;
        }
    SetDeckData(decks);  // reaches its file when the player changes a deck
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
    std::optional<SavedPlayerStuffData> saved = GameDataHelper::LoadPlayerStuffData();
    if (!saved) return CreateOldPlayerStuffData();
    PlayerStuffDataFile = *saved;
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
