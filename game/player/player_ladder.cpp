// Ladders: whoever stands in one's reach and walks toward the rungs climbs.
#include "game/player/player.h"
#include "game/worldkit/ladder.h"

namespace game {

bool Player::process_ladder(float dt, Vec2 input) {
    if (!ladder || (!on_ladder_ && !(goes_forward(input) && glm::dot(ahead(), ladder->forward) > 0.2f)))
        return on_ladder_ = false;
    if (!on_ladder_) {
        end_activity();
        on_ladder_ = true;
        is_crouching = is_prone = false;
    }

    const Vec3 toward = ladder->forward;
    const float climb = -input.y * CLIMB_SPEED;
    if (_just("jump")) {  // pushes himself off
        on_ladder_ = false;
        velocity = -toward * 3.0f + Vec3(0, 2, 0);
    } else if (climb > 0 && feet().y > ladder->top_y() - 0.6f) {  // over the top
        on_ladder_ = false;
        velocity = toward * 3.5f + Vec3(0, 3, 0);
    } else if (climb < 0 && is_on_floor()) {
        return on_ladder_ = false;
    } else {
        velocity = toward * 0.3f + Vec3(0, climb, 0);
    }
    move(dt);
    ground_.air_top = feet().y;
    update_lean(dt);
    update_height(dt);
    return true;
}

}  // namespace game
