/*
 * Gives a model the look it has in the hand: its own layer, no shadow cast, and materials in their
 * first-person form. put_on walks the tree and asks _vm_material for each material it meets. That
 * one makes the form at the first request and keeps it by the address of the source. Plain opaque
 * materials are translated for the gun program; the other known ones are copied and, where there
 * is a counterpart, switched to it. The sources stay unchanged, as the world goes on using them.
 */
#include "game/weapons/viewmodel_materials.h"

#include "engine/base/cache.h"
#include "game/content/assets.h"

namespace game {
namespace {

Cache<const Material*, MaterialPtr> made{Lifetime::run};

Vec4 channel(float which) {  // r, g, b, a or grey
    // 4 means grey, a third of each colour; 2 gives (0, 0, 1, 0), and a negative number counts as
    // 0.
    if (which > 3.5f) return {0.333f, 0.333f, 0.333f, 0};
    Vec4 one(0);
    one[std::max(int(which), 0)] = 1;
    return one;
}

// What the gun program takes of a plain material. Wear shows more from so near.
MaterialPtr _gun_vm_material(const Material& from) {
    auto to = std::make_shared<Material>();
    to->name = from.name;
    to->program = ViewmodelMaterials::GUN_VM_SHADER;
    to->receives_shadows = false;
    to->two_sided = from.two_sided;
    // Tells whether there was an image, so that flags and channels are set only along with one.
    auto image = [&](std::string_view param) {
        TexturePtr it = from.texture(param);
        if (it) to->set(param, it);
        return it != nullptr;
    };
    to->set("albedo_color", from.color("albedo_color"));
    image("albedo_tex");
    if (image("normal_tex")) {
        to->set("has_normal", 1);
        // 1 becomes 1.6, while 0.5 would give 0.8 and is raised to 1.2, and 2 would give 3.2 and
        // is held at 2.4.
        to->set("normal_scale", std::clamp(1.6f * from.real("normal_scale", 1), 1.2f, 2.4f));
    }
    to->set("metallic", from.real("metallic"));
    if (image("metallic_tex")) to->set("metallic_channel", channel(from.real("metallic_channel")));
    to->set("roughness", from.real("roughness", 1));
    if (image("roughness_tex")) to->set("roughness_channel", channel(from.real("roughness_channel")));
    if (image("ao_tex")) to->set("has_ao", 1), to->set("ao_channel", channel(from.real("ao_channel")));
    if (from.find("emission_color")) {
        to->set("emission_color", from.color("emission_color"));
        to->set("emission_energy", from.real("emission_energy", 1));
        image("emission_tex");
    }
    for (const char* param : {"uv_scale", "uv_offset"})
        if (const Param* value = from.find(param)) to->set(param, *value);
    return to;
}

MaterialPtr first_person_form(const Material& from) {
    const bool plain = from.program == "standard";
    // The gun form carries over neither blending, unshaded colour, vertex colours nor triplanar
    // mapping, so a material that uses one of them is copied whole instead.
    if (plain && from.blend == Blend::opaque && !from.unshaded && from.real("vertex_color") < 0.5f &&
        from.real("triplanar") < 0.5f)
        return _gun_vm_material(from);
    MaterialPtr to = copy_of(from);
    if (from.program == Assets::SURFACE_SHADER) to->program = ViewmodelMaterials::VM_SHADER;
    if (from.program == Assets::SKIN_SHADER) to->program = ViewmodelMaterials::SKIN_VM_SHADER;
    to->receives_shadows = false;
    return to;
}

bool has_form(const Material& material) {
    return material.program == "standard" || material.program == Assets::SURFACE_SHADER ||
           material.program == Assets::SKIN_SHADER;
}

}  // namespace

MaterialPtr ViewmodelMaterials::_vm_material(const MaterialPtr& material) {
    // Null and materials of other programs come back as they are.
    if (!material || !has_form(*material)) return material;
    return made.get(
        material.get(), [&] { return first_person_form(*material); }, material);
}

size_t ViewmodelMaterials::kept() { return made.size(); }

void ViewmodelMaterials::put_on(Placed& root) {
    root.walk([](Object& object) {
        auto* drawable = dynamic_cast<Drawable*>(&object);
        if (!drawable) return true;
        auto& look = drawable->change();
        look.layers = LAYER;
        look.shadow = Shadow::off;
        auto* part = dynamic_cast<MeshObject*>(drawable);
        if (!part || !part->mesh()) return true;
        // A material set on the whole part is the only one replaced; the surfaces are looked at
        // only without it.
        if (look.material) {
            look.material = _vm_material(look.material);
            return true;
        }
        const auto& surfaces = part->mesh()->surfaces;
        look.surface_materials.resize(surfaces.size());
        for (size_t i = 0; i < surfaces.size(); ++i) {
            MaterialPtr& worn = look.surface_materials[i];
            // Surfaces without an override start from the mesh's own material. The result is
            // stored with the part, so others that share the mesh keep their look.
            worn = _vm_material(worn ? worn : surfaces[i].material);
        }
        return true;
    });
}

}  // namespace game
