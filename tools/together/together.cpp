// together MODE [--people N] [--bots N] [--minutes M] [--map ID] [--seed N] [--delay MS] [--jitter MS] [--loss %]
//          [--frames A,B,...] [--kill SECOND,SECOND,...] [--pictures FOLDER] [--served MATCHES] [--ways A,B,...]
// Plays a match on several machines in one process, over a line that delays and loses, without a display and as fast as
// it goes. Each machine has a player at whose controls a pilot sits. At the end all hands rest, and every machine must
// tell the same: who killed and died how often, what lies where, who drives what. It also prints how well the others
// are seen to move, and what the line carries. --frames gives the machines' frames a second in turn. At the seconds of
// --kill the host's machine dies, and the others go on. Battle royale is played on a small island, with --map ilha on
// the great one. --pictures writes what the first two see, five times a second, while the second runs in full view of
// the first. With --served the first machine is a server that nobody plays on: so many matches are played to their end, while
// lines fall, and people leave and come again. --ways gives people the ways of `life` in turn, such as plays,drives: they
// land in one town, arm themselves and fight there.
#include <fmt/core.h>

#include <algorithm>
#include <iostream>
#include <memory>

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/net/local_net.h"
#include "engine/tree/job_pace.h"
#include "game/match/game_mode.h"
#include "game/net/net_game.h"
#include "game/player/player.h"
#include "game/shared/match_options.h"
#include "game/shared/mode_events.h"
#include "game/shared/mode_views.h"
#include "tools/call.h"
#include "tools/life/tempers.h"
#include "tools/own_time.h"
#include "tools/together/account.h"
#include "tools/together/metered.h"
#include "tools/together/pictures.h"
#include "tools/together/piloted.h"
#include "tools/together/seen_moving.h"
#include "tools/worlds/played/small_island_map.h"

using namespace game;

namespace {

struct Order {
    std::string mode = "tdm", map, pictures, ways;
    int people = 3, bots = 3, served = 0;
    double minutes = 2;
    uint64_t seed = 1;
    LocalNet::Line line;
    std::vector<double> frames{60}, kills;  // the second: [s] of the match at which the host dies
};

struct Person {
    Game game;
    Net* net = nullptr;
    Pilot* pilot = nullptr;
    std::string address;
    double frame = 1.0 / 60, next = 0;  // [s]
    int64_t worked = 0;                 // [µs] for its steps and frames

    Person(std::string name, uint64_t seed, bool small_island, std::unique_ptr<Pilot> by) {
        game.state<JobPace>().at_once = true;
        pilot = &start_piloted(game, std::move(name), std::move(by));
        Game::Use use(game);
        if (small_island) SmallIslandMap::serve(game);
        game.fx_rng.set_state(seed);
        net = &Net::node();
    }
    template <class Do>
    auto in(Do what) {
        Game::Use use(game);
        return what();
    }
    NetGame& match() { return dynamic_cast<NetGame&>(Replication::current()); }
    void turn() {
        const int64_t from = own_time();
        game.turn(frame);
        worked += own_time() - from;
    }
    bool plays() {
        return in([] { return Mode::present() && Mode::current().state == Mode::State::PLAYING; });
    }
};

std::unique_ptr<Pilot> pilot_of(const std::string& ways, size_t person) {
    if (ways.empty()) return make<Pilot>();
    const std::vector<std::string> all = split(ways, ",");
    const auto* way = std::ranges::find(Temper::NAMES, all[person % all.size()]);
    auto pilot = make<Temper>(Temper::Way(way - Temper::NAMES));
    pilot->keeps_diary = false;
    return pilot;
}

class Together {
public:
    explicit Together(const Order& order) : order_(order), line_(order.seed, order.line) {
        if (!order.pictures.empty()) pictures_.emplace(order.pictures);
        for (int i = 0; i < order.people; ++i) {
            Person& it = *people_.emplace_back(
                std::make_unique<Person>("Pessoa " + std::to_string(i + 1), order.seed * 100 + uint64_t(i),
                                         order.map != "ilha", pilot_of(order.ways, size_t(i))));
            it.frame = 1 / order.frames[size_t(i) % order.frames.size()];
            it.pilot->seeks_people = pictures_.has_value();
            it.pilot->runs_about = pictures_ && i == 1;
            it.in([&] {
                const std::string at = i == 0 ? LocalNet::FIRST : it.net->my_name;
                it.address = at;
                it.net->lines = {
                    [this, at](int, int*) { return metered(line_.host(at), traffic_); },
                    [this, at](const std::string& to, int, int*) { return line_.client(to, at); }};
                if (i == 0 && order.served > 0)
                    it.net->serve_over(metered(line_.host(at), traffic_), order.mode, order.bots, 1);
                else
                    i == 0 ? it.net->host_game() : it.net->join_game(LocalNet::FIRST);
            });
            const size_t here = size_t(i) + (order.served == 0);
            for (int tries = 0; tries < 100 && people_[0]->net->players.size() < here; ++tries) run(0.1);
        }
        if (order.served > 0) return;
        MatchOptions options;
        options.force_map = options.map_id = order.map;
        people_[0]->in([&] {
            MatchOptions::current() = options;
            people_[0]->net->start_match(order.bots, 1, order.mode);
        });
    }
    bool begins() {
        constexpr int kDrawnEvery = 12;  // turns
        for (int turns = 0; turns < 20000; ++turns) {
            run(1.0 / 60);
            if (pictures_ && turns % kDrawnEvery == 0)
                for (auto& it : people_) pictures_->draw(it->game);
            // Whoever came to a server too late waits in its room.
            const auto plays = [&](auto& it) {
                return it->plays() || (order_.served > 0 && it != people_[0]);
            };
            if (std::ranges::all_of(people_, plays)) return true;
        }
        return false;
    }
    int play();
    int serve();

private:
    void run(double seconds);
    void pass_time(double until);
    void kill_host();
    void take_pictures(int number);
    void look_for_host();
    bool all_tell_the_same();
    int compare();
    void come_and_go(int second);
    void print_referee();

