#include "game/loot/reach.h"

#include <tuple>

#include "engine/base/printf_text.h"
#include "game/core/loot_names.h"
#include "game/loot/chest.h"
#include "game/loot/kit.h"
#include "game/player/player.h"
#include "game/shared/bodies.h"
#include "game/shared/mode.h"
#include "game/shared/vehicle.h"
#include "game/shared/world_items.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

// The gun that it would go onto; null: none takes it.
const GunSlot* gun_for(const Weapon& weapon, const LootItem& item) {
    int slot = -1;
    if (item.type == "optic") slot = weapon.optic_slot(item.id, false);
    if (item.type == "mag") slot = weapon.mag_slot(mag_kind_of(item));
    if (item.type == "quick") slot = weapon.quick_slot();
    return slot < 0 ? nullptr : &*weapon.slots[size_t(slot)];
}

std::string_view name_of(const GunSlot& gun) { return WeaponData::get_def(gun.id).name; }

std::string why_not(const Weapon& weapon, const LootItem& item) {
    const std::string label = label_of(item);
    if (item.type == "quick") return printf_text("%s (precisa de uma arma sem ele)", label);
    if (Inventory::BACKPACKS.has(item.type)) return printf_text("%s (a sua é igual ou maior)", label);
    if (item.type == "revida")
        return printf_text(Mode::current().tokens_work() ? "%s (voce ja tem um)" : "%s (não funciona mais)",
                           label);
    const std::string id = inv_id(item);
    const int most = Inventory::info(id).max;
    return most > 0 && weapon.inv.count(id) >= most ? printf_text("%s (limite: %d)", label, most)
                                                    : printf_text("%s (mochila cheia)", label);
}

constexpr BodyLayers kSolid = collision::world | collision::doors;
constexpr float kHand = 1.1f, kLies = 0.35f;  // [m] over the feet, over the floor

bool moves(const Body& it) {  // a hand reaches round people, and under cars
    return it.kind() == Body::Kind::character || it.kind() == Body::Kind::rigid;
}

bool is_free(Vec3 hand, const Placed& thing, const Fighter* who) {
    const Hit hit = PhysicsWorld::of_current().ray(hand, thing.world_position() + kLies * kUp,
                                                   {.mask = kSolid, .self = who});
    return !hit || hit.body == &thing || moves(*hit.body);
}

}  // namespace

bool can_touch(Vec3 feet, const Placed& thing) { return is_free(feet + kHand * kUp, thing, nullptr); }

bool can_touch(const Fighter& who, const Placed& thing) {
    const std::optional<Vec3> eye = who.get_head_point();  // lower under a table
    return is_free(who.world_position() + kHand * kUp, thing, &who) || (eye && is_free(*eye, thing, &who));
}

Vec3 before_walls(const Fighter& who, Vec3 place) {
    constexpr float kOff = 0.3f;  // [m]
    const Vec3 feet = who.world_position(), way = flat(place - feet);
    const Body* left_out[] = {&who, who.vehicle.get()};
    const Hit wall = PhysicsWorld::of_current().ray(
        feet + kHand * kUp, place + kLies * kUp,
        {.mask = kSolid, .without = std::span(left_out).first(who.vehicle ? 2 : 1)});
    if (!wall || wall.body->kind() == Body::Kind::character) return place;
    return feet + normalise(way) * std::max(flat_distance(feet, wall.point) - kOff, 0.0f);
}

Vec3 beside_the_fallen(const Fighter& who, Vec3 aside) {
    constexpr float kAbove = 0.6f, kBelow = 1.2f;  // [m]
    for (const float part : {1.0f, 0.5f, 0.2f, 0.0f}) {
        const Vec3 place = before_walls(who, who.world_position() + part * aside);
        if (PhysicsWorld::of_current().ray(place + kAbove * kUp, place - kBelow * kUp,
                                           {.mask = collision::world, .self = &who}))
            return place;
    }
    return before_walls(who, who.world_position() + aside);  // shot out of the sky
}

namespace {

struct Crosshair {
    Vec3 eye, way;
    const Body* met;  // what it lies on

    explicit Crosshair(const Player& me) {
        constexpr float kFar = 2 * INTERACT_REACH;
        const Transform at = me.camera->world();
        eye = at.origin, way = -normalise(at.basis[2]);
        met = PhysicsWorld::of_current().ray(eye, eye + kFar * way, {.mask = kSolid, .self = &me}).body;
    }
    // [m] from it to the thing; infinity: the player looks elsewhere.
    float off(const Placed& thing) const {
        constexpr float kBeside = 0.25f, kMiddle = 0.1f;  // [m], the second over the ground
        if (met == &thing) return 0;
        const Vec3 there = thing.world_position() + kMiddle * kUp - eye;
        const float off = glm::length(glm::cross(way, there));
        return glm::dot(way, there) > 0 && off < kBeside ? off : kInfinity;
    }
};

}  // namespace

// What the crosshair points at; else the nearest thing that adds to what the player has, and only then the others. So
// the key takes a heap thing by thing, and does not exchange the same two guns again and again.
Placed* nearest_interactable(const Player& me) {
    constexpr float kClose = 1.2f, kCone = 0.6f;
    if (!me.alive || me.downed || me.is_skydiving() || me.vehicle) return nullptr;
    const Crosshair crosshair(me);
    Placed* best = nullptr;
    std::tuple<float, bool, float> first;
    auto look_at = [&](Placed& it) {
        const float d = glm::distance(me.feet(), it.world_position());
        const Vec3 way = normalise(it.world_position() + 0.5f * kUp - crosshair.eye);
        if (d >= INTERACT_REACH || (d >= kClose && glm::dot(crosshair.way, way) <= kCone)) return;
        const std::tuple rank{crosshair.off(it), adds_nothing(me, it), d};
        if ((!best || rank < first) && can_touch(me, it)) best = &it, first = rank;
    };
    for (WorldItem* item : WorldItems::current().near(me.feet(), INTERACT_REACH)) look_at(*item);
    for (Chest* chest : Chest::perto())
        if (!chest->is_open) look_at(*chest);
    return best;
}

static bool swaps_guns(const Weapon& weapon, const LootItem& item) {
    return item.type == "weapon" && weapon.slots[0] && weapon.slots[1];
}

bool adds_nothing(const Player& me, const Placed& thing) {
    const auto* it = dynamic_cast<const WorldItem*>(&thing);
    return it && (swaps_guns(*me.weapon, it->item) || !kit::can_take(me, it->item));
}

std::string interact_label(const Player& me, const Placed& thing) {
    if (const auto* chest = dynamic_cast<const ChestBody*>(&thing))
        return chest->is_in(Group::supply_drop) ? "[F] Abrir drop" : "[F] Abrir bau";
    const LootItem& item = dynamic_cast<const WorldItem&>(thing).item;
    const Weapon& weapon = *me.weapon;
    const std::string label = label_of(item);
    if (swaps_guns(weapon, item))
        return printf_text("[F] Trocar %s por %s", name_of(*weapon.slots[size_t(weapon.pickup_slot())]),
                           label);
    if (const GunSlot* gun = gun_for(weapon, item))
        return printf_text("[F] Colocar %s na %s", label, name_of(*gun));
    return kit::can_take(me, item) ? printf_text("[F] Pegar %s", label) : why_not(weapon, item);
}

}  // namespace game
