// Every gun with every optic that fits, as the eye sees it while aiming.
#include <cstdlib>

#include "engine/ui/controls.h"
#include "game/content/assets.h"
#include "game/core/tables/weapon_data.h"
#include "tools/gallery/gallery.h"

namespace {

using namespace gallery;
using game::Assets, game::GunModel, game::WeaponData, game::WeaponDef;

// Puts the gun before an eye at the origin that looks along -z.
void aim(Placed& root, const WeaponDef& def, std::string_view optic) {
    // The eye sits nearer for some optics: 0.135 m for the 2x, 0.2 m for 1x and holo, 0.3 m for
    // the rest and for bare guns.
    bool pistol = def.model == "pistol", bare = optic.empty();
    auto gun = Assets::gun(def, def.length * (pistol ? 1.15f : 1.3f), pistol && bare ? "?" : optic);
    float eye = optic == "2x" ? 0.135f : optic == "1x" || optic == "holo" ? 0.2f : 0.3f;
    Vec3 sight = gun->info.sight;
    if (pistol && bare) sight.x = -0.04f;
    gun->set_yaw(-kPi / 2);
    // The yaw must be set before this, since the turned basis carries the sight's offset.
    // Subtracting that offset puts the sight itself, not the gun's origin, on the view axis at the
    // eye distance.
    gun->set_position(Vec3(0, 0, -eye) - gun->local().basis * sight);
    root.add(std::move(gun));
}

// Shows one view's texture in its cell. The view pointer is read without a test, so it has to be
// set before the first paint.
struct Eye : Control {
    View* view = nullptr;
    std::string title;
    void paint(Painter& p) override {
        Rect all{0, 0, size().x, size().y};
        p.picture(view->texture, all, {}, Painter::Fit::fitted);
        Vec2 middle = size() / 2.0f;
        // Marks right, left and above, from 14 to 22 units off the middle. The middle and the side
        // below stay free, so the optic's own mark can be compared with the true centre.
        for (Vec2 way : {Vec2(1, 0), Vec2(-1, 0), Vec2(0, -1)})
            p.line(middle + way * 14.0f, middle + way * 22.0f, {0.9f, 0.1f, 0.6f, 1}, 1);
        p.text({4, 14}, title, 12, {0, 0, 0, 1});
        p.rect_outline(all, {0.1f, 0.1f, 0.1f, 1}, 1);
    }
};

}  // namespace

GALLERY("sights",
        "Every gun with every optic that fits, aimed: --size 1440x2040; GUN=ak47 shows one gun large, "
        "GUN=\"ak47 1x\" one picture") {
    look_from(root, {0, 1, 3}, {0, 1, 0});
    Layer& layer = root.add<Layer>(1);
    layer.fill_parent();
    const char* only = std::getenv("GUN");
    // Without GUN a cell is 240 by 120, so six optics fill the 1440 width. A gun's id gives 640 by
    // 360, and a value with a space, which names one pair, gives 1920 by 1080.
    const Vec2 cell = !only                                                        ? Vec2(240, 120)
                      : std::string_view(only).find(' ') == std::string_view::npos ? Vec2(640, 360)
                                                                                   : Vec2(1920, 1080);
    int row = 0;
    for (const WeaponDef& def : WeaponData::DEFS) {
        if (def.melee || def.grenade) continue;
        int column = 0;
        for (std::string_view optic : {"", "1x", "holo", "2x", "4x", "8x"}) {
            // The empty name stands for the bare gun and skips the fit test.
            if (!optic.empty() && !WeaponData::optic_fits(def.id, optic)) continue;
            std::string title = std::string(def.id) + " " + std::string(optic);
            // A bare gun's title ends in a space, as in "ak47 ". GUN=ak47 therefore matches by id
            // and lets all its optics through, while "ak47 1x" matches one title.
            if (only && title != only && def.id != only) continue;
            // Each pair gets a view with its own camera, sun and environment, so every gun can sit
            // at the same origin without showing up in its neighbours' pictures.
            View& view = root.add<View>();
            view.size = IVec2(cell);
            view.environment->background_color = {0.62f, 0.68f, 0.72f, 1};
            view.environment->occlusion = false;
            view.environment->ambient_energy = 0.9f;
            Camera& camera = view.add<Camera>();
            camera.fov = def.ads_fov;
            camera.near = 0.03f;
            SunLight& sun = view.add<SunLight>();
            sun.look_at({-0.5f, -1, -0.8f});
            sun.energy = 2.5f;
            Placed& stage = view.add<Placed>();
            aim(stage, def, optic);
            Eye& eye = layer.add<Eye>();
            eye.view = &view;
            eye.title = title;
            eye.place(Rect{cell.x * float(column), cell.y * float(row), cell.x, cell.y});
            // With GUN set, the row breaks after three pictures, so six optics make two rows.
            // Without it each gun keeps one row, advanced after the inner loop, and optics that do
            // not fit leave no gap.
            if (++column == 3 && only) column = 0, ++row;
        }
        if (!only) ++row;
    }
}

GALLERY("optics", "What can be mounted on guns, from their front") {
    sunshine(root, {0.5f, 0.8f, -0.7f});
    float x = -0.36f;
    for (std::string_view optic : {"1x", "holo", "2x", "4x", "8x"}) {
        Placed& it = root.add(Assets::optic_model(optic));
        it.set_position({x, 0, 0});
        it.set_yaw(0.9f);
        x += 0.17f;
    }
    // The shelf is 2 cm thick and lowered by 1 cm, so its top is at y 0, the height at which the
    // optics are placed.
    MeshObject& shelf = root.add<MeshObject>(make_mesh(box_surface({1.2f, 0.02f, 0.4f})));
    shelf.set_position({0, -0.01f, 0});
    shelf.change().material = make_material({0.45f, 0.44f, 0.42f}, 0.7f);
    look_from(root, {0, 0.3f, -1.1f}, {0, 0.03f, 0}, 30);
}
