// What the game does to a soldier's clips: each figure wears one pose.
#include <cstdlib>

#include "game/core/tables/outfits.h"
#include "game/core/teams.h"
#include "game/player/body/pose_modifier.h"
#include "game/player/body/skin_model.h"
#include "tools/gallery/gallery.h"

namespace {

using namespace gallery;
using game::PoseModifier, game::SkinModel, game::Teams;

// The setter is a plain function pointer, which works because the lambdas in the table capture
// nothing. It changes only the fields its pose needs; the others keep the modifier's defaults.
struct Pose {
    const char* clip;
    void (*set)(PoseModifier&);
};
const Pose kPoses[] = {
    {"Idle", [](PoseModifier&) {}},
    {"Idle", [](PoseModifier& p) { p.crouch = 0.5f; }},
    {"Idle", [](PoseModifier& p) { p.crouch = 1; }},
    {"Idle", [](PoseModifier& p) { p.lean = 0.45f; }},
    {"Idle_Shoot", [](PoseModifier& p) { p.aim_pitch = 0.7f; }},
    {"Idle_Shoot", [](PoseModifier& p) { p.aim_pitch = -0.7f; }},
    {"Idle_Shoot", [](PoseModifier& p) { p.leg_yaw = 0.8f; }},
    {"Idle", [](PoseModifier& p) { p.sit = 1; }},
    {"Idle", [](PoseModifier& p) { p.sit = 0.5f; }},
};

}  // namespace

GALLERY(
    "poses",
    "Soldiers stand, crouch, lean, aim up and down, turn their legs, sit; the last one is only a shadow") {
    // Only its presence counts: SIDE turns the figures side-on whatever its value, even an empty
    // one.
    const char* side = std::getenv("SIDE");
    sunshine(root, {-0.4f, 0.8f, 0.7f});
    floor(root, 40);
    // Nine poses at steps of 1 take x from -4.5 to 3.5, and the shadow ends up at 4.5, so the row
    // is centred.
    float x = -4.5f;
    int team = 0;
    for (const Pose& pose : kPoses) {
        SkinModel& soldier = root.add(SkinModel::create("skins/swat", Teams::color(team++ % 3)));
        soldier.set_position({x, 0, 0});
        soldier.set_yaw(side ? -kPi / 2 : kPi * 0.85f);
        soldier.play(pose.clip);
        // A model may come without a pose modifier; such a figure just plays its clip.
        if (soldier.pose) pose.set(*soldier.pose);
        x += 1;
    }
    SkinModel& shadow = root.add(SkinModel::create());
    shadow.set_position({x, 0, 0});
    shadow.set_shadow_only(true);
    // A narrow angle from far away keeps the outer figures from being seen askew.
    look_from(root, {0, 1.5f, 11}, {0, 0.85f, 0}, 20);
}

GALLERY("outfits", "A soldier in each team's colour and in every outfit: --size 1920x1080") {
    sunshine(root, {0.3f, 0.8f, 0.9f});
    floor(root, 40);
    MeshObject& step = root.add<MeshObject>(make_mesh(box_surface({9, 2, 1})));
    step.set_position({0, 1, -0.8f});
    step.change().material = make_material({0.4f, 0.4f, 0.4f});
    int i = 0;
    auto show = [&](Color team, std::string_view outfit) {
        SkinModel& soldier = root.add(SkinModel::create("skins/swat", team, outfit));
        // The first 13 stand on the step, whose top is at 2, the next 13 on the floor in front. x
        // runs from -3.6 to 3.6 in both rows. A 27th figure would land on the spot of the 14th.
        soldier.set_position({-3.6f + 0.6f * float(i % 13), i < 13 ? 2 : 0, i < 13 ? -0.6f : 0});
        soldier.set_yaw(kPi - 0.3f);
        soldier.play("Idle");
        ++i;
    };
    // Begins at -1 to show the soldier without a team before the three colours.
    for (int team = -1; team < 3; ++team) show(team < 0 ? SkinModel::NO_TEAM : Teams::color(team), "");
    for (const auto& outfit : game::OUTFITS) show(SkinModel::NO_TEAM, outfit.id);
    look_from(root, {0, 2.2f, 10}, {0, 1.95f, 0}, 25);
}
