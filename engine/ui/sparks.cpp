/*
 * Paints particles without storing any. For each spark the clock gives the number of its current
 * life, which seeds the random numbers for its place, way and size, so the same clock gives the
 * same picture.
 */
#include "engine/ui/sparks.h"

#include <cmath>

#include "engine/base/rng.h"

namespace engine {
namespace {

// The stops have to be in rising order and not empty. Past the two returns a.at < at <= b.at, so
// the division is not by zero.
Color at_stop(const std::vector<Sparks::Stop>& colors, float at) {
    size_t next = 0;
    while (next < colors.size() && colors[next].at < at) ++next;
    if (next == 0) return colors.front().color;
    if (next == colors.size()) return colors.back().color;
    const Sparks::Stop &a = colors[next - 1], &b = colors[next];
    return lerp(a.color, b.color, (at - a.at) / (b.at - a.at));
}

}  // namespace

void Sparks::paint(Painter& p, float clock) const {
    if (colors.empty()) return;
    for (int i = 0; i < count; ++i) {
        Rng own(uint64_t(i) + 46);  // stays the same each time that the spark begins anew
        const float speed = float(own.real(slowest, fastest)), phase = float(own.real(0, 2 * double(kPi)));
        const float lasts = reach > 0 ? reach / speed : life;
        // The whole part numbers the life and the fraction is the share of it that has passed; the
        // random start keeps sparks from all beginning together.
        const double lives = double(clock) / lasts + own.real();
        // Steps of 1000 keep the seeds of different lives apart for up to 1000 sparks.
        Rng fresh(uint64_t(lives) * 1000 + uint64_t(i));
        const float x = float(fresh.real()), y = float(fresh.real());
        const float turn = float(fresh.real(-1, 1)) * spread, c = std::cos(turn), s = std::sin(turn);
        const float radius = float(fresh.real(smallest, largest));

        const float share = float(lives - std::floor(lives)), age = share * lasts;
        const Vec2 way(direction.x * c - direction.y * s, direction.x * s + direction.y * c);
        Vec2 at =
            Vec2(from.x + from.w * x, from.y + from.h * y) + way * (speed * age) + gravity * (age * age / 2);
        at.x += sway * std::sin(sway_rate * clock + phase);
        const Color color = at_stop(colors, share);
        if (halo) p.disc(at, radius * 2, color.with_alpha(color.a * 0.25f));
        p.disc(at, radius, color);
    }
}

}  // namespace engine
