#pragma once
// The view side of a battle: both kingdoms, and everything that the host's commands do to them.
//
// The device that does not host shows the field mirrored, so that its own side stands on the left too. This object
// carries the mirror (x scale -1) and nothing but the two kingdoms hangs below it. Places below it are read and written
// in the world, as the player sees them; x from a host command is multiplied by WorldScale.x first.
#include <string>
#include <string_view>

#include "battle/client/ElbowRoom.h"
#include "battle/session/BattleInterfaces.h"
#include "design/Records.h"
#include "engine/base/Vec.h"
#include "services/VornGameObject.h"

class BattleSide;
class ClientKingdom;
class ClientSoldier;

class KingdomManagerClient : public VornGameObject, public IBattleClient {
public:
    static engine::Checked<KingdomManagerClient> current() { return Instance.get(); }  // null in a battle without views

    void created() override;
    void destroyed() override;
    void Initialize() override {}
    void InitializeKingdom() override;
    void OnExecuteCommands(std::uint32_t frameIndex, const Command& command) override;
    void UpdateClient(float updateTime) override;

    engine::Checked<ClientKingdom> HomeKingdom() const { return home_; }    // null before its join
    engine::Checked<ClientKingdom> EnemyKingdom() const { return enemy_; }  // null before its join
    engine::Checked<ClientKingdom> GetKingdom(std::string_view clientID) const;
    // The nearest unit that does not belong to that side, within the find range of a body of that size.
    ClientSoldier* GetNearestEnemyTargetForHome(const std::string& clientID, engine::Vec3 position, float boundRange,
                                                float rangeFind, SoldierTypes attackTypes) const;

    void packPictures();  // of all that is loaded now, so that the battle is painted in few calls

    engine::Vec3 WorldScale{1, 1, 1};

private:
    static inline engine::Singleton<KingdomManagerClient> Instance;

    void join(const std::string& clientID);
    void fillScreen(const BattleSide& side);
    void fillPool();
    engine::Routine showVersus();
    void showTitanTimes();
    void EndGameProcess(bool isWin);
    void endSounds();  // also when the battle is left before its end

    ClientKingdom *home_ = nullptr, *enemy_ = nullptr;
    ElbowRoom elbowRoom_;
    bool isTitanWarning_ = false;
};
