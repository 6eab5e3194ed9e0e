#include "game/player/body/arm_cloth.h"

#include "engine/scene/drawable.h"
#include "game/content/assets.h"
#include "game/core/made_from.h"

namespace game {

void dress_arms(Placed& arms, Color tint, std::string_view outfit) {
    static MadeFrom<> made;
    Assets::team_tint(arms, tint, outfit);
    for (MeshObject* part : arms.find_all<MeshObject>()) {
        auto& look = part->change();
        look.shadow = Shadow::off;
        look.never_culled = true;  // bent, they leave the box of their rest pose
        for (MaterialPtr& worn : look.surface_materials)
            if (worn)
                worn = made.get(worn, 0, [](const Material& cloth) {
                    MaterialPtr copy = copy_of(cloth);
                    copy->receives_shadows = false;
                    copy->set("use_rm", 0);  // dull all over
                    return copy;
                });
    }
}

}  // namespace game
