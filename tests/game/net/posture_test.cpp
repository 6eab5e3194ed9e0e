// Every way in which a fighter can hold itself, brought about by keys in a real match on three machines and a bad line:
// what the player is for itself, it is for all others.
#include <functional>
#include <optional>

#include "engine/files/file_tree.h"
#include "game/bots/bot.h"
#include "game/shared/bodies.h"
#include "game/shared/water.h"
#include "game/vehicles/vehicle.h"
#include "game/worldkit/ladder.h"
#include "game/worldkit/zipline.h"
#include "tests/game/net/played.h"
#include "tests/support/pack_folder.h"

namespace game {
namespace {

constexpr Vec3 kOpen{-15, 0.02f, 10}, kLadder{-15, 0.02f, -15}, kCable{0, 6, 20}, kSea{30, 3.6f, 0},
    kCar{-28, 0.6f, 10};
constexpr float kLeast = 0.3f;  // [s] in which everybody knows

struct Way {  // to a posture
    Vec3 from = kOpen;
    std::vector<std::string_view> taps = {}, holds = {};
    std::function<void(Player&)> hit_by = [](Player&) {};  // what no key does
    double takes = 0.5;                                    // [s] until the player is there
};

// One without a way does not compile.
std::optional<Way> way_to(Posture posture) {
    switch (posture) {
        case Posture::stands: return Way{};
        case Posture::crouches: return Way{.taps = {"crouch"}};
        case Posture::lies: return Way{.taps = {"prone"}};
        case Posture::wounded:
            return Way{.hit_by = [](Player& me) {
                me.weapon->inv.add("seringa", 1);
                me.take_damage(500, me.feet() + kUp, nullptr, {});
            }};
        case Posture::climbs: return Way{.from = kLadder, .holds = {"move_forward"}, .takes = 0.8};
        case Posture::hangs: return Way{.from = kCable, .taps = {"interact"}};
        case Posture::swims: return Way{.from = kSea, .takes = 1.5};
        case Posture::dives: return Way{.from = kSea, .holds = {"crouch"}, .takes = 1.5};
        case Posture::falls:
            return Way{.hit_by = [](Player& me) {
                me.teleport_to({-15, 250, 10});  // near enough for all states
                me.drop_from_sky();
            }};
        case Posture::sits: return Way{.from = kCar + Vec3(2, 0, 0), .taps = {"interact"}};
    }
    return {};
}

struct Soldiers {  // before anybody is made
    Soldiers() { Files::mount(pack_folder()); }
    ~Soldiers() { Files::unmount_all(); }
};

struct Postures : Soldiers, Played, testing::Test {
    Postures() {
        begin(1, "tdm");
        for (auto& on : machines)
            on->in([&] {
                Water::get().water_y = 3;
                Water::get().water_test = [](Vec3 at) { return at.x > 20; };
                auto ladder = Ladder::make(12);
                ladder->set_position(kLadder - Vec3(0, 0, 0.8f));
                mode(*on).add(std::move(ladder));
                mode(*on).add(Zipline::make(kCable + Vec3(0, 2, 0), {0, 8, -70}));
                StaticBody& roof = mode(*on).add<StaticBody>();
                roof.add_shape(box_shape({3, 0.2f, 3}));
                roof.set_position(kCable - Vec3(0, 0.12f, 0));
                Vehicle& car = Vehicle::spawn(mode(*on), "carro", kCar, 0);
                car.net_id = int(wire(*on).roll.vehicles.size());
                wire(*on).roll.vehicles.emplace_back(&car);
            });
        leave_the_stage(host()), leave_the_stage(bia);  // chance may have put them anywhere
        run(1);
    }
    void leave_the_stage(Machine& who) {
        who.in([&] { me(who).respawn_at({who.address == bia.address ? -32.0f : -36.0f, 0.02f, 36}); });
    }
    // Takes the player there, and leaves the keys held.
    void hold(Machine& who, const Way& way) {
        run(0.5);  // nobody is shown there any more
        who.in([&] {
            ShopScreen::current().close();  // a bot may have shot the player meanwhile
            me(who).respawn_at(way.from), me(who).set_yaw(0);
        });
        run(0.6);
        wire(host()).referee = {};  // nobody leaps like that
        who.in([&] {
            way.hit_by(me(who));
            for (std::string_view key : way.holds) Input::of_current().press(key);
        });
        for (std::string_view key : way.taps) {
            who.in([&] { Input::of_current().press(key); });
            run(0.1);
            who.in([&] { Input::of_current().release(key); });
        }
        run(way.takes);
    }
    void let_go(Machine& who, const Way& way) {
        who.in([&] {
            me(who).exit_vehicle(true);
            for (std::string_view key : way.holds) Input::of_current().release(key);
        });
    }
};

TEST_F(Postures, AreTheSameOnAllMachines) {
    for (int i = 0; shape_of(Posture(i)).height > 0; ++i) {
        SCOPED_TRACE(i);
        const std::optional<Way> way = way_to(Posture(i));
        ASSERT_TRUE(way) << "no keys bring it about";
        hold(ana, *way);
        ASSERT_EQ(posture_of(me(ana)), Posture(i));
        run(kLeast);
        for (Machine* on : {&host(), &bia}) EXPECT_EQ(posture_of(seen(*on, ana)), Posture(i));
        let_go(ana, *way);
    }
}

TEST_F(Postures, TellWhichWayThePlayerLeansAndLooksAndWhetherTheGunIsHeard) {
    const auto looks_up = [](Player& me) {
        me.weapon->give_weapon("m4a1");
        me.weapon->slots[size_t(me.weapon->def.slot)]->silencer = true;
        me.weapon->_equip(me.weapon->def.slot);
        me.turn(0, 0.6f);
    };
    hold(ana, {.holds = {"lean_left"}, .hit_by = looks_up});
    run(kLeast);
    for (Machine* on : {&host(), &bia}) {
        const Fighter& her = seen(*on, ana);
        EXPECT_EQ(her.lean, -1);
        EXPECT_NEAR(her.aim_pitch, 0.6f, 0.02f);
        EXPECT_TRUE(her.silenced);
    }
}

TEST_F(Postures, ShowABotThatAimsDownFromARoofAsItAims) {
    auto& bot = dynamic_cast<Bot&>(*wire(host()).roll.bot(0));
    host().in([&] { bot.respawn_at(kOpen); });
    run(1);
    host().in([&] {
        bot.last_shot_time = bot.time;
        const Vec3 end = bot.eye_point() + Vec3(0, -3, -5);
        Events::current().shot({bot, {&end, 1}});
    });
    run(0.25);
    EXPECT_NEAR(dynamic_cast<Bot&>(*wire(ana).roll.bot(0)).aim_pitch, std::atan2(-3.0f, 5.0f), 0.05f);
}

// The eyes are where the player sees from.
TEST_F(Postures, HideAndShowTheHeadAsTheEyesHaveIt) {
    for (int i = 0; shape_of(Posture(i)).height > 0; ++i) {
        SCOPED_TRACE(i);
        const std::optional<Way> way = way_to(Posture(i));
        ASSERT_TRUE(way) << "no keys bring it about";
        hold(ana, *way);
        run(kLeast);
        const Vec3 eyes = me(ana).head().world_position() - me(ana).feet();
        for (Machine* on : {&host(), &bia})
            on->in([&] {
                Bot& her = dynamic_cast<Bot&>(seen(*on, ana));
                ASSERT_TRUE(her.body->head()) << "no soldier is made";
                const Vec3 head = *her.get_head_point() - her.world_position();
                EXPECT_LT(glm::distance(head, eyes), 0.15f)
                    << "head " << head.x << ' ' << head.y << ' ' << head.z << ", eyes " << eyes.x << ' '
                    << eyes.y << ' ' << eyes.z;
                if (Posture(i) == Posture::sits) return;  // behind glass and steel
                const Vec3 target = her.world_position() + eyes;
                for (int k = 0; k < 10; ++k) {
                    const Vec3 way = k == 8   ? kUp
                                     : k == 9 ? normalise(Vec3(1, 1, 1))
                                              : from_yaw_forward(float(k) * kPi / 4);
                    const Hit hit = Combat::meet(target + 2.0f * way, target - 2.0f * way,
                                                 {.mask = collision::world | collision::bullets});
                    EXPECT_TRUE(hit && &Combat::owner_of(*hit.body) == &her) << "from side " << k;
                }
            });
        let_go(ana, *way);
    }
}

TEST_F(Postures, AreHitWhereTheyAreSeenFromAllSides) {
    for (int i = 0; shape_of(Posture(i)).height > 0; ++i) {
        if (Posture(i) == Posture::sits) continue;  // where doors cover the hips
        const Way way = *way_to(Posture(i));
        hold(ana, way);
        run(kLeast);
        bia.in([&] {
            Bot& her = dynamic_cast<Bot&>(seen(bia, ana));
            const Skeleton& bones = *her.body->find<Skeleton>();
            for (const std::string_view part : {"Head", "Spine2", "Spine1", "Hips", "LeftLeg", "RightLeg"})
                for (int side = 0; side < 4; ++side) {
                    const bool knee = part.ends_with("Leg");
                    if (knee && Posture(i) != Posture::crouches) continue;
                    const Vec3 at = bones.world()(bones.in_skeleton(bones.find_bone(part)).origin),
                               from = her.world().basis * from_yaw_forward(float(side) * kPi / 2);
                    const Hit hit =
                        Combat::meet(at + 2.0f * from, at, {.mask = collision::world | collision::bullets});
                    EXPECT_TRUE(hit && &Combat::owner_of(*hit.body) == &her)
                        << "posture " << i << ", " << part << " from side " << side;
                }
        });
        let_go(ana, way);
    }
}

// Whoever sees over a cover is seen behind it, and nobody else, also while it walks and looks up or down. Of the states that
// come late none stops its legs.
TEST_F(Postures, KeepTheHeadWhereTheEyesAreOnTheMove) {
    for (const Way& way : {Way{.holds = {"move_forward", "sprint"}},
                           {.holds = {"move_left"}},
                           {.taps = {"crouch"}, .holds = {"move_forward"}},
                           {.taps = {"crouch"}, .holds = {"move_left"}},
                           {.taps = {"crouch"}, .holds = {"move_back"}},
                           {.taps = {"prone"}, .holds = {"move_forward"}}})
        for (const float pitch : {0.0f, -1.2f, 1.0f}) {
            SCOPED_TRACE(std::string(way.taps.empty() ? "upright" : way.taps[0]) + ' ' +
                         std::string(way.holds[0]) + ' ' + std::to_string(pitch));
            ana.in([&] { me(ana).turn(0, pitch - me(ana).aim_pitch); });
            hold(ana, way);
            run(kLeast);
            for (int i = 0; i < 60; ++i) {
                run(kStep * 1.01);
                const Vec3 eyes = me(ana).head().world_position() - me(ana).feet();
                const Fighter& her = seen(bia, ana);
                EXPECT_LT(glm::distance(*her.get_head_point() - her.world_position(), eyes), 0.15f);
                EXPECT_GT(glm::length(her.velocity), 0.5f);
            }
            let_go(ana, way);
        }
}

// Behind a wall, where a loud shot is heard and a silenced one is not.
TEST_F(Postures, AreHeardByBotsAsTheHostIs) {
    constexpr float kFar = 25;  // [m]
    constexpr Vec3 kAway = kOpen + Vec3(0, 0, 30);
    auto& bot = dynamic_cast<Bot&>(*wire(host()).roll.bot(0));
    host().in([&] {
        StaticBody& wall = mode(host()).add<StaticBody>();
        wall.add_shape(box_shape({60, 12, 0.2f}));
        wall.set_position(kOpen - Vec3(0, 0, 3));
    });
    for (Machine* it : {&host(), &ana, &bia}) it->in([&] { me(*it).respawn_at(kAway); });
    for (Machine* who : {&host(), &ana})
        for (const bool silenced : {true, false}) {
            SCOPED_TRACE(who->net->my_name + (silenced ? " with a silencer" : ""));
            hold(*who, {.hit_by = [&](Player& me) {
                me.weapon->give_weapon("m4a1");
                me.weapon->slots[size_t(me.weapon->def.slot)]->silencer = silenced;
                me.weapon->_equip(me.weapon->def.slot);
            }});
            run(2);
            host().in([&] {
                bot.respawn_at(kOpen - Vec3(0, 0, kFar));
                bot.frags = bot.molotovs = 0;  // it would throw them at what it hears
                Mode::current().freeze_bots = false;
            });
            const float before = bot.since_threat();
            who->in([] { Input::of_current().press("fire"); });
            run(0.5);
            who->in([] { Input::of_current().release("fire"); });
            run(0.3);
            EXPECT_EQ(bot.since_threat() < before, !silenced) << before << ' ' << bot.since_threat();
            host().in([] { Mode::current().freeze_bots = true; });
            who->in([&] { me(*who).respawn_at(kAway); });
        }
}

// A wall as high as the hips, behind which one stands in sight, and is hidden in any lower posture.
TEST_F(Postures, HideAFriendFromBotsAsTheyHideTheHost) {
    constexpr Vec3 kPlace{-15, 0.02f, 10}, kWatch{-15, 0.02f, 0};
    host().in([&] {
        StaticBody& wall = mode(host()).add<StaticBody>();
        wall.add_shape(box_shape({6, 1, 0.2f}));
        wall.set_position(kPlace - Vec3(0, -0.5f, 0.8f));
    });
    auto is_seen = [&](Machine& who, Posture posture) {
        const Way way = *way_to(posture);
        hold(who, way);
        run(kLeast);
        bool found = false;
        host().in([&] {
            auto& bot = dynamic_cast<Bot&>(*wire(host()).roll.bot(0));
            bot.respawn_at(kWatch);
            bot.set_yaw(kPi);
            Mode::current().freeze_bots = false;
        });
        for (int i = 0; i < 30 && !found; ++i) {
            run(1.0 / 60);
            found = host().in([&] { return wire(host()).roll.bot(0)->target() == &seen(host(), who); });
        }
        host().in([] { Mode::current().freeze_bots = true; });
        who.in([&] { me(who).respawn_at({40, 30, 40}); });
        return found;
    };
    for (Machine* it : {&host(), &ana, &bia}) it->in([&] { me(*it).respawn_at({40, 30, 40}); });
    for (Posture posture : {Posture::stands, Posture::crouches, Posture::lies}) {
        SCOPED_TRACE(int(posture));
        EXPECT_EQ(is_seen(host(), posture), posture == Posture::stands);
        EXPECT_EQ(is_seen(ana, posture), posture == Posture::stands);
    }
}

}  // namespace
}  // namespace game
