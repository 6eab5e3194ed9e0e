#pragma once
// The soldier of this machine's player. It steps 60 times a second, in the order that player.cpp gives, and places a
// camera once a frame. One file for each thing that it does: player_view, player_ground, player_climb,
// player_damage, ...
//
//     auto me = make<Player>();
//     me->team = 0, me->set_position(place);  // name and cs_move too
//     add(std::move(me));
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/input/input.h"
#include "engine/scene/light.h"
#include "engine/scene/sound.h"
#include "engine/scene/view.h"
#include "game/player/activity.h"
#include "game/player/body/player_rules.h"
#include "game/shared/climber.h"
#include "game/shared/fighter.h"
#include "game/shared/screens.h"
#include "game/shared/weapon_holder.h"

namespace game {

class SkinModel;
class Weapon;

class Player : public Fighter, public WeaponHolder, public Climber, public PlayerRules {
public:
    Player();

    bool cs_move = false;  // bomb rounds: slower, the sprint key walks quietly, no slide and no dive
    Vec3 spawn_point{0};

    // --- who may act: what lies open on the screen holds the player back, and the mode by move_frozen ------
    static bool input_locked() { return !Screens::current().may_walk(); }  // then nothing works
    static bool bag_open() { return Screens::current().is_open(Screen::bag); }
    bool touch_active = false;  // the touch controls take the fingers
    bool can_act() const override;
    bool can_move() const;
    bool _pressed(std::string_view action) const override;
    bool _just(std::string_view action) const;
    Vec2 move_input() const;  // x to the right, y backward

    // --- parts ---------------------------------------------------------------------------------------------
    Fighter& fighter() override { return *this; }
    Placed& head() override { return *head_; }
    Camera* camera = nullptr;
    Weapon* weapon = nullptr;          // with the backpack
    SkinModel* body = nullptr;         // only its shadow is seen
    AnimatedBody* lean_box = nullptr;  // the head beside a corner: a bullet that hits it has hit the player
    const Body* extra_hit_body() const override { return lean_box; }
    float damage_mult() const override;
    static std::unique_ptr<SpotLight> make_torch(bool shadows);

    // --- view ----------------------------------------------------------------------------------------------
    Vec2 recoil_offset{0};  // pitch and yaw of the kick that fade by themselves
    float death_roll = 0;
    static float base_fov();  // vertical degrees
    float ads_sens_scale() const;
    void add_recoil(float pitch, float yaw, float kept = 0.6f) override;
    void shake(float amount) override;
    void touch_assist(float dt);
    void turn(float yaw, float pitch);  // turns the view by so much; the pitch stays within 89 degrees
    void _snap_view();
    void _reset_lean();

    // --- on foot -------------------------------------------------------------------------------------------
    bool is_walking = false;                              // walks quietly, in bomb rounds
    float tac_sprint_timer = 0, tac_sprint_cooldown = 0;  // [s] left
    void touch_tac_sprint();
    // Radians of head bob a second: a full turn for each footstep.
    static float bob_rate(float speed, bool sprinting, bool tac_sprinting, bool crouching);
    static float step_up(CharacterBody& body, Vec3 from, Vec3 wished_way);  // how far it has risen, or 0
    bool _can_stand() const;
    bool _can_crouch() const;
    bool wall_climbing = false;
    float climb_left() const { return climb_left_ / WALL_CLIMB_MAX; }  // 0 to 1
    std::string_view get_state_name() const;

    // --- in water ------------------------------------------------------------------------------------------
    bool diving = false;
    float oxygen = OXYGEN_MAX;  // [s] of air

    // --- from the sky --------------------------------------------------------------------------------------
    void board_plane(Placed* plane, Vec3 velocity);
    void jump_from_plane();
    void drop_from_sky();  // from where the player is
    void cut_chute();
    void _land();
    bool _chute_cut = false;            // the player has cut this one off, and may open another
    float height_above_ground() const;  // [m]; 999 where there is none
    bool can_low_chute() const;         // a parachute would open now, and break the fall
    static std::unique_ptr<Placed> build_chute();
    static void fling_chute(Placed& chute);  // lets it fly away from its wearer, into the wind

