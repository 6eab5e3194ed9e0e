// The frame of all places, and the interiors and shapes that several of them use.
#include "game/maps/places/places.h"

#include "engine/base/exact.h"
#include "game/worldkit/builder/props.h"
#include "game/worldkit/builder/wall_face.h"

namespace game {

using P = Pattern;
using Map = MapBuilder;

// Picks the builder for a named kind of place and supplies the parts that builders share: chest
// and loot spots, furnished interiors, glass fronts, cones and wire fences. Places::build looks
// the name up in KINDS and, where the entry asks for it, runs the builder inside _keep_rng so that
// the generator ends where it began. Interiors work in the building's own frame, with the middle
// at zero and the front at +z, and place_in turns their positions into world ones. Before most
// furniture and spots are set, _off_stair checks that the stairs stay free.
template <auto Build>
void as(Places& it, Vec3 c, double r) {
    (it.*Build)(c, r);
}

// The second value is keeps_rng. A kind with false leaves the generator moved on, so a change in
// how much it draws also changes what is drawn after it. A kind with true can be altered without
// that effect. The template as wraps a member function in a plain one, to give the entries a
// common form.
constexpr PlaceKind KINDS[] = {
    {"cidade", false, [](Places& it, Vec3 c, double r) { it._grid_city(c, r, 0); }},
    {"destruida", false, [](Places& it, Vec3 c, double r) { it._grid_city(c, r, 1); }},
    {"zoologico", false, as<&Places::zoologico>},
    {"cavernas", false, as<&Places::cavernas>},
    {"caverna_escura", false, as<&Places::caverna_escura>},
    {"caverna_urso", false, as<&Places::caverna_urso>},
    {"pedreira", false, as<&Places::pedreira>},
    {"mosteiro", false, as<&Places::mosteiro>},
    {"vinhedo", false, as<&Places::vinhedo>},
    {"londres", false, as<&Places::londres>},
    {"praia", false, as<&Places::praia>},
    {"estadio", false, as<&Places::estadio>},
    {"favela", false, as<&Places::favela>},
    {"vila_antiga", false, as<&Places::vila_antiga>},
    {"fazenda_grande", false, as<&Places::fazenda_grande>},
    {"castelo", true, as<&Places::castelo>},
    {"cemiterio", true, as<&Places::cemiterio>},
    {"ponto", true, as<&Places::ponto>},
    {"posto_militar", true, as<&Places::posto_militar>},
    {"parque_eolico", true, as<&Places::parque_eolico>},
    {"canteiro_obras", true, as<&Places::canteiro_obras>},
    {"porto", true, as<&Places::porto>},
    {"navio_encalhado", true, as<&Places::navio_encalhado>},
    {"farol", true, as<&Places::farol>},
    {"aldeia_alagada", true, as<&Places::aldeia_alagada>},
    {"aeroporto", true, as<&Places::aeroporto>},
    {"estacao_radar", true, as<&Places::estacao_radar>},
};

bool Places::build(std::string_view kind, Vec3 c, double r) {
    const auto found_kind = std::ranges::find(KINDS, kind, &PlaceKind::name);
    // An unknown kind builds nothing and draws nothing; the caller learns of it by the false.
    if (found_kind == std::end(KINDS)) return false;
    if (found_kind->keeps_rng)
        _keep_rng([&] { found_kind->build(*this, c, r); });
    else
        found_kind->build(*this, c, r);
    return true;
}

// Code after the call draws the same numbers f drew, as if f had not run. Calls can be nested,
// since each restores the state it found. An exception from f would skip the restoring.
void Places::_keep_rng(const std::function<void()>& f) {
    const uint64_t state = b.rng.state();
    f();
    b.rng.set_state(state);
}

std::string Places::_name_of(Vec3 c) const {
    // The first place within 1 m wins, with height counted too, so c must be the place's own
    // position. Without a match the name is empty.
    for (const MapPlace& place : m.extra_pois)
        if (glm::distance(place.pos, c) < 1) {
            std::string name = place.name;  // written without accents
            // Only a to z are changed; other bytes stay as they are.
            for (char& letter : name)
                if (letter >= 'a' && letter <= 'z') letter = char(letter - 'a' + 'A');
            return name;
        }
    return {};
}

// While a group is open the box becomes one more shape of that shared body; otherwise the builder
// gets a box of its own.
void Places::_solid(Vec3 center, Vec3 size, Color color, Vec3 rotation, P pattern, bool visible) {
    if (group_)
        b.box_shape(*group_, center, size, color, rotation, pattern, visible);
    else
        b.box(center, size, color, rotation, pattern, visible);
}

// --- chests and loot ---------------------------------------------------------------------------------------

void Places::_chest_at(Vec3 p, double yaw, Vec3 local, double ly, bool rare) {
    // Records only a spot. The position is turned by the building's yaw, and ly is added to that
    // yaw to turn the chest within the room.
    b.spots->chest_spots.push_back(
        {.pos = place_in(p, yaw, local), .yaw = float(yaw + ly), .inside = true, .rare = rare});
}
void Places::_loot_at(Vec3 p, double yaw, Vec3 local, std::string_view kind) {
    b.spots->ground_loot_spots.push_back({.pos = place_in(p, yaw, local), .kind = kind, .inside = true});
}

// Both rectangles lie in the building's frame, and being clear along one axis is enough. With x0 =
// 1 and a half of 0.4, anything at x = -0.2 or less passes, touching the margin included. A
// building without stairs lets everything through.
bool Places::_off_stair(const BuildingResult& info, Vec2 at, Vec2 half) {
    constexpr float kRoom = 0.8f;  // [m] round the stairs
    const FloorRect& stair = info.stair;
    if (stair.empty()) return true;
    return at.x + half.x <= stair.x0 - kRoom || at.x - half.x >= stair.x1 + kRoom ||
           at.y + half.y <= stair.z0 - kRoom || at.y - half.y >= stair.z1 + kRoom;
}

bool Places::_inner_prop(const BuildingResult& info, Vec3 p, double yaw, std::string_view item, Vec3 local,
                         double ly) {
    const Vec3 size = b.prop_box(item).size();
    // Half of the longer side is used both ways, so the check holds for either quarter turn. It
    // covers the stairs alone; walls and other furniture are up to the caller.
    const float half = std::max(size.x, size.z) / 2 + 0.1f;
    if (!_off_stair(info, {local.x, local.z}, Vec2(half))) return false;
    prop_centered(b, item, place_in(p, yaw, local), yaw + ly);
    return true;
}

// Tries the back corners first, then the front ones, until enough chests are set, so there can be
// fewer than asked for. Loot on the stairs is dropped, not moved.
void Places::_inner_spots(const BuildingResult& info, Vec3 p, double yaw, double width, double depth,
                          int chests, std::span<const std::string_view> kinds) {
    constexpr double kDoor = 2.8;  // [m] beside the axis stay free at the front
    const double x1 = width / 2 - Map::WALL_T, z1 = depth / 2 - Map::WALL_T;
    int made = 0;
    for (int corner = 0; corner < 4 && made < chests; ++corner) {
        const bool front = corner >= 2;
        const double x = (corner % 2 ? -1 : 1) * (x1 - 0.62), z = (front ? 1 : -1) * (z1 - 0.42);
        // Front corners too near the middle are skipped to keep the way in free: x1 = 4 gives
        // 3.38, which passes, while x1 = 3 gives 2.38, which does not.
        if ((front && std::abs(x) < kDoor) || !_off_stair(info, Vec2(x, z), {0.6f, 0.4f})) continue;
        // Chests at the back keep yaw 0 and those at the front turn half round, so both face the
        // room.
        _chest_at(p, yaw, Vec3(x, 0.1, z), front ? kPi : 0);
        ++made;
    }
    const int count = int(kinds.size());
    for (int i = 0; i < count; ++i) {
        // Spots alternate sides and spread from back to front: two kinds get t = 0.25 and 0.75. An
        // empty list skips the loop, so count never divides as zero.
        const double t = (i + 0.5) / count, x = (i % 2 ? -0.35 : 0.35) * x1, z = lerp(-z1 + 1.2, z1 - 1.6, t);
        if (_off_stair(info, Vec2(x, z), Vec2(0.4f))) _loot_at(p, yaw, Vec3(x, 0.14, z), kinds[size_t(i)]);
    }
}

// Places spots by the model's bounding box alone, for models that bring no floor plan with them.
// It adds up to four chests, and one loot spot for each kind.
void Places::_model_spots(Vec3 p, double yaw, std::string_view model, int chests,
                          std::span<const std::string_view> kinds) {
    const Aabb box = b.prop_box(model);
    if (box.empty()) return;
    // Keeps 1.4 m from the edges of the box. With the check below, a model needs at least 4.8 m
    // each way to get any spots; 8 by 10 gives 2.6 and 3.6.
    const double hx = box.size().x / 2 - 1.4, hz = box.size().z / 2 - 1.4;
    if (hx < 1 || hz < 1) return;
    // The box need not be centred on the model's origin, so spots are measured from its middle.
    const Vec3 middle = flat(box.center());
    // Opposite corners come in pairs, so two chests end up diagonally across from each other.
    constexpr int corners[4][2] = {{-1, -1}, {1, 1}, {1, -1}, {-1, 1}};
    for (int i = 0; i < std::min(chests, 4); ++i)
        _chest_at(p, yaw, middle + Vec3(corners[i][0] * hx, 0.1, corners[i][1] * hz),
                  corners[i][1] < 0 ? 0 : kPi);
    const int count = int(kinds.size());
    for (int i = 0; i < count; ++i)
        _loot_at(p, yaw, middle + Vec3((i % 2 ? -0.3 : 0.3) * hx, 0.14, lerp(-hz, hz, (i + 0.5) / count)),
                 kinds[size_t(i)]);
}

// --- interiors ---------------------------------------------------------------------------------------------

void Places::_church_inside(const BuildingResult& info, Vec3 p, double yaw, double width, double depth) {
    _keep_rng([&] {
        const double x1 = width / 2 - Map::WALL_T, z1 = depth / 2 - Map::WALL_T;
        if (_off_stair(info, Vec2(0, -z1 + 1.1), {1.3f, 0.5f}))
            _solid(place_in(p, yaw, Vec3(0, 0.5, -z1 + 1.1)), {2.4f, 1, 0.9f}, Map::STONE.lightened(0.15f),
                   {0, float(yaw), 0}, P::STONE);
        // Rows start behind the stone block and stop 2 m before the front wall. For z1 = 7.3 they
        // stand at -4.1, -2.4 and so on to 4.4, six in all. Benches at half of x1 on both sides
        // leave the aisle free for the loot below.
        for (double z = -z1 + 3.2; z < z1 - 2; z += 1.7)
            for (double side : {-0.5, 0.5})
                _inner_prop(info, p, yaw, "banco_madeira", Vec3(side * x1, 0, z), kPi);
        // One chest at most: the second corner is tried only if the stairs take the first, and
        // with both taken there is none.
        for (double side : {1.0, -1.0}) {
            const double x = side * (x1 - 0.62), z = -z1 + 0.42;
            if (!_off_stair(info, Vec2(x, z), {0.6f, 0.4f})) continue;
            _chest_at(p, yaw, Vec3(x, 0.1, z), 0);
            break;
        }
        _loot_at(p, yaw, Vec3(0, 0.14, z1 - 2.2), "arma");
        _loot_at(p, yaw, Vec3(0, 0.14, -z1 + 2.4), "cura");
    });
}

void Places::_storage_inside(const BuildingResult& info, Vec3 p, double yaw, double width, double depth,
                             std::span<const std::string_view> items) {
    _keep_rng([&] {
        const double x1 = width / 2 - Map::WALL_T, z1 = depth / 2 - Map::WALL_T;
        size_t next = 0;
        for (double z = -z1 + 1.6; z < z1 - 2.2; z += 1.5)
            for (double side : {-1.0, 1.0}) {
                // Items must not be empty, as the index is taken modulo its size. The counter
                // moves on even when the stairs push an item out, so the rest keep their order:
                // three items give 0, 1, then 2, 0, then 1, 2.
                const std::string_view item = items[next++ % items.size()];
                const Vec3 size = b.prop_box(item).size();
                // Leaves 0.1 m to the wall whichever way the item's longer side points.
                const double x = side * (x1 - std::max(size.x, size.z) / 2 - 0.1);
                _inner_prop(info, p, yaw, item, Vec3(x, 0, z), side * kPi / 2);
            }
        constexpr std::string_view kinds[] = {"arma", "suporte"};
        _inner_spots(info, p, yaw, width, depth, 2, kinds);
    });
}

void Places::_mess_hall(const BuildingResult& info, Vec3 p, double yaw, double width, double depth) {
    constexpr Color steel{0.4f, 0.4f, 0.42f};
    _keep_rng([&] {
        const double x1 = width / 2 - Map::WALL_T, z1 = depth / 2 - Map::WALL_T;
        const Vec3 turn{0, float(yaw), 0};
        auto at = [&](double x, double y, double z) { return place_in(p, yaw, Vec3(x, y, z)); };
        // Tables are 3.4 long and 4.4 apart, which leaves a gap of 1 m between neighbours in a
        // row.
        for (double x = -x1 + 2.6; x < x1 - 2; x += 4.4)
            for (double z : {-0.42 * z1, 0.22 * z1}) {
                // The area checked takes in the benches, which reach 0.96 from the middle of the
                // table, so table and benches are set or left out together.
                if (!_off_stair(info, Vec2(x, z), {1.9f, 1.3f})) continue;
                _solid(at(x, 0.76, z), {3.4f, 0.07f, 0.85f}, Map::WOOD, turn, P::WOOD);
                // Legs and bench supports are drawn only; the boards above them are what goes
                // through _solid.
                for (double leg : {-1.4, 1.4})
                    b.visual_box(at(x + leg, 0.37, z), {0.08f, 0.74f, 0.7f}, steel, turn, P::METAL);
                for (double side : {-0.8, 0.8}) {
                    _solid(at(x, 0.44, z + side), {3.2f, 0.06f, 0.32f}, Map::WOOD, turn, P::WOOD);
                    b.visual_box(at(x, 0.21, z + side), {3, 0.42f, 0.06f}, steel, turn, P::METAL);
                }
            }
        // No kinds are passed, so only chests come from here; the loot is set by hand below.
        _inner_spots(info, p, yaw, width, depth, 2, {});
        const double between = (-0.42 + 0.22) / 2 * z1;
        auto loot = [&](double x, double z, std::string_view kind) {
            if (_off_stair(info, Vec2(x, z), Vec2(0.4f))) _loot_at(p, yaw, Vec3(x, 0.14, z), kind);
        };
        // Tables stand at 2.6 and 7.0 from the wall, so 4.8 is the middle of the first gap and 9.2
        // that of the second. Only the stairs are checked, so x1 must be above 4.6 for the second
        // spot to lie inside the hall.
        loot(-x1 + 4.8, between, "arma");
        loot(-x1 + 9.2, between, "suporte");
        loot(0, z1 - 1, "cura");
    });
}

// --- shapes ------------------------------------------------------------------------------------------------

// The doors stay free. Elsewhere nobody gets past the glass; bullets do.
void Places::_glass_facade(Vec3 c, Vec3 size, double yaw) {
    constexpr Color steel{0.25f, 0.27f, 0.3f};
    constexpr double kDoor = 2.6, kAside = 0.15;  // [m] high; on either side of it
    MapMaterial glass{.color = {0.16f, 0.26f, 0.34f, 0.82f}, .program = "standard"};
    glass.parameters = {{"metallic", 0.55f}, {"roughness", 0.06f}, {"specular", 0.9f}};
    glass.transparent = glass.two_sided = true;
    const int look = b.material_of(glass);
    const double height = size.y;
    MapBody& solid = grille_body(b);
    // Each side is worked out as if it were the front, in a frame turned by quarter turns. Odd
    // sides therefore swap roles: size.z is their width and size.x sets how far out they lie.
    for (int side = 0; side < 4; ++side) {
        const double angle = yaw + side * kPi / 2, width = side % 2 ? size.z : size.x;
        const double away = (side % 2 ? size.x : size.z) / 2 + 0.32;
        const Transform face{from_yaw(float(angle)), c};
        auto at = [&](double x, double y, double z) { return face(Vec3(x, y, away + z)); };
        const Vec3 turn{0, float(angle), 0};
        // Makes a pane twice: a plane that is seen, tipped upright and casting no shadow, and a
        // thin box that is not drawn and only stops movement. Both must keep the same middle and
        // size.
        auto pane = [&](double from, double to, double low, double high) {
            const Vec3 middle = at((from + to) / 2, (low + high) / 2, 0);
            b._add_part(MapForm::plane(to - from, high - low),
                        {face.basis * from_euler({kPi / 2, 0, 0}), middle}, look)
                .shadow = false;
            b.box_shape(solid, middle, Vec3(to - from, high - low, 0.04), steel, turn, P::METAL, false);
        };
        auto band = [&](double from, double to, double y) {
            b.visual_box(at((from + to) / 2, y, 0.07), Vec3(to - from, 0.22, 0.14), steel.lightened(0.1f),
                         turn, P::METAL);
        };
        const double edge = width / 2 - 0.3, top = height - 0.2;
        // The glass hangs 0.32 before the wall, so that is taken off again to look for the door in
        // the wall itself.
        const WallFace wall(b, face * Transform{Mat3(1), {0, 0, away - 0.32}}, width);
        std::optional<double> door;
        if (wall.door()) door = wall.door()->x;
        const double half = 1 + kAside;
        // A side with a door gets three panes: left, right and one from 2.6 m up. The band at the
        // ground is broken at the doorway too, and carried over it instead.
        if (door) {
            pane(-edge, *door - half, 0.2, top);
            pane(*door - half, *door + half, kDoor, top);
            pane(*door + half, edge, 0.2, top);
            band(-width / 2, *door - half, 0);
            band(*door + half, width / 2, 0);
            band(*door - half, *door + half, kDoor);
        } else {
            pane(-edge, edge, 0.2, top);
            band(-width / 2, width / 2, 0);
        }
        // Bars are spread evenly, never closer than 2 m: a width of 9 gives five bars 2.25 apart.
        // Below 2 m there is a single bar in the middle, and the test for bars > 1 avoids dividing
        // by zero.
        const int bars = trunc_i(width / 2) + 1, bands = trunc_i(height / Map::FLOOR_H) + 1;
        for (int i = 0; i < bars; ++i) {
            const double x = bars > 1 ? lerp(-width / 2, width / 2, double(i) / (bars - 1)) : 0;
            // A bar that falls within the doorway starts above it.
            const double low = door && std::abs(x - *door) < half ? kDoor : 0;
            b.visual_box(at(x, (low + height) / 2, 0.06), Vec3(0.12, height - low, 0.12), steel, turn,
                         P::METAL);
        }
        for (int i = 1; i < bands; ++i) band(-width / 2, width / 2, i * Map::FLOOR_H);
        if (!door) continue;
        for (double x : {*door - half, *door + half})
            b.visual_box(at(x, kDoor / 2, 0.06), Vec3(0.12, kDoor, 0.12), steel, turn, P::METAL);
    }
    const Vec3 top = c + Vec3(0, height, 0);
    b.box(top + Vec3(0, 0.8, 0), Vec3(size.x / 2, 1.6, size.z / 2), steel, {0, float(yaw), 0}, P::METAL);
    b.visual_cylinder(top + Vec3(0, 6, 0), 0.12, 9, {0.8f, 0.8f, 0.8f}, Vec3(0), P::by_color, 6);
    b.spots->light_spots.push_back({top + Vec3(0, 10, 0), "casa"});
}

// Adds only the part that is drawn. Use _solid_cone where something has to stop at it, or pair it
// with _cone_body.
void Places::_tronco_cone(Vec3 center, double top, double bottom, double height, Color color, Vec3 rotation,
                          P pattern, int sides) {
    b._add_part(MapForm::cylinder(top, bottom, height, sides), {from_euler(rotation), center},
                b.material_of(color, pattern, true));
}

// Adds only the solid shape, with nothing drawn; it can stand in for a part drawn in another way.
void Places::_cone_body(Vec3 center, double top, double bottom, double height, Vec3 rotation, int sides) {
    MapBody& body = b.bodies.emplace_back();
    body.at = {from_euler(rotation), center};
    body.shapes.push_back({MapForm::cylinder(top, bottom, height, sides), {}});
}
void Places::_solid_cone(Vec3 center, double top, double bottom, double height, Color color, Vec3 rotation,
                         P pattern, int sides) {
    _tronco_cone(center, top, bottom, height, color, rotation, pattern, sides);
    _cone_body(center, top, bottom, height, rotation, sides);
}

// Each span follows the ground, and all the wire is one mesh.
void Places::_fence_chain(Vec3 a, Vec3 z) {
    constexpr Color steel{0.55f, 0.57f, 0.58f}, netting{0.6f, 0.62f, 0.64f}, rail{0.78f, 0.8f, 0.8f};
    // Rounding down makes spans of 3 m or a little more: 10 m gives three of 3.33. The minimum of
    // 1 keeps the division by spans valid for a short fence.
    const int spans = std::max(trunc_i(flat_distance(a, z) / 3), 1);
    const Vec3 out = normalise(glm::cross(flat(z - a), kUp));
    MapMesh wire;
    Vec3 before{0};
    float along = 0;  // [m]
    for (int i = 0; i <= spans; ++i) {
        Vec3 at = lerp(a, z, float(i) / float(spans));
        // The ground sets the height of every post, so the heights of a and z do not matter.
        at.y = float(b.terrain_height(at));
        b.visual_box(at + Vec3(0, 1.1, 0), {0.08f, 2.2f, 0.08f}, steel, Vec3(0), P::METAL);
        if (i > 0) {
            const Vec3 way = at - before, middle = (at + before) * 0.5f, turn = to_euler(looking_along(way));
            const double length = glm::length(way);
            b.visual_box(middle + Vec3(0, 2.2, 0), Vec3(0.1, 0.1, length), rail, turn, P::METAL);
            // One undrawn box per span stops movement, named by its surface; the wire itself is a
            // drawn mesh without a body.
            b.box(middle + Vec3(0, 1.1, 0), Vec3(0.06, 2.2, length), steel, turn, P::METAL, false).surface =
                "arame";
            // Each post adds a low and a high vertex, so post i owns 2i and 2i + 1. The first span
            // gives 0, 1, 2 and 1, 3, 2. The indices are written before this post's own vertices,
            // which follow below in the same pass.
            const uint32_t p = uint32_t(2 * i);
            wire.indices.insert(wire.indices.end(), {p - 2, p - 1, p, p - 1, p + 1, p});
            // Must grow before the vertices are added, so that they get the length up to this
            // post. Measured along the slope, it keeps the netting from stretching on hills.
            along += float(length);
        }
        for (float y : {0.1f, 2.1f}) {
            wire.positions.push_back(at + Vec3(0, y, 0));
            wire.normals.push_back(out);
            wire.uv.push_back({along, y});
        }
        before = at;
    }
    b.meshes.push_back(std::move(wire));
    MapMaterial look{.color = netting, .program = "wire"};
    look.transparent = look.two_sided = true;
    // The part refers to the mesh by its index, so the mesh has to be in the list first.
    b._add_part(MapForm::mesh(int(b.meshes.size()) - 1), {}, b.material_of(look));
}

void Places::draw_on_plan(Vec3 at, double width, double depth, Color color, double yaw) {
    if (!plan) return;
    // The plan holds only upright rectangles, so a turn is shown by swapping the sides. From 30 to
    // 150 degrees the sine is at least 0.5 and they swap; at 20 degrees they stay.
    if (std::abs(exact::sin(yaw)) >= 0.5) std::swap(width, depth);
    plan->push_back({float(at.x - width / 2), float(at.z - depth / 2), float(at.x + width / 2),
                     float(at.z + depth / 2), color});
}

// Gives the yaw that looks back towards the middle, with bz deciding before bx: (2, -1) gives 0
// and (-1, 0) a quarter turn. The middle itself, (0, 0), falls through to -kPi / 2.
double Places::_face_yaw(int bx, int bz) {
    if (bz < 0) return 0;
    if (bz > 0) return kPi;
    return bx < 0 ? kPi / 2 : -kPi / 2;
}

}  // namespace game
