// A bot's way: asked for, answered a little later, walked point by point.
#include <algorithm>

#include "engine/base/prof.h"
#include "game/bots/bot.h"
#include "game/shared/luck.h"
#include "game/shared/mode.h"

namespace game {
namespace {

constexpr float kPassed = 0.8f;  // [m] from a point of the path

}  // namespace

// Until the answer is there the bot goes on along its old path.
void Bot::_go(Vec3 to) {
    if (Mode::current().is_in_zone(feet())) to = Mode::current().keep_out_of_fire(to);
    if (walk_.asked || !Navigation::current().take_path_budget()) {
        walk_.waiting = to;
        return;
    }
    ProfScope prof("bots_caminho");
    walk_.waiting = kNowhere;
    walk_.asked = true;
    const int number = ++walk_.number;
    auto answered = [this, number, to](Navigation::Path path) {
        if (number == walk_.number) walk_.answer = {std::move(path), to, true};
    };
    Navigation::current().nav_path_async(*this, feet(), to, answered, lane_);
}

// Answers come at any moment of a turn of the loop. They count from the bot's next step on, so that a match can be
// repeated.
void Bot::take_answer() {
    if (!walk_.answer.there) return;
    const auto answer = std::exchange(walk_.answer, {});
    _path_ready(answer.path, answer.to);
}

void Bot::_path_ready(Navigation::Path path, Vec3 to) {
    walk_.asked = false;
    if (!alive || somewhere(walk_.waiting)) return;  // a newer order goes out in the next step
    walk_.path = std::move(path);
    walk_.next = 0;
    constexpr float kThere = 4;  // [m]
    const bool lost = walk_.path.empty() || glm::distance(walk_.path.back(), to) > kThere;
    if (lost && let_down(to)) return;
    if (!habits().strolls || !lost || glm::distance(feet(), to) <= kThere) return;
    walk_.path = {nav_closest(feet() + from_yaw_forward(luck(0, 2 * kPi)) * HOP)};
}

// On a roof or a rock that no way leads from, the bot goes to the edge and over it, more or less toward its goal.
bool Bot::let_down(Vec3 to) {
    constexpr float kNearer = 8, kStrides = 10;  // [m]
    constexpr int kSure = 3;                     // answers that led nowhere
    const float away = flat_distance(to, feet());
    const bool leads_on = !walk_.path.empty() && flat_distance(to, walk_.path.back()) < away - kNearer;
    if (leads_on || away < 2 * kNearer) {
        mind_.dead_ends = 0;
        return false;
    }
    if (++mind_.dead_ends <= kSure || swimming) return false;
    const float astray = std::min(0.5f * float(mind_.dead_ends - kSure - 1), kPi);
    walk_.path = {feet() + from_yaw(luck(-astray, astray)) * _flat_to(to) * kStrides};
    return true;
}

void Bot::_clear_path() {
    const int number = walk_.number + 1;  // whatever is answered now is stale
    walk_ = {};
    walk_.number = number;
}

bool Bot::_arrived() const {
    return !somewhere(walk_.waiting) && !walk_.asked && walk_.next >= walk_.path.size();
}

Vec3 Bot::_path_dir() {
    while (walk_.next < walk_.path.size() && flat_distance(walk_.path[walk_.next], feet()) < kPassed)
        ++walk_.next;
    return walk_.next < walk_.path.size() ? _flat_to(walk_.path[walk_.next]) : Vec3(0);
}

// The bot looks where its way leads, and not at each corner that it steps round.
Vec3 Bot::look_ahead() const {
    constexpr float kAhead = 3.5f;  // [m] along it
    float left = kAhead;
    Vec3 at = feet();
    for (size_t i = walk_.next; i < walk_.path.size() && left > 0; ++i) {
        const float leg = flat_distance(at, walk_.path[i]);
        at = leg > left ? lerp(at, walk_.path[i], left / leg) : walk_.path[i];
        left -= leg;
    }
    return _flat_to(at);
}

Vec3 Bot::_flat_to(Vec3 point) const {
    const Vec3 way = flat(point - feet());
    return glm::length(way) < 0.1f ? Vec3(0) : normalise(way);
}

}  // namespace game
