// Joins what never moves: the parts that flush() has left, and the models between them. Far blocks stand in for
// houses that are too far away to show their details.
#include <fmt/format.h>

#include <bit>
#include <set>
#include <typeinfo>
#include <unordered_map>

#include "engine/base/clock.h"
#include "engine/base/first_job.h"
#include "engine/base/printf_text.h"
#include "engine/data/card_only.h"
#include "engine/physics/physics.h"
#include "engine/scene/program_text.h"
#include "engine/scene/window.h"
#include "game/content/real_textures.h"
#include "game/core/settings.h"
#include "game/shared/loading.h"
#include "game/worldkit/scene/made.h"
#include "game/worldkit/scene/static_batches.h"

namespace game {
namespace {

// More cells, of which fewer are near: phones draw each by itself.
bool houses_narrow() { return !BuiltMap::leve(); }

constexpr float SMALL_NO_SHADOW = 1.6f;                 // [m] smaller things throw none
constexpr float CITY_DETAIL = 350, kDetailMargin = 20;  // [m] where far blocks take over
constexpr float kNearestEnd = 300, kEndMargin = 40;     // [m] of all that is joined
// [m] of far blocks, quays and runways: from a plane one sees them as one sees the far trees.
constexpr float kFarthest = 1400;
constexpr float kInside = 60, kInsideMargin = 10;  // [m] of what stands in rooms
constexpr float kDetailShadows = 60;               // [m] farther away the blocks of houses throw them
constexpr double kFrameShare = 0.028;              // [s] of a frame while the loading screen moves

bool can_join(const MaterialPtr& material) {
    if (!material || material->next_pass || !material->depth_test || material->facing != Facing::fixed)
        return false;
    const ProgramText* program = program_text(material->program);
    if ((program ? program->modes.blend(*material) : material->blend) != Blend::opaque) return false;
    // Images that are laid onto the object itself would slip when it becomes part of another.
    if (material->program == RealTextures::SURFACE_SHADER) return material->real("object_space") == 0;
    return material->program == "standard" && material->real("triplanar") == 0 && !material->find("flip");
}

float extent(const MapForm& form) {
    switch (form.kind) {
        case MapForm::Kind::box: return std::max({form.size.x, form.size.y, form.size.z});
        case MapForm::Kind::cylinder: return std::max(2 * std::max(form.size.x, form.size.z), form.size.y);
        case MapForm::Kind::plane: return std::max(form.size.x, form.size.z);
        default: return 99;
    }
}

// Walls, floors and roofs are seen from afar too, or a scope would show who stands behind them.
bool is_wall(const MapPart& part, Vec3 size) {
    constexpr float kThinnest = 0.1f;  // [m]
    return part.building && std::min({size.x, size.y, size.z}) > kThinnest;
}

bool is_alone(const MeshObject& it) {  // nothing about it but its look
    const Drawable::Look& look = it.look();
    return typeid(it) == typeid(MeshObject) && it.is_plain() && it.mesh() && !it.skeleton() &&
           it.children().empty() && it.visible_in_world() && look.range == VisibleRange{} && !look.overlay &&
           look.transparency == 0 && look.params.empty();
}

void find_models(const Object& above, std::vector<MeshObject*>& found) {
    for (Object* child : above.children()) {
        if (auto* it = dynamic_cast<MeshObject*>(child); it && is_alone(*it))
            found.push_back(it);
        else if (child->is_plain() &&
                 (typeid(*child) == typeid(Placed) || typeid(*child) == typeid(StaticBody)))
            find_models(*child, found);
    }
}

// What wears a material. The same mesh many times over is drawn at once anyway: only where a material has more
// meshes than cells does joining them save anything.
struct Wearers {
    std::set<const Mesh*> meshes;
    std::set<std::pair<int, int>> cells;
    bool worth_it() const { return meshes.size() > cells.size(); }
};

float far_end() { return std::max(0.75f * float(GameSettings::v("view_distance").real()), kNearestEnd); }

float detail_end() { return std::min(CITY_DETAIL, far_end() - kEndMargin); }

VisibleRange until(float end, float margin) { return {.end = end, .end_margin = margin, .fades = true}; }

// --- far blocks --------------------------------------------------------------------------------------------

void add_block(Surface& to, const FarBlock& block, Vec3 middle) {
    constexpr float kIntoGround = 2;  // [m]
    const Mat3 turn = from_yaw(block.yaw);
    const Color roof = MapBuilder::STONE.darkened(0.25f);
    const float w = block.size.x / 2, d = block.size.z / 2, h = block.size.y, low = -kIntoGround;
    auto quad = [&](Vec3 a, Vec3 b, Vec3 c, Vec3 e, Vec3 normal, Color color) {
        const uint32_t first = uint32_t(to.positions.size());
        const Vec3 seen = srgb_to_linear(color.rgb());  // vertices of plain materials hold light
        const Color light{seen.r, seen.g, seen.b};
        for (Vec3 p : {a, b, c, e}) {
            to.positions.push_back(turn * p + block.base - middle);
            to.normals.push_back(turn * normal);
            to.colors.push_back(light);
        }
        to.add_triangle(first, first + 2, first + 1);
        to.add_triangle(first, first + 3, first + 2);
    };
    quad({-w, low, d}, {w, low, d}, {w, h, d}, {-w, h, d}, {0, 0, 1}, block.wall);
    quad({w, low, -d}, {-w, low, -d}, {-w, h, -d}, {w, h, -d}, {0, 0, -1}, block.wall);
    quad({w, low, d}, {w, low, -d}, {w, h, -d}, {w, h, d}, {1, 0, 0}, block.wall);
    quad({-w, low, -d}, {-w, low, d}, {-w, h, d}, {-w, h, -d}, {-1, 0, 0}, block.wall);
    quad({-w, h, d}, {w, h, d}, {w, h, -d}, {-w, h, -d}, kUp, roof);
}

}  // namespace

// --- what is to be joined ----------------------------------------------------------------------------------

// Things that are only seen from near a house.
class Rooms {
public:
    explicit Rooms(const std::vector<BuiltHouse>& built) {
        for (const BuiltHouse& it : built) {
            const Transform place{from_yaw(it.yaw), it.base};
            const Vec3 half = it.size * 0.5f;
            const Aabb reach = Aabb{Vec3(-half.x, 0, -half.z), Vec3(half.x, 1, half.z)}.moved_by(place);
            const IVec2 low = cell_of(reach.min), high = cell_of(reach.max);
            for (int x = low.x; x <= high.x; ++x)
                for (int z = low.y; z <= high.y; ++z) near_[{x, z}].push_back({place.inverse(), it.size});
        }
    }
    // `wall`: a little less than walls are thick; below zero, what hangs on them belongs to the house too.
    bool hold(const Aabb& thing, const Transform& at, float wall = 0.28f) const {
        constexpr float kBelow = 0.6f;  // [m] floors go down
        const IVec2 cell = cell_of(at(thing.center()));
        const auto found = near_.find({cell.x, cell.y});
        return found != near_.end() && std::ranges::any_of(found->second, [&](const House& house) {
                   const Aabb box = thing.moved_by(house.from_world * at);
                   const Vec2 wide = Vec2(house.size.x, house.size.z) * 0.5f - wall;
                   return box.min.x > -wide.x && box.max.x < wide.x && box.min.z > -wide.y &&
                          box.max.z < wide.y && box.min.y > -kBelow &&
                          box.max.y < house.size.y - std::min(wall, 0.0f);
               });
    }

private:
    struct House {
        Transform from_world;
        Vec3 size;
    };
    static IVec2 cell_of(Vec3 p) { return {floor_i(p.x / 32), floor_i(p.z / 32)}; }
    std::map<std::pair<int, int>, std::vector<House>> near_;
};

struct BuiltMap::Merging {
    Merging(float cell, const MapBuilder& b) : batches(cell), rooms(b.built) {
        Aabb all;
        for (const MapPart& it : b.parts) all.add(it.at.origin);
        is_wide = !all.empty() && glm::length(flat(all.size())) > far_end();
    }
    struct Worn {  // what the batches take of one of the builder's materials
        MaterialPtr own, shared;
        bool joins = false;
        Color color;
    };
    std::vector<Worn> materials;
    void take_parts(const MapBuilder& b, size_t from);  // any thread
    std::vector<size_t> alone;                          // parts that stay objects
    std::vector<MapOccluder> walls;

