#pragma once
// Houses that one enters. They wear the surfaces of the game's world, which the game lays on by the metre: near ones
// are as fine as the houses that it builds itself, and the file holds little more than corners. All of it is solid, so
// few triangles do.
//
//     Thing it("casa", {10, 7, 9});
//     Rooms house(it);
//     MaterialPtr brick = house.look("tijolo", {0.6f, 0.3f, 0.2f});
//     house.wall({-500, 0, 450}, {500, 0, 450}, 300, 20, {brick, plaster, wood}, {{.from = 450, .wide = 100}});
//     house.finish();
#include <map>

#include "standin/scenery/thing.h"

namespace standin {

struct Gap {  // in a wall, from its start and its foot
    float from = 0, wide = 100, low = 0, high = 225;
};
struct Hole {  // in a floor
    Vec2 low, high;
};

class Rooms {
public:
    explicit Rooms(Thing& thing) : thing_(thing) {}

    Transform place;  // of all that is added from now on

    // "tijolo", "reboco" ...: what the game's catalogue of props knows. Colours are as one sees them.
    MaterialPtr look(const std::string& surface, Vec3 color);

    struct Faces {
        MaterialPtr out, in, trim;  // trim: within doorways and on top
    };
    // From a to b along x or z; on the way there the outside lies to the right, and the wall's thickness to the left.
    // At a corner the inner face ends a wall's thickness earlier.
    void wall(Vec3 a, Vec3 b, float high, float thick, const Faces& faces, const std::vector<Gap>& gaps = {},
              bool corners = false, bool top = false);
    // Four walls round a rectangle, in the order +z, +x, -z, -x; each is measured from its left end, seen from outside.
    void round(Vec2 low, Vec2 high, float foot, float up, float thick, const Faces& faces,
               const std::array<std::vector<Gap>, 4>& gaps = {}, bool top = false);
    void floor(Vec2 low, Vec2 high, float top, float thick, const MaterialPtr& above,
               const MaterialPtr& below, const std::vector<Hole>& holes = {});
    // Solid steps; `way` is a unit vector on the ground.
    void stairs(Vec3 foot, Vec3 way, float wide, float rise, float run, const MaterialPtr& treads,
                const MaterialPtr& sides);
    // A roof over walls from `z0` to `z1`: its profile goes from one eaves to the other, (across, height), and its ridge
    // runs along z, or along x. The walls below it are closed up to it.
    struct Cover {
        std::vector<Vec2> profile;
        bool along_x = false;
        float thick = 8, overhang = 25;
    };
    void roof(float z0, float z1, const Cover& cover, const MaterialPtr& above, const MaterialPtr& below,
              const Faces& gable, float gable_thick);

    enum Side { left = 1, right = 2, below = 4, above = 8, back = 16, front = 32 };
    // Sides that nobody sees may be left out.
    void box(Vec3 low, Vec3 high, const MaterialPtr& look, int without = 0);
    void block(Vec3 center, Vec3 size, const MaterialPtr& look, int without = 0) {
        box(center - size * 0.5f, center + size * 0.5f, look, without);
    }
    // A board from one point to another, as wide across as `side` says.
    void beam(Vec3 from, Vec3 to, Vec2 size, const MaterialPtr& look);
    void add(const Solid& solid, const MaterialPtr& look);
    void quad(Vec3 corner, Vec3 u, Vec3 v, Vec3 out, const MaterialPtr& look);
    void polygon(std::vector<Vec3> corners, Vec3 out, const MaterialPtr& look);

    // Boards round an opening, on the outside of a wall that goes from a to b as above.
    void casing(Vec3 a, Vec3 b, const Gap& gap, const MaterialPtr& look, float wide = 9, float proud = 3);

    void finish();  // hands all to the thing

private:
    Thing& thing_;
    std::vector<std::pair<MaterialPtr, Solid>> parts_;
    std::map<std::string, MaterialPtr> looks_;
};

}  // namespace standin
