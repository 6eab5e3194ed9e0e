#pragma once
// A soldier whom the machine plays. It steps 60 times a second, or less often far from all people; bot.cpp gives
// the order. One file for each thing that a bot does:
//     bot_move, bot_path, bot_steps      how it gets to its goal
//     bot_target, bot_cover, bot_throw   which enemy it sees, what hides it, grenades
//     bot_tactics, bot_flee              what it decides
//     bot_shoot, bot_damage, bot_heal    the fight
// Three of them take the bot's whole step and are classes of their own, which keep their state to themselves:
//     BotDriving, BotSkyDrop, BotReplica (bot_drive.h, bot_sky.h, bot_replica.h)
// BotBrain calls the bot to think; BotBody is what is seen of it.
//
//     auto bot = make<Bot>();
//     bot->team = 1, bot->weapon_id = "ak47", bot->random_level(), bot->set_position(place);
//     Bot& there = match.add(std::move(bot));
//     Mode::current().combatants.emplace_back(&there);
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/light.h"
#include "engine/scene/sound.h"
#include "game/bots/bot_body.h"
#include "game/bots/bot_drive.h"
#include "game/bots/bot_numbers.h"
#include "game/bots/bot_replica.h"
#include "game/bots/bot_sky.h"
#include "game/bots/sense.h"
#include "game/core/tables/weapon_data.h"
#include "game/shared/bot.h"
#include "game/shared/bot_habits.h"
#include "game/shared/navigation.h"

namespace game {

class Grenade;

class Bot : public BotSoldier, public BotNumbers {
public:
    enum class Tactic : uint8_t { ADVANCE, FIGHT, COVER, PEEK, HUNT };

    Bot();

    // --- who it is -----------------------------------------------------------------------------------------
    int level = 1;       // 0 to 2
    float skill = 0.5f;  // 0 to 1: reaction, aim and habits
    const WeaponDef* def = nullptr;
    int ammo = 0;            // in the magazine
    std::string gg_special;  // in gun game: "faca", "molotov", "granada" or empty
    std::string skin, outfit, look_tiro, look_nade;
    BotBody* body = nullptr;
    AnimatedBody* head_box = nullptr;  // a bullet that hits it has hit the bot's head

    void random_level() override;
    void set_level(int to);
    void show_name(bool on) override;
    void show_ally_mark() override;
    void set_weapon(std::string_view id, std::string_view optic_id = "?",
                    std::string_view skin = {}) override;
    void set_special(std::string_view special) override;
    bool is_sniper() const { return def->model == "sniper"; }
    bool can_crouch() const { return body && body->can_crouch(); }
    bool is_firing() const { return time - last_shot_time < 0.35f; }
    bool aims() const { return _target && !mind_.turns_back; }
    void _set_crouch(bool on);
    std::string chosen_skin(std::string_view weapon) const;  // of a person's gun

    // --- orders and questions of the mode ------------------------------------------------------------------
    void _back_to_objective() override;
    void alert(Vec3 danger) override;
    void hunt(Vec3 place, float seconds) override;
    bool smoke_at(Vec3 place) override;
    void work(float seconds) override;
    Fighter* target() const override { return _target.get(); }
    float since_threat() const override { return time - threat_.time; }
    bool advances() const override { return mind_.tactic == Tactic::ADVANCE; }
    Tactic tactic() const { return mind_.tactic; }

    // --- as everybody else knows it -----------------------------------------------------------------------
    DamageResult take_damage(float amount, Vec3 at, Object* attacker, const Damage& damage) override;
    std::optional<Vec3> get_head_point() const override { return head_center(); }
    const Body* extra_hit_body() const override { return head_box; }
    Vec3 head_center() const;
    Zone body_zone(Vec3 hit) const;
    void respawn_at(Vec3 place) override { respawn_at(place, 0); }
    void respawn_at(Vec3 place, float with_armor);
    void set_inactive() override;
    void go_on_at(Vec3 place) override;
    void teleport_to(Vec3 place) override;
    void blind(float seconds) override;

