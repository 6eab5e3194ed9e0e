#pragma once

namespace game {

struct ZoneDamage {  // hit points by hit zone; peito is the base
    float cabeca = 0, peito = 0, bracos = 0, pernas = 0;
};

}  // namespace game
