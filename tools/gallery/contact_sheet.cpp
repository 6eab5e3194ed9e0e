// One model from all sides. MODEL=path takes another one: MODEL=assets/guns/r_awm.glb. Several paths with spaces
// between them come side by side, each as large as its cell.
#include <cstdlib>

#include "engine/base/text.h"
#include "engine/scene/resources.h"
#include "tools/gallery/gallery.h"

using namespace gallery;

namespace {

void side_by_side(Placed& root, const std::vector<std::string>& paths) {
    const IVec2 window = Graphics::of_current().window;
    const float shape = float(window.x) / float(window.y);
    int columns = 1;
    while (float(columns) / shape * float(columns) < float(paths.size())) ++columns;
    const int rows = (int(paths.size()) + columns - 1) / columns;
    const Mat3 turn = about_axis({1, 0, 0}, 0.35f) * from_yaw(0.6f);
    for (size_t i = 0; i < paths.size(); ++i) {
        ModelPtr model = load_model(paths[i]);
        if (!model) continue;
        const Aabb seen = model->bounds().moved_by({turn, Vec3(0)});
        const float scale = 0.94f / std::max(seen.size().x, seen.size().y);
        const Vec3 cell(int(i) % columns, -(int(i) / columns), 0);
        root.add(build_model(*model)).set_local({turn * scale, cell - seen.center() * scale});
    }
    const Vec3 middle(float(columns - 1) / 2, -float(rows - 1) / 2, 0);
    // Near, so that all comes in full detail.
    Camera& camera = look_from(root, middle + Vec3(0, 0, 0.8f), middle);
    camera.ortho_height = std::max(float(rows), float(columns) / shape);
    sunshine(root, {-0.3f, 0.6f, 0.8f});
    floor(root, 60, {0.5f, 0.5f, 0.5f, 1})
        .set_local({about_axis({1, 0, 0}, kPi / 2), middle - Vec3(0, 0, 2)});
}

}  // namespace

GALLERY("contact_sheet", "A model from the left, from the right, from above and at a slant") {
    const char* path = std::getenv("MODEL");
    if (std::vector<std::string> paths = split(path ? path : "", " "); paths.size() > 1)
        return side_by_side(root, paths);
    ModelPtr model = load_model(path ? path : "assets/guns/r_ak47.glb");
    if (!model) return;
    const Aabb box = model->bounds();
    const bool tall = box.size().y > box.size().x;  // tall things stand side by side, long ones lie in rows
    const int along = tall ? 0 : 1, across = 1 - along;
    const float gap = 0.06f * box.size()[across];
    float used = 0, widest = 0;
    for (const Mat3& turn : {Mat3(1), from_yaw(kPi), about_axis({1, 0, 0}, kPi / 2),
                             about_axis({1, 0, 0}, 0.4f) * from_yaw(0.5f)}) {
        const Aabb seen = box.moved_by({turn, Vec3(0)});
        Vec3 at = -seen.center();
        at[along] = tall ? used - seen.min.x : -used - seen.max.y;
        used += seen.size()[along] + gap;
        widest = std::max(widest, seen.size()[across]);
        root.add(build_model(*model)).set_local({turn, at});
    }
    Vec3 middle{0};
    middle[along] = (used - gap) / (tall ? 2 : -2);
    Camera& camera = look_from(root, middle + Vec3(0, 0, 10), middle);
    const IVec2 window = Graphics::of_current().window;
    const Vec2 needed = (tall ? Vec2(used, widest) : Vec2(widest, used)) * 1.04f;
    camera.ortho_height = std::max(needed.y, needed.x * float(window.y) / float(window.x));
    sunshine(root, {-0.3f, 0.5f, 1});
    floor(root, 60, {0.5f, 0.5f, 0.5f, 1})
        .set_local({about_axis({1, 0, 0}, kPi / 2), middle - Vec3(0, 0, 5)});
}
