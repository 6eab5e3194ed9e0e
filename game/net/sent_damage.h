#pragma once
// The part of a Damage that travels with a hit, and what this machine believes of it.
#include <optional>

#include "engine/net/fields.h"
#include "game/shared/damage.h"

namespace game {
using namespace engine;

struct SentDamage : Damage {
    SentDamage() = default;
    SentDamage(const Damage& damage, Zone zone) : Damage(damage) { force_zone = zone; }
    void fields(Fields& f);
};

// What `peer` says that its player dealt in one hit, with the weapon's own numbers; nothing when that weapon cannot
// do so much.
std::optional<Damage> believed(const SentDamage& sent, float amount, int peer);

// What somebody died of, as another machine tells it: everybody reads it, so other texts count as none.
std::string_view known_cause(std::string_view told);

}  // namespace game
