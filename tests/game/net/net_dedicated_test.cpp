#include "engine/base/text.h"
#include "game/net/parts/fighters_messages.h"
#include "game/net/waiting_room.h"
#include "tests/game/net/room.h"

namespace game {
namespace {

using State = WaitingRoom::State;
using Task = WaitingRoom::Task;

TEST(WaitingRoom, PlaysOneMatchAfterAnother) {
    struct Turn {
        double seconds;
        int here, playing;
        bool over;
        State then;
        int left;
        Task task = Task::none;
    };
    const Turn turns[] = {
        {100, 0, 0, false, State::espera, 0},
        {1, 1, 0, false, State::contagem, 30},
        {29.5, 1, 0, false, State::contagem, 1},
        {0, 0, 0, false, State::espera, 0},  // somebody has left: the next one waits all the time
        {1, 1, 0, false, State::contagem, 30},
        {10, 20, 0, false, State::jogando, 0, Task::start_match},  // nobody else can come
        {900, 20, 20, false, State::jogando, 0},
        {1, 5, 4, true, State::fim, 15, Task::end_match},
        {14.9, 5, 4, true, State::fim, 1},
        {0.2, 5, 4, true, State::contagem, 30, Task::reset},
        {30, 5, 0, false, State::jogando, 0, Task::start_match},
        {1, 1, 0, false, State::fim, 0},  // who is here came too late for it
        {0, 0, 0, false, State::espera, 30, Task::reset},
    };
    WaitingRoom room;
    for (size_t i = 0; i < std::size(turns); ++i) {
        const Turn& it = turns[i];
        EXPECT_EQ(room.go_on(it.seconds, {it.here, it.playing}, it.over), it.task) << i;
        EXPECT_EQ(room.state(), it.then) << i;
        EXPECT_EQ(room.seconds_left(), it.left) << i;
    }
}

struct Served : Room {
    Served(const char* mode, int bots = -1) {
        host().in([&] {
            host().net->leave();
            host().net->serve_over(line.host(), mode, bots, 7);
        });
    }
    void end_match() {
        host().in([] { Mode::current().state = Mode::State::ENDED; });
    }
};

TEST(DedicatedServer, WhoeverComesPlaysInTheNextMatch) {
    Served room("tdm");
    Machine& ana = room.join("Ana");
    Machine& bia = room.join("Bia");
    EXPECT_EQ(ana.net->players.size(), 2u);  // the server is none of them
    room.run(1);
    ASSERT_TRUE(ana.net->room);
    EXPECT_EQ(ana.net->room->estado, "contagem");
    EXPECT_EQ(ana.net->room->jogadores, 2);
    EXPECT_EQ(ana.net->room->modo, "tdm");
    EXPECT_GT(ana.net->room->segundos, 25);
    room.run(31);
    for (Machine* it : {&ana, &bia}) {
        EXPECT_EQ(it->game.scene_name(), "tdm");
        EXPECT_EQ(it->net->match_settings.bots, 10);
        EXPECT_TRUE(it->net->match_settings.dedicated);
    }
    Machine& eva = room.join("Eva");
    room.run(2);
    EXPECT_TRUE(eva.said.empty());
    EXPECT_EQ(eva.game.scene_name(), "");
    EXPECT_EQ(eva.net->room->estado, "jogando");
    EXPECT_FALSE(eva.net->room->na_partida);
    EXPECT_TRUE(ana.net->room->na_partida);

    room.end_match();
    room.run(14);
    EXPECT_EQ(ana.game.scene_name(), "tdm");  // looks at the result
    bia.in([&] { bia.net->leave(); });
    room.run(2.5);
    EXPECT_EQ(ana.game.scene_name(), "menu");
    EXPECT_TRUE(ana.net->reopen_lobby);
    EXPECT_TRUE(ana.net->is_online());
    EXPECT_EQ(room.host().game.scene(), nullptr);
    EXPECT_FALSE(eva.net->reopen_lobby);
    room.run(31);
    EXPECT_EQ(eva.game.scene_name(), "tdm");
    EXPECT_EQ(ana.net->match_settings.teams.size(), 2u);
    EXPECT_TRUE(eva.net->room->na_partida);
}

// The line fell in the match's last minute.
TEST(DedicatedServer, WhoMissesTheEndOfItsMatchIsBackInTheRoom) {
    Served room("tdm");
    Machine& ana = room.join("Ana");
    room.join("Bia");
    room.run(32);
    room.line.silence(ana.address);
    room.end_match();
    room.run(20);
    ASSERT_EQ(room.host().game.scene(), nullptr);
    room.line.silence(ana.address, false);
    room.run(8);
    EXPECT_TRUE(ana.said.empty());
    EXPECT_EQ(ana.game.scene_name(), "menu");
    EXPECT_TRUE(ana.net->reopen_lobby && ana.net->is_online() && !ana.net->reconnecting());
    room.run(31);
    EXPECT_EQ(ana.game.scene_name(), "tdm");
}

// After a release everybody who has updated is refused until the server is updated too.
TEST(DedicatedServer, TellsItsOwnerOnceWhichOtherReleasesKnock) {
    testing::internal::CaptureStdout();
    Served room("tdm");
    const std::string
        newer = "O servidor ainda não foi atualizado. Tente outro.",
        older = "Versao diferente do servidor (PLAXENTOR v1.99). Feche e abra o jogo para atualizar.";
    const std::pair<const char*, std::string> knocking[] = {{"PLAXENTOR v2.01  -  VER. 2.0.1", newer},
                                                            {"PLAXENTOR v2.01  -  VER. 2.0.1", newer},
                                                            {"PLAXENTOR v1.99  -  VER. 1.9.9", older},
                                                            {"a\n\x1b[2Jb", ""}};
    for (const auto& [version, told] : knocking) {
        const Machine& ana = room.join_with(Hello{"Ana", version, "", "", {}, 0});
        if (!told.empty()) {
            EXPECT_EQ(ana.said, std::vector{told});
        }
    }
    std::fflush(stdout);
    const std::string log = testing::internal::GetCapturedStdout();
    EXPECT_EQ(split(log, "recusados").size(), 4u) << log;
    EXPECT_NE(log.find("versão \"a[2Jb\""), std::string::npos) << log;
}

// People who greet, load the map and do nothing would fill a server for good.
TEST(DedicatedServer, WhoDidNotPlayGivesWayWhenTheRoomIsFull) {
    Served room("tdm");
    while (room.machines.size() <= size_t(Net::MAX_PLAYERS)) room.add("Ana");
    const std::span guests = std::span(room.machines).subspan(1);
    for (auto& it : guests) room.connect(*it);
    room.run(2);
    ASSERT_EQ(room.host().net->players.size(), guests.size());
    Machine& idle = *guests[7];
    for (int i = 0; i < 10; ++i, room.run(0.1))
        for (auto& it : guests)
            if (it.get() != &idle) it->in([] { Messenger::of_current().send(HumanState{1, {0, 0, 0}}); });
    EXPECT_EQ(room.join("Bia").said, std::vector<std::string>{"A sala está cheia."});
    room.end_match();
    room.run(17);
    Machine& eva = room.join("Eva");
    EXPECT_TRUE(eva.said.empty());
    EXPECT_EQ(idle.said.size(), 1u);
    EXPECT_EQ(room.host().net->players.size(), guests.size());
    EXPECT_EQ(room.join("Lia").said, std::vector<std::string>{"A sala está cheia."});
}

TEST(DedicatedServer, WhoComesAllTheTimeWaitsAndCostsOneLineOfTheLog) {
    testing::internal::CaptureStdout();
    Served room("tdm");
    room.host().net->most_of_address = Net::OF_ADDRESS;
    Machine &mel = room.add("Mel"), &ana = room.join("Ana");
    int came = 0;
    for (int i = 0; i < 30; ++i) {
        room.connect(mel);
        room.run(0.7);
        came += mel.net->is_online() && mel.said.empty();
        mel.in([&] { mel.net->leave(); });
        room.run(0.2);
    }
    std::fflush(stdout);
    const std::string log = testing::internal::GetCapturedStdout();
    EXPECT_GE(came, 10);
    EXPECT_LE(came, 14);
    EXPECT_EQ(split(log, "sem parar").size(), 2u) << log;
    EXPECT_NE(log.find("Mel entrou (2 na sala): " + mel.address), std::string::npos) << log;
    EXPECT_TRUE(ana.net->is_online());
    room.run(60);
    mel.said.clear();
    room.connect(mel);
    room.run(1);
    EXPECT_TRUE(mel.said.empty());
}

// While she was away, somebody came who bears her name too.
TEST(DedicatedServer, NoTwoPeopleOfItsRoomHaveOneName) {
    Served room("tdm");
    Machine& ana = room.join("Ana");
    room.join("Bia");
    room.run(32);
    room.line.cut(ana.net->my_id());
    room.line.silence(ana.address);
    room.run(1);
    Machine& other = room.join("Ana");
    room.line.silence(ana.address, false);
    room.run(10);
    const std::map<int, std::string>& names = room.host().net->players;
    EXPECT_EQ(names.at(ana.net->my_id()), "Ana");
    EXPECT_EQ(names.at(other.net->my_id()), "Ana 3");
    EXPECT_EQ(other.net->players, names);
}

TEST(DedicatedServer, AMatchEndsWithItsLastPlayerThoughTheSeatIsKept) {
    Served room("zona", 5);  // not to be had: it serves what it can
    Machine& ana = room.join("Ana");
    room.run(31);
    EXPECT_EQ(ana.game.scene_name(), "br");
    EXPECT_EQ(ana.net->match_settings.bots, 5);
    const int id = ana.net->my_id();
    room.line.cut(id);
    room.run(0.2);
    EXPECT_EQ(room.host().game.scene(), nullptr);
    EXPECT_TRUE(room.host().net->match_settings.mode.empty());
}

}  // namespace
}  // namespace game
