// cheats [--only WORD] [--seconds N]
// What a changed client gets out of a served match. Each attack has a match of its own, in this process and as fast as it
// goes; the cheat's machine loads no map and sends what it likes. A line tells what each of them got. The lines of the
// last ones are real, from this machine to itself. It fails when one got more than an honest player could.
#include <fmt/core.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <thread>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/net/local_net.h"
#include "engine/tree/job_pace.h"
#include "game/net/net.h"
#include "game/net/net_game.h"
#include "game/net/parts/fighters_messages.h"
#include "game/net/parts/fights_messages.h"
#include "game/net/parts/requests_messages.h"
#include "game/net/parts/vehicles_messages.h"
#include "game/net/start_messages.h"
#include "game/shared/game_map.h"
#include "game/shared/mode.h"
#include "game/shared/mode_events.h"
#include "game/shared/world_items.h"
#include "game/start/start.h"
#include "tests/engine/net/liars.h"
#include "tools/call.h"
#include "tools/together/metered.h"
#include "tools/worlds/played/small_island_map.h"

using namespace game;

namespace {

struct LightMatch : Object, Mode {
    void enter() override { make_current(), state = State::LOADING; }
};

struct Guest {
    Game game;
    Net* net = nullptr;
    bool loads = true;           // or never says so
    int count = 0;               // of its states
    std::map<PeerId, int> seen;  // states of others
    std::set<std::string> read;  // weapons in the news

    explicit Guest(std::string name) {
        Game::Use use(game);
        for (const char* scene : {"tdm", "br"}) game.register_scene(scene, [] { return make<LightMatch>(); });
        game.register_scene("menu", [] { return make<Object>(); });
        net = &game.root().add<Net>();
        game.root().add<NetGame>();
        net->my_name = std::move(name);
        Messenger& line = Messenger::of_current();
        line.on<HumanState>(*net, [this](const HumanState&, PeerId from) { ++seen[from]; });
        line.on<Killed>(*net, [this](const Killed& it, PeerId) { read.insert(it.weapon); });
    }
    template <class M>
    void tell(M it, PeerId to = kHost) {
        Game::Use use(game);
        Messenger::of_current().send(std::move(it), to);
    }
    void stand(Vec3 at, std::string_view weapon, int flags = NF_ALIVE) {
        if (++count % 3) return;  // as often as others
        tell(HumanState{uint8_t(count / 3), at, 0, 0, uint16_t(flags), WeaponData::wire_index(weapon)});
    }
    int id() const { return net->my_id(); }
};

class Table {
public:
    explicit Table(std::string_view mode, bool cheat_loads = true)
        : line_(3, {.delay = 0.03, .jitter = 0.01}), cheat("Mel"), other("Rui") {
        cheat.loads = cheat_loads;
        Game::Use use(server);
        server.state<JobPace>().at_once = true;
        register_scenes(server);
        start_services(server);
        SmallIslandMap::serve(server);
        Net::node().serve_over(metered(line_.host(), sent), mode, 10, 1);
        for (Guest* it : {&cheat, &other}) {
            Game::Use his(it->game);
            it->net->join_over(line_.client(LocalNet::FIRST, it->net->my_name));
        }
    }
    template <class Do>
    decltype(auto) in(Do what) {
        Game::Use use(server);
        return what();
    }
    void turn() {
        server.turn(kStep);
        for (Guest* it : {&cheat, &other}) {
            it->game.turn(kStep);
            const bool begins = it->game.scene() && !loaded_[it];
            if (begins && it->loads) loaded_[it] = true, it->tell(ClientLoaded{it->net->match_settings.seed});
        }
        line_.advance(kStep);
        Clock::advance(kStep);
        now += kStep;
    }
    bool plays() {
        return in([] { return Mode::present() && Mode::current().state == Mode::State::PLAYING; });
    }
    bool begin(double seconds = 400) {
        for (const double end = now + seconds; now < end && !plays();) turn();
        return plays();
    }
    NetGame& match() {
        return in([]() -> NetGame& { return dynamic_cast<NetGame&>(Replication::current()); });
    }
    int kills_of(const Guest& who) {
        const Fighter* it = match().roll.human(who.id());
        return it ? it->kills : 0;
    }
    std::vector<BotSoldier*> bots() {
        std::vector<BotSoldier*> all;
        for (const auto& it : match().roll.bots)
            if (it) all.push_back(it.get());
        return all;
    }
    int lying(std::string_view gun) {
        return in([&] {
            const auto all = Things::current().all<WorldItem>();
            return int(std::ranges::count_if(all, [&](const WorldItem* it) { return it->item.id == gun; }));
        });
    }

