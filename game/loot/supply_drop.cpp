// The crate that comes down on a parachute.
#include <algorithm>
#include <array>

#include "engine/scene/graphics.h"
#include "game/core/sound/sfx.h"
#include "game/loot/chest.h"
#include "game/loot/chest_look.h"
#include "game/shared/fighter.h"
#include "game/shared/mode.h"
#include "game/shared/network.h"
#include "game/weapons/hit_effects.h"

namespace game {
namespace {

constexpr float kOver = 4.5f, kAside = 3;  // [m] that it has to fall when it clears its place, [m/s]
constexpr float kGap = 0.2f, kLevel = 2;   // [m] the second from where it lands: not those under its roof

}  // namespace

void SupplyDrop::settle_in() {
    join(Group::supply_drop);
    add_shape(box_shape(SIZE), {Mat3(1), {0, SIZE.y / 2, 0}});
    set_blended(true);  // it moves in steps
    hum_sounds_ = {.reference = 3, .largest = 30, .volume_db = -10};
    falling_ = position().y > ground_y;
    if (!is_open) list_closed({position().x, std::min(position().y, ground_y), position().z});
    if (!falling_) lie();
}

void SupplyDrop::build_look() {
    const ChestLook look = build_crate_look(*this);
    lid_ = look.lid;
    lid_open_ = look.open;
    if (is_open && lid_open_ != 0) lid_->set_pitch(lid_open_);
    if (falling_)
        chute_ = &build_crate_chute(*this);
    else if (!is_open)
        add_rims();
}

void SupplyDrop::step(float dt) {
    if (!falling_) return;
    if (position().y < ground_y + kOver) shove_cars(), shove_people();
    const Vec3 at = position();
    const float y = at.y - FALL_SPEED * dt;
    const bool down = y < ground_y + 0.001f;
    set_position({at.x, down ? ground_y : y, at.z});
    if (down) land();
}

// Or it would press them into the ground: cars and people slide out from under it.
void SupplyDrop::shove_cars() {
    for (VehicleBody* car : VehicleBody::all()) {
        const Vec3 at = car->world().inverse()(position()), room = (car->fit.box + SIZE) / 2.0f + kGap;
        if (std::abs(at.x) > room.x || std::abs(at.z) > room.z ||
            std::abs(car->world_position().y - ground_y) > kLevel ||
            car->net_owner != Network::current().my_id())
            continue;
        car->set_frozen(false);
        car->wake();
        car->set_velocity((at.x > 0 ? -kAside : kAside) * flat(car->world().basis[0]));
    }
}

// To the nearest side with room, and up the slope.
void SupplyDrop::shove_people() {
    for (const Ref<Fighter>& one : Mode::current().combatants) {
        if (!one || !one->alive || one->vehicle || !Network::current().owns(*one)) continue;
        const Vec3 at = one->world_position() - position();
        const float room = SIZE.x / 2 + one->radius() + kGap;
        if (std::max(std::abs(at.x), std::abs(at.z)) > room ||
            std::abs(one->world_position().y - ground_y) > kLevel)
            continue;
        const float x = std::copysign(1.0f, at.x), z = std::copysign(1.0f, at.z);
        std::array<Vec3, 4> sides{Vec3(x, 0, 0), Vec3(0, 0, z), Vec3(-x, 0, 0), Vec3(0, 0, -z)};
        const auto way_out = [&](Vec3 side) { return room - glm::dot(at, side); };
        std::ranges::sort(sides, {}, way_out);
        const auto free =
            std::ranges::find_if(sides, [&](Vec3 side) { return !one->test((side + kUp) * way_out(side)); });
        if (free == sides.end()) continue;
        const Vec3 pace = *free * (kAside * kStep), climbs = pace + kUp * (kAside * kStep);
        one->set_position(one->world_position() + (one->test(pace) ? climbs : pace));
    }
}

void SupplyDrop::land() {
    falling_ = false;
    Sfx::play_at(parent(), world_position(), Sfx::stream("eventos/drop_cai"), 4, 1, 110);
    if (chute_) {
        Placed& chute = *chute_;
        Tween(chute)
            .to<Vec3>(
                0.6f, Curve::sine_in_out, {1.3f, 0.05f, 1.3f}, [&chute] { return chute.scale(); },
                [&chute](Vec3 scale) { chute.set_scale(scale); })
            .then([&chute] { chute.free(); });
    }
    lie();
    add_rims();
    if (opens_on_landing_) open();
}

void SupplyDrop::lie() {
    if (is_open) return;
    lists().perto.push_back(this);  // at any distance
    if (!Graphics::has_display()) return;
    hum(true);
    smoke_ = &add(make_smoke());
    smoke_->set_position({0.9f, 0.2f, 0});
}

void SupplyDrop::open() {
    if (falling_) {
        opens_on_landing_ = true;
        return;
    }
    Chest::open();
    if (!smoke_) return;
    Emitter& smoke = *smoke_;  // what is in the air thins out three times as fast
    smoke.set_active(false);
    Tween(smoke)
        .run(smoke.emission.life / 3, Curve::linear,
             [&smoke, full = smoke.emission.color_over_life](float t) {
                 smoke.emission.color_over_life = full;
                 for (auto& [time, color] : smoke.emission.color_over_life) color.a *= 1 - t;
                 smoke.emission_changed();
             })
        .then([&smoke] { smoke.free(); });
}

void SupplyDrop::swing_lid(bool open) {
    if (!lid_ || lid_open_ != 0) return Chest::swing_lid(open);
    Placed& crate = *lid_;
    const Vec3 scale = crate.scale();
    auto grow = [&crate, scale](float from, float to) {
        return [&crate, scale, from, to](float t) { crate.set_scale(scale * lerp(from, to, t)); };
    };
    Tween(crate).run(0.12f, Curve::sine_out, grow(1, 1.08f)).run(0.15f, Curve::sine_in_out, grow(1.08f, 1));
}

ChestRecord SupplyDrop::record() const {
    ChestRecord it = Chest::record();
    it.kind = "drop";
    it.ground_y = ground_y;
    return it;
}

std::unique_ptr<Emitter> SupplyDrop::make_smoke() {
    auto made = make<Emitter>();
    Emission& it = made->emission;
    it.amount = 230;
    it.life = 18;
    it.pre_run = 12;
    it.randomness = 0.35f;
    it.source = Emission::Source::sphere;
    it.source_size = Vec3(0.25f);
    it.spread = 10;
    it.speed = {3.2f, 4.6f};
    it.acceleration = {0.55f, 0.15f, 0.25f};
    it.damping = {0.12f, 0.22f};
    it.angle = {0, 360};
    it.spin = {-14, 14};
    it.size = 2.6f * Vec2(1.5f, 2.3f);
    it.size_over_life = {{0, 0.35f}, {0.2f, 1}, {1, 3}};
    it.color_over_life = {{0, {1, 0.22f, 0.12f, 0}},
                          {0.03f, {1, 0.24f, 0.12f, 0.95f}},
                          {0.2f, {0.95f, 0.28f, 0.18f, 0.85f}},
                          {0.55f, {0.86f, 0.4f, 0.36f, 0.62f}},
                          {0.82f, {0.78f, 0.55f, 0.52f, 0.32f}},
                          {1, {0.72f, 0.6f, 0.6f, 0}}};
    it.material = HitEffects::smoke_material(false);
    it.flip_offset = {0, 1};
    it.bounds = {Vec3(-40, -2, -40), Vec3(40, 68, 40)};
    made->change().shadow = Shadow::off;
    return made;
}

}  // namespace game
