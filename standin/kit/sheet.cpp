/*
 * Spreads the triangles of a mesh over one square sheet of texels. Faces are first gathered into
 * charts across their shared edges, then the charts' rectangles are packed at a scale that shrinks
 * until they fit, and only then do faces get texel coordinates, from which the map of texels to
 * faces is drawn. The steps talk through the faces themselves: cut_charts writes `chart`, lay_out
 * writes `uv`, fill reads `uv`. Faces must come in with `chart` at -1 and with normal, area,
 * detail and neighbours set.
 */
#include "standin/kit/sheet.h"

#include <algorithm>
#include <numeric>

#include "engine/base/exact.h"

namespace standin {
namespace {

constexpr int kMargin = 2;  // texels round each chart, filled from its rim

struct Flat {
    std::vector<int> faces;
    Vec3 u, v;       // unit directions
    Vec2 low, size;  // metres
    float detail = 1;
};

// Faces that can be seen from one side without much slant make a chart.
std::vector<Flat> cut_charts(const std::vector<Vec3>& points, std::vector<SheetFace>& faces) {
    std::vector<int> order(faces.size());
    std::iota(order.begin(), order.end(), 0);
    // Large faces seed charts first. The sort is stable, so faces of equal area keep their order
    // and the result can be repeated.
    std::stable_sort(order.begin(), order.end(),
                     [&](int a, int b) { return faces[size_t(a)].area > faces[size_t(b)].area; });
    std::vector<Flat> charts;
    for (int seed : order) {
        if (faces[size_t(seed)].chart >= 0) continue;
        int id = static_cast<int>(charts.size());
        Flat chart;
        chart.detail = faces[size_t(seed)].detail;
        Vec3 axis = faces[size_t(seed)].normal, sum{0};
        faces[size_t(seed)].chart = id;
        chart.faces.push_back(seed);
        // The chart's face list is also the queue: it grows while it is walked, hence the index
        // instead of iterators.
        for (size_t i = 0; i < chart.faces.size(); ++i) {
            const SheetFace& f = faces[size_t(chart.faces[i])];
            sum += f.normal * f.area;
            for (int next : f.across) {
                // Compared with the seed's normal, not the neighbour's, so a chart can't creep
                // round a curve: 0.55 allows about 57 degrees from the seed.
                if (next < 0 || faces[size_t(next)].chart >= 0 ||
                    glm::dot(faces[size_t(next)].normal, axis) < 0.55f)
                    continue;
                faces[size_t(next)].chart = id;
                chart.faces.push_back(next);
            }
        }
        axis = normalise(sum);
        // Turned so that its box is smallest.
        Vec3 x = normalise(glm::cross(std::abs(axis.y) < 0.9f ? Vec3(0, 1, 0) : Vec3(1, 0, 0), axis));
        Vec3 y = glm::cross(axis, x);
        float best = kInfinity;
        for (int turn = 0; turn < 16; ++turn) {
            // Steps of 5.625 degrees up to 84.375. A quarter turn more would give the same box
            // with its sides swapped.
            double a = turn * (3.14159265358979323846 / 32);
            float c = static_cast<float>(exact::cos(a)), s = static_cast<float>(exact::sin(a));
            Vec3 u = x * c + y * s, v = y * c - x * s;
            Vec2 low{kInfinity}, high{-kInfinity};
            for (int f : chart.faces)
                for (uint32_t p : faces[size_t(f)].points) {
                    Vec2 q{glm::dot(points[p], u), glm::dot(points[p], v)};
                    low = glm::min(low, q), high = glm::max(high, q);
                }
            Vec2 size = high - low;
            // A later turn must be smaller by more than a thousandth, so that rounding doesn't
            // decide between equal boxes.
            if (size.x * size.y >= best * 0.999f) continue;
            best = size.x * size.y;
            bool lie = size.x >= size.y;  // long sides along the rows
            chart.u = lie ? u : v;
            // A quarter turn, not a swap, so the chart isn't mirrored. Along -u the points run
            // from -high.x to -low.x, which is why the new low takes -high.x.
            chart.v = lie ? v : -u;
            chart.low = lie ? low : Vec2(low.y, -high.x);
            chart.size = lie ? size : Vec2(size.y, size.x);
        }
        charts.push_back(std::move(chart));
    }
    return charts;
}

// Lays rectangles from the bottom up along a skyline; false when they don't fit.
bool pack(const std::vector<Flat>& charts, const std::vector<int>& order, float texels, int side,
          std::vector<IVec2>& corners) {
    struct Step {
        int x, y, width;
    };
    // The steps run from left to right without gaps over the whole width; y is the first free row
    // above each.
    std::vector<Step> line{{0, 0, side}};
    for (int id : order) {
        const Flat& c = charts[size_t(id)];
        // A chart 10.2 texels wide takes 11 + 1 + 4 = 16. lay_out gives the chart's size by the
        // same sum, so the two must change together.
        int w = static_cast<int>(std::ceil(c.size.x * texels * c.detail)) + 1 + 2 * kMargin;
        int h = static_cast<int>(std::ceil(c.size.y * texels * c.detail)) + 1 + 2 * kMargin;
        int best_y = side + 1, best_waste = 0;
        size_t best = line.size();
        for (size_t i = 0; i < line.size(); ++i) {
            int x = line[i].x, y = 0, waste = 0;
            if (x + w > side) break;
            for (size_t k = i; k < line.size() && line[k].x < x + w; ++k) y = std::max(y, line[k].y);
            if (y + h > side || y > best_y) continue;
            // Counts the texels shut in below, which decides between places of equal height. With
            // w = 6 over a step 4 wide at y = 5 and one from x = 4 at y = 3, y is 5 and the waste
            // is 2 * 2 = 4.
            for (size_t k = i; k < line.size() && line[k].x < x + w; ++k)
                waste += (y - line[k].y) * (std::min(line[k].x + line[k].width, x + w) - line[k].x);
            if (y < best_y || waste < best_waste) best_y = y, best_waste = waste, best = i;
        }
        if (best == line.size()) return false;
        int x = line[best].x;
        corners[size_t(id)] = {x, best_y};
        Step top{x, best_y + h, w};
        size_t end = best;
        while (end < line.size() && line[end].x + line[end].width <= x + w) ++end;
        // A step that is only partly covered loses its left end; those wholly covered are erased
        // below and the new top takes their place.
        if (end < line.size() && line[end].x < x + w) {
            int over = x + w - line[end].x;
            line[end].x += over, line[end].width -= over;
        }
        line.erase(line.begin() + std::ptrdiff_t(best), line.begin() + std::ptrdiff_t(end));
        line.insert(line.begin() + std::ptrdiff_t(best), top);
    }
    return true;
}

void fill(Sheet& sheet, const std::vector<SheetFace>& faces) {
    int side = sheet.side;
    sheet.face_at.assign(size_t(side) * size_t(side), -1);
    auto at = [&](int x, int y) -> int& { return sheet.face_at[size_t(y) * size_t(side) + size_t(x)]; };
    for (size_t i = 0; i < faces.size(); ++i) {
        const SheetFace& f = faces[i];
        Vec2 low = glm::min(glm::min(f.uv[0], f.uv[1]), f.uv[2]),
             high = glm::max(glm::max(f.uv[0], f.uv[1]), f.uv[2]);
        for (int y = std::max(0, floor_i(low.y)); y <= std::min(side - 1, floor_i(high.y)); ++y)
            for (int x = std::max(0, floor_i(low.x)); x <= std::min(side - 1, floor_i(high.x)); ++x) {
                Vec3 w = Sheet::weights(f, Vec2(x, y) + 0.5f);
                // Tested at the texel's centre. The small tolerance lets a centre on a shared edge
                // count for both faces, and the later face keeps it.
                if (std::min({w.x, w.y, w.z}) >= -1e-4f) at(x, y) = static_cast<int>(i);
            }
    }
    // The rim grows outward, so that smoothed and smaller images don't take up the background.
    for (int pass = 0; pass < kMargin + 1; ++pass) {
        // Read from a copy, so that a pass grows the rim by one texel only; otherwise faces set
        // earlier in the scan would run on along it.
        std::vector<int> before = sheet.face_at;
        auto old = [&](int x, int y) {
            return x < 0 || y < 0 || x >= side || y >= side ? -1
                                                            : before[size_t(y) * size_t(side) + size_t(x)];
        };
        for (int y = 0; y < side; ++y)
            for (int x = 0; x < side; ++x) {
                if (old(x, y) >= 0) continue;
                for (auto [dx, dy] :
                     {std::pair{-1, 0}, {1, 0}, {0, -1}, {0, 1}, {-1, -1}, {1, 1}, {-1, 1}, {1, -1}})
                    if (int f = old(x + dx, y + dy); f >= 0) {
                        at(x, y) = f;
                        break;
                    }
            }
    }
}

}  // namespace

// Solves for the weights of the three corners; they add up to 1 and one turns negative outside the
// face. Dividing by the signed determinant makes either winding work. A face with hardly any area
// gives -1 throughout, which fill's test rejects.
Vec3 Sheet::weights(const SheetFace& face, Vec2 p) {
    Vec2 a = face.uv[1] - face.uv[0], b = face.uv[2] - face.uv[0], d = p - face.uv[0];
    float det = a.x * b.y - a.y * b.x;
    if (std::abs(det) < 1e-9f) return {-1, -1, -1};
    float s = (d.x * b.y - d.y * b.x) / det, t = (a.x * d.y - a.y * d.x) / det;
    return {1 - s - t, s, t};
}

Sheet lay_out(const std::vector<Vec3>& points, std::vector<SheetFace>& faces, int side) {
    std::vector<Flat> charts = cut_charts(points, faces);
    std::vector<int> order(charts.size());
    std::iota(order.begin(), order.end(), 0);
    // Tallest first, measured with detail as pack sees it, since the skyline wastes less when low
    // charts come last.
    std::stable_sort(order.begin(), order.end(), [&](int a, int b) {
        const Flat &s = charts[size_t(a)], &t = charts[size_t(b)];
        return s.size.y * s.detail > t.size.y * t.detail;
    });
    float area = 1e-9f, longest = 1e-6f;
    for (const Flat& c : charts) {
        area += c.size.x * c.size.y * c.detail * c.detail;
        longest = std::max(longest, c.size.x * c.detail);
    }
    std::vector<IVec2> corners(charts.size());
    // Starts from the upper bound: the scale at which the areas alone would fill the sheet, or at
    // which the longest chart just fits a row. With side 256, area 4 and longest 2.5 these are 128
    // and 100, so 100 is tried first, then 98.
    float most =
              std::min(std::sqrt(float(side) * float(side) / area), float(side - 2 * kMargin - 2) / longest),
          texels = most;
    while (!pack(charts, order, texels, side, corners)) texels *= 0.98f;

    Sheet sheet;
    sheet.side = side;
    sheet.texels = texels;
    for (size_t i = 0; i < charts.size(); ++i) {
        const Flat& c = charts[i];
        float k = texels * c.detail;
        // Unit directions divided by texels per metre give the step on the surface for one texel.
        sheet.charts.push_back(
            {c.u / k, c.v / k, corners[i], IVec2(glm::ceil(c.size * k)) + 1 + 2 * kMargin});
        for (int f : c.faces)
            for (size_t p = 0; p < 3; ++p) {
                Vec3 at = points[faces[size_t(f)].points[p]];
                // The chart's lowest point lands on the centre of the first texel inside the
                // margin: with its corner at 10 that is 12.5.
                faces[size_t(f)].uv[p] = (Vec2(glm::dot(at, c.u), glm::dot(at, c.v)) - c.low) * k +
                                         Vec2(corners[i]) + float(kMargin) + 0.5f;
            }
    }
    fill(sheet, faces);
    return sheet;
}

}  // namespace standin
