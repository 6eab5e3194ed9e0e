// Animals of the farm, each at one of its clips. MODEL=assets/custom/bichos/porco.glb shows another one.
#include <cstdlib>

#include "engine/anim/anim.h"
#include "engine/scene/resources.h"
#include "tools/gallery/gallery.h"

using namespace gallery;

GALLERY("animals",
        "A cow that grazes, stands, looks round, walks and runs; MODEL=path takes another animal") {
    const char* path = std::getenv("MODEL");
    const ModelPtr model = load_model(path ? path : "assets/custom/bichos/vaca.glb");
    if (!model) return;
    const float size = model->bounds().size().z;  // its height: at rest it stands upright
    float x = 0;
    for (const ClipPtr& clip : model->clips) {
        std::unique_ptr<Placed> it = build_model(*model);
        it->set_position({x, 0, 0});
        it->set_rotation({0, 1.1f, 0});
        Placed& there = root.add(std::move(it));
        there.find_all<ClipPlayer>().front()->play(clip->name);
        x += 1.7f * size;
    }
    const Vec3 middle(x / 2 - 0.85f * size, size * 0.5f, 0);
    look_from(root, middle + Vec3(0, 0.35f, 4.4f) * size, middle, 42);
    sunshine(root);
    floor(root, 40);
}
