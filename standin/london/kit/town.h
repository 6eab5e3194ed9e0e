#pragma once
// A whole quarter of a city in one model, drawn in metres, y up. It carries no pictures: the game lays the surfaces of
// its world on it, and knows by the names of the materials which. Every piece has one mesh for each of its materials.
//
//     Town town;
//     auto brick = town.look("fachada__tijolo", {0.6f, 0.4f, 0.3f});
//     town.piece = "quadra_norte";                 // of what is added from now on
//     town.box({0, 0, 0}, {8, 10, 6}, brick, Town::below);
#include <array>
#include <map>
#include <string>
#include <vector>

#include "engine/data/model.h"
#include "standin/kit/solid.h"

namespace standin {

// --- on the ground: convex shapes, counter-clockwise seen from below (x to the right, z up) ------------------
using Patch = std::vector<Vec2>;
Patch rectangle(Vec2 low, Vec2 high);
// `half`: half the length along the unit vector `along`, and half the width.
Patch turned_rectangle(Vec2 middle, Vec2 along, Vec2 half);
std::vector<Patch> without(const std::vector<Patch>& from, const Patch& hole);
// A street along a line; at bends its pieces meet in a mitre.
std::vector<Patch> street(const std::vector<Vec2>& line, float wide);
bool holds(const Patch& patch, Vec2 p);
// Corners of one that lie on an edge of another become corners of both, or sparks would show between them.
void stitch(std::vector<Patch>& patches);

class Town {
public:
    MaterialPtr look(const std::string& name, Vec3 color, float roughness = 0.85f, float metallic = 0,
                     float alpha = 1);

    std::string piece = "chao";
    Transform place;  // of all that is added from now on

    void polygon(std::vector<Vec3> corners, Vec3 out, const MaterialPtr& look);
    void quad(Vec3 corner, Vec3 u, Vec3 v, Vec3 out, const MaterialPtr& look) {
        polygon({corner, corner + u, corner + u + v, corner + v}, out, look);
    }
    enum Side { left = 1, right = 2, below = 4, above = 8, back = 16, front = 32 };
    void box(Vec3 low, Vec3 high, const MaterialPtr& look, int without = 0);
    // From one point to another, so thick across and up.
    void beam(Vec3 from, Vec3 to, Vec2 size, const MaterialPtr& look);
    void drum(Vec3 foot, float radius, float height, const MaterialPtr& look, int sides = 12, float top = -1);
    // A plate of the ground, with its rim.
    void slab(const Patch& patch, float low, float high, const MaterialPtr& look);
    void add(const Solid& solid, const MaterialPtr& look, float crease = 40);

    Model model(std::string name);

private:
    Surface& of(const MaterialPtr& look);
    std::map<std::string, MaterialPtr> looks_;
    std::map<std::pair<std::string, MaterialPtr>, size_t> numbers_;
    std::vector<std::pair<std::string, Surface>> parts_;
};

}  // namespace standin
