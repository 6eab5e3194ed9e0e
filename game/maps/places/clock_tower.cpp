// London's clock tower. One comes up to its balcony by rope, or from the air.
#include "game/maps/places/site.h"

namespace game {

using P = Pattern;

void Places::_ld_modelo(std::string_view name, Vec3 at, double yaw) {
    constexpr float kSeen = 1400;  // [m]
    b.scenery.push_back({.file = "assets/realistic/props/mapas/" + std::string(name) + ".glb",
                         .at = {from_yaw(float(yaw)), at},
                         .until = kSeen});
}

void Places::_big_ben(Vec3 at, double yaw) {
    constexpr double kShaft = 48, kBelfry = 14, kBalcony = 46;         // [m]
    constexpr double kArm = 2.2, kDeep = 4.6, kWide = 7, kRail = 1.1;  // [m] the rope's post; the balcony
    constexpr Color steel{0.2f, 0.21f, 0.23f};
    _ld_modelo("ld_big_ben", at, yaw);
    const Site s(*this, at, yaw);
    s.unseen(Vec3(0, kShaft / 2, 0), Vec3(9, kShaft, 9), P::STONE);
    s.unseen(Vec3(0, kShaft + kBelfry / 2, 0), Vec3(9.6, kBelfry, 9.6), P::STONE);

    // Its roof, the lantern and the spire are solid, so that players who drop onto them don't fall in.
    constexpr double kSquare = 1.41421356;  // half of a diagonal, to half of a side
    const Vec3 cornerwise(0, yaw + kTurn / 8, 0);
    _cone_body(s.at(0, 66.4, 0), 2.15 * kSquare, 4.7 * kSquare, 8.8, cornerwise, 4);
    s.unseen({0, 72.2f, 0}, {4.5f, 2.9f, 4.5f}, P::STONE);
    _cone_body(s.at(0, 77.6, 0), 0.18 * kSquare, 2.2 * kSquare, 7.9, cornerwise, 4);

    const Site deck = s.within(Vec3(6.5, kBalcony, 0));  // out along x
    deck.box(Vec3(0, -0.12, 0), Vec3(kDeep, 0.24, kWide), steel, P::METAL);
    for (double side : {-1.0, 1.0}) {
        deck.box(Vec3(0, kRail / 2, side * 3.4), Vec3(kDeep, kRail, 0.12), steel, P::METAL);
        deck.box(Vec3(2.25, kRail / 2, side * 2.1), Vec3(0.12, kRail, 2.8), steel, P::METAL);
    }
    const Vec3 tip = deck(Vec3(2.4, kArm, 0));
    b.ropes.push_back({tip, float(b.terrain_height(tip)), deck({-0.3f, 0.1f, 0})});
    deck.chest({-1.2f, 0.05f, 2.2f});
}

}  // namespace game
