#pragma once
// Fences of thin iron bars. They can be seen through, and bullets pass with almost all of their damage.
//
//     IronFence fence(b);
//     for (Vec3 p : posts) fence.bar(p, 0.04, 2.8, 6);
//     fence.solid(middle, {6, 2.8f, 0.12f}, yaw);       // for whoever bumps into it
//     fence.place(iron);
#include "game/worldkit/builder/map_builder.h"

namespace game {

class IronFence {
public:
    explicit IronFence(MapBuilder& builder) : IronFence(builder, body_of(builder)) {}
    IronFence(MapBuilder& builder, MapBody& joins)
        : b(builder), body(joins) {}  // everything solid is one body
    static MapBody& body_of(MapBuilder& builder);

    void bar(Vec3 foot, double radius, double height, int sides);  // in the world, as all of it
    void solid(Vec3 middle, Vec3 size, double yaw);  // not seen: for fighters that run into the fence
    void place(Color color);                         // draws the bars, as one mesh

private:
    MapBuilder& b;
    MapBody& body;
    MapMesh bars_;
};

}  // namespace game
