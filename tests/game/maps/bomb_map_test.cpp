// The arenas of bomb rounds: what their drawings say, and that soldiers can walk where they say so.
#include "game/maps/played/bomb_map.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <set>
#include <span>

#include "engine/base/log.h"
#include "engine/files/file_tree.h"
#include "engine/physics/physics.h"
#include "game/content/assets.h"
#include "game/core/settings.h"
#include "game/maps/bomb/bomb_arena.h"
#include "game/shared/bomb_rounds.h"
#include "game/worldkit/scene/built_map.h"
#include "tests/support/pack_folder.h"
#include "tests/support/temp_folder.h"

namespace game {
namespace {

// Checks the drawings that bomb arenas are made from, and then the arenas themselves. A drawing is
// a grid of characters that BombLayout turns into cells, heights and stairs; BombMap reads one
// from a file or falls back to the built-in one, and the steps in BOMB_STEPS build an arena from
// the layout. The later tests flush that into bodies, and move a soldier's body or cast rays among
// them.
BombLayout drawn(std::vector<std::string> grid) {
    BombDrawing it;
    it.grid = std::move(grid);
    return BombLayout("deserto", it);
}

TEST(BombLayout, StairsClimbAlongTheirRun) {
    const BombLayout l = drawn({"#######", "#.//h.#", "#.///u#", "#h//h.#", "#######"});
    // Two stair cells climb 1.6 m to the h beside them, 0.8 m each, so their middles lie at 0.4
    // and 1.2. The three in the row below climb to 3.2.
    EXPECT_NEAR(l.floor_h({2, 1}), 0.4, 1e-6);
    EXPECT_NEAR(l.floor_h({3, 1}), 1.2, 1e-6);
    EXPECT_NEAR(l.stair({4, 2})->high, 3.2, 1e-6);
    EXPECT_EQ(l.stair({4, 2})->up, IVec2(1, 0));
    // Column 7 is one past the end of a row of seven, and outside the grid all reads as wall.
    EXPECT_EQ(l.at({7, 1}), '#');
    // The grid is centred, so its left edge is at -3.5 * 1.5 = -5.25. A centimetre further out
    // must give column -1; cutting off the fraction would give 0.
    EXPECT_EQ(l.cell_of({-0.01f - 3.5f * 1.5f, 0, 0}), IVec2(-1, 2));
}

class BombMapTest : public testing::Test {
protected:
    Game game;
    Game::Use use{game};
    GameSettings& settings = game.root().add<GameSettings>();
    ~BombMapTest() override { Files::unmount_all(); }
};

TEST_F(BombMapTest, SitesEndBelowTheRoofs) {
    Files::mount(pack_folder());
    const BombMap map("colonia");
    const BombPlan& plan = *map.bomb_plan();
    const Vec3 a = plan.sites.at("A").center;
    // A site is 3 m high with the upper end left out, so someone on a roof at that height is not
    // in it.
    EXPECT_EQ(map.site_at(a + Vec3(0, 2.99f, 0)), "A");
    EXPECT_EQ(map.site_at(a + Vec3(0, 3, 0)), "");
    EXPECT_EQ(map.site_at(plan.spawns_t.front()), "");
    EXPECT_EQ(map.map_name, "COLONIA");
    for (const char* area : {"A", "B", "meio"}) EXPECT_FALSE(plan.holds.at(area).empty()) << area;
}

TEST_F(BombMapTest, ADrawingThatCannotBePlayedGivesWayToTheBuiltInOne) {
    // Stops right after the key of the routes. Each of the first three cases adds its own routes,
    // and the grid then closes the object.
    const char* const start = R"({"waypoints": {"a": [2, 1]}, "callouts": [], "holds": {}, "routes": )";
    const std::string grid = R"(, "grid": ["#######", "#TCAB##", "#####"]})";
    const struct {
        std::string text;
        bool played;
    } cases[] = {
        {start + std::string(R"({"A": [["a"]], "B": [["a"]]})") + grid, true},  // the short row is filled
        {start + std::string(R"({"A": [["a"]]})") + grid, false},
        {start + std::string(R"({"A": [["a"]], "B": [["nowhere"]]})") + grid, false},
        {R"({"grid": "#", "callouts": 7})", false},
        {"{", false},
        {"", false},
    };
    for (const auto& it : cases) {
        TempFolder folder;
        const std::filesystem::path path = std::filesystem::path(folder.path) / "assets/mapas_bomba";
        std::filesystem::create_directories(path);
        // The stream lives only for this statement, so the file is written out and closed before
        // the map reads it.
        std::ofstream(path / "deserto.json") << it.text;
        // Otherwise the folder of the case before would still be mounted.
        Files::unmount_all();
        Files::mount(folder.path);
        // Must exist before the map does, since a bad drawing is reported while the map is being
        // made.
        ErrorCatcher errors;
        const BombMap map("deserto");
        EXPECT_EQ(errors.lines.empty(), it.played) << it.text;
        // A height of 3 shows that the drawing from the file was taken, and the built-in row count
        // that it was not.
        EXPECT_EQ(map.layout().H, it.played ? 3 : int(BombLayout::built_in().grid.size())) << it.text;
        EXPECT_EQ(map.layout().fault(), "");
    }
}

// Walks from cell to cell with a soldier's body, among all that stands there.
class Walk {
public:
    Walk(Placed& match, const BombLayout& layout) : l(layout), body(match.add<CharacterBody>()) {
        body.set_layers(0, 1);
    }
    const BombLayout& l;
    CharacterBody& body;

    // The cell has one height but a stair slopes within it, so the body is set down higher there
    // to clear the rising side.
    Vec3 on(IVec2 c) const { return l.cell_pos(c) + Vec3(0, l.at(c) == '/' ? 0.35f : 0.12f, 0); }
    bool room(IVec2 c) const { return body.fits(on(c), 1.8f); }
    // Each try starts afresh in the middle of a cell, so one walk does not depend on where the
    // last one ended.
    bool reaches(IVec2 from, IVec2 to) {
        body.set_position(on(from));
        body.velocity = Vec3(0);
        for (int i = 0; i < 60; ++i) {
            const Vec3 way = flat(l.cell_pos(to) - body.world_position());
            // Nearness is measured flat, so the height decides whether the body is really there:
            // at the foot of a ledge it is near the cell above but more than 0.6 m too low.
            if (glm::length(way) < 0.3f) return std::abs(body.world_position().y - l.floor_h(to)) < 0.6f;
            const float fall = body.is_on_floor() && i ? 0 : body.velocity.y - 9.8f * kStep;
            body.velocity = normalise(way) * 4.0f + Vec3(0, fall, 0);
            body.move(kStep);
        }
        return false;
    }
};

// Painted where the nearest wall is bare: no door or window lies over it.
TEST_F(BombMapTest, WaysToTheSitesCanBeRead) {
    Files::mount(pack_folder());
    const BombLayout l("colonia", BombMap::read_drawing("colonia"));
    MapBuilder b(5151);
    BombArena arena(b, l, [](std::string_view model) { return Assets::is_real(model); });
    for (const BombStep& step : BOMB_STEPS) step.build(arena);
    int ways = 0;
    for (const MapText& it : b.texts) {
        // Only texts with an arrow point the way; other writing may hang where it likes.
        if (it.text.find_first_of("<>") == std::string::npos) continue;
        ++ways;
        for (Vec3 door : {Vec3(24.1f, 0, 8.2f), Vec3(9.8f, 0, 6.1f), Vec3(-25.4f, 0, -0.8f)})
            EXPECT_GT(flat_distance(it.at, door), 1.2f);
    }
    EXPECT_GE(ways, int(l.drawing.callouts.size()) / 2);
}

TEST_F(BombMapTest, ASoldierReachesEveryCell) {
    Files::mount(pack_folder());
    for (std::string_view id : BombLayout::LAYOUTS)
        for (const bool shipped : {true, false}) {
            // Every layout is walked twice, once as drawn in the pack and once with the built-in
            // drawing.
            const BombLayout l(id, shipped ? BombMap::read_drawing(id) : BombLayout::built_in());
            EXPECT_TRUE(l.unreachable().empty());
            Placed& match = game.root().add<Placed>();
            MapBuilder b(5151);
            BuiltMap built(match, b);
            BombArena arena(b, l);
            for (const BombStep& step : BOMB_STEPS) step.build(arena);
            built.flush();

            Walk walk(match, l);
            std::set<std::pair<int, int>> seen;
            std::vector<IVec2> open{l.site_cells('T').front()};
            seen.insert({open[0].x, open[0].y});
            while (!open.empty()) {
                const IVec2 c = open.back();
                open.pop_back();
                for (IVec2 d : BombLayout::NEIGHBOURS) {
                    const IVec2 to = c + d;
                    // The walk comes last because it costs the most. A cell that can't be entered
                    // from here is not marked, so another neighbour may still lead to it.
                    if (!l.walkable(to) || seen.contains({to.x, to.y}) || !walk.reaches(c, to)) continue;
                    seen.insert({to.x, to.y});
                    open.push_back(to);
                }
            }
            int cells = 0, full = 0;
            l.each_cell([&](IVec2 c) {
                if (!l.walkable(c)) return;
                ++cells;
                // Cells too full to stand in need not be reached, but they must stay under a
                // twentieth: with 400 cells, at most 19.
                if (!walk.room(c))
                    ++full;  // something stands there
                else
                    EXPECT_TRUE(seen.contains({c.x, c.y}))
                        << id << " " << shipped << " " << c.x << " " << c.y;
            });
            EXPECT_LT(full, cells / 20) << id;
            match.free();
            game.run(kStep);
        }
}

// Whoever begins a round looks toward the middle between the sites, as the mode turns fighters.
TEST_F(BombMapTest, ARoundBeginsWithNothingRightBeforeTheEyes) {
    constexpr float kFree = 2, kEye = 1.62f;  // [m]
    Files::mount(pack_folder());
    for (std::string_view id : BombLayout::LAYOUTS) {
        const BombMap map(id);
        const BombPlan& plan = *map.bomb_plan();
        const Vec3 middle = 0.5f * (plan.sites.at("A").center + plan.sites.at("B").center);
        Placed& match = game.root().add<Placed>();
        MapBuilder b(5151);
        BuiltMap built(match, b);
        BombArena arena(b, map.layout());
        for (const BombStep& step : BOMB_STEPS) step.build(arena);
        built.flush();
        for (const auto& starts : {plan.spawns_t, plan.spawns_ct}) {
            // The span below takes the first BOMB_TEAM_SIZE starts and has no defined result if
            // there are fewer.
            ASSERT_GE(starts.size(), size_t(BOMB_TEAM_SIZE));
            for (Vec3 start : std::span(starts).first(BOMB_TEAM_SIZE)) {
                const Vec3 eye = start + Vec3(0, kEye, 0);
                const float yaw = yaw_forward(middle - eye);
                for (int i = -20; i <= 20; ++i) {  // 30 degrees to both sides
                    const Vec3 way = from_yaw_forward(yaw + radians(1.5f) * float(i));
                    // The rays are level at eye height, so a low crate before a fighter's feet
                    // does not count.
                    EXPECT_FALSE(PhysicsWorld::of_current().ray(eye, eye + kFree * way))
                        << id << " " << start.x << " " << start.z << " " << i;
                }
            }
        }
        match.free();
        game.run(kStep);
    }
}

}  // namespace
}  // namespace game
