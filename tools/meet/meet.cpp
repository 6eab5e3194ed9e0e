// meet host PORT    meet join PORT
// Two real games, perhaps of different systems, play a deathmatch on this machine; a pilot plays each. Then all hands
// rest, and each prints what it knows of the match: the same. windows/test has Linux and Windows meet.
#include <fmt/core.h>

#include <chrono>
#include <iostream>
#include <thread>

#include "game/shared/match_options.h"
#include "game/shared/mode.h"
#include "tools/call.h"
#include "tools/together/account.h"
#include "tools/together/piloted.h"

using namespace game;

namespace {

constexpr float kFight = 40, kRest = 6, kStay = 5;  // [s] of the match; the last for who has not told yet
constexpr double kPatience = 400;                   // [s] for maps to load

int play(bool hosts, int port) {
    tools::begin(tools::own_folder(hosts ? "meet-host" : "meet-guest"));
    Game game;
    Game::Use use(game);
    Pilot& pilot = start_piloted(game, hosts ? "Rui" : "Ana");
    MatchOptions::current().force_map = "vila";
    Net& net = Net::node();
    const int error = hosts ? net.host_game(port) : net.join_game("127.0.0.1", port);
    if (error != 0) return std::cerr << "no line: " << error << "\n", 1;

    bool told = false;
    const auto began = std::chrono::steady_clock::now();
    for (auto last = began;;) {
        const auto now = std::chrono::steady_clock::now();
        game.turn(std::chrono::duration<double>(now - last).count());
        last = now;
        if (hosts && net.players.size() == 2 && net.match_settings.mode.empty()) net.start_match(6, 1, "tdm");
        const Mode* mode = Mode::present() ? &Mode::current() : nullptr;
        const float played = mode && mode->state == Mode::State::PLAYING ? mode->match_time : 0;
        pilot.resting = played > kFight;
        if (mode && pilot.resting) Mode::current().freeze_bots = true;
        if (played > kFight + kRest && !std::exchange(told, true))
            for (const std::string& line : account_of_match()) fmt::print("{}\n", line);
        if (played > kFight + kRest + kStay) return 0;
        if (told && !net.is_online()) return 0;  // the host has gone first
        if (std::chrono::duration<double>(now - began).count() > kPatience)
            return std::cerr << "the match never ended\n", 1;
        std::this_thread::sleep_for(std::chrono::milliseconds(8));
    }
}

}  // namespace

int main(int count, char** words) {
    const std::string side = count > 2 ? words[1] : "";
    if (side == "host" || side == "join") return play(side == "host", std::atoi(words[2]));
    std::cerr << "meet host PORT\nmeet join PORT\n";
    return 2;
}
