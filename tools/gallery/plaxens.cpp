// The glowing sparks that tracers, knives, grenades and hot paint share.
#include "engine/scene/particles.h"
#include "game/core/career/rank_rewards.h"
#include "tools/gallery/gallery.h"

GALLERY("plaxens", "Sparks of a tracer's end, a knife, a grenade's trail and a hot car") {
    using namespace gallery;
    using game::RankRewards;
    look_from(root, {0, 1.5f, 5}, {0, 1, 0});
    floor(root, 8, {0.1f, 0.1f, 0.11f, 1});
    // Takes the emitter over and hands it to root. After the move the pointer is empty, so the
    // rest goes through the returned reference.
    auto place = [&](std::unique_ptr<Emitter> sparks, float x) {
        Emitter& it = root.add(std::move(sparks));
        it.set_position({x, 0.6f, 0});
        it.set_active(true);
    };
    // The four stand 1.6 apart, evenly about the middle of the view, and differ in colour and in
    // the numbers passed.
    place(RankRewards::plaxens(RankRewards::TIROS["fogo"].color, 10, 0.35f, 0.05f, 3.5f, -6), -2.4f);
    place(RankRewards::plaxens(RankRewards::FACAS["chamas"].sparks, 24, 0.6f, 0.06f, 2), -0.8f);
    place(RankRewards::plaxens(RankRewards::GRANADAS["cometa"].color, 48, 0.8f, 0.1f, 1), 0.8f);
    place(RankRewards::plaxens({1, 0.45f, 0.1f}, 40, 0.55f, 0.32f, 3, 2), 2.4f);
}
