#include "game/player/player_ladder.h"

#include <utility>

#include "game/player/player.h"
#include "game/worldkit/ladder.h"

namespace game {

bool LadderClimb::step(float dt, Vec2 input) {
    const Ladder* ladder = me.ladder.get();
    const bool stood = std::exchange(stood_, me.is_on_floor());
    // Backward, down from the ladder's top.
    const bool over_edge = stood && !stood_ && me.velocity.y <= 0 && input.y > 0;
    if (!ladder || (!on_ && !((Player::goes_forward(input) || over_edge) &&
                              glm::dot(me.ahead(), ladder->forward) > 0.2f)))
        return on_ = false;
    if (!on_) {
        me.end_activity();
        on_ = true;
        me.is_crouching = me.is_prone = false;
    }

    const Vec3 toward = ladder->forward;
    const float climb = -input.y * Player::CLIMB_SPEED;
    if (me._just("jump")) {  // the player pushes off
        on_ = false;
        me.velocity = -toward * 3.0f + Vec3(0, 2, 0);
    } else if (climb > 0 && me.feet().y > ladder->top_y() - 0.6f) {  // over the top
        on_ = false;
        me.velocity = toward * 3.5f + Vec3(0, 3, 0);
    } else if (climb < 0 && me.is_on_floor()) {
        return on_ = false;
    } else {
        me.velocity = toward * 0.3f + Vec3(0, climb, 0);
    }
    me.move(dt);
    me.forget_fall();
    me.update_lean(dt);
    me.update_height(dt);
    return true;
}

}  // namespace game
