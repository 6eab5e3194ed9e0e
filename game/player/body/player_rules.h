#pragma once
// The numbers of a soldier. Bots, the HUD, the shops and the weapons read many of them, so they stand apart
// from the class; `Player` inherits them. Metres, seconds, m/s and radians unless a line says otherwise.
#include <string_view>

#include "engine/base/math.h"
#include "game/shared/bomb_rounds.h"
#include "game/shared/posture.h"

namespace game {

struct PlayerRules {
    // --- on foot -------------------------------------------------------------------------------------------
    static constexpr float WALK_SPEED = 4.0f;
    static constexpr float SPRINT_SPEED = 5.2f;
    static constexpr float TAC_SPRINT_SPEED = 6.56f;
    static constexpr float CROUCH_SPEED = 2.6f;  // also the most while healing
    static constexpr float PRONE_SPEED = 1.3f;
    static constexpr float ADS_SPEED = 3.0f;     // aiming down the sights
    static constexpr float RELOAD_SPEED = 3.0f;  // most while reloading
    static constexpr float CS_RUN_SPEED = 4.8f;  // in bomb rounds
    static constexpr float CS_WALK_SPEED = 2.4f;
    static constexpr float KNIFE_RUN_BONUS = 1.2f;  // factor, in bomb rounds
    static constexpr float WATER_SLOW = 0.6f;       // factor, wading
    static constexpr float GROUND_ACCEL = 55.0f;    // [m/s2]
    static constexpr float GROUND_DECEL = 40.0f;
    static constexpr float AIR_ACCEL = 10.0f;
    static constexpr float GRAVITY = 15.0f;
    static constexpr float JUMP_VELOCITY = 5.0f;
    static constexpr float STEP_MAX = 0.38f;  // highest step that needs no jump

    static constexpr float TAC_SPRINT_TIME = 2.8f;
    static constexpr float TAC_SPRINT_COOLDOWN = 2.5f;
    static constexpr float DOUBLE_TAP_WINDOW = 0.3f;

    static constexpr float SLIDE_BOOST = 1.4f;
    static constexpr float SLIDE_FRICTION = 8.5f;  // [m/s2]
    static constexpr float SLIDE_MIN_SPEED = 3.0f;
    static constexpr float SLIDE_MAX_TIME = 1.0f;

    static constexpr float RADIUS = 0.35f;
    static constexpr Shape STANDS = shape_of(Posture::stands), CROUCHES = shape_of(Posture::crouches),
                           LIES = shape_of(Posture::lies);
    static constexpr float STAND_HEIGHT = STANDS.height, EYE_STAND = STANDS.eyes;
    static constexpr float CROUCH_HEIGHT = CROUCHES.height, EYE_CROUCH = CROUCHES.eyes;
    static constexpr float PRONE_HEIGHT = LIES.height, EYE_PRONE = LIES.eyes;

    static constexpr float STRIDE_WALK = 1.7f;  // [m] between footsteps
    static constexpr float STRIDE_SPRINT = 2.1f;
    static constexpr float STRIDE_TAC = 2.4f;
    static constexpr float STRIDE_CROUCH = 1.0f;
    static constexpr float PASSOS_DB = -1.4f;  // on every footstep

    static constexpr float FALL_SAFE = 6.0f;     // [m] that do no harm
    static constexpr float FALL_DEADLY = 22.0f;  // [m] that take all health
    static constexpr float HIT_SLOW_TIME = 0.35f, HIT_SLOW = 0.7f;
    static constexpr float HIT_SLOW_TIME_BOMB = BOMB_HIT_SLOW_TIME, HIT_SLOW_BOMB = BOMB_HIT_SLOW;

    // --- up and over ---------------------------------------------------------------------------------------
    static constexpr float MANTLE_TIME = 0.5f, MANTLE_TIME_HIGH = 0.85f;  // lowest and highest ledge
    static constexpr float MANTLE_LOOK = 0.28f;                           // largest dip of the view
    // Heights at which the wall is felt for an edge.
    static constexpr float MANTLE_SCAN_Y[] = {0.5f, 0.85f, 1.2f, 1.6f};
    static constexpr float VAULT_REACH = 0.85f;  // depth beyond the ledge at which the player vaults over
    static constexpr float CLIMB_SPEED = 3.4f;   // on a ladder
    static constexpr float WALL_CLIMB_SPEED = 2.2f;
    static constexpr float WALL_CLIMB_MAX = 7.0f;  // [m]

