#include "game/vehicles/body_paint.h"

#include "engine/base/text.h"
#include "engine/scene/drawable.h"

namespace game {

bool is_body_paint(std::string_view material) {
    const std::string name = to_lower(material);
    return name.ends_with("pintura") || name.ends_with("lataria");
}

std::vector<MaterialPtr> paint_body(Placed& model, const BodyPaint& paint) {
    std::vector<MaterialPtr> made;
    for (MeshObject* part : model.find_all<MeshObject>()) {
        if (!part->mesh()) continue;
        const std::vector<Surface>& surfaces = part->mesh()->surfaces;
        for (size_t i = 0; i < surfaces.size(); ++i) {
            const MaterialPtr own = surfaces[i].material;
            if (!own || own->program != "standard" || !is_body_paint(own->name)) continue;
            const MaterialPtr it = copy_of(*own);
            it->set("albedo_color", paint.color);
            if (paint.solid)
                for (std::string_view image : {"albedo_tex", "metallic_tex", "roughness_tex"})
                    it->unset(image);
            if (paint.metal >= 0) it->set("metallic", paint.metal);
            if (paint.rough >= 0) it->set("roughness", paint.rough);
            auto& shown = part->change().surface_materials;
            shown.resize(surfaces.size());
            shown[i] = it;
            made.push_back(it);
        }
    }
    return made;
}

}  // namespace game
