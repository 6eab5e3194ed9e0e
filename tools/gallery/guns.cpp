// All guns on a wall, each from its left side; and one held as in first person.
#include <cstdlib>

#include "engine/scene/resources.h"
#include "tools/gallery/gallery.h"

namespace {

using namespace gallery;

void hang(Placed& root, const char* name, Vec3 at, bool upside_down = false) {
    ModelPtr model = load_model(std::string("assets/guns/") + name + ".glb");
    if (!model) return;
    std::unique_ptr<Placed> gun = build_model(*model);
    Vec3 middle = model->bounds().center();
    Mat3 turn = upside_down ? about_axis({1, 0, 0}, kPi) : Mat3(1);
    gun->set_local({turn, at - turn * middle});
    root.add(std::move(gun));
}

}  // namespace

GALLERY("guns", "The guns, on a wall") {
    look_from(root, {0, 1.25f, 3.6f}, {0, 1.25f, 0}, 40);
    sunshine(root, {-0.4f, 0.7f, 0.8f});
    MeshObject& wall = root.add<MeshObject>(make_mesh(box_surface({8, 4, 0.1f})));
    wall.change().material = make_material({0.33f, 0.34f, 0.35f, 1}, 0.8f);
    wall.set_position({0, 1.2f, -0.35f});
    const char* rows[][3] = {{"r_ak47", "r_m4a1", "r_scarl"},
                             {"r_ump45", "r_mp5", "r_kriss"},
                             {"r_awm", "r_barrett", "r_groza"},
                             {"r_shotgun", "r_benelli", "r_m249"},
                             {"r_rpg7", "r_deagle", "r_glock"}};
    for (int r = 0; r < 5; ++r)
        for (int c = 0; c < 3; ++c)
            hang(root, rows[r][c], {-1.35f + 1.35f * float(c), 2.15f - 0.45f * float(r), 0},
                 r == 3 && c == 0);
    hang(root, "r_mark23", {1.75f, 0.35f, 0});
}

GALLERY("gun_near", "One gun as it lies in the hand, seen with its wear and grain") {
    look_from(root, {0, 0, 0}, {0, 0, -1}, 64);
    sunshine(root, {-0.5f, 0.8f, 0.35f});
    const char* name = std::getenv("GUN");
    ModelPtr model = load_model(std::string("assets/guns/") + (name ? name : "r_ak47") + ".glb");
    if (!model) return;
    std::unique_ptr<Placed> gun = build_model(*model);
    Aabb box = model->bounds();
    Vec3 hand{lerp(box.min.x, box.max.x, 0.66f), lerp(box.min.y, box.max.y, 0.45f), 0};
    Mat3 turn = from_yaw(-kPi / 2);
    gun->set_local({turn, Vec3(0.12f, -0.185f, -0.28f) - turn * hand});
    root.add(std::move(gun));
}
