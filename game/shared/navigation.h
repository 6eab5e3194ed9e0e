#pragma once
// Finds ways for bots and animals. The match answers over the mesh that it has baked (engine/nav); without a mesh
// the way is a straight line. BotBrain decides when a bot thinks.
#include <functional>
#include <vector>

#include "game/shared/seam.h"

namespace game {

class Navigation : public Seam<Navigation> {
public:
    virtual ~Navigation() = default;
    using Path = std::vector<Vec3>;

    virtual Vec3 nav_closest(Vec3 point) const { return point; }
    // May a search start in this step? There are two in a step; a bot that is refused asks again in a later one.
    virtual bool take_path_budget() { return true; }
    // The path comes at the end of a later frame, empty when there is none; never once the asker is gone. At each
    // bend it keeps off the corner by the share `lane` of the free space there.
    virtual void nav_path_async(const Object& asker, Vec3 from, Vec3 to, std::function<void(Path)> done,
                                float /*lane*/ = 0) {
        Game::current().later(asker, [=] { done({from, to}); });
    }
};

}  // namespace game
