#pragma once
// Finds ways in a match, over the mesh of engine/nav. Until that is baked, and where there is none, a way is a
// straight line.
#include <memory>

#include "engine/nav/nav.h"
#include "engine/tree/sequence.h"
#include "game/shared/navigation.h"
#include "game/worldkit/builder/map_builder.h"

namespace game {

class MatchNavigation : public Navigation {
public:
    static constexpr int PATHS_PER_TICK = 2;  // searches that may start in a step

    // Goes on when the mesh stands. With a name the tiles are kept in a file for the next match, and taken from it
    // when `stamp` says that the world is the same.
    Sequence bake_navigation(const Object& root, float cell = nav::FINE_CELL, std::string cache = {},
                             Value stamp = {}, std::vector<IVec2> fine = {});
    // Places with doors, stairs and narrow ways, which need finer cells.
    static std::vector<IVec2> tiles_with_houses(const MapBuilder& world);
    void add_nav_links(std::span<const NavLink> links);
    // Ground from which no way leads to this place does not count as ground: roofs, and what lies outside.
    void keep_to(Vec3 home);
    const NavMesh* mesh() const { return mesh_.get(); }

    Vec3 nav_closest(Vec3 point) const override;
    bool take_path_budget() override;
    void nav_path_async(const Object& asker, Vec3 from, Vec3 to, std::function<void(Path)> done,
                        float lane = 0) override;

private:
    struct Bake;
    std::shared_ptr<NavMesh> mesh_;  // shared, since a search may still run when the match is over
    int64_t path_tick_ = -1;
    int paths_left_ = 0;
};

}  // namespace game
