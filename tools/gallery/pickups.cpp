// What lies on the ground to be taken, with the line round it.
#include "game/loot/ground_items.h"
#include "game/match/deathmatch/ammo_boxes.h"
#include "tools/gallery/gallery.h"

using namespace gallery;

GALLERY("pickups", "Ammunition and guns that lie about") {
    look_from(root, {0, 1.6f, 3.2f}, {0, 0, 0.2f}, 60);
    sunshine(root, {0.5f, 0.7f, 0.8f});
    floor(root, 60);
    auto& boxes = root.game().scene_state<game::AmmoBoxes>();
    auto& items = root.game().scene_state<game::GroundItems>();
    items.make_current();
    boxes.add(root, {1, {-0.9f, 0.02f, 0.4f}, true});
    float x = 0.2f;
    // As z is 1.2 - x, the guns stand on a diagonal leading away from the camera: (0.2, 1.0),
    // (0.9, 0.3) and (1.6, -0.4).
    for (const char* gun : {"ak47", "pistola", "awm"})
        items.spawn(root, {x, 0.1f, 1.2f - x}, {.type = "weapon", .id = gun}), x += 0.7f;
    // The second row begins again on the left and lies nearer the camera, at z = 1.6.
    x = -1.2f;
    for (const char* type : {"lanterna", "armor", "medkit", "seringa", "bandage"})
        items.spawn(root, {x, 0.1f, 1.6f}, {.type = type}), x += 0.55f;
}
