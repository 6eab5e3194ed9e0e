#pragma once
// A bomber that crosses a disc of the island and covers it with bombs. The host chooses the run, which is the same
// on every machine, and each machine hurts the fighters that it plays.
#include "engine/tree/placed.h"
#include "game/battle_royale/storm.h"

namespace game {

class AirRaid : public Placed {
public:
    static constexpr float WARNING = 9;  // [s] until the first bomb
    static constexpr int BOMBS = 28;
    static constexpr float BOMB_GAP = 0.42f;                        // [s]
    static constexpr float BOMBING = float(BOMBS) * BOMB_GAP;       // [s]
    static constexpr float PLANE_SPEED = 60;                        // [m/s]
    static constexpr float LEAST_RADIUS = 28, LARGEST_RADIUS = 60;  // [m]

    static Raid choose(const Storm::Circle& next, Rng& rng);  // somewhere in the next circle

    explicit AirRaid(const Raid& raid) : raid(raid), rng_(uint64_t(raid.seed)) {}
    const Raid raid;
    bool is_bombing() const { return dropped_ < BOMBS; }  // true from the warning on

    void enter() override;
    void frame(float dt) override;

private:
    void drop_bomb();

    Rng rng_;
    float time_ = 0;  // [s]
    int dropped_ = 0;
    Placed* plane_ = nullptr;
};

}  // namespace game
