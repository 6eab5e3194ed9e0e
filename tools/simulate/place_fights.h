#pragma once
// Eight bots fight for three minutes at each place of the island. Prints how they fought: from how far, from how
// much higher, how many fell to their death, and where bots got stuck. With a folder, each place gets a plan, in a
// file with the place's name.
//
//     blue     where they walked: the lighter, the higher
//     yellow   from where somebody was killed        red    where the victim stood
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
