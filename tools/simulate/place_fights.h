#pragma once
// Eight bots fight for three minutes at each place of the island. Prints how: from how far, from how much higher, who fell
// to his death, who got stuck where. With a folder, each place gets a plan of it, named as the place.
//
//     blue     where they walked: the lighter, the higher
//     yellow   from where somebody was killed        red    where he stood
//     white    where somebody got stuck              orange  chests
#include <string>

namespace game {

struct PlaceFights {
    std::string place, plans;  // the first name that begins so, empty: all of them; a folder
    int fighters = 8;
    float seconds = 180;
    uint64_t seed = 1;
};
int fight_at_places(const PlaceFights& order);

}  // namespace game
