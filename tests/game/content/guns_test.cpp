/*
 * Checks assembled guns by geometry and by their parts. The first tests turn the guns of the pack
 * into triangles and send rays through them, to see whether the aiming line is free and whether
 * the hands meet something. The later ones use two small box models with known sizes, so that
 * scopes, measurements, sharing and paint can be compared with exact numbers. A gun points along
 * -x, with y up and z to the side, and the rays rely on that.
 */
#include "engine/scene/drawable.h"
#include "game/core/tables/weapon_skins.h"
#include "standin/kit/rays.h"
#include "tests/game/content/pack.h"

namespace game {
namespace {

// All triangles of a gun, as the gun sees them; marked 1 where light comes through or from.
std::vector<standin::RayTree::Triangle> triangles_of(const GunModel& gun, const Placed& below) {
    std::vector<standin::RayTree::Triangle> all;
    std::vector<MeshObject*> parts = below.find_all<MeshObject>();
    // The search covers what lies below the node, so a node that is a mesh itself has to be added
    // by hand.
    if (auto* own = dynamic_cast<const MeshObject*>(&below)) parts.push_back(const_cast<MeshObject*>(own));
    for (MeshObject* part : parts) {
        // Takes the part out of the world and into the gun's own space, so the triangles can be
        // compared with gun->info wherever the gun stands.
        Transform at = gun.world().inverse() * part->world();
        for (size_t s = 0; s < part->mesh()->surfaces.size(); ++s) {
            const Surface& surface = part->mesh()->surfaces[s];
            MaterialPtr worn = part->material_of(s);
            // Blended or unshaded surfaces get 1, such as glass and glowing marks, and the rest 0.
            // The rays below ask for one kind or the other, so glass does not count as an
            // obstacle.
            int mark = worn && (worn->blend == Blend::alpha || worn->unshaded);
            auto corner = [&](size_t i) { return at(surface.positions[surface.indices[i]]); };
            for (size_t i = 0; i + 2 < surface.indices.size(); i += 3)
                all.push_back({corner(i), corner(i + 1), corner(i + 2), mark});
        }
    }
    return all;
}

using GunsOfThePack = PackTest;

TEST_F(GunsOfThePack, LookAlongAFreeLineForEveryGunAndOptic) {
    int seen = 0;
    for (const WeaponDef& def : WeaponData::DEFS) {
        if (def.melee || def.grenade) continue;
        // The same factors are used in the test of the hands; the tolerances there and here are in
        // metres at this size.
        float length = def.length * (def.model == "pistol" ? 1.15f : 1.3f);
        for (std::string optic : {"", "1x", "holo", "2x", "4x", "8x"}) {
            if (!optic.empty() && !WeaponData::optic_fits(def.id, optic)) continue;
            if (optic.empty() && def.model == "shotgun") continue;  // aimed over its top
            SCOPED_TRACE(std::string(def.id) + " " + optic);
            ++seen;
            const bool pistol = def.model == "pistol";
            // A pistol without an optic is asked for with "?", other guns with the empty name. The
            // two differ: for a model with a scope of its own, "?" keeps the scope and the empty
            // name takes it off.
            auto gun = Assets::gun(def, length, pistol && optic.empty() ? "?" : optic);
            Vec3 sight = gun->info.sight;
            EXPECT_EQ(sight.z, 0);
            standin::RayTree tree(triangles_of(*gun, *gun));
            const int zoom = WeaponData::optic_zoom(optic);
            // The eye stands behind the sight on the +x side: 13.5 cm for zoom 2, 20 cm for zoom 1
            // and 30 cm for the rest.
            const Vec3 eye = sight + Vec3(zoom == 2 ? 0.135f : zoom == 1 ? 0.2f : 0.3f, 0, 0);
            if (zoom < 4) {
                // Three parallel rays instead of one: 0.3 mm above the line, and 0.8 mm above it
                // to either side. The exact line is left out, since a sight's tip may touch it.
                for (Vec2 off : {Vec2(0, 0.0003f), Vec2(0.0008f, 0.0008f), Vec2(-0.0008f, 0.0008f)}) {
                    Vec3 from = eye + Vec3(0, off.y, off.x);
                    size_t which = 0;
                    float hit = tree.nearest(from, {-1, 0, 0}, 3, &which);
                    EXPECT_FALSE(tree.blocked(from, {-1, 0, 0}, 3, 0)) << "first at " << hit;
                }
            }
            if (optic.empty()) {  // the tip of the front sight stands just below
                // The free rays above show that nothing is in the way; this one shows that there
                // is something to aim with, at most 3 mm under the line, or 1.2 mm for a pistol.
                const float below = pistol ? 0.0012f : 0.003f;
                EXPECT_TRUE(tree.blocked(eye - Vec3(0, below, 0), {-1, 0, 0}, 3, 0));
                continue;
            }
            if (zoom < 4) {  // the line meets the mark in the glass
                EXPECT_TRUE(tree.blocked(eye, {-1, 0, 0}, 3, 1));
                continue;
            }
            // One looks into the middle of the tube.
            Placed* scope = gun->info.optic ? gun->info.optic.get() : gun->find<Placed>("Scope");
            ASSERT_TRUE(scope);
            // The end nearest the eye has the greatest x. Corners within 4 mm of it are taken as
            // the rim, whose middle has to lie on the aiming line to a millimetre.
            float rear = Assets::bounds_in(*scope, *gun).max.x;
            Aabb rim;
            for (const auto& t : triangles_of(*gun, *scope))
                for (Vec3 p : {t.a, t.b, t.c})
                    if (std::abs(p.x - rear) < 0.004f) rim.add(p);
            EXPECT_NEAR(rim.center().y, sight.y, 0.001);
            EXPECT_NEAR(rim.center().z, 0, 0.001);
        }
    }
    // Keeps the skips above honest: a combination that silently drops out changes the count. New
    // guns or other fitting optics need a new number here.
    EXPECT_EQ(seen, 74);
}

TEST_F(GunsOfThePack, LeaveTheHandsSomethingToHold) {
    for (const WeaponDef& def : WeaponData::DEFS) {
        if (def.melee || def.grenade) continue;
        SCOPED_TRACE(def.id);
        const bool pistol = def.model == "pistol", sniper = def.model == "sniper";
        const float length = def.length * (pistol ? 1.15f : 1.3f);
        auto gun = Assets::gun(def, length, "?");
        standin::RayTree tree(triangles_of(*gun, *gun));
        // The right palm lies on the grip's side, a little below and behind the point where the gun is held.
        Vec3 palm = pistol ? Vec3(0.012f, -0.005f, 0) : Vec3(0.028f, -0.025f, 0);
        // The ray starts 20 cm to the side and ends at the palm's point in the middle plane, so it
        // has to meet the grip on the way.
        EXPECT_GT(tree.nearest(palm - Vec3(0, 0, 0.2f), {0, 0, 1}, 0.2f), 0) << "right";
        if (pistol) continue;
        // The left one comes from below: something must stand over it, and not far.
        Vec3 left(sniper ? -0.28f : -0.06f - std::min(0.33f * length, 0.3f), sniper ? 0 : 0.05f, 0);
        // The ray starts 10 cm below the hand, and taking these off makes 0 the height of the
        // hand: a hit after 0.11 m gives 0.01, a surface 1 cm above it. For long guns the hand
        // goes forward with the length until the 0.3 m cap, reached at about 0.91 m.
        float underside = tree.nearest(left - Vec3(0, 0.1f, 0), {0, 1, 0}, 0.2f) - 0.1f;
        EXPECT_GT(underside, -0.035f) << "left";
        EXPECT_LT(underside, 0.025f) << "left";
    }
}

class GunModels : public OwnModels {
protected:
    // Both bodies are exactly 1 m long, so a length passed to Assets::gun() is also the scale of
    // the model.
    void SetUp() override {
        add("guns/r_teste",
            of({{"Body", {1, 0.1f, 0.05f}, {0, 0, 0}}, {"Scope", {0.2f, 0.04f, 0.04f}, {0, 0.1f, 0}}}));
        add("guns/r_liso", of({{"Body", {1, 0.1f, 0.05f}, {0, 0, 0}},
                               {"FerroMira", {0.02f, 0.05f, 0.01f}, {-0.4f, 0.07f, 0}}}));
    }
    WeaponDef scoped{.id = "teste", .name = "Teste", .model = "rifle", .mesh = "r_teste", .length = 0.8f};
    WeaponDef plain{
        .id = "liso", .name = "Liso", .model = "rifle", .mesh = "r_liso", .length = 0.8f, .own_sights = true};
};

TEST_F(GunModels, KeepTheirOwnScopeInsteadOfAStrongOptic) {
    struct Case {
        const char* optic;
        bool scope, mounted;
    };
    // Weak optics replace the gun's own scope, strong ones leave it in place with nothing mounted.
    // An unknown name such as "9x" ends like the empty one, with neither.
    for (const Case& c :
         {Case{"?", true, false}, Case{"", false, false}, Case{"1x", false, true}, Case{"2x", false, true},
          Case{"4x", true, false}, Case{"8x", true, false}, Case{"9x", false, false}}) {
        auto gun = Assets::gun(scoped, 0.8f, c.optic);
        EXPECT_EQ(gun->find<Placed>("Scope") != nullptr, c.scope) << c.optic;
        EXPECT_EQ(bool(gun->info.optic), c.mounted) << c.optic;
        if (c.mounted) {
            EXPECT_TRUE(gun->info.optic->is_below(*gun)) << c.optic;
        }
    }
}

TEST_F(GunModels, AreMeasuredFromTheGrip) {
    auto gun = Assets::gun(plain, 1.6f, "");  // twice its size: the model is 1 m long
    // The grip divides the length 62 to 38, so at 1.6 m the muzzle lies at -0.992 and the back at
    // 0.608.
    EXPECT_NEAR(gun->info.muzzle.x, -0.62f * 1.6f, 1e-5);
    EXPECT_NEAR(gun->info.back, 0.38f * 1.6f, 1e-5);
    // The body reaches from -0.05 to 0.05 and the front sight up to 0.07 + 0.025 = 0.095, together
    // 0.145 before scaling.
    EXPECT_NEAR(gun->info.top - gun->info.bottom, 0.145f * 1.6f, 1e-5);
    EXPECT_NEAR(gun->info.sight.y, gun->info.top + 0.0015f, 1e-5);  // over the front sight
    // A mounted optic takes the model's own front sight away, which would otherwise stand in the
    // line.
    EXPECT_EQ(Assets::gun(plain, 1.6f, "1x")->find<Placed>("FerroMira"), nullptr);

    WeaponDef quiet = plain;
    quiet.silenced = true;
    // The silencer adds a fixed 31 cm, not scaled with the gun.
    EXPECT_NEAR(Assets::gun(quiet, 1.6f, "")->info.muzzle.x, gun->info.muzzle.x - 0.31f, 1e-5);
}

TEST_F(GunModels, AreAssembledOnceForEachLook) {
    EXPECT_FALSE(Assets::gun_ready(plain, 0.8f, ""));
    auto first = Assets::gun(plain, 0.8f, "");
    // Lengths are matched with a small tolerance: 0.04 mm more is still the same gun, 0.2 mm more
    // is another. An unknown skin counts as no skin.
    EXPECT_TRUE(Assets::gun_ready(plain, 0.80004f, "", "no such skin"));
    EXPECT_FALSE(Assets::gun_ready(plain, 0.8002f, ""));
    EXPECT_FALSE(Assets::gun_ready(plain, 0.8f, "", "tigre"));
    auto second = Assets::gun(plain, 0.8f, "", "tigre"), third = Assets::gun(plain, 0.8f, "", "tigre");
    auto body = [](GunModel& gun) { return gun.find<MeshObject>("Body"); };
    // Looks share the mesh and differ in material, and two guns of the same look share the
    // material as well.
    EXPECT_EQ(body(*first)->mesh(), body(*second)->mesh());
    EXPECT_EQ(body(*second)->material_of(0), body(*third)->material_of(0));
    EXPECT_EQ(body(*second)->material_of(0)->program, Assets::SKIN_SHADER);
    EXPECT_EQ(body(*first)->material_of(0)->program, "standard");

    WeaponDef gold = plain;
    gold.gold = true;
    auto golden = Assets::gun(gold, 0.8f, "", "tigre");
    // Gold wins over the skin that was asked for, and it brings the silencer although the
    // definition does not set one.
    EXPECT_EQ(body(*golden)->material_of(0)->real("metallic"), 1);
    EXPECT_NE(golden->find<Placed>("Silenciador"), nullptr);
}

TEST_F(GunModels, WearPaintButNotOnTheirOptics) {
    auto gun = Assets::gun(plain, 0.8f, "4x", "aco_quente");
    for (MeshObject* part : gun->find_all<MeshObject>()) {
        bool painted = part->material_of(0)->program == Assets::SKIN_SHADER;
        // Exactly one of the two must hold for a part: it is painted, or it belongs to the mounted
        // optic.
        EXPECT_EQ(painted, !part->is_below(*gun->info.optic)) << part->name;
    }
    EXPECT_FLOAT_EQ(gun->find<MeshObject>("Body")->material_of(0)->real("vein_width"), 0.02f);
}

}  // namespace
}  // namespace game
