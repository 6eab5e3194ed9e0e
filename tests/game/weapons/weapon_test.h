/*
 * Builds a small game with a floor, a holder who carries a weapon under his camera, and victims
 * that record what hits them. The fixture makes its game current before anything is added, since
 * input and physics are looked up through the current game. A test calls arm() first, which fills
 * holder and gun, then presses actions and steps time. Presses reach the weapon through the
 * holder's _pressed, and recoil comes back through add_recoil.
 */
#pragma once
// A holder with a weapon in an empty world, and bodies to hit.
#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "game/core/input_setup.h"
#include "game/shared/fighter.h"
#include "game/shared/mode.h"
#include "game/weapons/combat.h"
#include "game/weapons/weapon.h"
#include "tests/support/bystander.h"

namespace game {

// Takes damage as fighters do: head at 1.63 m, hips at 0.8 m.
class Victim : public Bystander {
public:
    Victim() { set_layers(1, 1); }
    // The zone has to be found first, because the split between armour and health depends on it.
    // Both shares are then taken off, and a non-lethal hit leaves at least 1 health.
    DamageResult take_damage(float amount, Vec3 at, Object*, const Damage& damage) override {
        const Vec3 feet = world_position();
        last_zone = Combat::hit_zone(at, feet + Vec3(0, 1.63f, 0), feet, feet.y + 0.8f);
        last_amount = amount;
        const ArmorSplit split = Combat::split_damage(amount, last_zone, damage, armor, max_health);
        armor -= split.armor;
        health -= split.health;
        if (damage.non_lethal) health = std::max(health, 1.0f);
        alive = health > 0;
        // The callback sees the new health and zone, while last_weapon still names the hit before.
        if (on_hit) on_hit();
        last_weapon = damage.name;
        return {.hurt = true, .killed = !alive, .headshot = last_zone == Zone::cabeca, .zone = last_zone};
    }

    Zone last_zone = Zone::none;
    float last_amount = 0;  // before zone and armour
    std::string last_weapon;
    std::function<void()> on_hit;
};

class TestHolder : public Victim, public WeaponHolder {
public:
    explicit TestHolder(bool watched = false) : watched_(watched) {}
    // Runs when the holder is added to the world, so gun is null until then.
    void enter() override {
        Fighter::enter();
        head_ = &add<Placed>();
        head_->set_position({0, 1.62f, 0});
        auto made = make<Weapon>(*this, head_->add<Camera>());
        // The weapon becomes a child of the very camera it was made with. The camera is looked up
        // before the pointer is handed over, and gun keeps a plain pointer to what the camera now
        // owns.
        gun = &made->camera.add(std::move(made));
    }
    void step(float dt) override {
        time += dt;
        velocity.y -= 9.8f * dt;
        move(dt);
    }
    Fighter& fighter() override { return *this; }
    Placed& head() override { return *head_; }
    // A test can clear acts to hold back a living holder.
    bool can_act() const override { return alive && acts; }
    bool _pressed(std::string_view action) const override { return Input::of_current().pressed(action); }
    // Sums the recoil and counts the calls, so a test can tell no kick from kicks that cancel out.
    void add_recoil(float pitch, float yaw, float) override { recoil += Vec2(pitch, yaw), ++kicks; }
    bool is_puppet() const override { return watched_; }
    float damage_mult() const override { return gun->rarity_mult(); }

    Weapon* gun = nullptr;
    bool acts = true;
    Vec2 recoil{0};
    int kicks = 0;

private:
    Placed* head_ = nullptr;
    bool watched_;
};

struct WeaponTest : testing::Test {
    // The order of these members matters: use makes the game current before world is added, and is
    // undone before the game goes.
    Game game;
    Game::Use use{game};
    Placed& world = game.root().add<Placed>();
    TestHolder* holder = nullptr;
    Weapon* gun = nullptr;

    WeaponTest() {
        game.root().add<GameInputSounds>();
        // One metre thick and centred at -0.5, so the top of the floor is at y = 0.
        block({60, 1, 60}, {0, -0.5f, 0});
    }
    StaticBody& block(Vec3 size, Vec3 center) {
        StaticBody& body = world.add<StaticBody>();
        body.add_shape(box_shape(size));
        body.set_position(center);
        return body;
    }
    // Another call adds another holder at the same place and points holder and gun at the new one.
    // The five steps let him settle on the floor.
    Weapon& arm(std::string_view with = {}, bool watched = false) {
        holder = &world.add<TestHolder>(watched);
        gun = holder->gun;
        if (!with.empty()) gun->give_weapon(with);
        steps(5);
        return *gun;
    }
    Victim& victim(Vec3 feet, int team = -1) {
        // Place and team are set before the victim enters the world.
        auto made = make<Victim>();
        made->set_position(feet);
        made->team = team;
        return world.add(std::move(made));
    }
    void hold(std::string_view action) { Input::of_current().press(action); }
    void let_go(std::string_view action) { Input::of_current().release(action); }
    // No step runs between press and release, so this counts as a fresh press but not as a held
    // key.
    void tap(std::string_view action) { hold(action), let_go(action); }
    void steps(int count) {
        for (int i = 0; i < count; ++i) game.run(kStep);
    }
    void seconds(float time) { steps(round_i(time * 60)); }
    Damage bullet(std::string_view weapon) { return damage_of(WeaponData::get_def(weapon)); }
};

}  // namespace game
