#pragma once
// Keeps figures apart. Units stand and march much closer together than they are wide, so each is drawn a little aside
// from its place (ClientSoldier::Aside): they part as far as they hide each other, and enemies stay face to face.
// Places, ranges and the host know nothing of it.
#include <vector>

#include "engine/base/Vec.h"

class ClientKingdom;
class ClientPillar;
class ClientSoldier;
class ClientTeamSoldier;

class ElbowRoom {
public:
    // Once a frame, when the units have taken their steps.
    void update(float updateTime, const ClientKingdom* home, const ClientKingdom* enemy, bool isOver);

    static constexpr float kFarthest = 1;  // world units from its place, as long as there is fighting

private:
    struct Figure {
        ClientSoldier* unit;
        engine::Vec2 place, shown;  // of its feet
        engine::Vec2 middle, size;  // of the box that it fills; flyers hover
        int side;
        const ClientTeamSoldier* team;
        bool isFlying;
        bool isWaiting;  // to drop in
        bool isFalling;  // from the sky; it comes down where it should
        engine::Vec2 push{};

        float area() const { return size.x * size.y; }
        float weight() const { return isFalling ? 1000 : area(); }
    };
    void collect(const ClientKingdom& side);
    static void pushApart(Figure& one, Figure& other);
    void leaveRuin(Figure& figure) const;
    static float behind(const Figure& figure, const ClientPillar& wall);
    static bool isAtOwnGate(const Figure& figure, const ClientPillar& building);
    static engine::Vec2 opening();
    static engine::Vec2 throughGate(const Figure& figure, const ClientPillar& wall, engine::Vec2 aside);
    engine::Vec2 allowed(const Figure& figure, engine::Vec2 aside) const;

    std::vector<Figure> figures_;  // refilled every frame, like the buildings
    std::vector<const ClientPillar*> buildings_;
    float room_ = 1;  // that each takes, times its size
};
