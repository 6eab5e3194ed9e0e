/*
 * Lays the course of the river and shapes the ground round it. _pick_river() tries a fixed set of
 * sine curves and keeps the cheapest, while follow() smooths a planned line; both end in index(),
 * without which river_dist() finds nothing. carved() then turns that distance into a height. Roads
 * must be laid before a course is picked, since crossing them has its price, and river_bank must
 * have its final value before indexing, as the grid's reach depends on it.
 */
#include "game/maps/land/river.h"

#include <algorithm>

#include "engine/base/exact.h"

namespace game {
namespace {

constexpr double kStep = 4;  // [m] between the points of its course

// A wave across the map with a weaker, quicker one on top, so that the bends do not look regular.
// Offset and amplitude are in metres.
struct Course {
    int axis;  // 0: it runs along x, 1: along z
    double offset, amplitude, phase;

    std::vector<Vec3> points(double half, double beyond = 40) const {
        std::vector<Vec3> line;
        for (double t = -half - beyond; t <= half + beyond; t += kStep) {
            const double u = t / half;
            const double across = offset + amplitude * exact::sin(1.2 * kPi * u + phase) +
                                  0.35 * amplitude * exact::sin(3.1 * kPi * u + 2 * phase);
            line.push_back(axis == 0 ? Vec3(t, 0, across) : Vec3(across, 0, t));
        }
        return line;
    }
};

// [m] that stay between the course and the places; below `least` nobody needs to know how many.
double clearance(const std::vector<Vec3>& line, double half, const std::vector<River::KeepOut>& places,
                 double least) {
    double room = kInfinity;
    for (Vec3 p : line) {
        if (std::abs(p.x) > half + 5 || std::abs(p.z) > half + 5) continue;
        for (const River::KeepOut& place : places)
            room = std::min(room, flat_distance(p, place.center) - place.radius);
        // No later point can raise the minimum, so a course that is already too close needs no
        // further look.
        if (room < least) break;
    }
    return room;
}

// Bridges are wanted square to the river, and far from each other.
double cost_of_bridges(const std::vector<Vec3>& line, const Roads& roads) {
    constexpr float kApart = 30;  // [m]
    double cost = 0;
    std::vector<Vec3> bridges;
    for (const Roads::Segment& road : roads._roads())
        for (size_t i = 1; i < line.size(); ++i) {
            const auto it = crossing(line[i - 1], line[i], road.a, road.b);
            if (!it) continue;
            // Each bridge costs 12. One that meets the river at less than about 37 degrees costs
            // 200 more, and so does each earlier bridge within 30 m of it.
            cost += 12 + (it->sine < 0.6 ? 200 : 0);
            for (Vec3 other : bridges) cost += flat_distance(other, it->at) < kApart ? 200 : 0;
            bridges.push_back(it->at);
        }
    return cost;
}

}  // namespace

std::optional<Crossing> crossing(Vec3 a, Vec3 b, Vec3 c, Vec3 d) {
    const double x = double(b.x) - a.x, z = double(b.z) - a.z, u = double(d.x) - c.x, v = double(d.z) - c.z;
    const double turn = x * v - z * u, lengths = std::sqrt((x * x + z * z) * (u * u + v * v));
    // Parallel lines, and those without length, have no crossing. The ends count as part of a
    // line, so a road through a point shared by two pieces of the river crosses both.
    if (std::abs(turn) < 1e-9) return {};
    const double px = double(c.x) - a.x, pz = double(c.z) - a.z;
    const double s = (px * v - pz * u) / turn, t = (px * z - pz * x) / turn;
    if (s < 0 || s > 1 || t < 0 || t > 1) return {};
    return Crossing{lerp(a, b, float(s)), s, std::abs(turn) / lengths};
}

void River::_pick_river(double half, const std::vector<KeepOut>& places, const Roads& roads) {
    const double kGood = river_bank + 6, kLeast = river_bank / 2;  // [m] to the places
    constexpr double kBeyond = 96;                                 // [m]: to where the ground ends
    double best = 1e18;
    std::optional<Course> chosen;
    for (int axis : {0, 1})
        for (int side = -9; side <= 9; ++side)
            for (double amplitude : {0.0, 0.07, 0.14, 0.22})
                for (double phase : {0.0, 1.0, 2.1, 3.2, 4.2, 5.3}) {
                    const Course course{axis, side * half * 0.075, amplitude * half, phase};
                    std::vector<Vec3> line = course.points(half);
                    const double room = clearance(line, half, places, kLeast);
                    if (room < kLeast) continue;
                    // Each metre of room missing below kGood costs 20: with a bank of 10 m, a
                    // course with 12 m of room pays 80. Courses near the middle, with small bends
                    // and along x are preferred.
                    double cost = std::max(kGood - room, 0.0) * 20 + std::abs(course.offset) +
                                  0.15 * course.amplitude + 3 * axis;
                    // Bridges can only add to the cost, so they are counted just for courses that
                    // could still win. On a tie the earlier course stays.
                    if (cost < best) cost += cost_of_bridges(line, roads);
                    if (cost < best) best = cost, chosen = course;
                }
    // If every course comes too close to a place, the points stay as they were.
    if (!chosen) return;
    points_ = chosen->points(half, kBeyond);
    index();
}

void River::follow(const std::vector<Vec3>& control) {
    points_ = Roads::_smooth_road(control, kStep);
    index();
}

void River::index() {
    // Each piece is stored under the number of its end point, hence from 1. The reach of 45 m
    // beyond the bank covers the 40 m in which carved() asks.
    grid_ = SegmentGrid(24);
    for (size_t i = 1; i < points_.size(); ++i)
        grid_.add(int(i), points_[i - 1], points_[i], river_bank + 45);
}

double River::carved(Vec3 p, double h) const {
    constexpr double kShore = 40, kBlend = 25;  // [m]
    const double away = river_dist(p);
    if (away >= river_bank + kShore) return h;
    // Low ground is raised to 0.5 m above the water at the bank and sinks back to h over the next
    // 25 m. High ground gets a wider bank instead: for h = 10 and a bank of 10 m, the slope ends
    // 18 m from the middle.
    const double shore = std::max(h, WATER_Y + 0.5);
    const double bank = river_bank + std::max(shore, 0.0) * 0.8;  // high ground falls no steeper
    return lerp(river_floor, lerp(shore, h, smoothstep(bank, bank + kBlend, away)),
                smoothstep(river_bed, bank, away));
}

double River::river_dist(Vec3 p) const {
    double least = kInfinity;
    for (int i : grid_.near(p))
        least = std::min(least, nearest_on_segment(p, points_[size_t(i) - 1], points_[size_t(i)]).distance);
    return least;
}

}  // namespace game
