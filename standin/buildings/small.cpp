// Houses for the small blocks of the old town, and those of the workers' quarter.
#include "standin/buildings/kit/house.h"

namespace standin {
namespace {

// Describes six two-storey houses as data, which build_house() turns into models when their Assets
// call make(). Entries are found by position, so their order must match the numbers at the bottom.
// None sets a reach, so the walls take up the whole size. Storeys are 3 m, which leaves whatever
// exceeds 6 m for what stands above them: 0.5 m on the first house, 3.5 m on the first workshop
// with chimneys.
const House kHouses[] = {{.file = "ind_p_p1",
                          .size = {8, 6.5f, 5},
                          .storeys = 2,
                          .color = {0.66f, 0.58f, 0.44f},
                          .shutters = true,
                          .seed = 2801,
                          .image = 1024},
                         {.file = "ind_p_p2",
                          .size = {8, 6.8f, 8},
                          .storeys = 2,
                          .color = {0.62f, 0.6f, 0.54f},
                          .shops = true,
                          .seed = 2811,
                          .image = 1024},
                         {.file = "ind_p_p3",
                          .size = {5.6f, 6.6f, 5.6f},
                          .storeys = 2,
                          .color = {0.68f, 0.53f, 0.4f},
                          .seed = 2821,
                          .image = 1024},
                         {.file = "ind_p_i1",
                          .size = {16, 9.5f, 11},
                          .storeys = 2,
                          .wall = Wall::brick,
                          .shops = true,
                          .stacks = true,
                          .seed = 2831,
                          .image = 1024},
                         {.file = "ind_p_i2",
                          .size = {9, 7, 6.5f},
                          .storeys = 2,
                          .wall = Wall::brick,
                          .color = {0.66f, 0.5f, 0.42f},
                          .shops = true,
                          .seed = 2841,
                          .image = 1024},
                         {.file = "ind_p_i3",
                          .size = {12, 8.5f, 12},
                          .storeys = 2,
                          .wall = Wall::concrete,
                          .color = {0.5f, 0.52f, 0.52f},
                          .shops = true,
                          .stacks = true,
                          .seed = 2851,
                          .image = 1024}};

// The same names stand in shells.cpp; the unnamed namespace keeps the two tables and functions
// apart. The index is not checked against the table.
Bytes make(int i) { return build_house(kHouses[i]).file(); }
const Asset narrow(prop("sf/ind_p_p1"), [] { return make(0); });
const Asset square(prop("sf/ind_p_p2"), [] { return make(1); });
const Asset tiny(prop("sf/ind_p_p3"), [] { return make(2); });
// Entries 3 and 5 are the two with stacks; their chimneys use the height above the roof, so
// lowering the size shortens them.
const Asset works(prop("sf/ind_p_i1"), [] { return make(3); });
const Asset store(prop("sf/ind_p_i2"), [] { return make(4); });
const Asset depot(prop("sf/ind_p_i3"), [] { return make(5); });

}  // namespace
}  // namespace standin
