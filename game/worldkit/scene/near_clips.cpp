#include "engine/anim/anim.h"
#include "engine/scene/graphics.h"
#include "engine/scene/view.h"
#include "game/worldkit/scene/built_map.h"

namespace game {

void BuiltMap::anima_so_perto(ClipPlayer& player, Placed& node, float distance) {
    constexpr float kLook = 0.5f;  // [s]
    every(node, kLook, [clips = Ref<ClipPlayer>(&player), &node, distance, plays = true]() mutable {
        const Ref<Camera>& camera = Graphics::of_current().camera;
        if (!camera || !clips) return;
        const bool near = glm::distance(camera->world_position(), node.world_position()) < distance;
        if (std::exchange(plays, near) != near) clips->pause(!near);
    });
}

}  // namespace game
