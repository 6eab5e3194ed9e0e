#pragma once
// The numbers of a bot. Metres, seconds, m/s and radians unless a line says otherwise. What it shares with the
// player stands in player_rules.h; what gives a fighter away, in weapons/sight.h.
#include "engine/base/math.h"
#include "game/player/body/player_rules.h"

namespace game {

struct BotNumbers {
    // --- pace ----------------------------------------------------------------------------------------------
    static constexpr float RUN_SPEED = 4.25f;
    static constexpr float COMBAT_SPEED = 2.6f;
    static constexpr float WALK_SPEED = 2.8f;    // peeking and sneaking
    static constexpr float CROUCH_SPEED = 1.8f;  // also the most while healing
    static constexpr float GRAVITY = PlayerRules::GRAVITY, JUMP_VELOCITY = PlayerRules::JUMP_VELOCITY;
    static constexpr float HOP = 2.5f;  // length of a stroll when the goal is out of reach

    // --- senses --------------------------------------------------------------------------------------------
    static constexpr float VIEW_DISTANCE = 90.0f;
    static constexpr float NIGHT_VIEW = 32.0f;  // of a bot without a light
    static constexpr float STEP_HEAR = 22.0f;   // loud steps, where a mode has quiet ones
    // Steps at least as fast as STEP_SPEED, in other modes.
    static constexpr float HEAR_STEPS = 14.0f, STEP_SPEED = 3.5f;
    static constexpr int MAX_SIGHT_RAYS = 5;  // a thought
    static constexpr float STAND_HEIGHT = PlayerRules::STAND_HEIGHT;

    // --- thinking ------------------------------------------------------------------------------------------
    static constexpr float THINK_INTERVAL = 0.2f;
    static constexpr float DOOR_REACH = 2.19f;
    static constexpr float REGEN_DELAY = 5.0f, REGEN_RATE = 25.0f;

    // --- levels 0 to 2 -------------------------------------------------------------------------------------
    static constexpr float LEVEL_SKILL[] = {0.25f, 0.5f, 0.8f};
    static constexpr float LEVEL_DAMAGE[] = {0.5f, 0.7f, 0.9f};

    // --- looks ---------------------------------------------------------------------------------------------
    static constexpr engine::Color ALLY_MARK{0.35f, 0.8f, 1.0f};
};

}  // namespace game
