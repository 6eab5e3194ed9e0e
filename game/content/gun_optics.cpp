// Optics, iron sights, and the line along which the eye looks.
#include <algorithm>

#include "engine/base/cache.h"
#include "engine/base/text.h"
#include "engine/data/shadow_levels.h"
#include "engine/files/file_tree.h"
#include "engine/scene/drawable.h"
#include "engine/scene/resources.h"
#include "game/content/characters.h"
#include "game/content/gun_assembly.h"
#include "game/core/tables/weapon_data.h"

namespace game {
namespace {

constexpr float REDDOT_SIGHT_Y = 0.049f, REDDOT_GLASS_Z = -0.038f;  // [m] like all below
constexpr float HOLO_SIGHT_Y = 0.0404f, HOLO_GLASS_Z = -0.0035f, HOLO_SCALE = 0.56f;
constexpr float SCOPE2X_SIGHT_Y = 0.0318f, SCOPE2X_SHIFT = 0.0026f;
constexpr float HOLO_EYE = 0.2f;            // from the eye to a holographic sight
constexpr float HOLO_WINDOW_DROP = 0.019f;  // by which the view through its window falls on that way

struct Tube {
    int zoom;
    float length, radius, front, back;  // radii
};
constexpr Tube kTubes[] = {{2, 0.11f, 0.014f, 0.018f, 0.017f},
                           {4, 0.15f, 0.017f, 0.021f, 0.019f},
                           {8, 0.27f, 0.015f, 0.026f, 0.02f}};

constexpr float kQuarter = kPi / 2;

class PartMesh {  // small parts on their way to one mesh, a surface for each material
public:
    void add(const Surface& form, Vec3 at, const MaterialPtr& material, Vec3 rotation = Vec3(0)) {
        auto& surfaces = mesh_->surfaces;
        auto same = std::ranges::find(surfaces, material, &Surface::material);
        if (same == surfaces.end()) same = surfaces.emplace(surfaces.end()), same->material = material;
        append(*same, form, {from_euler(rotation), at});
    }
    MeshPtr done() {
        mesh_->update_bounds();
        return std::move(mesh_);
    }

private:
    MeshPtr mesh_ = std::make_shared<Mesh>();
};
struct Built {
    Cache<int, MeshPtr> telescopes{Lifetime::owner};  // by zoom
    Cache<uint32_t, MaterialPtr> metals{Lifetime::owner};
    Cache<const Mesh*, MeshPtr> without_irons{Lifetime::owner};
};

Built& built() { return Game::current().state<Built>(); }

// Blackened metal. The world's metal lets its image shine through, which would leave no sight dark.
MaterialPtr metal(Color color) {
    return built().metals.get(color_key(color), [&] {
        MaterialPtr it = copy_of(*Assets::material(color, Pattern::METAL));
        it->set("tint_amount", 1);
        return it;
    });
}
MaterialPtr body() { return metal({0.1f, 0.1f, 0.11f}); }
MaterialPtr dark() { return metal({0.05f, 0.05f, 0.05f}); }
const MaterialPtr& glass() {
    static const MaterialPtr it = [] {
        MaterialPtr made = make_material({0.35f, 0.6f, 0.75f, 0.35f}, 0.05f, 0.6f);
        made->blend = Blend::alpha;
        return made;
    }();
    return it;
}
const MaterialPtr& lens_glass() {  // nobody looks through: the scope's picture takes its place
    static const MaterialPtr it = make_material({0.05f, 0.09f, 0.15f}, 0.06f);
    return it;
}
MaterialPtr glowing(Color color, Color light, float energy) {
    MaterialPtr it = make_material(color);
    it->unshaded = true;
    it->set("emission_color", light);
    it->set("emission_energy", energy);
    return it;
}
const MaterialPtr& reticle() {
    static const MaterialPtr it = glowing({1, 0.12f, 0.1f}, {1, 0.1f, 0.08f}, 2);
    return it;
}

void add_model(Placed& to, std::string_view file, float scale, Vec3 at = Vec3(0)) {
    ModelPtr model = load_model(file);
    if (!model) return;
    Assets::pbr_upgrade(*model);
    Placed& it = to.add(build_model(*model));
    it.set_scale(scale);
    it.set_position(at);
}

void add_dot(Placed& to, float radius, Vec3 at) {
    add_part(to, sphere_surface(radius, 16, 8), at, reticle());
}

void wear(OpticModel& optic, std::string_view named, const MaterialPtr& material) {
    for (MeshObject* part : optic.find_all<MeshObject>()) {
        auto& worn = part->change().surface_materials;
        worn.resize(part->mesh()->surfaces.size());
        for (size_t i = 0; i < worn.size(); ++i) {
            const MaterialPtr& own = part->mesh()->surfaces[i].material;
            if (own && to_lower(own->name).find(named) != std::string::npos) worn[i] = material;
        }
    }
}

// What glass mirrors lies like a veil over a dark view.
void clear_glass(OpticModel& optic) {
    static const MaterialPtr clear = [] {
        MaterialPtr it = make_material({1, 1, 1, 0});
        it->blend = Blend::alpha;
        it->unshaded = true;
        return it;
    }();
    wear(optic, "vidro", clear);
}

void holographic(OpticModel& optic, std::string_view file) {
    add_model(optic, file, HOLO_SCALE);
    clear_glass(optic);
    wear(optic, "metal", metal({0.03f, 0.03f, 0.032f}));
    constexpr float kDrawn = HOLO_SCALE / 0.72f;
    Vec3 window = Vec3(0, HOLO_SIGHT_Y, HOLO_GLASS_Z) * HOLO_SCALE;
    add_part(optic, torus_surface(0.0021f * kDrawn, 0.0025f * kDrawn, 32, 6), window, reticle(),
             {kQuarter, 0, 0});
    add_dot(optic, 0.0004f * kDrawn, window);
    optic.sight_y = HOLO_SIGHT_Y * HOLO_SCALE;
}

void built_red_dot(OpticModel& optic) {
    PartMesh parts;
    parts.add(box_surface({0.03f, 0.012f, 0.05f}), {0, 0.006f, 0}, body());
    for (float side : {-1.0f, 1.0f})
        parts.add(box_surface({0.004f, 0.034f, 0.012f}), {side * 0.016f, 0.029f, -0.012f}, body());
    parts.add(box_surface({0.036f, 0.005f, 0.014f}), {0, 0.046f, -0.012f}, body());
    parts.add(box_surface({0.028f, 0.03f, 0.0015f}), {0, 0.029f, -0.012f}, glass());
    parts.add(box_surface({0.026f, 0.014f, 0.018f}), {0, 0.019f, 0.012f}, dark());
    parts.add(sphere_surface(0.0016f, 16, 8), {0, 0.03f, -0.0125f}, reticle());
    optic.add<MeshObject>(parts.done());
    optic.sight_y = 0.03f;
}

// Turned on a lathe: a profile of (z, radius), from the front to the back on the outside.
Surface turned(std::initializer_list<Vec2> profile) {
    constexpr uint32_t kSides = 32;
    Surface form;
    for (Vec2 p : profile)
        for (uint32_t i = 0; i < kSides; ++i) {
            float angle = 2 * kPi * float(i) / float(kSides);
            form.positions.push_back({p.y * std::cos(angle), p.y * std::sin(angle), p.x});
        }
    for (uint32_t row = 0; row + 1 < profile.size(); ++row)
        for (uint32_t i = 0; i < kSides; ++i) {
            uint32_t a = row * kSides + i, b = row * kSides + (i + 1) % kSides;
            form.add_triangle(a, a + kSides, b);
            form.add_triangle(b, a + kSides, b + kSides);
        }
    make_normals(form, radians(35));
    return form;
}

MeshPtr telescope(const Tube& tube, float axis) {
    const float half = 0.5f * tube.length, r = tube.radius, back = 0.96f * half;
    const float front_lens = 0.92f * tube.front, back_lens = 0.9f * tube.back;
    constexpr float kInset = 0.003f, kBulge = 0.0015f;  // [m] of the lenses
    PartMesh parts;
    const Vec3 middle(0, axis, 0);
    parts.add(turned({{kInset - half, front_lens},
                      {-half, front_lens},
                      {-half, tube.front - 0.0005f},
                      {-half + 0.001f, tube.front},
                      {-0.56f * half, r},
                      {0.6f * half, r},
                      {back - 0.001f, tube.back},
                      {back, tube.back - 0.0005f},
                      {back, back_lens},
                      {back - kInset, back_lens}}),
              middle, body());
    auto lens = [&](float radius, float z, float bulge) {
        float out = z + bulge, mid = z + 0.7f * bulge;
        parts.add(bulge < 0 ? turned({{out, 0}, {mid, 0.55f * radius}, {z, radius}})
                            : turned({{z, radius}, {mid, 0.55f * radius}, {out, 0}}),
                  middle, lens_glass());
    };
    lens(front_lens, kInset - half, -kBulge);
    lens(back_lens, back - kInset, kBulge);
    for (float z : {-0.36f * half, 0.36f * half}) {
        parts.add(box_surface({0.012f, axis - r + 0.004f, 0.014f}), {0, (axis - r) / 2, z}, dark());
        parts.add(
            turned({{z - 0.006f, r}, {z - 0.006f, r + 0.003f}, {z + 0.006f, r + 0.003f}, {z + 0.006f, r}}),
            middle, dark());
    }
    if (tube.zoom >= 4) {
        Surface turret = cylinder_surface(0.008f, 0.008f, 0.016f, 32);
        parts.add(turret, {0, axis + r + 0.006f, 0}, dark());
        parts.add(turret, {r + 0.006f, axis, 0}, dark(), {0, 0, kQuarter});
    }
    return parts.done();
}

// --- on a gun ----------------------------------------------------------------------------------------------

void mount(GunAssembly& it) {
    std::unique_ptr<OpticModel> made = Assets::optic_model(it.optic);
    // Optics don't grow with the gun.
    const float k = it.size_factor(), ko = std::min(k, 1.0f) * it.def.optic_scale;
    const float x = it.mount_x(), height = made->sight_y * ko;
    const bool holo = it.optic == "holo";
    float rail = it.top_near(x, 0.035f * k);

    // Whatever stands higher in front would be in the picture.
    float front = 0;
    for (int i = 0; i < 9; ++i)
        front =
            std::max(front, it.top_near(lerp(x - 0.06f * k, it.gun.info.muzzle.x, float(i) / 8), 0.04f * k));
    float rise = std::clamp(front - (holo ? -0.012f : 0.01f) * k - (rail + height), 0.0f, 0.03f);
    if (holo) {
        float line = rail + height;
        for (int i = 1; i <= 9; ++i) {
            float d = 0.02f * float(i);
            rise = std::max(rise, it.top_near(x + HOLO_EYE - d, 0.012f * k) + 0.004f +
                                      HOLO_WINDOW_DROP * ko * d / HOLO_EYE - line);
        }
        rise = std::min(rise, 0.06f);
    }

    float low = it.top_near(x, 0.01f * k), base = rise + std::max(rail - low, 0.0f);
    if (base > 0.002f) {
        static const MaterialPtr riser = make_material({0.035f, 0.035f, 0.037f}, 0.85f);
        add_part(it.gun, box_surface({0.05f * k, base + 0.004f, 0.022f * k}), {x, low + base / 2 - 0.002f, 0},
                 riser);
    }
    rail += rise;

    OpticModel& optic = it.gun.add(std::move(made));
    optic.set_scale(ko);
    optic.set_yaw(kQuarter);
    optic.set_position({x, rail - 0.003f * ko, 0});
    it.gun.info.sight = optic.position() + Vec3(0, height, 0);
    it.gun.info.optic = &optic;
}

void build_irons(GunAssembly& it) {
    PartMesh irons;
    const MaterialPtr steel = metal({0.07f, 0.07f, 0.075f});
    auto block = [&](Vec3 size, Vec3 at) { irons.add(box_surface(size), at, steel); };
    const float line = it.gun.info.top + 0.012f;

    float x = 0.86f * it.gun.info.muzzle.x, base = it.top_near(x, 0.05f * it.length),
          post = std::max(line - base, 0.006f);
    block({0.022f, 0.006f, 0.016f}, {x, base + 0.003f, 0});
    block({0.004f, post, 0.0032f}, {x, base + post / 2, 0});
    static const MaterialPtr bead = [] {
        MaterialPtr made = make_material({0.9f, 1.0f, 0.75f});
        made->set("emission_color", Color{0.6f, 1.0f, 0.4f});
        made->set("emission_energy", 0.6);
        return made;
    }();
    irons.add(box_surface({0.004f, 0.0032f, 0.0034f}), {x, line - 0.0016f, 0}, bead);
    for (float side : {-1.0f, 1.0f})
        block({0.008f, post + 0.006f, 0.0022f}, {x, base + (post + 0.006f) / 2, side * 0.0085f});

    if (it.def.model != "sniper") {
        x = it.mount_x() + 0.05f, base = it.top_near(x, 0.04f * it.length);
        float stem = line - 0.01f - base;
        if (stem > 0.001f) block({0.012f, stem, 0.012f}, {x, base + stem / 2, 0});
        block({0.008f, 0.004f, 0.022f}, {x, line - 0.008f, 0});
        for (float side : {-1.0f, 1.0f}) block({0.006f, 0.012f, 0.005f}, {x, line - 0.004f, side * 0.0075f});
    }
    it.gun.add<MeshObject>(irons.done()).name = "MiraFerro";
    it.gun.info.sight = {it.mount_x(), line, 0};
}

// The mesh without what reaches into the boxes; the mesh itself when nothing does.
MeshPtr without_irons(const MeshPtr& mesh, std::span<const IronSight> boxes) {
    auto inside = [&](Vec3 p) {
        for (const IronSight& box : boxes)
            if (p.x >= box.x_from && p.x <= box.x_to && p.y >= box.y_from) return true;
        return false;
    };
    MeshPtr cut;
    for (size_t s = 0; s < mesh->surfaces.size(); ++s) {
        const Surface& from = mesh->surfaces[s];
        std::vector<uint32_t> left;
        for (size_t i = 0; i + 2 < from.indices.size(); i += 3) {
            const uint32_t* corner = &from.indices[i];
            if (!inside(from.positions[corner[0]]) || !inside(from.positions[corner[1]]) ||
                !inside(from.positions[corner[2]]))
                left.insert(left.end(), corner, corner + 3);
        }
        if (left.size() == from.indices.size()) continue;
        if (!cut) cut = std::make_shared<Mesh>(*mesh);
        Surface& surface = cut->surfaces[s];
        bool simplified = !surface.levels.empty();
        surface.indices = std::move(left);
        surface.levels.clear();
        drop_unused(surface);
        if (simplified) make_all_levels(surface);
    }
    if (cut) cut->update_bounds();
    return cut ? cut : mesh;
}

}  // namespace

float GunAssembly::top_near(float x, float half_width) const {
    constexpr float kStrip = 0.03f;  // [m] to each side
    float top = -kInfinity;
    for (Vec3 p : points)
        if (std::abs(p.x - x) < half_width && std::abs(p.z) < kStrip) top = std::max(top, p.y);
    return std::isfinite(top) ? top : 0;
}

void strip_irons(Placed& model, const WeaponDef& def) {
    for (Placed* irons : model.find_all<Placed>("FerroMira")) irons->free_now();
    if (def.irons.empty()) return;
    for (MeshObject* part : model.find_all<MeshObject>("Body*")) {
        const MeshPtr whole = part->mesh();
        part->set_mesh(built().without_irons.get(
            whole.get(), [&] { return without_irons(whole, def.irons); }, whole));
    }
}

void fit_sight(GunAssembly& it) {
    GunInfo& info = it.gun.info;
    const bool none = it.optic.empty();
    const float x = it.mount_x();
    if (it.mounts) return mount(it);
    if (it.scope) {
        Aabb tube = Assets::bounds_in(*it.scope, it.gun);
        info.sight = {tube.center().x, tube.max.y - tube.size().z / 2, 0};
    } else if (none && it.def.sight_frac > 0) {
        info.sight = {x, (it.box.min.y + it.def.sight_frac * it.box.size().y - it.grip.y) * it.scale, 0};
    } else if ((none || it.optic == "?") && it.def.own_sights) {
        float top = -kInfinity;
        for (int i = 0; i < 16; ++i)
            top = std::max(top,
                           it.top_near(info.muzzle.x * lerp(0.97f, 0.35f, float(i) / 15), 0.02f * it.length));
        // Just over the tip of the front sight, which stands nearer to the eye on a pistol.
        info.sight = {x, top + (it.def.model == "pistol" ? 0.0005f : 0.0015f), 0};
    } else if (none && it.def.slot == 0 && it.def.model != "shotgun") {
        build_irons(it);
    } else {
        info.sight = {x, it.top_near(x, 0.12f * it.length) + 0.004f, 0};
    }
}

std::unique_ptr<OpticModel> Assets::optic_model(std::string_view id) {
    auto optic = make<OpticModel>();
    optic->name = "Mira";
    const std::string folder(GUNS_DIR);
    const int zoom = WeaponData::optic_zoom(id);
    if (id == "holo" && Files::exists(folder + "mira_holo.glb")) {
        holographic(*optic, folder + "mira_holo.glb");
    } else if (zoom <= 1 && Files::exists(folder + "mira_1x.glb")) {
        add_model(*optic, folder + "mira_1x.glb", 1);
        clear_glass(*optic);
        add_dot(*optic, 0.00055f, {0, REDDOT_SIGHT_Y, REDDOT_GLASS_Z});
        optic->sight_y = REDDOT_SIGHT_Y;
    } else if (zoom == 2 && Files::exists(folder + "mira_2x.glb")) {
        add_model(*optic, folder + "mira_2x.glb", 1, {SCOPE2X_SHIFT, 0, 0});
        clear_glass(*optic);
        add_dot(*optic, 0.00045f, {0, SCOPE2X_SIGHT_Y, -0.02f});
        optic->sight_y = SCOPE2X_SIGHT_Y;
    } else if (zoom <= 1) {
        built_red_dot(*optic);
    } else {
        for (const Tube& tube : kTubes)
            if (tube.zoom == zoom) {
                optic->sight_y = 0.022f + std::max(tube.front, tube.radius);
                optic->add<MeshObject>(
                    built().telescopes.get(zoom, [&] { return telescope(tube, optic->sight_y); }));
            }
    }
    return optic;
}

}  // namespace game
