/*
 * Runs a row of checks over the records of a map and gathers what they find as texts with places.
 * Most checks put a test box where a player, a chest or a model would be and ask the blocks nearby
 * how deep they reach into it; others compare points with the terrain or with the houses. The
 * faults of doors, windows and lamps are appended at the end.
 */
#include "tools/worlds/faults.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "tools/worlds/blocks.h"
#include "tools/worlds/hanging.h"

using namespace game;

namespace {

// The builder is held by reference and must outlive the search. The blocks are made once from it,
// so records added later would be missing in them.
class Search {
public:
    explicit Search(const MapBuilder& builder) : b(builder), blocks_(builder) {}

    std::vector<Fault> all() {
        find_hanging(b, blocks_, found_);
        for (size_t i = blocks_.walls_end(); i < blocks_.things_end(); ++i) look_at(i);
        for (const NavLink& it : b.nav_links) look_through(it);
        for (const BuiltHouse& it : b.built) look_at_floor(it);
        for (const ChestSpot& it : b.spots->chest_spots) look_at_chest(it);
        for (const MapPart& it : b.parts) look_into(it);
        look_for_cables();
        // The list is moved out, so all() is good for one call on each Search.
        return std::move(found_);
    }

private:
    void tell(std::string what, Vec3 at) { found_.push_back({std::move(what), at}); }

    void look_at(size_t number) {
        constexpr double kDeep = 0.3;  // [m]
        const Block& it = blocks_[number];
        if (!it.solid || it.hollow) return;
        const double smallest = 2 * double(std::min({it.half.x, it.half.y, it.half.z}));
        // Walls and models count here, but not what is only seen, since that mostly repeats solid
        // forms.
        const Block* in = blocks_.any_near(it.at.origin, it.radius(), [&](size_t i, const Block& other) {
            if (i >= blocks_.things_end() || !other.solid || other.hollow || i == number) return false;
            // Two models would find each other; the one with the lower number tells it.
            if (!blocks_.is_wall(i) && i < number) return false;  // told from the other one
            const double size = 2 * double(std::min({other.half.x, other.half.y, other.half.z}));
            const double deep = depth(it, other);
            // Both limits must be passed. Of two models that are 1 m and 2 m at their thinnest,
            // the overlap has to exceed 0.45 m; with a wall of 0.2 m the share is only 0.09 m, and
            // the 0.3 m decide.
            return deep > kDeep && deep > 0.45 * std::min(smallest, size);
        });
        if (in)
            tell(std::string(it.name) + " stands in " +
                     (in->grows          ? std::string("a tree")
                      : in->name.empty() ? std::string("a wall")
                                         : std::string(in->name)),
                 it.at.origin);
    }

    // Somebody has to fit through each doorway.
    void look_through(const NavLink& link) {
        constexpr float kLongest = 4, kFoot = 0.45f, kHead = 1.6f, kWide = 0.22f;  // [m]
        // Long or steep links are no doorways and are left out.
        if (flat_distance(link.from, link.to) > kLongest || std::abs(link.from.y - link.to.y) > 1.2f) return;
        for (float share : {0.0f, 0.25f, 0.5f, 0.75f, 1.0f}) {
            Vec3 feet = lerp(link.from, link.to, share);
            // The feet stay at the height of the higher end, so that the step up to it does not
            // count as something in the way.
            feet.y = std::max(link.from.y, link.to.y);
            // The box spans 0.45 m to 1.6 m above the feet and is 0.44 m wide; a low sill passes
            // beneath it.
            const Block body{.at = {Mat3(1), feet + Vec3(0, (kFoot + kHead) / 2, 0)},
                             .half = {kWide, (kHead - kFoot) / 2, kWide}};
            const Block* in = blocks_.any_near(feet, 1, [&](size_t i, const Block& other) {
                return i < blocks_.things_end() && other.solid && !other.hollow && depth(body, other) > 0.02;
            });
            if (!in) continue;
            // The first blocked point ends the check, so a link is told once at most.
            return tell("a doorway is blocked by " +
                            (in->name.empty() ? std::string("a wall") : std::string(in->name)),
                        feet);
        }
    }

    void look_at_floor(const BuiltHouse& house) {
        constexpr double kOver = 0.045;  // [m] or it covers the floor
        // Seven by seven points, as shares of the house's size from its middle. In a house 10 m
        // wide the outermost lie 4.5 m out, half a metre inside its edge. The limit of 0.46 leaves
        // room for the rounding of the added steps.
        for (float x = -0.45f; x < 0.46f; x += 0.15f)
            for (float z = -0.45f; z < 0.46f; z += 0.15f) {
                const Vec3 p = house.base + from_yaw(house.yaw) * (house.size * Vec3(x, 0, z));
                if (b.terrain_height(p) > house.base.y + kOver)
                    return tell("the ground rises into a house", p);
            }
    }

