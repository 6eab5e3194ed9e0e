#pragma once
// Sends the player up and down each rope and ladder of a map, and through each door from both sides, and says where
// the player does not arrive.
#include "game/player/player.h"
#include "game/worldkit/door.h"
#include "game/worldkit/ladder.h"
#include "game/worldkit/zipline.h"

namespace gallery {
using namespace engine;

// One thing after the other.
class UseTrial : public Object {
public:
    void step(float dt) final;

protected:
    explicit UseTrial(game::Player& player) : player_(player) {}
    virtual size_t count() const = 0;
    virtual bool use(size_t which) = 0;  // to be called in each step; true once it has been used
    virtual void sum_up() const = 0;

    bool begins() const { return time_ == 0; }
    bool is_past(float moment) const { return time_ > moment; }
    bool passes(float moment) const { return time_ < moment && time_ + dt_ >= moment; }

    game::Player& player_;
    int failed_ = 0;

private:
    size_t now_ = 0;
    float time_ = 0, dt_ = 0;
};

class RopeTrial : public UseTrial {
public:
    RopeTrial(game::Player& player, const Placed& root);

private:
    size_t count() const override { return ropes_.size(); }
    bool use(size_t which) override;
    void sum_up() const override;

    std::vector<game::Zipline*> ropes_;
};

class LadderTrial : public UseTrial {
public:
    LadderTrial(game::Player& player, const Placed& root);

private:
    size_t count() const override { return ladders_.size(); }
    bool use(size_t which) override;
    void sum_up() const override;

    std::vector<game::Ladder*> ladders_;
};

class DoorTrial : public UseTrial {
public:
    DoorTrial(game::Player& player, const Placed& root);

private:
    size_t count() const override { return 2 * doors_.size(); }  // from both sides
    bool use(size_t which) override;
    void sum_up() const override;
    bool set_out(const game::Door& door);  // false: there is no place to stand at that door
    void tell(const std::string& what) const;

    std::vector<game::Door*> doors_;
    int passed_ = 0, closed_in_ = 0;
    Vec3 across_{0}, middle_{0};  // of the door that the player goes through
};

}  // namespace gallery
