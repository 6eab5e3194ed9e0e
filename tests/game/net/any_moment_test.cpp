// People press anything while others come, go, lose their lines and take over: afterwards every machine tells of the
// same match, and nobody is left outside it. For whoever changes who may join, return or follow:
//
//     SEED=7 ACTS=120 PEOPLE=5 build/tests/test_game_net --gtest_also_run_disabled_tests --gtest_filter='*AnyMoment*/br'
//
// SERVED=1 before it: they play on a server. PLAXEN_REDE=1 tells what they said to each other.
// The usual tests leave it out: who follows a host is drawn, so no two runs are the same. When all machines that know the
// match die together, or two people have missed different news of who follows, it may report what nobody can mend.
#include <fmt/format.h>

#include <set>

#include "engine/scene/window.h"
#include "engine/ui/controls.h"
#include "game/hud/pause_menu.h"
#include "game/menu/settings/settings_menu.h"
#include "game/net/parts/world_data.h"
#include "game/player/player.h"
#include "game/shared/matches.h"
#include "game/shared/mode_views.h"
#include "game/shared/screens.h"
#include "game/shared/shop.h"
#include "game/weapons/combat.h"
#include "game/weapons/weapon.h"
#include "tests/game/net/room.h"
#include "tests/support/temp_folder.h"

namespace game {
namespace {

int wanted(const char* name, int otherwise) {
    const char* text = std::getenv(name);
    return text ? std::atoi(text) : otherwise;
}

struct Person {
    std::string name, folder;
    Machine* at = nullptr;  // null: the game is closed
    double frame = kStep, owed = 0;
    double silent = 0;   // [s] that the line still is
    double back_in = 0;  // [s] until the game is started again
    bool plays = false;  // or should
};

struct Crowd {
    TempFolder folder;
    Rng rng;
    Room room;
    std::vector<std::unique_ptr<Person>> people;
    std::string mode, done;
    bool host_lost = false, all_gone = false;

    Crowd(int seed, std::string mode, int count)
        : room(mode == "br" || mode == "resurgence" ? Matches::island : Matches::real),
          mode(std::move(mode)) {
        rng.set_state(uint64_t(seed));
        engine::Machine::set_development_run(false);  // so that they keep how they come back
        constexpr const char* kNames[] = {"Rui", "Ana", "Bia", "Cid", "Dri", "Eva"};
        constexpr double kFrames[] = {1.0 / 60, 1.0 / 24, 1.0 / 144, 1.0 / 60, 1.0 / 30, 1.0 / 90};
        for (int i = 0; i < count; ++i) {
            auto& it = *people.emplace_back(std::make_unique<Person>());
            it.name = kNames[i];
            it.frame = kFrames[i];
            it.folder = folder.path + "/" + it.name;
            std::filesystem::create_directories(it.folder);
            it.at = i == 0 ? &room.host() : &room.add(it.name);
            fit(it);
        }
    }
    ~Crowd() {
        UserFiles::finish_writes();
        engine::Machine::set_development_run(true);
    }
    void fit(Person& it) {
        it.at->game.register_scene("menu", [] { return make<Object>(); });
        it.at->game.state<Controls>().window = {1280, 720};
    }
    template <class Do>
    decltype(auto) in(Person& it, Do what) {
        UserFiles::set_folder(it.folder);
        struct Files {
            ~Files() { UserFiles::finish_writes(); }
        } files;
        return it.at->in(what);
    }
    GameMode* match(Person& it) { return it.at ? dynamic_cast<GameMode*>(it.at->game.scene()) : nullptr; }
    Player* me(Person& it) { return match(it) ? match(it)->player : nullptr; }

    void run(double seconds) {
        for (int steps = int(std::ceil(seconds * 60)); steps > 0; --steps) {
            for (auto& it : people) step(*it);
            room.line.advance(kStep);
            Clock::advance(kStep);
        }
    }
    void step(Person& it) {
        if (!it.at) {
            if (it.back_in > 0 && (it.back_in -= kStep) <= 0) come_back(it);
            return;
        }
        if (it.silent > 0 && (it.silent -= kStep) <= 0) room.line.silence(it.at->address, false);
        it.owed += kStep;
        if (it.owed < it.frame) return;
        UserFiles::set_folder(it.folder);
        for (; it.owed >= it.frame; it.owed -= it.frame) {
            it.at->game.turn(it.frame);
            it.at->game.finish_jobs();  // or each run would differ
        }
        UserFiles::finish_writes();
    }
    void load(const auto& until, double most) {
        for (double time = 0; time < most && !until(); time += 0.05) run(0.05);
    }

