/*
 * Turns what one process knows of its match into sorted lines of text, and counts the lines in
 * which two such lists differ. account_of_match takes fighters and views from the mode, things
 * from the world data of the net game, and bears and balls from their own lists. A line matches as
 * a whole or not at all, so positions are rounded first. print_differences relies on the order
 * that the sort at the end gives.
 */
#include "tools/together/account.h"

#include <fmt/core.h>

#include <algorithm>

#include "game/battle_royale/ball.h"
#include "game/net/net_game.h"
#include "game/net/parts/world_data.h"
#include "game/shared/mode.h"
#include "game/shared/mode_views.h"
#include "game/wildlife/bear.h"

namespace game {
namespace {

std::string place(Vec3 p) {  // minus nothing is nothing
    // -0.04 rounds to -0, which would print as -0.0 where another machine has 0.0; adding 0 takes
    // the sign away.
    const Vec3 near = glm::round(p * 10.0f) / 10.0f + Vec3(0);
    return fmt::format("{:.1f} {:.1f} {:.1f}", near.x, near.y, near.z);
}

}  // namespace

std::vector<std::string> account_of_match() {
    // The cast to a reference throws std::bad_cast if the current game is no NetGame.
    auto& match = dynamic_cast<NetGame&>(Replication::current());
    std::vector<std::string> lines;
    // Of a host whose machine died, each tells the score that it heard last: the host may have died in the middle of a word.
    for (const Ref<Fighter>& who : Mode::current().combatants)
        if (const int code = who ? match.roll.code_of(who.get()) : 0)
            lines.push_back(fmt::format("fighter {:11}: {} kills, {} deaths, {}", code, who->kills,
                                        who->deaths, who->alive ? "lives" : "dead"));
    lines.push_back(Mode::current().state == Mode::State::ENDED ? "the match has ended"
                                                                : "the match goes on");
    const WorldData world = match.all_that_stands(0);
    for (const auto& box : world.boxes) lines.push_back(fmt::format("box {}: {}", box.id, place(box.pos)));
    for (const auto& item : world.loot)
        lines.push_back(fmt::format("item {}: {} {} {} at {}", item.id, item.item.type, item.item.id,
                                    item.item.n, place(item.pos)));
    for (const auto& [id, chest] : world.chests) {
        const float y = chest.kind == "drop" ? chest.ground_y : chest.pos.y;  // it may still fall
        lines.push_back(fmt::format("chest {}: {} at {}, {}", id, chest.kind,
                                    place({chest.pos.x, y, chest.pos.z}), chest.is_open ? "open" : "closed"));
    }
    for (const auto& door : world.doors) lines.push_back(fmt::format("open door: {}", place(door.hinge)));
    for (size_t i = 0; i < world.vehicles.size(); ++i) {
        const auto& car = world.vehicles[i];
        // To the nearest even number: 13.4 and 14.6 both become 14, so a car that rolled a little
        // further on one machine can still give the same line.
        const Vec3 about = glm::round(car.place.origin / 2.0f) * 2.0f + Vec3(0);  // one may just have stopped
        lines.push_back(fmt::format("{} {}: of {}, driven by {}, {} near {}", car.kind, i, car.owner,
                                    car.driver, car.alive ? "whole" : "a wreck", place(about)));
    }
    for (size_t i = 0; i < Bear::all().size(); ++i)
        lines.push_back(fmt::format("bear {}: {:.0f} health", i, Bear::all()[i]->health));
    for (size_t i = 0; i < Ball::all().size(); ++i)
        lines.push_back(fmt::format("ball {} at {}", i, place(Ball::all()[i]->world_position())));
    if (const BombView* bomb = Mode::current().bomb_view())
        lines.push_back(fmt::format("round {}: {} x {}, {}, charge {}", bomb->round_no, bomb->score[0],
                                    bomb->score[1], bomb->phase, bomb->bomb_state));
    if (const RoyaleView* royale = Mode::current().royale_view())
        lines.push_back(fmt::format("fire: phase {}, {} alive", royale->phase, royale->alive_count));
    // Order of text, so box 10 comes before box 2; what counts is that both lists use the same
    // one.
    std::ranges::sort(lines);
    return lines;
}

int print_differences(const std::vector<std::string>& host, const std::vector<std::string>& client) {
    std::vector<std::string> only;
    // A line that differs counts twice: with bear 0 at 80 health here and 75 there, each side has
    // one line of its own.
    std::ranges::set_symmetric_difference(host, client, std::back_inserter(only));
    for (const std::string& line : only)
        fmt::print("  {} {}\n",
                   std::ranges::binary_search(host, line) ? "host alone:  " : "client alone:", line);
    return int(only.size());
}

}  // namespace game