    // --- activities that take its whole step, each with a header of its own --------------------------------
    BotDriving driving{*this};
    BotSkyDrop sky_drop{*this};
    BotReplica replica{*this};
    void board_plane(Placed& plane) override { sky_drop.board(plane); }
    void jump_from_plane(Vec3 toward) override { sky_drop.jump(toward); }
    void drop_from_sky(Vec3 toward) override { sky_drop.drop(toward); }
    bool enter_vehicle(VehicleBody& car) override;
    void exit_vehicle(bool forced) override;
    void net_hide() override { replica.hide(); }
    bool net_push(double at, const State& state) override { return replica.push(at, state); }
    std::string_view in_hand() const override { return gg_special == "faca" ? gg_special : weapon_id; }
    void puppet_fire(std::span<const Vec3> ends) override;
    void puppet_die(bool instant) override;
    void net_rides(double at, VehicleBody& car, Vec3 spot) override { replica.rides(at, car, spot); }
    void puppet_enter_vehicle(VehicleBody& car) override { driving.take_seat(car); }
    void puppet_exit_vehicle() override;
    bool lies_dead() const override { return replica.lies_dead(); }
    void net_return() override { replica.may_return(); }
    void net_take_over() override;
    void find_footing() override;

    // --- what these activities lean on ---------------------------------------------------------------------
    const BotHabits& habits() const;
    bool chance(float share) const { return game().fx_rng.real() < double(share); }
    Vec3 feet() const { return world_position(); }
    Vec3 _flat_to(Vec3 point) const;  // of length 1, or zero where the bot is there
    float flat_speed() const { return glm::length(flat(velocity)); }
    float to_camera() const;  // [m]; 0 without one
    void cut();               // after a jump: nothing is blended over it
    void animate(float dt);
    void footsteps(float dt);
    void set_light(bool on);
    bool shows_name() const { return _shows_name; }
    void get_over_hits(float dt);
    bool is_under_fire() const;
    void set_out();  // on foot again, toward its objective
    void _new_objective();

    // --- thinking ------------------------------------------------------------------------------------------
    bool _think_queued = false;
    SenseInput sense_input() const;
    void think_now(const Sense& sensed);
    int update_divisor() const { return _lod_div; }
    bool treads() const;  // its steps are heard

    // --- ways ----------------------------------------------------------------------------------------------
    void _go(Vec3 to);
    void _clear_path();
    bool _arrived() const;
    const Navigation::Path& path() const { return walk_.path; }  // with its passed points
    size_t next_point() const { return walk_.next; }
    Vec3 threat() const { return threat_.pos; }

    void enter() override;
    void step(float dt) override;

private:
    int side() const { return chance(0.5f) ? 1 : -1; }
    Vec3 in_own_space(Vec3 way) const { return glm::transpose(from_yaw(rotation().y)) * way; }

    // --- bot.cpp -------------------------------------------------------------------------------------------
    void live(float dt);
    void place_head_box();
    void choose_rate();
    void set_rate(int divisor, float distance2);
    bool takes_turn(float& dt);  // false: this step is summed up for a later one
    void advance_clips(float dt);
    void show_doing();

    // --- bot_look.cpp --------------------------------------------------------------------------------------
    static void warm_guns();
    void dress();
    void add_label();
    float aim_pitch_now() const;
    void _play_shot();
    void _near_miss(Vec3 from, Vec3 to) const;

    // --- bot_move.cpp --------------------------------------------------------------------------------------
    struct Intent {
        Vec3 way{0}, face{0};
        float speed = RUN_SPEED;
    };
    void body_update(float dt);
    float looks_toward(Vec3 face, float dt) const;  // the yaw
    void sink_or_fall(float dt);
    void stay_over_bed();
    void stand_by(float dt);  // while nothing is played
    void look_about(float dt);
    void ask_to_think(float dt);
    Intent intent(float dt);
    void fight_intent(Intent& it, float dt);
    void cover_intent(Intent& it, float distance);
    void make_way(Intent& it);
    void limit(Intent& it);
    void stride(const Intent& it, float dt);
    bool moves_cheaply() const;
    void move_along_path(float dt);
    void slide(float dt);
    Vec3 heeded();
    bool watches(Vec3 way) const;
    Vec3 _idle_face_dir();
    Vec3 open_way(Vec3 wished) const;

    // --- bot_path.cpp --------------------------------------------------------------------------------------
    void take_answer();
    void _path_ready(Navigation::Path path, Vec3 to);
    bool let_down(Vec3 to);
    Vec3 _path_dir();
    Vec3 look_ahead() const;
    static Vec3 nav_closest(Vec3 point) { return Navigation::current().nav_closest(point); }