    // --- life ----------------------------------------------------------------------------------------------
    Vec3 last_hit_from{0};
    float last_hit_time = -10;  // on the player's clock
    float last_hit_amount = 0;
    DamageResult take_damage(float amount, Vec3 at, Object* attacker, const Damage& damage) override;
    void respawn() { respawn_at(spawn_point); }
    void respawn_at(Vec3 place) override;
    void set_inactive() override;
    void teleport_to(Vec3 place) override;
    // Ends whatever the player is doing: sliding, climbing, riding a rope. Death, going down, boarding, a return to
    // life and a teleport all come through here.
    void end_activity();
    void start_zipline(Zipline& zipline, int end) override;
    bool enter_vehicle(VehicleBody& car) override;
    void exit_vehicle(bool forced) override;
    bool vehicle_just_changed();  // the key press that got the player in must not also get them out

    // --- what activities lean on ---------------------------------------------------------------------------
    template <class T>
    T& activity() {
        for (const auto& it : activities_)
            if (auto* found = dynamic_cast<T*>(it.get())) return *found;
        std::abort();  // player.cpp does not list it
    }
    // Where hands stop or pull the body at once, the eyes follow softly.
    struct Slip {
        Vec3 away{0}, speed{0};  // of the eyes, as seen from where the body has them
        void advance(float dt);
        void jump(Vec3 from, Vec3 to) { away += from - to; }
        void jolt(Vec3 from, Vec3 to) { speed += from - to; }  // velocities
        // Within a step, in which the body has gone so far.
        void turn(Vec3 from, Vec3 to, Vec3 gone, float dt) { jolt(from, to), jump(to * dt, gone); }
    } slip;
    Vec3 feet() const { return world_position(); }
    Vec3 ahead() const { return from_yaw_forward(rotation().y); }
    static bool goes_forward(Vec2 input) { return input.y < -0.3f; }
    void forget_fall() { ground_.air_top = feet().y; }  // the height above does no harm
    void fall_damage(float impact, std::optional<float> drop, float left = 0);
    Hit ray(Vec3 from, Vec3 to) const;  // along what is solid, the player's own body left out
    Vec3 wished_way(Vec2 input) const;
    bool try_mantle(bool loose);  // loose: rougher ledges count too
    void die(Object* attacker, bool headshot, const Damage& damage);
    void _splash(float volume_db);
    void update_lean(float dt);
    void update_height(float dt);

    // --- wounded and waiting for the syringe ---------------------------------------------------------------
    bool syringe_on = false;
    // [s] until the player may begin with the syringe; [s] until they stand again
    float downed_wait = 0, downed_left = 0;
    void use_syringe();

    // --- healing: heal_kind, heal_timer and heal_total say what is under way -------------------------------
    bool start_heal(std::string_view kind);  // "bandage", "plate" or "medkit"
    void cancel_heal();
    bool use_uav();
    int bandages() const;
    int plates() const;
    void set_plates(int count);

    void enter() override;
    void leave() override;
    void step(float dt) override;
    void frame(float dt) override;
    bool leftover_input(const InputEvent& event) override;

private:
    // --- player.cpp ----------------------------------------------------------------------------------------
    void physics_player(float dt);
    void break_glass();  // of windows that the player goes through
    bool busy() const;   // an activity takes the steps
    bool activity_takes(Activity::Turn turn, float dt, Vec2 input = Vec2(0));
    void show_doing();
    bool back_from_below();  // true: that took the step
    void update_flashlight();
    void show_lights();
    void click(float pitch);
    float flat_speed() const { return glm::length(flat(velocity)); }

    float aim() const;  // 0 to 1: how far the eye is down the sights

    // --- player_look.cpp -----------------------------------------------------------------------------------
    void mouse_look(Vec2 motion);
    void pad_look(float dt);
    void assist_update(float dt);
    void pull_to_target(Vec2 most, Vec2 thumb);

    // --- player_view.cpp -----------------------------------------------------------------------------------
    void fade_jolts(float dt);
    void update_camera(float dt);
    void update_sky_camera(float dt);
    void place_camera();
    float lean_room(float side, float radius, Vec3 ahead = Vec3(0)) const;  // share of a full lean

