// Things of a map that can be used: ladders and ropes. They have lives of their own, so they hang under the
// root.
#include "game/worldkit/ladder.h"
#include "game/worldkit/scene/made.h"
#include "game/worldkit/zipline.h"

namespace game {

void BuiltMap::make_fixtures() {
    each_new(made_->ladders, b.ladders, [&](const MapLadder& from) {
        Ladder& ladder = root.add(Ladder::make(from.height));
        ladder.set_position(from.foot);
        ladder.set_yaw(from.yaw);
        ladder.face_as_placed();
    });
    each_new(made_->ziplines, b.ziplines,
             [&](const MapZipline& from) { root.add(Zipline::make(from.a, from.b)); });
    each_new(made_->ropes, b.ropes,
             [&](const MapRope& from) { root.add(Zipline::rope(from.tip, from.ground, from.roof)); });
}

}  // namespace game