    Order order_;
    LocalNet line_;
    Traffic traffic_;
    std::optional<Pictures> pictures_;                    // before the games
    std::vector<std::unique_ptr<Person>> people_, dead_;  // the first hosts
    SeenMoving seen_;
    double now_ = 0;              // [s]
    std::optional<double> died_;  // when the last host did, until all play with the next
    bool others_play_ = false;
};

void Together::pass_time(double until) {
    const double passed = std::max(until - now_, 0.0);
    line_.advance(passed);
    Clock::advance(passed);
    now_ += passed;
}

void Together::run(double seconds) {
    const double end = now_ + seconds;
    while (true) {
        Person& it = **std::ranges::min_element(people_, {}, [](auto& one) { return one->next; });
        if (it.next > end) break;
        pass_time(it.next);
        it.turn();
        it.next = std::max(it.next, now_) + it.frame;
        it.in([&] { seen_.look(it.match().roll, now_); });
    }
    pass_time(end);
}

// Nobody is told.
void Together::kill_host() {
    line_.silence(people_[0]->address);
    dead_.push_back(std::move(people_[0]));
    people_.erase(people_.begin());
    died_ = now_;
    others_play_ = false;
}

void Together::take_pictures(int number) {
    constexpr float kNear = 9, kRuns = 2;  // [m], [m/s]
    const Fighter *him = people_[0]->in(Fighter::local), *her = people_[1]->in(Fighter::local);
    if (people_[0]->pilot->sees_enemy() && him->alive && her->alive && glm::length(her->velocity) > kRuns &&
        glm::distance(him->world_position(), her->world_position()) < kNear)
        pictures_->take({&people_[0]->game, &people_[1]->game}, fmt::format("{:05}", number));
}

void Together::look_for_host() {
    const auto hosts = std::ranges::count_if(people_, [](auto& it) { return it->net->is_host(); });
    const bool all_back = std::ranges::none_of(people_, [](auto& it) { return it->net->reconnecting(); });
    if (hosts > 1) fmt::print("{} hosts {:.1f} s after the last one died\n", hosts, now_ - *died_);
    if (hosts > 0 && !std::exchange(others_play_, true))
        fmt::print("the match goes on after {:.1f} s", now_ - *died_);
    if (hosts == 0 || !all_back) return;
    fmt::print(", all are back after {:.1f} s\n", now_ - *died_);
    std::ranges::stable_partition(people_, [](auto& it) { return it->net->is_host(); });
    died_.reset();
}

int Together::play() {
    const double clients = double(people_.size() - 1);
    fmt::print("it began with {:.0f} KB for a client\n", double(traffic_.bytes) / 1000 / clients);
    traffic_ = {};
    const double began = now_;
    for (auto& it : people_) it->worked = 0;
    int ended = 0;
    for (int second = 0; second < int(60 * order_.minutes) && ended < 3; ++second) {
        if (std::ranges::count(order_.kills, double(second)) && people_.size() > 1) kill_host();
        for (int tenth = 0; tenth < 10; ++tenth) {
            run(0.1);
            if (died_) look_for_host();
            if (pictures_ && tenth % 2 == 0) take_pictures(10 * second + tenth);
        }
        ended += !people_[0]->plays();
        if (pictures_ && pictures_->enough()) break;
    }
    const double played = now_ - began;
    fmt::print("{:.0f} s played; a second takes the host {:.1f} ms, a client {:.1f} ms\n", played,
               double(people_[0]->worked) / 1000 / played, double(people_[1]->worked) / 1000 / played);
    fmt::print("a client gets {:.1f} KB a second, {:.0f} packets\n",
               double(traffic_.bytes) / 1000 / played / clients, double(traffic_.packets) / played / clients);
    seen_.print();
    print_referee();
    for (auto& it : people_) it->pilot->resting = true;
    people_[0]->in([] { Mode::current().freeze_bots = true; });
    run(4);
    return compare();
}

void Together::print_referee() {
    const Referee& referee = people_[0]->match().referee;
    fmt::print("of the others' hits and throws the host believed {}", referee.believed);
    for (const auto& [why, count] : referee.refused) fmt::print(", and refused {}: {}", count, why);
    fmt::print("\n");
}

// The second one's line falls now and then; the last one leaves, and is back in the room later.
void Together::come_and_go(int second) {
    constexpr int kFalls = 70, kLeaves = 100, kComes = 160;  // [s]
    Person &falls = *people_[1], &leaves = *people_.back();
    if (second % kFalls == kFalls - 1 && falls.net->is_online()) line_.cut(falls.net->my_id());
    if (people_.size() < 4) return;
    if (second == kLeaves) leaves.in([&] { leaves.net->leave(), leaves.game.change_scene("menu"); });
    if (second == kComes) leaves.in([&] { leaves.net->join_game(LocalNet::FIRST); });
}

int Together::serve() {
    constexpr int kLongest = 2400;  // [s]
    for (int number = 1; number <= order_.served; ++number) {
        if (!begins()) return fmt::print("match {} never began\n", number), 1;
        std::string winner = "nobody";
        people_[0]->in([&] {
            ModeEvents::current().match_ended.connect(*people_[0]->net, [&](const Fighter* champion) {
                if (champion) winner = champion->display_name;
            });
        });
        int second = 0;
        for (; second < kLongest && people_[0]->plays(); ++second) come_and_go(second), run(1);
        fmt::print("match {} ended after {} s, {} won; {} people in the room\n", number, second, winner,
                   people_[0]->net->players.size());
        print_referee();
        seen_.print();
        if (second == kLongest) return 1;
        run(17);  // until all are back in the room
    }
    return 0;
}

bool Together::all_tell_the_same() {
    const std::vector<std::string> told = people_[0]->in(account_of_match);
    return std::ranges::all_of(people_, [&](auto& it) { return it->in(account_of_match) == told; });
}

int Together::compare() {
    for (int tries = 0; tries < 3 && !all_tell_the_same(); ++tries)
        run(1);  // the last news may be on its way
    const std::vector<std::string> told = people_[0]->in(account_of_match);
    int different = 0;
    for (size_t i = 1; i < people_.size(); ++i)
        different += print_differences(told, people_[i]->in(account_of_match));
    int kills = 0;
    people_[0]->in([&] {
        for (const Ref<Fighter>& who : Mode::current().combatants) kills += who ? who->kills : 0;
    });
    fmt::print("{} things and fighters on {} machines, {} kills, {} differences\n", told.size(),
               people_.size(), kills, different);
    return different > 0 || kills == 0;
}

int usage() {
    std::cerr << "together MODE [--people N] [--bots N] [--minutes M] [--map ID] [--seed N] [--delay MS] "
                 "[--jitter MS] [--loss %] [--frames A,B,...] [--kill SECOND,SECOND,...] [--pictures "
                 "FOLDER] [--served MATCHES] [--ways A,B,...]\nModes: tdm gungame bomb br resurgence\n";
    return 2;
}

}  // namespace

