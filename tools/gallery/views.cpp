// Portraits: views with a world of their own and no background, shown by the interface and read back as
// pictures.
#include "engine/scene/resources.h"
#include "engine/ui/control.h"
#include "tools/gallery/gallery.h"

namespace gallery {

// Shows one view as a picture. Until `copy` is set it draws the view's own texture within a grey
// frame, and afterwards the copy within an orange one, so the frame tells which of the two is on
// show. `view` has to be set before the first paint, as it is read without a check.
struct Portrait : Control {
    View* view = nullptr;
    TexturePtr copy;  // read back
    void paint(Painter& p) override {
        Rect all{0, 0, size().x, size().y};
        p.rect(all, {0.09f, 0.1f, 0.12f, 1});
        p.picture(copy ? copy : view->texture, all, {}, Painter::Fit::fitted);
        p.rect_outline(all, copy ? Color{0.95f, 0.5f, 0.15f, 1} : Color{0.4f, 0.42f, 0.45f, 1}, 2);
    }
};

}  // namespace gallery

GALLERY("views", "Portraits of guns in their own worlds; the framed ones were read back") {
    using namespace gallery;
    look_from(root, {0, 1.6f, 5}, {0, 1.3f, 0}, 55);
    sunshine(root, {0.5f, 0.7f, 0.8f});
    floor(root, 60);
    Layer& layer = root.add<Layer>(1);
    layer.fill_parent();
    int i = 0;
    for (const char* name : {"r_ak47", "r_m4a1", "r_scarl", "r_mp5", "r_awm", "r_glock"}) {
        ModelPtr model = load_model(std::string("assets/guns/") + name + ".glb");
        // A gun that cannot be loaded is skipped before `i` counts up, so the others close ranks
        // and no cell stays empty.
        if (!model) continue;
        View& view = root.add<View>();
        view.size = {400, 150};
        view.transparent = true;
        view.environment->occlusion = false;
        view.environment->ambient_energy = 0.8f;
        Camera& camera = view.add<Camera>();
        Aabb box = model->bounds();
        camera.set_position(box.center() + Vec3(-0.2f, 0.15f, 1.4f));
        camera.look_at(box.center());
        camera.fov = 16;
        SunLight& sun = view.add<SunLight>();
        sun.look_at({-0.5f, -1, -0.8f});
        sun.energy = 2.5f;
        view.add(build_model(*model));
        Portrait& portrait = layer.add<Portrait>();
        portrait.view = &view;
        // Three to a row: i = 4 is column 1 of row 1, so its corner lies at 440, 240.
        portrait.place(Rect{20.0f + 420 * float(i % 3), 60.0f + 180 * float(i / 3), 400, 150});
        // The second row is read back. The portrait is captured by reference, so it has to live
        // until the image arrives.
        if (i >= 3)
            view.read_back(2, [&portrait](Image image) {
                portrait.copy = make_texture("portrait", std::move(image), true, false);
                portrait.repaint();
            });
        ++i;
    }
}
