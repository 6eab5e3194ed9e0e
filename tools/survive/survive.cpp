// survive MODE [--when MOMENT] [--people N] [--bots N] [--hosts N] [--seed N] [--port N] [--patience SECONDS]
//         [--sleeps SECONDS]
// Real games in processes of their own play a match together, each on an address of its own; a pilot plays each. At the
// moment asked for the host's process is killed, and with --hosts 2 the next one's too as soon as it hosts. The others
// must go on in one match, soon, and in the end tell the same. Where they do not, it names the folder that holds what each
// process said.
// With --sleeps the host's process only stands still for so long, and must then find the others.
// Moments: load (while the maps are built), play, plane (nobody has jumped yet), fire (it moves), car (somebody drives),
// last (few are left).
#include <fmt/core.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <iostream>
#include <thread>
#include <utility>

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/input/input.h"
#include "game/player/player.h"
#include "game/shared/host.h"
#include "game/shared/match_options.h"
#include "game/shared/mode_views.h"
#include "tests/engine/net/bad_line.h"
#include "tools/call.h"
#include "tools/together/account.h"
#include "tools/together/piloted.h"
#include "tools/worlds/played/small_island_map.h"

using namespace game;
using Steady = std::chrono::steady_clock;

namespace {

constexpr int kMostPeople = 16;
constexpr double kAllowed = 60;  // [s] until the match must go on, and all are back
constexpr double kAlone = 100;   // [s] the same for the last one: nobody comes in the first turn

struct Order {
    std::string mode = "tdm", when = "play";
    int people = 3, bots = 6, hosts = 1, port = free_port();  // others may test here too
    uint64_t seed = 1;
    double patience = 400;  // [s] until the moment comes
    double sleeps = 0;      // [s]; 0: the host's process is killed
    std::string folder = tools::own_folder("survive-" + std::to_string(Machine::process_id()));
};

// It lies in memory that several processes map, so it holds its data itself: a std::string would
// point into the heap of one process alone. Its own process writes it, and the watcher reads.
struct Told {  // by a process
    std::atomic<bool> loads, plays, flies, drives, hosts, seeks, ended;
    std::atomic<int> alive, burning;
    std::atomic<int64_t> steps;
    // Raised only after the account is written, so whoever sees the new number may read the text.
    std::atomic<int> told;  // how often
    char account[200'000];
};
struct Shared {
    std::atomic<bool> stay, drive, rest;
    std::atomic<bool> peace;  // once all stand on the ground, or the match would end before the moment comes
    std::atomic<int> tell;    // how often they were asked to
    std::atomic<double> speed;  // until the moment has come
    Told by[kMostPeople];
};

std::string address_of(int number) { return fmt::format("127.0.0.{}", number + 11); }

// --- one process -------------------------------------------------------------------------------------------

void drive(Player& me, Pilot& pilot) {
    if (!me.alive || me.is_skydiving()) return;
    pilot.resting = true;
    if (me.vehicle) {  // to and fro: something may stand in the way
        // The key stays down between turns and changes only with the direction: at 7 s fmod gives
        // 1 and it drives forward, at 10 s it gives 4 and it goes back. The old key is released
        // first, or both would be down.
        static std::string_view held;
        const std::string_view wanted = std::fmod(me.time, 6) < 3 ? "move_forward" : "move_back";
        if (held == wanted) return;
        if (!held.empty()) Input::of_current().release(held);
        return Input::of_current().press(held = wanted);
    }
    VehicleBody* nearest = nullptr;
    for (VehicleBody* car : VehicleBody::all())
        if (car->alive && !car->driver && !car->is_water_only() &&
            (!nearest || glm::distance(car->world_position(), me.feet()) <
                             glm::distance(nearest->world_position(), me.feet())))
            nearest = car;
    static float asked = -kInfinity;  // [s]: who asks in every frame floods the host
    if (!nearest || me.time < asked + 1) return;
    asked = me.time;
    me.teleport_to(nearest->exit_point());
    nearest->use(me);
}

void tell(Told& it, const Net& net) {
    const Mode* mode = Mode::present() ? &Mode::current() : nullptr;
    const auto* me = dynamic_cast<const Player*>(Fighter::local());
    it.loads = mode && mode->state == Mode::State::LOADING;
    // A client that has lost its host may still show the old match as running, so one that is
    // reconnecting does not count.
    it.plays = mode && mode->state == Mode::State::PLAYING && !net.reconnecting();
    it.ended = mode && mode->state == Mode::State::ENDED;
    it.flies = me && me->sky_state == SkyState::PLANE;
    it.drives = me && me->vehicle && me->vehicle->speed() > 1.5f;
    it.hosts = net.is_host();
    it.seeks = net.reconnecting();
    const RoyaleView* royale = mode ? mode->royale_view() : nullptr;
    // A mode without this view says 100, so the moment "last", which needs 3 or fewer, cannot come
    // there.
    it.alive = royale ? royale->alive_count : 100;
    it.burning = royale && royale->shrinking;
    ++it.steps;
}

bool all_landed() {
    return std::ranges::none_of(Mode::current().combatants,
                                [](const auto& it) { return it && it->is_skydiving(); });
}

// The life of one child. The loop has no way out: a signal ends the process, from the watcher or
// from the kernel when the watcher dies.
void play(int number, const Order& order, Shared& shared) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);  // nobody is left behind
    const std::string folder = fmt::format("{}/{}", order.folder, number + 1);
    std::filesystem::create_directories(folder);
    if (!std::freopen((folder + "/log.txt").c_str(), "w", stdout)) return;
    use_own_address(address_of(number));
    tools::begin(folder);
    Game game;
    Game::Use use(game);
    Pilot& pilot = start_piloted(game, "Pessoa " + std::to_string(number + 1));
    SmallIslandMap::serve(game);
    game.fx_rng.set_state(order.seed * 100 + uint64_t(number));
    Net& net = Net::node();
    if (number == 0)
        net.host_game(order.port);
    else
        while (net.join_game(address_of(0), order.port) != 0) std::this_thread::yield();

