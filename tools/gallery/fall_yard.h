/*
 * Builds a yard of static solids and drops soldiers in it, one for each call of shoot(). That call
 * only places, dresses and poses the soldier and puts it in waiting_; frame() counts the entry
 * down and makes the body collapse on the second frame. So frames have to run between shooting and
 * judging a fall. All chance comes from one generator with a fixed seed, so the same order of
 * calls draws the same numbers again.
 */
#pragma once
// Stairs, slopes, a ledge, a wall and flat ground, on which soldiers of all skins are shot: to watch how they fall, and
// to count what goes wrong.
#include <deque>

#include "engine/base/rng.h"
#include "game/bots/bot_body.h"
#include "game/core/tables/weapon_data.h"
#include "game/core/teams.h"
#include "game/player/body/ragdoll.h"
#include "game/player/body/skin_model.h"
#include "tools/gallery/gallery.h"

namespace gallery {

class FallYard : public Placed {
public:
    static constexpr std::string_view SKINS[] = {"skins/swat", "skins/swat_guy", "skins/gas_mask",
                                                 "skins/swat_feminina", "skins/supersoldado"};
    // The five skins divide the ten spots, so a spot always gets the same skin. The three poses
    // don't: after 30 soldiers each spot has had every pose once.
    static constexpr int SPOTS = 10;

    void enter() override {
        solid({60, 1, 60}, {0, -0.5f, 0});
        // Each step reaches down to the ground, so its middle is at half its height. The twelfth
        // is 2.4 high and ends at z -4.68, where the landing begins.
        for (int i = 0; i < 12; ++i)  // stairs toward -z
            solid({5, 0.2f * float(i + 1), 0.32f}, {-6, 0.1f * float(i + 1), -1 - 0.32f * float(i)});
        solid({5, 2.4f, 4}, {-6, 1.2f, -6.68f});
        // The slopes rise toward -z, and their lower ends are sunk into the ground, which leaves
        // no edge at the foot.
        solid({5, 0.4f, 9}, {0, 0.9f, -4.5f}, radians(24));
        solid({5, 0.4f, 9}, {6, 1.7f, -4}, radians(38));
        solid({4, 2.6f, 4}, {12, 1.3f, -4});
        solid({8, 2.2f, 0.3f}, {12, 1.1f, 6});
    }

    // The next soldier stands in the same place, and is shot at once. The dead one lies until it is cleared away.
    game::BotBody& shoot() {
        const int number = count_++, spot = number % SPOTS;
        constexpr Vec3 kSpots[SPOTS] = {
            {-6, 2.4f, -5},    {0, 3, -6}, {6, 3.6f, -5.5f}, {12, 2.6f, -2.4f}, {12, 0, 5.4f},
            {-6, 1.2f, -2.8f}, {-3, 0, 4}, {0, 2, -4},       {3, 0, 4},         {6, 2.2f, -3.8f}};
        Vec3 at = kSpots[spot] + Vec3(luck(-0.6f, 0.6f), 0, luck(-0.2f, 0.2f));
        // The heights in the table are only near the mark once the spot has been shifted, above
        // all on a slope. The ray from 3 m above to 3 m below finds the real surface; if it hits
        // nothing, the table's height stays.
        if (const Hit ground = PhysicsWorld::of_current().ray(at + Vec3(0, 3, 0), at - Vec3(0, 3, 0)))
            at.y = ground.point.y;
        auto& it = add<game::BotBody>();
        it.set_position(at);
        it.set_yaw(luck(-kPi, kPi));
        it.dress(SKINS[size_t(number) % std::size(SKINS)], "", game::Teams::color(number % 3));
        it.hold(game::WeaponData::get_def("ak47"), "", "");
        const bool runs = number % 3 == 1;
        it._play(runs ? "Run_F" : number % 3 == 2 ? "Crouch_Aim" : "Idle_Aim", 0);
        it.soldier->anim->seek(luck(0, 0.6f));
        // The runner isn't moved while it waits; its 4.2 m/s are kept here and given to the body
        // when it collapses.
        waiting_.push_back({&it, runs ? it.forward() * 4.2f : Vec3(0), 2});
        return it;
    }

    void frame(float) override {  // once the soldier's clip has posed it
        for (Waiting& it : waiting_) {
            if (--it.frames > 0) continue;
            const Vec3 hit = it.who->world_position() + Vec3(luck(-0.2f, 0.2f), luck(0.3f, 1.7f), 0);
            const bool blast = luck(0, 1) < 0.15f;
            const Vec3 way = from_yaw(luck(-kPi, kPi)) * Vec3(0, 0, 1);
            const Vec3 push =
                blast ? way * 6.0f + Vec3(0, 4.5f, 0) : way * luck(1.7f, 2.7f) + Vec3(0, 0.6f, 0);
            it.who->collapse(push, hit, it.speed);
        }
        // Erased after the loop, because erasing inside it would invalidate the iterators it runs
        // on.
        std::erase_if(waiting_, [](const Waiting& it) { return it.frames <= 0; });
    }

private:
    struct Waiting {
        // Not owned: the soldier must not be cleared away before its entry has run out.
        game::BotBody* who;
        Vec3 speed;
        int frames;
    };
    float luck(float from, float to) { return float(rng_.real(double(from), double(to))); }
    void solid(Vec3 size, Vec3 middle, float pitch = 0) {
        // Made at the first call and shared by all solids.
        static const MaterialPtr stone = make_material({0.5f, 0.49f, 0.46f}, 0.9f);
        StaticBody& body = add<StaticBody>();
        body.add_shape(box_shape(size));
        body.set_position(middle);
        body.set_rotation({pitch, 0, 0});
        body.add<MeshObject>(make_mesh(box_surface(size))).change().material = stone;
    }

    std::vector<Waiting> waiting_;
    Rng rng_{11};
    int count_ = 0;
};

}  // namespace gallery
