#pragma once
// What stands in those houses, of few boxes each. The place is that of its middle on the floor, its back towards -z.
#include "standin/houses/kit/rooms.h"

namespace standin {

class Furnishings {
public:
    explicit Furnishings(Rooms& rooms) : r(rooms) {}

    void bed(Vec3 at, float yaw, float wide, Vec3 blanket);
    void bunk(Vec3 at, float yaw);
    void table(Vec3 at, float yaw, Vec3 size);
    void chair(Vec3 at, float yaw);
    void sofa(Vec3 at, float yaw, float wide, Vec3 color);
    void shelf(Vec3 at, float yaw, float wide, float high);  // of books and boxes
    void wardrobe(Vec3 at, float yaw, float wide, float high = 200);
    void kitchen(Vec3 at, float yaw, float wide);  // sink, stove, cupboards above
    void lockers(Vec3 at, float yaw, int count);
    void desk(Vec3 at, float yaw, float wide, int screens);
    void rack(Vec3 at, float yaw);  // of radios, with lights
    void rug(Vec3 at, Vec2 size, Vec3 color);
    void lamp(Vec3 ceiling, float down);
    void picture(Vec3 at, float yaw, Vec2 size, Vec3 color);  // at is its middle on the wall

private:
    class Turn;
    void box(Vec3 center, Vec3 size, const MaterialPtr& look, int without = 0) {
        r.block(center, size, look, Rooms::below | without);
    }
    void panel(Vec3 center, Vec3 size, const MaterialPtr& look) { box(center, size, look, Rooms::back); }
    Rooms& r;
    MaterialPtr wood = r.look("madeira", {0.46f, 0.33f, 0.2f}),
                dark = r.look("pintura", {0.14f, 0.15f, 0.16f}), white = r.look("liso", {0.82f, 0.8f, 0.76f}),
                olive = r.look("pintura", {0.27f, 0.3f, 0.2f}),
                steel = r.look("pintura", {0.42f, 0.45f, 0.46f}),
                carton = r.look("liso", {0.5f, 0.37f, 0.23f}), red = r.look("liso", {0.42f, 0.13f, 0.1f}),
                blue = r.look("liso", {0.13f, 0.22f, 0.34f});
};

}  // namespace standin
