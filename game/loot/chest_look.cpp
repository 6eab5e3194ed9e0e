/*
 * Puts together the visible parts of chests and of crates from the air, and hands back which part
 * swings on opening and how far. A chest takes a model file if there is one and is otherwise built
 * of boxes; then come the marks of its kind, and last a pass over its meshes that sets how they
 * are drawn. The box-built bodies, lids and marks of chests come from one cache of joined meshes,
 * while the crate and its parachute are put together anew for each drop.
 */
#include "game/loot/chest_look.h"

#include <fmt/format.h>

#include "engine/base/cache.h"
#include "engine/files/file_tree.h"
#include "engine/scene/drawable.h"
#include "engine/scene/resources.h"
#include "game/content/assets.h"
#include "game/content/outline.h"
#include "game/loot/loot_looks.h"

namespace game {
namespace {

constexpr Color kOlive{0.27f, 0.31f, 0.19f}, kDark{0.2f, 0.23f, 0.14f}, kMetal{0.16f, 0.16f, 0.15f},
    kYellow{0.85f, 0.68f, 0.18f};
constexpr float kSeen = 90;  // [m]

// The place is the middle of the box, in the coordinates of the object it hangs on: the body of
// height 0.46 sits at 0.23 and so stands on 0.
void box(Placed& on, Vec3 size, Vec3 at, MaterialPtr material) {
    auto made = make<MeshObject>(make_mesh(box_surface(size)));
    made->change().material = std::move(material);
    made->set_position(at);
    on.add(std::move(made));
}
void box(Placed& on, Vec3 size, Vec3 at, Color color, Pattern pattern = Pattern::PAINT) {
    box(on, size, at, Assets::material(color, pattern));
}

// What tells a kind from afar at night.
MaterialPtr lit(Color color, double energy) {
    MaterialPtr it = make_material(color, 0.5f);
    it->set("emission_color", color);
    it->set("emission_energy", energy);
    return it;
}

// All chests of a kind share the meshes that their parts are joined to.
Placed& add_shared(Placed& to, const std::string& key, void (*build)(Placed&)) {
    // The key alone decides which mesh comes back, and the build function runs just when the key
    // is new. Two different shapes must therefore never share a key.
    static Cache<std::string, MeshPtr> meshes{Lifetime::run};
    const MeshPtr& mesh = meshes.get(key, [&] {
        auto parts = make<Placed>();
        build(*parts);
        return merged(*parts, "chest " + key);
    });
    // Each chest gets an object of its own round the shared mesh, so the caller can name, move and
    // turn it without touching other chests.
    return to.add<MeshObject>(mesh);
}

// --- the olive crate ---------------------------------------------------------------------------------------

constexpr float W = 1, H = 0.46f, D = 0.6f;  // [m]

// The origin is the middle of the underside, and +z is the front, where the hasps and the glowing
// strip are. Trim stands out a little so that its faces don't coincide with those of the body: a
// corner piece at x = 0.485 and 0.06 wide reaches 0.515, past the wall at 0.5.
void olive_body(Placed& on) {
    box(on, {W, H, D}, {0, H / 2, 0}, kOlive);
    box(on, {W + 0.03f, 0.05f, D + 0.03f}, {0, 0.025f, 0}, kDark);
    for (const float side : {-1.0f, 1.0f}) {
        box(on, {0.07f, H - 0.02f, D + 0.025f}, {0.3f * side, H / 2, 0}, kDark);
        for (const float end : {-1.0f, 1.0f}) {
            const float x = side * (W / 2 - 0.015f), z = end * (D / 2 - 0.015f);
            box(on, {0.06f, 0.08f, 0.06f}, {x, 0.04f, z}, kMetal, Pattern::METAL);
            box(on, Vec3(0.06f), {x, H - 0.03f, z}, kMetal, Pattern::METAL);
            box(on, {0.04f, 0.05f, 0.025f}, {side * (W / 2 + 0.02f), 0.62f * H, 0.11f * end}, kMetal,
                Pattern::METAL);
        }
        box(on, {0.03f, 0.03f, 0.24f}, {side * (W / 2 + 0.04f), 0.62f * H, 0}, kMetal, Pattern::METAL);
        box(on, {0.07f, 0.1f, 0.03f}, {0.36f * side, H - 0.06f, D / 2 + 0.015f}, kMetal, Pattern::METAL);
    }
    box(on, {0.36f, 0.06f, 0.01f}, {0, 0.35f * H, D / 2 + 0.005f}, lit(kYellow, 0.8));
}

// With the origin in the hinge, the lid reaches from there towards +z, so turning the object about
// x is all it takes to open it.
void olive_lid(Placed& on) {  // hangs on the upper edge behind
    box(on, {W + 0.02f, 0.12f, D + 0.02f}, {0, 0.06f, D / 2}, kOlive);
    for (const float side : {-1.0f, 1.0f}) {
        box(on, {0.07f, 0.13f, D + 0.04f}, {0.3f * side, 0.06f, D / 2}, kDark);
        box(on, {0.07f, 0.06f, 0.03f}, {0.36f * side, 0.03f, D + 0.02f}, kMetal, Pattern::METAL);
    }
    box(on, {W / 2, 0.012f, D / 2}, {0, 0.126f, D / 2}, kDark);
}

void cartridges(Placed& on) {  // that stand in a row on its lid
    constexpr Color kBrass{0.8f, 0.6f, 0.2f}, kCopper{0.65f, 0.3f, 0.15f};
    constexpr float kTop = 0.13f;
    box(on, {0.62f, 0.05f, 0.12f}, {0, kTop + 0.02f, D / 2}, kDark);
    // The six stand at x = -0.25 to 0.25, 0.1 apart. Case and tip overlap slightly, 0.165 to 0.295
    // and 0.29 to 0.35, which leaves no gap between them.
    for (int i = 0; i < 6; ++i) {
        const float x = 0.1f * (float(i) - 2.5f);
        box(on, {0.055f, 0.13f, 0.055f}, {x, kTop + 0.1f, D / 2}, kBrass, Pattern::METAL);
        box(on, {0.03f, 0.06f, 0.03f}, {x, kTop + 0.19f, D / 2}, kCopper, Pattern::METAL);
    }
}

// --- marks of the kinds ------------------------------------------------------------------------------------

// White chests are told apart by what stands on them, too: a mast with a lamp, or a handle to carry them by.

void blue_bands(Placed& on) {
    const MaterialPtr blue = lit({0.15f, 0.35f, 0.85f}, 0.7);
    for (const float x : {-0.42f, 0.42f}) box(on, {0.1f, 0.42f, 0.8f}, {x, 0.26f, 0}, blue);
    box(on, {0.5f, 0.08f, 0.02f}, {0, 0.3f, 0.39f}, {0.95f, 0.5f, 0.12f});
    // The mast hangs on the body and stays upright as the lid opens. Its pole goes from 0.26 to
    // 0.98, and the lamp begins at 0.965, so they join.
    constexpr float kSide = 0.65f, kBack = -0.3f;  // [m] beside the lid, which swings up
    box(on, {0.05f, 0.16f, 0.1f}, {kSide, 0.3f, kBack}, kMetal, Pattern::METAL);
    box(on, {0.022f, 0.72f, 0.022f}, {kSide, 0.62f, kBack}, kMetal, Pattern::METAL);
    box(on, {0.06f, 0.11f, 0.06f}, {kSide, 1.02f, kBack}, lit({0.2f, 0.5f, 1}, 4));
}

void red_crosses(Placed& on) {
    const MaterialPtr red = lit({0.85f, 0.1f, 0.1f}, 0.7);
    constexpr float kUp = 0.26f;
    box(on, {0.3f, 0.1f, 0.02f}, {0, kUp, 0.39f}, red);
    box(on, {0.1f, 0.3f, 0.02f}, {0, kUp, 0.39f}, red);
    for (const float x : {-0.63f, 0.63f}) {
        box(on, {0.02f, 0.1f, 0.3f}, {x, kUp, 0}, red);
        box(on, {0.02f, 0.3f, 0.1f}, {x, kUp, 0}, red);
    }
}

void handle(Placed& on) {  // on the lid, from whose hinge it is measured
    constexpr float kTop = 0.155f, kMiddle = 0.375f, kHigh = 0.2f;
    for (const float x : {-0.24f, 0.24f})
        box(on, {0.05f, kHigh, 0.06f}, {x, kTop + kHigh / 2, kMiddle}, kMetal, Pattern::METAL);
    box(on, {0.53f, 0.05f, 0.07f}, {0, kTop + kHigh, kMiddle}, {0.85f, 0.1f, 0.1f});
}

// Premium counts before the kind, here and for the marks below: a premium "raro" gets the premium
// model and no blue bands.
std::string_view model_of(std::string_view kind, bool premium) {
    if (premium) return "bau_premium";
    if (kind == "municao") return "";
    return kind == "raro" || kind == "medica" ? "bau_branco" : "bau_verde";
}

void finish(Placed& chest) {
    for (MeshObject* part : chest.find_all<MeshObject>()) {
        // Range and shadow are set on the chest's own objects and not in the cached meshes. From
        // here a chest starts without shadows and is drawn up to 90 m.
        part->change().range.end = kSeen;
        part->change().shadow = Shadow::off;
        if (part->mesh()) make_outline_ahead(part->mesh());
    }
}

}  // namespace

ChestLook build_chest_look(Placed& chest, std::string_view kind, bool premium) {
    ChestLook look;
    const std::string path = fmt::format("assets/realistic/props/sf/{}.glb", model_of(kind, premium));
    // A file that isn't there and one that fails to load both end in the boxes.
    if (const ModelPtr model = Files::exists(path) ? load_model(path) : nullptr) {
        // The lid is looked up by name and may come back null, though the angle is set all the
        // same; whoever turns the lid must check it first.
        look.lid = chest.add(build_model(*model)).find<Placed>("TampaCaixa");
        look.open = -1.85f;
    } else {
        add_shared(chest, "body", olive_body);
        look.lid = &add_shared(chest, "lid", olive_lid);
        // This name also marks the lid as one made of boxes, which the "medica" case below relies
        // on.
        look.lid->name = "Tampa";
        look.lid->set_position({0, H, -D / 2});
        // About 109 degrees. The negative sign lifts the front edge: from 0.6 m before the hinge
        // it ends some 0.57 m above it and 0.19 m behind.
        look.open = -1.9f;
    }
    // As a child of the lid the row swings along with it, whereas bands and crosses hang on the
    // body and stay put.
    if (!premium && kind == "municao") add_shared(*look.lid, "municao lid", cartridges);
    if (!premium && kind == "raro") add_shared(chest, "raro", blue_bands);
    if (!premium && kind == "medica") {
        add_shared(chest, "medica", red_crosses);
        // The handle is measured for the lid of the model; the lid made of boxes goes without.
        if (look.lid && look.lid->name != "Tampa") add_shared(*look.lid, "medica lid", handle);
    }
    // Must come after the marks, or these would miss the range and shadow settings.
    finish(chest);
    return look;
}

// --- from the air ------------------------------------------------------------------------------------------

ChestLook build_crate_look(Placed& crate) {
    constexpr Color kGreen{0.28f, 0.32f, 0.2f};
    constexpr float kScale = 1.25f;
    ChestLook look;
    if (Assets::scene("caixa_drop")) {
        // The whole instance serves as the lid and the angle stays 0, which tells the caller that
        // nothing swings.
        look.lid = &crate.add(Assets::instance("caixa_drop"));
        look.lid->set_scale(look.lid->scale() * kScale);
        look.lid->name = "Caixa";
    } else {
        box(crate, {1.3f, 0.85f, 1}, {0, 0.45f, 0}, kGreen);
        look.lid = &crate.add<Placed>();
        look.lid->name = "Tampa";
        // The hinge lies on the upper back edge: the body ends at y = 0.875 and z = -0.5, and the
        // lid's box reaches 1 cm past it in front and behind.
        look.lid->set_position({0, 0.88f, -0.5f});
        box(*look.lid, {1.32f, 0.1f, 1.02f}, {0, 0.05f, 0.5f}, kGreen);
        look.open = -1.9f;
    }
    return look;
}

Placed& build_crate_chute(Placed& crate) {
    Placed& chute = crate.add<Placed>();
    chute.name = "Paraquedas";
    auto canopy = make<MeshObject>(make_mesh(sphere_surface(3.2f, 16, 4, true)));
    canopy->change().material = make_material({0.9f, 0.45f, 0.12f}, 0.9f);
    // People stand below and look into the canopy, so its inner side has to be drawn too.
    canopy->look().material->two_sided = true;
    canopy->set_position({0, 6, 0});
    chute.add(std::move(canopy));
    const MaterialPtr cord = make_material({0.85f, 0.85f, 0.8f}, 0.9f);
    for (const float x : {-1.0f, 1.0f})
        for (const float z : {-1.0f, 1.0f}) {
            const Vec3 from(0.75f * x, 1.15f, 0.75f * z), to(2.2f * x, 6.1f, 2.2f * z);
            auto line =
                make<MeshObject>(make_mesh(cylinder_surface(0.015f, 0.015f, glm::distance(from, to), 6)));
            line->change().material = cord;
            // The cord's direction becomes the cylinder's y axis, and the other two axes are made
            // square to it. The cross product with z would vanish for a cord along z, but these
            // rise by 4.95 m over a length of about 5.36 m.
            const Vec3 up = normalise(to - from), side = normalise(glm::cross(up, Vec3(0, 0, 1)));
            line->set_local({Mat3(side, up, glm::cross(side, up)), 0.5f * (from + to)});
            chute.add(std::move(line));
        }
    return chute;
}

}  // namespace game
