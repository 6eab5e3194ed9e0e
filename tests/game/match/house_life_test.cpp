// Random keys in houses with their doors, stairs, ladders, ropes and windows, while others open and shut the doors.
// HOUSES=200-299 plays in those, MINUTES=10 for longer.
#include <fmt/format.h>

#include <cstdlib>

#include "engine/files/file_tree.h"
#include "game/core/settings.h"
#include "game/match/interact_prompt.h"
#include "game/shared/doors.h"
#include "game/worldkit/builder/building.h"
#include "game/worldkit/door.h"
#include "game/worldkit/scene/built_map.h"
#include "tests/game/player/player_test.h"
#include "tests/support/bystander.h"
#include "tests/support/pack_folder.h"

namespace game {
namespace {

constexpr std::string_view kKeys[] = {"move_forward", "move_back", "move_left", "move_right", "jump",
                                      "crouch",       "prone",     "sprint",    "lean_left",  "lean_right",
                                      "interact",     "interact",  "interact",  "ads"};

struct Hand : Object {
    explicit Hand(Player& player) : me(player) {}
    Player& me;
    InteractPrompt prompt;
    void frame(float dt) override { prompt._process_usables(me, dt); }
};

class HouseLife : public PlayerTest {
protected:
    HouseLife() {
        Files::mount(pack_folder());
        game.root().add<GameSettings>();
    }
    ~HouseLife() override { Files::unmount_all(); }

    struct House : Placed {
        explicit House(int number) : b(uint64_t(number)), rng(uint64_t(number) * 7919 + 1) {}
        MapBuilder b;
        Rng rng;
        Vec3 size{0};
        void ready() override {
            const int storeys = rng.whole(1, 5);
            size.x = float(rng.real(6, 18));
            size.z = float(rng.real(6, 18));
            size.y = float(storeys * rng.real(2.8, 3.6));
            BuildingOptions options;
            options.favela = rng.real() < 0.2;
            options.doors = rng.whole(1, 2);
            building(b, Vec3(0), size, MapBuilder::WALL_A, 0, Pattern::PLASTER, options);
            for (const ZipRoof& roof : b.zip_roofs) {
                const float back = -roof.d / 2;
                b.ropes.push_back(
                    {{0, roof.roof_y + 2.2f, back - 0.9f}, 0, {0, roof.roof_y + 0.1f, back + 2.6f}});
            }
            constexpr float kRound = 6, kHigh = 40;  // [m]
            for (float side : {-1.0f, 1.0f}) {
                b.invisible_wall({side * (size.x / 2 + kRound), kHigh / 2, 0}, {1, kHigh, size.z + 14});
                b.invisible_wall({0, kHigh / 2, side * (size.z / 2 + kRound)}, {size.x + 14, kHigh, 1});
            }
            BuiltMap map(*this, b);
            map.setup_environment();
            map.flush();
        }
    };

    Rng rng{1};
    void press_anything() {
        if (rng.whole(0, 8) == 0) {
            const std::string_view key = kKeys[rng.whole(0, int(std::size(kKeys)) - 1)];
            rng.whole(0, 2) ? hold(key) : let_go(key);
        }
        if (rng.whole(0, 30) == 0) player->set_yaw(float(rng.real(-kPi, kPi)));
    }
    void others_at_the_doors(Fighter& other) {
        const Vec3 near = feet() + Vec3(rng.real(-2, 2), 1, rng.real(-2, 2));
        if (rng.whole(0, 60) == 0) Doors::current().open_near(near, 2.2f, other);
        if (rng.whole(0, 60) == 0)
            for (Door* door : Door::near(feet(), 3)) door->close();
    }
};

TEST_F(HouseLife, TakesNobodyThroughAWallAndHoldsNobody) {
    int first = 0, last = 7;
    if (const char* asked = std::getenv("HOUSES")) std::sscanf(asked, "%d-%d", &first, &last);
    const char* longer = std::getenv("MINUTES");
    const int minutes = longer ? std::atoi(longer) : 3;
    for (int seed = first; seed <= last && !HasFailure(); ++seed) {
        House& house = world.add<House>(seed);
        Player& me = place({0, 0.1f, house.size.z / 2 + 2});
        Hand& hand = world.add<Hand>(me);
        Bystander& other = world.add<Bystander>();
        other.set_collides(false);
        Vec3 seen_at = feet();
        int still = 0;  // steps
        for (int step = 0; step < minutes * 3600 && !HasFailure(); ++step) {
            if (step % 1800 == 0) {  // to another doorway or flight of stairs
                const std::vector<NavLink>& ways = house.b.nav_links;
                me.respawn_at(ways[size_t(rng.whole(0, int(ways.size()) - 1))].from + Vec3(0, 0.15f, 0));
                steps(2);
            }
            press_anything();
            others_at_the_doors(other);
            const Vec3 before = feet();
            const float low = me.height();
            steps(1);
            const Vec3 now = feet(), middle(0, 0.6f * std::min(low, me.height()), 0);
            const std::string where =
                fmt::format("house {}, step {}: {} from {:.2f} {:.2f} {:.2f} to {:.2f} {:.2f} {:.2f}", seed,
                            step, me.get_state_name(), before.x, before.y, before.z, now.x, now.y, now.z);
            if (me.state != MoveState::ZIPLINE && now != before) {
                EXPECT_FALSE(me.ray(before + middle, now + middle)) << "through a wall, " << where;
                EXPECT_LT(glm::distance(before, now), 0.8f) << "a leap, " << where;
            }
            still = glm::distance(now, seen_at) > 0.6f ? 0 : still + 1;
            if (still == 0) seen_at = now;
            EXPECT_LT(still, 1500) << "stuck, " << where;
            if (!me.alive) me.respawn_at({0, 0.1f, house.size.z / 2 + 2});
        }
        Input::of_current().release_all();
        for (Object* it : std::initializer_list<Object*>{&hand, &me, &other, &house}) it->free();
        steps(1);
    }
}

}  // namespace
}  // namespace game
