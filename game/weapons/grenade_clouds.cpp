// Smoke that hides from sight, and the flash that blinds.
#include <cmath>

#include "engine/scene/graphics.h"
#include "game/core/sound/sfx.h"
#include "game/shared/bodies.h"
#include "game/shared/events.h"
#include "game/shared/fighter.h"
#include "game/shared/hud_calls.h"
#include "game/shared/network.h"
#include "game/shared/water.h"
#include "game/weapons/blast_effects.h"
#include "game/weapons/grenade_state.h"

namespace game {

// Blinds allies and the thrower too, as spares() is not asked. Distance and the direction of the
// look set how long it lasts.
void Grenade::_pop_flash() {
    _done = true;
    const Vec3 from = world_position() + Vec3(0, 0.1f, 0);
    for (Object* it : game().group(Group::damageable)) {
        auto* fighter = dynamic_cast<Fighter*>(it);
        if (!fighter || !fighter->alive || !Network::current().owns(*it)) continue;
        const Vec3 eye = *fighter->get_head_point();
        const float distance = glm::distance(from, eye);
        if (distance > FLASH_RADIUS || !is_open(from, eye, fighter)) continue;
        const bool me = fighter == Fighter::local();
        const Ref<Camera>& camera = Graphics::of_current().camera;
        const Vec3 looks = me && camera ? camera->forward() : fighter->forward();
        // 0 when the flash is more than about 104 degrees off the line of sight, 1 within about 49
        // degrees, smooth between.
        const float facing = smoothstep(-0.25f, 0.65f, glm::dot(looks, normalise(from - eye)));
        // At 13 m, half the radius, a fighter who looks at it is blind for 4 * 0.625 = 2.5 s, one
        // who is turned away for 0.75 s.
        const float seconds = FLASH_MAX_TIME * (1 - 0.75f * distance / FLASH_RADIUS) * (0.3f + 0.7f * facing);
        me ? HudCalls::current().flash_blind(seconds) : fighter->blind(seconds);
    }

    // Light and sound hang on a holder of their own, because the grenade is freed at the end of
    // this call.
    Placed& holder = parent()->add<Placed>();
    holder.set_world_position(from);
    after(holder, 2.5f, [&holder] { holder.free(); });
    PointLight& light = holder.add<PointLight>();
    light.color = {1, 0.98f, 0.9f, 1};
    light.range = 16;
    light.energy = 28;
    Tween(light).run(0.25f, Curve::linear, [&light](float t) { light.energy = 28 * (1 - t); });
    auto bang = make<SoundPlayer3D>();
    bang->sound = Sfx::stream("eventos/luz");
    if (!bang->sound) bang->sound = Sfx::crack();
    bang->pitch = 0.55f;
    bang->reference_distance = 24;
    bang->largest_distance = 140;
    bang->volume_db = 8;
    SoundPlayer3D& it = holder.add(std::move(bang));
    Sfx::spatial(it, from);
    it.play();
    Events::current().noise({from, 40});
    free();
}

void Grenade::_pop_smoke() {
    _done = true;
    set_frozen(true);
    Vec3 here = world_position();
    if (Water::in_water(here)) here.y = Water::get().water_y;
    Placed& holder = parent()->add<Placed>();
    holder.set_world_position(here);
    add_puffs(holder, {.count = 38,
                       .color = {0.87f, 0.86f, 0.83f, 0.96f},
                       .radius = SMOKE_RADIUS - 0.8f,
                       .sizes = {3.4f, 5.4f},
                       .grow = 2.5f,
                       .hold = SMOKE_TIME - 2,
                       .fade = 3,
                       .rise = 0.8f});
    Sfx::play_at(parent(), here, Sfx::stream("eventos/fumaca"), 0, 1, 60);

    // One ball of radius 1 serves all clouds; each scales it by its own radius.
    static const ShapePtr ball = sphere_shape(1);
    // Shared between the list that smoke_blocks() reads and the tween that makes the radius grow.
    auto smoke = std::make_shared<GrenadeState::Smoke>();
    auto made = make<StaticBody>();
    made->set_layers(collision::cover, 0);
    made->see_through = true;  // smoke_blocks() tells who is hidden
    made->add_shape(ball, {Mat3(smoke->radius), {0, 1.4f, 0}});
    StaticBody& cover = holder.add(std::move(made));
    smoke->cover = &cover;
    GrenadeState::get().smokes.push_back(smoke);
    // Grows from 0.6 to 4.6 m, so it is 2.6 m halfway. The start is captured as `from` because the
    // radius itself is overwritten in each step; the shape follows the same value.
    Tween(cover).run(2.5f, Curve::linear, [&cover, smoke, from = smoke->radius](float t) {
        smoke->radius = lerp(from, SMOKE_RADIUS, t);
        cover.set_shape(0, ball, {Mat3(smoke->radius), {0, 1.4f, 0}});
    });
    // The end of the cover, after 17 s, is what ends the hiding. The holder with the puffs stays
    // until 21 s.
    after(cover, SMOKE_TIME + 1, [&cover] { cover.free(); });
    after(holder, SMOKE_TIME + 5, [&holder] { holder.free(); });
    after(*this, SMOKE_TIME + 2, [this] { free(); });
}

// Measures to the foot of the cloud and takes no account of its radius, so `within` has to include
// it.
bool Grenade::smoke_near(Vec3 place, float within) {
    return std::ranges::any_of(GrenadeState::get().smokes, [&](const auto& it) {
        return it->cover && glm::distance(it->cover->world_position(), place) < within;
    });
}

// Clouds whose cover is gone are dropped first, since the test below follows that reference. A
// fully grown cloud blocks a line that passes within 0.92 * 4.6 = 4.23 m of its centre, and also
// one that begins or ends in there.
bool Grenade::smoke_blocks(Vec3 a, Vec3 b) {
    auto& smokes = GrenadeState::get().smokes;
    std::erase_if(smokes, [](const auto& it) { return !it->cover; });
    return std::ranges::any_of(smokes, [&](const auto& it) {
        return distance_to_segment(it->cover->world_position() + Vec3(0, 1.4f, 0), a, b) < 0.92f * it->radius;
    });
}

}  // namespace game
