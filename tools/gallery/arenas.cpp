// The arenas as one finds them on entering, from the height of the eyes.
#include "game/maps/played/tdm_map.h"
#include "game/worldkit/scene/built_map.h"
#include "tools/gallery/gallery.h"

using namespace gallery;

namespace {

void show(Placed& root, std::span<const game::ArenaStep> steps, Vec3 eye, Vec3 at) {
    game::MapBuilder b(4242);
    game::BuiltMap map(root, b);
    map.defer_parts = true;
    map.setup_environment();
    game::Arena arena(b);
    for (const game::ArenaStep& step : steps) step.build(arena);
    map.flush();
    map.merge_static_at_once();
    look_from(root, eye, at, 75);
}

}  // namespace

GALLERY("vila_east", "The village from its eastern street") {
    show(root, game::VILLAGE, {30, 1.7f, -1}, {0, 2, 0});
}
GALLERY("vila_plaza", "The village's plaza") { show(root, game::VILLAGE, {-6, 1.7f, 8}, {6, 2, -10}); }
GALLERY("vila_ruins", "The village's ruins") { show(root, game::VILLAGE, {-30, 1.7f, -5}, {-14, 2, -22}); }
GALLERY("vila_room", "A house of the village from inside") {
    show(root, game::VILLAGE, {17, 1.7f, -21.5f}, {24, 1.3f, -27});
}
GALLERY("galpao_floor", "The warehouse from its floor") {
    show(root, game::WAREHOUSE, {14, 1.7f, 18}, {-14, 2, -12});
}
GALLERY("galpao_deck", "The warehouse from above its racks") {
    show(root, game::WAREHOUSE, {-21, 5.3f, 2}, {10, 1, -6});
}
GALLERY("vila_upstairs", "The upper storey of a house of the village") {
    show(root, game::VILLAGE, {17, 4.7f, -21.5f}, {24, 4.2f, -27});
}
