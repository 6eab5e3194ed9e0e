/*
 * Loads one match and lets bots fight at one place after another, or at a single chosen place. A
 * listener notes kills as they happen, while look_at() samples the living bots four times a
 * second; both write into the same Fight and Plan, which are made anew for each place. When a
 * place's time is up, its numbers are printed and its plan is written if a folder was given.
 */
#include "tools/simulate/place_fights.h"

#include <fmt/core.h>

#include <fstream>
#include <map>

#include "engine/base/clock.h"
#include "game/bots/bot.h"
#include "game/shared/match_options.h"
#include "game/worldkit/builder/map_builder.h"
#include "tools/simulate/bots_only.h"
#include "tools/worlds/played/place_fight.h"

namespace game {
namespace {

// A picture from above, with x to the right and z downwards. low_ and pixels_ turn a place in the
// world into a pixel, so both must be settled before the first dot. What is drawn later covers
// what lies there.
class Plan {
public:
    Plan(const GameMap& map, const PlaceFight::Place& place) {
        constexpr float kRound = 25;  // [m]
        // The corners start at plus and minus infinity, so the first chest sets both.
        for (const ChestSpot& it : place.chests)
            low_ = glm::min(low_, it.pos), high_ = glm::max(high_, it.pos);
        // The margin applies to height too, which walked() uses for its shades: if all chests lie
        // at 10 m, the range is -15 to 35, and a bot at 10 m gets the middle shade.
        low_ -= Vec3(kRound), high_ += Vec3(kRound);
        // The longer side fills 900 pixels, but a metre gets 8 at most: 150 m gives 6 pixels a
        // metre, while 50 m would give 18 and is held at 8, a picture 400 pixels long.
        pixels_ = std::min(kSide / std::max(high_.x - low_.x, high_.z - low_.z), 8.0f);
        image_ = Image(int((high_.x - low_.x) * pixels_), int((high_.z - low_.z) * pixels_));
        for (int y = 0; y < image_.height; ++y)
            for (int x = 0; x < image_.width; ++x) {
                // The reverse of what dot() reckons, so that the ground lies under the right
                // marks.
                const Vec3 p(low_.x + float(x) / pixels_, 0, low_.z + float(y) / pixels_);
                const Vec3 ground(p.x, map.terrain_height(p), p.z);
                const float light = 0.12f + 0.1f * clamp01(ground.y / 20);
                image_.set(x, y,
                           map.is_water(ground) ? Color{0.05f, 0.1f, 0.2f} : Color{light, light, light});
            }
        for (const BuiltHouse& it : map.b->built) {
            const Vec3 x = from_yaw(it.yaw) * Vec3(it.size.x / 2, 0, 0),
                       z = from_yaw(it.yaw) * Vec3(0, 0, it.size.z / 2);
            // The first corner comes again at the end, so that the fourth side closes the outline.
            const Vec3 corners[] = {it.base - x - z, it.base + x - z, it.base + x + z, it.base - x + z,
                                    it.base - x - z};
            for (int side = 0; side < 4; ++side)
                for (int i = 0; i <= 60; ++i)
                    dot(lerp(corners[side], corners[side + 1], float(i) / 60), {0.45f, 0.45f, 0.4f}, 0);
        }
        for (const ChestSpot& it : place.chests) dot(it.pos, {1, 0.55f, 0.1f}, 2);
    }
    // The size is what is added on each side of the middle: 0 gives one pixel, 2 a square of 5 by
    // 5. Pixels beyond the edge are dropped, since bots may leave the picture.
    void dot(Vec3 p, Color color, int size) {
        const int x = int((p.x - low_.x) * pixels_), y = int((p.z - low_.z) * pixels_);
        for (int i = -size; i <= size; ++i)
            for (int j = -size; j <= size; ++j)
                if (x + i >= 0 && y + j >= 0 && x + i < image_.width && y + j < image_.height)
                    image_.set(x + i, y + j, color);
    }
    void walked(Vec3 p) {
        const float up = clamp01((p.y - low_.y) / std::max(high_.y - low_.y, 10.0f));
        dot(p, {0.2f * up, 0.3f + 0.6f * up, 1}, 0);
    }
    void write(const std::string& path) const {
        // Written as binary, since some platforms would otherwise change the line ends within the
        // picture's data.
        const std::vector<std::byte> file = write_png(image_);
        std::ofstream(path, std::ios::binary)
            .write(reinterpret_cast<const char*>(file.data()), std::streamsize(file.size()));
    }

private:
    static constexpr float kSide = 900;  // pixels
    Vec3 low_{kInfinity}, high_{-kInfinity};
    float pixels_ = 1;  // a metre
    Image image_;
};

// The place from which a standstill is measured, and how long it has lasted.
struct Stuck {
    Vec3 at{0};
    float still = 0;  // [s] while the bot had somewhere to go
};

struct Fight {                       // at one place
    std::vector<float> away, above;  // [m] of the killer
    int fallen = 0;                  // by nobody's hand
    // One sample is one living bot at one look; the other three count the samples to which they
    // apply, and one sample may count in several.
    int samples = 0, high = 0, sees = 0, waits = 0;
    std::map<Ref<Fighter>, Stuck> where;
    std::vector<std::pair<Vec3, std::string>> stuck;  // and what the bot was about
};

// The value below which about this share lies, without a mean between neighbours: of ten values,
// 0.9 gives index 8.1, cut to 8, the ninth smallest. Sorts its own copy, so the caller's order
// stays; empty gives 0.
float part(std::vector<float> all, double share) {
    if (all.empty()) return 0;
    std::ranges::sort(all);
    return all[size_t(share * double(all.size() - 1))];
}

// Where the bot wants to go, and what stands nearest.
std::string held_by(const Bot& bot, const MapBuilder& b) {
    const Vec3 at = bot.world_position();
    std::string text;
    if (bot.next_point() < bot.path().size()) {
        const Vec3 next = bot.path()[bot.next_point()];
        text = fmt::format("on the way to {:.1f} {:.1f} {:.1f}", next.x, next.y, next.z);
    }
    float least = 6;  // [m]
    const MapProp* nearest = nullptr;
    // Measured to the origin of each solid prop, not to its surface. The limit shrinks with each
    // find, so the nearest within 6 m is left.
    for (const MapProp& it : b.props)
        if (const float away = glm::distance(it.at.origin, at); it.collide && away < least)
            least = away, nearest = &it;
    if (nearest) text += fmt::format(", {:.1f} m from {}", least, nearest->id);
    return text;
}

void look_at(Fight& fight, Plan& plan, const PlaceFight& match, float seconds) {
    constexpr float kStuck = 6, kHigh = 2.5f;  // [s], [m] over the terrain
    for (const Ref<Fighter>& who : match.combatants) {
        const auto* bot = dynamic_cast<const Bot*>(who.get());
        Stuck& it = fight.where[who];
        if (!bot || !bot->alive) {
            // A dead bot loses its standstill, so that the time before its death does not count
            // after it returns.
            it = {};
            continue;
        }
        const Vec3 at = bot->world_position();
        plan.walked(at);
        ++fight.samples;
        fight.high += at.y > match.map->terrain_height(at) + kHigh;
        fight.sees += bot->target() != nullptr;
        fight.waits += !bot->target() && bot->_arrived();
        const bool wants_on = !bot->target() && !bot->_arrived();
        // Starts again once the bot has moved more than 1 m, has an enemy or has arrived.
        if (!wants_on || glm::distance(at, it.at) > 1) it = {at, 0};
        it.still += seconds;
        // True just in the look that crosses the limit, so one standstill is listed once: with
        // looks of 0.25 s the 24th reaches 6 s, and in the 25th the time before was already 6.
        if (it.still >= kStuck && it.still - seconds < kStuck)
            fight.stuck.push_back({at, held_by(*bot, *match.map->b)});
    }
}

}  // namespace

int fight_at_places(const PlaceFights& order) {
    BotsOnly bots(order.seed);
    Game& game = bots.game;
    MatchOptions::current().tdm_players = order.fighters + 1;
    game.register_scene("place_fight", [&order] { return make<PlaceFight>(order.place); });
    game.change_scene("place_fight");
    const int64_t began = Clock::milliseconds();
    // The scene is tested first, so that the state is asked for once a mode stands there.
    while (!dynamic_cast<GameMode*>(game.scene()) || Mode::current().state == Mode::State::LOADING) {
        game.finish_jobs();
        game.run(kStep);
    }
    auto& match = dynamic_cast<PlaceFight&>(*game.scene());
    fmt::print("the island stands after {} ms\n", Clock::milliseconds() - began);
    for (const auto& who : match.combatants) who->spectated = true;  // all think at the full rate

    Fight fight;
    std::unique_ptr<Plan> plan;
    // The listener holds references to fight and plan, and so writes to those of the place being
    // played. plan is still empty here; the loop below fills it before the game runs on.
    ModeEvents::current().killed.connect(
        match,
        [&](const Kill& kill) {
            const Vec3 there = kill.victim.world_position();
            plan->dot(there, {1, 0.15f, 0.1f}, 2);
            const auto* killer = dynamic_cast<const Placed*>(kill.killer);
            // Deaths without a killer, or by the victim's own hand, count as fallen and stay out
            // of the distances and heights.
            if (!killer || killer == static_cast<const Placed*>(&kill.victim)) {
                ++fight.fallen;
                fmt::print("    {} dies by {} at {:.0f} {:.1f} {:.0f}\n", kill.victim.display_name,
                           kill.weapon, there.x, there.y, there.z);
                return;
            }
            const Vec3 from = killer->world_position();
            plan->dot(from, {1, 0.95f, 0.2f}, 1);
            fight.away.push_back(glm::distance(from, there));
            fight.above.push_back(from.y - there.y);
        },
        1);
    for (const PlaceFight::Place& place : match.places()) {
        // Compares addresses, so a name picks exactly the place that find() returns.
        if (!order.place.empty() && &place != match.find(order.place)) continue;
        fight = {};
        plan = std::make_unique<Plan>(*match.map, place);
        match.go_to(place);
        const float until = match.match_time + order.seconds;
        for (int step = 0; match.match_time < until && match.state == Mode::State::PLAYING; ++step) {
            game.finish_jobs();
            game.run(kStep);
            // 15 steps at 60 a second are the 0.25 s that are handed over.
            if (step % 15 == 0) look_at(fight, *plan, match, 0.25f);
        }
        // A hundredth of the samples, so that dividing by it gives per cent: with 400 samples it
        // is 4, and 100 of them make 25 %. At least one sample is assumed, or a place without any
        // would divide by zero.
        const float all = float(std::max(fight.samples, 1)) / 100;
        fmt::print(
            "{}: {} chests, {} kills from {:.0f} m (a tenth from under {:.0f}, a tenth from over {:.0f}), {} "
            "from more "
            "than 2 m higher, {} by nobody's hand; {:.0f} % of their time over the ground, {:.0f} % with an "
            "enemy in "
            "sight, {:.0f} % waiting\n",
            place.at.name, place.chests.size(), fight.away.size(), part(fight.away, 0.5),
            part(fight.away, 0.1), part(fight.away, 0.9),
            std::ranges::count_if(fight.above, [](float it) { return it > 2; }), fight.fallen,
            float(fight.high) / all, float(fight.sees) / all, float(fight.waits) / all);
        for (const auto& [at, why] : fight.stuck) {
            fmt::print("    stuck at {:.1f} {:.1f} {:.1f} {}\n", at.x, at.y, at.z, why);
            // Drawn after the fight, so that the tracks do not cover it.
            plan->dot(at, {1, 1, 1}, 2);
        }
        if (!order.plans.empty()) plan->write(order.plans + "/" + place.at.name + ".png");
        // Shows each place as soon as it is done, also when the output goes to a file or pipe.
        std::fflush(stdout);
    }
    return 0;
}

}  // namespace game
