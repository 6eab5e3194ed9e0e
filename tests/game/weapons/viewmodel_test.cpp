#include "game/weapons/viewmodel.h"

#include "engine/files/file_tree.h"
#include "engine/scene/resources.h"
#include "game/weapons/viewmodel_materials.h"
#include "tests/game/weapons/weapon_test.h"
#include "tests/support/pack_folder.h"

namespace game {
namespace {

struct ViewmodelTest : WeaponTest {
    Viewmodel* view = nullptr;

    ViewmodelTest() {
        Files::unmount_all();
        forget_resources();
        Files::mount(pack_folder());
    }
    Viewmodel& look_at(std::string_view weapon) {
        arm(weapon);
        return *(view = &gun->add<Viewmodel>(*gun));
    }
    Vec3 in_view(const Placed& thing, Vec3 point = Vec3(0)) const {
        return gun->camera.world().inverse()(thing.world()(point));
    }
    void swap_optic(std::string_view optic) {
        gun->slots[size_t(gun->current)]->optic = optic;
        gun->_equip(gun->current);
    }
};

TEST_F(ViewmodelTest, EverySightStandsOnTheAxisOfTheViewWhenAimed) {
    look_at("ak47");
    hold("ads");
    int seen = 0;
    for (const WeaponDef& def : WeaponData::DEFS) {
        if (def.melee || def.grenade) continue;
        gun->give_weapon(def.id);
        for (std::string_view optic : {"", "1x", "holo", "2x", "4x", "8x"}) {
            if (!optic.empty() && !WeaponData::optic_fits(def.id, optic)) continue;
            SCOPED_TRACE(std::string(def.id) + " " + std::string(optic));
            swap_optic(optic);
            seconds(1.2f);
            ASSERT_EQ(gun->ads, 1);
            const Vec3 sight = in_view(*view, view->item().sight);
            EXPECT_NEAR(sight.x, 0, 3e-4);
            EXPECT_NEAR(sight.y, 0, 3e-4);
            EXPECT_LT(sight.z, -0.1);
            view->add_sway({30, 20});  // whoever follows a runner still hits where the mark stands
            seconds(0.05f);
            const Vec3 turning = in_view(*view, view->item().sight);
            EXPECT_NEAR(turning.x, 0, 3e-4);
            EXPECT_NEAR(turning.y, 0, 3e-4);
            ++seen;
        }
    }
    EXPECT_GT(seen, 75);
}

TEST_F(ViewmodelTest, AReloadWhileAimingHidesNoEnemy) {
    for (std::string_view weapon : {"scar", "shotgun", "magnum"}) {
        SCOPED_TRACE(weapon);
        look_at(weapon);
        hold("ads");
        seconds(1);
        gun->ammo = 1;
        gun->start_reload();
        while (gun->reload_progress() < 0.4f) seconds(0.02f);
        ASSERT_TRUE(gun->reloading && gun->ads == 1);
        const Vec3 sight = in_view(*view, view->item().sight);
        EXPECT_LT(sight.y, 0.2f * sight.z) << "not well below the middle of the view";
        view->free_now();
        holder->free();
    }
}

// A mirrored frame shows as a hand that is turned over or bends its fingers backward.
TEST_F(ViewmodelTest, HandsLieInTheirFramesAndCloseRoundWhatTheyHold) {
    for (std::string_view weapon : {"ak47", "m4a1", "awm", "shotgun", "pistola"}) {
        SCOPED_TRACE(weapon);
        look_at(weapon);
        seconds(0.5f);
        ASSERT_TRUE(view->item().arms);
        Skeleton& skeleton = *view->item().arms->find<Skeleton>();
        for (const std::string side : {"Right", "Left"}) {
            SCOPED_TRACE(side);
            Placed* frame = view->find<Placed>("Mao" + side);
            ASSERT_TRUE(frame);
            auto at = [&](const char* bone) {
                return frame->world().inverse()(
                    skeleton.in_world(skeleton.find_bone(side + "Hand" + bone)).origin);
            };
            EXPECT_LT(glm::length((at("") + at("Middle1")) * 0.5f), 0.004f);
            EXPECT_GT(at("Middle1").y, at("").y + 0.05f);
            EXPECT_GT((at("Pinky1").x - at("Index1").x) * (side == "Right" ? 1 : -1), 0.03f);
            EXPECT_LT(at("Ring3").z, at("Ring1").z - 0.01f) << "the palm is on the other side";
        }
        view->free_now();
        holder->free();
    }
}

// An arm ends at its shoulder, and nobody should see that.
TEST_F(ViewmodelTest, NoActionBringsAShoulderIntoView) {
    // Of a shoulder that stands before the eye: how far below, for each metre ahead.
    auto lowest_slope = [&] {
        float slope = kInfinity;
        Skeleton& skeleton = *view->item().arms->find<Skeleton>();
        for (const char* arm : {"RightArm", "LeftArm"}) {
            const Vec3 at = gun->camera.world().inverse()(skeleton.in_world(skeleton.find_bone(arm)).origin);
            if (at.z < -0.02f) slope = std::min(slope, at.y / at.z);
        }
        return slope;
    };
    struct Case {
        std::string_view weapon, key;
        float lasts;
    };
    for (const Case& it : {Case{"m4a1", "inspect", 4.4f}, Case{"faca", "fire", 0.5f},
                           Case{"faca", "fire", 0.5f}, Case{"faca", "ads", 1}, Case{"granada", "fire", 0.8f},
                           Case{"granada", "ads", 0.8f}, Case{"ak47", "ads", 0.6f}}) {
        SCOPED_TRACE(std::string(it.weapon) + " " + std::string(it.key));
        if (!gun) look_at("m4a1");
        gun->infinite_grenades = true;
        const int place = it.weapon == "faca"      ? Handling::KNIFE
                          : it.weapon == "granada" ? Handling::NADES
                                                   : 0;
        if (place == 0) gun->give_weapon(it.weapon);
        gun->_equip(place);
        seconds(0.6f);
        tap(it.key);
        for (float t = 0; t < it.lasts; t += 1 / 60.0f) {
            steps(1);
            ASSERT_GT(lowest_slope(), 0.62f) << "after " << t << " s";
        }
    }
}

TEST_F(ViewmodelTest, ALongFrameDoesNotThrowTheGunAway) {
    look_at("ak47");
    seconds(0.5f);
    const Vec3 rest = view->position();
    gun->kick = {0.16f, 0};
    view->mark(HandMark::magazine_home);
    for (float frame : {0.3f, 1 / 30.0f, 0.5f, 1 / 144.0f}) {
        gun->frame(frame);
        view->frame(frame);
        EXPECT_LT(glm::distance(view->position(), rest), 0.2f);
    }
    seconds(1);
    EXPECT_LT(glm::distance(view->position(), rest), 0.005f);
}

TEST_F(ViewmodelTest, WhatIsDrawnComesUpFromBelowEachTime) {
    look_at("ak47");
    seconds(0.5f);
    for (int slot : {1, Handling::KNIFE, 0}) {
        gun->switch_to(slot);
        steps(2);
        EXPECT_LT(view->position().y, view->item().hip.y - 0.2f);
        steps(6);  // and again while it still comes
    }
    seconds(0.8f);
    EXPECT_NEAR(view->position().y, view->item().hip.y, 0.01f);
}

TEST_F(ViewmodelTest, TheMagazineGoesAndComesWithTheLeftHand) {
    look_at("ak47");
    gun->ammo = 3;
    gun->inv.set_count("ammo_fuzil", 90);
    seconds(0.3f);
    const Viewmodel::Item& item = view->item();
    const Vec3 hand = item.lh.pivot->position();
    tap("reload");
    steps(2);
    ASSERT_TRUE(gun->reloading);
    bool gone = false, carried = false;
    while (gun->reloading) {
        steps(1);
        const float p = gun->reload_progress();
        if (p > 0.26f && p < 0.32f) gone |= !item.mag.pivot->visible();
        if (p > 0.45f && p < 0.5f)
            carried |=
                item.mag.pivot->visible() &&
                glm::distance(item.lh.pivot->position() - item.mag.pivot->position(), item.mag_hold) < 0.01f;
    }
    steps(2);
    EXPECT_TRUE(gone);
    EXPECT_TRUE(carried);
    EXPECT_EQ(item.lh.pivot->position(), hand);
    EXPECT_EQ(item.mag.pivot->position(), item.mag.rest);
}

TEST_F(ViewmodelTest, SwitchingWeaponsLeavesNothingBehind) {
    look_at("ak47");
    auto count = [&] {
        int objects = 0;
        game.root().walk([&](Object&) { return ++objects; });
        return objects;
    };
    auto switch_often = [&](int times) {
        for (int i = 0; i < times; ++i) gun->_equip(i % 4), steps(1);
        gun->_equip(0), steps(1);
    };
    switch_often(8);
    const int objects = count();
    const size_t materials = ViewmodelMaterials::kept();
    switch_often(100);
    EXPECT_EQ(count(), objects);
    EXPECT_EQ(ViewmodelMaterials::kept(), materials);
}

}  // namespace
}  // namespace game
