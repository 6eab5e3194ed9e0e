/*
 * Passes an item's fields through fixed limits, and on reading refuses the whole message when
 * is_sound turns the finished item down.
 */
#include "game/net/sent_item.h"

#include "game/core/loot_names.h"

namespace game {

void SentItem::fields(Fields& f) {
    constexpr int kMost = 10000;  // rounds, or whatever it counts
    f(type, 24);
    f(id, 32);
    f(n, 0, kMost);
    f(rarity, 0, 4);
    f(ammo, FULL, kMost);
    f(reserve, 0, kMost);
    f(optic, 16);
    f(skin, 32);
    f(mag);
    f(silencer);
    f(largado);
    if (f.reading() && !is_sound(*this)) f.refuse();
}

}  // namespace game
