// Battle royale on a server that nobody plays on: it must see the people as well as they see each other.
#include "engine/base/log.h"
#include "game/battle_royale/br_mode.h"
#include "game/shared/host.h"
#include "game/shared/match_menu.h"
#include "game/shared/things.h"
#include "game/shared/world_items.h"
#include "game/weapons/weapon.h"
#include "tests/game/net/played.h"

namespace game {
namespace {

// Plays one person, Ana, against bots on a host that has left its own game and only serves, and
// checks both ends of the line. The constructor starts the server, joins Ana and runs both
// machines until each is in the PLAYING state; then it freezes the bots on the host and puts Ana
// on the ground at the origin. The tests act on Ana's machine, let time run so that word can
// travel, and then ask her machine or the host what it holds. Whatever reads or changes the game
// of one machine does so inside in() of that machine, as the current mode, things and replication
// differ from one to the other.
struct ServedRoyale : Room, testing::Test {
    Machine* ana = nullptr;

    ServedRoyale() : Room(Matches::island) {
        host().in([&] {
            host().net->leave();
            host().net->serve_over(line.host(), "br", 2, 1);
        });
        ana = &join("Ana");
        run(31);
        const auto plays = [](Machine& it) {
            return it.in([] { return Mode::present() && Mode::current().state == Mode::State::PLAYING; });
        };
        // Up to 3000 tenths, so 300 seconds at most; the loop ends as soon as both play, and a
        // match that never starts fails on the next line instead of hanging.
        for (int i = 0; i < 3000 && !(plays(host()) && plays(*ana)); ++i) run(0.1);
        EXPECT_TRUE(plays(*ana));
        host().in([] { Mode::current().freeze_bots = true; });
        ana->in([&] { me().respawn_at({0, GameMap::current().terrain_height(Vec3(0)), 0}); });
        run(1);
    }
    Player& me() { return dynamic_cast<Player&>(*ana->in(Fighter::local)); }
    NetGame& wire(Machine& it) {
        return it.in([]() -> NetGame& { return dynamic_cast<NetGame&>(Replication::current()); });
    }
    void go_to(Vec3 place) {
        ana->in([&] { me().teleport_to(place); });
        run(1);
        // A fresh referee on the host forgets the leap just made, so that the steps after it are
        // judged from the new place.
        wire(host()).referee = {};  // nobody leaps like that
    }
    template <class T>
    T* thing(int id) {
        // Looks the id up among Ana's own things: an id read on the host names the same thing
        // here. The result may be null, as when the thing is gone.
        return ana->in([&] { return Things::current().find<T>(id); });
    }
};

TEST_F(ServedRoyale, APersonTakesThingsOpensChestsAndDrives) {
    // Zero stands for "none found", so the assertion below stops the test if the map offers no
    // bandage or no closed chest that has landed. Of several the last one is taken.
    int item = 0, chest = 0;
    host().in([&] {
        for (const WorldItem* it : Things::current().all<WorldItem>())
            if (it->item.type == "bandage") item = it->net_id;
        for (const ChestBody* it : Things::current().all<ChestBody>())
            if (!it->is_open && !it->falling()) chest = it->net_id;
    });
    ASSERT_TRUE(item && chest);
    go_to(thing<WorldItem>(item)->world_position());
    const int had = me().weapon->inv.count("bandage");
    ana->in([&] {
        if (auto* it = thing<WorldItem>(item)) Host::current().want_loot(me(), *it);
    });
    // Ana only asks for the item; the second gives the request time to reach the host and the
    // result time to come back.
    run(1);
    EXPECT_GT(me().weapon->inv.count("bandage"), had);

    go_to(ana->in([&] { return before(*thing<ChestBody>(chest)); }));
    ana->in([&] { Host::current().want_chest(me(), *thing<ChestBody>(chest)); });
    run(1);
    EXPECT_TRUE(thing<ChestBody>(chest)->is_open);

    // This is the car as Ana's machine holds it, so the last check can compare addresses with what
    // her own player sits in.
    VehicleBody& car = *ana->in([&] { return wire(*ana).roll.vehicle(0); });
    go_to(car.exit_point());
    ana->in([&] { car.use(me()); });
    run(1);
    EXPECT_EQ(me().vehicle, &car);
}

// The server counts a person as gone who tells it nothing for a minute.
TEST_F(ServedRoyale, TheMatchGoesOnWhileAPersonLives) {
    // Ana does nothing for 90 seconds, half as long again as that minute, so her machine must
    // report by itself for the match to go on.
    run(90);
    EXPECT_EQ(ana->game.scene_name(), "br");
    EXPECT_TRUE(host().game.scene());
}

TEST_F(ServedRoyale, TheMatchWaitsForALineThatIsSilentForAMoment) {
    // Fourteen seconds are well below the minute after which a person counts as gone: the host
    // must neither end the match nor take her for dead.
    line.silence(ana->address);
    run(14);
    line.silence(ana->address, false);
    run(5);
    const auto goes_on = [&] {
        return host().in([] { return Mode::present() && Mode::current().state == Mode::State::PLAYING; });
    };
    EXPECT_TRUE(goes_on());
    EXPECT_TRUE(wire(host()).roll.human(ana->net->my_id())->alive);
    // Her death, dealt on her own machine, has to reach the host, which then stops playing
    // although bots are still alive: she was the only person.
    ana->in([&] { me().take_damage(9999, me().feet() + kUp, nullptr, {}); });
    run(4);
    EXPECT_FALSE(goes_on());
}

// Takes the place of the menu on Ana's machine and keeps what the end of the match would have
// shown, so that the test can read the texts.
struct EndView : MatchMenu {
    std::string title, text;
    void open_end(std::string with, std::string under) override { title = with, text = under; }
};

TEST_F(ServedRoyale, TheLastPersonIsToldWhoHasWon) {
    EndView end;
    BotSoldier& best = *wire(host()).roll.bot(1);
    // Both bots outlive Ana, and the text below must name this one as the winner; its three kills
    // put it ahead of the other. She comes third of three.
    best.kills = 3;
    ana->in([&] {
        end.make_current();
        me().take_damage(9999, me().feet() + kUp, nullptr, {});
    });
    run(3);
    EXPECT_EQ(end.title, "FIM DA PARTIDA");
    EXPECT_EQ(end.text.find("Vencedor: " + best.display_name + "\nColocacao: #3 de 3\nAbates: 0"), 0u)
        << end.text;
    EXPECT_NE(end.text.find("XP"), std::string::npos) << end.text;
    // The text is compared only up to the first digit, so any count from 10 to 19 passes; the
    // exact second depends on how long the news was under way.
    EXPECT_EQ(end.next.find("A sala do servidor abre sozinha em 1"), 0u) << end.next;
    EXPECT_EQ(ana->game.scene_name(), "br");
    run(15);
    EXPECT_EQ(ana->game.scene_name(), "menu");
}

// Bound to the wording of the log line. If that changes, this must change with it, or the tests
// that expect no doubt would pass without checking anything.
bool has_doubted(const ErrorCatcher& log) {
    return std::ranges::any_of(log.lines,
                               [](const std::string& it) { return it.find("contou como morto") != it.npos; });
}

// Closes the storm to radius 0 for good, so that everybody burns wherever they stand. The log is a
// member of this class and hence made after the match has been set up; it is there before the
// storm is changed.
struct InTheFire : ServedRoyale {
    ErrorCatcher log;
    InTheFire() {
        host().in([] {  // the last circle, without the half hour before it
            auto& fire = const_cast<Storm&>(dynamic_cast<BRMode&>(Mode::current()).fire());
            fire.phase = Storm::LAST, fire.timer = Storm::FOREVER, fire.now.radius = fire.next.radius = 0;
            for (const Ref<Fighter>& one : Mode::current().combatants)
                one->health = 1e6f;  // bots outlive her
        });
    }
    // Ana as the host holds her, which may differ from what her own machine says; the tests
    // compare the two.
    const Fighter& seen() {
        return *host().in([&] { return wire(host()).roll.human(ana->net->my_id()); });
    }
    bool is_doubted() const { return has_doubted(log); }
};

TEST_F(InTheFire, AChangedClientDiesAsEverybodyDoes) {
    double lives = 0;
    for (; lives < 60 && seen().alive; lives += 0.5) {
        // Refilled every half second, her health never runs out on her own machine, so only the
        // host can find that she must be dead.
        ana->in([&] { me().health = 1e9f; });
        run(0.5);
    }
    EXPECT_LT(lives, 30);
    EXPECT_TRUE(is_doubted());
    run(5);
    EXPECT_FALSE(seen().alive) << "and stays dead";
    EXPECT_EQ(host().in([] { return Mode::current().state; }), Mode::State::ENDED);
}

TEST_F(InTheFire, AnHonestPlayerLivesAsLongAsTheRemediesLast) {
    host().in([&] {
        BotSoldier* her = wire(host()).roll.human(ana->net->my_id());
        ModeEvents::current().loot_given(*her, {.type = "bandage", .n = 10});
        ModeEvents::current().loot_given(*her, {.type = "medkit", .n = 2});
    });
    run(0.5);
    EXPECT_EQ(me().bandages(), 10);
    // For up to 60 seconds she asks for a bandage every tenth, whether or not one is already being
    // put on. Her own machine must let her die in the end, and the host must agree without having
    // doubted her.
    for (int i = 0; i < 600 && me().alive; ++i) {
        ana->in([&] { me().start_heal("bandage"); });
        run(0.1);
    }
    EXPECT_LT(me().bandages(), 10);
    EXPECT_FALSE(me().alive);
    run(2);
    EXPECT_FALSE(seen().alive);
    EXPECT_FALSE(is_doubted());
}

TEST_F(ServedRoyale, WhoPutsOnPlatesUnderFireDiesOnlyOnTheOwnMachine) {
    ErrorCatcher log;
    BotSoldier& her = *wire(host()).roll.human(ana->net->my_id());
    host().in([&] {
        ModeEvents::current().loot_given(her, {.type = "armor", .n = 3});
        ModeEvents::current().loot_given(her, {.type = "bandage", .n = 10});
        ModeEvents::current().loot_given(her, {.type = "seringa"});
    });
    run(0.5);
    const Damage rifle = damage_of(WeaponData::get_def("ak47"));
    int hits = 0;
    bool lay_down = false;
    // Up to 150 seconds. The hits go to the host's copy of her, while the loop ends with the death
    // of the player on Ana's machine, so each hit has to cross the line to count.
    for (int i = 0; i < 1500 && me().alive; ++i) {
        ana->in([&] {
            lay_down |= me().downed;
            if (me().downed) return me().use_syringe();
            // Plates come first while she has any and her armor is below 100; otherwise she asks
            // for a bandage.
            me().start_heal(me().plates() > 0 && me().armor < 100 ? "plate" : "bandage");
        });
        // Whoever lies there is left alone until the player is up again.
        if (i % 4 == 0 && !her.downed && !me().downed)
            host().in([&] {
                ++hits, her.take_damage(14, her.world_position() + kUp, wire(host()).roll.bot(0), rifle);
            });
        run(0.1);
    }
    EXPECT_TRUE(lay_down);
    EXPECT_FALSE(me().alive);
    // At least 26 hits of 14 make 364 damage before armor, so she must have lasted well beyond one
    // full health for the test to mean anything.
    EXPECT_GT(hits, 25);
    run(2);
    EXPECT_FALSE(her.alive);
    EXPECT_FALSE(has_doubted(log));
}

}  // namespace
}  // namespace game
