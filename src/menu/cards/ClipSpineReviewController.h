#pragma once
// A small scene that shows what is special about a unit: it comes to some men of straw and deals with them, over and
// over. Its row in the table of clips says how.
#include "battle/client/FlyingShot.h"
#include "design/Records.h"
#include "engine/controls/CanvasGroup.h"
#include "engine/pictures/Skeleton.h"
#include "menu/cards/ClipTable.h"
#include "menu/shell/Menu.h"
#include "services/VornGameObject.h"

class ClipSpineReviewController : public VornGameObject {
public:
    void Initialize(const CharacterSoldierKind& kind, const ClipRow& row);  // once; it is not seen yet
    void StartReview();                                                     // from its beginning
    void StopReview(Action end = {});                                       // fades out, then calls
    void ChangeSkin(SOLDIER_SKIN_TYPE skin);                                // and begins anew

    int strikes() const { return strikes_; }  // so far

    engine::SceneObject* ParentPnl = nullptr;    // where the figures stand
    engine::SceneObject* ShotsPnl = nullptr;     // in front of them
    engine::CanvasGroup* FightersPnl = nullptr;  // both; the land stays when they fade

private:
    struct Fighter {
        engine::SceneObject* Body = nullptr;  // which moves
        engine::Skeleton* Figure = nullptr;
        engine::Skeleton* Pet = nullptr;  // that it rides
        engine::Vec3 Home, Stand;         // where it begins, and from where it strikes
    };
    struct Dummy {
        engine::Skeleton* Figure = nullptr;
        engine::SceneObject* Effect = nullptr;  // what a hit leaves for a while
    };

    engine::SceneObject& addPlace(engine::Vec3 place);
    engine::Skeleton& addFigure(engine::SceneObject& parent, std::string_view path);
    Fighter addFighter(const CharacterSoldierKind& kind, engine::Vec3 home);
    void addFighters();
    void addDummies();
    void wear();
    void reset();
    void fade(engine::CanvasGroup& group, float alpha, float delay, Action end);

    engine::Routine play();
    engine::Routine summon();
    engine::Routine fight(std::size_t number, bool comes);
    engine::Routine shoot(std::size_t number);
    engine::Routine suffer(std::size_t dummy);
    void strike(std::size_t number);
    void hit(std::size_t number);
    void act(const Fighter& fighter, std::string_view animation, bool isLoop) const;

    CharacterSoldierKind kind_, fighterKind_;  // the second differs for a summoner: the units that he calls
    const ClipRow* row_ = nullptr;
    Ser_Soldier design_;  // of the fighters
    Fighter summoner_;
    std::vector<Fighter> fighters_;
    std::vector<Dummy> dummies_;
    int blows_ = 1;         // of a fighter in a row
    std::size_t done_ = 0;  // fighters that have struck in this round
    int suffering_ = 0;     // dummies that are hit or under an effect
    int strikes_ = 0;
    float effectSeconds_ = 0;
};