    // --- player_ground.cpp ---------------------------------------------------------------------------------
    void update_sprint(float dt, Vec2 input, bool wants_to_shoot);
    void process_ground_air(float dt, Vec3 wished, bool on_floor);
    void rise_to_breathe();
    bool stance_keys(bool on_floor);  // true: a slide has begun
    bool jump_key(bool on_floor);
    void crouch();
    float target_speed() const;
    float pushed(float push) const;
    void start_slide();
    void process_slide(float dt, Vec3 wished);
    void leave_prone(bool to_crouch);
    bool stand_up();  // false: there is no room
    void move_on_foot(float dt, bool was_on_floor);
    void footsteps();
    void play_steps(const SoundPtr& sound, float volume_db, float pitch);

    // --- player_climb.cpp ----------------------------------------------------------------------------------
    std::optional<Vec3> find_ledge(Vec3 wall, bool loose) const;
    struct ClimbState;
    bool way_up(const ClimbState& climb, float with_height) const;
    Vec3 climb_with_it(float dt);  // [m/s] at which that moves
    void process_mantle(float dt);
    bool process_climb(float dt, Vec2 input);  // true: that took the step
    Hit rock_at(float height) const;
    void climb_along(Vec3 face, float dt);

    // --- player_body.cpp -----------------------------------------------------------------------------------
    void add_body();
    void animate_body();

    // --- player_damage.cpp ---------------------------------------------------------------------------------
    void update_health(float dt);
    void feel_hit(Placed& attacker, float amount);
    void put_at(Vec3 place);

    // --- player_downed.cpp ---------------------------------------------------------------------------------
    bool try_go_down(const Damage& damage);
    void process_downed(float dt);
    void get_up();

    // --- player_heal.cpp -----------------------------------------------------------------------------------
    void update_heal(float dt);
    void finish_heal();
    void heal_sound(std::string_view id, float volume_db);
    bool car_still() const;

    std::vector<std::unique_ptr<Activity>> activities_;
    Placed* head_ = nullptr;
    SpotLight* torch_ = nullptr;
    PointLight* goggles_ = nullptr;
    SoundPlayer *steps_ = nullptr, *click_ = nullptr, *heal_audio_ = nullptr;

    struct LookState {                  // of the camera, beyond yaw and pitch
        Vec3 offset{0}, hit_offset{0};  // of its place, in the space of the head
        Vec3 shake{0};                  // while running
        Vec3 turned{0};                 // pitch, yaw, roll
        float roll = 0, strafe = 0;
        Spring dip;  // of the view at a landing
        float hit_shake = 0;
        bool on_floor = true;  // in the last frame
        float rise = 0;        // [m/s] in the last frame
    } look_;
    // Where the eyes were at the end of the last two steps: in the body, and how far they still lag behind a jump of
    // the body in the world.
    struct Eyes {
        Vec3 head{0}, slip{0};
        float dip = 0;  // of the view while the player pulls up over a ledge
    } eyes_before_, eyes_now_;
    Eyes eyes() const { return {head_->position(), slip.away, climb_.dip}; }
    struct Assist {
        Ref<Fighter> target;
        float strength = 0, wait = 0;
        bool at_head = false;  // no more of the target shows
    } assist_;
    struct Thumb {
        Vec2 turns{0};  // how it last turned the view: to the left and up, 0 where it rests
        Vec2 rests{0};  // [s] until it does
    } thumb_;
    bool pad_sprint_ = false;

    struct GroundState {
        float last_sprint_tap = -10;
        Vec3 slide_dir{0};
        float slide_speed = 0, slide_timer = 0;
        float air_top = 0;  // the highest point since the player last stood
        int step_n = 0;     // of the last footstep
        // The crouch key was pressed after the sprint key, which then does not make the player stand up and run.
        bool stays_down = false;
        // A remedy was begun while the sprint key was down, which then makes the player run again only when it is pressed
        // anew, or when the remedy has worked.
        bool walks_to_heal = false;
    } ground_;

    struct ClimbState {  // of a climb over a ledge
        Vec3 from{0}, to{0};
        bool vault = false;
        float time = MANTLE_TIME;
        float dip = 0;  // of the view
        Ref<Body> on;   // what the player climbs, which may move
        Transform was;  // where that was in the last step
    } climb_;
    float climb_left_ = WALL_CLIMB_MAX;  // [m] that are left until the player stands again

    struct WoundedState {
        float grace = 0;  // [s] in which no hit counts
        Ref<Object> by;
    } wounded_;
    Running death_fall_, respawn_;
};

}  // namespace game
