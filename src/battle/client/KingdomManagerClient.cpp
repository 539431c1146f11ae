/*
 * Turns the host's commands into the two kingdoms on view and updates them each frame. Each side's
 * join fills its part of the screen and spawns its kingdom; the second join also brings the
 * weather and fills the pool. The ready command starts the versus routine, which reads both
 * kingdoms and so must come after both joins. Commands other than join, ready and end go on to the
 * views. home_ and enemy_ are null until their side has joined, and what runs earlier has to check
 * them.
 */
#include "battle/client/KingdomManagerClient.h"

#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/FieldController.h"
#include "battle/client/IBattleScreen.h"
#include "battle/client/PoolingSystemHelper.h"
#include "battle/client/ViewCommands.h"
#include "battle/session/GameManagerController.h"
#include "battle/session/TitanSpawnController.h"
#include "engine/base/Log.h"
#include "engine/pictures/PackSprites.h"
#include "engine/scene/ComponentTable.h"
#include "engine/templates/Template.h"
#include "names/AssetNames.h"
#include "names/VornUtil.h"
#include "services/AudioController.h"
#include "services/ResourceManager.h"

// Needs a living battle: the instance is dereferenced without a check.
static GameManagerController& theBattle() { return *GameManagerController::Instance; }

void KingdomManagerClient::created() {
    VornGameObject::created();
    CreateSingleton(Instance, false, false);
    theBattle().Client_GC = this;
}

void KingdomManagerClient::destroyed() {
    endSounds();
    VornGameObject::destroyed();
}

void KingdomManagerClient::InitializeKingdom() {
    WorldScale = theBattle().GetFlipFromWorld();
    // The kingdoms are spawned below this object and so take over its mirror.
    object().setLocalScale(WorldScale);
}

void KingdomManagerClient::OnExecuteCommands(std::uint32_t, const Command& command) {
    if (const auto* side = command.as<KingdomJoin>())
        join(side->ClientID);
    else if (command.as<BattleReady>())
        start(showVersus());
    else if (const auto* end = command.as<BattleOver>())
        EndGameProcess(!theBattle().GetIsHome(end->LoserID));
    else
        applyToViews(*this, command);
}

void KingdomManagerClient::UpdateClient(float updateTime) {
    const GameManagerController& battle = theBattle();
    // After the end only the elbow room goes on; kingdoms, clock and titan times are no longer
    // updated from here.
    if (battle.IsCompleteBattle) return elbowRoom_.update(updateTime, home_, enemy_, true);
    for (ClientKingdom* kingdom : {home_, enemy_})
        if (kingdom) engine::guarded([&] { kingdom->UpdateKingdom(updateTime); }, "view of ", kingdom->ClientID());
    elbowRoom_.update(updateTime, home_, enemy_, false);
    IBattleScreen::current().UpdateBattleTime(battle.Pace.BattleTimeManager.GetFullTime());
    showTitanTimes();
}

// ---- the two sides ----

engine::Checked<ClientKingdom> KingdomManagerClient::GetKingdom(std::string_view clientID) const {
    for (ClientKingdom* kingdom : {home_, enemy_})
        if (kingdom && kingdom->ClientID() == clientID) return kingdom;
    return nullptr;
}

void KingdomManagerClient::join(const std::string& clientID) {
    BattleSide* side = theBattle().Sides.find(clientID);
    // An unknown ID or a repeated join changes nothing, so the steps for both sides at the end run
    // only once.
    if (!side || GetKingdom(clientID)) return;
    fillScreen(*side);

    const auto prefab = engine::load<engine::Template>(GAME_PATH::KINGDOM_PREFAB_PATH);
    if (!prefab) return engine::log::error("No battle without ", GAME_PATH::KINGDOM_PREFAB_PATH);
    auto& kingdom = *prefab->spawn(&object()).component<ClientKingdom>();
    kingdom.object().setName(side->Name);
    (side->IsHome ? home_ : enemy_) = &kingdom;
    FieldController* field = FieldController::Instance;
    if (field) field->GenerateMap(clientID, side->MiniMap);
    kingdom.Initialize(*side, side->IsHome ? 0 : 1);
    // The sides may join in either order; the first one stops here, because the pool needs both
    // decks.
    if (!home_ || !enemy_) return;
    if (field) field->GenerateWeather();
    fillPool();
}

