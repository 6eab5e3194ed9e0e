// Houses of the bomb arenas: those that are stretched over blocks, and the skyline behind them.
#include "standin/buildings/kit/house.h"

namespace standin {
namespace {

// Describes ten houses as data for build_house(), and models one unfinished concrete frame by
// hand. The Assets pick their house by its place in this table, so a new entry goes at the end, or
// the numbers below must change with it. Sizes include the reach on both sides: 17.58 m with a
// reach of 0.79 leaves walls 16 m long. Fields left out keep the defaults of House, such as three
// storeys and plaster.
const House kHouses[] = {
    {.file = "ind_p_v1", .size = {12, 9, 12}, .color = {0.5f, 0.46f, 0.39f}, .seed = 1601},
    {.file = "ind_p_v2o3",
     .size = {17.58f, 10, 12.08f},
     .reach = 0.79f,
     .color = {0.62f, 0.58f, 0.5f},
     .balconies = true,
     .seed = 1611},
    {.file = "ind_p_v3",
     .size = {18.32f, 11, 9.32f},
     .reach = 0.16f,
     .color = {0.66f, 0.6f, 0.48f},
     .roof = Roof::hipped,
     .shutters = true,
     .seed = 1621},
    {.file = "ind_p_v4",
     .size = {15.26f, 10, 12.26f},
     .reach = 0.63f,
     .wall = Wall::brick,
     .roof = Roof::hipped,
     .seed = 1631},
    {.file = "ind_p_v5",
     .size = {22, 9, 9},
     .wall = Wall::concrete,
     .color = {0.56f, 0.55f, 0.51f},
     .shops = true,
     .seed = 1641},
    {.file = "ind_p_v6",
     .size = {9, 12, 9},
     .storeys = 4,
     .color = {0.68f, 0.64f, 0.56f},
     .balconies = true,
     .seed = 1651},
    {.file = "ind_p_v7",
     .size = {19.54f, 10, 11.54f},
     .reach = 0.77f,
     .color = {0.66f, 0.55f, 0.42f},
     .balconies = true,
     .shutters = true,
     .shops = true,
     .seed = 1661},
    {.file = "ind_p_v2", .size = {12, 10, 10}, .color = {0.58f, 0.56f, 0.5f}, .seed = 1671, .image = 1024},
    {.file = "ind_p_tijolo",
     .size = {14, 12, 12},
     .storeys = 4,
     .wall = Wall::brick,
     .seed = 1681,
     .image = 1024},
    {.file = "predio_comercial_novo",
     .size = {18, 14, 14},
     .storeys = 4,
     .wall = Wall::concrete,
     .color = {0.6f, 0.61f, 0.6f},
     .shops = true,
     .distant = true,
     .seed = 1691,
     .image = 1024}};

// The index is not checked, so it must be below the number of entries. The house is built anew at
// each call.
Bytes make(int i) { return build_house(kHouses[i]).file(); }
// The number has to name the entry with the same file name as the path; nothing compares the two.
const Asset v1(prop("sf/ind_p_v1"), [] { return make(0); });
const Asset v2(prop("sf/ind_p_v2o3"), [] { return make(1); });
const Asset v3(prop("sf/ind_p_v3"), [] { return make(2); });
const Asset v4(prop("sf/ind_p_v4"), [] { return make(3); });
const Asset v5(prop("sf/ind_p_v5"), [] { return make(4); });
const Asset v6(prop("sf/ind_p_v6"), [] { return make(5); });
const Asset v7(prop("sf/ind_p_v7"), [] { return make(6); });
const Asset plain(prop("sf/ind_p_v2"), [] { return make(7); });
const Asset brick(prop("sf/ind_p_tijolo"), [] { return make(8); });
const Asset offices(prop("sf/predio_comercial_novo"), [] { return make(9); });

Bytes make_unfinished() {
    Thing it("predio_ghost", {16, 15, 14});
    it.wear = 0.05f;
    it.reach = 1.5f;
    int grey = it.finish(aged(concrete({0.42f, 0.4f, 0.36f}, 0.8f, 1711),
                              {.dirt = 0.4f, .splash = 0.3f, .streaks = 0.95f, .moss = 0.2f}));
    // The corner is the outer face of the corner column, 770 + 20 and 670 + 20. Four bays of 395
    // and three of 460 then span the 1580 x 1380 between the outer faces.
    int brick = it.finish(facade(Wall::brick, {0.6f, 0.57f, 0.5f}, {-790, -690}, {395, 460}, 1712)),
        iron = it.finish(rusty(0.7f, 1713));
    std::vector<Transform> slabs, columns, irons;
    // Slab tops are at 30 + 330 i. A column of 300 starts there and ends right under the next
    // slab.
    for (int i = 0; i <= 4; ++i) slabs.push_back(at({0, 15 + 330.0f * float(i), 0}));
    for (int i = 0; i < 4; ++i)
        for (int x = 0; x < 5; ++x)
            for (int z = 0; z < 4; ++z) {
                Vec3 p{-770 + 385.0f * float(x), 30 + 330.0f * float(i), -670 + 446.6f * float(z)};
                // Keeps only the rim of the 5 x 4 grid, 14 columns a storey.
                if (x % 4 == 0 || z % 3 == 0) columns.push_back(at(p));
                // Irons stand at all 20 places, from 1348, sunk 2 cm into the top slab. The
                // longest rise 153, to the 15 m of the Thing.
                if (i == 3) irons.push_back(at(p + Vec3(0, 328, 0)));
            }
    it.copies(slabs, block({}, {1600, 30, 1400}), grey, 0.5f);
    it.copies(columns, block({0, 150, 0}, {40, 300, 40}), grey);
    Solid bars;
    for (float x : {-13.0f, 13.0f})
        for (float z : {-13.0f, 13.0f}) bars.add(rod({x, 0, z}, {x * 1.3f, 140 + x, z * 1.2f}, 1.6f, 3));
    it.copies(irons, bars, iron, 0.4f);
    // Some bays are walled up already.
    std::vector<Transform> full, half;
    for (int i = 0; i < 4; ++i)
        for (int x = 0; x < 4; ++x)
            for (float s : {1.0f, -1.0f}) {
                // A fixed pattern instead of chance, so each build is the same. On the ground
                // floor x 0 gives 0 behind and 1 in front, both full; x 1 gives 3 behind, a half
                // wall, and 4 in front, left open.
                int k = (i * 5 + x * 3 + (s > 0 ? 1 : 0)) % 7;
                Transform t{from_yaw(s > 0 ? 0 : kPi),
                            {-577.5f + 385.0f * float(x), 30 + 330.0f * float(i), s * 668}};
                if (k < 2) full.push_back(t);
                if (k == 3) half.push_back(t);
            }
    // 345 is the 385 between columns less their 40, so a panel fits exactly.
    it.copies(full, block({0, 150, 0}, {345, 300, 14}), brick),
        it.copies(half, block({0, 55, 0}, {345, 110, 14}), brick);
    return it.file();
}
const Asset unfinished(prop("sf/predio_ghost"), make_unfinished);

}  // namespace
}  // namespace standin
