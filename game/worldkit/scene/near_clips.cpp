/*
 * Starts a model's first clip in a loop, then compares the camera's distance twice a second and
 * pauses or resumes the player.
 */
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
        // The exchange stores the new state and returns the old one, so pause() is called just
        // when it flips. plays begins true to match a clip that has been started.
        if (std::exchange(plays, near) != near) clips->pause(!near);
    });
}

bool BuiltMap::run_first_clip(Placed& model, const Model& from, float distance) {
    auto* clips = model.find<ClipPlayer>();
    if (!clips || from.clips.empty()) return false;
    from.clips.front()->loop = true;
    clips->play(from.clips.front()->name);
    anima_so_perto(*clips, model, distance);
    return true;
}

}  // namespace game
