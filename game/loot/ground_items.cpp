/*
 * Keeps the things that lie about in the world and finds them by place through a grid of cells. A
 * new thing joins the tree, comes down onto firm ground and only then enters the grid; when it
 * leaves the tree it has itself struck off. Thing and grid point at each other, so each side
 * clears the link when it goes first. Chests are passed on and not listed here.
 */
#include "game/loot/ground_items.h"

#include "engine/physics/physics.h"
#include "engine/scene/graphics.h"
#include "engine/tree/timing.h"
#include "game/core/loot_names.h"
#include "game/loot/chest.h"
#include "game/loot/loot_looks.h"
#include "game/shared/bodies.h"
#include "game/shared/luck.h"
#include "game/shared/water.h"

namespace game {

// --- one thing ---------------------------------------------------------------------------------------------

std::string Loot::label() const { return label_of(item); }
Color Loot::color() const { return color_of(item); }

void Loot::enter() {
    join(Group::loot);
    // Without a display there is no look, and look_ stays null, which fly_from checks for.
    if (!Graphics::has_display()) return;
    look_ = &add(LootLooks::of(item));
    look_->set_yaw(luck(0, 2 * kPi));
}

void Loot::fly_from(Vec3 place) {
    constexpr float kAbove = 0.6f;  // [m]
    if (!look_) return;
    Placed& look = *look_;
    // Only the look flies; the thing itself is at its final place from the start, so searches find
    // it there during the 0.45 s of flight.
    const Vec3 from = place - world_position();
    look.set_position(from);
    auto move = [&look](Vec3 a, Vec3 b) {
        return [&look, a, b](float t) { look.set_position(lerp(a, b, t)); };
    };
    Tween(look)
        .run(0.2f, Curve::quad_out, move(from, kAbove * kUp))
        .run(0.25f, Curve::quad_in, move(kAbove * kUp, Vec3(0)));
}

void Loot::leave() {
    if (in_) in_->forget(*this);
}

// Onto something that stands still, since people walk off and cars drive away. What a fighter who is shot out of the
// sky leaves lies on the ground below, and on deep water it floats.
void Loot::settle() {
    constexpr float kAbove = 1.2f, kDeepest = 600;  // [m]
    constexpr size_t kMost = 8;                     // people and cars on top of each other
    const Vec3 at = position();
    std::vector<const Body*> passed;
    // Each round leaves out the bodies already met, so the ray gets one layer deeper. If it hits
    // nothing, or eight moving bodies come first, the thing stays where it was.
    while (passed.size() < kMost) {
        const Hit hit = PhysicsWorld::of_current().ray(at + kAbove * kUp, at - kDeepest * kUp,
                                                       {.mask = collision::world, .without = passed});
        if (!hit) return;
        if (hit.body->kind() == Body::Kind::still) return come_down(at, hit.point);
        passed.push_back(hit.body);
    }
}

void Loot::come_down(Vec3 from, Vec3 floor) {
    constexpr float kDives = 2.8f, kFloats = 0.1f;  // [m] that somebody reaches down to; under the surface
    // A drop of 4 m onto the sea bed leaves the thing floating, one of 2 m lets it lie on the
    // bottom; on land the height doesn't matter.
    const bool sinks = from.y - floor.y < kDives || !Water::in_water(floor);
    set_position(sinks ? floor : Vec3(floor.x, Water::get().water_y - kFloats, floor.z));
}

// --- all of them -------------------------------------------------------------------------------------------

GroundItems::~GroundItems() {
    for (auto& [cell, items] : cells_)
        for (Loot* item : items) item->in_ = nullptr;
}

WorldItem* GroundItems::spawn(Object& parent, Vec3 place, const LootItem& item) {
    auto made = make<Loot>();
    made->item = item;
    made->set_position(place);
    Loot& it = parent.add(std::move(made));
    it.settle();
    it.in_ = this;
    // Has to follow settle(), which may move the thing. The cell isn't updated later, so a thing
    // moved afterwards would be sought in the wrong place.
    it.cell_ = cell_of(it.world_position());
    cells_[it.cell_].push_back(&it);
    return &it;
}

ChestBody* GroundItems::spawn_chest(Object& parent, const ChestRecord& record) {
    return &Chest::place(parent, record);
}

void GroundItems::forget(const Loot& item) {
    const auto cell = cells_.find(item.cell_);
    if (cell == cells_.end()) return;
    // Goes by the cell noted at spawning, not by the present position. Emptied cells are dropped
    // so that the map doesn't keep growing.
    std::erase(cell->second, &item);
    if (cell->second.empty()) cells_.erase(cell);
}

std::vector<WorldItem*> GroundItems::near(Vec3 point, float radius) const {
    std::vector<WorldItem*> found;
    // The cells cover a square round the point; the distance test then cuts it to the radius,
    // height included. Results come in cell order, not by nearness.
    const Cell low = cell_of(point - Vec3(radius)), high = cell_of(point + Vec3(radius));
    for (int z = low.first; z <= high.first; ++z)
        for (int x = low.second; x <= high.second; ++x) {
            const auto cell = cells_.find({z, x});
            if (cell == cells_.end()) continue;
            for (Loot* item : cell->second)
                if (!item->freed() && glm::distance(item->world_position(), point) <= radius)
                    found.push_back(item);
        }
    return found;
}

}  // namespace game
