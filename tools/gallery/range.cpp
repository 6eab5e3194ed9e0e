// The training range from where a player would stand, without one.
#include "engine/tree/timing.h"
#include "engine/ui/control.h"
#include "game/hud/hud.h"
#include "game/match/training.h"
#include "game/player/player.h"
#include "tools/gallery/gallery.h"

using namespace engine;

// Clears the stage once the range has made its HUD: the HUD's whole layer goes, then the player,
// and the given camera takes over the view. Both parameters are references that are used again
// after the wait, so the range and the camera must outlive it.
static Sequence send_away_the_player(game::Training& range, Camera& camera) {
    co_await until([&range] { return range.find<game::Hud>() != nullptr; }, 60);
    range.find<game::Hud>()->nearest_above<Layer>()->free();  // it reads the player
    range.find<game::Player>()->free();
    camera.make_current();
}

// Adds the range first, then the camera beside it under root, not inside it. Waiting for the HUD
// goes on after this function has returned.
static void range_from(Placed& root, Vec3 eye, Vec3 at, float fov = 60) {
    auto& range = root.add<game::Training>();
    run(range, send_away_the_player(range, gallery::look_from(root, eye, at, fov)));
}

GALLERY("range_lobby", "The training range's lobby with its counter") {
    range_from(root, {-9, 1.7f, 1.5f}, {2, 1.7f, 13});
}
GALLERY("range_counter", "The weapons on the counter") {
    range_from(root, {-3.6f, 1.7f, 7.6f}, {1, 1.1f, 11});
}
GALLERY("range_line", "The lanes from the firing line") {
    range_from(root, {1.4f, 1.7f, 0.6f}, {-2, 1.4f, -20});
}
GALLERY("range_hall", "The whole hall from its back") {
    range_from(root, {-19, 3.4f, -58}, {4, 1.5f, 0}, 70);
}
GALLERY("range_annex", "The annex with its blocks, obstacles and bars") {
    range_from(root, {24, 1.7f, 10.5f}, {33, 1.2f, -6}, 70);
}
