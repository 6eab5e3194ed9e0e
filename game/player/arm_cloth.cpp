/*
 * Gives arms in first person a tinted and dressed set of materials without changing the model's
 * own. dress_arms goes through the meshes below the arms and overrides each surface that has a
 * material; cloth_of builds the replacement. The cache is shared by all calls and goes by source
 * material and look, so arms dressed alike can share their cloth.
 */
#include "game/player/arm_cloth.h"

#include <string>
#include <tuple>

#include "engine/scene/drawable.h"
#include "game/content/assets.h"
#include "game/core/made_from.h"
#include "game/shared/outfits.h"

namespace game {
namespace {

MaterialPtr cloth_of(const Material& source, Color tint, std::string_view outfit) {
    auto cloth = std::make_shared<Material>();
    cloth->name = source.name;
    cloth->program = Assets::TEAM_SWAP_SHADER;
    cloth->receives_shadows = false;
    cloth->set("target_color", tint);
    cloth->set("albedo_color", source.color("albedo_color"));
    if (TexturePtr albedo = source.texture("albedo_tex")) cloth->set("albedo_tex", albedo);
    // The shader is told to use a normal map only when the source has one.
    if (TexturePtr normal = source.texture("normal_tex"))
        cloth->set("normal_tex", normal), cloth->set("use_normal", 1);
    Outfits::apply(*cloth, outfit);
    return cloth;
}

}  // namespace

void dress_arms(Placed& arms, Color tint, std::string_view outfit) {
    using Look = std::tuple<float, float, float, std::string>;
    static MadeFrom<Look> made;
    // The outfit is copied into a string because the cache outlives the caller's view.
    const Look key{tint.r, tint.g, tint.b, std::string(outfit)};
    for (MeshObject* part : arms.find_all<MeshObject>()) {
        auto& look = part->change();
        look.shadow = Shadow::off;
        look.never_culled = true;  // bent, they leave the box of their rest pose
        const auto& surfaces = part->mesh()->surfaces;
        // Overrides go by surface index, so there must be as many as the mesh has surfaces.
        look.surface_materials.resize(surfaces.size());
        for (size_t i = 0; i < surfaces.size(); ++i)
            if (surfaces[i].material)
                look.surface_materials[i] = made.get(surfaces[i].material, key, [&](const Material& own) {
                    return cloth_of(own, tint, outfit);
                });
    }
}

}  // namespace game
