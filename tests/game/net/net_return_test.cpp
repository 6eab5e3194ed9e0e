// A player whose line falls in a match comes back into the same seat.
#include "game/net/same_game.h"
#include "game/shared/version.h"
#include "tests/game/net/room.h"

namespace game {
namespace {

int team(const Machine& there, int peer) { return there.net->team_of(peer); }

// A cut line takes the player out of the list but not out of the match. She comes back under a new
// number, and seat, team and name must move to it on every machine.
TEST(Return, AFallenLineCostsNeitherSeatNorName) {
    Room room;
    Machine &ana = room.join("Ana"), &bia = room.join("Bia");
    room.start(3, "tdm");
    const int before = ana.net->my_id(), her_team = team(room.host(), before);
    const Object* scene = ana.game.scene();
    room.line.cut(before);
    room.run(0.1);
    EXPECT_TRUE(ana.net->reconnecting());
    EXPECT_EQ(ana.net->retry_seconds(), 60);
    EXPECT_EQ(ana.net->my_id(), before);
    // The host and Bia: Ana is off the list while her line is down, though her seat is kept.
    EXPECT_EQ(room.host().net->players.size(), 2u);
    room.run(1);
    const int now = ana.net->my_id();
    EXPECT_FALSE(ana.net->reconnecting());
    EXPECT_NE(now, before);
    // The same scene object, so she came back into the running match without loading it again.
    EXPECT_EQ(ana.game.scene(), scene);
    for (auto& machine : room.machines) {
        EXPECT_EQ(team(*machine, now), her_team);
        // The old number must answer 0, or the seat would exist twice.
        EXPECT_EQ(team(*machine, before), 0);
        EXPECT_EQ(machine->net->players.at(now), "Ana");
        EXPECT_EQ(machine->net->match_settings.names.at(now), "Ana");
    }
    EXPECT_EQ(room.host().match().news,
              (std::vector<std::string>{"Ana caiu: pode voltar em ate 120 s", "Ana voltou para a partida"}));
    EXPECT_TRUE(ana.said.empty() && bia.said.empty());
}

// The host has not missed her yet, so she has a place in the next match too, which has another map.
TEST(Return, WhoMissesTheBeginningOfTheNextMatchComesIntoThatOne) {
    Room room;
    Machine& ana = room.join("Ana");
    room.join("Bia");
    room.start(3, "tdm");
    // Silence drops packets without closing the line, so neither end is told. Unlike after a cut,
    // the host still counts her when it starts the next match.
    room.line.silence(ana.address);
    room.run(8);
    const Object* before = ana.game.scene();
    room.start(3, "bomb");
    room.run(15);
    EXPECT_EQ(ana.game.scene(), before);
    room.line.silence(ana.address, false);
    room.run(5);
    EXPECT_EQ(ana.game.scene_name(), "bomba");
    EXPECT_EQ(ana.net->match_settings.seed, room.host().net->match_settings.seed);
    EXPECT_FALSE(ana.net->reconnecting());
    EXPECT_TRUE(ana.said.empty());
}

// She would look for it elsewhere, and play on alone.
TEST(Return, WhoMissesTheEndOfAMatchHearsThatTheNextOneRuns) {
    Room room;
    Machine& ana = room.join("Ana");
    room.join("Bia");
    room.start(3, "tdm");
    // The cut tells the host at once that she is gone, so the match started below has no place for
    // her; the silence keeps her from coming back before it begins.
    room.line.cut(ana.net->my_id());
    room.line.silence(ana.address);
    room.run(3);
    room.start(3, "tdm");
    room.line.silence(ana.address, false);
    room.run(6);
    EXPECT_EQ(ana.said, std::vector<std::string>{"A partida ja comecou. Espere ela acabar."});
    EXPECT_EQ(ana.game.scene_name(), "menu");
}

TEST(Return, ASeatIsKeptForTwoMinutes) {
    // 110 s and 125 s lie on both sides of the 120 s the host announces when somebody drops out.
    for (auto [away, comes_back] : {std::pair{110.0, true}, {125.0, false}}) {
        Room room;
        Hello hello{"Ana", std::string(VERSION), "", "0123456789abcdef", asset_fingerprints()};
        Machine& first = room.join_with(hello);
        room.start(3, "tdm");
        // Leaving on purpose also keeps the seat; the second machine claims it by sending the same
        // Hello, token included.
        first.in([&] { first.net->leave(); });
        room.run(away);
        Machine& again = room.join_with(hello);
        EXPECT_EQ(again.game.scene_name(), comes_back ? "tdm" : "") << away;
        EXPECT_EQ(again.said.empty(), comes_back) << away;
        EXPECT_EQ(room.host().net->players.size(), comes_back ? 2u : 1u);
    }
}

// A second connection with the same token replaces the first one even while that still works. The
// host's list stays at two, itself and Ana.
TEST(Return, TheNewLineTakesTheSeatFromTheOldOne) {
    Room room;
    Hello hello{"Ana", std::string(VERSION), "", "0123456789abcdef", asset_fingerprints()};
    Machine& old = room.join_with(hello);
    room.start(3, "tdm");
    Machine& now = room.join_with(hello);
    room.run(10);
    EXPECT_EQ(old.said, std::vector<std::string>{"Voce entrou na partida por outra janela."});
    EXPECT_TRUE(now.said.empty());
    EXPECT_EQ(now.game.scene_name(), "tdm");
    EXPECT_EQ(room.host().net->players.size(), 2u);
    // The name is still Ana, but with another token she is a stranger, and a running match takes
    // no strangers.
    hello.token = "another";
    EXPECT_EQ(room.join_with(hello).said,
              std::vector<std::string>{"A partida ja comecou. Espere ela acabar."});
}

TEST(Return, TheHostIsMissedForAMinute) {
    Room room;
    Machine& ana = room.join("Ana");
    room.start(3, "bomb");  // which nobody else goes on with
    room.line.cut(ana.net->my_id());
    room.host().in([] { Messenger::of_current().close(); });  // its process died
    // 50 s is within the minute of trying again; the 12 s below bring it to 62 s and end it.
    room.run(50);
    EXPECT_TRUE(ana.net->reconnecting());
    EXPECT_EQ(ana.game.scene_name(), "bomba");
    room.run(12);
    EXPECT_EQ(ana.said, std::vector<std::string>{"Nao foi possivel voltar para a partida."});
    EXPECT_EQ(ana.game.scene_name(), "menu");
}

}  // namespace
}  // namespace game
