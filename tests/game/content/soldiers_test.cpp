/*
 * Checks which soldier skins the game offers and how a chosen one becomes a body with materials,
 * clips and a gun in its hands. The first group of tests puts small made-up models in place of the
 * real ones, so that counts, heights and clip names are known beforehand. The last test runs on
 * the pack's own models and measures, in the world, how far hands and shoulder are from the gun.
 */
#include "engine/anim/anim.h"
#include "engine/scene/drawable.h"
#include "game/core/settings.h"
#include "game/core/tables/outfits.h"
#include "game/core/tables/weapon_data.h"
#include "game/player/body/rifle_rig.h"
#include "game/player/body/skin_model.h"
#include "tests/engine/data/soldier.h"
#include "tests/game/content/pack.h"

namespace game {
namespace {

class Soldiers : public OwnModels {
protected:
    // Puts the same model under each skin's name, so a test decides exactly which skins exist.
    void have(std::initializer_list<const char*> skins, const Model& model = engine::soldier()) {
        for (const char* skin : skins) add(std::string("custom/skins/") + skin, model);
    }
};

TEST_F(Soldiers, AreOnlyThoseThatTheGameHas) {
    have({"jogador", "swat", "swat_guy", "supersoldado"});
    // The list comes out sorted and without "jogador", although there is a model for it.
    EXPECT_EQ(Skins::available(),
              (std::vector<std::string>{"skins/supersoldado", "skins/swat", "skins/swat_guy"}));
    EXPECT_EQ(Skins::player_skin(), "skins/swat");  // the setting starts with one that was withdrawn
    GameSettings::values()["player_skin"] = "skins/swat_guy";
    // A name that is withdrawn, points outside the skins, is unknown, lacks the folder or is empty
    // falls back to the player's chosen skin instead of failing.
    for (const char* foreign : {"skins/jogador", "skins/../../guns/r_ak47", "skins/nobody", "r_ak47", ""})
        EXPECT_EQ(SkinModel::create(foreign)->skin, "skins/swat_guy") << foreign;
    GameSettings::values()["player_skin"] = "skins/supersoldado";  // not earned yet
    EXPECT_EQ(Skins::player_skin(), "skins/swat");
    // The choice is random, so one draw would prove little; fifty make it very likely that a
    // locked skin among the candidates would turn up.
    for (int i = 0; i < 50; ++i) EXPECT_NE(Skins::pick_for_bot(), "skins/supersoldado");
}

TEST_F(Soldiers, AreAskedForByNames) {
    // Names come from the id: underscores and a capital inside a word separate words, a digit is
    // split off, and one id yields an accentless "de" in lower case.
    for (auto [id, name] : {std::pair{"skins/gas_mask", "Mascara de Gas"},
                            {"skins/soldado_urbano", "Soldado Urbano"},
                            {"skins/tropaElite7", "Tropa Elite 7"}})
        EXPECT_EQ(Skins::display_name(id), name);
}

TEST_F(Soldiers, HaveOneBodyOfTheSameHeight) {
    have({"swat"});
    SkinModel* soldier = &game.root().add(SkinModel::create());
    std::vector<MeshObject*> meshes = soldier->find_all<MeshObject>();
    ASSERT_EQ(meshes.size(), 2u);  // and the badge that hangs on a bone
    MeshObject* body = soldier->find<MeshObject>("CorpoUnido");
    ASSERT_TRUE(body);
    EXPECT_EQ(body->mesh()->surfaces.size(), 2u);
    EXPECT_EQ(body->skin()->binds.size(), 3u);
    // The parts of the test soldier, a box and a sphere, are joined into one mesh without losing a
    // triangle; each remains a surface of its own.
    EXPECT_EQ(body->mesh()->triangles(),
              box_surface({1, 1, 1}).triangles() + sphere_surface(1, 8, 6).triangles());
    EXPECT_NEAR(Assets::bounds(*soldier).size().y, 1.84f, 1e-4);
    // A second soldier of the same skin shares the joined mesh, so the joining isn't repeated for
    // each one.
    EXPECT_EQ(SkinModel::create()->find<MeshObject>("CorpoUnido")->mesh(), body->mesh());
}

TEST_F(Soldiers, WearTheirTeamOrAnOutfit) {
    have({"swat"});
    // Surface 0 of the joined body stands for the whole outfit in these checks.
    auto worn = [](SkinModel& soldier) { return soldier.find<MeshObject>("CorpoUnido")->material_of(0); };
    auto green = SkinModel::create("skins/swat", {0, 1, 0}),
         also = SkinModel::create("skins/swat", {0, 1, 0}),
         chrome = SkinModel::create("skins/swat", {0, 1, 0}, "cromo");
    // Compares the materials themselves and not their values: two soldiers with equal skin, team
    // colour and outfit must share one.
    EXPECT_EQ(worn(*green), worn(*also));
    EXPECT_EQ(worn(*green)->program, Assets::TEAM_SWAP_SHADER);
    EXPECT_EQ(worn(*green)->real("outfit_on"), 0);
    EXPECT_TRUE(worn(*green)->texture("albedo_tex"));
    EXPECT_EQ(worn(*chrome)->real("outfit_on"), 1);
    EXPECT_FLOAT_EQ(worn(*chrome)->real("metal"), 0.9f);
    // The energy of "general" goes from 0.75 at 0 to 5 at 9, while an outfit that doesn't exist
    // gives 0 and no error.
    EXPECT_FLOAT_EQ(Outfits::react_energy("general", 0), 0.75f);
    EXPECT_FLOAT_EQ(Outfits::react_energy("general", 9), 5);
    EXPECT_EQ(Outfits::react_energy("nada", 9), 0);
}

TEST_F(Soldiers, MakeDoWithTheClipsThatTheyHave) {
    Model model = engine::soldier();  // has "Rig|Run"
    // A copy of the clip, since renaming the shared one would change "Rig|Run" too.
    auto walk = std::make_shared<Clip>(*model.clips[0]);
    walk->name = "Walk";
    model.clips.push_back(walk);
    have({"swat"}, model);
    SkinModel& soldier = game.root().add(SkinModel::create());
    soldier.play("Run_Gun");
    // There is no "Run_Gun", so the nearest clip, "Run", is played. The model's "Rig|" in front of
    // the name is gone by then.
    EXPECT_EQ(soldier.anim->current(), "Run");
    soldier.play("Walk");
    soldier.play("Death");  // there is none like it
    // A clip with nothing like it leaves the current one running, so the soldier goes on with
    // "Walk".
    EXPECT_EQ(soldier.anim->current(), "Walk");
    EXPECT_FALSE(soldier.has_rifle_anims());
    // Clips keep the height of the hips and nothing else.
    for (Vec3 key : soldier.anim->clips[0]->tracks[0].position.values) EXPECT_EQ(flat(key), Vec3(0));
    EXPECT_NE(soldier.anim->clips[0]->tracks[0].position.values[1].y, 1);

    soldier.set_shadow_only(true);
    // The player's own body moves to a layer of its own while only its shadow is wanted, and must
    // come back to the world's layer with its shadow on.
    EXPECT_EQ(soldier.find<MeshObject>()->look().layers, draw_layers::own_body);
    soldier.set_shadow_only(false);
    EXPECT_EQ(soldier.find<MeshObject>()->look().layers, draw_layers::world);
    EXPECT_EQ(soldier.find<MeshObject>()->look().shadow, Shadow::on);
}

using SoldiersOfThePack = PackTest;

// For every gun that is held and fired, poses a soldier in each clip and compares the hand bones
// with the grips on the rig. The right hand may be off by 0.01, the left by 0.03, and the upper
// right arm by 0.18 from the butt.
TEST_F(SoldiersOfThePack, HoldEveryGunWithBothHandsAndAtTheShoulder) {
    for (const WeaponDef& def : WeaponData::DEFS) {
        if (def.melee || def.grenade) continue;
        Placed& body = game.root().add<Placed>();
        SkinModel& soldier = body.add(SkinModel::create("skins/swat"));
        Skeleton& skeleton = *soldier.find<Skeleton>();
        RifleRig& rig = RifleRig::attach(body, &skeleton, Assets::gun(def, 1.25f * def.length, "", ""));
        auto bone = [&](const char* name) { return skeleton.in_world(skeleton.find_bone(name)).origin; };
        for (const char* clip : {"Idle", "Idle_Aim", "Run_F", "Sprint_F", "Crouch_Aim", "Crouch_F"}) {
            SCOPED_TRACE(std::string(def.id) + " " + clip);
            soldier.play(clip, 0);
            // The clips of moving end in "_F"; for these the rig carries the gun low, for the
            // others it is raised.
            rig.low = std::string_view(clip).ends_with("_F") ? 1 : 0;
            // The clip starts without a blend, but the rig gets sixty steps to settle before
            // anything is measured.
            for (int i = 0; i < 60; ++i) game.turn(kStep);
            EXPECT_LT(glm::distance(bone("RightHand"), rig.find<Placed>("MaoDireita")->world_position()),
                      0.01f);
            EXPECT_LT(glm::distance(bone("LeftHand"), rig.find<Placed>("MaoEsquerda")->world_position()),
                      0.03f);
            // Pistols and rocket launchers are left out of the shoulder check alone; their hands
            // have been checked above.
            if (def.model == "pistol" || def.rocket) continue;
            EXPECT_LT(glm::distance(bone("RightArm"), rig.gun->world()(rig.gun->info.butt)), 0.18f);
        }
        // Removes this soldier before the next gun's is added, so they don't pile up under the
        // root.
        body.free_now();
    }
}

}  // namespace
}  // namespace game
