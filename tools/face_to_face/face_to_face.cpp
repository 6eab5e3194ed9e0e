// face_to_face host PORT FOLDER [--seconds N] [--every N] [--map ID] [--size WxH]
// face_to_face join PORT FOLDER ...
// Two real games in two processes, who meet in the online lobby: one opens a room and starts a deathmatch, the other
// pastes its code and joins over a line with a ping of 100 ms that loses every twentieth packet. A pilot plays each. Both
// write a picture of the lobby, and then one at the same moments, so that one sees a fight from both sides.
//
// face_to_face visit PORT FOLDER [--dies N] ...
// Plays on a server that runs on this machine, is shot after so many seconds by one of its bots, and sees the match to its
// end and the room that opens then.
#include <fmt/core.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <optional>
#include <thread>

#include "engine/app/app.h"
#include "engine/base/clock.h"
#include "engine/scene/window.h"
#include "game/core/tables/weapon_data.h"
#include "game/match/game_mode.h"
#include "game/menu/lobby.h"
#include "game/net/net.h"
#include "game/net/room_code.h"
#include "game/player/player.h"
#include "game/shared/match_options.h"
#include "game/start/start.h"
#include "tests/engine/net/bad_line.h"
#include "tools/call.h"
#include "tools/together/pilot.h"

using namespace game;

namespace {

struct Order {
    bool hosts = false, visits = false;
    int port = 0;
    std::string folder, map = "galpao";
    double seconds = 60, every = 4, dies = 20;
    AppOptions options;
};

void write_picture(App& app, const std::string& path) {
    const std::vector<std::byte> bytes = write_png(app.picture());
    std::ofstream(path, std::ios::binary)
        .write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
}

void tell(int number) {
    std::string line = fmt::format("{:3}:", number);
    for (const Ref<Fighter>& who : Mode::current().combatants) {
        const Vec3 at = who->world_position();
        line += fmt::format("  {} {:.1f} {:.1f} {:.1f}{} {}-{}",
                            who == Fighter::local() ? "I" : who->display_name, at.x, at.y, at.z,
                            who->alive ? "" : " dead", who->kills, who->deaths);
    }
    std::puts(line.c_str());
}

// Goes through the lobby by its buttons.
class Meeting {
public:
    Meeting(Game& game, const Order& order) : game_(game), hosts_(order.hosts) {
        LobbyMenu& lobby = game.root().add<LobbyMenu>(hosts_ ? order.port : order.port + 1);
        lobby_ = &lobby;
        if (hosts_)
            to_press_ = {"BATTLE ROYALE", "MATA-MATA", "CRIAR SALA (este PC hospeda)", "7", "0"};
        else
            to_press_ = {"COLAR", "ENTRAR"};
        game.state<Window>().copy_text(room_code("127.0.0.1"));
    }
    void go_on() {
        if (++frames_ % 10 != 0 || !lobby_) return;
        if (!to_press_.empty() && press(to_press_.front())) to_press_.erase(to_press_.begin());
    }
    bool all_here() const { return to_press_.empty() && Net::node().players.size() == 2; }
    void start() {
        if (hosts_) to_press_ = {"INICIAR PARTIDA"};
    }
    void end() {
        if (lobby_) lobby_->free();
    }

private:
    bool press(std::string_view text) {
        for (Button* it : game_.root().find_all<Button>()) {
            if (it->text() != text && !is_chosen(*it, text)) continue;
            const Vec2 at = it->screen_rect().center();
            Input& input = game_.state<Input>();
            input.push(InputEvent::of_motion(at, {1, 1}));
            for (bool pressed : {true, false}) input.push(InputEvent::of_button(mouse::left, pressed, at));
            return true;
        }
        return false;
    }
    static bool is_chosen(Button& button, std::string_view text) {
        const auto* list = dynamic_cast<const DropDown*>(&button);
        return list && !list->choices.empty() && list->choices[size_t(list->chosen())] == text;
    }

