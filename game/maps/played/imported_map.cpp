/*
 * Turns one model file into a playable arena. The build waits for the model, shifts it so that the
 * centre of its field lands on the origin, and fills one body with solid shapes from its meshes.
 * Walls round the field, a shuffled grid of spawns and a one-coloured minimap follow. The grid
 * takes no notice of what the model holds, so keep_connected has to come after the build, with the
 * nav mesh, to drop spawns that are cut off and to take new points of interest from the rest.
 */
#include "game/maps/played/imported_map.h"

#include <algorithm>

#include "engine/files/file_tree.h"
#include "engine/nav/nav.h"
#include "engine/scene/resources.h"
#include "engine/tree/game.h"
#include "game/maps/industrial_conteineres.h"
#include "game/maps/played/build_steps.h"
#include "game/worldkit/builder/props.h"
#include "game/worldkit/scene/read_pieces.h"

namespace game {
namespace {

constexpr float WALL_H = 120, WALL_T = 14, WALL_TOP = 12;  // [m] of what is solid; of what is seen
constexpr float kMargin = 3;                               // [m] beyond the field that are solid too

std::string path_of(std::string_view id) { return std::string(TdmImportado::DIR) + std::string(id) + ".glb"; }

// An id that is not in the table gives the first row. The table is static, so a map may keep the
// reference for its whole life.
const TdmImportado::Row& row_of(std::string_view id) {
    const auto found = std::ranges::find(TdmImportado::MAPS, id, &TdmImportado::Row::id);
    return found == std::end(TdmImportado::MAPS) ? TdmImportado::MAPS[0] : *found;
}

}  // namespace

std::vector<std::string_view> TdmImportado::available() {
    std::vector<std::string_view> ids;
    for (const Row& row : MAPS)
        if (Files::exists(path_of(row.id))) ids.push_back(row.id);
    return ids;
}

TdmImportado::TdmImportado(std::string_view id) : row_(row_of(id)) {
    map_name = row_.title;
    // The field may be oblong, but half and view_half hold for both axes, so the longer side
    // decides: 50 and 47 give 54 and 52.
    const float most = std::max(row_.hx, row_.hz);
    half = most + 4;
    view_half = most + 2;
    spawn_max_y = 40;  // its floors lie at many heights
    pois.clear();
    // Nine places at 0 and 60 % of the way to each edge: for 50 by 47, x is -30, 0 or 30 and z is
    // -28.2, 0 or 28.2. keep_connected replaces them once it has found a reachable part.
    for (float x : {-1.0f, 0.0f, 1.0f})
        for (float z : {-1.0f, 0.0f, 1.0f})
            pois.push_back({place_name(), {x * 0.6f * row_.hx, 0, z * 0.6f * row_.hz}});
}

std::string TdmImportado::file() const { return path_of(row_.id); }

std::string TdmImportado::place_name() const {
    std::string name(row_.title);
    // Starts at the second letter, so the first stays a capital. Only A to Z change; bytes of
    // accented letters pass through untouched.
    for (size_t i = 1; i < name.size(); ++i)
        if (name[i] >= 'A' && name[i] <= 'Z') name[i] = char(name[i] - 'A' + 'a');
    return name;
}

// --- what is solid -----------------------------------------------------------------------------------------

std::string_view TdmImportado::_mesh_surface(const ModelPiece& mesh) {
    constexpr std::string_view kMetal[] = {"hangar", "corrugate", "container", "tank",
                                           "pipe",   "support",   "generator", "dumpster",
                                           "metal",  "barrel",    "electric"},
                               kWood[] = {"wood", "plank", "boxe", "pallet"},
                               kEarth[] = {"grass", "soil", "dirt", "ground", "sand", "gravel"};
    std::string name = mesh.material;
    for (char& letter : name)
        if (letter >= 'A' && letter <= 'Z') letter = char(letter - 'A' + 'a');
    // Words match anywhere in the name, so "boxe" finds "boxes" but not "box".
    auto holds = [&](std::string_view word) { return name.find(word) != std::string::npos; };
    // The first list that matches wins: a material called "metal_ground" sounds of metal, not of
    // earth. What matches none counts as concrete.
    if (std::ranges::any_of(kMetal, holds)) return "metal";
    if (std::ranges::any_of(kWood, holds)) return "madeira";
    if (std::ranges::any_of(kEarth, holds)) return "terra";
    return "concreto";
}

// True only for a box that lies wholly outside; one that straddles the limit stays solid. Height
// does not count. For 50 by 47 the limits are 53 and 50.
bool TdmImportado::beyond(const Aabb& box) const {
    const float x = row_.hx + kMargin, z = row_.hz + kMargin;
    return box.min.x > x || box.max.x < -x || box.min.z > z || box.max.z < -z;
}

Sequence TdmImportado::build(MapBuilder& builder) {
    constexpr int kAtOnce = 40;  // shapes between two frames
    start_build(builder);
    BuildSteps steps(*this);
    steps._step(0.15f, "Carregando o mapa");
    if (request(file())) co_await until([this] { return ready(file()); }, 60);
    // A model point p goes to (p - center) * model_scale. With centre x 32 and scale 1.25, model x
    // 72 lands at 50, the edge of the field. The row's hx and hz are therefore in metres after
    // scaling.
    const Transform place{Mat3(row_.model_scale), -row_.center * row_.model_scale};
    builder.scenery.push_back({file(), place});

    steps._step(0.4f, "Montando as paredes");
    co_await engine::frames();
    MapBody& body = builder.group_body();
    body.layer = MapBuilder::SOLID_LAYER | MapBuilder::BULLET_LAYER;
    for (const ModelPiece& mesh : read_pieces(file())) {
        const Aabb box = mesh.box.moved_by(place * mesh.at);
        // Stands before the tests below, so a lamp gives its light spot even when its mesh is
        // see-through and gets no shape.
        if (mesh.name.starts_with("lampada")) builder.spots->light_spots.push_back({box.center(), "poste"});
        if (mesh.see_through || beyond(box)) continue;
        add_solid(builder, body, mesh, place, _mesh_surface(mesh));
        // Lets a frame through only when the count of shapes is a multiple of kAtOnce, so a big
        // model does not hold up the loading screen. The share grows with the count: 40 shapes
        // tell 0.42, 400 tell 0.6.
        if (body.shapes.size() % kAtOnce) continue;
        steps._step(0.4f + 0.2f * float(body.shapes.size()) / 400, "Montando as paredes");
        co_await engine::frames();
    }
    if (row_.id == "industrial") _new_containers(body);
    _bounds(body);
    _make_spawns();
    plain_minimap();
}

// Plain: the picture from above lies over it.
void TdmImportado::plain_minimap() {
    constexpr int kSide = 16;
    Image image(kSide, kSide);
    for (int i = 0; i < kSide * kSide; ++i) image.set(i % kSide, i / kSide, {0.3f, 0.32f, 0.3f});
    minimap_texture = make_texture("minimapa", std::move(image), true, false);
}

void TdmImportado::_new_containers(MapBody& body) {
    for (const auto& it : IndustrialConteineres::LIST) {
        // The list is in the model's own coordinates, so it needs the same shift and scale as the
        // model in build; a change to one must be made to both.
        const Vec3 p = (Vec3(it.x, it.y, it.z) - row_.center) * row_.model_scale;
        // Those beyond are lower than the wall: nobody sees them.
        if (std::abs(p.x) > row_.hx + kMargin || std::abs(p.z) > row_.hz + kMargin) continue;
        const Vec3 size = Vec3(it.width, it.height, it.length) * row_.model_scale;
        const Mat3 turn = from_yaw(it.yaw);
        b->shells.push_back({std::string(_pick_by_place(CONTAINERS, p)), {turn, p}, size});
        // p lies on the container's floor and a box is centred on its middle, hence the lift by
        // half the height.
        body.shapes.push_back({MapForm::box(size), {turn, p + Vec3(0, size.y / 2, 0)}, "metal"});
    }
}

void TdmImportado::_bounds(MapBody& body) {
    constexpr Color kBase{0.32f, 0.32f, 0.31f}, kCap{0.2f, 0.21f, 0.22f};
    constexpr float kLow = -2;  // [m]
    for (const bool along_x : {false, true})
        for (const float side : {-1.0f, 1.0f}) {
            // A wall along x stands at hz and runs over hx, the other pair the reverse. Both
            // lambdas below take their numbers as seen from the wall, outwards and along it, so
            // that one body of code serves all four sides.
            const float away = along_x ? row_.hz : row_.hx, run = along_x ? row_.hx : row_.hz;
            auto at = [&](float out, float y) {
                return along_x ? Vec3(0, y, side * (away + out)) : Vec3(side * (away + out), y, 0);
            };
            auto sized = [&](float thick, float high, float longer) {
                const float length = 2 * run + longer;
                return along_x ? Vec3(length, high, thick) : Vec3(thick, high, length);
            };
            // The centre lies half the thickness outside, so the inner face stands exactly on the
            // field's edge. It reaches from -30 to 90 m, far above the 12 m that are seen, and the
            // extra length closes the corners.
            body.shapes.push_back(
                {MapForm::box(sized(WALL_T, WALL_H, 2 * WALL_T)), {Mat3(1), at(WALL_T / 2, 30)}});
            b->visual_box(at(0.4f, (WALL_TOP + kLow) / 2), sized(0.8f, WALL_TOP - kLow, 1.6f),
                          MapBuilder::CONCRETE, Vec3(0), Pattern::CONCRETE);
            // Centred on the edge itself, so this plinth juts 0.15 m into the field; it is only
            // seen, not solid.
            b->visual_box(at(0, 0.4f), sized(0.3f, 2.8f, 0), kBase, Vec3(0), Pattern::CONCRETE);
            b->visual_box(at(0.4f, WALL_TOP), sized(1.4f, 0.3f, 2), kCap, Vec3(0), Pattern::METAL);
        }
}

// --- where one appears -------------------------------------------------------------------------------------

void TdmImportado::_make_spawns() {
    constexpr float kRim = 3, kStep = 7;  // [m]
    spawns.clear();
    // For 50 by 47, x runs from -47 to 44 and z from -44 to 40: 14 by 13, or 182 spawns.
    for (float x = kRim - row_.hx; x <= row_.hx - kRim; x += kStep)
        for (float z = kRim - row_.hz; z <= row_.hz - kRim; z += kStep) spawns.push_back({x, 0.1f, z});
    // keep_connected takes the first spawns as its sample, and only this shuffle spreads them over
    // the field.
    Game::current().match_rng.shuffle(spawns);
}

// A model has roofs, shafts and closed yards. Those spawns stay from which most others can be reached.
void TdmImportado::keep_connected(const NavMesh& ways) {
    constexpr size_t kSample = 80, kPlaces = 12;
    constexpr int kTries = 6;
    // A point without a closest place on the mesh is used as it is.
    auto ground = [&](Vec3 p) { return ways.closest(p).value_or(p); };
    const std::span sample(spawns.data(), std::min(spawns.size(), kSample));
    Vec3 home(0);
    size_t most = 0;
    // Tries random starts and keeps the one that reaches most of the sample. It stops early once
    // more than 60 % are reached: 49 of 80 will do.
    for (int i = 0; i < kTries && !spawns.empty() && most * 10 <= sample.size() * 6; ++i) {
        const Vec3 start = ground(spawns[Game::current().match_rng.u32() % spawns.size()]);
        const auto reached =
            size_t(std::ranges::count_if(sample, [&](Vec3 p) { return ways.reaches(start, ground(p)); }));
        if (reached > most) most = reached, home = start;
    }
    // When no start reached anything, all spawns stay, rather than leaving the match with none.
    if (!most) return;
    // The sample only chose the home; here every spawn is tested against it.
    std::erase_if(spawns, [&](Vec3 p) { return !ways.reaches(home, ground(p)); });
    pois.clear();
    for (size_t i = 0; i < std::min(spawns.size(), kPlaces); ++i) pois.push_back({place_name(), spawns[i]});
}

}  // namespace game
