#include "engine/base/clock.h"
#include "engine/scene/graphics.h"
#include "game/core/sound/sfx.h"
#include "game/core/tables/weapon_data.h"
#include "game/player/body/player_rules.h"
#include "game/shared/replication.h"
#include "game/worldkit/door.h"
#include "tests/game/bots/bots_test.h"

namespace game {
namespace {

class Replicas : public Yard {
protected:
    struct Wire : Replication {
        std::vector<float> forwarded;
        void forward_damage(Object&, float amount, Vec3, Zone, Object*, const Damage&) override {
            forwarded.push_back(amount);
        }
    } wire;
    Bot* who = nullptr;

    Replicas() {
        Clock::replace(Clock::unix_time(), 10'000);
        wire.make_current();
        auto made = make<Bot>();
        made->puppet = true;
        made->weapon_id = "pistola";
        who = &game.root().add(std::move(made));
        who->net_hide();
        mode.combatants.emplace_back(who);
    }
    ~Replicas() override { Clock::restore(); }
    void push(Vec3 place, uint16_t flags = NF_ALIVE, int weapon = 0) {
        who->net_push(seconds_now(), {.place = place, .flags = flags, .weapon = weapon});
    }
    void pass(double seconds) {
        for (int i = 0; i < round_i(seconds * 60); ++i) Clock::advance(1.0 / 60), game.run(kStep);
    }
};

TEST_F(Replicas, IsSeenATenthOfASecondLate) {
    game.run(kStep);
    EXPECT_FALSE(who->visible());
    push({0, 0, 0});
    Clock::advance(0.05);
    push({1, 0, 0});
    Clock::advance(0.075);
    game.run(kStep);
    EXPECT_NEAR(who->position().x, 0.5f, 0.03f);
    EXPECT_TRUE(who->visible());
    push({30, 0, 0});
    pass(0.05);
    EXPECT_LE(who->position().x, 1);
    pass(0.1);
    EXPECT_EQ(who->position().x, 30);
    EXPECT_EQ(who->velocity, Vec3(0));  // a jump, no run
}

TEST_F(Replicas, ItsBulletsAreHeardToPassClose) {
    game.root().add<Camera>().set_position({1, 1.6f, -10});
    push({0, 0, 0});
    pass(0.2);
    for (const float aside : {30.0f, 0.0f}) {
        const Vec3 end{aside, 1.6f, -40};
        who->puppet_fire({&end, 1});
        const bool cracks = std::ranges::any_of(
            Hearing::of_current().players(), [](const SoundPlayer* it) { return it->sound == Sfx::crack(); });
        EXPECT_EQ(cracks, aside == 0);
    }
}

TEST_F(Replicas, OpensTheDoorThatItRunsThrough) {
    Door* doors[3];  // the last two stand beside the replica's way
    for (int i = 0; i < 3; ++i) {
        doors[i] = &game.root().add(Door::make({0.5f, 0.4f, 0.3f}, 1.2f, 2.1f));
        doors[i]->set_position({-0.6f + (i ? 2.4f : 0), 0, i == 2 ? 0.0f : -3.0f});
    }
    for (int i = 0; i < 30; ++i) push({0, 0, -0.25f * float(i)}), pass(0.05);
    EXPECT_TRUE(doors[0]->is_open);
    EXPECT_FALSE(doors[1]->is_open || doors[2]->is_open);
}

TEST_F(Replicas, RunsOnFarAwayThoughAStateIsLost) {
    constexpr float kEvery = 0.4f, kSpeed = 5;  // [s], [m/s]
    float least = kSpeed, most = 0;
    for (int i = 0; i < 20; ++i) {
        if (i % 6 != 5) push({float(i) * kEvery * kSpeed, 0, 0});
        for (int step = 0; step < 24; ++step) {
            pass(1.0 / 60);
            if (i < 3) continue;  // the first ones may have been near
            least = std::min(least, who->velocity.x), most = std::max(most, who->velocity.x);
        }
    }
    EXPECT_GT(least, 0.8f * kSpeed);
    EXPECT_LT(most, 1.3f * kSpeed);
}

TEST_F(Replicas, StepsAreHeardButNotInAJump) {
    Vec3 place{0};
    auto go = [&](Vec3 a_step) {
        for (int i = 0; i < 20; ++i) push(place += a_step), pass(1.0 / 60);
    };
    go({0.07f, 0, 0});
    EXPECT_TRUE(who->treads());
    go({0.07f, 0.04f, 0});  // up a flight of stairs
    EXPECT_TRUE(who->treads());
    go({0.07f, 0.1f, 0});
    EXPECT_FALSE(who->treads());
}

TEST_F(Replicas, ItsOwnMachineDecidesAboutHits) {
    push({0, 0, 0});
    pass(0.2);
    EXPECT_TRUE(who->take_damage(500, {0, 1, 0}, nullptr, bullet()));
    EXPECT_TRUE(who->alive);
    EXPECT_EQ(who->health, 100);
    EXPECT_EQ(wire.forwarded.size(), 1u);
}

TEST_F(Replicas, DiesAndReturnsByWhatItIsToldOnceALife) {
    push({0, 0, 0});
    pass(0.2);
    who->puppet_die(false);
    EXPECT_FALSE(who->alive);
    push({0, 0, 0});  // was on its way
    pass(0.2);
    EXPECT_FALSE(who->alive);
    pass(1.5);
    EXPECT_FALSE(who->alive);  // that state is old
    push({4, 0, 0});
    pass(0.2);
    EXPECT_TRUE(who->alive);
    EXPECT_EQ(who->position().x, 4);
    push({4, 0, 0}, 0);
    pass(0.2);
    EXPECT_FALSE(who->alive);
    EXPECT_TRUE(mode.kills.empty());
}

// Somebody closes the game just after a return to the fight: the last states, which have only now come, say "alive".
TEST_F(Replicas, NobodyWhoHasLeftStandsUpAgain) {
    push({0, 0, 0});
    pass(0.2);
    who->puppet_die(false);
    for (int i = 0; i < 15; ++i) push({4, 0, 0}), pass(0.08);
    who->puppet_die(true);
    pass(2);
    EXPECT_FALSE(who->alive);
}

TEST_F(Replicas, ThinksForItselfOnceThisMachineIsTheHost) {
    push({0, 0, 0}, NF_ALIVE | NF_CROUCH, 3);
    pass(0.2);
    EXPECT_EQ(who->weapon_id, WeaponData::from_wire(3));
    mode.goal = {8, 0, 0};
    who->net_take_over();
    pass(4);
    EXPECT_LT(flat_distance(who->world_position(), mode.goal), 1);
}

// Only the last host knew when the wounded player would get up.
TEST_F(Replicas, GetsUpThoughItsHostIsGone) {
    push({0, 0, 0}, NF_ALIVE | NF_DOWN | NF_CROUCH);
    pass(0.2);
    ASSERT_TRUE(who->downed);
    who->net_take_over();
    pass(PlayerRules::SYRINGE_TIME + 1);
    EXPECT_TRUE(who->alive);
    EXPECT_FALSE(who->downed);
}

}  // namespace
}  // namespace game
