#pragma once
// Sends the player through each door of a map from both sides, and up and down each ladder, and says where he does not
// arrive.
#include "game/player/player.h"
#include "game/worldkit/door.h"
#include "game/worldkit/ladder.h"

namespace gallery {
using namespace engine;

class DoorTrial : public Object {
public:
    DoorTrial(game::Player& player, const Placed& root);
    void step(float dt) override;

private:
    bool set_out(const game::Door& door, float side);  // false: nobody can stand there
    void tell(const game::Door& door, float side, const std::string& what) const;

    game::Player& player_;
    std::vector<game::Door*> doors_;
    size_t now_ = 0;  // two for each door
    float time_ = 0;
    int passed_ = 0, failed_ = 0, closed_in_ = 0;
    Vec3 across_{0}, middle_{0};
};

class LadderTrial : public Object {
public:
    LadderTrial(game::Player& player, const Placed& root);
    void step(float dt) override;

private:
    game::Player& player_;
    std::vector<game::Ladder*> ladders_;
    size_t now_ = 0;
    float time_ = 0;
    int failed_ = 0;
};

}  // namespace gallery
