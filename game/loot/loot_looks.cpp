/*
 * Turns the model of a loot item into one joined mesh and keeps it in a cache under the item's
 * look, so that equal things share it. Models are taken apart by `parts_of` on the calling thread,
 * and the slow joining runs in a job. `LootLooks::of` returns an object at once and gives it the
 * mesh when the job is done, or immediately if the cache has it. `prewarm` only queues items;
 * `warm_step` starts the jobs for them one by one.
 */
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
// The key of the cache. Whatever changes the mesh must be in it, or two different things would
// share one. Rarity is left out on purpose: it changes only the outline, which `put_on` adds to
// each object.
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

// A surface of a model and where it stands.
struct Part {
    MeshPtr mesh;
    size_t surface;
    MaterialPtr look;
    Transform at;
};

std::vector<Part> parts_of(const Placed& model) {
    std::vector<Part> parts;
    // Taking out the model's own transform gives places in its space, wherever the model stands.
    const Transform home = model.world().inverse();
    for (const MeshObject* it : model.find_all<MeshObject>())
        for (size_t i = 0; it->mesh() && it->visible_in_world() && i < it->mesh()->surfaces.size(); ++i)
            parts.push_back({it->mesh(), i, it->material_of(i), home * it->world()});
    return parts;
}

// As it lies: its lowest point floats over the ground.
std::vector<Part> parts_of(const LootItem& item) {
    auto holder = make<Placed>();
    holder->add(loot_model(item));
    // If the lowest point of the model is at -0.1, the holder rises to 0.16 and that point ends up
    // at 0.06.
    holder->set_position({0, LootLooks::FLOAT_H - Assets::bounds(*holder).min.y, 0});
    // A second object is needed above the holder: `parts_of` takes out the transform of the object
    // it is given, and the lift would be lost with it.
    auto root = make<Placed>();
    root->add(std::move(holder));
    return parts_of(*root);
}

struct WarmUp {
    std::deque<LootItem> queue;
    int64_t last = 0;  // [ms]
};
WarmUp& warm_up() { return Game::current().state<WarmUp>(); }

// Which lists a surface has: one that lacks some would get them filled up.
int layout_of(const Surface& it) {
    // One bit for each list: a surface with only normals and uv gives 1 + 8 = 9.
    return int(!it.normals.empty()) | int(!it.tangents.empty()) << 1 | int(!it.colors.empty()) << 2 |
           int(!it.uv.empty()) << 3 | int(!it.uv2.empty()) << 4;
}

// Takes long: its simpler forms too.
MeshPtr joined(const std::vector<Part>& parts, std::string name) {
    auto whole = std::make_shared<Mesh>();
    whole->name = std::move(name);
    for (const Part& part : parts) {
        const Surface& from = part.mesh->surfaces[part.surface];
        auto to = std::ranges::find_if(whole->surfaces, [&](const Surface& it) {
            return it.material == part.look && layout_of(it) == layout_of(from);
        });
        if (to == whole->surfaces.end()) {
            // `emplace` may move the surfaces, so the iterator that it returns replaces the old
            // one.
            to = whole->surfaces.emplace(to);
            to->material = part.look;
        }
        append(*to, from, part.at);
    }
    // Only after the last `append`, or the simpler forms would lack the parts that came later.
    for (Surface& it : whole->surfaces) make_all_levels(it);
    whole->update_bounds();
    return whole;
}

// On any thread.
MeshPtr mesh_of(const LootItem& item, const std::vector<Part>& parts) {
    return meshes().copy(look_of(item), [&] {
        MeshPtr mesh = joined(parts, "loot " + item.type + " " + item.id);
        make_outline_ahead(mesh);
        return mesh;
    });
}

void put_on(MeshObject& it, const LootItem& item, const MeshPtr& mesh) {
    constexpr float kSeen = 55, kAmmoSeen = 80;  // [m]
    const bool gun = item.type == "weapon";
    it.set_mesh(mesh);
    Drawable::Look& look = it.change();
    look.shadow = gun ? Shadow::on : Shadow::off;
    look.range.end = item.type == "ammo" ? kAmmoSeen : kSeen;
    if (mesh->surfaces.empty()) return;
    add_outline(it, {.seen = gun ? kSeen : Rim{}.seen});
    // A second, coloured line, only for guns above rarity 0.
    if (const int rarity = rarity_of(item.id, item.rarity); gun && rarity > 0)
        add_outline(it, {.color = RARITIES[rarity].color, .width = 3.6f, .seen = kSeen});
}

}  // namespace

MeshPtr merged(const Placed& model, std::string name) { return joined(parts_of(model), std::move(name)); }

std::unique_ptr<Placed> LootLooks::of(const LootItem& item) {
    auto it = make<MeshObject>();
    if (ready(item)) {
        // The empty list will do here because the mesh is ready; joining it anew from no parts
        // would give a mesh without surfaces.
        put_on(*it, item, mesh_of(item, {}));
        return it;
    }
    // Shared by both steps of the job: the worker writes the mesh, the second step puts it on. The
    // reference to the object stays good after the return, since only the pointer to it moves.
    auto made = std::make_shared<MeshPtr>();
    Game::current().start_job(
        *it, [made, item, parts = parts_of(item)] { *made = mesh_of(item, parts); },
        [made, item, &to = *it] { put_on(to, item, *made); });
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
        // The optic is part of the look, so a gun with and without it needs two meshes.
        if (!def.fixed_optic.empty()) gun(def.id, def.fixed_optic);
    }
    // The crates in loot_tables.cpp hold `rambo` and `awm_ouro` with just these sights.
    gun("rambo", "1x"), gun("awm", "8x"), gun("awm_ouro", "8x");
    for (const AmmoDrop& it : AMMO_DROP) items.push_back({.type = "ammo", .id = std::string(it.id)});
    for (const MagKind& it : WeaponData::MAG_KINDS)
        items.push_back({.type = "mag", .id = std::string(it.id)});
    for (const OpticKind& it : WeaponData::OPTICS)
        items.push_back({.type = "optic", .id = std::string(it.id)});
    for (const GrenadeKind& it : WeaponData::GRENADES)
        if (!it.bomb_only) items.push_back({.type = std::string(it.id)});
    for (const char* type : {"armor", "bandage", "quick", "medkit", "lanterna", "visao_noturna", "vant",
                             "mochila", "mochila_militar", "revida", "seringa"})
        items.push_back({.type = type});
    return items;
}

void LootLooks::warm_one(const LootItem& item) {
    // The result is dropped; what counts is that the mesh is in the cache afterwards. An item may
    // have become ready while it waited in the queue, hence the test.
    if (!ready(item)) Game::current().start_job([item, parts = parts_of(item)] { mesh_of(item, parts); });
}

bool LootLooks::ready(const LootItem& item) { return meshes().ready(look_of(item)); }

void LootLooks::prewarm(const LootItem& item) {
    if (!Graphics::has_display()) return;
    std::deque<LootItem>& queue = warm_up().queue;
    const Look look = look_of(item);
    // Compared by look and not by item, so two guns that differ only in rarity are queued once.
    if (!meshes().ready(look) && std::ranges::find(queue, look, look_of) == queue.end())
        queue.push_back(item);
}

void LootLooks::warm_step() {
    WarmUp& it = warm_up();
    // After a step at 1000 ms the next one comes at 1400 ms at the earliest, however many items
    // wait.
    if (it.queue.empty() || Clock::milliseconds() - it.last < kWarmEvery) return;
    it.last = Clock::milliseconds();
    warm_one(it.queue.front());
    it.queue.pop_front();
}

}  // namespace game
