// What lives on the island, and the ball of its stadium.
#include "game/battle_royale/ball.h"
#include "game/battle_royale/br_mode.h"
#include "game/loot/free_floor.h"
#include "game/wildlife/bear.h"
#include "game/wildlife/wildlife.h"

namespace game {

void BRMode::add_wildlife() {
    if (plays_here()) Wildlife::create(world(), *map);  // scenery, which a server does without
    Wildlife::add_critters(world(), *map);
    for (Vec3 place : map->found.balls) {
        auto ball = make<Ball>();
        ball->set_position(place);
        world().add(std::move(ball));
    }
    if (!map->found.bear_lairs.empty()) Bear::warm();
}

// Not in the rock of its cave, nor on top of the fighter who killed it.
static Vec3 room_beside(const Bear& bear, const GameMap& map) {
    constexpr int kSides = 8;
    const FreeFloor floor(map, {});
    const auto side = [&](int i) {
        return bear.world_position() + from_yaw(float(i) * 2 * kPi / kSides) * Vec3(1.5f, 0.5f, 0);
    };
    for (int i = 0; i < kSides; ++i)
        if (const std::optional<Vec3> free = floor._chest_fits(side(i), 0)) return *free;
    return FreeFloor::_settle(side(0));
}

// Beside a dead one lies what it has guarded.
void BRMode::add_bears() {
    for (Vec3 lair : map->found.bear_lairs)
        Bear::spawn(*this, lair).died.connect(*this, [this](Bear& it) {
            if (decides()) it.hoard = put_chest({.pos = room_beside(it, *map)});
        });
}

Vec3 BRMode::off_lairs(Vec3 place) const {
    constexpr float kQuiet = Bear::AGGRO + 5;  // [m]
    for (const Bear* it : Bear::all())
        if (const Vec3 way = flat(place - it->lair); it->alive && glm::length(way) < kQuiet) {
            const Vec3 aside = place + normalise(way) * (kQuiet - glm::length(way));
            return is_safe(aside) ? aside : place;
        }
    return place;
}

}  // namespace game