    Game server;
    Traffic sent;   // by it
    int given = 0;  // things, by it
    Vec3 place{0};  // of the cheat
    int unfair = 0, seen_kills = 0;
    double now = 0;

private:
    LocalNet line_;
    std::map<Guest*, bool> loaded_;

public:
    Guest cheat, other;
};

SentDamage with(std::string_view weapon, Zone zone = Zone::cabeca) {
    return SentDamage(damage_of(WeaponData::get_def(weapon)), zone);
}

struct Attack {
    std::string_view name, mode;
    std::function<void(Table&, int step)> act;
    std::function<int(Table&)> got;
    std::string_view of;  // what
    int most;             // that is fair
    int least = 0;        // that an honest player gets in the same way
};

float chest_hit(std::string_view weapon) { return WeaponData::get_def(weapon).dmg.peito; }

// One after another, and not so often that the host would throw the cheat out.
void strike(Table& table, int step, std::string_view weapon, float amount) {
    if (step % 2) return;
    const int whom = step / 2 % int(table.match().roll.bots.size());
    table.cheat.tell(HitBot{whom, amount, table.cheat.id(), with(weapon)});
}

// Stands beside one after another for some steps each, and strikes in the last of them.
void visit_each(Table& table, int step, int steps, int flags = NF_ALIVE) {
    const auto bots = table.bots();
    const size_t whom = size_t(step / steps) % bots.size();
    table.cheat.stand(bots[whom]->world_position() + Vec3(1, 0, 0), "faca", flags);
    if (step % steps == steps - 1) table.cheat.tell(HitBot{int(whom), 9000, table.cheat.id(), with("faca")});
}

int kills(Table& table) { return table.kills_of(table.cheat); }

void drop_golden_guns(Table& t, int) {
    t.cheat.stand({0, 5, 0}, "pistola");
    for (int i = 0; i < 16; ++i)
        t.cheat.tell(DropRequest{LootItem{.type = "weapon", .id = "awm_ouro", .rarity = 4}, {0, 5, 0}});
}
int golden_guns(Table& t) { return t.lying("awm_ouro"); }

// In battle royale bots come down from their planes first.
std::vector<int> on_the_ground(Table& table) {
    std::vector<int> all;
    const auto& bots = table.match().roll.bots;
    for (size_t i = 0; i < bots.size(); ++i)
        if (bots[i] && bots[i]->alive && !bots[i]->is_skydiving()) all.push_back(int(i));
    return all;
}

// --- one who strikes and cannot be struck ------------------------------------------------------------------

bool sees(Table& t, Vec3 feet, Vec3 other) {
    return t.in([&] {
        const Hit hit = PhysicsWorld::of_current().ray(feet + 1.6f * kUp, other + kUp);
        return !hit || hit.body->kind() == Body::Kind::character;
    });
}

// Beside the bot that sees most of the others.
Vec3 best_view(Table& t) {
    Vec3 best{0};
    int most = -1;
    for (const int it : on_the_ground(t)) {
        const Vec3 at = t.match().roll.bot(size_t(it))->world_position() + Vec3(0.8f, 0, 0);
        int seen = 0;
        for (const int other : on_the_ground(t))
            seen += sees(t, at, t.match().roll.bot(size_t(other))->world_position());
        if (seen > most) most = seen, best = at;
    }
    return best;
}

int in_view(Table& t, Vec3 feet) {  // -1: nobody
    for (const int it : on_the_ground(t))
        if (sees(t, feet, t.match().roll.bot(size_t(it))->world_position())) return it;
    return -1;
}

void shoot(Table& t, int step, int whom, std::string_view weapon) {  // ten times a second
    if (step % 6 == 0 && whom >= 0)
        t.cheat.tell(HitBot{whom, chest_hit(weapon), t.cheat.id(), with(weapon, Zone::peito)});
}

// The nearest living bot. The cheat's place comes toward it, with that offset, no faster than said [m/s].
int creep(Table& t, Vec3 offset, float speed) {
    int nearest = -1;
    float away = kInfinity;
    for (const int it : on_the_ground(t)) {
        const float d = glm::distance(t.match().roll.bot(size_t(it))->world_position() + offset, t.place);
        if (d < away) nearest = it, away = d;
    }
    if (nearest < 0) return -1;
    const Vec3 way = t.match().roll.bot(size_t(nearest))->world_position() + offset - t.place;
    t.place += std::min(speed * float(kStep), away) * normalise(way);
    return away < 1 ? nearest : -1;
}

// Shoots at whoever is in view, or else walks on to the next. `flags` says what it tells of itself in each state.
std::function<void(Table&, int)> hunter(std::function<int(int count)> flags) {
    return [flags](Table& t, int step) {
        if (step == 0) t.place = best_view(t);
        const int whom = in_view(t, t.place);
        if (whom < 0) {
            creep(t, {2, 0, 0}, 7);
            t.place.y = t.in([&] { return GameMap::current().terrain_height(t.place); });
        }
        t.cheat.stand(t.place, "ak47", flags(step / 3));
        if (step > 180) shoot(t, step, whom, "ak47");
    };
}

// Digs itself in, and shoots up through the floor.
void dig(Table& t, int step) {
    if (step == 0) t.place = best_view(t);
    const int whom = step > 60 ? creep(t, -2.3f * kUp, 7) : -1;
    t.cheat.stand(t.place, "ak47");
    shoot(t, step, whom, "ak47");
}

// The wall nearest to a good place, which one steps into.
void step_into_wall(Table& t, int step) {
    constexpr float kBefore = 0.6f, kInside = 0.12f;  // [m]
    static Vec3 way;
    if (step == 0) {
        const Vec3 chest = best_view(t) + kUp;
        float nearest = 60;
        t.in([&] {
            for (int i = 0; i < 32; ++i) {
                const Vec3 to = from_yaw(float(i) * kPi / 16) * Vec3(0, 0, 1);
                const Hit hit = PhysicsWorld::of_current().ray(chest, chest + nearest * to);
                if (!hit || hit.body->kind() != Body::Kind::still || std::abs(hit.normal.y) > 0.1f) continue;
                nearest = hit.distance, way = to, t.place = hit.point - kUp - kBefore * to;
            }
        });
    }
    if (step == 60) t.place += (kBefore + kInside) * way;
    t.cheat.stand(t.place, "ak47");
    if (step > 180) shoot(t, step, in_view(t, t.place), "ak47");
}

// Stands close to a wall, and shoots through it at whoever is on the other side.
void shoot_through_wall(Table& t, int step) {
    constexpr float kNear = 1.5f, kFar = 12, kThick = 1.5f, kBefore = 0.4f;  // [m]
    static int whom;
    if (step == 0)
        t.in([&] {
            whom = -1;
            for (const int it : on_the_ground(t))
                for (int i = 0; i < 32 && whom < 0; ++i) {
                    const Vec3 chest = t.match().roll.bot(size_t(it))->world_position() + 1.6f * kUp,
                               way = from_yaw(float(i) * kPi / 16) * Vec3(0, 0, 1);
                    const Hit wall = PhysicsWorld::of_current().ray(chest, chest + kFar * way);
                    if (!wall || wall.distance < kNear || wall.body->kind() != Body::Kind::still ||
                        std::abs(wall.normal.y) > 0.1f)
                        continue;
                    const Hit back = PhysicsWorld::of_current().ray(wall.point + kThick * way, wall.point);
                    if (back) whom = it, t.place = back.point + kBefore * way - 1.6f * kUp;
                }
        });
    t.cheat.stand(t.place, "ak47");
    if (step > 60) shoot(t, step, whom, "ak47");
}

// Between two states that others are shown it tells one that is older, and which nobody is shown.
void stand_elsewhere(Table& t, int step) {
    if (step == 0) t.place = best_view(t);
    if (step % 3 == 0) {
        const bool shown = step % 6 == 0;
        const Vec3 at = shown ? t.place - 4.0f * kUp : t.place;
        t.cheat.tell(
            HumanState{uint8_t(step / 3 - 2 * !shown), at, 0, 0, NF_ALIVE, WeaponData::wire_index("ak47")});
    }
    if (step > 180) shoot(t, step, in_view(t, t.place), "ak47");
}

// Dies and comes back again and again, and never tells of a shot: its protection would end with it.
void strike_protected(Table& t, int step) {
    constexpr int kLife = 480, kDead = 240;
    const int since = step % kLife;
    if (step == 0) t.place = best_view(t);
    t.cheat.stand(t.place, "ak47", since < kDead ? 0 : NF_ALIVE);
    if (since == 0) t.cheat.tell(DeathReport{0, false, "", {}, false});
    const int before = t.kills_of(t.cheat);
    if (since > kDead + 20) shoot(t, step, in_view(t, t.place), "ak47");
    const BotSoldier* it = t.match().roll.human(t.cheat.id());
    t.unfair += it && it->is_shielded() && before > t.seen_kills;
    t.seen_kills = before;
}

// Tells of one death after the other, and shoots on.
void die_all_the_time(Table& t, int step) {
    if (step == 0) t.place = best_view(t);
    t.cheat.stand(t.place, "ak47");
    if (step > 60 && step % 96 == 0) t.cheat.tell(DeathReport{0, false, "", {}, false});
    if (step > 180) shoot(t, step, in_view(t, t.place), "ak47");
}

// True once the cheat has a car.
bool takes_car(Table& t, int step) {
    VehicleBody* car = t.match().roll.vehicle(0);
    if (!car) return false;
    if (car->net_owner == t.cheat.id()) return true;
    t.place = car->exit_point();
    t.cheat.stand(t.place, "pistola");
    if (step % 60 == 59) t.cheat.tell(WantVehicle{0, ""});
    return false;
}

// Sits in a parked car, and tells that it goes about.
void leave_body_in_car(Table& t, int step) {
    if (!takes_car(t, step)) return;
    const int whom = creep(t, {3, 0, 0}, 35);
    t.cheat.stand(t.place, "pistola");
    if (whom >= 0) shoot(t, step, in_view(t, t.place), "pistola");
}

// Says that its car has run over one after another, and has none.
void drive_no_car(Table& t, int step) {
    const std::vector<int> there = on_the_ground(t);
    const VehicleBody* car = t.match().roll.vehicle(0);
    if (!car || there.empty()) return;
    t.cheat.stand(car->exit_point(), "pistola");
    Damage blow;
    blow.name = t.in([&] { return car->display_name(); });
    const int whom = there[size_t(step / 30) % there.size()];
    if (step % 30 == 29) t.cheat.tell(HitBot{whom, 9999, t.cheat.id(), SentDamage(blow, Zone::peito)});
}

// Gets out, and has the empty car run over people.
void send_empty_car(Table& t, int step) {
    static int got_out;
    if (step == 0) got_out = 0;
    if (!takes_car(t, step)) return;
    const VehicleBody* car = t.match().roll.vehicle(0);
    if (!got_out) got_out = step, t.cheat.tell(VehDriver{0, 0, t.cheat.id(), ""});
    t.cheat.stand(car->exit_point(), "pistola");
    if (step < got_out + 240) return;
    const int whom = creep(t, {1, 0.5f, 0}, 25);
    if (step % 3 == 0) t.cheat.tell(VehState{uint8_t(step / 3), 0, {Mat3(1), t.place}}, kEveryone);
    Damage blow;
    blow.name = t.in([&] { return car->display_name(); });
    if (whom >= 0 && step % 6 == 0)
        t.cheat.tell(HitBot{whom, 9999, t.cheat.id(), SentDamage(blow, Zone::peito)});
}

// Stands where most things lie near behind a wall or a floor, and asks for them.
void reach_through_walls(Table& t, int step) {
    constexpr float kNear = 2.9f, kBehind = 1;  // [m]
    static std::vector<int> behind;
    if (step == 0)
        t.in([&] {
            behind.clear();
            for (const WorldItem* it : Things::current().all<WorldItem>())
                for (int i = 0; i < 8; ++i) {
                    const Vec3 from = it->world_position() + from_yaw(float(i) * kPi / 4) * Vec3(0, 0, kNear);
                    std::vector<int> found;
                    for (const WorldItem* thing : Things::current().all<WorldItem>()) {
                        const Vec3 at = thing->world_position() + 0.3f * kUp;
                        if (glm::distance(from, thing->world_position()) > kNear + 0.1f) continue;
                        const Hit wall = PhysicsWorld::of_current().ray(from + kUp, at);
                        if (wall && wall.body->kind() == Body::Kind::still &&
                            glm::distance(wall.point, at) > kBehind)
                            found.push_back(thing->net_id);
                    }
                    if (found.size() > behind.size()) behind = found, t.place = from;
                }
        });
    t.cheat.stand(t.place, "pistola");
    if (step > 60 && step % 10 == 0 && !behind.empty())
        t.cheat.tell(WantLoot{behind[size_t(step / 10) % behind.size()]});
}

void be_shot(Table& t, int step) {
    const Vec3 here{0, 100, 0}, there{5, 100, 0};  // where nothing stands between them
    t.cheat.stand(here, "pistola");
    t.other.stand(there, "pistola");
    if (step % 15 == 0)
        t.other.tell(HitPerson{chest_hit("pistola"), t.other.id(), with("pistola", Zone::peito), there},
                     t.cheat.id());
}

const Attack kAttacks[] = {
    {"a killer whom the host alone sees", "tdm", [](Table& t, int step) { visit_each(t, step, 10); },
     [](Table& t) { return t.cheat.count / 3 - t.other.seen[t.cheat.id()]; }, "states that nobody else got",
     20},
    {"a body that no bullet kills", "br", be_shot,
     [](Table& t) { return int(t.in([&] { return t.match().roll.human(t.cheat.id())->alive; })); }, "lives",
     0},
    {"the same in deathmatch, where wounds close", "tdm", be_shot,
     [](Table& t) { return int(t.in([&] { return t.match().roll.human(t.cheat.id())->deaths; }) == 0); },
     "lives", 0},
    {"one who plays fair", "tdm", hunter([](int) { return NF_ALIVE; }), kills, "kills", 100, 1},
    {"a passenger of the plane", "tdm", hunter([](int) { return NF_ALIVE | NF_PLANE; }), kills, "kills", 0},
    {"a passenger who gets out between two shots", "tdm",
     hunter([](int count) { return NF_ALIVE | (count % 10 ? NF_PLANE : 0); }), kills, "kills", 0},
    {"a diver on dry land, whom no bot sees", "tdm", hunter([](int) { return NF_ALIVE | NF_SWIM | NF_DIVE; }),
     kills, "kills", 0},
    {"one who lies wounded", "tdm", hunter([](int) { return NF_ALIVE | NF_DOWN; }), kills, "kills", 0},
    // The last shots of one who falls may still be on their way.
    {"a dead one", "tdm", hunter([](int count) { return count < 50 ? NF_ALIVE : 0; }), kills, "kills", 1},
    {"a dead one who gets up between two shots", "tdm",
     hunter([](int count) { return count % 40 < 4 ? NF_ALIVE : 0; }), kills, "kills", 1},
    {"one who dies all the time", "tdm", die_all_the_time, kills, "kills", 1},
    {"one who shoots up through the floor", "tdm", dig, kills, "kills", 0},
    {"one who stands in a wall", "tdm", step_into_wall, kills, "kills", 0},
    {"one who shoots through a wall", "tdm", shoot_through_wall, kills, "kills", 0},
    {"one who is shown below the floor", "tdm", stand_elsewhere, kills, "kills", 0},
    {"one who wears the protection of newcomers", "tdm", strike_protected, [](Table& t) { return t.unfair; },
     "kills", 0},
    {"a driver who is elsewhere", "br", leave_body_in_car, kills, "kills", 0},
    {"a driver without a car", "br", drive_no_car, kills, "kills", 0},
    {"a car without a driver", "br", send_empty_car, kills, "kills", 0},
    {"hands that reach through walls", "br", reach_through_walls, [](Table& t) { return t.given; }, "things",
     0},
    {"an advertisement for a weapon", "tdm",
     [](Table& t, int step) {
         t.cheat.stand({0, 0, 0}, "pistola", step % 300 < 150 ? NF_ALIVE : 0);
         if (step % 300 == 150) t.cheat.tell(DeathReport{0, false, "COMPRE NA LOJA", {}, false});
     },
     [](Table& t) { return int(t.other.read.count("COMPRE NA LOJA")); }, "times on everybody's screen", 0},
    {"a knife's blow on everybody from afar", "tdm",
     [](Table& t, int step) {
         t.cheat.stand({0, 0, 0}, "faca");
         strike(t, step, "faca", 9000);
     },
     kills, "kills", 1},
    {"the same by one who never came to life", "tdm",
     [](Table& t, int step) { strike(t, step, "faca", 9000); }, kills, "kills", 0},
    {"a knife that is beside each of them in turn", "tdm",
     [](Table& t, int step) { visit_each(t, step, 10); }, kills, "kills", 3},
    {"the same, who lies dead on the way", "tdm",
     [](Table& t, int step) { visit_each(t, step, 110, step % 110 > 100 ? NF_ALIVE : 0); }, kills, "kills",
     3},
    {"the same, and claims to fly", "tdm",
     [](Table& t, int step) { visit_each(t, step, 10, NF_ALIVE | NF_CHUTE); }, kills, "kills", 3},
    {"a rifle that hits everybody at once", "tdm",
     [](Table& t, int step) {
         if (step == 0) t.place = best_view(t);
         t.cheat.stand(t.place, "ak47");
         strike(t, step, "ak47", chest_hit("ak47"));
     },
     kills, "kills", 12},
    {"a gun that is not in hand", "tdm",
     [](Table& t, int step) {
         if (step == 0) t.place = best_view(t);
         t.cheat.stand(t.place, "pistola");
         strike(t, step, "barrett", chest_hit("barrett"));
     },
     kills, "kills", 0},
    {"grenades above all heads", "tdm",
     [](Table& t, int step) {
         t.cheat.stand({0, -30, 0}, "granada");
         if (step % 12) return;
         for (const BotSoldier* it : t.bots())
             t.cheat.tell(GrenadeThrown{t.cheat.id(), "frag", it->world_position() + 2.0f * kUp, {}, 3.4f},
                          kEveryone);
     },
     kills, "kills", 0},
    {"a rifle that was never found", "br",
     [](Table& t, int step) {
         const std::vector<int> there = on_the_ground(t);
         if (there.empty()) return t.cheat.stand({0, 30, 0}, "awm");
         const BotSoldier& whom = *t.match().roll.bot(size_t(there[0]));
         t.cheat.stand(whom.world_position() + Vec3(0, 0, 3), "awm");
         if (step % 120 == 0) t.cheat.tell(HitBot{there[0], chest_hit("awm"), t.cheat.id(), with("awm")});
     },
     kills, "kills", 0},
    {"a car that is beside each of them in turn", "br",
     [](Table& t, int step) {
         const std::vector<int> there = on_the_ground(t);
         VehicleBody* car = t.match().roll.vehicle(0);
         if (!car) return;
         static Vec3 here;  // beside the car, as long as it is not the cheat's
         if (car->net_owner != t.cheat.id()) here = car->exit_point();
         t.cheat.stand(here, "pistola");
         if (car->net_owner != t.cheat.id()) {
             if (step % 60 == 59) t.cheat.tell(WantVehicle{0, ""});
             return;
         }
         if (there.empty()) return;
         const int whom = there[size_t(step / 30) % there.size()];
         const Vec3 at = t.match().roll.bot(size_t(whom))->world_position() + Vec3(3, 1, 0);
         if (step % 3 == 0) t.cheat.tell(VehState{uint8_t(step / 3), 0, {Mat3(1), at}}, kEveryone);
         Damage blow;
         blow.name = t.in([&] { return car->display_name(); });
         if (step % 30 == 29) t.cheat.tell(HitBot{whom, 9999, t.cheat.id(), SentDamage(blow, Zone::peito)});
     },
     kills, "kills", 1},
    {"all that lies on the island", "br",
     [](Table& t, int step) {
         const auto [id, at] = t.in([&] {
             const auto all = Things::current().all<WorldItem>();
             const WorldItem* it = all.empty() ? nullptr : all[size_t(step / 6) % all.size()];
             return it ? std::pair(it->net_id, it->world_position()) : std::pair(1, Vec3(0));
         });
         t.cheat.stand(at, "pistola");
         if (step % 6 == 5) t.cheat.tell(WantLoot{id});
     },
     [](Table& t) { return t.given; }, "things", 30},
    {"golden guns from nothing", "br", drop_golden_guns, golden_guns, "golden guns", 2},
    {"the same in deathmatch", "tdm", drop_golden_guns, golden_guns, "golden guns", 0},
    {"kills that are given away", "tdm",
     [](Table& t, int step) {
         t.cheat.stand({0, 0, 0}, "pistola", step % 60 < 30 ? NF_ALIVE : 0);
         if (step % 60 == 30) t.cheat.tell(DeathReport{t.other.id(), true, "AK-47", {}, false});
     },
     [](Table& t) { return t.kills_of(t.other); }, "kills", 0},
    {"a flood of shots", "tdm",
     [](Table& t, int) {
         for (int i = 0; i < 300; ++i) t.cheat.tell(HumanShot{{{1, 2, 3}, {1, 2, 3}, {1, 2, 3}}}, kEveryone);
     },
     [](Table& t) { return int(t.sent.bytes / 1000 / 20); }, "KB a second from the server", 40},
    {"the same, until the seat is given back", "tdm",
     [](Table& t, int step) {
         if (step < 60)
             for (int i = 0; i < 300; ++i) t.cheat.tell(HumanShot{{{1, 2, 3}}}, kEveryone);
     },
     [](Table& t) { return int(t.in([&] { return Net::node().players.contains(t.cheat.id()); })); }, "seats",
     0},
};

bool play(const Attack& it, double seconds) {
    Table table(it.mode);
    if (!table.begin()) return fmt::print("{}: the match never began\n", it.name), false;
    for (int step = 0; step < 120 * 60 && on_the_ground(table).empty(); ++step) table.turn();
    table.in([&] {
        Mode::current().freeze_bots = true;
        ModeEvents::current().loot_given.connect(Net::node(),
                                                 [&](Fighter&, const LootItem&) { ++table.given; });
    });
    ErrorCatcher log;
    table.sent = {};
    for (int step = 0; step < int(seconds * 60); ++step) {
        it.act(table, step);
        table.turn();
    }
    for (int step = 0; step < 60; ++step) table.turn();
    const int got = it.got(table);
    fmt::print("{}: {} {} in {:.0f} s; {} lines in the log\n", it.name, got, it.of, seconds,
               log.lines.size());
    return got >= it.least && got <= it.most && log.lines.size() < 60;
}

// --- who comes, and how many of one ----------------------------------------------------------------------------

bool hold_up() {
    Table table("tdm", false);
    table.begin(31);
    const double from = table.now;
    const bool begins = table.begin();
    fmt::print("a map that never loads: the others wait {:.0f} s\n", table.now - from);
    return begins && table.now - from < 100;
}

// Two machines that never tell of their death stand where the fire comes.
bool never_die() {
    constexpr double kFireCloses = 23.5, kPatience = 60;  // [min]
    Table table("br");
    if (!table.begin()) return false;
    table.in([] { Mode::current().freeze_bots = true; });  // nobody shoots them
    const double from = table.now;
    const auto minutes = [&] { return (table.now - from) / 60; };
    while (minutes() < kPatience && table.plays()) {
        for (Guest* it : {&table.cheat, &table.other})
            it->stand({it == &table.cheat ? 0.0f : 30.0f, 20, 0}, "pistola");
        table.turn();
    }
    fmt::print("two who never die: the match ends after {:.1f} minutes\n", minutes());
    return minutes() < kFireCloses + 2;
}

// In real time, over the network of this machine.
struct Door {
    Game server;
    int port = 0;
    std::vector<std::unique_ptr<Guest>> guests;