    // --- what happens to their games ---------------------------------------------------------------------------
    std::vector<Person*> those(const auto& which) {
        std::vector<Person*> found;
        for (auto& it : people)
            if (it->at && which(*it)) found.push_back(it.get());
        return found;
    }
    std::vector<Person*> hosts() {
        return those([](Person& it) { return it.at->net->is_host(); });
    }
    bool is_over() {  // and needs no host any more
        return !those([this](Person& it) {
                    return match(it) && match(it)->state == Mode::State::ENDED;
                }).empty();
    }
    static bool is_server(Person& it) { return it.at && it.at->net->dedicated(); }
    bool in_match(Person& it) { return it.at && it.at->net->is_online() && match(it); }
    void begin(int bots) {
        Person& host = *people[0];
        if (wanted("SERVED", 0))
            in(host, [&] {
                host.at->net->leave();
                host.at->net->serve_over(room.line.host(), mode, bots, 1);
            });
        for (auto& it : people)
            if (it.get() != &host) in(*it, [&] { it->at->net->join_game(host.at->address); });
        run(2);
        if (is_server(host))
            run(30);
        else
            in(host, [&] { host.at->net->start_match(bots, 1, mode); });
        for (auto& it : people) it->plays = !is_server(*it);
        run(1);
    }
    void end() {
        const std::vector<Person*> hosting = hosts();
        if (hosting.size() != 1 || !match(*hosting[0]) || match(*hosting[0])->state != Mode::State::PLAYING)
            return;
        done += stamp() + "the match ends";
        in(*hosting[0], [&] {
            ModeEvents& events = ModeEvents::current();
            Mode::current().bomb_view() ? events.bomb_match_end(1) : events.match_ended(nullptr);
        });
    }
    // The host wants another one; whoever is not in the room then has to wait.
    bool plays_again() {
        run(rng.real(0, 6));
        if (rng.real() < 0.5) trouble(), run(rng.real(0, 20));
        const std::vector<Person*> hosting = hosts();
        if (hosting.size() != 1) return false;
        Person& host = *hosting[0];
        if (!in(host, [&] { return host.at->net->can_rematch(); })) return false;
        done += stamp() + "another match";
        in(host, [&] { host.at->net->rematch(); });
        std::set<std::string> here;
        for (const auto& [peer, name] : host.at->net->players) here.insert(name);
        for (auto& it : people) it->plays = it->at && here.contains(it->name);
        run(1);
        if (rng.real() < 0.3) trouble();
        load([&] { return all_play(); }, 120);
        return true;
    }
    bool all_play() {
        return std::ranges::all_of(people, [&](auto& it) {
            return !it->at || !it->plays || (match(*it) && match(*it)->state != Mode::State::LOADING);
        });
    }
    std::string state(Person& it) {
        if (!it.at) return "closed";
        const Net& net = *it.at->net;
        const GameMode* mode = match(it);
        return fmt::format("{}{}{}",
                           net.is_host()     ? "host"
                           : net.is_online() ? "client"
                                             : "offline",
                           net.reconnecting() ? " seeking" : "",
                           !mode                                 ? " in no match"
                           : mode->state == Mode::State::LOADING ? " loading"
                           : mode->state == Mode::State::ENDED   ? " at the end"
                                                                 : "");
    }
    std::string stamp() {
        std::string text = fmt::format("\n{:.1f} (", Clock::milliseconds() / 1000.0);
        for (auto& it : people) text += it->name + " " + state(*it) + ", ";
        return text + ") ";
    }
    void close(Person& it, double back) {  // nobody is told
        done += stamp() + fmt::format("{}'s game dies, back in {:.1f}", it.name, back);
        host_lost |= it.at->net->is_host();
        room.kill(*it.at);
        it.at = nullptr;
        if (those([&](Person& one) { return in_match(one); }).empty()) all_gone = true;
        it.silent = 0;
        it.back_in = back;
    }
    void come_back(Person& it) {
        it.at = &room.add(it.name);
        it.at->net->my_name = it.name;
        fit(it);
        const bool may = in(it, [] { return Net::can_rejoin_saved(); });
        done += stamp() +
                fmt::format("{} starts the game again{}", it.name, may ? "" : ", no way back is offered");
        it.plays = may;
        if (may) in(it, [&] { it.at->net->rejoin_saved(); });
    }
    void leave(Person& it) {
        done += stamp() + fmt::format("{} leaves", it.name);
        host_lost |= it.at->net->is_host();
        in(it, [&] {
            it.at->net->leave();
            it.at->game.change_scene("menu");
        });
        it.plays = false;
    }
    void cut(Person& it) {
        done += stamp() + fmt::format("{}'s line is cut", it.name);
        if (const int id = in(it, [] { return Messenger::of_current().my_id(); })) room.line.cut(id);
    }
    void silence(Person& it, double time) {
        done += stamp() + fmt::format("{} is not heard for {:.1f}", it.name, time);
        room.line.silence(it.at->address);
        it.silent = time;
    }
    void trouble() {
        const std::vector<Person*> playing = those([&](Person& it) { return in_match(it); });
        if (playing.empty()) return;
        Person& it = *playing[size_t(rng.whole(0, int(playing.size()) - 1))];
        const bool host = it.at->net->is_host();
        const double what = is_server(it) ? 0 : rng.real();
        if (what < 0.35)
            host ? silence(it, rng.real(0.5, 13)) : cut(it);
        else if (what < 0.65)
            silence(it, rng.real(0.5, host ? 13 : 30));
        else if (what < 0.9)
            close(it, rng.real(0.5, 30));
        else if (playing.size() > 2)
            leave(it);
    }