    // --- view ----------------------------------------------------------------------------------------------
    static constexpr float MOUSE_SENS = 0.0022f;  // [rad] a pixel
    static constexpr float LEAN_DIST = Shape::ASIDE, LEAN_ROLL = 0.2f, LEAN_SPEED = 5.0f;
    static constexpr float PAD_DEAD = 0.14f;
    static constexpr float PAD_SPEED = 3.3f;  // [rad/s] at full deflection
    static constexpr float ASSIST_ANGLE = engine::radians(4);
    static constexpr float ASSIST_RANGE = 70.0f;
    static constexpr float ASSIST_SLOW = 0.35f;
    static constexpr float ASSIST_PULL = 0.22f;  // [rad/s]
    static constexpr float TOUCH_ASSIST_ANGLE = engine::radians(7);
    static constexpr float TOUCH_ASSIST_SLOW = 0.0825f;
    static constexpr float TOUCH_ASSIST_PULL = 0.135f;
    static constexpr float TOUCH_ASSIST_TRACK = 0.075f;  // [rad/s]

    // --- health --------------------------------------------------------------------------------------------
    static constexpr float HEALTH_REGEN_DELAY = 4.0f, HEALTH_REGEN_RATE = 40.0f;
    static constexpr float MAX_ARMOR = 150.0f;
    static constexpr float FLINCH = 0.0019f;  // [rad] a point of damage
    static constexpr float BANDAGE_TIME = 2.5f, BANDAGE_HEAL = 30.0f;
    static constexpr float PLATE_TIME = 1.2f, PLATE_ARMOR = 50.0f;
    static constexpr float MEDKIT_TIME = 5.0f;
    static constexpr int MAX_BANDAGES = 9, MAX_PLATES = 5, START_PLATES = 2;
    static constexpr float SYRINGE_TIME = 6.0f, SYRINGE_HP = 30.0f;
    static constexpr float DOWNED_SPEED = 0.9f;
    static constexpr float DOWNED_GRACE = 0.3f;  // no hit counts right after going down
    static constexpr float DOWNED_WAIT = 20.0f;

    // --- in water ------------------------------------------------------------------------------------------
    static constexpr float SWIM_DEPTH = 1.3f, SWIM_FEET = 1.42f;
    static constexpr float SWIM_SPEED = 3.3f, DIVE_SPEED = 2.4f;
    static constexpr float OXYGEN_MAX = 10.0f;  // [s]
    static constexpr float DROWN_DPS = 12.0f;

    // --- from the sky --------------------------------------------------------------------------------------
    static constexpr float FREEFALL_SPEED = 30.0f, FREEFALL_DIVE_SPEED = 44.0f, FREEFALL_MOVE = 20.0f;
    static constexpr float CHUTE_FALL = 4.6f, CHUTE_MOVE = 15.0f;
    static constexpr float CHUTE_AUTO_HEIGHT = 60.0f, CHUTE_MIN_HEIGHT = 140.0f, LOW_CHUTE_MIN = 7.0f;
    static constexpr float CHUTE_JOLT = 14.0f;  // [m/s] of a fall that are left as the parachute opens
    // [m] from the edge of the land, where a player who would come down beyond it lands
    static constexpr float INLAND = 25.0f;
    static constexpr float PLANE_CAM_DIST = 46.0f, PLANE_CAM_PITCH = -0.32f;

    // --- in a car ------------------------------------------------------------------------------------------
    static constexpr int VEHICLE_F_LOCK_MS = 400;  // after getting in or out
    static constexpr float SEAT_FEET = 0.85f;      // [m] below the seat
    static constexpr float SEAT_SINK = 0.04f;      // [m] that the hips sink into it

    // These work while the backpack is open; all other actions do not.
    static constexpr std::string_view MOVE_ACTIONS[] = {"jump", "crouch", "sprint", "prone"};
};

}  // namespace game