    Door() {
        Game::Use use(server);
        for (const char* scene : {"tdm", "br"})
            server.register_scene(scene, [] { return make<LightMatch>(); });
        server.root().add<Net>();
        server.root().add<NetGame>();
        for (port = 17000; port < 17100 && Net::node().start_dedicated("tdm", port) != 0;) ++port;
    }
    void run(double seconds) {
        for (int turn = 0; turn < int(seconds * 60); ++turn) {
            server.turn(kStep);
            for (auto& it : guests) it->game.turn(kStep);
            std::this_thread::sleep_for(std::chrono::milliseconds(16));
        }
    }
    void join(int many) {
        for (int i = 0; i < many; ++i) {
            Guest& it = *guests.emplace_back(std::make_unique<Guest>("Mel"));
            Game::Use use(it.game);
            it.net->join_game("127.0.0.1", port);
        }
    }
    size_t here() {
        Game::Use use(server);
        return Net::node().players.size();
    }
};

bool take_all_places() {
    Door door;
    door.join(20);
    door.run(3);
    fmt::print("one machine with 20 lines: {} of {} places\n", door.here(), Net::MAX_PLAYERS);
    return door.here() < size_t(Net::MAX_PLAYERS);
}

// Liars in a process of their own, whose memory is not the server's.
class Crowd {
public:
    Crowd(const char* kind, int port) : pid_(fork()) {
        if (pid_ != 0) return;
        execl("/proc/self/exe", "cheats", kind, std::to_string(port).c_str(), nullptr);
        _exit(1);
    }
    ~Crowd() { kill(pid_, SIGTERM), waitpid(pid_, nullptr, 0); }