    // --- bot_steps.cpp -------------------------------------------------------------------------------------
    void play_step(float speed);

    // --- bot_tactics.cpp -----------------------------------------------------------------------------------
    void _think(const Sense& sensed);
    void _set_tactic(Tactic to, float timer = 0);
    void advance_state();
    void fight_state();
    bool fights_beast() const;
    void cover_state();
    void peek_state();
    void hunt_state();
    float engage_range() const;
    void _engage(bool allow_cover);
    bool _take_cover(float timer = -1);
    bool _take_cover_now(float timer = -1);
    void _start_hunt();
    bool worth_a_hunt() const;
    bool try_to_flank();
    void _advance_think();
    bool _wants_push() const;
    bool _holds_still(float distance) const;
    void push_to(Vec3 place, float again_after);
    void _fight_moves(float dt, float distance);
    void sidestep(int dir, float seconds);
    void leave_lost_fight();
    void check_stuck();
    void note_progress();
    bool climb_over(Vec3 way);
    bool squeeze_out();
    void _call_out();
    Vec3 objective_point() const;

    // --- bot_flee.cpp --------------------------------------------------------------------------------------
    bool _flee_fire();
    bool _flee_grenade();
    bool notices(const Grenade& grenade);
    bool leads_into_blast(Vec3 way) const;
    void run_from(Vec3 danger, float radius, float seconds);
    Vec3 _escape_point(Vec3 danger, float radius) const;

    // --- bot_target.cpp ------------------------------------------------------------------------------------
    void _update_target(const Sense& sensed);
    void keep_or_lose_target();
    bool clearly_nearer(float distance) const;
    void hear(const Sense& sensed);
    void take_target(Fighter& best, Vec3 faced);
    void aim_at(Fighter& it, float reaction);
    float _view_dist() const;
    float _night_view() const;
    bool _can_see(const Fighter& other) const;

    // --- bot_cover.cpp -------------------------------------------------------------------------------------
    enum class Cover : uint8_t { none, sight, hard };
    Cover _blocked(Vec3 from, Vec3 to) const;
    bool _covered_from(Vec3 threat) const;
    Vec3 _find_cover(Vec3 threat, float farthest);  // kNowhere: none

    // --- bot_throw.cpp -------------------------------------------------------------------------------------
    void _try_frag(Vec3 at);
    void _try_smoke();
    void throw_grenade(std::string_view kind, Vec3 from, Vec3 at);
    bool flies_clear(Vec3 from, Vec3 at) const;
    void _combat_special(float distance);

    // --- bot_shoot.cpp -------------------------------------------------------------------------------------
    void reload();
    void fill_up();
    void drop_reload();
    void _combat(float dt, float distance);
    void take_shot(float dt, float distance);
    bool in_reach(float distance) const;
    bool may_shoot(float distance) const;
    bool faces(Vec3 place) const;
    void _shoot(float distance);
    void burst_rhythm();
    Vec3 aimed_at(const Fighter& it, float distance);
    void fire_rocket(Vec3 aim);
    void fire_bullets(Vec3 aim);

    // --- bot_damage.cpp ------------------------------------------------------------------------------------
    void feel_hit(Object* attacker, float amount);
    bool _try_go_down(const Damage& damage);
    void _downed_tick(float dt);
    Vec3 death_push(Vec3 at, Object* attacker, float amount, const Damage& damage) const;
    void _die(Object* attacker, bool headshot, const Damage& damage);
    bool collapse();  // into a limp body, in the air too; false: only a clip shows the death
    void fall(bool limp, bool crouched, bool headshot);
    // Forgets targets, ways and grenades: at a death, a return to life, a change of host.
    void drop_everything();

    // --- bot_heal.cpp --------------------------------------------------------------------------------------
    void recover(float dt);
    void heal(float dt);
    bool wants_cover_to_heal();

    Ref<Fighter> _target;

    int _lod_div = 1, _lod_tick = 0, _scr_tick = 0;
    bool _scr_on = true, anim_seen_ = true;
    float _lod_acc = 0, _anim_acc = 0;  // [s]
    float _think_timer = 0;
    float busy_until_ = -100;
    float lane_ = 0;  // how far the bot keeps off corners, 0 to 1: a team walks abreast, not in one line
    Damage damage_;   // of the gun in hand
    std::string look_skins_;  // of a person's guns, by weapon
    bool _shows_name = false;
    WorldText* _name_label = nullptr;
    Drawable* ally_dot_ = nullptr;
    SoundPlayer3D *_audio = nullptr, *steps_player_ = nullptr;
    bool left_foot_ = false;  // has left the last footprint
    SpotLight* torch_ = nullptr;

