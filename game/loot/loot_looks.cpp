#include "game/loot/loot_looks.h"

#include <deque>

#include "engine/base/cache.h"
#include "engine/base/clock.h"
#include "engine/data/shadow_levels.h"
#include "engine/scene/graphics.h"
#include "game/content/assets.h"
#include "game/content/outline.h"
#include "game/core/loot_names.h"
#include "game/core/tables/weapon_data.h"
#include "game/loot/loot_models.h"

namespace game {
namespace {

constexpr int64_t kWarmEvery = 400;  // [ms]

using Look = std::array<std::string, 6>;  // things with the same one look the same
Look look_of(const LootItem& item) {
    return {item.type,
            item.id,
            item.optic,
            item.skin,
            item.type == "mag" ? std::string(mag_kind_of(item)) : "",
            item.silencer ? "silencer" : ""};
}

Cache<Look, MeshPtr>& meshes() {
    static Cache<Look, MeshPtr> made{Lifetime::run};
    return made;
}

// As it lies: its lowest point floats over the ground.
MeshPtr mesh_of(const LootItem& item) {
    return meshes().get(look_of(item), [&] {
        auto holder = make<Placed>();
        holder->add(loot_model(item));
        holder->set_position({0, LootLooks::FLOAT_H - Assets::bounds(*holder).min.y, 0});
        auto root = make<Placed>();
        root->add(std::move(holder));
        MeshPtr mesh = merged(*root, "loot " + item.type + " " + item.id);
        make_outline_ahead(mesh);
        return mesh;
    });
}

struct WarmUp {
    std::deque<LootItem> queue;
    int64_t last = 0;  // [ms]
};
WarmUp& warm_up() { return Game::current().state<WarmUp>(); }

// Which lists a surface has: one that lacks some would get them filled up.
int layout_of(const Surface& it) {
    return int(!it.normals.empty()) | int(!it.tangents.empty()) << 1 | int(!it.colors.empty()) << 2 |
           int(!it.uv.empty()) << 3 | int(!it.uv2.empty()) << 4;
}

}  // namespace

MeshPtr merged(const Placed& model, std::string name) {
    auto whole = std::make_shared<Mesh>();
    whole->name = std::move(name);
    const Transform home = model.world().inverse();
    for (const MeshObject* part : model.find_all<MeshObject>()) {
        if (!part->mesh() || !part->visible_in_world()) continue;
        for (size_t i = 0; i < part->mesh()->surfaces.size(); ++i) {
            const Surface& from = part->mesh()->surfaces[i];
            const MaterialPtr look = part->material_of(i);
            auto to = std::ranges::find_if(whole->surfaces, [&](const Surface& it) {
                return it.material == look && layout_of(it) == layout_of(from);
            });
            if (to == whole->surfaces.end()) {
                to = whole->surfaces.emplace(to);
                to->material = look;
            }
            append(*to, from, home * part->world());
        }
    }
    for (Surface& it : whole->surfaces) make_levels(it), add_shadow_levels(it);
    whole->update_bounds();
    return whole;
}

std::unique_ptr<Placed> LootLooks::of(const LootItem& item) {
    constexpr float kSeen = 55, kAmmoSeen = 80;  // [m]
    const bool gun = item.type == "weapon";
    auto it = make<MeshObject>(mesh_of(item));
    Drawable::Look& look = it->change();
    look.shadow = gun ? Shadow::on : Shadow::off;
    look.range.end = item.type == "ammo" ? kAmmoSeen : kSeen;
    if (it->mesh()->surfaces.empty()) return it;
    add_outline(*it, {.seen = gun ? kSeen : Rim{}.seen});
    if (const int rarity = rarity_of(item.id, item.rarity); gun && rarity > 0)
        add_outline(*it, {.color = RARITIES[rarity].color, .width = 3.6f, .seen = kSeen});
    return it;
}

// --- ahead of its need -------------------------------------------------------------------------------------

std::vector<LootItem> LootLooks::common_items() {
    std::vector<LootItem> items;
    auto gun = [&](std::string_view id, std::string_view optic) {
        items.push_back({.type = "weapon", .id = std::string(id), .optic = std::string(optic)});
    };
    for (const WeaponDef& def : WeaponData::DEFS) {
        if (def.mesh.empty() || def.melee || def.grenade) continue;
        gun(def.id, "");
        if (!def.fixed_optic.empty()) gun(def.id, def.fixed_optic);
    }
    gun("rambo", "1x"), gun("awm", "8x"), gun("awm_ouro", "8x");
    for (const AmmoDrop& it : AMMO_DROP) items.push_back({.type = "ammo", .id = std::string(it.id)});
    for (const MagKind& it : WeaponData::MAG_KINDS)
        items.push_back({.type = "mag", .id = std::string(it.id)});
    for (const OpticKind& it : WeaponData::OPTICS)
        items.push_back({.type = "optic", .id = std::string(it.id)});
    for (const char* type : {"armor", "bandage", "frag", "smoke", "molotov", "quick", "medkit", "lanterna",
                             "visao_noturna", "vant", "mochila", "mochila_militar", "revida", "seringa"})
        items.push_back({.type = type});
    return items;
}

void LootLooks::warm_one(const LootItem& item) { mesh_of(item); }

void LootLooks::prewarm(const LootItem& item) {
    if (!Graphics::has_display()) return;
    std::deque<LootItem>& queue = warm_up().queue;
    const Look look = look_of(item);
    if (!meshes().ready(look) && std::ranges::find(queue, look, look_of) == queue.end())
        queue.push_back(item);
}

void LootLooks::warm_step() {
    WarmUp& it = warm_up();
    if (it.queue.empty() || Clock::milliseconds() - it.last < kWarmEvery) return;
    it.last = Clock::milliseconds();
    warm_one(it.queue.front());
    it.queue.pop_front();
}

}  // namespace game
