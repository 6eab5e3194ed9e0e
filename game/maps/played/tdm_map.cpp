/*
 * Puts deathmatch arenas together from lists of steps. The build runs them in turn on one Arena,
 * then lays out the spawns and paints the minimap from the rectangles that the steps left in the
 * arena, which is why the minimap comes last. The warehouse uses the same build and only swaps the
 * list, the spawns and the painting. Imported arenas share start_build but have a build of their
 * own.
 */
#include "game/maps/played/tdm_map.h"

#include "engine/data/image.h"
#include "engine/tree/game.h"
#include "game/maps/played/build_steps.h"
#include "game/maps/played/imported_map.h"
#include "game/shared/water.h"

namespace game {
namespace {

constexpr int kPicture = 256;  // pixels a side

struct Plan {  // a picture of the map from above
    float half;
    Image image = Image(kPicture, kPicture);

    // From -half to half onto 0 to 256: with half 44, 0 m is pixel 128. The far edge gives 256,
    // one past the last, which fill cuts off.
    int pixel(float metres) const { return int((metres + half) / (2 * half) * kPicture); }
    void fill(int x0, int y0, int x1, int y1, Color color) {  // the last ones excluded
        for (int y = std::max(y0, 0); y < std::min(y1, kPicture); ++y)
            for (int x = std::max(x0, 0); x < std::min(x1, kPicture); ++x) image.set(x, y, color);
    }
};

MapPlace named(std::string name, float x, float z) {
    MapPlace it;
    it.name = std::move(name), it.pos = {x, 0, z};
    return it;
}

}  // namespace

std::vector<std::string_view> TdmMap::arenas() {
    std::vector<std::string_view> all(std::begin(BUILT_IN), std::end(BUILT_IN));
    // Imported arenas come after the built-in ones, and only those whose model file exists.
    const std::vector<std::string_view> imported = TdmImportado::available();
    all.insert(all.end(), imported.begin(), imported.end());
    return all;
}

TdmMap::TdmMap() : steps(VILLAGE) {
    half = 44;
    view_half = float(village::EDGE) + 6;
    map_name = "VILA";
    bases = {Vec3(0), Vec3(0)};
    pois = {named("Praca", 0, 0),         named("Mercado", 18, -18),  named("Ruinas", -18, -18),
            named("Conteineres", 18, 18), named("Casas", -18, 18),    named("Rua Leste", 27, 0),
            named("Rua Oeste", -27, 0),   named("Rua Norte", 0, -27), named("Rua Sul", 0, 27)};
}

// Asphalt and slabs in the middle, trodden earth round the houses, grass beyond the wall.
std::string_view TdmMap::ground_surface(Vec3 p) const {
    constexpr double kSidewalk = 1.6;
    // The village is the same in all four quarters, so one of them is enough to test.
    const double x = std::abs(p.x), z = std::abs(p.z);
    if (std::max(x, z) > village::EDGE + 1) return "grama";
    // The smaller distance is that to the nearer axis, so this covers both crossing streets; the
    // larger one below makes the plaza a square. The test for the wall has to come first, or the
    // streets would go on as concrete beyond it.
    const bool street = std::min(x, z) <= village::STREET_W / 2 + kSidewalk;
    return street || std::max(x, z) <= village::PLAZA / 2 ? "concreto" : "terra";
}

void TdmMap::start_build(MapBuilder& builder) {
    b = &builder;
    Water::get() = {};
}

Sequence TdmMap::build(MapBuilder& builder) {
    start_build(builder);
    Arena arena(builder);
    BuildSteps told(*this);
    for (const ArenaStep& step : steps) {
        told._step(step.share, step.text);
        // Lets the loading screen show the step's text before the step takes up the thread.
        co_await engine::frames();
        step.build(arena);
    }
    _make_spawns();
    _make_minimap(arena);
}

void TdmMap::spawn_grid(double x0, double z0, double step) {
    spawns.clear();
    // The small addition keeps the last row when adding up a fractional step ends a hair above x0.
    for (double x = -x0; x <= x0 + 1e-6; x += step)
        for (double z = -z0; z <= z0 + 1e-6; z += step) spawns.push_back(Vec3(x, 0.1, z));
    Game::current().match_rng.shuffle(spawns);
}

void TdmMap::_make_spawns() { spawn_grid(village::EDGE - 2, village::EDGE - 2, 4); }

void TdmMap::_make_minimap(const Arena& arena) {
    Plan plan{half};
    for (int y = 0; y < kPicture; ++y)
        for (int x = 0; x < kPicture; ++x) {
            auto away = [&](int pixel) {
                // Metres from the middle to the pixel's centre: with half 44, pixel 0 gives about
                // 43.83.
                return std::abs(-half + (float(pixel) + 0.5f) * 2 * half / kPicture);
            };
            const bool inside = away(x) <= 35 && away(y) <= 35;
            plan.image.set(x, y, inside ? Color{0.47f, 0.42f, 0.33f} : Color{0.27f, 0.33f, 0.2f});
        }
    // Fill leaves out the last pixel, hence the + 1: with half 44, 0 to 1 m covers pixels 128 to
    // 130, and even the thinnest rectangle shows.
    for (const MinimapRect& r : arena._mm)
        plan.fill(plan.pixel(r.x0), plan.pixel(r.z0), plan.pixel(r.x1) + 1, plan.pixel(r.z1) + 1, r.color);
    minimap_texture = make_texture("minimapa", std::move(plan.image), true, false);
}

// The base constructor has already filled in the village, so what is not set here, such as bases,
// stays as it was there.
TdmGalpao::TdmGalpao() {
    steps = WAREHOUSE;
    half = float(warehouse::HX) + 4;
    indoor = true;
    view_half = float(warehouse::HX) + 2;
    map_name = "GALPAO";
    pois = {named("Prateleiras", 0, 0), named("Escritorios", -25, 0), named("Conteineres", 22, 0),
            named("Doca Norte", 6, 18), named("Doca Sul", 6, -18)};
}

void TdmGalpao::_make_spawns() {
    spawns.clear();
    // 21 by 15 places, or 315 spawns. The z range is not symmetric: it ends at 20, not 22.
    for (int x = -30; x <= 30; x += 3)
        for (int z = -22; z <= 20; z += 3) spawns.push_back(Vec3(x, 0.1, z));
    Game::current().match_rng.shuffle(spawns);
}

void TdmGalpao::_make_minimap(const Arena& arena) {
    Plan plan{half};
    plan.fill(0, 0, kPicture, kPicture, {0.1f, 0.1f, 0.11f});
    const int x0 = plan.pixel(-32), z0 = plan.pixel(-24), x1 = plan.pixel(32), z1 = plan.pixel(24);
    plan.fill(x0, z0, x1, z1, {0.33f, 0.33f, 0.33f});
    for (const MinimapRect& r : arena._mm) {  // at least a pixel wide
        const int left = plan.pixel(r.x0), top = plan.pixel(r.z0);
        // Without the minimum, a rectangle whose two edges fall into the same pixel would vanish.
        // Wider ones do not grow by a pixel, unlike in the village.
        plan.fill(left, top, std::max(plan.pixel(r.x1), left + 1), std::max(plan.pixel(r.z1), top + 1),
                  r.color);
    }
    minimap_texture = make_texture("minimapa", std::move(plan.image), true, false);
}

}  // namespace game
