#pragma once
// What makes a ship of a box: its bow, rails, hatches, masts and boats, in the frame of its deck. There x runs across, z
// toward the bow and y up from the planks, whatever its list.
#include "game/maps/places/site.h"

namespace game {

struct ShipFrame {
    using P = Pattern;

    Places& places;
    Transform at;  // the middle of its deck

    Vec3 operator()(Vec3 local) const { return at(local); }
    void box(Vec3 middle, Vec3 size, Color color, P pattern = P::METAL, Vec3 rotation = Vec3(0)) const;
    void seen(Vec3 middle, Vec3 size, Color color, P pattern = P::METAL, Vec3 rotation = Vec3(0)) const;
    void post(Vec3 foot, double radius, double height, Color color, bool solid = false) const;
    void bar(Vec3 from, Vec3 to, double thick, Color color, P pattern = P::METAL) const;

    struct Bow {
        double from, to;     // [m] along z, at the deck
        double half;         // [m] of its width where it begins
        double keel, water;  // [m] where it ends below, and where the sea stands
        Color color;
    };
    void bow(const Bow& it) const;        // with a bulwark round it; all of it is solid
    void rail(Vec3 from, Vec3 to) const;  // one leans on it, and looks through
    // Something to hide behind.
    void hatch(double x, double z, double width, double length, Color cover) const;
    // Two posts with their booms.
    void derrick(double z, double apart, double height, double boom, Color color) const;
    void mast(Vec3 foot, double height, Color color) const;
    void funnel(Vec3 foot, double height, Color color) const;
    void lifeboat(Vec3 middle) const;  // on its davits, over the heads of those who pass
};

}  // namespace game
