#pragma once
// A served match in this process: a server, a guest who cheats and one who does not. Their machines load no map.
#include <algorithm>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/base/clock.h"
#include "engine/net/local_net.h"
#include "engine/tree/job_pace.h"
#include "game/net/net.h"
#include "game/net/net_game.h"
#include "game/net/parts/fighters_messages.h"
#include "game/net/parts/fights_messages.h"
#include "game/net/start_messages.h"
#include "game/shared/mode.h"
#include "game/shared/world_items.h"
#include "game/start/start.h"
#include "tools/together/metered.h"
#include "tools/worlds/played/small_island_map.h"

namespace game::cheats {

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
    void call_anew() {  // the cheat's old line falls, and the same game is there again
        Game::Use use(cheat.game);
        Messenger::of_current().open_client(line_.client(LocalNet::FIRST, cheat.net->my_name));
        loaded_[&cheat] = false;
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

}  // namespace game::cheats
