// Everything that can lie about, and every chest, as a player finds it.
#include <cstdlib>

#include "game/core/loot_names.h"
#include "game/loot/chest.h"
#include "game/loot/ground_items.h"
#include "game/loot/loot_looks.h"
#include "tools/gallery/gallery.h"

using namespace gallery;
using namespace game;

namespace {

void light(Placed& root, bool night) {
    if (!night) {
        sunshine(root, {0.5f, 0.7f, 0.8f});
        return;
    }
    SunLight& moon = sunshine(root, {0.4f, 0.8f, 0.5f});
    moon.energy = 0.12f;
    moon.color = {0.6f, 0.7f, 1};
    Graphics::of_current().environment->ambient_energy *= 0.12f;
}

void things(Placed& root, bool night) {
    GroundItems& items = root.game().scene_state<GroundItems>();
    items.make_current();
    gallery::floor(root, 60);
    std::vector<LootItem> all = LootLooks::common_items();
    for (int rarity = 0; rarity < int(std::size(RARITIES)); ++rarity)
        all.push_back({.type = "weapon", .id = "scar", .rarity = rarity, .silencer = rarity == 4});
    const int columns = 10;
    for (size_t i = 0; i < all.size(); ++i) {
        const Vec3 at((float(int(i) % columns) - 4.5f) * 1.15f, 0, float(int(i) / columns) * -1.0f);
        items.spawn(root, at, all[i]);
    }
    look_from(root, {0, 5.2f, 4.6f}, {0, 0, -2.6f}, 62);
    light(root, night);
}

void chests(Placed& root, bool night) {
    gallery::floor(root, 60);
    const ChestRecord kinds[] = {{.kind = "padrao"}, {.kind = "municao"}, {.kind = "medica"},
                                 {.kind = "raro"},   {.premium = true},   {.kind = "drop"}};
    for (int i = 0; i < int(std::size(kinds)); ++i)
        for (const bool open : {false, true}) {
            ChestRecord it = kinds[i];
            it.pos = {(float(i) - 2.5f) * 2.1f, 0, open ? -2.6f : 0.0f};
            it.is_open = open;
            Chest::place(root, it);
        }
    if (const char* away = std::getenv("AWAY"))
        look_from(root, {0, 1.7f, float(std::atof(away))}, {0, 0.6f, 0}, 75);
    else
        look_from(root, {0, 2.6f, 5.6f}, {0, 0.2f, -1.2f}, 62);
    light(root, night);
}

}  // namespace

GALLERY("loot_day", "All that can lie about, by day") { things(root, false); }
GALLERY("loot_night", "All that can lie about, by night") { things(root, true); }
GALLERY("chests_day", "Chests closed and open, by day; AWAY=10 looks from so many metres") {
    chests(root, false);
}
GALLERY("chests_night", "Chests closed and open, by night") { chests(root, true); }