void KingdomManagerClient::fillScreen(const BattleSide& side) {
    IBattleScreen& screen = IBattleScreen::current();
    const int index = side.IsHome ? 0 : 1;
    screen.InitializeGUIStamina(side.ClientID, index);
    screen.InitializeSlots(side.ClientID, index);
    if (side.IsHome) {
        screen.InitializeUpgradeGUI(side.ClientID);
        screen.SetStartBattleHomeSlogan(side.Announce);
        screen.SetPlayerNameTxt(side.Name);
        screen.SetPlayerTrophyTxt(side.TrophyScore);
        screen.DisplayNextTitanTime(false);  // until the first one has landed
    } else {
        screen.SetEnemyNameTxt(side.Name);
        screen.SetEnemyTrophyTxt(side.TrophyScore);
        screen.SetStartBattleVisitorSlogan(side.Announce);
    }
    // The slots were initialized above; the cards follow in deck order.
    for (const CharacterSoldierKind& card : side.Deck) {
        const Ser_Soldier design = side.design(card.SoldierRace, card.SoldierClass, 1);
        screen.createSlots(side.ClientID, card, design.Level, design.Cost, !side.IsHome);
    }
}

void KingdomManagerClient::fillPool() {
    auto classesOf = [](const BattleSide& side) {
        // The titan of the side's own map comes first, then its cards: a deck of 8 gives 9
        // classes. Duplicates are kept.
        std::vector<SOLDIER_CLASS> classes{TitanSpawnController::GetTitanSoldierClass(side.MiniMap)};
        for (const CharacterSoldierKind& card : side.Deck) classes.push_back(card.SoldierClass);
        return classes;
    };
    std::vector<SOLDIER_CLASS> own = classesOf(home_->side()), foreign = classesOf(enemy_->side());
    // Must come before the two lists are joined below, since the pool takes own and foreign
    // classes apart.
    PoolingSystemHelper::SetUpPoolingSystem(own, foreign);
    engine::load<engine::Template>("Prefabs/Select/DeployClockController");  // its pictures come with the others
    // Packs what is loaded by now, so it has to follow the pool and the clock.
    packPictures();
    AudioController& audio = AudioController::get();
    audio.PrepareInGameMusic();
    // From here on the list holds both sides, as the sounds are not prepared per side.
    own.insert(own.end(), foreign.begin(), foreign.end());
    audio.PrepareInGameSounds(own);
}

// The castles are too large. Of the cards there may be many from the menu.
void KingdomManagerClient::packPictures() {
    // Both kingdoms must have joined: their decks are read without a check. A card's picture
    // depends on whose deck it is in, so the same card in both decks is asked for once per side.
    std::vector<const engine::Sprite*> cards;
    for (const ClientKingdom* kingdom : {home_, enemy_})
        for (const CharacterSoldierKind& card : kingdom->side().Deck)
            cards.push_back(ResourceManager::GetSlotSprite(card.SoldierRace, card.SoldierClass, !kingdom->IsHome(),
                                                           false, card.SoldierSkinType));
    engine::packSprites(
        world(),
        {"units/", "effects/", "buildings/ash", "buildings/cannon", "buildings/fence", "buildings/gate",
         "buildings/missiles", "buildings/queen", "buildings/wall_column", "scenery/things", "screen/battle",
         "screen/bars", "screen/deploy_clock", "screen/pieces", "screen/upgrade_alert"},
        cards);
}

// ---- start ----

