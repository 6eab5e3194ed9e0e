/*
 * Tests the room before and around a match: names, refusals, settings, bots, comparing worlds, and
 * what damaged messages do to either end. Most tests join whole machines in a Room and read what
 * each of them said or holds. Where the bytes themselves matter, a Feed takes the place of the
 * line: packets are put in by hand, one turn of the game handles them, and the answers land in a
 * list the test owns. Net takes ownership of the Feed, so such tests keep a reference from before
 * the move.
 */
#include "engine/base/log.h"
#include "engine/scene/window.h"
#include "game/net/parts/match_messages.h"
#include "game/net/same_game.h"
#include "game/net/start_messages.h"
#include "game/shared/version.h"
#include "tests/engine/net/feed.h"
#include "tests/game/net/room.h"
#include "tests/support/damage.h"
#include "tests/support/temp_folder.h"

namespace game {
namespace {

// Has the message id of Hello and begins with the same two fields, name and version, followed by
// bytes today's Hello does not know. A host must read the version before it stumbles over the
// rest, or it could not say who has to update.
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

// Settings that can be recognised: seed 7, teams from 101 and a look of its own length and letter
// for each peer. With 21 people the looks run from 41 times b to 61 times v. With no people the
// maps stay empty.
MatchSettings settings_of(std::string mode, int people = 0) {
    MatchSettings it;
    it.seed = 7;
    it.mode = std::move(mode);
    for (int peer = 1; peer <= people; ++peer) {
        it.teams[peer] = 100 + peer;
        it.names[peer] = "Jogador " + std::to_string(peer);
        it.looks[peer] = std::string(size_t(40 + peer), char('a' + peer));
    }
    return it;
}

Hello hello(std::string name) {
    return {std::move(name), std::string(VERSION), "", "", asset_fingerprints()};
}

TEST(Room, NoTwoHaveTheSameName) {
    Room room;
    // Rui hosts. The third guest is the fourth in the room, but "Ana 4" is taken, so she becomes
    // "Ana 5". Blanks and line ends are trimmed before comparing, so " Rui\n" clashes with the
    // host; an empty name gets a number, and the last is cut to 16 characters.
    for (const char* name : {"Ana", "Ana 4", "Ana", " Rui\n", "", "Um nome que passa de dezesseis"})
        room.join_with(hello(name));
    std::vector<std::string> names;
    for (auto& machine : room.machines) names.push_back(room.host().net->players[machine->net->my_id()]);
    EXPECT_EQ(names, (std::vector<std::string>{"Rui", "Ana", "Ana 4", "Ana 5", "Rui 5", "Jogador 6",
                                               "Um nome que pass"}));
    for (auto& machine : room.machines) EXPECT_EQ(machine->net->players, room.host().net->players);
}

TEST(Room, AllSeeEachPaintedGunOfAPlayer) {
    Room room;
    Hello ana = hello("Ana");
    ana.look = "skins/soldado_a|traje_b|rastro|cometa|ak47=ouro,scar=ouro,awm=ouro,pistola=ouro,shotgun=ouro";
    room.join_with(ana);
    Machine& bia = room.join("Bia");
    room.start(0, "tdm");
    const int peer = room.machines[1]->net->my_id();
    // Five painted guns make a long look; it must reach another guest whole, not cut at some
    // shorter limit.
    EXPECT_EQ(bia.net->match_settings.looks[peer], ana.look);
}

TEST(Room, ANameFromADamagedFileDoesNotKeepAnybodyOut) {
    Room room;
    room.host().in([&] {
        room.host().net->leave();
        // Each 0xf0 opens a four-byte UTF-8 character that never follows, and the guest's name
        // below ends in half of a two-byte one. Both must become names that travel and look the
        // same on either side.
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
    // One changed bit in the second and third fingerprints; the refusal must name exactly those
    // two groups of files.
    bare.assets[1] ^= 1;
    bare.assets[2] ^= 1;
    EXPECT_EQ(room.join_with(old).said,
              std::vector<std::string>{
                  "Versao diferente do servidor (PLAXENTOR v1.90). Feche e abra o jogo para atualizar."});
    EXPECT_EQ(room.join_with(bare).said,
              std::vector<std::string>{
                  "Arquivos diferentes dos do host: armas, ilha. Feche e abra o jogo para atualizar."});
    // Here the guest is newer, so the host has to update and the advice is turned round.
    EXPECT_EQ(room.join_with(HelloOfAnotherVersion()).said,
              std::vector<std::string>{
                  "O jogo do host ainda não foi atualizado. O host precisa fechar e abrir o jogo."});
    room.start(3, "tdm");
    EXPECT_EQ(room.join("Ana").said, std::vector<std::string>{"A partida ja comecou. Espere ela acabar."});
    // None of the refused guests may stay behind in the list.
    EXPECT_EQ(room.host().net->players.size(), 1u);
    room.run(1);
    EXPECT_TRUE(room.host().said.empty());
}

TEST(Room, ARefusalIsTheLastWord) {
    std::vector<Feed::Sent> sent;
    Machine host;
    auto owned = std::make_unique<Feed>(sent);
    Feed& feed = *owned;
    host.in([&] { host.net->host_over(std::move(owned)); });
    Hello old = hello("Ana");
    old.version = "PLAXENTOR v1.90";
    // The greeting stands twice in one packet, and 1000 such packets follow, so 2000 greetings may
    // earn only one short answer.
    const Bytes greeting = client_packet(old, old);
    feed.connect(5);
    host.game.turn(kStep);
    // The host has already greeted the new connection; without this the refusal would not be the
    // only thing counted.
    sent.clear();
    for (int i = 0; i < 1000; ++i) feed.packet(5, greeting);
    host.game.turn(kStep);
    EXPECT_EQ(sent.size(), 1u);
    EXPECT_LT(sent[0].bytes.size(), 200u);
}

TEST(Room, OnlyAModeThatCanBePlayedBegins) {
    Game game;
    Game::Use use(game);
    Net& net = game.root().add<Net>();
    LocalNet line{1, {}};
    net.host_over(line.host());
    net.start_match(3, 1, "bomb");  // there is no scene at all
    EXPECT_TRUE(net.match_settings.mode.empty()) << "the room stays open";
}

// A player who hosts once could else take the guest's seat somewhere else.
TEST(Room, EachHostHearsATokenOfItsOwn) {
    // The first bytes a host sends to a new connection, taken from a bare game. They can then be
    // played to Ana as often as needed without a real host.
    const Bytes id = [] {
        std::vector<Feed::Sent> sent;
        Game host;
        Game::Use use(host);
        auto feed = std::make_unique<Feed>(sent);
        feed->connect(5);
        Messenger::of_current().open_host(std::move(feed));
        host.turn(kStep);
        return sent.at(0).bytes;
    }();
    Machine ana;
    std::vector<Feed::Sent> sent;
    for (int i = 0; i < 2; ++i) {
        ana.in([&] {
            ana.net->leave();
            auto feed = std::make_unique<Feed>(sent);
            // Both rounds feed her the same bytes, so a difference between her two answers can't
            // come from what the host said.
            feed->packet(kHost, id);
            ana.net->join_over(std::move(feed));
        });
        ana.game.turn(kStep);
    }
    ASSERT_EQ(sent.size(), 2u);
    EXPECT_NE(sent[0].bytes, sent[1].bytes);
}

TEST(Room, WhoFindsNoPlaceHearsItAtOnce) {
    Room room;
    // Connects without waiting for each one, so all the greetings arrive together and the limit
    // has to hold in a crowd.
    for (int i = 0; i < Net::MAX_PLAYERS; ++i) room.connect(room.add("Ana"));
    room.run(2);
    // MAX_PLAYERS counts the guests alone; the host comes on top of it.
    EXPECT_EQ(room.host().net->players.size(), Net::MAX_PLAYERS + 1u);
    EXPECT_EQ(room.join("Eva").said, std::vector<std::string>{"A sala está cheia."});
    room.machines[3]->in([&] { room.machines[3]->net->leave(); });
    room.run(1);
    EXPECT_TRUE(room.join("Bia").said.empty());
}

TEST(Room, AMatchBeginsOnEveryMachineWithTheSameSettings) {
    Room room;
    for (const char* name : {"Ana", "Bia", "Caio", "Duda", "Eva"}) room.join(name);
    // Set on the host only, so the guests can know the map just from the settings they receive.
    room.host().in([] { MatchOptions::current().force_map = "galpao"; });
    room.start(7, "gungame");
    for (auto& machine : room.machines) {
        const MatchSettings& it = machine->net->match_settings;
        // The gun game runs in the tdm scene with an option set; 13 players are the six people and
        // the seven bots asked for.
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
    // Everybody has a team of their own, so all fight each other.
    EXPECT_EQ(teams, (std::vector{0, 101, 102, 103, 104, 105}));
}

TEST(Room, BotsFillAMatchUpToItsSize) {
    Room room;
    for (const char* name : {"Ana", "Bia", "Caio", "Duda"}) room.join(name);
    // Five people are in the room, so bots stop at 55 for 60 places, at 95 for 100 and at 5 for
    // 10. 59 still fit into resurgence, and a negative wish becomes 0. Bomb has to stay last, as
    // the sum below reads its teams.
    for (auto [mode, asked, come] : {std::tuple{"br", 59, 55},
                                     {"resurgence", 59, 59},
                                     {"tdm", 200, 95},
                                     {"tdm", -3, 0},
                                     {"bomb", 40, 5}}) {
        room.start(asked, mode);
        EXPECT_EQ(room.host().net->match_settings.bots, come) << mode;
    }
    // Teams in bomb are 0 and 1, so the sum counts the attackers: two of the five people.
    int attackers = 0;
    for (auto& [peer, team] : room.host().net->match_settings.teams) attackers += team;
    EXPECT_EQ(attackers, 2);

    room.start(20, "br");
    room.machines[4]->in([&] { room.machines[4]->net->leave(); });
    room.run(1);
    room.host().in([&] {
        EXPECT_FALSE(room.host().net->can_rematch());
        // A rematch is only possible once the match has ended.
        Mode::current().state = Mode::State::ENDED;
        room.host().net->rematch();
    });
    // 20 bots and five people were 25; one person left, so 21 bots and four people make 25 again.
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
    // The host's world stands last. Guests' reports that came earlier must be kept until then;
    // after that 1234 fits and 99 does not.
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
    room.start(3, "bomb");  // which nobody else goes on with
    ana.in([&] {
        // The match puts its own difficulty over hers, and leaving has to bring hers back.
        EXPECT_EQ(MatchOptions::current().difficulty, 1);
        ana.net->leave();
        EXPECT_EQ(MatchOptions::current().difficulty, 0);  // one's own again
    });
    room.run(0.5);
    // The host and Bia: a guest who leaves does not close the room for the others.
    EXPECT_EQ(bia.net->players.size(), 2u);
    room.host().in([&] { room.host().net->leave(); });
    room.run(1);
    EXPECT_EQ(bia.said, std::vector<std::string>{"O host fechou a partida."});
    EXPECT_EQ(bia.game.scene_name(), "menu");
    EXPECT_FALSE(bia.net->is_online());
    EXPECT_TRUE(ana.said.empty());

    Machine& late = room.join("Eva");
    room.run(4);
    EXPECT_EQ(late.said, std::vector<std::string>{"Nao foi possivel conectar."});
}

// Repeated, these two go on with other damage.
TEST(Room, DamagedMessagesDoNotHarmAHost) {
    // Static, so that its state carries over when the tests are repeated within one process.
    static Rng rng(3);
    ErrorCatcher errors;
    constexpr PeerId kFriend = 5, kStranger = 7;
    std::vector<Feed::Sent> sent;
    Machine host;
    auto owned = std::make_unique<Feed>(sent);
    Feed& feed = *owned;
    host.in([&] { host.net->host_over(std::move(owned)); });
    const Bytes greeting = client_packet(hello("Ana"));
    for (PeerId peer : {kFriend, kStranger}) feed.connect(peer);
    // Only the friend is greeted in properly. The stranger has a line but no place, so both kinds
    // of sender are tried.
    feed.packet(kFriend, greeting);
    host.game.turn(kStep);
    // A running match takes nobody new, so even a greeting that survives its damage can't change
    // the list compared below.
    host.in([&] { host.net->start_match(3, 1, "tdm"); });
    host.game.turn(kStep);
    const auto players = host.net->players;
    ASSERT_EQ(players.size(), 2u);

    const int64_t seed = host.net->match_settings.seed;
    // Besides a guest's own messages there are some that only a host may send, and one for another
    // match. Undamaged or not, they must change neither players nor settings.
    const Bytes samples[] = {greeting, client_packet(ClientLoaded{seed}, ClientLoaded{seed}),
                             client_packet(SetPlayers{{{1, "Eva"}}}), client_packet(Begin{settings_of("br")}),
                             client_packet(ClientLoaded{seed + 1}, WorldBuilt{seed, 5})};
    // 100000 packets, ten a turn, odd ones from the friend and even ones from the stranger. The
    // answers are cleared each turn so that they don't pile up.
    for (int round = 0; round < 10000; ++round) {
        for (int i = 0; i < 10; ++i)
            feed.packet(i % 2 ? kFriend : kStranger, damaged(samples[rng.u32() % std::size(samples)], rng));
        host.game.turn(kStep);
        sent.clear();
    }
    EXPECT_EQ(host.net->players, players);
    EXPECT_EQ(host.net->match_settings.seed, seed);
    EXPECT_EQ(host.game.scene_name(), "tdm");
}

TEST(Room, DamagedMessagesDoNotHarmAClient) {
    static Rng rng(4);
    ErrorCatcher errors;
    std::vector<Feed::Sent> sent, ids;
    Machine ana;
    auto owned = std::make_unique<Feed>(sent);
    Feed& feed = *owned;
    ana.in([&] { ana.net->join_over(std::move(owned)); });
    {
        Game host;
        Game::Use use(host);
        auto greeter = std::make_unique<Feed>(ids);
        greeter->connect(5);
        Messenger::of_current().open_host(std::move(greeter));
        host.turn(kStep);
    }
    // The greeting was recorded for connection 5, so Ana takes herself for number 5, the same one
    // that RemapPeer below moves to 9.
    feed.packet(kHost, ids.at(0).bytes);
    ana.game.turn(kStep);
    ASSERT_EQ(ana.net->my_id(), 5);

    const MatchSettings settings = settings_of("gungame", 21);  // so long that it travels compressed
    const Bytes samples[] = {host_packet(Begin{settings}),
                             host_packet(SetPlayers{settings.names}),
                             host_packet(RemapPeer{5, 9, settings}, RejoinOk{settings}),
                             host_packet(WorldData{}),
                             host_packet(TdmWorld{10, 20}, WaitText{"Esperando Ana"}),
                             host_packet(Begin{settings_of("bomb")})};
    // Counts the turns on which her settings have seed 7. More than 1000 show that enough messages
    // got through; otherwise the checks would hold just because everything was thrown away.
    int begun = 0;
    for (int round = 0; round < 10000; ++round) {
        for (int i = 0; i < 10; ++i)
            feed.packet(kHost, damaged(samples[rng.u32() % std::size(samples)], rng));
        ana.game.turn(kStep);
        sent.clear();
        const MatchSettings& it = ana.net->match_settings;
        ASSERT_TRUE(ana.net->is_client());
        // Whatever damage gets through, the settings must stay within what a match can be built
        // from. The samples name 21 people at most, so longer lists must not appear.
        ASSERT_TRUE(it.bots >= 0 && it.bots <= 100 && it.difficulty >= 0 && it.difficulty <= 2);
        ASSERT_TRUE(it.teams.size() <= 21 && it.names.size() <= 21 && ana.net->players.size() <= 21);
        // The map is ordered, so its first key is the smallest, and looking at that one covers all
        // of them.
        ASSERT_TRUE(it.teams.empty() || it.teams.begin()->first > 0);
        begun += it.seed == 7;
    }
    EXPECT_GT(begun, 1000);
}

TEST(PlayerName, IsKeptInItsFile) {
    TempFolder folder;
    engine::Machine::set_development_run(false);
    Machine first;
    // Trimmed first, then cut to 16 characters, which leaves "Maria Aparecida" and a blank; that
    // blank has to go as well.
    first.in([&] { first.net->save_name("  Maria Aparecida da Silva "); });
    engine::Machine::set_development_run(true);
    // Reads the name while it is created, so the file must have been written before.
    Machine second;
    EXPECT_EQ(second.net->my_name, "Maria Aparecida");
}

}  // namespace
}  // namespace game