    // --- what they do ------------------------------------------------------------------------------------------
    void key(Person& it) {
        constexpr Key kKeys[] = {key::escape, 'N', 'I', key::tab, key::enter, key::space, 'F', 'F', 'F', 'G',
                                 'M',         'T', 'W', 'W',      'C',        'X',        'R', 'Q', 'E', '1',
                                 '2',         '3', '4', '5',      'V',        'B',        'H', 'Z', 'S', 'A'};
        const Key code = kKeys[rng.whole(0, int(std::size(kKeys)) - 1)];
        done += fmt::format(" {} key {}", it.name, code);
        const bool held = rng.real() < 0.3;
        in(it, [&] { Input::of_current().push(InputEvent::of_key(code, true)); });
        if (held) run(0.4);
        if (it.at) in(it, [&] { Input::of_current().push(InputEvent::of_key(code, false)); });
    }
    bool may_press(Button& it) const {
        if (!it.visible_on_screen()) return false;
        if (Screens::current().in_menu() && !it.nearest_above<PauseMenu>() &&
            !it.nearest_above<SettingsMenu>())
            return false;
        for (const char* no : {"Sair", "JOGAR", "Medir", "VOLTAR", "Menu", "Reiniciar"})
            if (it.text().starts_with(no)) return false;
        return true;
    }
    void click(Person& it) {
        in(it, [&] {
            Vec2 at{float(rng.real(0, 1280)), float(rng.real(0, 720))};
            std::vector<Button*> buttons = it.at->game.scene()->find_all<Button>();
            std::erase_if(buttons, [this](Button* b) { return !may_press(*b); });
            if (Screens::current().in_menu() && buttons.empty()) return;
            if (!buttons.empty())
                at = buttons[size_t(rng.whole(0, int(buttons.size()) - 1))]->screen_rect().center();
            done += fmt::format(" {} clicks {:.0f} {:.0f}", it.name, at.x, at.y);
            const int button = rng.real() < 0.8 ? mouse::left : mouse::right;
            for (const bool pressed : {true, false})
                Input::of_current().push(InputEvent::of_button(button, pressed, at));
        });
    }
    void shoot(Person& by) {
        in(by, [&] {
            GameMode& here = *match(by);
            std::vector<Fighter*> others;
            for (const Ref<Fighter>& one : here.combatants)
                if (one && one->alive && one != here.player) others.push_back(one.get());
            if (others.empty() || !here.player->alive) return;
            Fighter& victim = *others[size_t(rng.whole(0, int(others.size()) - 1))];
            done += fmt::format(" {} shoots {}", by.name, victim.display_name);
            const Vec3 chest = victim.world_position() + Vec3(0, 1.1f, 0), eye = chest + Vec3(0, 0, 2);
            Combat::fire({.shooter = *here.player, .eye = eye, .directions = {normalise(chest - eye)}},
                         damage_of(WeaponData::get_def("awm")));
        });
    }
    void fall(Person& it) {
        done += fmt::format(" {} falls", it.name);
        in(it, [&] { me(it)->take_damage(1000, me(it)->feet(), nullptr, Damage{}); });
    }
    void drive(Person& it) {
        in(it, [&] {
            for (VehicleBody* car : VehicleBody::all()) {
                if (!car->may_board(*me(it))) continue;
                done += fmt::format(" {} drives {}", it.name, car->net_id);
                me(it)->teleport_to(car->exit_point());
                return car->use(*me(it));
            }
        });
    }
    void act() {
        const std::vector<Person*> playing = those([&](Person& it) {
            return in_match(it) && match(it)->state == Mode::State::PLAYING && me(it) && !is_server(it);
        });
        if (playing.empty()) return run(0.5);
        Person& it = *playing[size_t(rng.whole(0, int(playing.size()) - 1))];
        const double what = rng.real();
        if (what < 0.5)
            key(it);
        else if (what < 0.8)
            click(it);
        else if (what < 0.93)
            shoot(it);
        else if (what < 0.96 && me(it)->alive)
            drive(it);
        else if (me(it)->alive)
            fall(it);
        run(rng.real() < 0.7 ? 0.05 : rng.real(0, 1.5));
    }

