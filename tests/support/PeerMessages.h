#pragma once
// What another player's program may say: each line of a text is one message. One that begins with "g" goes to the
// guest, every other one to the host; "ME" and "YOU" stand for the client ids of the sender and the receiver.
#include "battle/session/NetworkServerController.h"
#include "battle/session/OnlineBattle.h"
#include "engine/base/Text.h"

inline void sendMessages(OnlineBattle& online, std::string_view text) {
    for (std::string line : engine::split(text, '\n')) {
        const bool isForGuest = line.starts_with('g');
        GameManagerController& battle = isForGuest ? *online.b.battle : *online.a.battle;
        const std::string& sender = isForGuest ? online.a.battle->GetClientID() : online.b.battle->GetClientID();
        line = engine::replaceAll(engine::replaceAll(line, "ME", sender), "YOU", battle.GetClientID());
        engine::World::Use use(battle.world());
        battle.NetworkServer_GC->OnReceiveMessageFromServer(std::string_view(line).substr(isForGuest ? 1 : 0));
    }
}
