// Animals, each at one of its clips, and the steps of their gaits. MODEL=assets/custom/bichos/porco.glb shows another one.
#include <cstdlib>

#include "engine/scene/resources.h"
#include "game/wildlife/animal_look.h"
#include "tools/gallery/gallery.h"

using namespace gallery;

namespace {

std::string wanted() {
    const char* path = std::getenv("MODEL");
    return path ? path : "assets/custom/bichos/vaca.glb";
}

}  // namespace

GALLERY("animals",
        "A cow that grazes, stands, looks round, walks and runs; MODEL=path takes another animal") {
    const ModelPtr model = load_model(wanted());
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

GALLERY("gaits",
        "A walk and a run in eight moments each; feet that stand keep their place beside the posts") {
    constexpr int kMoments = 8;
    constexpr float kWalk = 0.9f, kRun = 4.5f;  // [m/s] at which the game plays them unchanged
    const char* said = std::getenv("SIZE");     // [m] as the game shows it
    const float size = said ? float(std::atof(said)) : 1.45f;
    const float apart = size * 2.1f, high = size * 1.6f;
    const MaterialPtr red = make_material({0.8f, 0.1f, 0.05f, 1}, 0.8f);
    for (int row = 0; row < 2; ++row)
        for (int i = 0; i < kMoments; ++i) {
            auto it = game::AnimalLook::_real_model(wanted(), size);
            if (!it || !it->anim) return;
            const ClipPtr clip = *std::ranges::find(it->anim->clips, row ? "Correr" : "Andar", &Clip::name);
            const float time = clip->length * float(i) / kMoments;
            const Vec3 post(float(i) * apart, -float(row) * high, 0);
            it->set_position(post + Vec3((row ? kRun : kWalk) * time, 0, 0));
            it->set_yaw(kPi / 2);
            ClipPlayer& player = *root.add(std::move(it)).anim;
            player.play(clip->name);
            player.seek(time);
            player.advance(0);
            MeshObject& mark =
                root.add<MeshObject>(make_mesh(box_surface({0.012f * size, 0.2f * size, 0.02f})));
            mark.change().material = red;
            mark.set_position(post - Vec3(0, 0.1f * size, -size));
            MeshObject& ground = root.add<MeshObject>(make_mesh(box_surface({apart, 0.01f, size * 1.2f})));
            ground.change().material = make_material({0.35f, 0.4f, 0.3f, 1}, 0.9f);
            ground.set_position(post - Vec3(0, 0.005f, 0));
        }
    const Vec3 middle(apart * (kMoments - 1) / 2 + 0.3f * size, size * 0.5f - high / 2, 0);
    Camera& camera = look_from(root, middle + Vec3(0, 0, 4 * size), middle);
    const IVec2 window = Graphics::of_current().window;
    camera.ortho_height = apart * (kMoments + 0.4f) * float(window.y) / float(window.x);
    sunshine(root, {0.2f, 0.7f, 0.8f});
}
