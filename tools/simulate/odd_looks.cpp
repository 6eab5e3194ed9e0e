/*
 * Looks at the bots on foot at a fixed interval and adds up the seconds in which they behave
 * oddly. For each bot it keeps a few running clocks and its last turn, and once a clock passes its
 * limit, further looks go through count() to a total for that kind and to a square of the map.
 * print() sets the totals against all the time watched and lists the worst squares.
 */
#include "tools/simulate/odd_looks.h"

#include <fmt/core.h>

#include <algorithm>

#include "tools/simulate/match_record.h"

namespace game {

void OddLooks::look_at(const GameMode& match) {
    for (const Ref<Fighter>& who : match.combatants) {
        const auto* bot = dynamic_cast<const Bot*>(who.get());
        if (bot && bot->alive && !bot->puppet && !bot->is_skydiving() && !bot->vehicle) {
            look_at(match, *bot);
        } else if (who) {
            // Forgotten while dead, in the air, driving or steered from elsewhere, so that its
            // clocks start from nothing when it is on foot again.
            watched_.erase(who);
        }
    }
}

void OddLooks::look_at(const GameMode& match, const Bot& bot) {
    constexpr float kSomeWay = 3, kPatience = 8;     // [m, s]
    constexpr float kWall = 1.2f, kStares = 2;       // [m, s]
    constexpr float kTurn = 0.9f, kRestless = 3.5f;  // [rad]; turns back within some seconds
    constexpr float kIdles = 8, kSpin = 2.1f;        // [s, rad]
    Watched& it = watched_[Ref<Fighter>(const_cast<Bot*>(&bot))];
    lived_ += EVERY;
    const Vec3 feet = bot.world_position(), eye = bot.eye_point();
    const bool goes = !bot._arrived() && !bot.target();
    // The clock restarts when the bot is over 3 m from the point where it last restarted, so
    // walking in a small circle still counts as getting nowhere. The first 8 s are free: at 0.5 s
    // a look, the 17th look makes 8.5 s and is the first to count.
    if (glm::distance(feet, it.around) > kSomeWay) it.around = feet, it.since = 0;
    it.since = goes ? it.since + EVERY : 0;
    if (it.since > kPatience) count(nowhere, bot);

    PhysicsWorld& world = PhysicsWorld::of_current();
    const bool still = glm::length(flat(bot.velocity)) < 0.5f;
    const bool before_wall =
        still && !bot.target() &&
        world.ray(eye, eye + kWall * bot.forward(), {.mask = collision::world, .self = &bot});
    it.stares = before_wall ? it.stares + EVERY : 0;
    if (it.stares > kStares) count(wall, bot);
    const bool idles = still && !bot.target() && !bot.is_crouching && bot._arrived();
    it.idle = idles ? it.idle + EVERY : 0;
    if (it.idle > kIdles) count(stands, bot);

    // The remainder keeps the turn between -pi and pi: from 3.1 to -3.1 is a turn of about 0.08,
    // not of -6.2.
    const float yaw = bot.rotation().y, turned = std::remainder(yaw - it.yaw, 2 * kPi);
    const bool back = std::abs(turned) > kTurn && std::abs(it.turned) > kTurn && turned * it.turned < 0;
    // Four turns back in successive looks give 1, 1.9, 2.8 and 3.7, and the fourth passes the
    // limit.
    it.restless = std::max(it.restless - 0.1f, 0.0f) + (back && !bot.target() ? 1.0f : 0.0f);
    if (std::abs(turned) > kSpin && !bot.target()) count(spins, bot);
    it.yaw = yaw, it.turned = turned;
    if (it.restless > kRestless) count(turns, bot);

    if (!match.is_in_zone(feet) && match.storm()) count(burns, bot);

    const Fighter* enemy = bot.target();
    if (enemy && bot.time - bot.last_shot_time < EVERY) {
        const Vec3 chest = enemy->world_position() + Vec3(0, 1.2f, 0), head = chest + Vec3(0, 0.45f, 0);
        auto hidden = [&](Vec3 point) {
            const Body* left_out[] = {&bot, enemy};
            return bool(world.ray(eye, point, {.mask = collision::world, .without = left_out}));
        };
        // One of the two points in sight is enough to excuse the shot.
        if (hidden(chest) && hidden(head)) count(blind, bot);
    }
}

void OddLooks::count(Kind kind, const Bot& bot, float seconds) {
    const Vec3 at = bot.world_position();
    seconds_[kind] += seconds;
    // Rounded down and not cut off, or the squares on both sides of zero would become one. Height
    // is left out, so the floors of a house share a square.
    Place& place = places_[kind][{int(std::floor(at.x / 4)), int(std::floor(at.z / 4))}];
    place.seconds += seconds, place.at = at;
    place.doing = bot.display_name + " " + doing_of(bot);
}

void OddLooks::print(size_t most) const {
    if (lived_ <= 0) return;
    fmt::print("    of {:.0f} minutes that bots were on foot they\n", lived_ / 60);
    for (size_t kind = 0; kind < KINDS; ++kind) {
        fmt::print("      {}: {:.0f} s, {:.2f} %\n", NAMES[kind], seconds_[kind],
                   100 * seconds_[kind] / lived_);
        std::vector<const Place*> worst;
        for (const auto& [square, place] : places_[kind]) worst.push_back(&place);
        std::ranges::sort(worst, [](auto* a, auto* b) { return a->seconds > b->seconds; });
        for (size_t i = 0; i < std::min(most, worst.size()); ++i)
            fmt::print("        {:.0f} s at {:.1f} {:.1f} {:.1f}: {}\n", worst[i]->seconds, worst[i]->at.x,
                       worst[i]->at.y, worst[i]->at.z, worst[i]->doing);
    }
}

}  // namespace game
