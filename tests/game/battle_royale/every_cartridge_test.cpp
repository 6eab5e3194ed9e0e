// A whole match of somebody who takes, drops, opens, shoots, heals and dies at random, often several of it at once: of
// every round, gun and bandage one knows where it came from and where it went.
#include <fmt/format.h>

#include "game/battle_royale/br_mode.h"
#include "game/shared/events.h"
#include "tests/game/loot/counted.h"
#include "tests/game/match/match_test.h"

namespace game {
namespace {

// Stands in for a real network and reports being both online and the host.
struct Room : Network {  // online the dead leave what they had
    Room() { match_settings.bots = 3; }
    bool is_online() const override { return true; }
    bool is_host() const override { return true; }
};

// Keeps books on the player: due holds what should exist, total() counts what does. Events and
// step() change due when something is used up or newly comes into the match, while moving a thing
// between bag and ground leaves both sums alike.
struct EveryCartridge : MatchTest<BRMode> {
    Room room;
    Rng rng{1};
    std::string done;
    Sum due;  // what there should be
    bool spills = false, lived = true, token = false;
    int heals = 0, opened = 0, came_back = 0;

    EveryCartridge() {
        room.make_current();
        MatchOptions::current().resurgence = true;
    }
    Player& me() { return *mode->player; }
    Sum total() {
        Sum sum;
        // A dead player's bag isn't counted, since its content lies on the ground by then and
        // would count twice. A weapon that is just leaving the hand at death is in neither place
        // and gets its own line.
        if (me().alive)
            for (const LootItem& it : kit::all_of(me())) add(sum, it);
        for (const WorldItem* it : Things::current().all<WorldItem>()) add(sum, it->item);
        if (me().has_revida) ++sum["revida"];
        if (const std::string flies = me().weapon->leaves_hand(); !me().alive && !flies.empty()) ++sum[flies];
        std::erase_if(sum, [](const auto& it) { return it.second == 0; });
        return sum;
    }
    // Call it after start(), since the listeners belong to the mode, and at the same moment as due
    // is set.
    void listen() {
        ModeEvents& events = ModeEvents::current();
        events.chest_opened.connect(
            *mode, [this](ChestBody&) { spills = true, ++opened; }, 1);
        events.loot_added.connect(
            *mode,
            [this](const WorldItem& it) {
                // Loot that appears while a chest spills is new. Otherwise it has just been
                // dropped and was in the sum before.
                if (spills) add(due, it.item);
            },
            1);
        Events::current().shot.connect(
            *mode,
            [this](const Shot& it) {
                if (&it.shooter == &me() && me().weapon->is_gun())
                    --due[Inventory::ammo_id(me().weapon->def.id)];
            },
            1);
        Events::current().thrown.connect(
            *mode,
            [this](const Throw& it) {
                // The kind of a throw is also its id in the books; rockets are left out here.
                if (&it.thrower == &me() && it.kind != "rocket") --due[std::string(it.kind)];
            },
            1);
        Events::current().downed.connect(
            *mode, [this](const Hurt&) { --due["seringa"]; }, 1);
    }
    // Presses without a step or a release, so several actions can fall into the same step. The
    // test releases all keys after it.
    void press(std::string_view action) {
        done += fmt::format(" {}", action);
        Input::of_current().press(action);
    }
    void go_to_something() {
        std::vector<Vec3> places;
        if (rng.real() < 0.7)
            for (const WorldItem* it : Things::current().all<WorldItem>())
                places.push_back(it->world_position());
        else
            for (const ChestBody* it : Things::current().all<ChestBody>())
                if (!it->is_open) places.push_back(it->world_position() + Vec3(0, 0, 0.9f));
        // The bots stand at 38 in the corners, so places beyond 30 are dropped to keep the player
        // away from them.
        std::erase_if(places, [](Vec3 p) { return std::abs(p.x) > 30 || std::abs(p.z) > 30; });
        if (places.empty() || me().is_skydiving() || me().vehicle) return;
        done += " goes";
        me().teleport_to(places[size_t(rng.whole(0, int(places.size()) - 1))] + Vec3(0.3f, 0.02f, 0.3f));
    }
    void act(BackpackMoves& moves) {
        static constexpr const char* kKeys[] = {"fire", "fire",     "reload",   "heal",  "plate",   "medkit",
                                                "uav",  "weapon_1", "weapon_2", "melee", "grenade", "jump"};
        // One draw picks the action: below 0.15 it goes somewhere, up to 0.45 it interacts, up to
        // 0.65 it presses a key, up to 0.93 it moves something in the bag. From 0.985 to 0.995
        // nothing happens, and above that the player is killed if the protection after a return is
        // over.
        const double what = rng.real();
        if (!me().alive) return;
        if (what < 0.15)
            go_to_something();
        else if (what < 0.45)
            press("interact");
        else if (what < 0.65)
            press(kKeys[rng.whole(0, int(std::size(kKeys)) - 1)]);
        else if (what < 0.93) {
            // The view of bag and ground is renewed first, since earlier actions may have changed
            // what the spots hold.
            moves.look_around();
            const BagSpot from = any_spot(rng, moves), to = any_spot(rng, moves);
            done += fmt::format(" {}-{}>{}-{}", int(from.place), from.i, int(to.place), to.i);
            moves.do_drop(to, from);
        } else if (what < 0.97) {
            moves.look_around();
            const int i = rng.whole(0, 9);
            done += fmt::format(" use {}", i);
            rng.real() < 0.5 ? (void)moves._on_use_slot(i) : moves._on_pick_ground(i);
        } else if (what < 0.985) {
            // Lowers the health so that healing has something to do.
            me().health = std::min(me().health, 40.0f);
        } else if (what > 0.995 && mode->royale_view()->resurge_safe_left <= 0 && !me().is_skydiving()) {
            done += " killed";
            Damage damage;
            me().take_damage(1000, me().feet() + kUp, &fighter(1), damage);
        }
    }
    // Some uses are booked by comparing the state before and after the step, so each step of the
    // match has to go through here.
    void step() {
        const bool healed = me().is_healing();
        const float uav = mode->royale_view()->uav_left;
        const std::string kind = me().heal_kind;
        const float vital = me().health + me().armor;
        game.run(kStep);
        spills = false;
        // Healing that ends without a gain in health or armor was broken off and costs nothing.
        if (healed && !me().is_healing() && me().health + me().armor > vital) --due[kind], ++heals;
        if (mode->royale_view()->uav_left > uav) --due["vant"];
        // std::exchange runs only if the player is alive, so lived keeps its old value through a
        // death and the check for the token below can still see it. What a returning player
        // carries is new and is added.
        if (me().alive && !std::exchange(lived, me().alive)) {
            ++came_back;
            for (const LootItem& it : kit::all_of(me())) add(due, it);
        }
        // A token held before the step and gone at the death was spent, not dropped.
        if (token && lived && !me().alive && !me().has_revida) --due["revida"];
        token = me().has_revida;
        lived = me().alive;
        std::erase_if(due, [](const auto& it) { return it.second == 0; });
    }
    // Lists each id whose count is off: 30 rounds found where 31 are due gives -1. Ids that are
    // only in due are included, as the subtraction creates them at 0. An empty text means that the
    // books balance.
    std::string difference() {
        std::string text;
        const Sum now = total();
        Sum all = now;
        for (const auto& [id, n] : due) all[id] -= n;
        for (const auto& [id, n] : all)
            if (n) text += fmt::format("{} {:+} ", id, n);
        return text;
    }
};

TEST_F(EveryCartridge, IsAccountedFor) {
    start();
    mode->freeze_bots = true;
    game.run(6);
    me().respawn_at({0, 0.1f, 0});
    for (size_t i = 1; i < 4; ++i) {
        // The bots get the corners (38, 38), (-38, 38) and (38, -38), and the loot near them is
        // removed so that they can't take things out of the count.
        const Vec3 corner{i % 2 ? 38.0f : -38.0f, 0.1f, i < 3 ? 38.0f : -38.0f};
        fighter(i).respawn_at(corner);
        for (WorldItem* it : WorldItems::current().near(corner, 5)) it->free();
    }
    game.run(0.1);
    listen();
    // The books open with what exists now, right after the listeners are connected and before
    // anything more happens.
    due = total();
    BackpackMoves moves(me());
    constexpr float kSafe = 600;  // [s]: then the bots in their corners burn
    for (int i = 0; i < 3000 && mode->match_time < kSafe; ++i) {
        act(moves);
        // The sums are not compared here, since pressed keys take effect in a later step.
        if (rng.real() < 0.5) continue;  // at once with the next
        step();
        Input::of_current().release_all();
        if (done.size() > 1000) done.erase(0, 500);
        // One time in ten up to 120 steps pass, so that reloads, healing and returns can finish;
        // otherwise it is a single step.
        for (int n = rng.real() < 0.1 ? rng.whole(0, 120) : 1; n > 0; --n) step();
        const std::string wrong = difference();
        ASSERT_EQ(wrong, "") << i << " at " << mode->match_time << ":" << done;
    }
    // Balanced books would mean little if these things had not happened at all.
    EXPECT_GT(opened, 0);
    EXPECT_GT(heals, 0);
    EXPECT_GT(came_back, 0);
}

}  // namespace
}  // namespace game
