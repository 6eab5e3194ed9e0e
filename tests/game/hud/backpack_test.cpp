#include <map>

#include "game/hud/inventory_menu.h"
#include "game/shared/host.h"
#include "game/shared/mode.h"
#include "tests/game/player/player_test.h"
#include "tests/support/pad.h"

namespace game {
namespace {

// Stands in for both the items in the world and the host. A dropped item is only recorded, so a
// test can count it; who dropped it and where are ignored.
struct Ground : WorldItems, Host {
    std::vector<LootItem> dropped;
    void drop_item(Fighter&, const LootItem& item, Vec3) override { dropped.push_back(item); }
};

struct Backpack : PlayerTest {
    Ground ground;
    // Puts guns, attachments and bag back to the same state, so each move in a loop starts from
    // equal ground. The order of the adds matters: the tests name bag places by index, with the 4x
    // optic at 0, the magazine at 1 and the rounds at 2.
    void fill() {
        again();
        ground.dropped.clear();
        Weapon& weapon = *player->weapon;
        weapon.give_weapon("ak47");
        weapon.give_weapon("magnum");
        weapon.attach_optic("2x", 0);
        weapon.attach_optic("1x", 1);
        weapon.set_mag(0, true);
        weapon.slots[0]->ammo = 45;
        weapon._equip(1);
        weapon.inv.clear();
        weapon.inv.add("optic_4x", 1);
        weapon.inv.add("mag_leve", 1);
        weapon.inv.add("ammo_fuzil", 70);
        // Adds until the bag refuses, so that moves into it are also tried when it is full.
        while (weapon.inv.add("optic_8x", 1)) {
        }
    }
    // All that there is, wherever it is.
    std::map<std::string, int> total() const {
        std::map<std::string, int> sum;
        // Skips empty ids and zero counts. Otherwise the map would hold entries such as a count of
        // 0, and two equal stocks would compare as different.
        auto add = [&](const std::string& id, int n) {
            if (!id.empty() && n > 0) sum[id] += n;
        };
        // A gun counts as its parts, so an optic that moves from gun to bag leaves the sum
        // unchanged. The ak47 from fill adds one gun, one optic_2x, one magazine of its kind and
        // 45 rounds under its ammo id.
        auto gun = [&](const std::string& id, const std::string& optic, bool mag, int ammo) {
            add(id, 1), add(optic.empty() ? "" : "optic_" + optic, 1), add(Inventory::ammo_id(id), ammo);
            if (mag) add("mag_" + std::string(WeaponData::mag_kind(id)), 1);
        };
        player->weapon->_store_current();
        for (const auto& it : player->weapon->slots)
            if (it) gun(it->id, it->optic, it->mag, it->ammo);
        for (const InventorySlot& it : player->weapon->inv.slots) add(it.id, it.n);
        // A dropped gun is taken apart like one in a slot. For other things a count of 0 still
        // means one item.
        for (const LootItem& it : ground.dropped)
            it.type == "weapon" ? gun(it.id, it.optic, it.mag, it.ammo) : add(inv_id(it), std::max(it.n, 1));
        return sum;
    }
};

// Tries 12 sources against 12 targets, with and without a current ground, which makes 288 moves,
// including those from a place to itself. A refused move must leave the sum as it was, just like
// one that succeeds.
TEST_F(Backpack, NothingIsDoubledOrLostBetweenAnyTwoPlaces) {
    place();
    const BagSpot spots[] = {{BagPlace::mochila, 0}, {BagPlace::mochila, 1},    {BagPlace::mochila, 2},
                             {BagPlace::mochila, 3}, {BagPlace::mochila, -1},   {BagPlace::chao, -1},
                             {BagPlace::arma, 0},    {BagPlace::arma, 1},       {BagPlace::mira, 0},
                             {BagPlace::mira, 1},    {BagPlace::carregador, 0}, {BagPlace::carregador, 1}};
    int done = 0;
    for (bool has_ground : {true, false})
        for (BagSpot from : spots)
            for (BagSpot to : spots) {
                fill();
                // Needed before the rounds without a ground, since the previous round may have
                // left this one current.
                ground.WorldItems::step_down();
                // Both bases have a make_current, so the call must say which one is meant.
                if (has_ground) ground.WorldItems::make_current();
                ground.Host::make_current();
                const auto before = total();
                done += BackpackMoves(*player).do_drop(to, from);
                EXPECT_EQ(total(), before) << has_ground << ": from " << int(from.place) << ' ' << from.i
                                           << " to " << int(to.place) << ' ' << to.i;
            }
    // Refused moves keep the sum too, so without this the test would pass even if every drop were
    // refused.
    EXPECT_GT(done, 40);
}

TEST_F(Backpack, AnOpticFromTheBagChangesPlacesWithTheOneOnTheGun) {
    place();
    fill();
    BackpackMoves moves(*player);
    // The target comes first and the source second. The 4x goes onto gun 0, and the 2x that was
    // there goes into the bag, although fill left it full.
    ASSERT_TRUE(moves.do_drop({BagPlace::arma, 0}, {BagPlace::mochila, 0}));
    EXPECT_EQ(player->weapon->slots[0]->optic, "4x");
    EXPECT_EQ(player->weapon->inv.count("optic_2x"), 1);
    EXPECT_FALSE(moves.can_drop({BagPlace::arma, 0}, {BagPlace::mochila, 1}));  // another kind of magazine
    EXPECT_FALSE(moves.can_drop({BagPlace::arma, 0}, {BagPlace::mochila, 2}));  // rounds
}

TEST_F(Backpack, MousePadAndFingerDragThingsOutOfIt) {
    struct Playing : Mode {
    } match;
    Pad pad;
    match.make_current();
    match.state = Mode::State::PLAYING;
    ground.WorldItems::make_current();
    ground.Host::make_current();
    Input& input = Input::of_current();
    input.device = &pad;
    // The finger below sends nothing but touch events, so its drag depends on them working as
    // clicks.
    input.touches_click = true;
    place();

    using Kind = InputEvent::Kind;
    auto send = [&](Kind kind, int code, bool pressed, Vec2 at, float strength = 1) {
        InputEvent event;
        event.kind = kind, event.code = code, event.pressed = pressed;
        event.position = at, event.strength = strength;
        input.push(event);
    };
    // One way of pointing: move brings the pointer to a place, and press pushes or releases there.
    // The same drag then runs unchanged for mouse, pad and finger.
    struct Hand {
        std::string_view name;
        std::function<void(Vec2 at)> move;
        std::function<void(bool down, Vec2 at)> press;
    };
    const Hand hands[] = {
        {"mouse", [&](Vec2 at) { input.push(InputEvent::of_motion(at, Vec2(0))); },
         [&](bool down, Vec2 at) { input.push(InputEvent::of_button(mouse::left, down, at)); }},
        {"pad",
         [&](Vec2 at) {
             // A pad can only steer the pointer, so this loops until it is within 4 units, and
             // gives up after 600 steps rather than hang.
             for (int i = 0; i < 600 && glm::distance(at, input.pointer()) > 4; ++i) {
                 const Vec2 way = at - input.pointer();
                 // Full push from 60 units outward, less when nearer, plus a constant 0.2 so that
                 // the pointer does not crawl at the end. At 120 units the length is 1.2, at 30 it
                 // is 0.5 + 0.2 = 0.7. The loop condition keeps the way from being zero, which
                 // normalize could not take.
                 const Vec2 stick = way / std::max(glm::length(way), 60.0f) + 0.2f * glm::normalize(way);
                 send(Kind::pad_axis, int(PadAxis::left_x), false, {}, stick.x);
                 send(Kind::pad_axis, int(PadAxis::left_y), false, {}, stick.y);
                 steps(1);
             }
             // Centres the stick again; an axis keeps its last value until another event changes
             // it.
             send(Kind::pad_axis, int(PadAxis::left_x), false, {}, 0);
             send(Kind::pad_axis, int(PadAxis::left_y), false, {}, 0);
         },
         [&](bool down, Vec2) { send(Kind::pad_button, int(PadButton::a), down, {}); }},
        {"finger", [&](Vec2 at) { send(Kind::touch_drag, 0, false, at); },
         [&](bool down, Vec2 at) { send(Kind::touch, 0, down, at); }}};
    for (const Hand& hand : hands) {
        fill();
        Layer& screen = game.root().add<Layer>(1);
        InventoryMenu& menu = screen.add<InventoryMenu>(*player);
        menu.open();
        game.run(0.2);
        std::vector<Rect> tiles;  // of the bag
        // Tells the bag's tiles from wider ones by shape: less than 1.5 times as wide as high. The
        // first one found is expected to hold the 4x optic.
        for (ItemTile* it : menu.find_all<ItemTile>())
            if (const Rect r = it->screen_rect(); it->visible_on_screen() && r.w < 1.5f * r.h)
                tiles.push_back(r);
        ASSERT_FALSE(tiles.empty());
        const Vec2 from = tiles[0].center(), to{from.x - 0.25f * Controls::of_current().window.x, from.y};
        const auto before = total();
        hand.move(from);
        steps(2);
        hand.press(true, from);
        steps(2);
        // Goes halfway first, so the menu sees movement with the button held before the release.
        hand.move(lerp(from, to, 0.5f));
        steps(2);
        hand.move(to);
        steps(2);
        hand.press(false, to);
        steps(2);
        EXPECT_EQ(ground.dropped.size(), 1u) << hand.name;
        EXPECT_EQ(player->weapon->inv.count("optic_4x"), 0) << hand.name;
        EXPECT_EQ(total(), before) << hand.name;
        // Removes this menu at once, so that the next hand does not meet two of them.
        screen.free_now();
    }
    // The pad is local to this test, so the input must not keep a pointer to it.
    input.device = nullptr;
}

// The second click would otherwise fire the gun, which ends the cure.
TEST_F(Backpack, ADoubleClickOnARemedyCures) {
    struct Playing : Mode {
    } match;
    match.make_current();
    match.state = Mode::State::PLAYING;
    Player& me = place();
    // Steps from one press to the next. The button is held for 2 of them, so 3 leaves one step
    // released and 18 leaves 16.
    for (const int between : {3, 12, 18}) {  // steps
        SCOPED_TRACE(between);
        me.health = 40;
        me.weapon->inv.clear();
        me.weapon->inv.add("medkit", 1);
        Layer& screen = game.root().add<Layer>(1);
        InventoryMenu& menu = screen.add<InventoryMenu>(me);
        menu.open();
        game.run(0.1);
        // Zero means that no tile has been found yet, which makes the loop keep the first match.
        Vec2 at(0);
        for (const ItemTile* it : menu.find_all<ItemTile>())
            if (const Rect r = it->screen_rect();
                at == Vec2(0) && it->visible_on_screen() && r.w < 1.5f * r.h)
                at = r.center();
        Input::of_current().push(InputEvent::of_motion(at, Vec2(0)));
        for (int click = 0; click < 2; ++click) {
            Input::of_current().push(InputEvent::of_button(mouse::left, true, at));
            steps(2);
            Input::of_current().push(InputEvent::of_button(mouse::left, false, at));
            steps(between - 2);
        }
        game.run(0.5);
        EXPECT_TRUE(me.is_healing());
        EXPECT_FALSE(menu.visible());
        game.run(10);
        EXPECT_EQ(me.health, me.max_health);
        screen.free_now();
    }
}

// The menu closes at the moment of going down, not for as long as the player is down: opened again
// it stays, even through the revival, and the next fall closes it once more.
TEST_F(Backpack, WhoIsShotDownOverItCanUseTheSyringeAtOnce) {
    struct Playing : Mode {
    } match;
    match.make_current();
    match.state = Mode::State::PLAYING;
    Player& me = place();
    me.weapon->inv.add("seringa", 1);
    InventoryMenu& menu = game.root().add<Layer>(1).add<InventoryMenu>(me);
    menu.open();
    game.run(0.05);
    ASSERT_TRUE(menu.visible());
    me.take_damage(1000, me.feet(), nullptr, {});
    ASSERT_TRUE(me.downed);
    game.run(0.05);
    EXPECT_FALSE(menu.visible());
    EXPECT_EQ(Input::of_current().pointer_mode(), Input::Pointer::captured);
    menu.open();  // whoever wants to look into it all the same may
    game.run(0.05);
    EXPECT_TRUE(menu.visible());

    me.use_syringe();
    game.run(Player::SYRINGE_TIME + 0.1);
    ASSERT_FALSE(me.downed);
    EXPECT_TRUE(menu.visible());
    me.weapon->inv.add("seringa", 1);
    me.take_damage(1000, me.feet(), nullptr, {});
    ASSERT_TRUE(me.downed);
    game.run(0.05);
    EXPECT_FALSE(menu.visible());
}

TEST_F(Backpack, AMatchThatEndsOverItLeavesThePointerFree) {
    Mode match;
    OpenScreen end{Screen::end};
    match.make_current();
    match.state = Mode::State::PLAYING;
    InventoryMenu& menu = game.root().add<Layer>(1).add<InventoryMenu>(place());
    menu.open();
    game.run(0.05);
    EXPECT_TRUE(menu.visible());
    // The state changes and the end screen opens before the game runs again, so the menu meets
    // both at once. Closing must not capture the pointer here, as it does when the player is shot
    // down.
    match.state = Mode::State::ENDED;
    end.open();
    game.run(0.05);
    EXPECT_FALSE(menu.visible());
    EXPECT_EQ(Input::of_current().pointer_mode(), Input::Pointer::free);
}

}  // namespace
}  // namespace game
