#include "game/worldkit/builder/furniture.h"

#include "game/worldkit/builder/props.h"

namespace game {

void _furnish(BuildingContext& c, int storeys) {
    for (int f = 0; f < storeys; ++f) {
        double y = f == 0 ? 0.04 : f * c.storey_height;
        c.b.room_spots.push_back(
            {c.world(0, y, 0), c.place.basis, static_cast<float>(c.width), static_cast<float>(c.depth)});
        for (const FloorRect& room : c.zones) {  // a table against the back wall
            Vec3 size = c.b.prop_box("mesinha").size();
            FloorRect rect = FloorRect::around(room.x(), room.z0 + size.z / 2 + 0.05, size.x, size.z);
            if (c.stairs.exists && c.stairs.rect.grown(1).overlaps(rect)) continue;
            prop_centered(c.b, "mesinha", c.world(rect.x(), y, rect.z()), c.yaw);
            c.furniture.push_back({f, rect});
        }
    }
}

void _room_details(BuildingContext& c, int storeys) {
    for (int f = 0; f < storeys; ++f)  // a lamp under the ceiling
        visual_part(c, Vec3(0, (f + 1) * c.storey_height - 0.35, 0), Vec3(0.4, 0.06, 0.4),
                    {0.95f, 0.94f, 0.88f}, Pattern::PAINT);
}

}  // namespace game
