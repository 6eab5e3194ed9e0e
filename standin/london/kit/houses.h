#pragma once
// Rows of town houses that share their walls: sash windows, coloured doors, shops, parapets with chimneys. Nobody gets
// in. One comes down from every roof in steps of less than six metres, and up by the iron stairs at the back.
#include "standin/london/kit/town.h"

namespace standin {

struct Row {
    Vec2 low, high;                                         // on the ground
    enum Front { south, east, north, west } front = south;  // +z, +x, -z, -x
    enum Kind { brick, stock, stucco, stone } kind = brick;
    int storeys = 3;
    bool shops = false, stairs = false;
    uint32_t seed = 1;
};

class Houses {
public:
    explicit Houses(Town& town) : t(town) {}

    void row(const Row& row);
    // Smooth below, with treads that nobody stumbles over; `way` is a unit vector on the ground. Gives the place of
    // their top.
    Vec3 stairs(Vec3 foot, Vec3 way, float wide, float rise);
    static constexpr float kSteep = 2;  // [m] that they run for a metre of height: bots climb nothing steeper

    struct Opening {
        enum Kind { sash, door, shop, hole } kind = sash;
        float x = 0, low = 0, wide = 1, high = 1;
    };
    // A wall that stands on x and faces +z.
    void wall(Vec2 low, Vec2 high, std::vector<Opening> openings, const MaterialPtr& look);
    // Within whatever is hollow and closed, so that nobody takes it for a room.
    void fill(Vec3 low, Vec3 high);

    Town& t;
    const MaterialPtr red = t.look("fachada__tijolo", {0.62f, 0.45f, 0.38f}),
                      yellow = t.look("mundo_tijolo", {0.74f, 0.62f, 0.44f}),
                      cream = t.look("mundo_reboco", {0.88f, 0.84f, 0.74f}),
                      pale = t.look("mundo_pedra", {0.78f, 0.74f, 0.65f}),
                      trim = t.look("friso", {0.84f, 0.82f, 0.75f}, 0.8f),
                      sashes = t.look("caixilho__nocol", {0.87f, 0.86f, 0.82f}, 0.5f),
                      panes = t.look("vidraca", {0.045f, 0.055f, 0.065f}, 0.45f),
                      lead = t.look("telhado__concreto", {0.66f, 0.63f, 0.57f}),
                      slate = t.look("mundo_ardosia", {0.3f, 0.32f, 0.35f}),
                      iron = t.look("ferro", {0.035f, 0.04f, 0.042f}, 0.5f, 0.3f),
                      fine_iron = t.look("ferro__nocol", {0.035f, 0.04f, 0.042f}, 0.5f, 0.3f),
                      pots = t.look("chamine", {0.5f, 0.26f, 0.16f});

private:
    void sash(const Opening& it);
    void door(const Opening& it, uint32_t color);
    void shop(const Opening& it, uint32_t color);
    MaterialPtr paint(uint32_t number);
    uint32_t colors_ = 0;  // the next door's
};

}  // namespace standin
