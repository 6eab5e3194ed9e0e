#include "game/maps/land/roads.h"

#include <algorithm>
#include <array>
#include <set>

namespace game {

Roads::Roads(std::vector<RoadLine> lines) : lines_(std::move(lines)) {
    constexpr double ROAD_REACH = 40;  // [m]
    for (int line = 0; line < std::ssize(lines_); ++line) {
        RoadLine& it = lines_[size_t(line)];
        std::vector<double>& along = along_.emplace_back(1, 0.0);
        for (size_t i = 1; i < it.pts.size(); ++i) {
            const Vec3 a = it.pts[i - 1], b = it.pts[i];
            along.push_back(along.back() + double(glm::length(b - a)));
            grid_.add(int(segments_.size()), a, b, ROAD_REACH + it.w / 2);
            segments_.push_back({a, b, it.w, it.asphalt, line});
        }
        it.len = float(along.back());
    }
    join_lines();
}

std::vector<Vec3> Roads::_smooth_road(const std::vector<Vec3>& control, double piece) {
    if (control.size() < 3) return control;
    std::vector<Vec3> line{control.front()};
    for (size_t i = 1; i < control.size(); ++i) {
        const Vec3 p1 = control[i - 1], p2 = control[i], p0 = i > 1 ? control[i - 2] : 2.0f * p1 - p2,
                   p3 = i + 1 < control.size() ? control[i + 1] : 2.0f * p2 - p1;
        const int steps = std::max(trunc_i(double(glm::distance(p1, p2)) / piece), 1);
        for (int s = 1; s <= steps; ++s) {
            const float t = float(s) / float(steps);
            line.push_back(0.5f *
                           (2.0f * p1 + (p2 - p0) * t + (2.0f * p0 - 5.0f * p1 + 4.0f * p2 - p3) * (t * t) +
                            (3.0f * p1 - p0 - 3.0f * p2 + p3) * (t * t * t)));
        }
    }
    return line;
}

GameMap::OnLine Roads::line_sample(const RoadLine& line, double s) {
    if (line.pts.size() < 2) return {line.pts.empty() ? Vec3(0) : line.pts.front(), kForward};
    for (size_t i = 1;; ++i) {
        const Vec3 a = line.pts[i - 1], b = line.pts[i];
        const double length = glm::length(b - a);
        if (s < length || i + 1 == line.pts.size())
            return {lerp(a, b, float(clamp01(s / std::max(length, 0.001)))), normalise(b - a)};
        s -= length;
    }
}

double Roads::road_dist(Vec3 p, int skip_line, bool paved_only) const {
    double least = kInfinity;
    for (int number : grid_.near(p)) {
        const Segment& it = segments_[size_t(number)];
        if (it.line != skip_line && (it.asphalt || !paved_only))
            least = std::min(least, nearest_on_segment(p, it.a, it.b).distance - it.w / 2);
    }
    return least;
}

std::string_view Roads::ground_surface(Vec3 p) const {
    for (int number : grid_.near(p)) {
        const Segment& it = segments_[size_t(number)];
        if (nearest_on_segment(p, it.a, it.b).distance <= it.w / 2) return it.asphalt ? "concreto" : "terra";
    }
    return "grama";
}

std::vector<double> Roads::_road_lifts() const {
    constexpr double ROAD_LIFTS[] = {0.05, 0.065, 0.08, 0.095, 0.11}, kCell = 12;  // [m]
    const size_t count = lines_.size();
    std::vector<std::set<size_t>> meets(count);
    std::map<std::pair<int, int>, std::set<size_t>> seen;  // lines with a point in a cell
    for (size_t line = 0; line < count; ++line)
        for (Vec3 p : lines_[line].pts) {
            const int x = floor_i(p.x / kCell), z = floor_i(p.z / kCell);
            for (int dx = -1; dx <= 1; ++dx)
                for (int dz = -1; dz <= 1; ++dz)
                    if (const auto there = seen.find({x + dx, z + dz}); there != seen.end())
                        for (size_t other : there->second)
                            if (other != line) meets[line].insert(other), meets[other].insert(line);
            seen[{x, z}].insert(line);
        }
    std::vector<double> lifts;
    for (size_t line = 0; line < count; ++line) {
        auto taken = [&](double lift) {
            return std::ranges::any_of(meets[line],
                                       [&](size_t other) { return other < line && lifts[other] == lift; });
        };
        const auto free = std::ranges::find_if_not(ROAD_LIFTS, taken);
        lifts.push_back(free == std::end(ROAD_LIFTS) ? ROAD_LIFTS[4] : *free);
    }
    return lifts;
}

// --- the way along them ------------------------------------------------------------------------------------

void Roads::join_lines() {
    constexpr float kJunction = 6.5f;  // [m] between points of two lines
    struct Link {
        size_t line, point, other, other_point;
        double length;
    };
    std::vector<std::set<size_t>> keys(lines_.size());
    std::vector<Link> links;
    for (size_t a = 0; a < lines_.size(); ++a) {
        if (lines_[a].pts.empty()) continue;
        keys[a].insert({0, lines_[a].pts.size() - 1});
        for (size_t b = a + 1; b < lines_.size(); ++b)
            for (size_t i = 0; i < lines_[a].pts.size(); ++i)
                for (size_t j = 0; j < lines_[b].pts.size(); ++j) {
                    if (flat_distance(lines_[a].pts[i], lines_[b].pts[j]) >= kJunction) continue;
                    keys[a].insert(i), keys[b].insert(j);
                    links.push_back({a, i, b, j, glm::distance(lines_[a].pts[i], lines_[b].pts[j])});
                }
    }
    std::map<std::pair<size_t, size_t>, int> numbers;
    for (size_t line = 0; line < lines_.size(); ++line)
        for (size_t point : keys[line]) {
            numbers[{line, point}] = int(stops_.size());
            stops_.push_back({int(line), along_[line][point], lines_[line].pts[point]});
        }
    ways_.resize(stops_.size());
    auto join = [&](int a, int b, double length, bool along = false) {
        ways_[size_t(a)].push_back({b, length, along});
        ways_[size_t(b)].push_back({a, length, along});
    };
    for (size_t i = 1; i < stops_.size(); ++i)
        if (stops_[i].line == stops_[i - 1].line)
            join(int(i) - 1, int(i), stops_[i].s - stops_[i - 1].s, true);
    for (size_t line = 0; line < lines_.size(); ++line) {
        const auto& pts = lines_[line].pts;
        if (pts.size() > 2 && glm::distance(pts.front(), pts.back()) < 0.01f)  // it goes round
            join(numbers[{line, 0}], numbers[{line, pts.size() - 1}], 0);
    }
    for (const Link& it : links)
        join(numbers[{it.line, it.point}], numbers[{it.other, it.other_point}], it.length);
}

Roads::Hit Roads::_nearest_on_roads(Vec3 p) const {
    Hit best;
    double least = kInfinity;
    for (size_t line = 0; line < lines_.size(); ++line)
        for (size_t i = 1; i < lines_[line].pts.size(); ++i) {
            const Vec3 a = lines_[line].pts[i - 1], b = lines_[line].pts[i];
            const OnSegment on = nearest_on_segment(p, a, b);
            if (on.distance >= least) continue;
            least = on.distance;
            best = {int(line), along_[line][i - 1] + on.share * double(glm::length(b - a)),
                    lerp(a, b, float(on.share))};
        }
    return best;
}

// The points of their line between two stops of it, in the direction of travel.
void Roads::append_between(const Stop& from, const Stop& to, std::vector<Vec3>& route) const {
    constexpr double kSame = 0.01;  // [m]
    const std::vector<double>& along = along_[size_t(from.line)];
    const double low = std::min(from.s, to.s) + kSame, high = std::max(from.s, to.s) - kSame;
    std::vector<Vec3> between;
    for (size_t i = 0; i < along.size(); ++i)
        if (along[i] > low && along[i] < high) between.push_back(lines_[size_t(from.line)].pts[i]);
    if (to.s < from.s) std::ranges::reverse(between);
    route.insert(route.end(), between.begin(), between.end());
}

std::vector<Vec3> Roads::road_route(Vec3 from, Vec3 to, double max_off) const {
    const Hit first = _nearest_on_roads(from), last = _nearest_on_roads(to);
    if (first.line < 0 || flat_distance(first.at, from) > max_off) return {};

    // Start and goal join the stops before and behind them on their lines, for this search only.
    const int start = int(stops_.size()), goal = start + 1;
    auto stop = [&](int i) {
        const Hit& hit = i == start ? first : last;
        return i < start ? stops_[size_t(i)] : Stop{hit.line, hit.s, hit.at};
    };
    auto enclosing = [&](const Hit& hit) {
        const auto less = [](const Stop& a, const Stop& b) {
            return std::pair(a.line, a.s) < std::pair(b.line, b.s);
        };
        const int behind =
            int(std::ranges::upper_bound(stops_, Stop{hit.line, hit.s, {}}, less) - stops_.begin());
        const bool ended = behind == start || stops_[size_t(behind)].line != hit.line;
        return std::array{behind - 1, ended ? behind - 1 : behind};
    };
    const auto leaving = enclosing(first), arriving = enclosing(last);

    struct Reached {
        double length = kInfinity;
        int from = -1;
        bool along = false;
    };
    std::vector<Reached> reached(size_t(start) + 2);
    std::set<std::pair<double, int>> open{{0, start}};
    reached[size_t(start)].length = 0;
    while (!open.empty() && open.begin()->second != goal) {
        const int here = open.begin()->second;
        open.erase(open.begin());
        auto go = [&](const Way& way) {
            Reached& there = reached[size_t(way.to)];
            const double length = reached[size_t(here)].length + way.length;
            if (length >= there.length) return;
            open.erase({there.length, way.to});
            there = {length, here, way.along};
            open.insert({length, way.to});
        };
        if (here == start) {
            for (int other : leaving) go({other, std::abs(stop(other).s - first.s), true});
            if (first.line == last.line) go({goal, std::abs(first.s - last.s), true});
            continue;
        }
        for (const Way& way : ways_[size_t(here)]) go(way);
        if (std::ranges::count(arriving, here)) go({goal, std::abs(stop(here).s - last.s), true});
    }
    if (reached[size_t(goal)].from < 0) return {};
    std::vector<int> chain{goal};
    while (chain.back() != start) chain.push_back(reached[size_t(chain.back())].from);
    std::ranges::reverse(chain);
    std::vector<Vec3> route{first.at};
    for (size_t i = 1; i < chain.size(); ++i) {
        if (reached[size_t(chain[i])].along) append_between(stop(chain[i - 1]), stop(chain[i]), route);
        route.push_back(stop(chain[i]).at);
    }
    return route;
}

}  // namespace game
