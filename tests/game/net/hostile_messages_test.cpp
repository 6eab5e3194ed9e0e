// Every message of a match, whole and damaged, from people of the match and from strangers, while it is played.
#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "game/net/bot_record.h"
#include "game/net/parts/fighters_messages.h"
#include "game/net/parts/fights_messages.h"
#include "game/net/parts/match_messages.h"
#include "game/net/parts/requests_messages.h"
#include "game/net/parts/talk_messages.h"
#include "game/net/parts/things_messages.h"
#include "game/net/parts/vehicles_messages.h"
#include "game/net/parts/wild_messages.h"
#include "game/net/same_game.h"
#include "game/net/start_messages.h"
#include "game/shared/version.h"
#include "tests/engine/net/feed.h"
#include "tests/game/net/room.h"

namespace game {
namespace {

constexpr int kHer = 7, kStranger = 8;
// [s] for eight packets: who floods is not heard any more, and would harm nobody.
constexpr double kBetween = 0.5;
// HOSTILE=100000 before the test sends that many packets to each side of each match.
int packets() {
    const char* wanted = std::getenv("HOSTILE");
    return wanted ? std::atoi(wanted) : 4000;
}

const SentDamage kRifle(damage_of(WeaponData::get_def("ak47")), Zone::cabeca);
const SentItem kGun(LootItem{.type = "weapon", .id = "ak47"});

std::vector<Bytes> of_client() {
    return {client_packet(HumanState{1, {1, 2, 3}, 1, 40, NF_ALIVE, 3}),
            client_packet(HumanState{2, {9000, -9000, 3}, 1, -127, UINT16_MAX, 3}),
            client_packet(HumanState{3, {0, 0, 0}, 0, 0, 0, 0}),
            client_packet(HumanShot{{{1, 2, 3}, {1, 2, 3}}}),
            client_packet(GrenadeThrown{kHer, "frag", {1, 2, 3}, {1, 2, 3}, 1}),
            client_packet(GrenadeThrown{kHer, "molotov", {1, 2, 3}, {1, 2, 3}, 1}),
            client_packet(GrenadeThrown{kHer, "rocket", {1, 2, 3}, {1, 0, 0}, 1}),
            client_packet(HitPerson{14, kHer, kRifle, {1, 2, 3}}),
            client_packet(HitBot{0, 14, kHer, kRifle}),
            client_packet(ArmorBrokePeer{}, EnemyDowned{}),
            client_packet(DeathReport{kHost, true, "AK-47", {kGun}, false}),
            client_packet(WantLoot{1}, WantChest{2}, WantPlant{{1, 2, 3}}, WantDefuse{}),
            client_packet(DropRequest{kGun, {1, 2, 3}}),
            client_packet(WantVehicle{0, "x"}),
            client_packet(VehState{1, 0, {}}, VehDriver{0, 0, kHer, ""}),
            client_packet(VehDent{0, {1, 1, 1}, 1}, VehLights{0, true}),
            client_packet(VehHit{0, 14, kHer, kRifle, {0, 1, 0}}),
            client_packet(HitBear{0, 14, kRifle}, HitBear{15, 14, kRifle}),
            client_packet(Chat{"oi"}, Ping{{1, 2, 3}, "inimigo", "ali", "Ana"}),
            client_packet(ClientLoaded{5})};
}

std::vector<Bytes> of_host(int64_t seed) {
    WorldData world;
    world.seed = seed;
    world.bots.resize(3);
    world.boxes = {{5, {1, 0, 1}, true}};
    world.loot = {{6, kGun, {1, 0, 1}}};
    world.chests = {{7, {}}};
    world.vehicles = {{"carro", {}, {}, kHost, 0, true}, {}};
    BotRecord record{{1, 2, 3}, 1, NF_ALIVE, 3};
    BotSnap snap{1, {}};
    BotSnapParte part{2, {std::byte(1), std::byte(0)}};
    for (int i = 0; i < 3; ++i) record.write(snap.records, 0.02f);
    record.write(part.records, 0.02f);
    BombWorld round;
    return {
        host_packet(world),
        host_packet(snap),
        host_packet(part),
        host_packet(BotShots{{0, 9}, {{1, 2, 3}, {3, 2, 1}}}),
        host_packet(PeerHeld{kHost}, PeerLeft{99}),
        host_packet(HumanState{1, {1, 2, 3}, 1, 40, NF_ALIVE, 3}),
        host_packet(HitPerson{14, -1, kRifle, {1, 2, 3}}),
        host_packet(ArmorBroke{}),
        host_packet(Killed{-1, kHost, true, "AK-47", 3}, Killed{0, -2, false, "", 0}),
        host_packet(TdmWorld{3, 4}, round),
        host_packet(GgLevel{-1, 2, 1}, GgLevel{kHost, 19, 1}),
        host_packet(RoundBegins{2, 1, {1, 0, 1}, true, -1}),
        host_packet(PhaseBegins{"jogo", 9}),
        host_packet(PhaseBegins{"plantada", 9}),
        host_packet(RoundEnds{1, "tempo", {100, 200}, {1, 0}}),
        host_packet(ChargeEvent{"plantada", {1, 0, 1}, -1, "A"}),
        host_packet(ChargeEvent{"carregada", {1, 0, 1}, -1, ""}),
        host_packet(BombSync{{}, "chao", "", {1, 0, 1}, 0}),
        host_packet(LootAdd{world.loot[0]}, LootDel{6}, GiveLoot{kGun}),
        host_packet(ChestOpen{7}, ChestReset{7}, DoorMoved{{1, 2, 3}, {1, 2, 4}, true}),
        host_packet(BoxAdd{world.boxes[0]}, BoxDel{5}, BoxAmmo{}),
        host_packet(VehState{1, 0, {}}, VehDriver{0, kHost, kHost, ""}, VehLights{0, true}),
        host_packet(VehDent{0, {1, 1, 1}, 1}, VehBoom{0, -1}),
        host_packet(BallSnap{0, {1, 2, 3}}, BearSnap{0, {1, 2, 3}, 1, 0, true, 3, -1}, BearHoard{{9, {}}}),
        host_packet(Chat{"oi"}, Ping{{1, 2, 3}, "destino", "", ""}),
        host_packet(SupplyStart{{-100, 90, 0}, {1, 0, 0}, {5, 0, 5}}, SupplyRelease{{5, 0, 5}, 40}),
        host_packet(RaidStart{{5, 0, 5}, {1, 0, 0}, 20, 3}, RoyaleWorld{}),
        host_packet(SetSuccession{{{99, "0123", "somewhere", "Bia"}}}, HostChanged{99, {{98, 97}}}),
        host_packet(WaitText{"Esperando"})};
}

struct Hostile : testing::TestWithParam<const char*> {
    static Matches matches() {
        return GetParam() == std::string_view("br") ? Matches::island : Matches::real;
    }
};
INSTANTIATE_TEST_SUITE_P(InEachMode, Hostile, testing::Values("tdm", "gungame", "bomb", "br"));

TEST_P(Hostile, ClientsHarmNobodysGame) {
    Clock::replace(1000, 1000);
    ErrorCatcher errors;
    Rng rng;
    rng.set_state(5);
    std::vector<Feed::Sent> sent;
    Machine host(matches());
    auto owned = std::make_unique<Feed>(sent);
    Feed& feed = *owned;
    host.in([&] { host.net->host_over(std::move(owned)); });
    for (int peer : {kHer, kStranger}) feed.connect(peer);
    feed.packet(kHer, client_packet(Hello{"Ana", std::string(VERSION), "", "token", asset_fingerprints()}));
    host.game.turn(kStep);
    host.in([&] { host.net->start_match(4, 1, GetParam()); });
    ASSERT_EQ(host.net->players.size(), 2u);
    const int64_t seed = host.net->match_settings.seed;
    bool loaded = false;
    auto turn = [&] {
        host.game.turn(kStep);
        Clock::advance(kBetween);
        sent.clear();
    };
    auto plays = [&] {
        return host.in([] { return Mode::present() && Mode::current().state == Mode::State::PLAYING; });
    };
    const std::vector<Bytes> samples = of_client();
    auto speak = [&](int count, bool loading = false) {
        for (int i = 0; i < count && !(loading && plays()); ++i) {
            feed.packet(i % 4 ? kHer : kStranger, damaged(samples[rng.u32() % samples.size()], rng));
            if (i % 8 == 0) turn();
        }
    };
    speak(packets() / 8, true);  // while the map loads
    for (int i = 0; i < 3000 && !plays(); ++i) {
        if (i > 60 && !std::exchange(loaded, true)) feed.packet(kHer, client_packet(ClientLoaded{seed}));
        turn();
    }
    ASSERT_TRUE(plays());
    speak(packets());
    host.in([] { ModeEvents::current().match_ended(nullptr); });
    speak(packets() / 8);
    EXPECT_EQ(host.net->players.size(), 2u);
    EXPECT_EQ(host.net->match_settings.seed, seed);
    host.in([&] {
        for (const Ref<Fighter>& who : Mode::current().combatants) {
            ASSERT_TRUE(who);
            EXPECT_TRUE(std::isfinite(glm::length(who->world_position())) && std::isfinite(who->health));
        }
    });
    Clock::restore();
}

TEST_P(Hostile, AHostHarmsNoMachine) {
    Clock::replace(1000, 1000);
    ErrorCatcher errors;
    Rng rng;
    rng.set_state(6);
    std::vector<Feed::Sent> sent;
    Machine ana(matches());
    auto owned = std::make_unique<Feed>(sent);
    Feed& feed = *owned;
    ana.in([&] { ana.net->join_over(std::move(owned)); });
    {
        std::vector<Feed::Sent> ids;
        Game host;
        Game::Use use(host);
        auto greeter = std::make_unique<Feed>(ids);
        greeter->connect(kHer);
        Messenger::of_current().open_host(std::move(greeter));
        host.turn(kStep);
        feed.packet(kHost, ids.at(0).bytes);
    }
    ana.game.turn(kStep);
    MatchSettings settings;
    settings.seed = 7;
    settings.mode = GetParam();
    settings.teams = {{kHost, 0}, {kHer, 1}, {99, 0}};
    settings.names = {{kHost, "Rui"}, {kHer, "Ana"}, {99, "Bia"}};
    feed.packet(kHost, host_packet(Begin{settings}));
    auto turn = [&] {
        ana.game.turn(kStep);
        Clock::advance(kStep);
        sent.clear();
    };
    auto plays = [&] {
        return ana.in([] { return Mode::present() && Mode::current().state == Mode::State::PLAYING; });
    };
    const std::vector<Bytes> samples = of_host(settings.seed);
    auto speak = [&](int count, bool loading = false) {
        for (int i = 0; i < count && !(loading && plays()); ++i) {
            feed.packet(kHost, damaged(samples[rng.u32() % samples.size()], rng));
            if (i % 8 == 0) turn();
        }
    };
    speak(packets() / 8, true);  // while the map loads
    for (int i = 0; i < 3000 && !plays(); ++i) {
        if (i > 60) feed.packet(kHost, samples[0]);
        turn();
    }
    ASSERT_TRUE(plays());
    speak(packets());
    feed.packet(kHost, host_packet(TdmEnd{-1}));
    speak(packets() / 8);
    EXPECT_TRUE(ana.net->is_client());
    ana.in([&] {
        for (const Ref<Fighter>& who : Mode::current().combatants)
            EXPECT_TRUE(who && std::isfinite(glm::length(who->world_position())) &&
                        std::isfinite(who->health));
    });
    Clock::restore();
}

}  // namespace
}  // namespace game