engine::Routine KingdomManagerClient::showVersus() {
    const BattleKind kind = theBattle().kind();
    // Either way the routine waits first, so nothing below runs while the ready command is still
    // being carried out.
    if (kind.isLesson())
        co_await engine::seconds(3);
    else
        co_await engine::nextFrame();

    engine::log::info("<>===### OnCommand Ready Battle 1 ##-->");
    const BattleSide &home = home_->side(), &enemy = enemy_->side();
    IBattleScreen& screen = IBattleScreen::current();
    screen.SetStartBattleHomeName(home.Name);
    screen.SetStartBattleVisitorName(enemy.Name);
    screen.SetStarPanelNames(home.Name, enemy.Name);
    engine::log::info("<>===### OnCommand Ready Battle ##-->");
    // Nothing here waits for the animation, so the screen gets a callback that does nothing.
    const IBattleScreen::Callback nothing = [] {};
    if (kind.isLesson())
        screen.PlayStartBattleForTutorialAnim(nothing);
    else
        screen.PlayStartBattleAnim(nothing);
    if (kind.isOnline()) engine::log::info("<>===### Battle Real Trip Start");
}

// ---- during the battle ----

void KingdomManagerClient::showTitanTimes() {
    constexpr float kWarning = 3;  // seconds before the first pair
    const GameManagerController& battle = theBattle();
    const TitanSpawnController& titans = *battle.TitanSpawner_GC;
    IBattleScreen& screen = IBattleScreen::current();
    // Stands before the return below, so that replays and lessons with a tutorial show the clock
    // too, though they get no warning.
    if (titans.hasStarted()) screen.UpdateNexTitanTime(VornUtil::GetClockText(titans.secondsToNextTitan()));
    if (battle.kind().isReplay() || battle.Tutorial_GC) return;
    const float untilFirst = titans.TitanBeginTime - battle.Pace.BattleTimeManager.BattleTime;
    // With a first pair due at 60 s, the warning holds from 57 s until just before 60 s, where the
    // remaining time is 0.
    const bool isWarning = untilFirst > 0 && untilFirst <= kWarning;
    // The screen is told only when the state changes; otherwise the warning would be started or
    // stopped again each frame.
    if (std::exchange(isTitanWarning_, isWarning) == isWarning) return;
    if (isWarning)
        screen.ShowWarningTitanAppearance();
    else
        screen.StopWarningTitanAppearance(true);
}

ClientSoldier* KingdomManagerClient::GetNearestEnemyTargetForHome(const std::string& clientID, engine::Vec3 position,
                                                                  float boundRange, float rangeFind,
                                                                  SoldierTypes attackTypes) const {
    ClientSoldier* nearest = nullptr;
    // Starts as the find range and shrinks to the distance of the nearest unit so far.
    float best = rangeFind;
    for (const ClientKingdom* kingdom : {home_, enemy_}) {
        // An ID that fits neither side leaves both kingdoms to be searched.
        if (!kingdom || kingdom->ClientID() == clientID) continue;
        for (const ClientTeamSoldier* team : kingdom->Army) {
            // The attack types are checked once for the whole team, death below for each soldier,
            // as the dead can still be in the list.
            if (!team->CheckCanAttack(attackTypes)) continue;
            for (ClientSoldier* soldier : team->Soldiers) {
                if (soldier->State == SOLDIER_STATE::DEATH) continue;
                // Measured in the plane, without depth, and less the seeker's own size; it is
                // negative when the target's place lies within that size.
                const float way = distance(soldier->object().position().xy(), position.xy()) - boundRange;
                // The first unit may stand exactly at the limit, later ones must be strictly
                // nearer. With a range of 5 and a size of 0.5, a unit 5.5 away is found, and a
                // second at 5.5 does not replace it.
                if (nearest ? way >= best : way > best) continue;
                best = way;
                nearest = soldier;
            }
        }
    }
    return nearest;
}

COMPONENT(KingdomManagerClient) {}
