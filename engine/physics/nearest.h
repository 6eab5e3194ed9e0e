#pragma once
// How far a capsule or sphere is from convex pieces of the world, and how far it can go before it touches
// them. The character mover stands on this: it works with exact distances, so flush neighbours have no edge
// to catch on.
#include <vector>

#include "engine/data/shape.h"
#include "engine/physics/solid.h"

namespace engine {

class Body;

struct Probe {  // a capsule between two points, or a sphere where they are one
    Vec3 a, b;
    float radius;
    Probe moved(Vec3 by) const { return {a + by, b + by, radius}; }
    Aabb bounds() const { return Aabb{glm::min(a, b), glm::max(a, b)}.grown(radius); }
};

struct Piece {
    enum class Kind : uint8_t { round, box, triangle, hull };
    Kind kind = Kind::round;
    Vec3 a{0}, b{0}, c{0};         // round: both ends; triangle: its corners; box: a is the centre
    float radius = 0;              // round
    Mat3 axes{1};                  // box, of unit length
    Vec3 half{0};                  // box
    const Solid* solid = nullptr;  // hull; its points stand in NearbyPieces::points from `first` on
    uint32_t first = 0;
    Aabb bounds;
    Body* body = nullptr;
    int shape = 0;
};

struct Nearest {
    float distance = kInfinity;  // between the surfaces; below 0 they overlap by so much
    Vec3 normal{0};              // from the piece to the probe
    Vec3 point{0};               // on the piece
};

struct Contact {
    float at = 1;  // share of the way
    Vec3 normal{0}, point{0};
    const Piece* piece = nullptr;
    explicit operator bool() const { return piece != nullptr; }
};

// The pieces round a place. Coordinates are relative to `base`, which keeps them exact far from the origin.
class NearbyPieces {
public:
    Vec3 base{0};
    std::vector<Piece> pieces;
    std::vector<Vec3> points;  // of hulls

    void clear(Vec3 new_base) { base = new_base, pieces.clear(), points.clear(); }
    // Adds the pieces of a shape that touch the region. Both are given relative to the base.
    void add(const Shape& shape, const Solid* solid, const Transform& at, const Aabb& region, Body* body,
             int index);

    Nearest nearest(const Probe& probe, const Piece& piece) const;
    // The first piece that comes nearer than `gap` on the way. A piece that is as near already only stops a move
    // that leads further in.
    Contact cast(const Probe& probe, Vec3 way, float gap, const Body* without = nullptr) const;
};

}  // namespace engine
