#pragma once
// What the game tells about its use: events with one parameter and one text each.
//
//   IAnalytics::get().LogEventBattleTripsStartBattle(level);
//
// Every playerLevel is the profile's level at that moment. Nobody hears of a failure.
#include <string>
#include <string_view>

#include "engine/base/Text.h"
#include "engine/scene/World.h"

class IAnalytics {
public:
    static inline engine::Singleton<IAnalytics> Instance;
    static IAnalytics& get();  // one that forgets all where there is no service
    virtual ~IAnalytics() = default;

    virtual void LogEvent(std::string_view eventName, std::string_view eventID, std::string_view eventValue) = 0;

    // ---- looking for a battle: a search begins, ends without another player, finds the computer or a player ----
    void LogEventCallMatch(int playerLevel) { logLevel("BRAKMOOR_FIND_MATCH", "CALL_MATCH", playerLevel); }
    void LogEventCancelMatch(int playerLevel) { logLevel("BRAKMOOR_FIND_MATCH", "CANCEL_MATCH", playerLevel); }
    void LogEventReturnBotUser(int playerLevel) { logLevel("BRAKMOOR_FIND_MATCH", "RETURN_BOT_USER", playerLevel); }
    void LogEventReturnRealUser(int playerLevel) { logLevel("BRAKMOOR_FIND_MATCH", "RETURN_REAL_USER", playerLevel); }

    // ---- battles ----
    void LogEventHeroBattle(int playerLevel, std::string_view unitName) {  // each unit of the deck, localised
        LogEvent("HERO_BATTLE", engine::join("USER_LEVEL_", playerLevel), unitName);
    }
    void LogEventBattleTripsStartBattle(int playerLevel) { logLevel("BATTLE_TRIPS", "START_BATTLE", playerLevel); }
    void LogEventBattleTripsEndBattle(int playerLevel) { logLevel("BATTLE_TRIPS", "END_BATTLE", playerLevel); }
    // In addition, when it is against a player:
    void LogEventBattleRealTripStartBattle(int playerLevel) {
        logLevel("BATTLE_REAL_TRIP", "START_BATTLE", playerLevel);
    }
    void LogEventBattleRealTripEndBattle(int playerLevel) { logLevel("BATTLE_REAL_TRIP", "END_BATTLE", playerLevel); }
    void LogEventDisconnectedWin() { LogEvent("DISCONNECTED_PLAYER", "WIN", ""); }    // the other player left
    void LogEventDisconnectedLose() { LogEvent("DISCONNECTED_PLAYER", "LOSE", ""); }  // this one did
    void LogEventFirstBattleStart() { logOnce("FIRST_BATTLE_START"); }
    void LogEventFirstBattleComplete() { logOnce("FIRST_BATTLE_COMPLETE"); }

    // ---- player ----
    void LogEventUserLogin(std::string_view accountType) {
        LogEvent("BRAKMOOR_USER_LOGIN", "ACCOUNT_TYPE", accountType);
    }
    // The texts of VornUtil::GetGMTTimeWithStringFormat and GetTimeZoneAnalytic.
    void LogEventGMTOpen(std::string_view gmtTime, std::string_view time) {
        LogEvent("BRAKMOOR_ZONE_PLAY", engine::join("GMT_", gmtTime), engine::join("OPEN_AT_", time));
    }
    void LogEventDailyUserLevel(int playerLevel) {
        LogEvent("DAILY_USER_LEVEL", "USER_LEVEL", engine::text(playerLevel));
    }
    void LogEventDailyFirstClaim() { logOnce("FIRST_DAILY_CLAIM"); }

    // ---- shop ----
    void LogEventBuyStaminaFullFill(int playerLevel) { logLevel("FULL_FILL", "FILL", playerLevel); }
    void LogEventBuyStaminaCancel(int playerLevel) { logLevel("FULL_FILL", "CANCEL", playerLevel); }
    void LogEventShopActivity(std::string_view itemName) { LogEvent("SHOP_ACTIVITY", "NORMAL", itemName); }

private:
    void logLevel(std::string_view eventName, std::string_view eventID, int playerLevel) {
        LogEvent(eventName, eventID, engine::join("USER_LEVEL_", playerLevel));
    }
    void logOnce(std::string_view all) { LogEvent(all, all, all); }
};