    Told& mine = shared.by[number];
    bool hurried = false, peaceful = false;
    for (auto last = Steady::now();;) {
        const auto now = Steady::now();
        const double passed = std::chrono::duration<double>(now - last).count() * shared.speed;
        last = now;
        // With a slower clock the host would hear a flood.
        if (shared.speed > 1 && !std::exchange(hurried, true))
            Clock::replace(Clock::unix_time(), Clock::milliseconds());
        // Once replaced, the clock stays so, even when the speed is 1 again. It gets the same time
        // as the turn below, so what runs by the clock and what runs by the game keep step.
        if (hurried) Clock::advance(passed);
        game.turn(passed);
        if (number == 0 && int(net.players.size()) == order.people && net.match_settings.mode.empty())
            net.start_match(order.bots, 1, order.mode);
        tell(mine, net);
        // Cleared in every turn and set again below while a reason lasts, so the pilot wakes by
        // itself once the wish is withdrawn.
        pilot.resting = false;
        auto* me = dynamic_cast<Player*>(Fighter::local());
        // The last process drives. As there are at least two, that is never process 0, so the
        // driver outlives the first host.
        if (shared.drive && number == order.people - 1 && me) drive(*me, pilot);
        const bool watches = shared.drive && number != order.people - 1 && me && !me->is_skydiving();
        const bool peace = shared.peace && Mode::present() && all_landed();
        // Written only when peace begins or ends, so that in other turns the bots keep what the
        // mode or the lines below have set.
        if (std::exchange(peaceful, peace) != peace && Mode::present()) Mode::current().freeze_bots = peace;
        if (shared.stay || shared.rest || watches || peace) pilot.resting = true;
        if (Mode::present() && (shared.rest || watches))
            Mode::current().freeze_bots = true;  // nobody shoots the driver
        // drive may have pressed a key earlier in this turn, as its wish is not withdrawn.
        // Releasing it here, afterwards, lets the car come to a stop before the accounts are
        // compared.
        if (shared.rest) {
            for (const char* action : {"move_forward", "move_back"})
                if (me && me->vehicle) Input::of_current().release(action);
        }
        if (shared.tell > mine.told) {
            const std::string text = Mode::present() ? engine::join(account_of_match(), "\n") : "no match";
            // The last byte is never written and is zero from the start, so a longer text is cut
            // but still ends. strncpy fills the rest with zeros.
            std::strncpy(mine.account, text.c_str(), sizeof mine.account - 1);
            ++mine.told;
        }
        // At speed 8 a pause of 2 ms is 16 ms of game time, close to the usual 12, so the steps of
        // the game do not grow coarse.
        std::this_thread::sleep_for(std::chrono::milliseconds(shared.speed > 1 ? 2 : 12));
    }
}

// --- who watches them --------------------------------------------------------------------------------------

