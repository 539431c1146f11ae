#pragma once
// Deployment by hand: a finger that was put on a card takes the card's face to the field, drags its team over it and
// drops it.
//
// Both thumbs may play, and one that only holds the phone may lie on a card. The team hangs on the first finger that is
// over the field; the others carry their cards until it has lifted, or drop their teams where they lift themselves.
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

    bool BeginSpawn(GUISlot& card, int finger);  // false when that card cannot be dragged now
    void ClearSpawnningSoldier();                // all fingers lose their cards, and nothing is dropped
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

    struct Hand {  // a finger with a card
        int finger = 0;
        engine::Ref<GUISlot> card;
        engine::Vec2 place;              // on the screen
        bool hasMoved = false;           // until then the card stays where it lies
        bool isInField = false;          // its team has been seen there
        std::optional<float> untilDrop;  // seconds, once the finger was taken away
    };

    void drag(float updateTime);
    bool track(Hand& hand, float updateTime);
    void release(std::size_t number);
    void hangOn(std::size_t number);
    void makeGhost();
    void removeGhost();
    void follow(float updateTime);
    void standAt(engine::Vec2 place);                // with its name
    engine::Vec2 correctPlace(engine::Vec2 finger);  // also decides whether a drop is allowed there
    void enterField();
    void leaveField();
    void showAllowed(bool isAllowed);
    bool drop();
    void endDrag();
    void updatePending(float updateTime);

    std::vector<Hand> hands_;  // the first one has the team
    engine::Ref<ClientTeamSoldier> ghost_;
    engine::Vec2 _SpawnDesPosition;  // where the ghost is going
    engine::Vec3 DeployTxtPositionOffset;
    bool _CanDeploy = false;
    bool isPushed_ = false;  // by a building: the ghost then glides to its place
    int cost_ = 0, level_ = 0;

    std::vector<PendingClientTeam> _PendingClientTeamList;
    int _PendingClientCount = 0;
};
