#pragma once
// Somebody comes down by parachute all over the great island while a match is played there.

namespace game {

int land_everywhere();  // 1: somewhere one comes down beside the goal

}  // namespace game
