// London behind its bridge: dirt streets between slate roofs, a clock tower that one sees from the mainland, and a long
// pier. All of it stands at points of the world.
#include "game/maps/places/cargo.h"
#include "game/maps/places/london.h"
#include "game/maps/places/site.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;
using Street = std::vector<Vec3>;

const Street LD_RUAS[] = {{{619, 0, -604},
                           {648, 0, -615},
                           {676, 0, -617},
                           {692, 0, -615},
                           {718, 0, -604},
                           {744, 0, -607},
                           {770, 0, -617}},
                          {{692, 0, -615}, {687, 0, -638}, {682, 0, -664}, {681, 0, -670}},
                          {{681, 0, -670},
                           {675, 0, -679},
                           {659, 0, -692},
                           {636, 0, -699},
                           {607, 0, -703},
                           {590, 0, -697},
                           {589, 0, -674},
                           {598, 0, -657},
                           {628, 0, -660},
                           {640, 0, -651}},
                          {{681, 0, -670}, {696, 0, -670}, {732, 0, -673}, {758, 0, -674}},
                          {{770, 0, -617}, {774, 0, -627}, {768, 0, -658}, {758, 0, -674}, {763, 0, -695},
                           {784, 0, -718}, {794, 0, -744}, {792, 0, -760}, {797, 0, -775}, {787, 0, -799},
                           {771, 0, -822}, {748, 0, -825}, {732, 0, -804}, {719, 0, -783}, {696, 0, -778},
                           {680, 0, -752}, {672, 0, -740}, {664, 0, -721}, {667, 0, -705}, {675, 0, -679}},
                          {{619, 0, -604},
                           {617, 0, -581},
                           {622, 0, -563},
                           {645, 0, -557},
                           {666, 0, -573},
                           {671, 0, -591},
                           {692, 0, -604}}};
constexpr Vec3 LD_BIG_BEN{712, 0, -697}, LD_PIER[] = {{634, 0, -492}, {570, 0, -388}};
constexpr Color kWalls[] = {{0.62f, 0.36f, 0.28f},
                            {0.78f, 0.74f, 0.66f},
                            {0.55f, 0.32f, 0.26f},
                            {0.72f, 0.7f, 0.66f},
                            {0.66f, 0.6f, 0.52f}},
                kSlates{0.42f, 0.44f, 0.47f};

// By quarter turns from yaw0, so that its front looks at the nearest street.
double _ld_frente(Vec3 p, double yaw0, const std::vector<Street>& streets) {
    Vec3 nearest(0);
    double least = kInfinity;
    for (const Street& street : streets)
        for (size_t i = 1; i < street.size(); ++i) {
            const Vec3 way = street[i] - street[i - 1];
            const float t = glm::clamp(glm::dot(p - street[i - 1], way) / glm::dot(way, way), 0.0f, 1.0f);
            const Vec3 at = street[i - 1] + way * t;
            const double away = flat_distance(at, p);
            if (away < least) least = away, nearest = at;
        }
    const float want = yaw_front(nearest - p);
    double best = yaw0, off = kInfinity;
    for (int k = 0; k < 4; ++k) {
        const double yaw = yaw0 + k * kTurn / 4, turn = std::abs(angle_difference(float(yaw), want));
        if (turn < off - 1e-5) off = turn, best = yaw;
    }
    return best;
}

void lay_street(Map& b, const Street& street, double height) {
    constexpr double kWide = 5, kClear = 3.5;  // [m] nothing grows this near to its middle
    const Street points = Roads::_smooth_road(street);
    b.road_strip(points, kWide, Map::DIRT, height);
    for (size_t i = 1; i < points.size(); ++i) {
        const Vec3 way = points[i] - points[i - 1], reach(kClear, 0, glm::length(way) / 2 + 1);
        b._mark_footprint((points[i] + points[i - 1]) * 0.5f, from_yaw(yaw_front(way)), -reach, reach);
    }
}

