#include "game/cameras/death_cam.h"

#include <algorithm>

#include "engine/anim/anim.h"
#include "engine/input/input.h"
#include "engine/scene/resources.h"
#include "game/cameras/below_menus.h"
#include "game/cameras/kill_report.h"
#include "game/cameras/killer_card.h"
#include "game/core/settings.h"
#include "game/core/sound/sfx.h"
#include "game/player/player.h"
#include "game/shared/bodies.h"
#include "game/shared/mode.h"
#include "game/shared/screens.h"
#include "game/shared/vehicle.h"
#include "game/vehicles/body_paint.h"

namespace game {
namespace {

constexpr size_t kFewest = 4;      // moments that make a replay
constexpr float kAimsBeyond = 14;  // [m] farther away the killer raises the gun to the eye
constexpr float kGhostHeight = shape_of(Posture::stands).height;

MaterialPtr glowing(Color color, bool through_walls) {
    MaterialPtr it = make_material(color);
    it->unshaded = true;
    it->blend = color.a < 1 ? Blend::alpha : Blend::opaque;
    it->depth_test = !through_walls;
    it->fogged = false;
    return it;
}

MeshObject& mark(Object& parent, Surface surface, MaterialPtr material) {
    MeshObject& it = parent.add<MeshObject>(make_mesh(std::move(surface)));
    it.change().material = std::move(material);
    it.change().shadow = Shadow::off;
    it.set_visible(false);
    return it;
}

}  // namespace

DeathCam::DeathCam(Player& victim, Placed& killer, std::string_view weapon, bool headshot,
                   const Recorder& recorder)
    : victim(victim),
      killer(&killer),
      weapon_name(weapon),
      headshot(headshot),
      recorder_(recorder),
      _death_t(recorder.now()),
      _rec_k(recorder.until_now(killer)),
      _rec_v(recorder.until_now(victim)) {}

void DeathCam::enter() {
    set_runs_when_paused(true);  // the pause menu ends it
    const Ref<Camera>& before = Graphics::of_current().camera;
    _from = before ? before->world() : victim.world();
    _from.basis = orthonormalised(_from.basis);
    _pos = _from.origin;
    camera_ = &add<Camera>();
    camera_->fov = GameSettings::cam_fov();
    GameSettings::keep_far(*camera_);
    camera_->set_world(_from);
    camera_->make_current();
    hands_ = std::make_unique<WatchedHands>(*this, *camera_);
    if (auto* fighter = dynamic_cast<Fighter*>(killer.get())) fighter->spectated = true;
    add<BelowMenus>(6).add<KillerCard>(*this).fill_parent();
}

void DeathCam::leave() {
    unseen_.give_back();
    unseen_car_.give_back();
}

// --- in each frame -----------------------------------------------------------------------------------------

bool DeathCam::in_replay() const {
    return t_ >= LOOK_TIME && t_ < LOOK_TIME + REPLAY_TIME + HIT_TIME && _rec_k.size() >= kFewest;
}

// Also after the end of the match: whoever falls last still sees the killer, until the end screen opens.
bool DeathCam::is_over() const {
    return t_ > TIME || !killer || killer->freed() || victim.alive || Screens::current().in_menu();
}

void DeathCam::frame(float dt) {
    constexpr float kNoSkip = 0.6f;  // [s] in which the player may still be firing
    if (done_) return;
    t_ += dt;
    const Input& input = Input::of_current();
    // Under a shop there is no card, and keys are the shop's.
    const bool offers = Screens::current().may_draw_hud();
    const bool skips = t_ > kNoSkip && (input.just_pressed("jump") || input.just_pressed("fire"));
    if (is_over() || (offers && skips)) return _finish();
    if (offers && !reported && input.just_pressed("reload")) report();
    if (in_replay()) return _replay(dt);
    _end_replay();
    t_ < LOOK_TIME ? turn() : follow(dt);
}

Vec3 DeathCam::head_point() const {
    const auto* fighter = dynamic_cast<const Fighter*>(killer.get());
    const Vec3 eyes = fighter ? eyes_of(*fighter, yaw_of(*fighter)) : shape_of(Posture::stands).eyes * kUp;
    return killer->drawn_position() + eyes;
}

void DeathCam::turn() {
    const float k = in_out(t_ / LOOK_TIME, 2);
    const Transform to{looking_along(head_point() - _from.origin), _from.origin};
    camera_->set_world(blend(_from, to, k));
    camera_->fov = GameSettings::cam_fov() * (1 - 0.45f * k);
}

void DeathCam::follow(float dt) {
    const Vec3 level = flat(killer->forward());
    const Vec3 ahead = glm::dot(level, level) > 0.001f ? normalise(level) : kForward;
    const Vec3 right = normalise(glm::cross(ahead, kUp)), head = head_point();
    Vec3 wanted = head - 2.8f * ahead + 0.75f * right + Vec3(0, 0.35f, 0);
    const auto* body = dynamic_cast<const Body*>(killer.get());
    if (const Hit wall =
            PhysicsWorld::of_current().ray(head, wanted, {.mask = collision::world, .self = body}))
        wanted = wall.point + 0.3f * normalise(head - wall.point);
    const float k = ease(t_ < LOOK_TIME + 0.6f ? 4 : 10, dt);
    _pos = lerp(_pos, wanted, k);
    camera_->fov = lerp(camera_->fov, GameSettings::cam_fov(), k);
    const Vec3 look = head + 10.0f * ahead - Vec3(0, 0.4f, 0);
    if (glm::distance(_pos, look) > 0.1f) camera_->set_world({looking_along(look - _pos), _pos});
}

// --- from the killer's eyes --------------------------------------------------------------------------------

void DeathCam::_replay(float dt) {
    recorder_.go_on(*killer, _rec_k);
    const float t = _death_t - REPLAY_TIME + (t_ - LOOK_TIME);
    const Moment seen = *Recorder::_sample(_rec_k, t);
    const auto& who = dynamic_cast<const Fighter&>(*killer);  // only fighters have a history
    unseen_.hide(who);
    camera_->sees = camera_->sees & ~Unseen::HIDE_LAYER;

    const std::optional<Moment> victim_then = Recorder::_sample(_rec_v, t);
    if (car_) car_->set_visible(bool(seen.car));
    if (seen.car) {
        show_drive(seen);
        if (victim_then) show_hit(*victim_then, false, dt);
        return;
    }
    const Vec3 eye = shape_of(seen.doing).leaning(seen.doing.lean);
    eye_ = eye_ ? lerp(*eye_, eye, ease(10, dt)) : eye;
    const float roll = -PlayerRules::LEAN_ROLL * eye_->x / Shape::ASIDE;
    camera_->set_world({from_euler({seen.pitch, seen.yaw, roll}), seen.feet + from_yaw(seen.yaw) * *eye_});
    const bool aims =
        seen.doing.is_aiming && victim_then && glm::distance(victim_then->feet, seen.feet) > kAimsBeyond;
    const bool fired = hands_->follow(who, seen.doing, {seen.feet, seen.yaw, seen.pitch, aims}, dt);
    camera_->fov = hands_->fov();
    if (victim_then) show_hit(*victim_then, fired, dt);
    if (!fired) return;
    const std::string_view gun = Sfx::heard_as(seen.doing.weapon_id, seen.doing.silenced);
    Sfx::play_at(this, camera_->world_position() + camera_->forward(), Sfx::gun(gun), -6 + Sfx::gun_db(gun));
}

// A driver's car is seen from behind, and stands above the killer's card.
void DeathCam::show_drive(const Moment& seen) {
    constexpr float kPitch = -0.3f;
    const VehicleBody& real = *seen.car;
    if (!car_) {
        const ModelPtr file = load_model("assets/custom/veiculos/" + real.kind + ".glb");
        car_ = &add(file ? build_model(*file) : make<Placed>());
        if (real.paint_color.r >= 0) paint_body(*car_, {real.paint_color});
    }
    unseen_car_.hide(real);
    hands_->hide();
    const Mat3 turned = from_yaw(seen.yaw);
    const Vec3 place = seen.feet + Vec3(0, PlayerRules::SEAT_FEET, 0) - turned * real.fit.seat;
    car_->set_world({turned, place});
    const Mat3 view = from_euler({kPitch, seen.yaw, 0});
    camera_->set_world({view, place + view * Vec3(0, 0, real.fit.cam_dist)});
    camera_->fov = GameSettings::cam_fov();
    eye_ = shape_of(Posture::stands).leaning(0);
}

// The dead player as a red ghost, and a line to it for each shot.
void DeathCam::show_hit(const Moment& then, bool fired, float dt) {
    constexpr float kSeen = 0.08f;  // [s]
    if (!_ghost) {
        _ghost = &mark(*this, capsule_surface(0.32f, kGhostHeight), glowing({1, 0.2f, 0.15f, 0.55f}, true));
        _tracer = &mark(*this, box_surface(Vec3(1)), glowing({1, 0.85f, 0.3f}, false));
    }
    const Shape shape = shape_of(then.doing);
    _ghost->set_position(then.feet + shape.height / 2 * kUp);
    _ghost->set_scale({1, shape.height / kGhostHeight, 1});
    _ghost->set_visible(true);
    if (fired) {
        constexpr float kThick = 0.014f;  // [m]
        const Vec3 from = hands_->muzzle(), way = then.feet + shape.chest * kUp - from;
        const Mat3 along = looking_along(way);
        _tracer->set_local(
            {{along[0] * kThick, along[1] * kThick, along[2] * glm::length(way)}, from + 0.5f * way});
        _tracer_t = kSeen;
    }
    _tracer_t -= dt;
    _tracer->set_visible(_tracer_t > 0);
}

void DeathCam::_end_replay() {
    if (!eye_) return;
    eye_.reset();
    unseen_.give_back();
    unseen_car_.give_back();
    if (car_) car_->set_visible(false);
    camera_->sees = camera_->sees | Unseen::HIDE_LAYER;
    hands_->hide();
    for (MeshObject* it : {_ghost, _tracer})
        if (it) it->set_visible(false);
}

// --- its end -----------------------------------------------------------------------------------------------

void DeathCam::report() {
    const auto* fighter = dynamic_cast<const Fighter*>(killer.get());
    History path = _rec_k;
    std::erase_if(path, [this](const Moment& it) { return it.at > _death_t; });
    const KillReport it{fighter ? fighter->display_name : "?",  weapon_name,     headshot,
                        std::string(Mode::current().mode_id()), std::move(path), _death_t};
    reported = it.save();
}

void DeathCam::_finish() {
    if (std::exchange(done_, true)) return;
    _end_replay();
    if (auto* fighter = dynamic_cast<Fighter*>(killer.get())) fighter->spectated = false;
    victim.camera->make_current();
    free();
    finished();
}

}  // namespace game
