#pragma once
// Fixed places on the battlefield in world units. The home side, blue, stands on the left at negative x; a smaller z is
// drawn in front.

struct PRE_DEFINE_POSITION {
    static constexpr float BLUE_CASTLE_POS_X = -5.45f, BLUE_CASTLE_POS_Y = 0, BLUE_CASTLE_POS_Z = 1;
    static constexpr float RED_CASTLE_POS_X = 5.45f, RED_CASTLE_POS_Y = 0, RED_CASTLE_POS_Z = 1;

    static constexpr float BLUE_WALL_POS_X = -2.85f, BLUE_WALL_POS_Y = 0.6f, BLUE_WALL_POS_Z = 1;
    static constexpr float RED_WALL_POS_X = 2.9f, RED_WALL_POS_Y = 0.6f, RED_WALL_POS_Z = 1;

    static constexpr float BLUE_BOW_MAN_UP_POS_X = -2.825f, BLUE_BOW_MAN_UP_POS_Y = 1.48f, BLUE_BOW_MAN_UP_POS_Z = 0;
    static constexpr float RED_BOW_MAN_UP_POS_X = 2.85f, RED_BOW_MAN_UP_POS_Y = 1.49f, RED_BOW_MAN_UP_POS_Z = 0;
    static constexpr float BLUE_BOW_MAN_DOWN_POS_X = -2.85f, BLUE_BOW_MAN_DOWN_POS_Y = 0.21f,
                           BLUE_BOW_MAN_DOWN_POS_Z = -8;
    static constexpr float RED_BOW_MAN_DOWN_POS_X = 2.85f, RED_BOW_MAN_DOWN_POS_Y = 0.22f, RED_BOW_MAN_DOWN_POS_Z = -8;

    static constexpr float BLUE_CANNON_POS_X = -5.55f, BLUE_CANNON_POS_Y = 0.634f, BLUE_CANNON_POS_Z = 0;
    static constexpr float RED_CANNON_POS_X = 5.55f, RED_CANNON_POS_Y = 0.634f, RED_CANNON_POS_Z = 0;

    static constexpr float AIR_SOLDIER_OFFSET = -7;                           // added to the z of a flying unit's view
    static constexpr float BOW_MAN_UP_POS_Z = 0.9f, BOW_MAN_DOWN_POS_Z = -5;  // of the wall archers' views
    static constexpr float WEATHER_POS_Z = 0;
    static constexpr float RIVER_MIN_X = -0.9f, RIVER_MAX_X = 0.7f;  // walking units splash between them
};
