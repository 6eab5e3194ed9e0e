// Trees, bushes and ivy: crowds of one mesh near the player, flat cards far away.
#include <fmt/format.h>

#include "engine/data/shadow_levels.h"
#include "engine/files/file_tree.h"
#include "engine/scene/scattered.h"
#include "game/content/assets.h"
#include "game/content/real_textures.h"
#include "game/core/settings.h"
#include "game/worldkit/builder/tree_gen.h"
#include "game/worldkit/scene/made.h"

namespace game {
namespace {

// Draws plants in two ways: as meshes near the player, and as flat cards for trees beyond that.
// make_plants() gives each instance an object with a mesh shared by its model, and once all
// instances are placed it calls _build_impostors(), which gathers the trees by picture and wide
// square. Both take their distances from range_of(), so that card and mesh meet. make_leaves()
// makes a mesh of its own for each patch of leaves on a wall. Materials are kept for the scene in
// TreeMaterials and filled at first use.
constexpr float IMPOSTOR_FAR = 1400;  // [m]
constexpr float kUndergrowth = 170;   // [m] to which bushes and logs are drawn
constexpr std::string_view FOLIAGE = "assets/realistic/foliage/";

// --- materials, one for each kind -----------------------------------------------------------

struct TreeMaterials {
    std::map<std::string, MaterialPtr, std::less<>> all;
    // Gives a reference to the entry, which is null at first; the caller fills it in place. It
    // stays valid while others are added, as a std::map does not move its entries.
    static MaterialPtr& get(std::string_view what, std::string_view kind) {
        return Game::current().scene_state<TreeMaterials>().all[std::string(what) + std::string(kind)];
    }
};

TexturePtr card_picture(const std::string& path) {
    TexturePtr it = GameSettings::tex(path);
    if (it) it->repeat = false;  // or the lower rim would show over the upper one
    return it;
}

// How much lighter than its picture, and how rough.
std::pair<Vec3, float> bark_of(std::string_view kind) {
    if (kind == "pinheiro") return {{1.5f, 1.25f, 1.1f}, 0.9f};
    if (kind == "alta") return {{2, 1.8f, 1.6f}, 0.9f};
    if (kind == "arbusto") return {{1.8f, 1.7f, 1.5f}, 0.9f};
    if (kind == "larga") return {{2.2f, 2, 1.8f}, 0.9f};
    if (kind == "queimada") return {{0.11f, 0.1f, 0.095f}, 1};
    if (kind == "queimado") return {{0.1f, 0.09f, 0.085f}, 1};
    if (kind == "seco") return {{1.25f, 1.2f, 1.12f}, 0.95f};
    if (kind == "seca") return {{1.15f, 1.1f, 1.02f}, 0.95f};
    return {Vec3(2), 0.9f};
}

MaterialPtr bark_material(std::string_view kind) {
    MaterialPtr& it = TreeMaterials::get("bark_", kind);
    if (it) return it;
    const auto [factor, rough] = bark_of(kind);
    // The factors of bark_of() are linear, while the material is given its colour in sRGB.
    const Vec3 color = linear_to_srgb(factor);
    it = make_material({color.x, color.y, color.z}, rough);
    if (const RealTextures::TextureSet& set = RealTextures::load_set("bark_willow")) {
        it->set("albedo_tex", set.alb);
        it->set("normal_tex", set.nor);
        it->set("ao_tex", set.arm);
        // The same picture serves for occlusion and roughness; roughness is read from its channel
        // 1.
        it->set("roughness_tex", set.arm);
        it->set("roughness_channel", 1);
    }
    return it;
}

MaterialPtr leaf_material(std::string_view kind) {
    MaterialPtr& it = TreeMaterials::get("leaf_", kind);
    if (it) return it;
    // Needles have one picture and everything else shares the other, so ivy and flowers differ
    // from broad leaves by their tints alone, and flowers also by recolor.
    const bool needles = kind == "pinheiro" || kind == "alta", ivy = kind == "hera", flowers = kind == "flor";
    it = std::make_shared<Material>();
    it->program = "leaves";
    it->cut_at = 0.45f;
    it->set("leaf_tex",
            card_picture(fmt::format("{}folhas_{}.png", FOLIAGE, needles ? "pinheiro" : "largas")));
    it->set("tint_a", flowers   ? Color{0.95f, 0.2f, 0.55f}
                      : ivy     ? Color{0.55f, 0.8f, 0.5f}
                      : needles ? Color{0.62f, 0.78f, 0.6f}
                                : Color{0.72f, 0.95f, 0.62f});
    it->set("tint_b", flowers   ? Color{0.85f, 0.3f, 0.75f}
                      : ivy     ? Color{0.7f, 0.85f, 0.5f}
                      : needles ? Color{0.75f, 0.82f, 0.55f}
                                : Color{1, 0.95f, 0.6f});
    it->set("recolor", flowers ? 1 : 0);
    return it;
}

MaterialPtr far_material(const std::string& picture, float from) {  // [m] where the card takes over
    MaterialPtr& it = TreeMaterials::get("far_", picture);
    if (it) return it;
    it = std::make_shared<Material>();
    it->program = "impostor";
    it->cut_at = 0.45f;
    it->set("tree_tex", card_picture(picture));
    // With a mesh range of 420 m the caller passes 400, and this becomes 385 to 400: the card is
    // there before the mesh reaches its end.
    it->set("begins", Vec2(from - 15, from));
    return it;
}

// --- meshes --------------------------------------------------------------------------------------------------

Surface leaf_surface(const LeafCards& from, std::string_view kind) {
    Surface it;
    it.positions = from.mesh.positions, it.normals = from.mesh.normals, it.uv = from.mesh.uv;
    it.colors = from.shades, it.indices = from.mesh.indices;
    it.material = leaf_material(kind);
    return it;
}

// From afar every second card, and then every fourth, is larger and fills the crown alone.
void thin_out(Surface& leaves) {
    constexpr struct {
        size_t of;
        float larger, error;  // [m] as a mesh's level
    } kSteps[] = {{2, 1.35f, 0.1f}, {4, 1.8f, 0.24f}, {8, 2.4f, 0.5f}};
    constexpr size_t kFewest = 10;
    // Four vertices make a card. The number is taken before the loop, because the copies below
    // lengthen the list and must not be counted as cards.
    const size_t cards = leaves.positions.size() / 4;
    for (const auto& step : kSteps) {
        // Coarser steps would leave even fewer cards, so the first that falls short ends it. With
        // 50 cards the steps leave 25, 12 and 6, which gives two levels.
        if (cards / step.of < kFewest) return;
        Surface::Level level{step.error, {}};
        // Starting at half a step makes each level pick other cards: 1, 3, 5 for the first, 2, 6,
        // 10 for the second.
        for (size_t card = step.of / 2; card < cards; card += step.of) {
            const uint32_t from = uint32_t(card) * 4, first = uint32_t(leaves.positions.size());
            // Corners 0 and 2 lie opposite each other, so halfway between them is the middle of
            // the card.
            const Vec3 middle = (leaves.positions[from] + leaves.positions[from + 2]) * 0.5f;
            for (uint32_t i = 0; i < 4; ++i) {
                // A copy is enlarged, so that the full crown keeps its own cards. The reference is
                // good only until the next copy, which may move the list.
                Vec3& p = leaves.positions[leaves.copy_vertex(from + i)];
                p = middle + (p - middle) * step.larger;
            }
            level.indices.insert(level.indices.end(),
                                 {first, first + 1, first + 2, first, first + 2, first + 3});
        }
        leaves.levels.push_back(std::move(level));
    }
}

MeshPtr tree_mesh(std::string_view model) {
    auto mesh = std::make_shared<Mesh>();
    mesh->name = model;
    const TreeModel& tree = TreeGen::info(model);
    const std::string_view kind = TreeGen::kind_of(model);
    Surface bark;
    bark.positions = tree.bark.positions, bark.normals = tree.bark.normals, bark.uv = tree.bark.uv;
    bark.indices = tree.bark.indices;
    // The bark has a normal map, which needs tangents.
    make_tangents(bark);
    make_all_levels(bark);
    // Bare boughs stand against the sky: without this, phones dropped some and left their twigs hanging in the air.
    constexpr float kBoughsTell = 3;
    // A larger error puts off the change to a coarser level: 0.1 counts as 0.3. Levels for shadows
    // keep theirs.
    if (TreeGen::is_bare(kind))
        for (Surface::Level& it : bark.levels)
            if (!is_for_shadows(it)) it.error *= kBoughsTell;
    bark.material = bark_material(kind);
    mesh->surfaces.push_back(std::move(bark));
    // The leaves are thinned out where they lie in the mesh. Bare kinds get no leaf surface at
    // all.
    if (!TreeGen::is_bare(kind)) thin_out(mesh->surfaces.emplace_back(leaf_surface(tree.leaves, kind)));
    mesh->update_bounds();
    return mesh;
}

// A tree of the catalogue is drawn in crowds too: its model is put together into one mesh.
MeshPtr mesh_of(const std::string& model) {
    if (TreeGen::is_tree(model)) return tree_mesh(model);
    auto mesh = std::make_shared<Mesh>();
    mesh->name = model;
    // A model that is neither a tree nor in the catalogue gives an empty mesh, not null, so
    // make_plants() does not ask for it again.
    if (!Assets::is_real(model)) return mesh;
    const auto whole = Assets::real_instance(model);
    for (const MeshObject* part : whole->find_all<MeshObject>())
        for (size_t i = 0; part->mesh() && i < part->mesh()->surfaces.size(); ++i) {
            Surface it;
            // Brings each part into the frame of the whole model, since the parts lose their own
            // transforms in the joined mesh.
            append(it, part->mesh()->surfaces[i], whole->world().inverse() * part->world());
            it.material = part->material_of(i);
            make_all_levels(it);
            mesh->surfaces.push_back(std::move(it));
        }
    mesh->update_bounds();
    return mesh;
}

// --- how far -------------------------------------------------------------------------------------------------

float view_distance() { return float(GameSettings::v("view_distance").real()); }
bool has_far_trees() { return view_distance() >= 350; }
// Where cards take over, meshes may end early: a view of 600 m gives 330 m, and 1000 m is held to
// 420 m. Below 350 m there are no cards and the mesh has to last alone, so a view of 300 m gives
// 380 m.
float _real_tree_range() {
    const float view = view_distance();
    return has_far_trees() ? std::clamp(0.55f * view, 190.0f, 420.0f) : std::max(0.85f * view, 380.0f);
}

constexpr float kDissolves = 20;  // [m]
VisibleRange range_of(std::string_view model) {
    // Low plants are known by how the model's name begins.
    const bool low = model.starts_with("arbusto") || model.starts_with("tronco") || model.starts_with("toco");
    return {.end = low ? kUndergrowth : _real_tree_range(), .end_margin = kDissolves, .fades = true};
}

}  // namespace

// Each by itself: what is seen of one model is drawn at once anyway, and goes at its own distance.
void BuiltMap::make_plants() {
    // Models may have been added since the last call; meshes made earlier keep their index.
    made_->models.resize(b.models.size());
    made_->each_in_turn(made_->instances, b.instances, [&](const MapInstance& from) {
        const std::string& model = b.models[size_t(from.model)];
        MeshPtr& mesh = made_->models[size_t(from.model)];
        if (!mesh) mesh = mesh_of(model);
        auto it = make<MeshObject>(mesh);
        it->change().range = range_of(model);
        it->set_local(from.at);
        made_->still->add(std::move(it));
    });
    // Waits until the last instance is placed, so that the trees of a square come into one group
    // and are not split over several turns.
    if (has_far_trees() && made_->instances == b.instances.size()) _build_impostors();
}

// One drawable for all trees of a kind in a wide square.
void BuiltMap::_build_impostors() {
    // 0.71 is about half the diagonal of a square with side 1, so it is 426 m from the middle to a
    // corner.
    constexpr float kWide = 600, kToCorner = 0.71f * kWide;  // [m]
    std::map<std::tuple<std::string, int, int>, std::unique_ptr<ScatteredMesh>> groups;
    static const MeshPtr card = [] {  // a metre wide and high, on the ground
        Surface it = quad_surface({1, 1});
        for (Vec3& p : it.positions) p.y += 0.5f;
        return make_mesh(std::move(it));
    }();
    each_new(made_->far_trees, b.instances, [&](const MapInstance& from) {
        const std::string& model = b.models[size_t(from.model)];
        if (!TreeGen::is_tree(model)) return;
        const std::string picture = fmt::format("{}impostor_{}.png", FOLIAGE, TreeGen::kind_of(model));
        const Vec3 p = from.at.origin;
        const IVec2 cell(floor_i(p.x / kWide), floor_i(p.z / kWide));
        auto& group = groups[{picture, cell.x, cell.y}];
        if (!group) {
            // The entry stays null when there is no picture, and the loop at the end passes over
            // it.
            if (!Files::exists(picture)) return;
            group = make<ScatteredMesh>();
            group->mesh = card;
            Drawable::Look& look = group->change();
            look.material = far_material(picture, range_of(model).end - kDissolves);
            look.shadow = Shadow::off;
            // The range holds for the whole group, so the way to a corner is added: 1400 + 426 =
            // 1826 m.
            look.range = {.end = IMPOSTOR_FAR + kToCorner, .end_margin = 30, .fades = true};
            // The group stands at the square's lower corner, and its places count from there. A
            // tree at x = -100 is in cell -1, which begins at -600, so it is stored at 500.
            group->set_position(Vec3(cell.x, 0, cell.y) * kWide);
        }
        // Width and height in centimetres, twelve bits each; impostor.glsl takes them apart.
        const Aabb& box = TreeGen::info(model).bounds;
        const Vec3 scale = from.at.scale();
        auto packed = [](float metres) { return std::round(std::clamp(metres * 100, 1.0f, 4095.0f)); };
        const Vec3 at = p - group->position();
        const float wide = std::max(box.size().x, box.size().z) * scale.x, high = box.max.y * scale.y;
        // A tree 5 m wide and 12 m high gives 500 + 4096 * 1200 = 4915700. The largest value is
        // 2^24 - 1, which a float still holds exactly; more than 40.95 m is cut off.
        group->places.emplace_back(at, packed(wide) + 4096 * packed(high));
        // The bounds take the full width to each side and begin a metre below the tree's foot,
        // which leaves room around the card.
        group->bounds.add({at - Vec3(wide, 1, wide), at + Vec3(wide, high, wide)});
    });
    for (auto& [key, group] : groups)
        if (group) made_->still->add(std::move(group));
}

void BuiltMap::make_leaves() {
    each_new(made_->leaves, b.leaves, [&](const MapLeaves& from) {
        std::vector<Vec3> points = from.points;
        // The first point becomes the object's origin and the others count from it, so a record
        // needs at least one point.
        const Vec3 center = points.front();
        for (Vec3& p : points) p -= center;
        auto it = make<MeshObject>(make_mesh(
            leaf_surface(TreeGen::wall_mesh(points, from.normal, from.sizes, from.seed), from.kind)));
        it->change().range = {.end = kUndergrowth, .end_margin = 15, .fades = true};
        it->set_position(center);
        made_->still->add(std::move(it));
    });
}

}  // namespace game