class Watch {
public:
    Watch(const Order& order, Shared& shared) : order_(order), shared_(shared) {}
    ~Watch() {
        // A 0 must be skipped, for kill with 0 would hit the whole process group, this one
        // included.
        for (pid_t process : processes_)
            if (process) kill(process, SIGKILL), waitpid(process, nullptr, 0);
    }
    void start() {
        for (int i = 0; i < order_.people; ++i) {
            // fork gives 0 in the child, which goes to play. The parent keeps the id at index i,
            // which is also the process number and its place in Shared::by.
            processes_.push_back(fork());
            if (processes_.back() == 0) play(i, order_, shared_);
        }
    }
    int run();

private:
    // Looks every 5 ms. With a condition that is never true it is a plain wait, and with zero or
    // negative seconds it returns false without asking.
    template <class Holds>
    bool until(double seconds, Holds holds) {
        const auto end = Steady::now() + std::chrono::duration<double>(seconds);
        while (Steady::now() < end) {
            if (holds()) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        return false;
    }
    // Numbers of the processes, not their ids. One that is killed or asleep has 0 in processes_
    // and is left out.
    std::vector<int> living() const {
        std::vector<int> all;
        for (size_t i = 0; i < processes_.size(); ++i)
            if (processes_[i]) all.push_back(int(i));
        return all;
    }
    template <class Is>
    int count(Is is) const {
        // Asks the living alone: the entry of a killed process stays in the shared memory with its
        // last flags, hosts among them.
        return int(std::ranges::count_if(living(), [&](int i) { return is(shared_.by[i]); }));
    }
    bool moment() const;
    bool lose_host();
    bool all_tell();
    int compare();

    Order order_;
    Shared& shared_;
    std::vector<pid_t> processes_;  // 0: killed
};

bool Watch::moment() const {
    const int all = int(living().size());
    const Told& host = shared_.by[0];
    if (order_.when == "load") return count([](const Told& it) { return it.loads.load(); }) == all;
    if (count([](const Told& it) { return it.plays.load(); }) < all) return false;
    if (order_.when == "plane") return count([](const Told& it) { return it.flies.load(); }) > 0;
    if (order_.when == "fire") return host.burning != 0;
    if (order_.when == "car") return count([](const Told& it) { return it.drives.load(); }) > 0;
    if (order_.when == "last") return host.alive <= 3;
    return true;
}

bool Watch::lose_host() {
    const std::vector<int> all = living();
    const auto host = std::ranges::find_if(all, [this](int i) { return shared_.by[i].hosts.load(); });
    if (host == all.end()) return false;
    pid_t& process = processes_[size_t(*host)];
    const pid_t asleep = order_.sleeps > 0 ? process : 0;
    kill(process, asleep ? SIGSTOP : SIGKILL);
    // A stopped process does not end, so waiting for it here would block.
    if (!asleep) waitpid(process, nullptr, 0);
    // Out of the living at once, or its old hosts flag would answer the question who hosts now.
    // The reference lets a sleeper get its id back below.
    process = 0;
    const auto died = Steady::now();
    const auto since = [&] { return std::chrono::duration<double>(Steady::now() - died).count(); };
    const auto hosts = [this] { return count([](const Told& it) { return it.hosts.load(); }); };
    const auto in_it = [](const Told& it) { return (it.plays || it.ended || it.loads) && !it.seeks; };
    if (!until(living().size() == 1 ? kAlone : kAllowed, [&] { return hosts() > 0; }))
        return fmt::print("nobody went on\n"), false;
    fmt::print("the match goes on after {:.1f} s", since());
    // With --hosts 2 the first call goes from 2 to 1 and calls itself while the others may still
    // be seeking; the second call finds 1 and goes on to the end.
    if (order_.hosts > 1 && --order_.hosts > 0) return fmt::print("\n"), lose_host();
    const bool back = until(kAllowed, [&] { return count(in_it) == int(living().size()); });
    fmt::print(", {} after {:.1f} s\n", back ? "all are back" : "not all are back", since());
    if (asleep) {
        // Waits for the rest of the sleep: of 30 s, with 12 gone, 18. If more time has passed
        // already, it does not wait.
        until(order_.sleeps - since(), [] { return false; });
        kill(asleep, SIGCONT);
        // Counted among the living again, so it must be in the match too, and with hosts() == 1
        // only one of the old and the new host may still be hosting.
        process = asleep;
        const bool joins =
            until(kAllowed, [&] { return hosts() == 1 && count(in_it) == int(living().size()); });
        fmt::print("the old host {} after {:.1f} s\n", joins ? "plays with them" : "plays elsewhere",
                   since());
    }
    // Each process may look well while two of them host, so the hosts are counted again after some
    // time to settle.
    until(20, [] { return false; });
    if (hosts() != 1) return fmt::print("{} matches\n", hosts()), false;
    return back;
}

bool Watch::all_tell() {
    // Both counters start at 0 and rise by one, so an equal number means an answer to this very
    // question.
    ++shared_.tell;
    return until(60, [this] {
        return count([this](const Told& it) { return it.told == shared_.tell; }) == int(living().size());
    });
}

int Watch::compare() {
    constexpr int kTries = 10;
    shared_.rest = true;
    const auto same = [this] {
        const char* first = shared_.by[living().front()].account;
        return std::ranges::all_of(living(),
                                   [&](int i) { return !std::strcmp(shared_.by[i].account, first); });
    };
    // Asks at least once, then again only while the accounts differ: news under way is no
    // difference, but ten rounds are the limit.
    for (int tries = 0; tries < kTries && (tries == 0 || !same()); ++tries) {
        until(5, [] { return false; });  // the last news may be on its way
        if (!all_tell()) return fmt::print("somebody hangs\n"), 1;
    }
    std::vector<std::string> host;
    for (int i : living())
        if (shared_.by[i].hosts) host = engine::split(shared_.by[i].account, "\n");
    int different = 0;
    for (int i : living()) different += print_differences(host, engine::split(shared_.by[i].account, "\n"));
    fmt::print("{} things and fighters in {} processes, {} differences\n", host.size(), living().size(),
               different);
    return different;
}

int Watch::run() {
    const auto plays = [](const Told& it) { return it.plays || it.ended; };
    const auto playing = [&] { return count(plays) > 0; };
    const auto all_play = [&] { return count(plays) == int(living().size()); };
    if (order_.when == "fire" || order_.when == "last" || order_.when == "car") {
        if (!until(240, playing)) return fmt::print("the match never began\n"), 1;
        if (order_.when != "car") shared_.speed = 8;
    }
    shared_.drive = order_.when == "car";
    shared_.stay = order_.when == "plane";
    shared_.peace = order_.when == "fire";
    if (!until(order_.patience, [this] { return moment(); })) {
        fmt::print("the moment never came\n");
        for (int i : living()) {
            const Told& it = shared_.by[i];
            fmt::print("  {}: {} turns{}{}{}{}{}{}\n", i + 1, it.steps.load(), it.hosts ? ", hosts" : "",
                       it.loads ? ", loads" : "", it.plays ? ", plays" : "", it.flies ? ", flies" : "",
                       it.seeks ? ", seeks its host" : "", it.ended ? ", has ended" : "");
        }
        return 1;
    }
    shared_.speed = 1;
    shared_.stay = shared_.peace = false;
    if (order_.when == "play") until(5, [] { return false; });
    if (!lose_host()) return 1;
    if (!until(order_.patience, all_play)) return fmt::print("the match never began\n"), 1;
    // Made into 0 or 1, since an exit status keeps only 8 bits and 256 differences would pass for
    // none.
    return compare() > 0;
}

int usage() {
    std::cerr << "survive MODE [--when load|play|plane|fire|car|last] [--people N] [--bots N] [--hosts N] "
                 "[--seed N] "
                 "[--port N]\nModes: tdm gungame br resurgence\n";
    return 2;
}

}  // namespace

