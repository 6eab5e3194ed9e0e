#pragma once
// Parts of places that stand apart from the middle and need level ground on an island of hills.
#include "engine/base/math.h"

namespace game {

struct LevelSpot {
    double x, z, half;  // [m] a square
};
inline constexpr LevelSpot OUTLYING[] =
    {{-9, -123, 7},    {52, -118, 7},    {-61, -94, 7},    {-90, -52, 7},
     {-109, 5, 7},     {129, -33, 7},    {129, 29, 7},                      // tents round the stadium
     {150, -212, 26},  {212, -116, 22},  {305, -214, 18},  {275, -165, 8},  // the building site
     {112, -166, 5},   {113, -152, 5},   {224, -264, 5},   {232, -262, 5},  // its machines
     {170, -150, 4},   {-564, -454, 7},  {-538, -506, 6},  {-449, -558, 6},
     {-361, -610, 6},  {-296, -548, 6},  {-460, -538, 10}, {-418, -530, 13},  // the wind farm
     {-237, -313, 11}, {-347, -256, 11}, {-223, -170, 11}, {-289, -242, 26},
     {-227, -485, 14},  // the radar station; a shed at the quarry
     {-575, -16, 6},   {-546, -18, 6},   {-518, -23, 6},   {-466, -16, 6},  // houses below the favela
     {-728, 740, 9},   {-754, 728, 8}};  // the lighthouse's keeper, and a shed

}  // namespace game
