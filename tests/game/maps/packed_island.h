#pragma once
// The island as the asset pack draws it.
#include "engine/files/file_tree.h"
#include "game/maps/island/island.h"
#include "game/maps/played/island_images.h"
#include "tests/support/pack_folder.h"

namespace game {

inline IslandImages packed_island_images() {
    Files::mount(pack_folder());
    IslandImages images = read_island_images();
    Files::unmount_all();
    return images;
}

inline const Island& packed_island() {
    static const Island island(packed_island_images());
    return island;
}

}  // namespace game
