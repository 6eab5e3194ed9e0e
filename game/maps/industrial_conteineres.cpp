#include "game/maps/industrial_conteineres.h"

#include <array>

namespace game {
namespace {

using Row = IndustrialConteineres::Row;
constexpr float kLength = 4, kSide = 1.501f, kAcross = 1.5709f;

struct Stacks {  // of the same height, side by side
    float x, y, z, yaw;
    int high;
    int count = 1;
    float dx = 0, dz = 0;  // from one to the next
};
constexpr Stacks STACKS[] = {
    // In the street north of the boiler house; the first carries the single one of LIST.
    {32.097f, -0.198f, -24.09f, 0, 1},
    {30.2f, -0.2f, -23.1f, 0.04f, 1},
    // The yard in the south-west: lanes that bend, and stacks to look over.
    {-1.6f, -0.2f, 7.4f, kAcross, 2},
    {3.6f, -0.2f, 7.4f, kAcross, 1},
    {-2.4f, -0.2f, 13, 0, 2},
    {1.6f, -0.2f, 17.8f, -kAcross, 2},
    {6.8f, -0.2f, 20.2f, 3.1118f, 1},
    {12.8f, -0.2f, 9, 0, 2},
    {17.2f, -0.2f, 10.6f, kAcross, 1},
    {14.4f, -0.2f, 21, -kAcross, 2},
    {20.4f, -0.2f, 20.2f, -3.066f, 1},
    {2.4f, -0.2f, 25, kAcross, 1},
    // Depots beyond the walls.
    {-91.746f, -0.261f, -78.819f, 0, 3, 10, 1.65f},
    {-62, -0.42f, 10, kAcross, 2, 8, 0, 1.7f},
    {8, -0.261f, -62, -3.1414f, 3, 12, 1.65f},
    {95.914f, -0.261f, -20, -kAcross, 3, 6, 0, 1.7f},
    {20, -0.2f, 52.571f, 0, 2, 12, 1.65f},
    {-40, -0.2f, -40, kAcross, 1, 13, 0, 1.7f},
};

constexpr auto kRows = [] {
    std::array<Row, 156> rows{};
    rows[0] = {-87.658f, -0.18f, -4.948f, -kAcross, kLength, 1.5f, 1.5f};
    rows[1] = {32.097f, 1.303f, -24.09f, -0.0001f, kLength, 1.5f, 1.5f};
    size_t next = 2;
    for (const Stacks& it : STACKS)
        for (int i = 0; i < it.count; ++i)
            for (int level = 0; level < it.high; ++level)
                rows[next++] = {it.x + float(i) * it.dx,
                                it.y + float(level) * kSide,
                                it.z + float(i) * it.dz,
                                it.yaw,
                                kLength,
                                kSide,
                                1.5f};
    if (next != rows.size()) throw "the table has another length";
    return rows;
}();

}  // namespace

const std::span<const Row> IndustrialConteineres::LIST = kRows;

}  // namespace game
