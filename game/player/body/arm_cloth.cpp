/*
 * Tints the arms through Assets::team_tint, then exchanges the materials they wear for copies that
 * receive no shadows. The tint must come first, since the copies are made from what it leaves on
 * the surfaces.
 */
#include "game/player/body/arm_cloth.h"

#include "engine/base/cache.h"
#include "engine/scene/drawable.h"
#include "game/content/assets.h"

namespace game {

void dress_arms(Placed& arms, Color tint, std::string_view outfit) {
    static Cache<const Material*, MaterialPtr> made{Lifetime::run};
    Assets::team_tint(arms, tint, outfit);
    for (MeshObject* part : arms.find_all<MeshObject>()) {
        auto& look = part->change();
        look.shadow = Shadow::off;
        look.never_culled = true;  // bent, they leave the box of their rest pose
        for (MaterialPtr& worn : look.surface_materials)
            if (MaterialPtr cloth = worn) {
                auto dull = [&] {
                    // Changing a copy leaves other objects that wear the same cloth as they were.
                    MaterialPtr copy = copy_of(*cloth);
                    copy->receives_shadows = false;
                    copy->set("use_rm", 0);
                    return copy;
                };
                worn = made.get(cloth.get(), dull, cloth);
            }
    }
}

}  // namespace game
