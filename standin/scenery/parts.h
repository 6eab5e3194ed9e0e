#pragma once
// Shapes that many things of the scenery are put together from, in centimetres, y up.
#include "standin/kit/solid.h"

namespace standin {

// Turns what was drawn facing +z, upright in x and y, to another side.
Transform facing(Vec3 out, Vec3 p = {});
// Points (height, radius), turned about the upright axis.
Solid turned_up(const std::vector<Vec2>& profile, int sides = 24, Vec3 centre = {});
// A sawn board: its edges are a little uneven, by its seed.
Solid board(Vec3 centre, Vec3 size, uint32_t seed = 0, float uneven = 0.35f);
// A board from one point to another; `wide` lies across along `side`.
Solid beam(Vec3 from, Vec3 to, float wide, float thick, Vec3 side = {0, 0, 1}, uint32_t seed = 0);
Solid pipe(const std::vector<Vec3>& path, float radius, int sides = 10, bool closed = false);
// A pipe whose corners are bends.
Solid bent_pipe(const std::vector<Vec3>& corners, float radius, float bend, int sides = 10);
// Steel sections, from end to end.
Solid i_beam(Vec3 from, Vec3 to, float high, float wide, float thick = 1);
Solid angle_iron(Vec3 from, Vec3 to, float side, float thick = 0.6f, float turn = 0);
// Folded sheet that stands in x and y with its ribs toward +z: flat at the back.
Solid ribbed_sheet(float width, float height, float pitch, float depth, float flat = 0.3f,
                   float slope = 0.2f);
// A padded box: round edges and sides that swell by `puff`.
Solid cushion(Vec3 centre, Vec3 size, float round, float puff = 0, int steps = 4);
Solid tyre(float radius, float width, float bore, int sides = 24);  // about x
Solid bolt(Vec3 at, Vec3 out, float radius);
// In x and y, foot at 0.
Solid ladder(float height, float width = 40, float step = 30, float rail = 1.8f, int sides = 6);
// Posts with rails between them along a line on the ground or a floor.
Solid railing(const std::vector<Vec3>& line, float height = 105, float post_every = 150, float radius = 2.1f,
              bool closed = false, int rails = 2);
// One side only: hides what lies behind it, and is seen through gaps.
Solid pane(Vec3 centre, Vec2 size, Vec3 out = {0, 0, 1});
// Moves every point by noise: dents, sagging, hand-made things.
Solid dented(const Solid& solid, float by, float size, uint32_t seed);
// Splits long edges, so that a shape can be bent.
Solid divided(const Solid& solid, float longest);

}  // namespace standin