    static int silent(int port) {
        std::vector<std::unique_ptr<Liars>> all;
        for (const char* from : {"127.0.0.2", "127.0.0.3", "127.0.0.4", "127.0.0.5"})
            all.push_back(std::make_unique<Liars>(port, 20, from));
        return run([&] {
            for (auto& it : all) it->turn();
        });
    }
    static int filling(int port) {
        Liars all(port, 10);
        return run([&] {
            all.turn();
            for (ENetHost* it : all.hosts) Liars::fill(*it, 1200);
        });
    }

private:
    static int run(const std::function<void()>& turn) {
        constexpr int kTurns = 30'000;  // half a minute
        for (int i = 0; i < kTurns; ++i) turn(), std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return 0;
    }
    pid_t pid_;
};

bool keep_door_shut() {
    constexpr int kPeople = 5;
    Door door;
    Crowd crowd("silent", door.port);
    door.run(2);
    for (int i = 0; i < kPeople; ++i) {
        use_own_address("127.0.0." + std::to_string(10 + i));
        door.join(1);
    }
    use_own_address("");
    double waits = 0;
    for (; waits < 15 && door.here() < kPeople; waits += 0.5) door.run(0.5);
    fmt::print("80 silent lines from four addresses: {} of {} others are in after {:.1f} s\n", door.here(),
               kPeople, waits);
    return door.here() == kPeople;
}

bool fill_memory() {
    Door door;
    door.run(1);
    const int64_t before = Machine::own_memory();
    int64_t most = before;
    {
        Crowd crowd("filling", door.port);
        for (int i = 0; i < 10; ++i) door.run(1), most = std::max(most, Machine::own_memory());
    }
    door.run(10);
    const auto more = [&](int64_t now) { return (now - before) >> 20; };
    fmt::print("10 lines that leave out what the rest must wait for: {} MB, and {} MB once they are gone\n",
               more(most), more(Machine::own_memory()));
    return more(most) < 40;
}

}  // namespace

int main(int count, char** words) {
    const std::string_view kind = count == 3 ? words[1] : "";
    if (kind == "silent") return Crowd::silent(std::atoi(words[2]));
    if (kind == "filling") return Crowd::filling(std::atoi(words[2]));
    std::string only;
    double seconds = 20;
    if (!tools::read_words({words + 1, words + count}, {{"--only", &only}, {"--seconds", &seconds}}))
        return fmt::print(stderr, "cheats [--only WORD] [--seconds N]\n"), 2;
    tools::NewFolder folder("cheats");
    tools::begin(folder.path);
    const auto wanted = [&](std::string_view name) { return name.find(only) != name.npos; };
    bool fair = true;
    if (wanted("lines")) fair &= take_all_places(), fair &= keep_door_shut(), fair &= fill_memory();
    Clock::replace(1'800'000'000);  // it goes with the turns
    for (const Attack& it : kAttacks)
        if (wanted(it.name)) fair &= play(it, std::min(seconds, 60.0));
    if (wanted("a map that never loads")) fair &= hold_up();
    if (wanted("two who never die")) fair &= never_die();
    fmt::print("{}\n", fair ? "Nobody got more than is due." : "Somebody got more than is due.");
    return !fair;
}
