/*
 * Finds out what is wanted, and when, by playing the game itself. findPacks starts a fresh world
 * for one seed after another until each land has come up. In it a NewPlayer steps the world, and
 * step notes clips and picture pieces with their first frame in whichever map the caller passes,
 * so the choice of map decides the pack. At the end takeShared moves what several lands have in
 * common into a map of its own.
 */
#include "tools/pack/Needs.h"

#include <algorithm>
#include <stdexcept>

#include "app/Game.h"
#include "battle/ai/AIManager.h"
#include "battle/model/HostServerGameManager.h"
#include "battle/session/GameManagerController.h"
#include "battle/session/NetworkServerController.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/TexturePages.h"
#include "engine/sound/AudioSource.h"
#include "names/GameSettings.h"
#include "profile/PlayerData.h"
#include "services/ChangingSettings.h"

using namespace engine;

namespace {

GameManagerController* battle() { return GameManagerController::Instance; }

using Needs = std::map<std::string, std::uint64_t>;

class NewPlayer {
public:
    void goOn(float seconds, Needs& seen) {
        for (float waited = 0; waited < seconds; waited += kStep) step(seen);
    }
    template <class Condition>
    void until(const char* what, Condition isSo, Needs& seen) {
        // Measured by the world's clock, which moves on with the steps. The condition is asked
        // first, so one that already holds costs no step.
        constexpr double kPatience = 300;  // seconds
        for (const double end = world_.unscaledTime() + kPatience; !isSo(); step(seen))
            if (world_.unscaledTime() > end) throw std::runtime_error(join("a new player never comes to ", what));
    }

    void awaitFight(std::string_view scene, Needs& seen) {
        // The controller is tested before its clock is read, as Instance may still be null while
        // the scene comes up.
        auto runs = [&] { return world_.sceneName() == scene && battle() && battle()->Pace.BattleTimeManager.Running; };
        until("a battle", runs, seen);
    }
    // Both sides play all their cards. Then they raise their kingdoms, twice, and the enemy's castle falls.
    void fight(std::string_view scene, Needs& seen, Needs& later) {
        const BattleSide* const sides[] = {battle()->Sides.home(), battle()->Sides.enemy()};
        for (const BattleSide* side : sides) playAll(*side);
        // What the first cards bring goes to seen. From the upgrades on it goes to later, so that
        // it doesn't swell the packs loaded first.
        goOn(25, seen);
        for (int level = 2; level <= 3; ++level) {
            for (const BattleSide* side : sides)
                battle()->NetworkServer_GC->ExecuteOnHost(KingdomUpgrade{side->ClientID});
            for (const BattleSide* side : sides) playAll(*side);
            goOn(20, later);
        }
        ServerPillar& castle = battle()->host()->GetKingdom(AIManager::ClientID)->GetMainPillar();
        // The battle may have ended by itself during the play above. Then no blow is struck, and
        // the wait below returns at once.
        if (!battle()->IsCompleteBattle)
            castle.IBattleObjectInjure({.Power = 1'000'000, .Attacker = {battle()->GetClientID(), 0, 0}});
        auto isOver = [] { return battle()->IsCompleteBattle; };
        until("the end of a battle", isOver, later);
        // What follows the end is noted too, for 20 seconds or until another scene comes.
        for (float waited = 0; waited < 20 && world_.sceneName() == scene; waited += kStep) step(later);
    }

private:
    void step(Needs& seen) {
        world_.step();
        // try_emplace leaves an existing entry alone, so the first frame stays.
        for (const AudioSystem::Voice& voice : world_.system<AudioSystem>().voices())
            if (voice.clip) seen.try_emplace(voice.clip->name, world_.frame());
        // Pictures are looked for only in frames that divide by 5: one that appears in frame 11 is
        // noted with 15, and one gone before 15 isn't noted.
        if (world_.frame() % 5) return;
        paintWorld(world_, list_);
        for (const DrawList::Batch& batch : list_.batches())
            for (std::uint32_t i = 0; i < batch.pageCount; ++i)
                if (const TexturePage* page = texturePages().find(batch.pages[i]))
                    for (const PagePiece& piece : page->pieces) seen.try_emplace(piece.file->path, world_.frame());
    }
    static void playAll(const BattleSide& side) {
        // Each side gets a column, at x -1 or 1, that grows upwards from -1.5: its fourth card
        // stands at 0.
        Vec2 place{side.IsHome ? -1.0f : 1.0f, -1.5f};
        for (const CharacterSoldierKind& card : side.Deck) {
            battle()->NetworkServer_GC->ExecuteOnHost(
                SpawnArmy{side.ClientID, 0, card.SoldierRace, card.SoldierClass, side.Level, place});
            place.y += 0.5f;
        }
    }

    // Bound when the player is made, so a world must be in use by then and must outlive him.
    World& world_ = World::current();
    DrawList list_;
};

// Takes out of all what only one of them has; the rest is what they share.
Needs takeShared(std::map<MINI_MAP, Needs>& lands) {
    Needs shared;
    for (const auto& [land, needs] : lands)
        for (const auto& [name, frame] : needs) {
            // The count includes the land itself, so 2 means one other land. A name in two of
            // three lands is thus shared already, with the earlier frame: 90 and 60 give 60.
            const auto others =
                std::ranges::count_if(lands, [&](const auto& other) { return other.second.contains(name); });
            if (others > 1) shared[name] = std::min(shared.try_emplace(name, frame).first->second, frame);
        }
    // Only now, as erasing during the count would make a name look like the property of the last
    // land that has it.
    for (auto& [land, needs] : lands)
        std::erase_if(needs, [&](const auto& need) { return shared.contains(need.first); });
    return shared;
}

}  // namespace

std::vector<Pack> findPacks() {
    std::map<MINI_MAP, Needs> lands;
    Needs splash, later, menu;
    for (std::uint64_t seed = 1; lands.size() < enumCount<MINI_MAP>; ++seed) {
        World world(World::Options{.seed = seed});
        World::Use use(world);
        NewPlayer player;
        Needs seen;
        startGame(world, SCENE_NAME::SPLASH);
        player.goOn(1, splash);
        player.awaitFight(SCENE_NAME::TUT_GAMEPLAY, seen);
        const MINI_MAP land = battle()->Sides.enemy()->MiniMap;
        // A land met before is dropped together with what was seen on the way to it; only splash
        // keeps its notes.
        if (lands.contains(land)) continue;
        player.fight(SCENE_NAME::TUT_GAMEPLAY, seen, later);
        lands[land] = std::move(seen);
        // The menu and the offline battle are played once, after the first land.
        if (lands.size() > 1) continue;

        player.goOn(10, menu);
        GAME_SETTING::GAME_MODE = GAME_MODE::OFFLINE;
        world.loadScene(std::string(SCENE_NAME::GAMEPLAY));
        player.awaitFight(SCENE_NAME::GAMEPLAY, menu);
        player.fight(SCENE_NAME::GAMEPLAY, menu, menu);
    }
    // The order matters: the packer puts a file into the first pack that names it, so what is in
    // both "first" and "menu" lies in "first". takeShared must also run before the loop below,
    // since it strips the lands.
    std::vector<Pack> packs{{"splash", std::move(splash)}, {"first", takeShared(lands)}};
    for (auto& [land, needs] : lands) packs.push_back({lowerCase(join(land)), std::move(needs)});
    packs.push_back({"later", std::move(later)});
    packs.push_back({"menu", std::move(menu)});
    return packs;
}
