/*
 * Measures how long a bot that stands still goes without being a target. Its first step in play
 * after a respawn searches for a walled-in spot; from then on step adds the frame time to the last
 * entry of times_alone_ while no bot targets it. print sums up those entries.
 */
#include "tools/simulate/sitter.h"

#include <fmt/core.h>

#include "game/match/game_mode.h"
#include "game/shared/bodies.h"

using namespace game;

void Sitter::enter() {
    BotSoldier::enter();
    join(Group::damageable);
    set_layers(collision::world, collision::world | collision::doors);
}

void Sitter::respawn_at(Vec3 place) {
    BotSoldier::respawn_at(place);
    hidden_ = seen_ = false;
    times_alone_.push_back(0);
}

void Sitter::step(float dt) {
    const Mode& mode = Mode::current();
    if (!alive || mode.state != Mode::State::PLAYING) return;
    if (!std::exchange(hidden_, true)) hide();
    // BotSoldier::step is not called here, so the time is advanced by hand.
    time += dt;
    const bool seen = std::ranges::any_of(mode.combatants, [&](const Ref<Fighter>& one) {
        const auto* bot = dynamic_cast<const BotSoldier*>(one.get());
        return bot && bot->target() == this;
    });
    // Only the change from seen to unseen begins an entry: targeted in frames 3 to 5, it gets one
    // new 0 in frame 6.
    if (std::exchange(seen_, seen) && !seen) times_alone_.push_back(0);
    if (!seen) times_alone_.back() += dt;
}

// Of some places within a short walk, that with the most walls round it.
void Sitter::hide() {
    constexpr int kPlaces = 24, kWays = 12;
    constexpr float kAway = 25, kNear = 2;  // [m]
    const NavMesh& ways = *dynamic_cast<GameMode&>(Mode::current()).navigation.mesh();
    const Vec3 from = world_position();
    int most = -1;
    for (int i = 0; i < kPlaces; ++i) {
        const float angle = float(game().fx_rng.real(0, 2 * kPi)), away = float(game().fx_rng.real(0, kAway));
        const Vec3 place = ways.closest(from + away * from_yaw_forward(angle)).value_or(from),
                   hip = place + Vec3(0, 1, 0);
        int walls = 0;
        for (int k = 0; k < kWays; ++k)
            walls += bool(PhysicsWorld::of_current().ray(
                hip, hip + kNear * from_yaw_forward(2 * kPi * float(k) / kWays), {.mask = collision::world}));
        // Starting from -1, even a place without walls can win; of equals the first stays, and no
        // path is sought for the rest.
        if (walls <= most) continue;
        const std::vector<Vec3> way = ways.path(from, place);
        if (way.empty() || glm::distance(way.back(), place) > 0.3f) continue;  // behind a wall
        most = walls;
        // Each better place is taken at once, so the last move counts; with none reachable it
        // stays put.
        set_position(place + Vec3(0, 0.05f, 0));
    }
}

void Sitter::print() const {
    std::vector<float> times = times_alone_;
    // Drops the zeros that respawns leave too: of 0, 3, 8 and 20 s it tells 8, 20 and 3 times.
    std::erase_if(times, [](float time) { return time < 1; });
    if (times.empty()) return;
    std::ranges::sort(times);
    fmt::print("    who stood still in a corner was alone for {:.0f} s, for {:.0f} s at most, {} times\n",
               times[times.size() / 2], times.back(), times.size());
}
