#pragma once
// Footprints and tyre marks on soft ground. A scene has one ring of them, drawn at once; a new mark takes the place
// of the oldest.
#include <span>
#include <string_view>

#include "engine/physics/physics.h"

namespace game {
using namespace engine;

class GroundMarks {
public:
    static constexpr int MAX = 700;
    static constexpr float TYRE = 0, FOOT = 1;  // kinds, as the material program knows them
    static constexpr std::string_view SOFT_FOOT[] = {"terra", "areia", "neve", "lama"},
                                      SOFT_TYRE[] = {"terra", "areia", "neve", "lama", "grama"};
    static bool takes(std::span<const std::string_view> soft, std::string_view surface);

    // Beside the walker, if the ground there takes prints; grass does under snow. `side`: 1 is right, -1 is left.
    static void foot(const Body& walker, std::string_view surface, Vec3 forward, int side);
    static void tyre(const Body& vehicle, Vec3 wheel, Vec3 forward, float width, float length);  // [m]
};

}  // namespace game