void build_house(const Site& s, int i, const std::vector<Street>& streets) {
    constexpr float kHall = 30, kHallHigh = 4.4f;  // [m] longer ones are halls, of one storey
    const LondonLot& lot = LD_CASAS[i];
    const Vec3 p(lot.at.x, 0, lot.at.y);
    const Site at = s.on(p.x, p.z, _ld_frente(p, lot.yaw, streets));
    if (std::max(lot.size.x, lot.size.y) >= kHall) {
        const SiteHouse hall =
            at.house(Vec3(0), {lot.size.x, kHallHigh, lot.size.y}, {0.6f, 0.6f, 0.6f}, 0, P::METAL,
                     {.pitched = true,
                      .roof_color = kSlates,
                      .roof_pat = P::SLATE,
                      .sem_moveis = true,
                      .finish = BuildingFinish::steel});
        hall.stock(4, {"arma", "suporte", "cura", "arma", "suporte", "cura"});
        return store_cargo(hall);
    }
    at.house(Vec3(0), Vec3(lot.size.x, Places::FLOOR(2), lot.size.y), kWalls[i % 5], 0,
             i % 2 ? P::PLASTER : P::BRICK, {.pitched = true, .roof_color = kSlates, .roof_pat = P::SLATE});
}

// Over the sea it lies level; over the beach it follows the ground, and a ramp leads up to it.
void build_pier(const Site& s) {
    constexpr double kOver = 0.9, kSection = 6, kWide = 4, kThick = 0.25;  // [m]
    const Color planks = Map::WOOD.darkened(0.2f);
    const Vec3 way = LD_PIER[1] - LD_PIER[0], right = normalise(glm::cross(way, kUp));
    const int sections = trunc_i(glm::length(way) / kSection);
    auto joint = [&](int k) {
        const Vec3 p = LD_PIER[0] + way * (float(k) / float(sections));
        return Vec3(p.x, std::max(s.b.terrain_height(p), River::WATER_Y) + kOver, p.z);
    };
    for (int k = 0; k < sections; ++k) {
        const Vec3 from = joint(k), to = joint(k + 1), middle = (from + to) * 0.5f;
        s.beam(from, to, Vec2(kWide, kThick), planks, P::WOOD, true);
        for (float side : {-1.8f, 1.8f})
            s.seen(middle + right * side - Vec3(0, 1.5f, 0), {0.3f, 3, 0.3f}, Map::WOOD.darkened(0.4f),
                   P::WOOD);
    }
    Vec3 foot = LD_PIER[0] - normalise(way) * 2.4f;
    foot.y = float(s.b.terrain_height(foot) - 0.1);
    s.beam(foot, joint(0), Vec2(kWide, kThick), planks, P::WOOD, true);

    s.chest(joint(sections) + Vec3(0, 0.2f, 0), yaw_front(way));
}

}  // namespace

void Places::londres_foto(Vec3) {
    constexpr double kStreet = 1.06;  // [m] over the quarter's level ground
    const LondonIsle isle = m.london();
    const Site s(*this, Vec3(0));
    std::vector<Street> streets{{flat(isle.landing), {605, 0, -592}, {619, 0, -604}}};
    streets.insert(streets.end(), std::begin(LD_RUAS), std::end(LD_RUAS));
    for (size_t i = 0; i < streets.size(); ++i) lay_street(b, streets[i], kStreet + 0.004 * double(i));
    for (int i = 0; i < int(std::size(LD_CASAS)); ++i) build_house(s, i, streets);

    const auto [at, size, yaw] = LD_RUINA;
    s.on(at.x, at.y, yaw)
        .house(Vec3(0), Vec3(size.x, FLOOR(2), size.y), {0.55f, 0.52f, 0.48f}, 0, P::STONE,
               {.damage = 0.8, .pitched = false});
    const Site tower = s.on(LD_BIG_BEN.x, LD_BIG_BEN.z);
    _big_ben(tower.center, yaw_front(isle.way));
    tower.footprint(-8, -8, 8, 8);
    build_pier(s);
    s.sign("LONDRES", isle.landing - isle.way * 10.0f + Vec3(0, 5.5f, 0), 2);
}

}  // namespace game