    void look_at_chest(const ChestSpot& chest) {
        constexpr double kHangs = 0.45;  // [m]
        // Reaches from 0.3 m to 0.6 m above the chest's position, so what it stands on does not
        // count as something it stands in.
        const Block box{.at = {from_yaw(chest.yaw), chest.pos + Vec3(0, 0.45f, 0)},
                        .half = {0.3f, 0.15f, 0.2f}};
        // The column from the chest's position down to 0.45 m beneath it.
        const Block below{.at = {Mat3(1), chest.pos - Vec3(0, float(kHangs) / 2, 0)},
                          .half = {0.2f, float(kHangs) / 2, 0.2f}};
        const Block* in = blocks_.any_near(chest.pos, 1, [&](size_t i, const Block& other) {
            return i < blocks_.things_end() && other.solid && !other.hollow && depth(box, other) > 0.1;
        });
        if (in)
            tell("a chest stands in " + (in->name.empty() ? std::string("a wall") : std::string(in->name)),
                 chest.pos);
        if (chest.pos.y < b.terrain_height(chest.pos) - 0.4) tell("a chest is under the ground", chest.pos);
        // Ground above the chest also counts as held, so a buried one is not told to hang as well.
        // Hollow models may carry a chest, though they were passed over as something it stands in.
        const bool held = chest.pos.y - b.terrain_height(chest.pos) < kHangs ||
                          blocks_.any_near(chest.pos, 1, [&](size_t i, const Block& other) {
                              return i < blocks_.things_end() && other.solid && depth(below, other) > 0;
                          });
        if (!held) tell("a chest hangs in the air", chest.pos);
    }

    // From inside of it one sees out, but nobody sees in.
    void look_into(const MapPart& part) {
        constexpr float kLeastWide = 0.9f, kLeastHigh = 1.3f, kFoot = 0.3f, kHead = 1.2f, kBody = 0.25f,
                        kStep = 0.5f;  // [m]
        const MapMaterial& look = b.materials[size_t(part.material)];
        if (look.transparent || part.form.kind == MapForm::Kind::mesh) return;
        const Vec3 half = half_of(part.form);
        // A form that is thinner than this on any axis cannot hide a body.
        if (2 * std::min({half.x, half.y, half.z}) < kLeastWide) return;
        // Tells whether something solid is in a column 0.5 m wide, between two heights above the
        // feet. Hollow models count too.
        auto solid = [&](Vec3 feet, float from, float to) {
            const Block body{.at = {Mat3(1), feet + Vec3(0, (from + to) / 2, 0)},
                             .half = {kBody, (to - from) / 2, kBody}};
            return blocks_.any_near(feet, 1, [&](size_t i, const Block& other) {
                return i < blocks_.things_end() && other.solid && depth(body, other) > 0;
            }) != nullptr;
        };
        for (float x : {0.0f, -0.6f, 0.6f})
            for (float z : {0.0f, -0.6f, 0.6f}) {
                const float top = part.at(half * Vec3(x, 1, z)).y;
                // Climbs from the bottom in steps of 0.5 m while 1.3 m still fit below the top: in
                // an upright form 3 m high it tries 0, 0.5, 1 and 1.5 m.
                for (float up = 0; up + kLeastHigh < 2 * half.y; up += kStep) {
                    const Vec3 feet = part.at(half * Vec3(x, -1, z) + Vec3(0, up, 0));
                    const double over = feet.y - b.terrain_height(feet);
                    if (over < -0.1 || feet.y + kLeastHigh > top) continue;
                    // Two things make a hiding place: a footing, which is the ground or something
                    // solid within 0.5 m below, and free room from 0.3 m to 1.2 m above the feet.
                    if ((over < kStep || solid(feet, -kStep, 0)) && !solid(feet, kFoot, kHead))
                        return tell("one can hide in what looks solid", feet);
                }
            }
    }

    // Each house through which something thin and long runs, other than a rod that hangs in it.
    void look_for_cables() {
        constexpr float kThin = 0.028f, kLong = 0.8f, kOffWalls = 0.2f, kLow = 0.3f;  // [m]
        SegmentGrid houses(16);
        for (int i = 0; i < std::ssize(b.built); ++i) {
            const BuiltHouse& it = b.built[size_t(i)];
            houses.add(i, it.base, it.base, std::max(it.size.x, it.size.z));
        }
        // Houses already told, by number; a wire has many triangles and would otherwise repeat the
        // same fault.
        std::set<int> told;
        auto look = [&](Vec3 p) {
            for (int i : houses.near(p)) {
                const BuiltHouse& it = b.built[size_t(i)];
                // The transpose undoes the turn of the house, so the limits can be taken along its
                // own sides.
                const Vec3 local = glm::transpose(from_yaw(it.yaw)) * (p - it.base);
                // The insert comes last, so a house is only marked once the point really lies
                // inside, clear of walls, floor and roof.
                if (local.y > kLow && local.y < it.size.y - kLow &&
                    std::abs(local.x) < it.size.x / 2 - kOffWalls &&
                    std::abs(local.z) < it.size.z / 2 - kOffWalls && told.insert(i).second)
                    tell("a cable runs through a house", p);
            }
        };
        for (const MapPart& part : b.parts) {
            if (part.form.kind == MapForm::Kind::box) {
                const Vec3 size = part.form.size;
                // Only boxes whose length runs along their own z are asked, and only at their
                // middle.
                if (size.x < kThin && size.y < kThin && size.z > kLong) look(part.at.origin);
            }
            if (part.form.kind != MapForm::Kind::mesh) continue;
            const MapMesh& mesh = b.meshes[size_t(part.form.number)];
            // The middle of each triangle stands for it.
            for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3)
                look(part.at((mesh.positions[mesh.indices[i]] + mesh.positions[mesh.indices[i + 1]] +
                              mesh.positions[mesh.indices[i + 2]]) /
                             3.0f));
        }
    }

    const MapBuilder& b;
    const Blocks blocks_;
    std::vector<Fault> found_;
};

}  // namespace

std::vector<Fault> map_faults(const MapBuilder& b) {
    std::vector<Fault> all = Search(b).all();
    for (Fault& it : front_faults(b)) all.push_back(std::move(it));
    return all;
}
