// Water tanks of roofs and yards.
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// Models two water tanks. Each function opens a Thing with its size in metres, makes its finishes
// first because solids are added under the index that comes back, then adds shapes measured in
// centimetres. The Asset constant after it ties the function to a path.
Bytes make_blue_tank() {
    Thing it("caixa_azul", {1.05f, 0.95f, 1.05f});
    Finish blue = moulded({0.03f, 0.13f, 0.33f}, 0.5f, 0.9f, 651);
    int body = it.finish(aged(written(blue, Vec3(0.55f), "500 L", facing({0, 0, 1}, {0, 38, 44}), 8, 0.35f),
                              {.dirt = 0.5f, .splash = 0.5f, .streaks = 0.7f, .moss = 0.15f}));
    std::vector<Vec2> side{{0, 0}, {0, 38}, {1.5f, 39.5f}};
    for (float y : {14.0f, 30.0f, 46.0f, 62.0f}) {
        // Profile points are {height, radius} with height rising. The wall widens by 0.115 per cm:
        // 41.6 at y = 14, 47.1 at 62, and the rim's 48.4 at 73 continues that line.
        float r = 40 + y * 0.115f;
        side.insert(side.end(), {{y - 2.4f, r}, {y - 1, r + 1.4f}, {y + 1, r + 1.4f}, {y + 2.4f, r}});
    }
    side.insert(side.end(), {{73, 48.4f}, {74, 50.5f}, {78, 50.5f}, {78, 0}});
    it.add(turned_up(side, 28), body);
    it.add(turned_up({{77.5f, 51},
                      {77.5f, 52.5f},
                      {81, 52.5f},
                      {83, 50},
                      {87, 34},
                      {90, 17},
                      {90.5f, 14},
                      {94, 13},
                      {95, 11},
                      {95, 0}},
                     28),
           body);
    // The order matters: tilt about the bar's own middle, push out to radius 34, then turn round
    // the axis, so that each bar slopes outward.
    for (int i = 0; i < 8; ++i)
        it.add(block({}, {3, 1.2f, 32}, 0.4f)
                   .turned({1, 0, 0}, 15.5f)
                   .moved({0, 86.2f, 34})
                   .turned({0, 1, 0}, 45.0f * float(i)),
               body);
    it.add(rod({44, 8, 0}, {52, 8, 0}, 2.4f, 8), it.finish(moulded({0.3f, 0.28f, 0.24f}, 0.5f)));
    return it.file();
}
const Asset blue(prop("pacote2/caixa_azul"), make_blue_tank);

Bytes make_grey_tank() {
    Thing it("caixa_predio", {1.1f, 0.9f, 1.1f});
    int body = it.finish(aged(concrete({0.37f, 0.36f, 0.33f}, 0.6f, 661),
                              {.dirt = 0.5f, .splash = 0.4f, .streaks = 0.9f, .moss = 0.4f}));
    int steel = it.finish(aged(zinc(662)));
    auto ring = [](float y, float side) {
        std::vector<Vec3> out;
        // Minus y makes this a turn and not a mirror image, so the loop keeps its winding seen
        // from above.
        for (Vec2 p : rounded_rect({}, {side, side}, 9, 45)) out.push_back({p.x, y, -p.y});
        return out;
    };
    it.add(loft({ring(0, 92), ring(74, 102), ring(75, 108), ring(80, 108)}), body);
    it.add(loft({ring(80, 110), ring(84, 110), ring(88, 92), ring(90, 40)}), body);
    // The ribs follow the lean of the wall, whose half width is 46.3 at height 5 and 50.9 at 72.
    for (float a : {0.0f, 90.0f, 180.0f, 270.0f})
        for (float x : {-28.0f, 0.0f, 28.0f})
            it.add(beam({x, 5, 46.6f}, {x, 72, 51}, 4, 2, {1, 0, 0}).turned({0, 1, 0}, a), body);
    it.add(bent_pipe({{52, 66, 20}, {56, 66, 20}, {56, 0, 20}}, 1.8f, 4, 8), steel);
    return it.file();
}
const Asset grey(prop("pacote2/caixa_predio"), make_grey_tank);

}  // namespace
}  // namespace standin