    struct Threat {  // the last known place of an enemy
        Vec3 pos{0};
        float time = -100;
    } threat_;
    struct Mind {
        Tactic tactic = Tactic::ADVANCE;
        float timer = 0;   // [s] of the state; goes on below 0
        Vec3 peek_pos{0};  // where the bot last fought or took cover
        Vec3 cover_pos = kNowhere;
        bool cover_crouch = false;  // this cover hides the bot only while it crouches
        float no_cover_until = 0;
        float fight_time = 0;      // [s] since the bot left its way
        bool hold_crouch = false;  // the place that the bot holds is low
        float idle_timer = 0;
        float thought_at = 0;     // [s] on the bot's clock
        float thought_after = 0;  // [s] since the thought before: by so much its waits get shorter
        int zone_version = -1;
        float stuck_timer = 0;
        Vec3 stuck_at{0};
        int tries = 0;      // to get away from where it is stuck
        int dead_ends = 0;  // ways that led nowhere, one after another
        Vec3 last_pos{0};
        Vec3 here{0};                             // where the bot gets no farther
        float here_since = 0, glides_until = -1;  // [s] on the bot's clock
        Vec3 flank_to = kNowhere;
        bool pushing = false;
        bool turns_back = false;  // the bot runs from the enemy that it sees
        float push_at = 0, call_at = 0;
    } mind_;
    struct Eyes {
        Ref<Fighter> lost_target;
        float lost_at = -100;
        float track_time = 0, reaction = 0;  // [s]
        Vec3 look_pos{0};
        float look_until = -100, blind_until = -100;
    } eyes_;
    struct Heed {  // the threat that the bot looks at
        Vec3 at{0};
        float until = -100;
    } heed_;
    struct Gaze {  // where a bot looks while it waits
        Vec3 way{0};
        // [s] on the bot's clock: the end of the look; the time of the threat that it looks toward.
        float until = -100, threat = 0;
    } gaze_;
    struct Aside {   // a step out of a teammate's way
        int to = 0;  // 1 or -1; 0: there is no room
        float until = -100;
        int steps = 0;  // taken one after another
    } aside_;
    struct Dance {  // how a bot moves while it fights
        float move_cd = 0, jump_cd = 0, duck_cd = 0, crouch_t = 0;
        bool dodge = false;
        int strafe_dir = 1;
        float strafe_timer = 0, turned_at = -100;
    } dance_;
    struct Flee {
        float nade_t = 0;      // [s] that the bot runs on
        Ref<Grenade> seen;     // that lies near
        bool knows = false;    // the bot has noticed that grenade in time
        Ref<Grenade> own;      // the last that it threw
        Vec3 own_at{0};        // where that one was to land
        bool lets_it = false;  // the bot waits until a grenade or a fire on its way is over
        float fire_t = 0;
        Vec3 from{0};  // where the bot was at its last thought in the fire
    } flee_;
    struct Walk {
        Navigation::Path path;
        size_t next = 0;
        Vec3 waiting = kNowhere;  // a goal to which no way has been asked for yet
        bool asked = false;
        int number = 0;  // of the last question; other answers are stale
        struct Answer {
            Navigation::Path path;
            Vec3 to{0};
            bool there = false;
        } answer;
    } walk_;
    struct Gun {
        float fire_cd = 0, flash = 0, burst_pause = 0, reload = 0;  // [s]
        int burst_left = 5, burst_shots = 0;
        float nade_cd = 0, special_at = 0, frag_idea_at = 0;
    } gun_;
    struct Wounds {
        float recent = 0;  // damage taken lately, which fades
        float heal_t = 0, cover_cd = 0;
        bool plate = false;
        float downed_left = 0;
        Vec3 push{0};  // [m/s] of the hit that killed the bot
        std::optional<Vec3> hit;
        int death = 0;  // number of the last death, so that a timer set at an earlier one does nothing
    } wounds_;
    struct Steps {
        float way = 0;  // [m]
        std::string_view clip;
        float phase = 0;
    } steps_;
};

}  // namespace game
