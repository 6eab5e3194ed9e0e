// What maps are made of, under a match's sky.
#include "game/worldkit/ladder.h"
#include "game/worldkit/scene/built_map.h"
#include "game/worldkit/zipline.h"
#include "tools/gallery/gallery.h"

GALLERY("primitives", "Boxes, walls, ramps, roads, ladders and ropes of the world builder") {
    using namespace game;
    using Map = MapBuilder;
    gallery::look_from(root, {-9, 5.5f, 15}, {2, 2, -4}, 64);
    Map b;
    // The map is tied to b before anything is built; the pieces are then given to b, and flush()
    // comes after the last of them.
    BuiltMap map(root, b);
    map.setup_environment();
    b.box({0, -0.5f, 0}, {120, 1, 120}, Map::DIRT);
    b.box({6, 4, -10}, {8, 8, 8}, Map::WALL_B);
    b.box({-8, 2.5f, -12}, {7, 5, 6}, Map::BRICK);
    b.wall_line({-14, 0, -4}, {-3, 0, -7}, 2.2, 0.4, Map::WALL_A);
    b.ramp({-1, 0, 3}, 2.5, 2, 5, Map::CONCRETE, -0.4);
    b.box({-7, 0.6f, 2}, Vec3(1.2f), Map::WOOD, {0, 0.4f, 0});
    b.box({-5.6f, 0.6f, 1.2f}, Vec3(1.2f), Map::BLUE, {0, -0.2f, 0}, Map::P::METAL);
    b.visual_cylinder({-8.8f, 0.6f, 3.4f}, 0.4, 1.2, Map::RED, Vec3(0), Map::P::PAINT, 24);
    std::vector<Vec3> way;
    // 31 points, 1.4 apart in x from -20 to 22, swing up to 2.5 to either side of z = 7.
    for (int i = 0; i <= 30; ++i)
        way.push_back({-20 + float(i) * 1.4f, 0, 7 + 2.5f * std::sin(float(i) * 0.25f)});
    b.road_strip(way, 4, Map::ASPHALT);
    map.flush();

    // As high as the large box, and set against its front face at z = -6.
    Ladder& ladder = root.add(Ladder::make(8));
    ladder.set_position({4, 0, -6});
    ladder.face_as_placed();
    // Each end is measured from a roof, at 8 and at 5, with the same allowance above both.
    root.add(Zipline::make({3.4f, 8 + Zipline::HANG + 0.25f, -7}, {-8, 5 + Zipline::HANG + 0.25f, -11}));
    root.add(Zipline::rope({10.4f - 1.4f, 8 + Zipline::ARM_H, -5.2f}, 0, {9, 8.1f, -7}));
}
