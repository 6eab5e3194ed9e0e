// Things of the catalogue in the sun, on a yard. PROPS="crate car_lada" shows those; without it all are there.
#include "game/core/tables/props.h"

#include <cstdlib>

#include "engine/base/text.h"
#include "engine/scene/resources.h"
#include "tools/gallery/gallery.h"

namespace {

using namespace gallery;

// Gives back null when the model can't be loaded, and the caller then leaves the prop out.
std::unique_ptr<Placed> stand(const game::Prop& prop) {
    std::string path = "assets/realistic/props/" + std::string(prop.file);
    if (!path.ends_with(".gltf")) path += ".glb";
    ModelPtr model = load_model(path);
    if (!model) return nullptr;
    // The conditional yields a copy of the surfaces, but materials are held by pointer, so the
    // change reaches the model itself. It has to happen before build_model(). Cut-out leaves need
    // no sorting by distance, as blended ones do.
    for (const ModelNode& node : model->nodes)
        for (const Surface& s : node.mesh ? node.mesh->surfaces : std::vector<Surface>())
            if (path.find("/arvore_") != path.npos && s.material->blend == Blend::alpha)
                s.material->blend = Blend::cut_out, s.material->cut_at = 0.12f;
    std::unique_ptr<Placed> it = build_model(*model);
    // One factor for all axes, taken from the height: a model 2 high for a prop of 1 is halved,
    // and its width follows its own proportions.
    it->set_scale(prop.size.y / model->bounds().size().y);
    return it;
}

}  // namespace

GALLERY("props", "Props and furniture side by side") {
    const char* wanted = std::getenv("PROPS");
    std::vector<std::string> names = wanted ? split(wanted, " ") : std::vector<std::string>();
    auto shown = [&](const game::Prop& prop) {
        return !prop.file.empty() && (!wanted || std::ranges::find(names, prop.id) != names.end());
    };
    float row = 15;  // [m]
    // Only a chosen list widens the row: a prop 5 wide makes it 19, and narrow ones leave it at
    // 15.
    for (const game::Prop& prop : game::Prop::all)
        if (wanted && shown(prop)) row = std::max(row, prop.size.x * 3.8f);
    float x = 0, z = 0, deep = 0, wide = 0, tall = 0;
    Placed& yard = root.add<Placed>();
    for (const game::Prop& prop : game::Prop::all) {
        if (!shown(prop)) continue;
        std::unique_ptr<Placed> it = stand(prop);
        if (!it) continue;
        float gap = 0.25f + 0.12f * std::max(prop.size.x, prop.size.z);
        // The test for x > 0 lets a prop wider than the row stand alone at its start, with no
        // empty row before it. z falls by the deepest prop of the finished row, its gap included.
        if (x > 0 && x + prop.size.x > row) x = 0, z -= deep, deep = 0;
        it->set_position({x + prop.size.x / 2, 0, z - prop.size.z / 2});
        yard.add(std::move(it));
        x += prop.size.x + gap;
        deep = std::max(deep, prop.size.z + gap), wide = std::max(wide, x - gap),
        tall = std::max(tall, prop.size.y);
    }
    // z is 0 or less, so deep - z is the depth of all rows together. The largest extent sets how
    // far back the camera stands.
    float far = std::max({wide, deep - z, tall * 1.7f});
    Vec3 middle{wide / 2, tall * 0.4f, (z - deep) / 2};
    look_from(root, middle + Vec3(0.1f, 0.3f, 0.62f) * far, middle, 55);
    sunshine(root, {0.5f, 0.8f, 0.55f});
    floor(root, 200, {0.42f, 0.41f, 0.39f, 1});
}
