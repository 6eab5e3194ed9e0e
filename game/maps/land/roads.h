#pragma once
// The roads of a map: how far the nearest one is, what they are paved with, and the way along them.
#include "game/maps/land/segment_grid.h"
#include "game/shared/game_map.h"

namespace game {

class Roads {
public:
    explicit Roads(std::vector<RoadLine> lines = {});

    struct Segment {
        Vec3 a, b;
        float w;  // [m]
        bool asphalt;
        int line;
    };
    const std::vector<RoadLine>& road_lines() const { return lines_; }
    const std::vector<Segment>& _roads() const { return segments_; }

    // Adds a curve through all of these points, in pieces of at least so many metres.
    static std::vector<Vec3> _smooth_road(const std::vector<Vec3>& control, double piece = 8);
    static GameMap::OnLine line_sample(const RoadLine& line, double s);
    // [m] to the edge of the nearest road, negative on the road; infinite where none is near.
    double road_dist(Vec3 p, int skip_line = -1, bool paved_only = false) const;
    std::string_view ground_surface(Vec3 p) const;
    std::vector<double> _road_lifts() const;  // [m] by which roads lie above each other where they meet
    std::vector<Vec3> road_route(Vec3 from, Vec3 to, double max_off) const;

private:
    struct Stop {  // an end or a junction, where the way may go on along another road
        int line;
        double s;  // [m] along it
        Vec3 at;
    };
    struct Way {
        int to;
        double length;
        bool along;  // true: along its road, past the points between; false: across a junction
    };
    struct Hit {
        int line = -1;
        double s = 0;
        Vec3 at{0};
    };
    void join_lines();
    Hit _nearest_on_roads(Vec3 p) const;
    void append_between(const Stop& from, const Stop& to, std::vector<Vec3>& route) const;

    std::vector<RoadLine> lines_;
    std::vector<std::vector<double>> along_;  // [m] to each point of each line
    std::vector<Segment> segments_;
    SegmentGrid grid_{32};
    std::vector<Stop> stops_;  // line by line, in their order along it
    std::vector<std::vector<Way>> ways_;
};

}  // namespace game
