/*
 * Runs the circle of fire as a cycle of waiting and shrinking, with timer holding what is left of
 * either. Offline and on the host step() drives it: mark_next() chooses a circle, and now moves
 * from from_ to next as the timer runs down. On a client follow() stores what the host tells and
 * ease() draws now toward it. go_on() leads from the second way to the first.
 */
#include "game/battle_royale/storm.h"

#include <algorithm>

namespace game {
namespace {

Storm::Circle between(const Storm::Circle& a, const Storm::Circle& b, float t) {
    return {lerp(a.center, b.center, t), lerp(a.radius, b.radius, t)};
}

Vec3 any_direction(Rng& rng) { return from_yaw_forward(float(rng.real(0, 2 * kPi))); }

}  // namespace

Vec3 Storm::Circle::any_point(Rng& rng, float within) const {
    const Vec3 way = any_direction(rng);
    return center + way * (within * radius * float(std::sqrt(rng.real())));
}

Storm::Storm(Land land, float radius, bool resurgence)
    : now{Vec3(0), radius},
      next(now),
      timer(resurgence ? RES_FIRST_WAIT : FIRST_WAIT),
      land_(std::move(land)),
      resurgence_(resurgence),
      from_(now) {}

Vec3 Storm::edge_toward(Vec3 p) const {
    constexpr float kWithin = 6;  // [m]
    const Vec3 way = flat(p - now.center);
    // Goes 6 m inward from the edge, or half the radius if that is less, so that a small circle
    // still holds the point.
    return now.center + normalise(way) * (now.radius - std::min(kWithin, 0.5f * now.radius));
}

// Before the first mark phase is -1, which must not index the table. At normal pace, phase 0 with
// 45 of its 180 s left gives 0.75.
float Storm::shrunk() const { return clamp01(1 - timer / (PHASES[std::max(phase, 0)].shrink * pace())); }

// --- offline and on the host -------------------------------------------------------------------------------

Storm::News Storm::step(float dt, int entered, Rng& rng) {
    News news;
    timer -= dt;
    if (timer <= 0) {
        // The end of a wait starts the shrink. The end of a shrink, or of the first wait with
        // phase -1, marks a circle instead.
        if (phase >= 0 && !shrinking) {
            shrinking = news.advances = true;
            timer = PHASES[phase].shrink * pace();
        } else {
            news.closed = std::exchange(shrinking, false);
            if (news.closed) now = next;
            news.marked = mark_next(entered, rng);
        }
    }
    if (shrinking) now = between(from_, next, shrunk());
    return news;
}

bool Storm::mark_next(int entered, Rng& rng) {
    from_ = now;
    if (phase == LAST) return timer = FOREVER, false;
    const Phase& it = PHASES[++phase];
    // Fewer fighters get smaller circles: up to 50 give 0.8, 75 give 0.9 and 100 give 1, so with
    // 75 the first circle has 504 m.
    const float size = phase == LAST ? 1 : lerp(0.8f, 1.0f, clamp01(float(entered - 50) / 50));
    const float radius = it.radius * size;
    next = {pick_center(radius, it.move, rng), radius};
    timer = it.wait * pace();
    return true;
}

Vec3 Storm::within_square(Vec3 p, float limit) const {
    return {std::clamp(p.x, -limit, limit), 0, std::clamp(p.z, -limit, limit)};
}

Vec3 Storm::pick_center(float radius, float move, Rng& rng) const {
    constexpr int kTries = 12;
    const float limit = land_.half - std::max(0.35f * radius, 8.0f);
    const float shore = std::min(0.4f * radius, 60.0f), room = std::max(now.radius - radius, 0.0f);
    if (move > 0) {
        Vec3 p(0);
        for (int i = 0; i < kTries; ++i) {
            p = now.center + move * any_direction(rng);
            // A try counts if land_point() leaves it where it is. If none does, the last one is
            // used, clamped to the square.
            if (std::abs(p.x) < limit && std::abs(p.z) < limit && land_.land_point(p, shore) == p) break;
        }
        return within_square(p, limit);
    }
    Vec3 p(0);
    if (phase == 0) {
        const float x = float(rng.real(-limit, limit)), z = float(rng.real(-limit, limit));
        const Vec3 way = Vec3(x, 0, z) - now.center;
        // Draws the point in so that the new circle fits into the present one: from 1300 to 504 m
        // the room is 796 m, and a point 1000 m away keeps 0.796 of its way.
        p = now.center + way * std::min(1.0f, room / std::max(glm::length(way), 0.01f));
    } else {
        const Vec3 way = any_direction(rng);
        p = now.center + way * (0.95f * room * float(std::sqrt(rng.real())));
    }
    return flat(land_.land_point(within_square(p, limit), shore));
}

// --- on a client -------------------------------------------------------------------------------------------

Storm::News Storm::follow(const RoyaleClock& clock) {
    // Compared before the fields are overwritten, or no change would show.
    const News news{.marked = clock.phase != phase, .advances = clock.shrinking && !shrinking};
    phase = std::clamp(clock.phase, -1, LAST);
    shrinking = clock.shrinking;
    timer = clock.storm_time_left;
    next = {flat(clock.next.center), clock.next.radius};
    told_ = {flat(clock.storm.center), clock.storm.radius};
    // The first clock sets the circle at once; later ones leave the movement to ease().
    if (!std::exchange(heard_, true)) now = told_;
    return news;
}

void Storm::ease(float dt) {
    constexpr float kRate = 6;  // [1/s]
    if (!heard_) return;
    now = between(now, told_, game::ease(kRate, dt));
    timer = std::max(timer - dt, 0.0f);
}

// A new host knows only the present circle: work out where the shrinking began, so that it goes on without a jump.
void Storm::go_on() {
    heard_ = false;
    from_ = now;
    if (!shrinking) return;
    const float t = shrunk();
    constexpr float kNearlyThere = 0.98f;
    if (t >= kNearlyThere) return;
    // Solves now = from + t * (next - from) for from. With 480 m now, 400 m next and t = 0.6 it is
    // (480 - 240) / 0.4 = 600 m. Close to t = 1 the division would magnify small errors, hence the
    // return above.
    from_ = {(now.center - t * next.center) / (1 - t), (now.radius - t * next.radius) / (1 - t)};
}

}  // namespace game
