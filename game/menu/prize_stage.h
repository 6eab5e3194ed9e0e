#pragma once
// The rewards of the season pass as things that turn before the page.
#include "game/menu/turntable.h"

namespace game {

struct PassReward;

void place_prize_stage(Turntable& stage);  // its camera and light
void show_prize(Turntable& stage, int tier, const PassReward& reward, std::string gun);

}  // namespace game
