#pragma once
// Shows a map to the graphics card of a phone before play begins: a camera with two lamps looks round at some
// places, frame by frame, so that no view has to be prepared in the middle of a fight.
#include <span>
#include <vector>

#include "engine/tree/sequence.h"
#include "game/shared/bot.h"

namespace game {

class AquecerEfeitos {
public:
    static const std::span<const Vec3> DIRS;
    static bool wanted();
    // `points` lie on the ground. Reports to the loading screen, if there is one.
    static Sequence run(Ref<Placed> mode, std::vector<Vec3> points, std::vector<Ref<BotSoldier>> bots,
                        int most_points = 14);
};

}  // namespace game
