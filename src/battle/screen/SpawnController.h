#pragma once
// Deployment by hand: a finger that was put on a card takes the card's face to the field, drags its team over it and
// drops it.
//
// Until the finger lifts, the team is a ghost in the home army: it shrinks away over the cards, stands aside from
// buildings, keeps behind the limit line and dims where it cannot be dropped. A drop is paid and sent at once; the team
// then waits outside the army until the host's answer takes it over, or goes when none comes.
#include <optional>
#include <vector>

#include "battle/screen/DeployPreview.h"
#include "battle/session/BattleInterfaces.h"
#include "engine/base/Ref.h"
#include "engine/pictures/SpriteRenderer.h"
#include "services/VornGameObject.h"

class ClientTeamSoldier;
class GUISlot;

class SpawnController : public VornGameObject, public IBattleController {
public:
    static inline engine::Singleton<SpawnController> Instance;

    void created() override;
    void Initialize() override;
    void UpdateController(float updateTime) override;

    // False when that card cannot be dragged now; the finger is free then.
    bool BeginSpawn(GUISlot& card, int finger);
    void ClearSpawnningSoldier();  // ends a running drag without a drop
    ClientTeamSoldier* GetDraggingSelectedTeam() const { return ghost_.get(); }

    // Hands over the dropped team that waits with this id; null when there is none.
    ClientTeamSoldier* PullPendingClientTeam(int pendingID);

    AlertObjectManager* AlertObjectManager_GC = nullptr;
    DeployTextObject* DeployTxtObject = nullptr;
    FieldGUI* FieldGUI_GC = nullptr;
    engine::SpriteRenderer* LandingPlace = nullptr;  // on the ground under the team

private:
    struct PendingClientTeam {
        engine::Ref<ClientTeamSoldier> PendingTeam;
        int ID = 0;
        float TimeToEnd = 0;  // seconds
    };

    void drag(float updateTime);
    void makeGhost();
    void renewGhost();
    void follow(engine::Vec2 finger, float updateTime);
    void standAt(engine::Vec2 place);                // with its name
    engine::Vec2 correctPlace(engine::Vec2 finger);  // also decides whether a drop is allowed there
    void enterField();
    void leaveField();
    void showAllowed(bool isAllowed);
    void release();
    bool drop();
    void endDrag();
    void updatePending(float updateTime);

    std::optional<int> CurrentActiveFingerID;  // the finger that drags; no other card answers meanwhile
    std::optional<float> untilDrop_;           // seconds, for a team whose finger was taken away
    engine::Ref<GUISlot> card_;
    engine::Ref<ClientTeamSoldier> ghost_;
    engine::Vec2 _SpawnDesPosition;  // where the ghost is going
    engine::Vec3 DeployTxtPositionOffset;
    bool isInField_ = false, _CanDeploy = false;
    bool isPushed_ = false;  // by a building: the ghost then glides to its place
    SOLDIER_RACE race_ = SOLDIER_RACE::NONE;
    SOLDIER_CLASS class_ = SOLDIER_CLASS::NONE;
    int cost_ = 0, level_ = 0;

    std::vector<PendingClientTeam> _PendingClientTeamList;
    int _PendingClientCount = 0;
};
