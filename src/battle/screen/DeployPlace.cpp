/*
 * Moves a team's place out of a round castle or a rectangular fence part, normally leaving half
 * the team's width between its middle and the edge.
 */
#include "battle/screen/DeployPlace.h"

#include "names/BattlePositions.h"

using namespace engine;

namespace {
constexpr float kGateReach = 0.3f;  // so near to the wall's archers a team goes to the road
constexpr float kRoadBelow = 0.2f;
}  // namespace

Vec2 pushOffCastle(Vec2 place, float width, Vec2 castle, float radius, const Rect& field) {
    Vec2 way = place - castle;
    float distance = way.length();
    // A place exactly on the castle's middle has no direction and goes towards smaller x.
    way = distance > 0 ? way / distance : Vec2{-1, 0};
    Vec2 pushed = castle + way * (width / 2 + radius);
    if (pushed.x >= field.min.x) return pushed;
    return {field.min.x, pushed.y > castle.y ? castle.y + radius : castle.y - radius};
}

Vec2 pushOffFence(Vec2 place, float width, const Rect& fence, float limit) {
    // For a fence from x 1 to 2, a place at 1.8 and width 1, limit 3 gives x 2.5, but limit 2.9
    // gives 0.5.
    bool isRight = place.x >= fence.center().x && fence.max.x + width <= limit;
    float x = isRight ? fence.max.x + width / 2 : fence.min.x - width / 2;
    float wall = x < 0 ? PRE_DEFINE_POSITION::BLUE_WALL_POS_Y : PRE_DEFINE_POSITION::RED_WALL_POS_Y;
    return {x, std::abs(place.y - wall) <= kGateReach ? wall - kRoadBelow : place.y};
}