    Game& game_;
    const bool hosts_;
    Ref<LobbyMenu> lobby_;
    std::vector<std::string> to_press_;
    int frames_ = 0;
};

void be_shot() {
    Fighter& me = *Fighter::local();
    for (const Ref<Fighter>& by : Mode::current().combatants)
        if (by != &me && me.alive)
            me.take_damage(9999, me.world_position() + kUp, by.get(), damage_of(WeaponData::get_def("ak47")));
}

int play(const Order& order) {
    Game game;
    register_scenes(game);
    App app(game, order.options);
    if (!app.has_display()) return std::cerr << "face_to_face: no offscreen context\n", 1;
    Game::Use use(game);
    start_services(game);
    Net& net = Net::node();
    net.my_name = order.hosts ? "Rui" : "Ana";
    MatchOptions::current().force_map = order.map;
    std::optional<BadLine> line;
    if (order.hosts)
        line.emplace(order.port + 1, order.port,
                     engine::LocalNet::Line{.delay = 0.04, .jitter = 0.02, .loss = 0.05}, 1);
    std::optional<Meeting> meeting;
    bool met = order.visits;
    if (order.visits)
        net.join_game("127.0.0.1", order.port);
    else
        meeting.emplace(game, order), game.root().add<Pilot>().seeks_people = true;

    constexpr int kSettle = 4;  // frames that a picture needs
    const int64_t every = int64_t(order.every * 1000);
    int64_t last = Clock::microseconds(), began = 0, shown = 0;
    while (!game.wants_to_quit()) {
        const int64_t now = Clock::microseconds();
        if (meeting) meeting->go_on();
        if (!met && meeting->all_here()) {
            met = true;
            for (int i = 0; i < kSettle; ++i) app.advance(0.1, true);
            write_picture(app, fmt::format("{}/{}_lobby.png", order.folder, order.hosts ? "host" : "join"));
            meeting->start();
        }
        if (meeting && Mode::present()) meeting->end();
        bool plays = Mode::present() && Mode::current().state == Mode::State::PLAYING;
        if (plays && !began) began = now;
        if (order.visits && plays && double(now - began) / 1e6 > order.dies) be_shot();
        plays |= order.visits && began;
        if (began && double(now - began) / 1e6 > order.seconds) break;
        const auto wall = std::chrono::system_clock::now().time_since_epoch();
        const int64_t turn = std::chrono::duration_cast<std::chrono::milliseconds>(wall).count() / every;
        const bool shoots = plays && turn != shown && now - began > 3'000'000;
        app.advance(double(now - last) / 1e6, shoots || !plays);  // loading waits for its pictures
        last = now;
        if (shoots) {
            shown = turn;
            tell(int(turn % 1000));
            for (int i = 0; i < kSettle; ++i) app.advance(0.001, true);
            write_picture(app, fmt::format("{}/{}_{:03}.png", order.folder, order.hosts ? "host" : "join",
                                           turn % 1000));
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(8));
    }
    net.leave();
    return began ? 0 : 1;
}

int usage() {
    std::cerr
        << "face_to_face host|join|visit PORT FOLDER [--seconds N] [--every N] [--map ID] [--size WxH]\n";
    return 2;
}

}  // namespace

int main(int count, char** words) {
    if (count < 4) return usage();
    Order order;
    order.hosts = std::string_view(words[1]) == "host";
    order.visits = std::string_view(words[1]) == "visit";
    order.port = std::atoi(words[2]);
    order.folder = words[3];
    order.options.offscreen = true;
    order.options.sound = false;
    order.options.size = {640, 360};
    if (!tools::read_words({words + 4, words + count}, {{"--seconds", &order.seconds},
                                                        {"--every", &order.every},
                                                        {"--dies", &order.dies},
                                                        {"--map", &order.map},
                                                        {"--size", &order.options.size}}))
        return usage();
    std::filesystem::create_directories(order.folder);
    tools::begin(order.folder + (order.hosts ? "/files_host" : "/files_join"));
    return play(order);
}
