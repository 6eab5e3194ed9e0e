#include "game/loot/ground_items.h"

#include "engine/physics/physics.h"
#include "engine/scene/drawable.h"
#include "engine/scene/graphics.h"
#include "game/content/assets.h"
#include "game/content/outline.h"
#include "game/core/loot_names.h"
#include "game/loot/loot_models.h"
#include "game/shared/bodies.h"
#include "game/shared/luck.h"

namespace game {

// --- one thing ---------------------------------------------------------------------------------------------

std::string Loot::label() const { return label_of(item); }
Color Loot::color() const { return color_of(item); }

void Loot::enter() {
    constexpr float kSeen = 55;  // [m]
    join(Group::loot);
    Placed& holder = add<Placed>();
    holder.set_yaw(luck(0, 2 * kPi));
    holder.add(loot_model(item));
    holder.set_position({0, FLOAT_H - Assets::bounds(holder).min.y, 0});
    for (Drawable* part : holder.find_all<Drawable>()) part->change().range.end = kSeen;
    if (Graphics::has_display()) add_outline(holder);
}

void Loot::leave() {
    if (in_) in_->forget(*this);
}

void Loot::settle() {
    const Vec3 at = position(), from = at + Vec3(0, 1.2f, 0), to = at - Vec3(0, 2.8f, 0);
    std::vector<const Body*> passed;
    for (int casts = 0; casts < 3; ++casts) {
        const Hit hit =
            PhysicsWorld::of_current().ray(from, to, {.mask = collision::world, .without = passed});
        if (!hit) return;
        if (hit.body->kind() != Body::Kind::character) return set_position({at.x, hit.point.y, at.z});
        passed.push_back(hit.body);
    }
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
    cells_[cell_of(it.world_position())].push_back(&it);
    return &it;
}

void GroundItems::forget(const Loot& item) {
    const auto cell = cells_.find(cell_of(item.world_position()));
    if (cell == cells_.end()) return;
    std::erase(cell->second, &item);
    if (cell->second.empty()) cells_.erase(cell);
}

std::vector<WorldItem*> GroundItems::near(Vec3 point, float radius) const {
    std::vector<WorldItem*> found;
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