    // --- afterwards --------------------------------------------------------------------------------------------
    void rest() {
        done += stamp() + "rest";
        for (auto& it : people) {
            if (it->silent > 0) it->silent = kStep;
            if (it->back_in > 0) it->back_in = kStep;
        }
        load([&] { return settled(); }, 120);
        for (int i = 0; i < 4; ++i) {
            for (auto& it : people)
                if (match(*it))
                    in(*it, [&] {
                        if (Screens::current().in_menu())
                            for (bool pressed : {true, false})
                                Input::of_current().push(InputEvent::of_key(key::escape, pressed));
                    });
            run(0.1);
        }
        run(4);
    }
    bool settled() {
        const auto seeks = those([](Person& it) { return it.at->net->reconnecting(); });
        const auto clients =
            those([](Person& it) { return it.at->net->is_online() && !it.at->net->is_host(); });
        const size_t with = hosts().size();
        return all_play() && seeks.empty() && (with == 1 || (with == 0 && clients.empty()));
    }
    std::string difference() {
        std::string all;
        auto same = [&](const auto& a, const auto& b, std::string what) {
            if (a != b) all += fmt::format("{}: {} but {}\n", what, a, b);
        };
        const std::vector<Person*> hosting = hosts();
        if (all_gone) return all;
        if (hosting.size() != 1) {
            if (mode == "bomb" && host_lost && hosting.empty()) return all;
            all += fmt::format("{} hosts:", hosting.size());
            for (Person* it : hosting) all += " " + it->name;
            return all + "\n";
        }
        Person& first = *hosting[0];
        if (!match(first)) return is_server(first) ? all : first.name + " hosts no match\n";
        const GameMode& his = *match(first);
        std::map<std::string, const Fighter*> there;
        std::set<std::string> here, persons;
        for (auto& it : people) persons.insert(it->name);
        for (const auto& [peer, name] : first.at->net->players) here.insert(name);
        for (const Ref<Fighter>& one : his.combatants)
            if (one) there[one->display_name] = one.get();
        for (auto& who : people) {
            if (!who->at || !who->plays) continue;
            if (!in_match(*who) || who->at->net->reconnecting()) {
                std::string why;
                for (const std::string& it : who->at->said) why += " " + it;
                all += fmt::format("{} is outside ({}):{}\n", who->name, state(*who), why);
                continue;
            }
            const GameMode& its = *match(*who);
            const std::string name = who->name;
            same(int(its.state), int(his.state), name + " state");
            same(who->at->net->players.size(), first.at->net->players.size(), name + " players");
            if (its.state != Mode::State::PLAYING) continue;
            bomb(*who, first, all);
            std::set<std::string> met;
            for (const Ref<Fighter>& one : its.combatants) {
                if (!one) continue;
                const bool again = !met.insert(one->display_name).second;
                if (again && one->alive) all += fmt::format("{} sees {} twice\n", name, one->display_name);
                const auto it = there.find(one->display_name);
                if (again || it == there.end()) continue;
                const std::string text = name + " sees " + one->display_name + " ";
                same(one->alive, it->second->alive, text + "alive");
                same(one->downed, it->second->downed, text + "downed");
                // Nobody counts for this machine.
                const bool gone = persons.contains(one->display_name) && !here.contains(one->display_name);
                if (!gone) same(one->kills, it->second->kills, text + "kills");
                if (!gone) same(one->deaths, it->second->deaths, text + "deaths");
                same(one->team, it->second->team, text + "team");
                if (!one->alive || !it->second->alive) continue;
                same(one->vehicle ? one->vehicle->net_id : -1,
                     it->second->vehicle ? it->second->vehicle->net_id : -1, text + "car");
                same(int(one->sky_state), int(it->second->sky_state), text + "sky");
                const bool near = glm::distance(one->world_position(), it->second->world_position()) < 2.5f;
                if (one->sky_state == SkyState::NONE) same(near, true, text + "near");
            }
            for (const auto& [id, one] : there)
                if (!met.contains(id) && one->alive) all += fmt::format("{} does not see {}\n", name, id);
            things(*who, first, all);
        }
        return all;
    }
    void bomb(Person& who, Person& first, std::string& all) {
        const BombView *it = match(who)->bomb_view(), *his = match(first)->bomb_view();
        if (!it) return;
        auto carrier = [](const BombView& v) { return v.bomb_carrier ? v.bomb_carrier->display_name : ""; };
        const auto text = [&](const BombView& v) {
            return fmt::format("{} {} {}:{} round {} carried by {}", v.phase, v.bomb_state, v.score[0],
                               v.score[1], v.round_no, carrier(v));
        };
        if (text(*it) != text(*his)) all += fmt::format("{}: {} but {}\n", who.name, text(*it), text(*his));
    }
    void things(Person& who, Person& first, std::string& all) {
        const auto listed = [&](Person& it) {
            const WorldData world =
                in(it, [] { return dynamic_cast<NetGame&>(Replication::current()).all_that_stands(0); });
            std::set<std::string> found;
            for (const auto& one : world.boxes) found.insert(fmt::format("box {}", one.id));
            for (const auto& one : world.loot)
                found.insert(fmt::format("{} {}", one.item.id + one.item.type, one.id));
            for (const auto& one : world.chests)
                found.insert(fmt::format("chest {} {}", one.id, one.record.is_open));
            for (size_t i = 0; i < world.vehicles.size(); ++i)
                found.insert(fmt::format("car {} of {} driven by {} {}", i, world.vehicles[i].owner,
                                         world.vehicles[i].driver, world.vehicles[i].alive));
            return found;
        };
        if (&who == &first) return;
        const std::set<std::string> here = listed(who), his = listed(first);
        for (const std::string& it : here)
            if (!his.contains(it)) all += fmt::format("{} alone has {}\n", who.name, it);
        for (const std::string& it : his)
            if (!here.contains(it)) all += fmt::format("{} lacks {}\n", who.name, it);
    }
    void agree() {
        std::string left = difference();
        for (int i = 0; i < 30 && !left.empty(); ++i) run(0.1), left = difference();
        EXPECT_EQ(left, "") << done;
        done.clear();
    }
};

struct AnyMoment : testing::TestWithParam<const char*> {};

TEST_P(AnyMoment, DISABLED_LeavesOneMatchWithEverybodyInIt) {
    const int seed = wanted("SEED", 1), acts = wanted("ACTS", 60), people = wanted("PEOPLE", 4);
    for (int turn = 0; turn < wanted("MATCHES", 1) && !HasFailure(); ++turn) {
        Crowd crowd(seed + turn, GetParam(), people);
        crowd.begin(2);
        if (crowd.rng.real() < 0.3) crowd.trouble();  // while all load
        crowd.load([&] { return crowd.all_play(); }, 60);
        for (int i = 0; i < acts && !HasFailure(); ++i) {
            if (crowd.rng.real() < 0.02) crowd.end();
            if (crowd.is_over() && !crowd.plays_again()) break;
            if (crowd.rng.real() < 0.08) crowd.trouble();
            crowd.act();
            if (i % 30 < 29) continue;
            crowd.rest();
            crowd.agree();
        }
        if (HasFailure()) std::printf("SEED=%d\n", seed + turn);
    }
}
INSTANTIATE_TEST_SUITE_P(, AnyMoment, testing::Values("tdm", "gungame", "bomb", "br", "resurgence"),
                         [](const auto& it) { return std::string(it.param); });

}  // namespace
}  // namespace game
