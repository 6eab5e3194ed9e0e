#include "game/hud/world_markers.h"

#include <cmath>

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "engine/scene/graphics.h"
#include "game/core/input_setup.h"
#include "game/player/player.h"
#include "game/shared/bodies.h"
#include "game/shared/world_items.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr Pings::Kind kKinds[] = {{"inimigo", {1, 0.3f, 0.25f}, "INIMIGO", Pings::ENEMY_LIFE},
                                  {"item", {1, 0.85f, 0.3f}, "ITEM", Pings::LIFE},
                                  {"destino", {0.4f, 0.85f, 1}, "IR AQUI", Pings::LIFE}};

Pings::Target of_item(const WorldItem& item) { return {item.world_position(), "item", item.label()}; }

// The hit body may be a part of what is meant: a head, a lid.
std::optional<Pings::Target> owner_of(const Player& me, Object* hit) {
    constexpr int kLevels = 6;
    for (int i = 0; hit && i < kLevels; ++i, hit = hit->parent()) {
        if (const auto* fighter = dynamic_cast<const Fighter*>(hit)) {
            if (!fighter->alive || is_ally(*fighter, me)) return {};
            return Pings::Target{fighter->world_position() + kUp, "inimigo", fighter->display_name};
        }
        if (const auto* item = dynamic_cast<const WorldItem*>(hit)) return of_item(*item);
        const auto* thing = dynamic_cast<const Placed*>(hit);
        if (thing && (thing->is_in(Group::chest) || thing->is_in(Group::supply_drop)))
            return Pings::Target{thing->world_position() + 0.5f * kUp, "item", std::string(Pings::CHEST)};
    }
    return {};
}

}  // namespace

const Catalogue<Pings::Kind> Pings::KINDS{kKinds};

const Pings::Kind& Pings::kind_of(std::string_view id) {
    const Kind* kind = KINDS.find(id);
    return kind ? *kind : KINDS["destino"];
}

void Pings::add(const Marker& marker) {
    if (marker.kind == "destino")  // everybody points at one place at a time
        std::erase_if(marks, [&](const Mark& it) { return it.kind == "destino" && it.by == marker.by; });
    marks.push_back(
        {marker.pos, std::string(marker.kind), std::string(marker.label), std::string(marker.by), clock});
    if (marks.size() > MAX_MARKS) marks.erase(marks.begin());
    GameInputSounds::click();
}

void Pings::tick(float dt) {
    clock += dt;
    std::erase_if(marks, [this](const Mark& it) { return clock - it.t > kind_of(it.kind).life; });
}

std::optional<Pings::Target> Pings::probe(const Player& me) {
    constexpr float kFar = 600, kBeside = 1.2f;  // [m]
    const Transform eye = me.camera->world();
    const Hit hit = PhysicsWorld::of_current().ray(
        eye.origin, eye.origin - kFar * normalise(eye.basis[2]),
        {.mask = collision::world | collision::doors, .self = &me, .areas = true});
    if (!hit) return {};
    if (auto target = owner_of(me, hit.body)) return target;
    const std::vector<WorldItem*> items = WorldItems::current().near(hit.point, kBeside);
    return items.empty() ? Target{hit.point, "destino", ""} : of_item(*items.front());
}

// --- on the screen -----------------------------------------------------------------------------------------

ScreenSpot ScreenSpot::of(Vec3 place) {
    const Graphics& graphics = Game::current().state<Graphics>();
    return {graphics.on_screen(place), graphics.behind(place)};
}

Vec2 ScreenSpot::within(const HudPaint& hud, float top, float bottom) const {
    const float side = 40 * hud.s;
    const Vec2 seen(at.x, behind ? hud.h - 60 * hud.s : at.y);
    return {std::clamp(seen.x, side, std::max(hud.w - side, side)),
            std::clamp(seen.y, top * hud.s, std::max(hud.h - bottom * hud.s, top * hud.s))};
}

void fill(MarkersView& view, const Player& me) {
    view.marks.clear();
    if (!me.alive || me.weapon->is_scoped()) return;
    const Pings& pings = Pings::current();
    for (const Pings::Mark& it : pings.marks) {
        const Pings::Kind& kind = Pings::kind_of(it.kind);
        const bool person = it.kind == "inimigo" && !it.label.empty();
        view.marks.push_back({ScreenSpot::of(it.pos), kind.color,
                              it.label.empty() ? std::string(kind.title) : to_upper(it.label), person,
                              pings.clock - it.t, glm::distance(it.pos, me.world_position())});
    }
}

void draw_markers(const HudPaint& hud, const MarkersView& view) {
    constexpr float kPulse = 0.6f;  // [s]
    const float s = hud.s;
    for (const MarkersView::Mark& it : view.marks) {
        const Vec2 at = it.spot.within(hud, 120, 120);
        const float pulse = 1 + 0.25f * std::max(0.0f, 1 - it.age / kPulse) * std::sin(18 * it.age);
        hud.diamond(at, 11 * s * pulse, it.color, 0.45f);
        mark_text(hud, at + Vec2(0, -16) * s, it.title,
                  {.size = 13, .color = it.color, .bold = true, .typed = it.typed});
        mark_text(hud, at + Vec2(0, 28) * s, printf_text("%dm", int(it.distance)), {13, white(1), true});
    }
}

void mark_text(const HudPaint& hud, Vec2 at, std::string text, HudPaint::Text look) {
    constexpr float kWidest = 160;  // units
    const float high = float(hud.pixels(look.size)),
                wide = std::min(hud.width(text, look.size, look.bold, look.typed), kWidest * hud.s);
    look.align = Align::center, look.width = kWidest * hud.s;
    hud.stand(HudColumn::in_the_world, Weight::news, {at.x - wide / 2, at.y - 0.8f * high, wide, high},
              [&hud, at, look, text = std::move(text)](float) {
                  hud.text(at - Vec2(look.width / 2, 0), text, look);
              });
}

}  // namespace game