int main(int count, char** words) {
    if (count < 2) return usage();
    std::setvbuf(stdout, nullptr, _IOLBF, BUFSIZ);
    Order order;
    order.mode = words[1];
    if (!tools::read_words({words + 2, words + count}, {{"--when", &order.when},
                                                        {"--people", &order.people},
                                                        {"--bots", &order.bots},
                                                        {"--hosts", &order.hosts},
                                                        {"--seed", &order.seed},
                                                        {"--patience", &order.patience},
                                                        {"--sleeps", &order.sleeps},
                                                        {"--port", &order.port}}))
        return usage();
    order.people = std::clamp(order.people, 2, kMostPeople);
    // Mapped before the fork and shared, so the children write into the same pages that the
    // watcher reads; a private map would give each a copy.
    void* memory = mmap(nullptr, sizeof(Shared), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (memory == MAP_FAILED) return 1;
    Shared& shared = *new (memory) Shared{};
    // The zero from Shared{} would stop the game's time, so this is set before the first child
    // starts.
    shared.speed = 1;
    int result = 1;
    {
        Watch watch(order, shared);  // they end with it
        watch.start();
        result = watch.run();
    }
    if (result == 0)
        std::filesystem::remove_all(order.folder);
    else
        fmt::print("{} holds what each process said\n", order.folder);
    return result;
}
