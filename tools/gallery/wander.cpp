/*
 * Plays random bouts with the player and keeps a graph of the places it stood on, to find those
 * that nobody gets away from. A place is a cell of the map, and each remembers from which others
 * it was reached. Whenever a place turns out to have a way back, that is passed on against the
 * direction of walking to all that lead there. Each step presses keys, looks for a fall through
 * the ground and then notes the place reached. When the time is up, whatever still has no way back
 * is told in groups.
 */
#include "tools/gallery/wander.h"

#include "engine/base/log.h"
#include "game/shared/water.h"

namespace gallery {

using namespace game;

namespace {

constexpr int kBout = 300;                // steps
constexpr float kWide = 2, kHigh = 1.5f;  // [m] of a spot
constexpr float kFree = 15;               // [m] from a spot: it is no trap
constexpr double kUnder = 6;              // [m] under the ground: deeper than caves and bunkers

}  // namespace

Wander::Wander(Player& player, std::vector<Vec3> homes, std::function<double(Vec3)> ground, float seconds)
    : player_(player), ground_(std::move(ground)), left_(seconds) {
    for (Vec3 at : homes) mark_home(spot_at(at));
}

// Cells are 2 m wide and 1.5 m high, so feet at (3.1, 1.6, -0.5) are in cell (1, 1, -1). The first
// feet seen in a cell stay its position, from which later bouts begin.
int Wander::spot_at(Vec3 feet) {
    const std::array<int, 3> cell{floor_i(feet.x / kWide), floor_i(feet.y / kHigh), floor_i(feet.z / kWide)};
    const auto [found, is_new] = numbers_.try_emplace(cell, int(spots_.size()));
    if (is_new) spots_.push_back({.at = feet});
    return found->second;
}

// Follows `from` backwards. Spots that are home already are passed over, which also ends the walk
// where ways run in circles.
void Wander::mark_home(int spot) {
    std::vector<int> open{spot};
    while (!open.empty()) {
        Spot& it = spots_[size_t(open.back())];
        open.pop_back();
        if (it.home) continue;
        it.home = true;
        open.insert(open.end(), it.from.begin(), it.from.end());
    }
}

void Wander::step(float dt) {
    // Below zero the report has been given, so it is told once.
    if (left_ < 0) return;
    left_ -= dt;
    if (left_ < 0) return tell();
    // `steps_` starts at 0, so the very first step begins a bout and `now_` is a valid index
    // before it is used below.
    if (steps_ % kBout == 0 || !player_.alive) begin_bout();
    if (steps_++ % 25 == 0) press_keys();

    const Vec3 feet = player_.feet();
    if (feet.y < ground_(feet) - kUnder && !player_.swimming) {
        fallen_.push_back(spots_[size_t(now_)].at);
        return begin_bout();
    }
    if (!player_.is_on_floor() && !player_.swimming) return;
    const int here = spot_at(feet);
    if (here == now_) return;
    spots_[size_t(here)].from.push_back(now_);
    if (spots_[size_t(here)].home) mark_home(now_);
    // Getting more than 15 m away, measured flat, also frees every spot of this bout's trail that
    // lies that far behind.
    for (int it : trail_)
        if (flat_distance(spots_[size_t(it)].at, feet) > kFree) mark_home(it);
    trail_.push_back(here);
    now_ = here;
}

void Wander::begin_bout() {
    // Of a few, the one with the fewest bouts; somewhere without a way back counts as if nobody had been there.
    constexpr int kFew = 12, kEnough = 40;
    int best = -1;
    double least = kInfinity;
    for (int i = 0; i < kFew; ++i) {
        const int it = rng_.whole(0, int(spots_.size()) - 1);
        const Spot& spot = spots_[size_t(it)];
        const double high = std::max(spot.at.y - ground_(spot.at), 0.0);
        // The least worth wins. On the ground, a spot without a way back and with 3 bouts is worth
        // -97, one that is home with 2 bouts is worth 2, and each 10 m of height takes off another
        // 2. After more than 40 bouts the bonus of 100 ends, so that one deep trap does not take
        // up all the time.
        const double worth = spot.begun - (spot.home || spot.begun > kEnough ? 0 : 100) - 0.2 * high;
        if (worth < least) least = worth, best = it;
    }
    now_ = best, steps_ = 0;
    trail_ = {best};
    ++spots_[size_t(best)].begun;
    Input::of_current().release_all();
    player_.respawn_at(spots_[size_t(best)].at + Vec3(0, 0.05f, 0));
    player_.set_yaw(float(rng_.real() * 2 * double{kPi}));
}

void Wander::press_keys() {
    constexpr std::pair<const char*, double> kKeys[] = {
        {"move_forward", 0.85}, {"move_left", 0.2}, {"move_right", 0.2}, {"move_back", 0.08},
        {"jump", 0.45},         {"sprint", 0.5},    {"crouch", 0.12}};
    Input::of_current().release_all();
    for (const auto& [key, chance] : kKeys)
        if (rng_.real() < chance) Input::of_current().press(key);
    player_.turn(float(rng_.real(-1.2, 1.2)), 0);
}

void Wander::tell() const {
    constexpr int kSure = 25;   // bouts from a trap, all of which ended in it
    constexpr float kNear = 5;  // [m]
    struct Group {
        Vec3 at;
        int begun = 0, spots = 0;
    };
    std::vector<Group> traps, roofs;
    // Joins a spot to the first group whose first spot is within 5 m, or opens a new one. Bouts
    // add up over the group: three spots with 10, 9 and 8 make 27, enough to be sure of a trap.
    auto add = [&](std::vector<Group>& to, const Spot& spot) {
        auto near =
            std::ranges::find_if(to, [&](const Group& it) { return glm::distance(it.at, spot.at) < kNear; });
        if (near == to.end()) near = to.insert(to.end(), {spot.at});
        near->begun += spot.begun, ++near->spots;
    };
    int bouts = 0;
    for (const Spot& it : spots_) {
        bouts += it.begun;
        if (!it.home) add(traps, it);
        if (it.at.y > ground_(it.at) + too_high) add(roofs, it);
    }
    say("wander: {} bouts, {} spots", bouts, spots_.size());
    size_t unsure = 0;
    for (const Group& it : traps) {
        if (it.begun < kSure) {
            ++unsure;
            continue;
        }
        say("TRAP at {:.1f}, {:.1f}, {:.1f} ({:.1f} over the ground): {} bouts from {} spots", it.at.x,
            it.at.y, it.at.z, it.at.y - ground_(it.at), it.begun, it.spots);
    }
    if (unsure > 0) say("from {} more places no way back was found yet, in few tries", unsure);
    for (const Group& it : roofs)
        say("high up at {:.1f}, {:.1f}, {:.1f} ({:.1f} over the ground)", it.at.x, it.at.y, it.at.z,
            it.at.y - ground_(it.at));
    for (Vec3 it : fallen_) say("FELL through the ground from {:.1f}, {:.1f}, {:.1f}", it.x, it.y, it.z);
}

}  // namespace gallery