int main(int count, char** words) {
    if (count < 2) return usage();
    Order order;
    order.mode = words[1];
    double delay = 50, jitter = 20, loss = 5;  // [ms], [ms], [%]
    if (!tools::read_words({words + 2, words + count}, {{"--people", &order.people},
                                                        {"--bots", &order.bots},
                                                        {"--minutes", &order.minutes},
                                                        {"--map", &order.map},
                                                        {"--pictures", &order.pictures},
                                                        {"--seed", &order.seed},
                                                        {"--delay", &delay},
                                                        {"--jitter", &jitter},
                                                        {"--loss", &loss},
                                                        {"--frames", &order.frames},
                                                        {"--served", &order.served},
                                                        {"--ways", &order.ways},
                                                        {"--kill", &order.kills}}))
        return usage();
    for (const std::string& way : split(order.ways, ",", false))
        if (!std::ranges::count(Temper::NAMES, way)) return usage();
    order.people = std::max(order.people, 2);
    order.line = {.delay = delay / 1000, .jitter = jitter / 1000, .loss = loss / 100};
    std::optional<tools::NewFolder> folder;
    if (order.map != "ilha") folder.emplace("together");  // the great island is not built anew each time
    tools::begin(folder ? folder->path : tools::own_folder("together"));
    Clock::replace(1'800'000'000);  // it goes with the turns
    Together all(order);
    if (order.served > 0) return all.serve();
    if (!all.begins()) return fmt::print("the match never began\n"), 1;
    return all.play();
}
