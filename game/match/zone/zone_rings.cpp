#include "game/match/zone/zone_rings.h"

#include "game/core/teams.h"
#include "game/shared/mode_views.h"

namespace game {
namespace {

constexpr Color kFree{1, 0.9f, 0.3f}, kContested{1, 1, 1};
constexpr float kAlpha = 0.22f;

}  // namespace

void ZoneRings::enter() {
    zone_ = add_ring(ZoneView::ZONE_RADIUS, 30, kFree.with_alpha(kAlpha));
    core_ = add_ring(ZoneView::HOT_RADIUS, 20, {1, 0.3f, 0.2f, 0.16f});
    next_ = add_ring(ZoneView::ZONE_RADIUS, 30, {1, 1, 1, 0.2f});
}

ZoneRings::Ring ZoneRings::add_ring(float radius, float height, Color color) {
    Ring ring{nullptr, std::make_shared<Material>(), height};
    ring.look->program = "control_zone";
    ring.look->blend = Blend::alpha;
    ring.look->set("color", color);
    ring.look->set("height", height);
    ring.wall = &add<MeshObject>(make_mesh(cylinder_surface(radius, radius, height, 48, 1, false, false)));
    ring.wall->change().material = ring.look;
    ring.wall->change().shadow = Shadow::off;
    return ring;
}

void ZoneRings::show(Vec3 zone, int owner, Vec3 next) {
    zone_.stand(zone);
    core_.stand(zone);
    next_.wall->set_visible(somewhere(next));
    if (somewhere(next)) next_.stand(next);
    if (std::exchange(owner_, owner) == owner) return;
    const Color color = owner >= 0 ? Teams::color(owner) : owner == -2 ? kContested : kFree;
    zone_.look->set("color", color.with_alpha(kAlpha));
}

}  // namespace game
