#include "game/net/net.h"

#include <gtest/gtest.h>

#include "engine/net/local_net.h"
#include "engine/scene/window.h"
#include "game/net/net_messages.h"
#include "game/net/same_game.h"
#include "game/shared/mode.h"
#include "game/shared/version.h"
#include "tests/support/temp_folder.h"

namespace game {
namespace {

struct Match : Object, Mode {
    void enter() override { make_current(); }
};

struct Machine {
    Game game;
    Net* net = nullptr;
    std::vector<std::string> said;  // why it could not connect, why a session ended

    Machine() {
        Game::Use use(game);
        for (const char* scene : {"tdm", "bomba", "br"})
            game.register_scene(scene, [] { return make<Match>(); });
        game.register_scene("menu", [] { return make<Object>(); });
        net = &game.root().add<Net>();
        auto listen = [this](const std::string& why) { said.push_back(why); };
        net->connection_failed.connect(*net, listen);
        net->session_ended.connect(*net, listen);
    }
    template <class Do>
    auto in(Do what) {
        Game::Use use(game);
        return what();
    }
};

struct Room {
    LocalNet line{5, {.delay = 0.05, .jitter = 0.05, .loss = 0.05, .doubled = 0.05}};
    std::vector<std::unique_ptr<Machine>> machines;

