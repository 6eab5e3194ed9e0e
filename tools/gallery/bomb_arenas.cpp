// The arenas of bomb rounds, from each of their named places.
#include <optional>

#include "game/content/assets.h"
#include "game/maps/bomb/bomb_arena.h"
#include "game/maps/played/bomb_map.h"
#include "game/worldkit/scene/built_map.h"
#include "tools/gallery/gallery.h"
#include "tools/gallery/tour.h"

using namespace gallery;

namespace {

// From one place to the next, a second each; it looks where it is most open.
class Callouts : public Object {
public:
    Callouts(Camera& camera, const game::BombLayout& layout) : camera_(camera), l_(layout) {}
    void step(float dt) override {
        const auto& stops = l_.drawing.callouts;
        const size_t stop = std::min(size_t(time_), stops.size() - 1);
        time_ += dt;
        const IVec2 c = stops[stop].cell;
        IVec2 best{1, 0};
        int most = -1;
        for (IVec2 way : {IVec2(1, 0), IVec2(1, 1), IVec2(0, 1), IVec2(-1, 1), IVec2(-1, 0), IVec2(-1, -1),
                          IVec2(0, -1), IVec2(1, -1)}) {
            int free = 0;
            while (l_.walkable(c + way * (free + 1))) ++free;
            if (free > most) most = free, best = way;
        }
        const Vec3 eye = l_.cell_pos(c) + Vec3(0, 1.7f, 0);
        camera_.set_local({looking_along(normalise(Vec3(best.x, 0.04f, best.y))), eye});
    }

private:
    Camera& camera_;
    game::BombLayout l_;
    float time_ = 0;
};

struct Arena : Object {  // for as long as its weather may change
    game::MapBuilder b{5151};
    std::optional<game::BuiltMap> map;
};

void build(Placed& root, std::string_view id, bool from_above, bool night = false) {
    const game::BombLayout layout(id, game::BombMap::read_drawing(id));
    Arena& kept = root.add<Arena>();
    game::MapBuilder& b = kept.b;
    game::BuiltMap& map = kept.map.emplace(root, b);
    map.defer_parts = true;
    map.setup_environment();
    game::BombArena arena(b, layout, [](std::string_view model) { return game::Assets::is_real(model); });
    for (const game::BombStep& step : game::BOMB_STEPS) step.build(arena);
    map.flush();
    map.merge_static_at_once();
    if (from_above) return look_round(root, map, {0, 75, 55}, {0, 0, 5});
    Camera& camera = look_from(root, {0, 75, 55}, {0, 0, 5}, 75);
    if (night) make_night(root, map);
    root.add<Callouts>(camera, layout);
}

}  // namespace

GALLERY("deserto_tour", "The old town of bomb rounds, place by place") { build(root, "deserto", false); }
GALLERY("deserto_noite", "The old town by night") { build(root, "deserto", false, true); }
GALLERY("deserto_above", "The old town from above; EYE, AT and WEATHER as for worlds") {
    build(root, "deserto", true);
}
GALLERY("colonia_tour", "The factories of bomb rounds, place by place") { build(root, "colonia", false); }
GALLERY("colonia_noite", "The factories by night") { build(root, "colonia", false, true); }
GALLERY("colonia_above", "The factories from above; EYE, AT and WEATHER as for worlds") {
    build(root, "colonia", true);
}
