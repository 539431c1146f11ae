#pragma once
// What the rigs in assets/rigs call the animations, events and bones that code asks for.
#include <string_view>

struct SOLDIER_ANIMATION_NAME {
    static constexpr std::string_view RUN = "anim_run";
    static constexpr std::string_view STAND = "anim_stand";  // idle, too, and between attacks
    static constexpr std::string_view ATTACK_1 = "anim_attack_1";
    static constexpr std::string_view ATTACK_2 = "anim_attack_2";
    static constexpr std::string_view ATTACK_3 = "anim_attack_3";
    static constexpr std::string_view DEATH = "anim_defeated_tomp_break";  // also of a whole side that loses
    static constexpr std::string_view DEATH_2 = "anim_defeated";           // of the classes that die in their own way
    static constexpr std::string_view VICTORY = "anim_victory";
    static constexpr std::string_view RAISE = "anim_raise";           // a summoned unit comes out of the ground
    static constexpr std::string_view REVIEW = "anim_attack_review";  // in the preview clips of the cards
};

struct SPINE_BONE_NAME {
    static constexpr std::string_view SOLDIER_WATER_FOOT_BONE = "water_point";
    static constexpr std::string_view SOLDIER_HIP_BONE_NAME = "main_body";
};

struct EVENT_SPINE_ANIMATION_NAME {
    static constexpr std::string_view DEAL_DAMAGE = "deal_damage";  // the moment an attack lands
};

// The target in the preview clips.
struct DUMMY_ANIMATION_NAME {
    static constexpr std::string_view STAND = "injured_anim";
    static constexpr std::string_view INJURED = "injured_anim2";
};

// Both columns of a wall move alike.
struct COLUMN_ANIMATION_NAME {
    static constexpr std::string_view UP_STAND = "01_gate_up_stay", DOWN_STAND = UP_STAND;
    static constexpr std::string_view UP_BREAK = "02_gate_down_stay", DOWN_BREAK = UP_BREAK;
};

struct PILLAR_ANIMATION_NAME {
    static constexpr std::string_view STAND = "01_castle_stay";
    static constexpr std::string_view BREAK = "02_castle_break";
};

struct FLAG_PILLAR_ANIMATION_NAME {
    static constexpr std::string_view FLYING = "01_castle_flag";
};

struct GATE_ANIMATION_NAME {
    static constexpr std::string_view STAND = "01_gate_blue_stay";
    static constexpr std::string_view OPEN = "02_gate_blue_open";
    static constexpr std::string_view CLOSE = "03_gate_blue_close";
    static constexpr std::string_view BREAK = "04_gate_blue_break";
};
