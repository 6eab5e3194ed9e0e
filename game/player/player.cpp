// Creation, the order of the step and of the frame, and what holds the player back.
#include "game/player/player.h"

#include <algorithm>

#include "engine/base/prof.h"
#include "game/core/input_setup.h"
#include "game/core/settings.h"
#include "game/core/sound/combat_sounds.h"
#include "game/player/player_drive.h"
#include "game/player/player_ladder.h"
#include "game/player/player_sky.h"
#include "game/player/player_swim.h"
#include "game/player/player_zipline.h"
#include "game/player/touch_controls.h"
#include "game/shared/bodies.h"
#include "game/shared/fighter.h"
#include "game/shared/game_map.h"
#include "game/shared/hud_calls.h"
#include "game/shared/mode.h"
#include "game/shared/touch.h"
#include "game/weapons/viewmodel.h"
#include "game/weapons/weapon.h"
#include "game/worldkit/glass_panes.h"
#include "game/worldkit/post_fx.h"

namespace game {

Player::Player() {
    set_layers(collision::world, collision::world | collision::doors);
    // In the order in which they may take a step.
    activities_.push_back(std::make_unique<SkyDrop>(*this));
    activities_.push_back(std::make_unique<Driving>(*this));
    activities_.push_back(std::make_unique<ZiplineRide>(*this));
    activities_.push_back(std::make_unique<Swim>(*this));
    activities_.push_back(std::make_unique<LadderClimb>(*this));
}

void Player::enter() {
    Fighter::enter();
    join(Group::damageable);
    make_local();
    spawn_point = world_position();

    head_ = &add<Placed>();
    head_->set_position({0, EYE_STAND, 0});
    camera = &head_->add<Camera>();
    camera->set_independent(true);
    camera->near = 0.03f;
    camera->fov = base_fov();
    camera->make_current();

    lean_box = &head_->add<AnimatedBody>();
    lean_box->name = "CabecaInclinada";
    lean_box->set_position({0, -0.12f, 0.04f});
    // The mask of 0 lets the box be hit without itself looking for contacts.
    lean_box->set_layers(collision::world, 0);
    lean_box->add_shape(sphere_shape(0.25f));
    lean_box->set_shape_enabled(0, false);
    lean_box->owner_body = this;
    lean_box->ignore(*this);

    weapon = &camera->add<Weapon>(*this, *camera);
    // Without a display the weapon is there all the same, but has no view model, and there are no
    // post effects.
    if (Graphics::has_display()) {
        weapon->add<Viewmodel>(*weapon);
        PostFX::create(*this, *this);
    }
    add_body();
    GameSettings::keep_far(*camera);
    Screens::current().set_pointer();
    if (touch_wanted()) add<Layer>(20).add<TouchControls>(*this);
    _snap_view();
    place_camera();
}

void Player::leave() {
    // Comes before Fighter::leave(), so that a slide, climb or ride ends while the player is still
    // in place.
    end_activity();
    if (pad_sprint_) Input::of_current().release("sprint");  // or the next life would begin by running
    Fighter::leave();
}

// --- the step ----------------------------------------------------------------------------------------------

void Player::step(float dt) {
    ProfScope prof("jogador");
    // Movement comes first, so that the glass, the eyes, what others are shown and the body all go
    // by where this step has ended.
    physics_player(dt);
    break_glass();
    slip.advance(dt);
    // The older pair is kept before the new one is read. eyes() uses slip.away, so slip must have
    // advanced by then, or the eyes would lag a step behind.
    eyes_before_ = eyes_now_;
    eyes_now_ = eyes();
    show_doing();
    lay_body();
    if (alive && !vehicle) animate_body();
}

// The first that takes the step ends it.
void Player::physics_player(float dt) {
    constexpr float kAirBack = 2.5f;  // seconds of air a second above the water
    time += dt;
    if (!downed) since_damage += dt;
    // Two seconds above water give back five seconds of air, up to OXYGEN_MAX.
    if (!underwater) oxygen = std::min(oxygen + kAirBack * dt, OXYGEN_MAX);
    // The wait stands still during a tactical sprint and runs down only after it.
    if (!is_tac_sprinting) countdown(tac_sprint_cooldown, dt);
    activity<Driving>().update_ghost(dt);
    // Also from the plane, and while the player lies wounded.
    if (can_act() && Input::of_current().just_pressed("ping")) HudCalls::current().mark_view();
    activity<Swim>().brake(dt);
    // The activities are asked before `alive` is, so those of the first turn get their step even
    // when the player is dead.
    if (activity_takes(Activity::Turn::first, dt) || !alive) return;
    // From here on nothing runs for a wounded player: no healing, torch, climb or walk.
    if (downed) return process_downed(dt);
    update_health(dt);
    update_heal(dt);
    update_flashlight();
    if (feet().y < GameMap::BOTTOM && !vehicle && back_from_below()) return;
    // A climb over a ledge goes before the busy and moving activities, so none of those can take
    // over halfway.
    if (state == MoveState::MANTLING) {
        process_mantle(dt);
        return update_lean(dt);
    }
    if (activity_takes(Activity::Turn::busy, dt)) return;

    const Vec2 input = move_input();
    // process_climb() is tried only when no activity has taken the step, as `||` stops at the
    // first true.
    if (activity_takes(Activity::Turn::moving, dt, input) || process_climb(dt, input)) return;
    if (activity<SkyDrop>().open_low()) return;

    const Vec3 wished = wished_way(input);
    // Read before the move and handed on, so that gravity, walking and move_on_foot() all go by
    // the same answer within the step.
    const bool was_on_floor = is_on_floor();
    if (!was_on_floor) velocity.y -= GRAVITY * dt;
    if (_just("sprint")) weapon->lower();
    update_sprint(dt, input, _pressed("fire") || _pressed("ads") || weapon->pulled_lately());
    update_lean(dt);
    if (state == MoveState::SLIDING)
        process_slide(dt, wished);
    else
        process_ground_air(dt, wished, was_on_floor);
    move_on_foot(dt, was_on_floor);
    // The move itself can end the player's life; height and footsteps are then left alone.
    if (!alive) return;
    update_height(dt);
    footsteps();
}

// A climber breaks panes at any speed. Otherwise only speed over the ground counts, so a straight
// fall does not.
void Player::break_glass() {
    constexpr float kFast = 0.5f;  // [m/s]
    if (alive && !vehicle && (state == MoveState::MANTLING || flat_speed() > kFast))
        GlassPanes::check(feet(), parent());
}

// An activity with an empty name is idle; get_state_name() goes by the same rule.
bool Player::busy() const {
    return std::ranges::any_of(activities_, [](const auto& it) { return !it->name().empty(); });
}

// any_of stops at the first activity that takes the step, so the later ones of that turn are not
// stepped at all. Which comes first is set by the list in the constructor.
bool Player::activity_takes(Activity::Turn turn, float dt, Vec2 input) {
    return std::ranges::any_of(activities_,
                               [&](const auto& it) { return it->turn == turn && it->step(dt, input); });
}

void Player::start_zipline(Zipline& zipline, int end) { activity<ZiplineRide>().start(zipline, end); }

// What other players are shown of this one.
void Player::show_doing() {
    is_climbing = state == MoveState::MANTLING || wall_climbing || !activity<LadderClimb>().name().empty();
    is_aiming = aim() > 0.5f;
    is_working = !action_anim.empty();
    // The pitch is that of the head, without what the camera adds.
    aim_pitch = head_->rotation().x;
    streak = weapon->streak;
    reloading = weapon->reloading;
    silenced = weapon->is_gun() && weapon->def.silenced;
    // These three are written only when they differ from the weapon's, so an unchanged value is
    // not assigned anew in each step.
    if (weapon_id != weapon->def.id) weapon_id = weapon->def.id;
    if (optic != weapon->optic) optic = weapon->optic;
    if (gun_skin != weapon->gun_skin) gun_skin = weapon->gun_skin;
}

bool Player::back_from_below() {
    // False lets physics_player() go on with the same step from the spawn point, while the other
    // ways out end it.
    if (!Mode::present()) {  // on the range the player just begins again
        respawn();
        return false;
    }
    // Without a place on the map to return to, the player dies, with no attacker.
    const std::optional<Vec3> place = Mode::current().clamp_to_map(feet(), 8);
    if (!place) {
        die(nullptr, false, {});
        return true;
    }
    // Looks for ground straight down from height 400 to -50. Ground at 12 puts the feet at 12.5,
    // clear of the surface; where the ray meets none, the player drops from 150.
    Hit ground = ray({place->x, 400, place->z}, {place->x, -50, place->z});
    teleport_to({place->x, ground ? ground.point.y + 0.5f : 150, place->z});
    return true;
}

// --- the frame ---------------------------------------------------------------------------------------------

void Player::frame(float dt) {
    // The stick turns the view before the camera is placed, so the turn shows in this same frame.
    pad_look(dt);
    fade_jolts(dt);
    // The first activity that places the camera ends the frame; otherwise the sky or the walking
    // camera is used.
    if (std::ranges::any_of(activities_, [dt](const auto& it) { return it->place_camera(dt); })) return;
    is_skydiving() ? update_sky_camera(dt) : update_camera(dt);
    place_camera();
}

bool Player::leftover_input(const InputEvent& event) {
    Input& input = Input::of_current();
    // A click of the left stick runs on until the stick comes back. Behind a scope it is held.
    if (event.kind == InputEvent::Kind::pad_button && event.code == int(PadButton::left_stick) &&
        event.pressed && can_act() && !weapon->uses_breath()) {
        input.release("sprint");  // so that a second click counts too
        input.press("sprint");
        // No held button stands behind this press, so the flag remembers it for leave() to
        // release.
        return pad_sprint_ = true;
    }
    // Unlike the weapon keys below, this does not ask for `downed`: a wounded player may still
    // look around.
    if (event.kind == InputEvent::Kind::mouse_motion && can_act()) {
        mouse_look(event.motion);
        return true;
    }
    if (can_act() && !downed) {
        // Next counts up and previous down. An event that is neither, or both at once, gives 0 and
        // is left for others.
        const int direction = input.presses(event, "weapon_next") - input.presses(event, "weapon_prev");
        if (direction == 0) return false;
        if (weapon->can_scope_zoom())
            weapon->scope_zoom_step(direction, event.kind == InputEvent::Kind::pad_button);
        else
            weapon->cycle(direction);
        return true;
    }
    return false;
}

// --- who may act -------------------------------------------------------------------------------------------

bool Player::can_act() const { return alive && Screens::current().may_act(); }

// Walking and acting are held back separately: input_locked() goes by may_walk(), can_act() by
// may_act(). An open screen can thus stop the hands and leave the legs free.
bool Player::can_move() const {
    const bool points = bag_open() && GameInputSounds::pad_active();  // with the same stick
    return alive && !move_frozen && !input_locked() && !points;
}

static bool moves(std::string_view action) {
    return std::ranges::find(PlayerRules::MOVE_ACTIONS, action) != std::end(PlayerRules::MOVE_ACTIONS);
}

// Refuses every action while the player is wounded. The ping has to work then too, which is why
// physics_player() asks Input for it directly.
bool Player::_pressed(std::string_view action) const {
    return !downed && (moves(action) ? can_move() : can_act()) && Input::of_current().pressed(action);
}

bool Player::_just(std::string_view action) const {
    return !downed && (moves(action) ? can_move() : can_act()) && Input::of_current().just_pressed(action);
}

float Player::aim() const { return weapon->ads; }
float Player::damage_mult() const { return weapon->rarity_mult(); }

Vec2 Player::move_input() const {
    // No input, rather than no step: a player who is held back in the air still falls.
    if (!can_move()) return Vec2(0);
    return Input::of_current().stick("move_left", "move_right", "move_forward", "move_back");
}

Vec3 Player::wished_way(Vec2 input) const {
    // Only the direction is left: a stick pushed halfway gives the same unit vector as one pushed
    // fully, so the strength of the push must come from `input`. At yaw 0 an input of (0, -1)
    // points along -z.
    return normalise(from_yaw(rotation().y) * Vec3(input.x, 0, input.y));
}

Hit Player::ray(Vec3 from, Vec3 to) const {
    // Doors have a layer of their own that is not in this mask, so the ray passes through them.
    return PhysicsWorld::of_current().ray(from, to, {.mask = collision::world, .self = this});
}

// --- what the player carries -------------------------------------------------------------------------------

std::unique_ptr<SpotLight> Player::make_torch(bool shadows) {
    auto torch = make<SpotLight>();
    torch->color = {1, 0.95f, 0.85f};
    torch->energy = 4;  // a wall ten steps away is bright, not white
    torch->range = 90;
    torch->angle = 30;
    torch->angle_attenuation = 1.2f;
    torch->attenuation = 0.55f;
    torch->shadows = shadows;
    torch->shadow_bias = 0.06f;
    torch->shadow_normal_bias = 1.5f;
    torch->shadow_blur = 1.5f;
    torch->fog_share = 0.6f;
    return torch;
}

void Player::click(float pitch) {
    // Made at the first click and used again for the later ones, with only the pitch set anew.
    if (!click_) {
        click_ = &add<SoundPlayer>();
        click_->sound = CombatSounds::tick_sound();
        click_->volume_db = -14;
    }
    click_->pitch = pitch;
    click_->play();
}

void Player::update_flashlight() {
    const bool has_torch = weapon->inv.count("lanterna") > 0,
               has_goggles = weapon->inv.count("visao_noturna") > 0;
    // Where no key for the torch can be pressed, the reload key works the lights, but only in a
    // vehicle; on foot it is left to the weapon.
    const bool in_car =
        vehicle && !GameInputSounds::can_press("flashlight") && _just("reload");  // as on phones
    // The lights of a vehicle need no torch in the backpack.
    if (in_car || ((has_torch || vehicle) && _just("flashlight"))) {
        if (vehicle)
            vehicle->set_lights(!vehicle->lights_on);
        else
            flashlight_on = !flashlight_on;
        click(0.6f);
    }
    if (has_goggles && _just("night_vision")) {
        night_vision_on = !night_vision_on;
        click(night_vision_on ? 1.4f : 0.9f);
    }
    // Runs in each step that gets here, so losing the item also switches off what it gave.
    flashlight_on = flashlight_on && has_torch;
    night_vision_on = night_vision_on && has_goggles;
    show_lights();
}

void Player::show_lights() {
    // Each light is made when first switched on and afterwards only shown or hidden.
    if (flashlight_on && !torch_) {
        torch_ = &camera->add(make_torch(true));
        torch_->set_position({0.12f, -0.08f, -0.28f});
        // The lamp sits close to the weapon, so it does not light it. Nor do weapon and own body
        // throw shadows, which would darken much of the beam.
        torch_->reaches = draw_layers::all & ~draw_layers::weapon;
        torch_->casters = draw_layers::all & ~(draw_layers::weapon | draw_layers::own_body);
    }
    if (night_vision_on && !goggles_) {
        goggles_ = &head_->add<PointLight>();
        goggles_->color = {0.85f, 1, 0.9f};
        goggles_->energy = 0.7f;
        goggles_->range = 38;
        goggles_->attenuation = 1.4f;
    }
    // In a vehicle the torch is only hidden: flashlight_on stays as it was, so the light returns
    // on getting out. The goggles work there too.
    if (torch_) torch_->set_visible(flashlight_on && alive && !vehicle);
    if (goggles_) goggles_->set_visible(night_vision_on && alive);
}

// --- what the player is called -----------------------------------------------------------------------------

std::string_view Player::get_state_name() const {
    bool moving = flat_speed() > 0.5f;
    // The first match wins, so the order is the ranking: an activity goes before death, and lying
    // prone before being in the air.
    for (const auto& it : activities_)
        if (!it->name().empty()) return it->name();
    if (!alive) return "Abatido";
    if (state == MoveState::SLIDING) return "Deslizando";
    if (state == MoveState::MANTLING) return "Escalando";
    if (is_prone) return "Deitado";
    if (!is_on_floor()) return "No ar";
    if (is_crouching) return "Agachado";
    if (is_walking && moving) return "Andando (silencioso)";
    if (is_tac_sprinting) return "Sprint tatico";
    if (is_sprinting) return "Correndo";
    return moving ? "Andando" : "Parado";
}

}  // namespace game
