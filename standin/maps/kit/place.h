#pragma once
// A whole place that soldiers walk through: halls, yards, gangways. It is drawn in metres, y up, and painted with the
// surfaces of the pack, laid on by the metre. What is opaque is solid in the game, and what it sounds like follows
// from its material's name.
//
//     Place place;
//     auto wall = place.surface("tijolo", "red_brick", 2);
//     place.piece = "oficina";                     // of what is added from now on
//     place.wall({10, 0, 14}, {46, 0, 14}, 8, wall, {{.from = 26, .wide = 5, .high = 4.5f}});
#include <map>
#include <string>
#include <vector>

#include "engine/data/model.h"
#include "standin/kit/solid.h"

namespace standin {

struct Opening {  // in a wall; metres from its start and from the ground
    float from = 0, wide = 1, low = 0, high = 2.3f;
};

class Place {
public:
    // Colours are as one sees them. `set` is one of the pack's surfaces, so many metres wide; empty: plain.
    MaterialPtr surface(std::string name, std::string set, float metres, Color tint = {}, float metal = 0,
                        float rough = 1);
    MaterialPtr glass(std::string name, Color tint);  // nothing solid
    MaterialPtr lamp(std::string name, Color color, float energy);
    // The same look, but nobody runs into it.
    MaterialPtr passable(const MaterialPtr& like, std::string name);

    std::string piece = "patio";

    // Solid through and through: nobody can stand inside.
    void box(Vec3 low, Vec3 high, const MaterialPtr& look);
    void turned_box(Vec3 center, Vec3 size, float yaw, const MaterialPtr& look);
    void floor(Vec2 low, Vec2 high, float y, const MaterialPtr& look, float uneven = 0.12f);
    void wall(Vec3 from, Vec3 to, float height, const MaterialPtr& look, std::vector<Opening> openings = {},
              float thick = 0.3f);
    void drum(Vec3 foot, float radius, float height, const MaterialPtr& look, int sides = 20, float top = -1);
    void lying_drum(Vec3 from, Vec3 to, float radius, const MaterialPtr& look, int sides = 14);
    // Parts drawn with solid.h, in metres.
    void add(const Solid& solid, const MaterialPtr& look, float crease = 40);
    void beam(Vec3 from, Vec3 to, float thick, const MaterialPtr& look);
    void rail(const std::vector<Vec3>& line, const MaterialPtr& look);
    // Steps up to `rise` over a smooth plate; `way` is a unit vector on the ground. Gives the place of their top.
    Vec3 stairs(Vec3 foot, Vec3 way, float width, float rise, const MaterialPtr& plate,
                const MaterialPtr& treads, const MaterialPtr& rails);
    // [m] that stairs run for a metre of height: bots climb nothing steeper.
    static constexpr float kSteep = 2;

    // Scaled about the origin, then moved.
    Model model(std::string name, float scale, Vec3 moved);

private:
    void quad(Vec3 corner, Vec3 u, Vec3 v, Vec3 out, const MaterialPtr& look, float shade_low = 1,
              float shade_high = 1);
    Surface& of(const MaterialPtr& look);
    struct Laid {
        float metres = 2;
    };
    std::map<MaterialPtr, Laid> laid_;
    struct Part {
        std::string piece;
        Surface surface;
    };
    std::vector<Part> parts_;
    struct Pictures {
        TexturePtr colors, relief, look;
    };
    std::map<std::string, Pictures> sets_;
};

}  // namespace standin
