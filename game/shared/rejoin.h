#pragma once
// A player who drops out of a match may come back into it: the mode packs the player's state, the network keeps that
// record and hands it back after the return.
#include "engine/files/value.h"
#include "game/shared/seam.h"

namespace game {

class Rejoin : public Seam<Rejoin> {
public:
    virtual ~Rejoin() = default;
    virtual Record rejoin_snapshot() { return {}; }  // asked every 3 seconds
    virtual void net_rejoined(const Record&) {}
};

}  // namespace game