    Room() {
        add("Rui");
        host().in([&] { host().net->host_over(line.host()); });
    }
    Machine& add(const std::string& name) {
        auto& it = *machines.emplace_back(std::make_unique<Machine>());
        it.net->my_name = name;
        return it;
    }
    Machine& join(const std::string& name) {
        Machine& it = add(name);
        it.in([&] { it.net->join_over(line.client()); });
        run(1);
        return it;
    }
    // One that speaks for itself.
    Machine& join(Hello hello) {
        Machine& it = add("");
        it.in([&] {
            Messenger::of_current().connected.disconnect(*it.net);
            Messenger::of_current().connected.connect(*it.net,
                                                      [hello] { Messenger::of_current().send(hello); });
            it.net->join_over(line.client());
        });
        run(1);
        return it;
    }
    Machine& host() { return *machines.front(); }
    void start(int bots, const char* mode) {
        host().in([&] { host().net->start_match(bots, 1, mode); });
        run(1);
    }
    void run(double seconds) {
        for (int step = int(seconds * 60); step > 0; --step) {
            for (auto& machine : machines) machine->game.turn(kStep);
            line.advance(kStep);
        }
    }
};

struct HelloOfAnotherVersion {  // that has learnt to say more
    static constexpr Message message = Hello::message;
    std::string name = "Ana", version = "PLAXENTOR v3.00  -  VER. 3.0.0";
    void fields(Fields& f) {
        f(name, 64);
        f(version, 100);
        Bytes rest(300, std::byte{0xff});
        f(rest, 1000);
    }
};

Hello hello(std::string name) { return {std::move(name), std::string(VERSION), "", "", asset_prints()}; }

TEST(Room, EverybodyHasANameOfHisOwn) {
    Room room;
    for (const char* name : {"Ana", "Ana 4", "Ana", " Rui\n", "", "Um nome que passa de dezesseis"})
        room.join(hello(name));
    std::vector<std::string> names;
    for (auto& machine : room.machines) names.push_back(room.host().net->players[machine->net->my_id()]);
    EXPECT_EQ(names, (std::vector<std::string>{"Rui", "Ana", "Ana 4", "Ana 5", "Rui 5", "Jogador 6",
                                               "Um nome que pass"}));
    for (auto& machine : room.machines) EXPECT_EQ(machine->net->players, room.host().net->players);
}

TEST(Room, ANameFromADamagedFileDoesNotKeepAnybodyOut) {
    Room room;
    room.host().in([&] {
        room.host().net->leave();
        room.host().net->my_name = std::string(300, '\xf0');
        room.host().net->host_over(room.line.host());
    });
    Machine& ana = room.join("An\xc3");
    EXPECT_EQ(ana.net->players.size(), 2u);
    EXPECT_EQ(ana.net->players, room.host().net->players);
}

TEST(Room, SaysInPlainWordsWhySomebodyCannotPlay) {
    Room room;
    Hello old = hello("Ana"), bare = hello("Ana");
    old.version = "PLAXENTOR v1.90  -  VER. 1.9.0";
    bare.assets[1] ^= 1;
    bare.assets[2] ^= 1;
    EXPECT_EQ(room.join(old).said,
              std::vector<std::string>{
                  "Versao diferente do servidor (PLAXENTOR v1.90). Feche e abra o jogo para atualizar."});
    EXPECT_EQ(room.join(bare).said,
              std::vector<std::string>{
                  "Arquivos diferentes dos do host: armas, ilha. Feche e abra o jogo para atualizar."});
    Machine& newer = room.add("Ana");
    newer.in([&] {
        Messenger::of_current().connected.disconnect(*newer.net);
        Messenger::of_current().connected.connect(
            *newer.net, [] { Messenger::of_current().send(HelloOfAnotherVersion{}); });
        newer.net->join_over(room.line.client());
    });
    room.run(1);
    EXPECT_EQ(newer.said,
              std::vector<std::string>{
                  "Versao diferente do servidor (PLAXENTOR v3.00). Feche e abra o jogo para atualizar."});
    room.start(3, "tdm");
    EXPECT_EQ(room.join("Ana").said, std::vector<std::string>{"A partida ja comecou. Espere ela acabar."});
    EXPECT_EQ(room.host().net->players.size(), 1u);
    room.run(1);
    EXPECT_TRUE(room.host().said.empty());
}

TEST(Room, AMatchBeginsOnEveryMachineWithTheSameSettings) {
    Room room;
    for (const char* name : {"Ana", "Bia", "Caio", "Duda", "Eva"}) room.join(name);
    room.host().in([] { MatchOptions::current().force_map = "galpao"; });
    room.start(7, "gungame");
    for (auto& machine : room.machines) {
        const MatchSettings& it = machine->net->match_settings;
        EXPECT_EQ(machine->game.scene_name(), "tdm");
        EXPECT_EQ(it.seed, room.host().net->match_settings.seed);
        EXPECT_EQ(it.names, room.host().net->players);
        EXPECT_EQ(it.tdm_map, "galpao");
        EXPECT_EQ(it.teams.size(), 6u);
        machine->in([] {
            EXPECT_EQ(MatchOptions::current().tdm_players, 13);
            EXPECT_TRUE(MatchOptions::current().gun_game);
        });
    }
    std::vector<int> teams;
    for (auto& [peer, team] : room.host().net->match_settings.teams) teams.push_back(team);
    EXPECT_EQ(teams, (std::vector{0, 101, 102, 103, 104, 105}));
}

TEST(Room, BotsFillAMatchUpToItsSize) {
    Room room;
    for (const char* name : {"Ana", "Bia", "Caio", "Duda"}) room.join(name);
    for (auto [mode, asked, come] : {std::tuple{"br", 59, 55},
                                     {"resurgence", 59, 59},
                                     {"tdm", 200, 95},
                                     {"tdm", -3, 0},
                                     {"bomb", 40, 5}}) {
        room.start(asked, mode);
        EXPECT_EQ(room.host().net->match_settings.bots, come) << mode;
    }
    int attackers = 0;
    for (auto& [peer, team] : room.host().net->match_settings.teams) attackers += team;
    EXPECT_EQ(attackers, 2);

    room.start(20, "br");
    room.machines[4]->in([&] { room.machines[4]->net->leave(); });
    room.run(1);
    room.host().in([&] {
        EXPECT_FALSE(room.host().net->can_rematch());
        Mode::current().state = Mode::State::ENDED;
        room.host().net->rematch();
    });
    EXPECT_EQ(room.host().net->match_settings.bots, 21);
}

TEST(Room, WhoBuiltAnotherWorldDoesNotPlayInIt) {
    Room room;
    Machine &ana = room.join("Ana"), &bia = room.join("Bia");
    room.start(3, "br");
    ana.in([&] { ana.net->world_built(77); });  // arrives when the next match has begun
    room.start(3, "br");
    ana.in([&] { ana.net->world_built(1234); });
    bia.in([&] { bia.net->world_built(99); });
    room.run(0.5);
    room.host().in([&] { room.host().net->world_built(1234); });
    room.run(2);
    EXPECT_TRUE(ana.said.empty());
    EXPECT_EQ(bia.said, std::vector<std::string>{
                            "O mapa ficou diferente do mapa do host. Feche e abra o jogo para atualizar."});
    EXPECT_EQ(bia.net->ended_because, bia.said[0]);
    EXPECT_EQ(bia.game.scene_name(), "menu");
    EXPECT_EQ(room.host().net->players.size(), 2u);
}

TEST(Room, ItsEndBringsEverybodyBackToTheMenu) {
    Room room;
    Machine &ana = room.join("Ana"), &bia = room.join("Bia");
    ana.in([] { MatchOptions::current().difficulty = 0; });
    room.start(3, "tdm");
    ana.in([&] {
        EXPECT_EQ(MatchOptions::current().difficulty, 1);
        ana.net->leave();
        EXPECT_EQ(MatchOptions::current().difficulty, 0);  // one's own again
    });
    room.run(0.5);
    EXPECT_EQ(bia.net->players.size(), 2u);
    room.host().in([&] { room.host().net->leave(); });
    room.run(1);
    EXPECT_EQ(bia.said, std::vector<std::string>{"O host fechou a partida."});
    EXPECT_EQ(bia.game.scene_name(), "menu");
    EXPECT_FALSE(bia.net->is_online());
    EXPECT_TRUE(ana.said.empty());

    Machine& late = room.join("Eva");
    EXPECT_EQ(late.said, std::vector<std::string>{"Nao foi possivel conectar."});
}

TEST(PlayerName, IsKeptInItsFile) {
    TempFolder folder;
    engine::Machine::set_development_run(false);
    Machine first;
    first.in([&] { first.net->save_name("  Maria Aparecida da Silva "); });
    engine::Machine::set_development_run(true);
    Machine second;
    EXPECT_EQ(second.net->my_name, "Maria Aparecida");
}

}  // namespace
}  // namespace game
