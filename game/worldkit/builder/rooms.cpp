#include "game/worldkit/builder/rooms.h"

namespace game {

double _door_u(double width) {
    int columns = std::max(1, trunc_i(width / 3));
    double column = width / columns;
    return -width / 2 + (columns / 2 + 0.5) * column;
}

void _rooms(BuildingContext& c, int storeys) {
    c.zones = {{-c.inner_x(), -c.inner_z(), c.inner_x(), c.inner_z()}};
    double door = _door_u(c.width);
    if (storeys > 0) c.blocks.push_back({0, FloorRect::around(door, c.inner_z(), 1.4, 2.4)});
}

}  // namespace game
