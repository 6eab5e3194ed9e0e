// A small pile of cartons, taped, one of them open.
#include "standin/scenery/thing.h"

namespace standin {
namespace {

Bytes make_cartons() {
    Thing it("caixa_papelao", {0.9f, 0.75f, 0.7f});
    struct Box {
        Vec3 centre, size;
        float turn;
        bool open;
    };
    // A centre's y is half the height for a box on the ground. The open one stands on the first:
    // 54 - 32 / 2 = 38, the first one's height.
    const Box boxes[] = {{{-19.5f, 19, 7}, {48, 38, 46}, -3, false},
                         {{25.5f, 16, 3}, {36, 32, 50}, 5, false},
                         {{-6, 54, 2}, {52, 32, 40}, -9, true},
                         {{-22, 12, -25.5f}, {40, 24, 15}, 2, false}};
    Finish card = aged(carton(), {.dirt = 0.45f, .splash = 0.55f, .streaks = 0.1f});
    uint32_t seed = 3;
    for (const Box& b : boxes) {
        Transform place = at(b.centre, b.turn);
        Finish own = card;
        // Tape over the middle and down the ends; a printed sign on the front.
        Transform back = Transform{place.basis, place.origin * 0.01f}.inverse();
        Vec3 half = b.size * 0.005f;
        own = marked(own, aged(moulded({0.38f, 0.27f, 0.13f}, 0.25f, 0.3f, seed), {.dirt = 0.3f}),
                     [=](const Spot& s) {
                         // Box space in metres, with the turn undone, so the tape follows a box
                         // that stands askew.
                         Vec3 q = back(s.position);
                         // A strip 5.2 cm wide over the top and 7.5 cm down the ends.
                         bool on = std::abs(q.z) < 0.026f && (q.y > half.y - 0.012f || q.y > half.y - 0.075f);
                         return on && !b.open ? 0.85f : 0.0f;
                     });
        // Lower on the open box, clear of the front flap that hangs over its rim.
        Transform front = place * facing({0, 0, 1}, {0, b.size.y * (b.open ? -0.16f : 0.08f), b.size.z / 2});
        own = written(own, Vec3(0.05f, 0.035f, 0.03f), b.open ? "FRÁGIL" : "ALFA 24", front, b.size.y * 0.14f,
                      0.3f);
        int finish = it.finish(own);
        // Flat sides that belly a little.
        Solid body = divided(block({}, b.size), 26).shaped([=](Vec3 p) {
            // u runs from -1 to 1 across the box. The middle of a side moves out 0.9, a point
            // halfway to its edges 0.9 * 0.75 * 0.75 = 0.51, and the edges stay put, so
            // neighbouring faces still meet.
            Vec3 u = p / (b.size * 0.5f);
            float belly = 0.9f * (1 - u.y * u.y);
            return p + Vec3(std::abs(u.x) > 0.99f ? u.x * belly * (1 - u.z * u.z) : 0, 0,
                            std::abs(u.z) > 0.99f ? u.z * belly * (1 - u.x * u.x) : 0);
        });
        if (b.open) {
            // Replaces the bellied body: walls 0.6 thick, a floor of 3 and no top.
            body = cut(block({}, b.size), block({0, 3, 0}, b.size - Vec3(1.2f, 0, 1.2f)));
            for (float side : {-1.0f, 1.0f}) {
                // Flaps are turned with their lower edge at the origin, then carried to the rim.
                // The front one falls outwards past level; the back one leans in over the opening.
                it.add(block({0, 6.8f, 0}, {b.size.x, 14, 0.5f})
                           .turned({1, 0, 0}, side > 0 ? 118 : 72)
                           .moved({0, b.size.y / 2, side * b.size.z / 2})
                           .placed(place),
                       finish);
                it.add(block({0, 6, 0}, {0.5f, 12, b.size.z - 1})
                           .turned({0, 0, 1}, side > 0 ? -128 : 104)
                           .moved({side * b.size.x / 2, b.size.y / 2, 0})
                           .placed(place),
                       finish);
            }
        }
        it.add(body.placed(place), finish);
        ++seed;
    }
    it.image = 1024;
    return it.file();
}
const Asset cartons(prop("caixa_papelao"), make_cartons);

}  // namespace
}  // namespace standin
