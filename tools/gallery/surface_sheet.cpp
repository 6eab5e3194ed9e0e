// Every surface as a wall in the sun, and the pictures of fire and smoke.
#include "engine/files/file_tree.h"
#include "engine/scene/resources.h"
#include "tools/gallery/gallery.h"

// Lays the walls out in rows of six round the origin and opens the camera just far enough for the
// number of rows, so newly added images need no change here.
GALLERY("surface_sheet", "All surfaces, each as a wall of 2.4 m") {
    using namespace gallery;
    constexpr int kAcross = 6;
    constexpr float kWide = 2.4f, kHigh = 2.2f;
    std::vector<std::string> names;
    // An image set is recognised by its colour image. The 9 is the length of "_diff.jpg":
    // "red_brick_diff.jpg" gives "red_brick".
    for (std::string& file : Files::list("assets/realistic/textures"))
        if (file.ends_with("_diff.jpg")) names.push_back(file.substr(0, file.size() - 9));
    // Rounds up, so that a last row that is not full counts too: 13 names give 18 / 6 = 3 rows.
    int rows = (int(names.size()) + kAcross - 1) / kAcross;
    // Twice the angle of half the sheet's height seen from 30 m. Three rows are 3 * 2.32 = 6.96 m
    // high, and atan(3.48 / 30) is about 6.6 degrees, so the view opens to about 13.2. The 30 must
    // match the camera's z.
    look_from(root, {0, 0, 30}, {0, 0, 0}, 2 * degrees(std::atan(float(rows) * (kHigh + 0.12f) / 2 / 30)));
    SunLight& sun = sunshine(root, {-0.55f, 0.6f, 0.6f});
    sun.shadows = false;
    MeshPtr wall = make_mesh(quad_surface({kWide, kHigh}));
    for (size_t i = 0; i < names.size(); ++i) {
        MeshObject& it = root.add<MeshObject>(wall);
        it.change().material = surface_set(names[i], 1);
        // Both sides are divided by the same 2.5, giving 0.96 and 0.88, so the image is not
        // stretched on a wall that is wider than high.
        it.change().material->set("uv_scale", Vec2(kWide, kHigh) / 2.5f);
        // Counts from the middle of the sheet, with the first row on top. With three rows, i = 7
        // gives column -1.5 and row 0, so x = -1.5 * 2.52 = -3.78.
        float column = float(i % kAcross) - (kAcross - 1) / 2.0f,
              row = float(rows - 1) / 2 - float(i / kAcross);
        it.set_position({column * (kWide + 0.12f), row * (kHigh + 0.12f), 0});
    }
}

GALLERY("blasts", "The fireball from flash to smoke, flames, and puffs of smoke") {
    using namespace gallery;
    look_from(root, {0, 3.6f, 30}, {0, 7, 0}, 46);
    sunshine(root);
    floor(root, 120, {0.2f, 0.2f, 0.19f, 1});
    // Each instance shows its own frame: custom.x runs from 0 to 1 over them.
    auto pictures = [&](const char* path, Vec2 size, Vec3 flip) -> InstancedMesh& {
        auto material = std::make_shared<Material>();
        material->blend = Blend::alpha;
        material->unshaded = true;
        material->set("albedo_tex", load_texture(path));
        material->set("flip", flip);
        InstancedMesh& it = root.add<InstancedMesh>();
        it.mesh = make_mesh(quad_surface(size));
        it.change().material = material;
        it.change().shadow = Shadow::off;
        return it;
    };
    auto show = [](InstancedMesh& it, Vec3 at, float share) {
        it.instances.push_back(InstancedMesh::instance({Mat3(1), at}, Vec4(share, 0, 0, 0)));
    };
    InstancedMesh& balls = pictures("assets/realistic/textures/fx_explosao.png", Vec2(8), {6, 6, 0});
    // Shows every third of the 36 frames, six in the upper row and six below. The added half aims
    // at the middle of a frame, away from the border to its neighbour: i = 11 gives 33.5 / 36.
    for (int i = 0; i < 12; ++i)
        show(balls, {float(i % 6) * 6 - 15, i < 6 ? 14.5f : 7.5f, -3}, (float(i * 3) + 0.5f) / 36);
    InstancedMesh& flames = pictures("assets/realistic/textures/fx_chama.png", {0.95f, 1.6f}, {6, 6, 1});
    // Fixed steps wrapped by fmod scatter the flames and their frames without a random generator,
    // so the picture comes out the same in each run.
    for (int i = 0; i < 24; ++i)  // a bottle's fire
        show(flames,
             {-5 + std::fmod(float(i) * 2.103f, 3.4f), 0.8f + std::fmod(float(i) * 0.23f, 0.3f),
              13 + float(i) * 0.05f},
             std::fmod(float(i) * 0.29f, 1.0f));
    InstancedMesh& smoke = pictures("assets/fx/fumaca.png", Vec2(2.6f), {2, 2, 0});
    for (int i = 0; i < 4; ++i) show(smoke, {1 + float(i) * 1.9f, 1.5f, 13}, (float(i) + 0.5f) / 4);
    // Called once the three lists are full, not after each show().
    for (InstancedMesh* it : {&balls, &flames, &smoke}) it->changed();
}
