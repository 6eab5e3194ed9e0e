#pragma once
// Rui, Ana and Bia play a real match on three machines: what one does, the others see.
#include "game/shared/chest.h"
#include "game/weapons/combat.h"
#include "game/weapons/weapon.h"
#include "tests/game/net/room.h"

namespace game {

// A place a metre from the chest, on a side where no wall keeps the hand from it.
inline Vec3 before(const ChestBody& chest) {
    const Vec3 lies = chest.world_position();
    for (const Vec3 side : {Vec3(0, 0, 1), Vec3(1, 0, 0), Vec3(0, 0, -1), Vec3(-1, 0, 0)}) {
        const Hit hit = PhysicsWorld::of_current().ray(lies + side + 1.1f * kUp, lies + 0.35f * kUp);
        if (!hit || hit.body == &chest) return lies + side + 0.3f * kUp;
    }
    return lies;
}

struct Played : Room {
    Machine &ana, &bia;

    explicit Played(Matches matches = Matches::real) : Room(matches), ana(join("Ana")), bia(join("Bia")) {}
    GameMode& mode(Machine& it) { return dynamic_cast<GameMode&>(*it.game.scene()); }
    Player& me(Machine& it) { return *mode(it).player; }
    NetGame& wire(Machine& it) {
        return it.in([]() -> NetGame& { return dynamic_cast<NetGame&>(Replication::current()); });
    }
    Fighter& seen(Machine& on, Machine& who) {  // as that machine shows the player
        return *on.in([&] { return wire(on).roll.node_of(who.net->my_id()); });
    }
    void begin(int bots, const char* mode_name) {
        play(bots, mode_name);
        host().in([] { Mode::current().freeze_bots = true; });
        for (auto& it : machines)
            it->in([&] {
                if (Shop::current().can_deploy()) Shop::current().deploy_player();
            });
        run(2);
    }
    void stand(Machine& who, Vec3 place, float yaw = 0) {
        who.in([&] { me(who).teleport_to(place), me(who).set_yaw(yaw), me(who)._snap_view(); });
        if (!me(who).weapon->has_weapon("ak47"))
            matches == Matches::island ? find(who, "ak47")
                                       : who.in([&] { me(who).weapon->give_weapon("ak47"); });
        run(0.6);
        wire(host()).referee = {};  // nobody leaps like that
        run(0.2);
    }
    // One player shoots at where its machine shows the other.
    void shoot(Machine& by, Machine& whom, std::string_view weapon = "ak47") {
        by.in([&] {
            const Vec3 eye = *me(by).get_head_point(),
                       chest = seen(by, whom).world_position() + Vec3(0, 1.1f, 0);
            Combat::fire({.shooter = me(by), .eye = eye, .directions = {normalise(chest - eye)}},
                         damage_of(WeaponData::get_def(weapon)));
        });
    }
};

}  // namespace game
