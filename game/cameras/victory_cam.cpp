#include "game/cameras/victory_cam.h"

#include <algorithm>

#include "engine/ui/controls.h"
#include "game/core/career/battle_pass.h"
#include "game/core/settings.h"
#include "game/core/teams.h"
#include "game/hud/hud.h"
#include "game/player/body/rifle_rig.h"
#include "game/player/body/skin_model.h"
#include "game/player/player.h"
#include "game/shared/bodies.h"
#include "game/shared/game_map.h"
#include "game/shared/vehicle.h"
#include "game/shared/water.h"
#include "game/weapons/weapon.h"
#include "game/worldkit/builder/map_builder.h"
#include "game/worldkit/glass_panes.h"

namespace game {
namespace {

constexpr float kHeart = 1.25f;  // [m] above the feet: the point that the camera looks at

const WeaponDef& gun_to_show() {
    const WeaponDef* last = WeaponData::DEFS.find(GameSettings::v("menu_gun").text());
    const bool long_gun =
        last && last->model != "pistol" && last->model != "knife" && last->model != "grenade";
    return long_gun ? *last : WeaponData::get_def("ak47");
}

// The nearest dry ground; far out at sea the winner stands on the water.
Vec3 ashore(Vec3 from) {
    constexpr float kFarthest = 120, kStep = 3, kHighest = 8;  // [m]
    const float level = Water::get().water_y;
    for (float way = kStep; way < kFarthest; way += kStep)
        for (int i = 0; i < 16; ++i) {
            Vec3 place = from + from_yaw_forward(float(i) * kPi / 8) * way;
            place.y = level + kHighest;
            const Hit ground = PhysicsWorld::of_current().ray(place, place - Vec3(0, kHighest, 0),
                                                              {.mask = collision::world});
            if (ground && ground.normal.y > 0.8f) return ground.point;
        }
    return {from.x, level, from.z};
}

// So far from the car that the camera fits between the car and the winner.
Vec3 clear_of(const Placed& car, Vec3 from) {
    constexpr float kRoom = 3.2f, kKnee = 0.6f, kSkin = 0.5f;  // [m]
    const Vec3 off = flat(from - car.world_position());
    if (glm::length(off) < 0.1f) return from;
    PhysicsWorld& world = PhysicsWorld::of_current();
    const Vec3 knee = from + Vec3(0, kKnee, 0), way = normalise(off);
    const Hit wall = world.ray(knee, knee + way * (kRoom + kSkin), {.mask = collision::world});
    const Vec3 there = knee + way * (wall ? std::max(wall.distance - kSkin, 0.0f) : kRoom);
    const Hit ground = world.ray(there, there - Vec3(0, 3 * kKnee, 0), {.mask = collision::world});
    return ground ? ground.point : from;
}

// The place where the winner would have landed.
Vec3 below(Vec3 from) {
    constexpr float kDeepest = 600;  // [m]
    const Hit ground =
        PhysicsWorld::of_current().ray(from, from - Vec3(0, kDeepest, 0), {.mask = collision::world});
    return ground ? ground.point : from;
}

}  // namespace

void VictoryCam::enter() {
    constexpr float kOnGround = 2.5f, kSinks = 0.9f;  // [m]: higher up the winner stands on something
    const Ref<VehicleBody> car = player_.vehicle;
    player_.exit_vehicle(true);
    _center = player_.world_position();
    if (car) _center = clear_of(*car, _center);
    if (player_.is_skydiving()) _center = below(_center);
    if (const MapBuilder* b = GameMap::current().b) {
        const float ground = float(b->terrain_height(_center));
        if (_center.y - ground < kOnGround) _center.y = std::max(_center.y - kSinks, ground);
    }
    if (Water::in_water(_center)) _center = ashore(_center);
    const float yaw = player_.rotation().y;
    _a0 = yaw + 0.15f * kPi;
    screen_.open();

    constexpr int kOrange = 2;
    _hero = &add(SkinModel::create(Skins::player_skin(), Teams::color(kOrange), Skins::player_outfit()));
    _hero->set_position(_center);
    _hero->set_yaw(yaw + kPi);
    _hero->play("Idle");
    later([this] { _give_gun(); });
    player_.weapon->set_visible(false);
    show_hud(false);
    Pings::current().clear();

    camera_ = &add<Camera>();
    camera_->fov = 50;
    GameSettings::keep_far(*camera_);
    camera_->make_current();

    const Controls& ui = Controls::of_current();
    _label = &add<Layer>(7).add<Label>("CAMPEÃO!", ui.font_size(64), Color{1, 0.62f, 0.2f});
    _label->bold = true;
    _label->align = Align::center;
    _label->outline = 10 * ui.menu_scale();
    _label->outline_color = {0, 0, 0, 0.85f};
    _label->place({0, 0}, {0, 70 * ui.menu_scale()}, {1, 0}, {0, 70 * ui.menu_scale()});
    frame(0);
}

void VictoryCam::_give_gun() {
    constexpr float kLarger = 1.25f;
    Skeleton* skeleton = _hero->find<Skeleton>();
    if (!skeleton) return;
    const WeaponDef& def = gun_to_show();
    RifleRig& rig = RifleRig::attach(
        *_hero, skeleton, Assets::gun(def, kLarger * def.length, "1x", BattlePass::skin_for(def.id)));
    rig.low = 0.55f;
    rig.pitch = -0.1f;
}

void VictoryCam::show_hud(bool on) {
    if (auto* hud = dynamic_cast<Hud*>(&HudCalls::current())) hud->set_visible(on);
}

void VictoryCam::frame(float dt) {
    constexpr float kOff = 0.3f;  // [m] that it stays before walls
    if (done_) return;
    t_ += dt;
    if (t_ >= TIME) return _finish();
    const float k = t_ / TIME, angle = _a0 + 3.6f * in_out(k, 1.4f), radius = 2.6f + k;
    const Vec3 look = _center + Vec3(0, kHeart, 0);
    Vec3 eye = _center + Vec3(radius * std::sin(angle), 1 + 0.9f * k, radius * std::cos(angle));
    if (const Hit wall = PhysicsWorld::of_current().ray(
            look, eye, {.mask = collision::world | collision::doors, .self = &player_}))
        eye = wall.point + kOff * normalise(look - wall.point);
    if (const std::optional<Vec3> glass = GlassPanes::between(look, eye))
        eye = *glass + kOff * normalise(look - *glass);
    camera_->set_world({looking_along(look - eye), eye});
    _label->set_opacity(t_ / 0.5f);
}

bool VictoryCam::leftover_input(const InputEvent& event) {
    return event.kind == InputEvent::Kind::mouse_button && event.pressed && screen_.on_top() && skip();
}

bool VictoryCam::skip() {
    constexpr float kAtLeast = 0.6f;  // [s]
    if (done_ || t_ < kAtLeast) return false;
    _finish();
    return true;
}

void VictoryCam::_finish() {
    if (std::exchange(done_, true)) return;
    show_hud(true);
    screen_.close();
    player_.camera->make_current();
    free();
    if (on_done_) on_done_();
}

}  // namespace game
