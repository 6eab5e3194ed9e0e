/*
 * Lists the steps that build the island, with a progress share and a caption for each, and holds
 * several of the builder's methods that they call. They work in order on one IslandBuild: the
 * ground is carved, roads, water and the bridge are laid, then come places, houses, plants and
 * small things. Later steps rely on ground heights and footprints that earlier ones left. Some
 * also draw from the builder's generator, so moving a step can change what the following ones
 * produce.
 */
#include "game/maps/island/steps.h"

#include <fmt/format.h>

#include <algorithm>

#include "game/maps/island/outback.h"
#include "game/maps/island/sea.h"
#include "game/worldkit/builder/cables.h"
#include "game/worldkit/builder/grass.h"
#include "game/worldkit/builder/terrain.h"

namespace game {
namespace {

using Map = MapBuilder;

// What is built where depends on a place's number in pois, so at least six are needed, in this
// order.
void build_classic_places(IslandBuild& v) {
    for (int team = 0; team < std::ssize(v.m.bases); ++team) v.base(team);
    const auto& at = v.m.pois;
    v._vila(at[0].pos), v._fazenda(at[1].pos), v._fabrica(at[2].pos);
    v._ruinas(at[3].pos), v._posto(at[4].pos), v._deposito(at[5].pos);
}

}  // namespace

std::vector<IslandStep> island_steps(const Island& island) {
    std::vector<IslandStep> steps{
        {0.04f, "Esculpindo o vale", [](IslandBuild& v) { v.carve(); }},
        {0.22f, "Abrindo estradas e o rio",
         [](IslandBuild& v) {
             v.strips(), v.bridges(), v.sidewalks();
             v.river_water(), v._sea(), sea_bridge(v, v.m);
         }},
        {0.3f, "Construindo bases e vilas", build_classic_places},
    };
    const size_t count = island.extra_pois.size();
    // Shares go up evenly from 0.4: five places give 0.4, 0.45 and so on to 0.6. A step keeps the
    // number i and looks the place up when it runs, so extra_pois must keep its order until then.
    for (size_t i = 0; i < count; ++i)
        steps.push_back({0.4f + 0.25f * float(i) / float(count),
                         fmt::format("Construindo: {}", island.extra_pois[i].name), [i](IslandBuild& v) {
                             const MapPlace& place = v.m.extra_pois[i];
                             v.places.build(place.kind, place.pos, place.r);
                         }});
    steps.push_back({0.64f, "Construindo casinhas e bunkers", [](IslandBuild& v) {
                         _houses(v, v.places);
                         // These were picked in carve, before there was ground.
                         for (const Bunker& it : v.m.bunkers) _bunker(v.b, it);
                         if (v.m.has_mask()) _road_shelters(v);
                         wires(v.b);
                     }});
    steps.push_back({0.66f, "Plantando as florestas", [](IslandBuild& v) { v.forests(); }});
    steps.push_back({0.76f, "Espalhando pedras, troncos e grama", [](IslandBuild& v) {
                         v._burn_details(), v._scatter(), v._samambaias(), v._tea_trees();
                         v._road_props();
                         const Traffic traffic = _bus_network(v);
                         // This sets the whole of counted, so the ropes have to be written after
                         // it.
                         v.counted = {traffic.buses, traffic.stops, traffic.stations};
                         _decor_pacote2(v, v.m);
                         v.counted.ropes = _zip_towers(v.b);
                         // london_grass leaves out footprints, so it comes after the things that
                         // mark them.
                         v.grass(), v.london_grass();
                     }});
    return steps;
}

// Bunkers are picked before terrain asks m._height_at for the ground, since their pits are part of
// it.
void IslandBuild::carve() {
    _pick_burn_zones();
    _pick_bunkers(b, m);
    room.changed();
    terrain(
        b, m.ground, ground_step, m.wall + 4, [&](Vec3 p) { return m._height_at(p); },
        [&](Vec3 p, Vec3 normal) { return m._terrain_tint(p, normal); });
    // Four walls, from 30 m below zero to 90 m above. They are 2 m longer at either end, so the
    // corners close.
    for (double side : {-m.wall, m.wall}) {
        b.invisible_wall(Vec3(side, 30, 0), Vec3(1, 120, 2 * m.wall + 4));
        b.invisible_wall(Vec3(0, 30, side), Vec3(2 * m.wall + 4, 120, 1));
    }
}

// The ground rises toward the coast, and the roads lie on it. Under bridges there are none, and dirt ends at the asphalt.
void IslandBuild::strips() {
    constexpr double kPiece = 2;  // [m]
    // lifts[i] belongs to road i; both lists must have the same order.
    const std::vector<double> lifts = m.roads._road_lifts();
    for (size_t i = 0; i < lifts.size(); ++i) {
        const RoadLine& line = m.roads.road_lines()[i];
        const size_t first = b.parts.size();
        std::vector<Vec3> points;
        auto lay = [&] {
            b.road_strip(points, line.w, line.asphalt ? Map::ASPHALT : Map::DIRT, lifts[i]);
            points.clear();
        };
        auto at = [&](double s) { return Roads::line_sample(line, s).point; };
        // Tells where no road is laid: from 3 m short of the coast outward, in deep enough swamp,
        // within the river's banks, and for dirt where it lies more than 0.1 m inside asphalt.
        auto is_bare = [&](Vec3 p) {
            constexpr double kOver = 0.1;  // [m]
            return m.coast_dist(p) > -3 || m.swamp_at(p) > 0.3 ||
                   m.river.river_dist(p) < m.river.river_bank ||
                   (!line.asphalt && m.roads.road_dist(p, int(i), true) < -kOver);
        };
        // A road of 31.5 m gets 16 pieces of about 1.97 m, and a very short one still gets one.
        const int pieces = std::max(round_i(line.len / kPiece), 1);
        bool was_bare = is_bare(at(0));
        for (int k = 0; k <= pieces; ++k) {
            const double s = line.len * double(k) / pieces;
            const bool bare = is_bare(at(s));
            if (bare != was_bare) {  // where exactly
                // Five halvings narrow a piece of 2 m down to about 6 cm. before keeps the old
                // state and after the new one.
                double before = s - double(line.len) / pieces, after = s;
                for (int halving = 0; halving < 5; ++halving) {
                    const double middle = (before + after) / 2;
                    (is_bare(at(middle)) == was_bare ? before : after) = middle;
                }
                // Takes the end that still has road, so the strip does not reach into the bare
                // part. It has to be added before lay closes the strip.
                points.push_back(at(bare ? before : after));
            }
            was_bare = bare;
            if (bare)
                lay();
            else
                points.push_back(at(s));
        }
        lay();
        // Drapes this road's new parts over the ground, point by point. The height is written to
        // the local y, so it fits as long as a part is neither raised nor tilted.
        for (size_t part = first; part < b.parts.size(); ++part) {
            const Transform& at = b.parts[part].at;
            for (Vec3& p : b.meshes[size_t(b.parts[part].form.number)].positions)
                p.y = float(b.terrain_height(at(p)));
        }
    }
}

void IslandBuild::river_water() {
    const std::vector<Vec3>& points = m.river.river();
    if (points.empty()) return;
    const auto bay = std::ranges::find_if(points, [&](Vec3 p) { return m.sea_dist(p) < m.sea_outer + 10; });
    // With the bay at point 12 this is 14. If no point comes near the sea, it is the number of
    // points plus two, which is more than there are.
    const size_t covered = size_t(bay - points.begin()) + 2;
    _water(covered), _river_plants(covered);
}

void IslandBuild::london_grass() {
    constexpr double kRound = 40, kTufts = 2.2;  // [m] beyond its shore; a square metre
    // Has to come before grass_area, because ok asks the paving.
    places.paving._london_paved_bake();
    const double approach = 62;  // [m] from its middle: the road to the bridge begins
    const Vec3 from = m.island_c + m.bridge_dir() * float(approach),
               to = m.island_c + m.bridge_dir() * float(m.bridge.start);
    auto ok = [&](Vec3 p) {
        // Metres of land behind the sand: a coast_dist of -30 with a beach of 12 m leaves 18.
        const double shore = m.has_mask() ? -m.coast_dist(p) - m.beach_width(p)
                                          : m.island_r - m.island_dist(p) - m.island_sand(p);
        // A drawn coast need not be round, so the circle reaches past island_r and shore does the
        // finer cutting.
        return shore >= 1 && flat_distance(p, m.island_c) <= m.island_r + kRound && !b.in_footprint(p) &&
               m.roads.road_dist(p) >= 1 &&
               nearest_on_segment(p, from, to).distance >= m.bridge.width / 2 + 1 && !places.paving.holds(p);
    };
    grass_area(b, m.island_c, m.island_r + kRound, ok, kTufts, MapGrass::Kind::london);
}

void IslandBuild::_sea() {
    constexpr float kBehind = 42;  // [m] of the beach behind the edge of the bay
    // Pushed first, as the part below refers to the mesh by its number, the last in the list.
    b.meshes.push_back(sea_of(m));
    MapMaterial water{.program = "water"};
    water.parameters = {{"sea", 1.0f}};
    water.transparent = true;
    b._add_part(MapForm::mesh(int(b.meshes.size()) - 1), {}, b.material_of(water)).shadow = false;

    const float angle = ground_angle(m.beach_c - m.island_c);
    // Four numbers share one colour: x and z of London's middle, the direction of the beach from
    // there, and its arc.
    b.values.push_back({"beach_zone", Color{m.island_c.x, m.island_c.z, angle, float(Island::BEACH_ARC)}});
    b.values.push_back({"beach_r", float(m.sea_outer) + kBehind});
}

}  // namespace game
