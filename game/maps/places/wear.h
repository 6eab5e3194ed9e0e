#pragma once
#include "game/worldkit/builder/map_builder.h"

namespace game {

struct PavedField {
    Vec3 middle{0};
    Vec2 size{0};     // [m]
    double lift = 0;  // [m] over its middle
    Color color;
    Pattern pattern = Pattern::CONCRETE;
};
// What years of lorries leave on a wide pavement: mended patches, tyre marks and oil. It draws nothing from the map's own
// luck.
void wear(MapBuilder& b, const PavedField& field);

}  // namespace game
