#pragma once
// Where people can walk on a storey, in squares of its floor: furniture may close no way, and things to take only
// lie where somebody can get to them.
#include <cstdint>
#include <span>
#include <vector>

#include "game/worldkit/builder/floor_plan.h"

namespace game {

class WalkPlan {
public:
    // Ways lead from the first of the points to all others that can be reached at all.
    WalkPlan(const FloorRect& floor, std::span<const FloorRect> solid, std::vector<FloorPoint> points);

    // Whether all ways stay open with that piece of furniture in its place.
    bool leaves_ways(const FloorRect& piece) const;
    void put(const FloorRect& piece);
    // Whether a way comes near enough to reach for something there.
    bool comes_near(double x, double z) const;

private:
    // A bit for each square, 64 in a row's word: whole rows are walked at once.
    struct Squares {
        int words = 0;
        std::vector<uint64_t> bits;
        uint64_t* row(int z) { return &bits[size_t(z * words)]; }
        const uint64_t* row(int z) const { return &bits[size_t(z * words)]; }
        bool at(int x, int z) const { return row(z)[x / 64] >> (x % 64) & 1; }
        void set(int x, int z) { row(z)[x / 64] |= uint64_t(1) << (x % 64); }
    };
    int column(double x) const { return int(std::floor((x - floor_.x0) / CELL)); }
    int row(double z) const { return int(std::floor((z - floor_.z0) / CELL)); }
    void block(Squares& free, const FloorRect& rect) const;
    Squares walked(const Squares& free) const;
    bool any_near(const Squares& walked, double x, double z, int squares) const;

    static constexpr double CELL = 0.25;  // [m]
    FloorRect floor_;                     // in which the middle of a body has room
    int columns_ = 0, rows_ = 0;
    Squares free_, walked_;
    std::vector<FloorPoint> points_;
};

}  // namespace game