    StaticBatches batches;
    Rooms rooms;
    bool narrow_houses = houses_narrow();
    bool is_wide = false;  // from one end one doesn't see the details of the other
    size_t placed = 0;
    std::map<std::pair<int, int>, Aabb> blocks;  // of the cells with houses, with what stands in for them
    std::map<std::pair<int, int>, Aabb> far;     // of the others

    void add_far(const MeshPtr& mesh, size_t surface, const Transform& at, const MaterialPtr& material,
                 IVec2 cell);
    // Round the middle of all that the cell holds, or its meshes would go one after another.
    Aabb about_middle(IVec2 cell, const Aabb& own) const {
        const auto found = far.find({cell.x, cell.y});
        if (found == far.end()) return {};
        const Vec3 middle = found->second.center(),
                   reach = glm::max(glm::abs(own.min - middle), glm::abs(own.max - middle));
        return {middle - reach, middle + reach};
    }

private:
    struct FormHash {
        size_t operator()(const MapForm& it) const {
            size_t h = size_t(it.kind) + size_t(it.number) * 31;
            for (int i = 0; i < 3; ++i) h = (h ^ std::bit_cast<uint32_t>(it.size[i])) * 0x9e3779b97f4a7c15ull;
            return h ^ h >> 32;
        }
    };
    std::unordered_map<MapForm, MeshPtr, FormHash> forms_;  // equal ones share a mesh
    const MaterialPtr plain_ = [] {
        MaterialPtr it = make_material(Color{}, 1);
        it->set("vertex_color", 1);
        return it;
    }();
};

// What is large goes on being seen, in one colour and without its details.
void BuiltMap::Merging::add_far(const MeshPtr& mesh, size_t surface, const Transform& at,
                                const MaterialPtr& material, IVec2 cell) {
    if (!is_wide) return;
    constexpr float kNarrowest = 0.15f, kLeast = 5;  // [m], [m²] of its largest side
    const Vec3 size = mesh->bounds.size() * at.scale();
    const float most = std::max({size.x, size.y, size.z}), least = std::min({size.x, size.y, size.z}),
                wide = size.x + size.y + size.z - most - least;
    constexpr float kOutside = -0.5f;  // [m]
    if (wide < kNarrowest || wide * most < kLeast || rooms.hold(mesh->bounds, at, kOutside)) return;
    // A crane's mast of thin bars would be lost, and its jib float.
    constexpr float kBar = 0.5f;  // [m]
    Transform seen = at;
    for (int axis = 0; axis < 3 && wide < kBar; ++axis)
        if (size[axis] > 0 && size[axis] < kBar) seen.basis[axis] *= kBar / size[axis];
    const bool plain = material->mark_pattern >= 0;
    const Vec3 light = srgb_to_linear(material->mark_color.rgb());  // vertices of plain materials hold it
    batches.add(mesh, surface, seen,
                {.material = plain ? plain_ : material, .cell = cell, .shadow = Shadow::off, .far = true},
                plain ? Color{light.r, light.g, light.b} : Color{});
}

void BuiltMap::Merging::take_parts(const MapBuilder& b, size_t first) {
    for (size_t number = first; number < b.parts.size(); ++number) {
        const MapPart& from = b.parts[number];
        const Worn& worn = materials[size_t(from.material)];
        if (!worn.joins || from.until > 0) {
            alone.push_back(number);
            continue;
        }
        const float size = extent(from.form);
        const bool casts =
            from.shadow && (from.keep_shadow || size * glm::length(from.at.basis[0]) >= SMALL_NO_SHADOW);
        MeshPtr& mesh = forms_[from.form];
        if (!mesh) mesh = make_form(from.form, b);
        const bool inside = !is_wall(from, mesh->bounds.size()) && rooms.hold(mesh->bounds, from.at),
                   narrow = inside || (from.building && narrow_houses);
        if (const auto plane = inside ? std::nullopt : middle_plane(from)) walls.push_back(*plane);
        const IVec2 cell = size > batches.cell && size != 99 ? StaticBatches::WHOLE_MAP
                                                             : batches.cell_of(from.at.origin, narrow);
        if (!narrow && !from.building && cell != StaticBatches::WHOLE_MAP)
            add_far(mesh, 0, from.at, worn.own, cell);
        batches.add(mesh, 0, from.at,
                    {.material = worn.shared,
                     .cell = cell,
                     .shadow = casts ? Shadow::on : Shadow::off,
                     .building = from.building && !inside,
                     .inside = inside,
                     .narrow = narrow},
                    worn.color);
        ++batches.pieces;
    }
    forms_.clear();  // the batches hold what they still need
}

std::shared_ptr<BuiltMap::Merging> BuiltMap::begin_merge(float cell) {
    auto work = std::make_shared<Merging>(cell, b);
    for (size_t i = 0; i < b.materials.size(); ++i) {
        const MaterialPtr& own = made_->material(int(i), b);
        Merging::Worn& worn = work->materials.emplace_back();
        worn = {own, own, can_join(own), {}};
        if (own->mark_pattern < 0) continue;
        worn.color = own->mark_color;
        worn.shared = _vc_mat(Pattern(own->mark_pattern), own->mark_curved);
    }
    return work;
}

void BuiltMap::place_alone(Merging& work) {
    for (size_t number : work.alone) make_part(b.parts[number]);
    b.occluders.insert(b.occluders.end(), work.walls.begin(), work.walls.end());
    made_->parts = b.parts.size();
}

void BuiltMap::take_models(Merging& work) {
    StaticBatches& batches = work.batches;
    defer_parts = false;
    std::vector<MeshObject*> models;
    find_models(*made_->still, models);
    std::map<const Material*, Wearers> worn;
    // Surfaces of the world differ only in their colour, which the vertices can hold.
    auto shared = [](const MaterialPtr& own) {
        return own->mark_pattern < 0 ? own : _vc_mat(Pattern(own->mark_pattern), own->mark_curved);
    };
    auto bounds = [](const MeshObject& it) { return it.mesh()->bounds.moved_by(it.world()); };
    std::erase_if(models, [&](const MeshObject* it) {
        for (size_t i = 0; i < it->mesh()->surfaces.size(); ++i)
            if (!can_join(it->material_of(i))) return true;
        return it->mesh()->surfaces.empty();
    });
    for (const MeshObject* it : models) {
        const IVec2 cell = batches.cell_of(bounds(*it).center());
        for (size_t i = 0; i < it->mesh()->surfaces.size(); ++i) {
            Wearers& wearers = worn[shared(it->material_of(i)).get()];
            wearers.meshes.insert(it->mesh().get());
            wearers.cells.insert({cell.x, cell.y});
        }
    }
    for (MeshObject* it : models) {
        const size_t surfaces = it->mesh()->surfaces.size();
        bool worth_it = true;
        for (size_t i = 0; i < surfaces; ++i) worth_it &= worn[shared(it->material_of(i)).get()].worth_it();
        if (!worth_it) continue;
        const Vec3 size = it->mesh()->bounds.size() * it->world().scale();
        const bool small = std::max({size.x, size.y, size.z}) < SMALL_NO_SHADOW;
        const Drawable::Look& look = it->look();
        const bool inside = work.rooms.hold(it->mesh()->bounds, it->world());
        const IVec2 cell = batches.cell_of(bounds(*it).center(), inside);
        for (size_t i = 0; i < surfaces; ++i) {
            if (!inside) work.add_far(it->mesh(), i, it->world(), it->material_of(i), cell);
            batches.add(it->mesh(), i, it->world(),
                        {.material = shared(it->material_of(i)),
                         .cell = cell,
                         .layers = look.layers,
                         .shadow = look.shadow == Shadow::on && small ? Shadow::off : look.shadow,
                         .inside = inside,
                         .narrow = inside},
                        it->material_of(i)->mark_color);
        }
        ++batches.pieces;
        it->take_out();
    }
    made_->meshes.clear();  // the batches hold what they still need
}

// --- what has been joined ----------------------------------------------------------------------------------

void BuiltMap::place_joined(Merging& work) {
    const size_t number = work.placed++;
    if (number % 250 == 0)
        Loading::current().passo(
            printf_text("cenario: bloco %d de %d", int(number), int(work.batches.groups.size())));
    StaticBatches::Group& group = work.batches.groups[number];
    auto it = make<MeshObject>(make_drawn_mesh(std::move(group.joined), group.key.inside ? "juntado dentro"
                                                                        : group.key.building ? "juntado casas"
                                                                        : group.key.far      ? "juntado longe"
                                                                                             : "juntado"));
    Drawable::Look& look = it->change();
    look.material = group.key.material;
    look.shadow = group.key.shadow;
    look.layers = group.key.layers;
    look.range = until(group.key.cell == StaticBatches::WHOLE_MAP ? kFarthest : far_end(), kEndMargin);
    if (!group.key.narrow) look.fixed_bounds = work.about_middle(group.key.cell, it->mesh()->bounds);
    if (group.key.far) {
        look.range = until(kFarthest, kEndMargin);
        look.range.begin = far_end(), look.range.begin_margin = kEndMargin;
    }
    // Distances are measured to the middle of a cell.
    const float to_corner = 0.71f * work.batches.wide(true);
    const Vec3 middle = work.batches.middle_of(group.key.cell, group.key.narrow);
    const bool has_block = work.blocks.contains({group.key.cell.x, group.key.cell.y});
    if (group.key.building && has_block && look.shadow == Shadow::on) {
        look.shadow = Shadow::off;
        auto casts = make<MeshObject>(it->mesh());
        casts->change() = look;
        casts->change().shadow = Shadow::only;
        casts->change().range = until(kDetailShadows + to_corner, 0);
        casts->change().fixed_bounds = work.blocks.at({group.key.cell.x, group.key.cell.y});
        casts->set_position(middle);
        made_->still->add(std::move(casts));
    }
    if (group.key.building) {
        look.range = until(detail_end(), kDetailMargin);
        look.range.magnified = true;
        // All of the cell goes at once, and as its blocks come.
        if (auto found = work.blocks.find({group.key.cell.x, group.key.cell.y}); found != work.blocks.end())
            look.fixed_bounds = found->second;
    }
    if (group.key.inside) look.range = until(kInside + to_corner, kInsideMargin);
    it->set_position(middle);
    made_->still->add(std::move(it));
}

void BuiltMap::make_far_blocks(Merging& work) {
    for (const StaticBatches::Group& group : work.batches.groups)
        if (group.key.far) work.far[{group.key.cell.x, group.key.cell.y}].add(group.joined.bounds());
    const bool wanted =
        std::ranges::any_of(work.batches.groups, [](const auto& it) { return it.key.building; });
    std::map<std::pair<int, int>, Surface> cells;
    each_new(made_->far_blocks, b.far_blocks, [&](const FarBlock& block) {
        if (!wanted) return;
        const IVec2 cell = work.batches.cell_of(block.base, houses_narrow());
        add_block(cells[{cell.x, cell.y}], block, work.batches.middle_of(cell, houses_narrow()));
    });
    if (cells.empty()) return;
    const MaterialPtr look = make_material(Color{}, 1);
    look->set("vertex_color", 1);
    for (auto& [cell, surface] : cells) {
        auto it = make<MeshObject>(make_drawn_mesh(std::move(surface), "bloco distante"));
        Aabb all = it->mesh()->bounds;
        for (const StaticBatches::Group& group : work.batches.groups)
            if (group.key.building && group.key.cell == IVec2(cell.first, cell.second))
                all.add(group.joined.bounds());
        work.blocks[cell] = all;
        Drawable::Look& wears = it->change();
        wears.material = look;
        wears.shadow = Shadow::off;
        wears.fixed_bounds = all;
        wears.range = until(kFarthest, kEndMargin);
        wears.range.begin = detail_end(), wears.range.begin_margin = kDetailMargin;
        wears.range.magnified = true;
        const Vec3 middle = work.batches.middle_of({cell.first, cell.second}, houses_narrow());
        it->set_position(middle);
        auto casts = make<MeshObject>(it->mesh());
        casts->change().material = look;
        casts->change().shadow = Shadow::only;
        casts->change().fixed_bounds = all;
        casts->change().range = {.begin = kDetailShadows + 0.71f * work.batches.wide(true)};
        casts->set_position(middle);
        made_->still->add(std::move(it));
        made_->still->add(std::move(casts));
    }
}

// What stands for itself would end where the camera does, a bin bag as far away as a tower.
void BuiltMap::see_by_size() {
    constexpr float kMost = 300;  // [m] ground and sea know better
    // Times the extent of things: until they are two pixels large; until kFarthest.
    constexpr float kSeen = 300, kLarge = 50;
    const float others = GameSettings::cam_far();
    for (MeshObject* it : made_->still->find_all<MeshObject>()) {
        if (!it->mesh() || it->look().range != VisibleRange{}) continue;
        const Vec3 size = it->mesh()->bounds.size() * it->world().scale();
        const float most = std::max({size.x, size.y, size.z});
        if (most > kMost || most <= 0) continue;
        const float end = std::clamp(kLarge * most, std::min(kSeen * most, others), kFarthest);
        it->change().range = until(end, std::min(end / 8, kEndMargin));
    }
}

void BuiltMap::end_merge(const Merging& work, int64_t began) {
    see_by_size();
    merged = {work.batches.pieces, int(work.batches.groups.size())};
    if (Machine::variable_set("PLAXEN_TEMPOS"))
        fmt::print("  [tempo] cenario: {} pecas em {} blocos, {} ms\n", merged.pieces, merged.groups,
                   Clock::milliseconds() - began);
}

Sequence BuiltMap::merge_static(float cell) {
    const int64_t began = Clock::milliseconds();
    defer_parts = true;
    auto work = begin_merge(cell);
    made_->parts_taken =
        begin_first([work, &from = b, first = made_->parts] { work->take_parts(from, first); });
    while (made_->turn([this] { flush(); }) || is_going_on(made_->parts_taken)) co_await engine::frames();
    if (Machine::variable_set("PLAXEN_TEMPOS"))
        fmt::print("  [tempo] {:<34} {} ms\n", "flush", Clock::milliseconds() - began);
    place_alone(*work);
    make_occluders();
    take_models(*work);
    co_await engine::frames();
    Wait joined = job([work] { work->batches.join(); });
    co_await joined;
    make_far_blocks(*work);
    int64_t turn = Clock::microseconds();
    while (work->placed < work->batches.groups.size()) {
        place_joined(*work);
        if (double(Clock::microseconds() - turn) < kFrameShare * 1e6) continue;
        co_await engine::frames();
        turn = Clock::microseconds();
    }
    end_merge(*work, began);
}

void BuiltMap::merge_static_at_once(float cell) {
    const int64_t began = Clock::milliseconds();
    defer_parts = true;
    flush();
    auto work = begin_merge(cell);
    work->take_parts(b, made_->parts);
    place_alone(*work);
    make_occluders();
    take_models(*work);
    work->batches.join();
    make_far_blocks(*work);
    while (work->placed < work->batches.groups.size()) place_joined(*work);
    end_merge(*work, began);
}

}  // namespace game
