#include "game/loot/spill.h"

#include "game/loot/ground_items.h"
#include "game/shared/bodies.h"

namespace game {
namespace {

constexpr BodyLayers kSolid = collision::world | collision::doors;
constexpr float kAhead = 0.8f;  // [m] where there is no room at all

struct Search {
    const ChestBody& chest;
    const Vec3 at = chest.world_position(), front = from_yaw(chest.rotation().y) * Vec3(0, 0, 1),
               eye = at + Vec3(0, 0.65f, 0) + 0.35f * front;

    bool sees(Vec3 point) const {
        return !PhysicsWorld::of_current().ray(eye, point, {.mask = kSolid, .self = &chest});
    }
    // The floor there, if a thing can lie on it.
    std::optional<Vec3> floor(Vec3 p) const {
        constexpr float kStep = 0.45f;  // [m] that it may lie higher or lower than the chest
        static const ShapePtr room = sphere_shape(0.22f);
        PhysicsWorld& world = PhysicsWorld::of_current();
        if (!sees(p + 0.5f * kUp)) return {};
        const Hit floor = world.ray(p + 1.2f * kUp, p - 2.8f * kUp, {.self = &chest});
        if (!floor || std::abs(floor.point.y - at.y) > kStep) return {};
        const Transform above{Mat3(1), floor.point + 0.32f * kUp};
        if (world.overlaps(*room, above, {.mask = kSolid, .self = &chest}) || !sees(floor.point + 0.5f * kUp))
            return {};
        return floor.point;
    }
};

}  // namespace

std::vector<Vec3> _chest_drop_spots(const ChestBody& chest, size_t count) {
    constexpr float kApart = 0.6f;
    const Search search{chest};
    std::vector<Vec3> spots;
    for (const float away : {1.05f, 1.6f, 2.1f})
        for (const float turn : {0.0f, 0.55f, -0.55f, 1.1f, -1.1f, 1.65f, -1.65f, 2.3f, -2.3f, kPi}) {
            if (spots.size() == count) return spots;
            const std::optional<Vec3> spot = search.floor(search.at + away * (from_yaw(turn) * search.front));
            if (spot &&
                std::ranges::none_of(spots, [&](Vec3 other) { return glm::distance(other, *spot) < kApart; }))
                spots.push_back(*spot);
        }
    return spots;
}

void _pop_items(const ChestBody& chest, const std::vector<LootItem>& items, LootKeeper& to) {
    std::vector<Vec3> spots = _chest_drop_spots(chest, items.size());
    if (spots.empty()) spots.push_back(Search{chest}.at + kAhead * Search{chest}.front);
    for (size_t i = 0; i < items.size(); ++i)
        if (auto* thing = dynamic_cast<Loot*>(to.put_item(items[i], spots[i % spots.size()])))
            thing->fly_from(chest.world_position() + 0.6f * kUp);
}

}  // namespace game
