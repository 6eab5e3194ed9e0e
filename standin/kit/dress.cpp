/*
 * Turns solid parts and their finishes into one textured model. The steps share one Work: its
 * points and faces are gathered, joined into bodies with their visible edges, and smoothed.
 * lay_out then gives the faces places on a sheet, the finishes are asked for each covered texel,
 * and the answers become three images that go with one mesh per node. The order is fixed: faces
 * are named by index, so hidden ones must go before connect, and painting needs the normals, the
 * edge grid and the layout.
 */
#include "standin/kit/dress.h"

#include <algorithm>
#include <map>
#include <numeric>

#include "engine/base/exact.h"
#include "engine/base/jobs.h"
#include "standin/kit/grain.h"
#include "standin/kit/rays.h"
#include "standin/kit/sheet.h"

namespace standin {
namespace {

struct Face : SheetFace {
    int part = 0, finish = 0;
    int body = 0;                 // faces that hang together
    std::array<Vec3, 3> normals;  // smoothed, of its corners
};

// An edge that is seen: light breaks on it, paint wears off it.
struct Edge {
    Vec3 a, b, n1, n2;
    int body;
    float bend;  // 0 flat to 1 square and more
    bool outer, hard;
};

struct Work {
    DressSettings set;
    const std::vector<Part>& parts;
    const std::vector<Finish>& finishes;
    std::vector<Vec3> points;
    std::vector<Face> faces;
    std::vector<Edge> edges;
    // Which edges pass near, cell by cell: those of a cell begin at its number in edge_from.
    std::vector<uint32_t> edge_from, edge_cells;
    IVec3 cells{0};
    Vec3 cells_from{0};
    float cell = 0;
    std::vector<Chart> charts;

    Work(const DressSettings& set, const std::vector<Part>& parts, const std::vector<Finish>& finishes)
        : set(set), parts(parts), finishes(finishes) {}
    void gather();
    void drop_hidden();
    void connect();
    void smooth();
    void sort_edges();
    bool nearby_edges(Vec3 p, const Face& face, Spot& spot, Vec3& shape) const;
    Vec3 place(const Face& face, Vec2 texel) const {
        const Vec3 w = Sheet::weights(face, texel);
        return points[face.points[0]] * w.x + points[face.points[1]] * w.y + points[face.points[2]] * w.z;
    }
    struct Painted;
    Painted paint(const Sheet& sheet) const;
    std::array<Image, 3> images(const Sheet& sheet, const Painted& painted) const;
    Model build(std::string name, std::array<Image, 3> images, int side) const;
};

struct Work::Painted {  // by texel
    std::vector<Paint> paints;
    std::vector<Vec3> shapes;  // normals, without the relief that the paint adds
    std::vector<float> open;
};

// Each solid's points are appended, so its face indices are shifted by first. Points are never
// shared between parts, and connect therefore joins faces within one part only.
void Work::gather() {
    for (size_t i = 0; i < parts.size(); ++i) {
        const Solid& s = parts[i].solid;
        uint32_t first = static_cast<uint32_t>(points.size());
        for (Vec3 p : s.points) points.push_back(p * set.scale);
        for (const Solid::Face& f : s.faces) {
            Face face;
            face.points = {f.a + first, f.b + first, f.c + first};
            Vec3 n = glm::cross(points[face.points[1]] - points[face.points[0]],
                                points[face.points[2]] - points[face.points[0]]);
            face.area = glm::length(n) / 2;
            if (face.area < 1e-12f) continue;
            face.normal = n / (face.area * 2);
            // The relief is read in the solid's own units, hence the unscaled corners; the step
            // divided by the scale comes to 0.001 in the finished model.
            if (parts[i].relief)  // simplifying leaves slivers that look anywhere
                face.normal = slope(parts[i].relief, (s.points[f.a] + s.points[f.b] + s.points[f.c]) / 3.0f,
                                    0.001f / set.scale);
            face.part = static_cast<int>(i);
            face.finish = f.finish;
            face.detail = parts[i].detail;
            faces.push_back(face);
        }
    }
}

// What lies inside another solid of the same node is never seen.
void Work::drop_hidden() {
    // A face stays as soon as one ray from some place on it gets away. Each triangle carries the
    // number of its node, and each ray that of its face.
    std::map<std::string, int> nodes;
    std::vector<RayTree::Triangle> triangles;
    for (const Face& f : faces) {
        int node = nodes.emplace(parts[size_t(f.part)].node, static_cast<int>(nodes.size())).first->second;
        triangles.push_back({points[f.points[0]], points[f.points[1]], points[f.points[2]], node});
    }
    RayTree tree(triangles);
    std::vector<Vec3> directions = cosine_directions(32);
    // char and not bool: vector<bool> packs neighbours into one byte, and batches that run at the
    // same time would overwrite each other's answers.
    std::vector<char> seen(faces.size());
    Jobs::each((faces.size() + 255) / 256, [&](size_t batch) {
        for (size_t i = batch * 256; i < std::min(faces.size(), batch * 256 + 256); ++i) {
            const Face& f = faces[i];
            Mat3 basis = basis_about(f.normal);
            int node = nodes.at(parts[size_t(f.part)].node);
            Vec3 a = points[f.points[0]], b = points[f.points[1]], c = points[f.points[2]];
            // A long face may show in one short stretch only: looked at all along its longest side.
            if (glm::distance(b, c) > glm::distance(a, b)) std::swap(a, c);
            if (glm::distance(a, c) > glm::distance(a, b)) std::swap(b, c);
            // One step for each 4e-3 of length: a side of 0.05 gives 12, so 36 places in three
            // rows. Tiny faces still get 3 steps and long ones stop at 60.
            int steps = std::clamp(static_cast<int>(glm::distance(a, b) / 4e-3f), 3, 60);
            for (int k = 0; k < steps * 3 && !seen[i]; ++k) {
                float v = std::array{0.1f, 0.4f, 0.8f}[size_t(k % 3)];
                // The factor 1 - v keeps the place inside the triangle. With 3 steps, k = 4 gives
                // v = 0.4 and u = 0.5 * 0.6 = 0.3, so the corner weights are 0.3, 0.3 and 0.4.
                float u = (static_cast<float>(k / 3) + 0.5f) / static_cast<float>(steps) * (1 - v);
                Vec3 from = a * (1 - u - v) + b * u + c * v + f.normal * 2e-5f;
                for (size_t d = 0; d < directions.size() && !seen[i]; ++d)
                    seen[i] = !tree.blocked(from, basis * directions[d], 10, node);
            }
        }
    });
    std::vector<Face> kept;
    for (size_t i = 0; i < faces.size(); ++i)
        if (seen[i]) kept.push_back(faces[i]);
    faces = std::move(kept);
}

void Work::connect() {
    std::map<std::pair<uint32_t, uint32_t>, std::vector<std::pair<int, int>>> sides;
    for (size_t i = 0; i < faces.size(); ++i)
        for (size_t k = 0; k < 3; ++k) {
            uint32_t a = faces[i].points[k], b = faces[i].points[(k + 1) % 3];
            sides[std::minmax(a, b)].push_back({static_cast<int>(i), static_cast<int>(k)});
        }
    std::vector<int> body(faces.size());
    std::iota(body.begin(), body.end(), 0);
    auto root = [&](int i) {
        while (body[size_t(i)] != i) i = body[size_t(i)] = body[size_t(body[size_t(i)])];
        return i;
    };
    float hard = static_cast<float>(exact::cos(radians(set.crease)));
    for (const auto& [ends, users] : sides) {
        // An open edge, or one with more than two faces, joins nothing and is not kept as an Edge.
        if (users.size() != 2) continue;
        Face &f = faces[size_t(users[0].first)], &g = faces[size_t(users[1].first)];
        // Bodies run on over sharp edges and changes of finish, whereas across is set only for a
        // turn within the crease and one finish on both sides.
        body[size_t(root(users[0].first))] = root(users[1].first);
        float turn = glm::dot(f.normal, g.normal);
        if (turn >= hard && f.finish == g.finish) {
            f.across[size_t(users[0].second)] = users[1].first;
            g.across[size_t(users[1].second)] = users[0].first;
        }
        if (turn > 0.94f) continue;
        Vec3 a = points[ends.first], b = points[ends.second];
        // The corner of g that is not on the edge. If it lies below the plane of f, the surface
        // falls away and the edge is outer; above it, the two faces form a groove.
        Vec3 other = points[g.points[size_t((users[1].second + 2) % 3)]];
        bool outer = glm::dot(f.normal, other - a) < 0;
        // body holds a face index for now, as roots still move while edges are joined; the last
        // loop replaces it. A square corner has turn 0 and 1.2 is cut to a bend of 1; at 60
        // degrees it is 0.5 * 1.2 = 0.6.
        edges.push_back(
            {a, b, f.normal, g.normal, users[0].first, clamp01((1 - turn) * 1.2f), outer, turn < hard});
    }
    for (size_t i = 0; i < faces.size(); ++i) faces[i].body = root(static_cast<int>(i));
    for (Edge& e : edges) e.body = root(e.body);
}

// Large faces weigh more, so that flat sides stay flat and the bevels carry the turn; by their angle at the point, so
// that it does not matter which way a square was cut in two.
void Work::smooth() {
    std::vector<std::vector<uint32_t>> round(points.size());
    for (size_t i = 0; i < faces.size(); ++i)
        for (uint32_t p : faces[i].points) round[p].push_back(static_cast<uint32_t>(i));
    float hard = static_cast<float>(exact::cos(radians(set.crease)));
    // In a square of area 1 cut in two, a corner off the diagonal gets 0.5 * 90 degrees, one on it
    // 0.5 * 45 twice: the same weight. Rounding can push the dot product past 1, where acos has no
    // answer, hence the clamp.
    auto weight = [&](const Face& f, uint32_t point) {
        size_t k = f.points[1] == point ? 1 : f.points[2] == point ? 2 : 0;
        Vec3 a = normalise(points[f.points[(k + 1) % 3]] - points[point]),
             b = normalise(points[f.points[(k + 2) % 3]] - points[point]);
        return f.area * float(exact::acos(std::clamp(double(glm::dot(a, b)), -1.0, 1.0)));
    };
    for (Face& f : faces)
        for (size_t k = 0; k < 3; ++k) {
            // The crease is measured against f, so faces that meet at a point can get different
            // normals there, and a sharp edge stays sharp.
            Vec3 sum{0};
            for (uint32_t i : round[f.points[k]])
                if (glm::dot(faces[i].normal, f.normal) >= hard)
                    sum += faces[i].normal * weight(faces[i], f.points[k]);
            f.normals[k] = normalise(sum);
        }
}

// Sorts the edges into a grid, so that nearby_edges has to look at one cell only: an edge is
// entered in each cell that has a place within reach of it.
void Work::sort_edges() {
    Aabb box;
    for (Vec3 p : points) box.add(p);
    float reach = std::max(set.bevel, set.wear_width);
    // The lower bound, a 240th of the diagonal, limits the number of cells when bevel and wear are
    // narrow.
    cell = std::max(reach, glm::length(box.size()) / 240);
    cells_from = box.min - reach;
    cells = IVec3((box.size() + 2 * reach) / cell) + 1;
    edge_from.assign(size_t(cells.x) * size_t(cells.y) * size_t(cells.z) + 2, 0);
    std::vector<std::pair<uint32_t, uint32_t>> found;  // cell and edge
    for (size_t i = 0; i < edges.size(); ++i) {
        const Edge& e = edges[i];
        IVec3 low((glm::min(e.a, e.b) - reach - cells_from) / cell),
            high((glm::max(e.a, e.b) + reach - cells_from) / cell);
        low = glm::max(low, IVec3(0)), high = glm::min(high, cells - 1);
        for (int z = low.z; z <= high.z; ++z)
            for (int y = low.y; y <= high.y; ++y)
                for (int x = low.x; x <= high.x; ++x) {
                    Vec3 middle = cells_from + (Vec3(x, y, z) + 0.5f) * cell;
                    // 0.87 is just over half the diagonal of a unit cube, so no cell with a place
                    // in reach is missed.
                    if (distance_to_segment(middle, e.a, e.b) > reach + cell * 0.87f) continue;
                    const auto at = uint32_t((z * cells.y + y) * cells.x + x);
                    found.emplace_back(at, uint32_t(i));
                    ++edge_from[at + 2];
                }
    }
    // Counts were stored two entries late, so after the sum entry at + 1 tells where a cell
    // begins, and filling moves it to where the cell ends. Cells with 2 and 3 edges: 0 0 2 3
    // becomes 0 0 2 5, then 0 2 5 5, and cell 1 runs from 2 to 5.
    std::partial_sum(edge_from.begin(), edge_from.end(), edge_from.begin());
    edge_cells.resize(found.size());
    for (const auto& [at, edge] : found) edge_cells[edge_from[at + 1]++] = edge;
}

// Reports wear through spot and leans shape over hard edges. True means that shape was bent, and
// paint then leaves the relief out. Outside the grid nothing changes.
bool Work::nearby_edges(Vec3 p, const Face& face, Spot& spot, Vec3& shape) const {
    IVec3 at((p - cells_from) / cell);
    if (glm::any(glm::lessThan(at, IVec3(0))) || glm::any(glm::greaterThanEqual(at, cells))) return false;
    Vec3 bend{0};
    const auto here = size_t((at.z * cells.y + at.y) * cells.x + at.x);
    for (uint32_t k = edge_from[here]; k < edge_from[here + 1]; ++k) {
        const Edge& e = edges[edge_cells[k]];
        if (e.body != face.body) continue;
        float d1 = glm::dot(e.n1, face.normal), d2 = glm::dot(e.n2, face.normal);
        if (std::max(d1, d2) < 0.8f) continue;  // the far side of a thin plate
        float d = distance_to_segment(p, e.a, e.b);
        if (d < set.wear_width) {
            // Wear falls evenly from the bend at the edge to 0 at wear_width: halfway out from a
            // bend of 0.6 it is 0.3. The strongest edge counts; they do not add up.
            float near = (1 - d / set.wear_width) * e.bend;
            (e.outer ? spot.edge : spot.groove) = std::max(e.outer ? spot.edge : spot.groove, near);
        }
        // The shape leans towards the normal of the face across the edge. At the edge itself the
        // share is 1, so two flat faces arrive at the same mean direction and the light runs round
        // without a seam.
        if (e.hard && d < set.bevel) bend += (d1 > d2 ? e.n2 : e.n1) * (1 - d / set.bevel);
    }
    shape = normalise(shape + bend);
    return bend != Vec3(0);
}

// How open each place of a sheet is: 1 in the open, 0 in a closed corner. Rays are sent out at every fourth texel, on
// large sheets at fewer, and what they tell is blended within a chart.
class Openness {
public:
    Openness(const Work& work, const Sheet& sheet);
    float at(int x, int y) const;

private:
    const Face& face_at(int x, int y) const {
        return work_.faces[size_t(sheet_.face_at[size_t(y) * size_t(sheet_.side) + size_t(x)])];
    }
    bool has_face(int x, int y) const {
        return sheet_.face_at[size_t(y) * size_t(sheet_.side) + size_t(x)] >= 0;
    }
    float look(const Face& face, Vec2 texel, uint32_t seed) const;
    float blended(int x, int y, const Face& face) const;  // below 0: no ray began on its chart
    void look_at_small_charts();

    static constexpr int kRays = 40;
    const Work& work_;
    const Sheet& sheet_;
    // Members are set up in the order of declaration: coarse_ needs step_, open_ needs coarse_,
    // and small_ takes its size from open_.
    const int step_, coarse_;  // texels between two that are looked at; how many of these stand in a row
    RayTree tree_;
    const std::vector<Vec3> directions_ = cosine_directions(kRays);
    std::vector<float> open_;
    std::vector<std::vector<std::pair<int, float>>> small_;  // by square: charts and how open they are in it
};

RayTree tree_of(const Work& work) {
    std::vector<RayTree::Triangle> triangles;
    for (const Face& f : work.faces)
        triangles.push_back(
            {work.points[f.points[0]], work.points[f.points[1]], work.points[f.points[2]], 0});
    return RayTree(std::move(triangles));
}

// A sheet of 1024 has step 4 and 258 places in a row: the last texel, 1023, lies in square 255,
// and blended asks for 256 too. Places off the sheet or without a face keep -1.
Openness::Openness(const Work& work, const Sheet& sheet)
    : work_(work),
      sheet_(sheet),
      step_(std::max(4, sheet.side / 256)),
      coarse_(sheet.side / step_ + 2),
      tree_(tree_of(work)),
      open_(size_t(coarse_) * size_t(coarse_), -1),
      small_(open_.size()) {
    Jobs::each(size_t(coarse_), [&](size_t row) {
        for (int x = 0; x < coarse_; ++x) {
            const int tx = x * step_, ty = int(row) * step_;
            if (tx >= sheet_.side || ty >= sheet_.side || !has_face(tx, ty)) continue;
            open_[row * size_t(coarse_) + size_t(x)] =
                look(face_at(tx, ty), Vec2(tx, ty) + 0.5f, cell_bits(tx, ty, 7));
        }
    });
    // Comes after the rays because it asks blended which charts they missed.
    look_at_small_charts();
}

float Openness::look(const Face& f, Vec2 texel, uint32_t seed) const {
    const Vec3 p = work_.place(f, texel);
    Mat3 basis = basis_about(f.normal);
    int free = 0;
    Vec2 spin{unit(seed) * 2 - 1, unit(seed * 0x9e3779b1u) * 2 - 1};
    // The ray pattern is turned about the normal by an amount that depends on the seed, so that it
    // does not repeat as visible bands. A zero vector cannot be normalised and gives way to a
    // fixed one.
    spin = spin == Vec2(0) ? Vec2(1, 0) : normalise(spin);
    for (int i = 0; i < kRays; ++i) {
        Vec3 d = directions_[size_t(i)];
        d = {d.x * spin.x - d.y * spin.y, d.x * spin.y + d.y * spin.x, d.z};
        // Rays of many lengths: near walls darken more than far ones.
        float share = (static_cast<float>(i) + 0.5f) / kRays;
        // share is squared, so half of the rays reach less than a quarter of shade_reach beyond
        // the fixed 0.0015. The start is lifted to clear the face itself.
        free +=
            !tree_.blocked(p + f.normal * 1e-4f, basis * d, work_.set.shade_reach * share * share + 0.0015f);
    }
    return static_cast<float>(free) / kRays;
}

float Openness::blended(int x, int y, const Face& f) const {
    float sum = 0, whole = 0;
    for (int k = 0; k < 4; ++k) {
        int cx = x / step_ + (k & 1), cy = y / step_ + (k >> 1), tx = cx * step_, ty = cy * step_;
        if (tx >= sheet_.side || ty >= sheet_.side) continue;
        if (!has_face(tx, ty) || face_at(tx, ty).chart != f.chart) continue;
        float wx = 1 - std::abs(float(tx - x)) / float(step_),
              wy = 1 - std::abs(float(ty - y)) / float(step_);
        // The small addition lets a place a full step away still count when it is the only one on
        // this chart; with a weight of 0 the chart would be taken for missed.
        float w = wx * wy + 1e-3f;
        sum += open_[size_t(cy) * size_t(coarse_) + size_t(cx)] * w, whole += w;
    }
    return whole > 0 ? sum / whole : -1.0f;
}

// They lie between the texels that were looked at: each is looked at once in every square that it touches.
void Openness::look_at_small_charts() {
    Jobs::each(size_t(coarse_), [&](size_t row) {
        for (int y = int(row) * step_; y < std::min(sheet_.side, (int(row) + 1) * step_); ++y)
            for (int x = 0; x < sheet_.side; ++x) {
                if (!has_face(x, y)) continue;
                const Face& f = face_at(x, y);
                auto& known = small_[row * size_t(coarse_) + size_t(x / step_)];
                if (std::ranges::find(known, f.chart, &std::pair<int, float>::first) != known.end()) continue;
                // The sign of blended depends only on the square and the chart, so a chart's first
                // texel decides for the whole square. -1 just notes that the chart is dealt with:
                // at asks blended first and never returns it from here.
                known.emplace_back(
                    f.chart, blended(x, y, f) < 0 ? look(f, Vec2(x, y) + 0.5f, cell_bits(x, y, 3)) : -1);
            }
    });
}

float Openness::at(int x, int y) const {
    const Face& f = face_at(x, y);
    if (const float open = blended(x, y, f); open >= 0) return open;
    for (const auto& [chart, open] : small_[size_t(y / step_) * size_t(coarse_) + size_t(x / step_)])
        if (chart == f.chart) return open;
    return -1;
}

Work::Painted Work::paint(const Sheet& sheet) const {
    const size_t side = size_t(sheet.side), count = side * side;
    const Openness openness(*this, sheet);
    Painted it{std::vector<Paint>(count), std::vector<Vec3>(count), std::vector<float>(count, 1)};
    Jobs::each(side, [&](size_t row) {
        for (size_t x = 0; x < side; ++x) {
            const size_t i = row * side + x;
            if (sheet.face_at[i] < 0) continue;
            const Face& f = faces[size_t(sheet.face_at[i])];
            Vec2 texel = Vec2(x, row) + 0.5f;
            // The centre of a texel can lie outside its triangle. In a sliver the weights then
            // grow large, and the clamp keeps the normal from swinging away.
            Vec3 w = glm::clamp(Sheet::weights(f, texel), -0.5f, 1.5f);
            Spot spot;
            spot.position = place(f, texel);
            Vec3 shape = normalise(f.normals[0] * w.x + f.normals[1] * w.y + f.normals[2] * w.z);
            bool bent = nearby_edges(spot.position, f, spot, shape);
            // The relief would overwrite the rounding, so it is used only where no edge bent the
            // shape. A slope that leans more than about 78 degrees from the face is ignored.
            if (const Field& relief = parts[size_t(f.part)].relief; relief && !bent) {
                Vec3 fine = slope(relief, spot.position / set.scale, 0.0005f / set.scale);
                if (glm::dot(fine, f.normal) > 0.2f) shape = fine;
            }
            spot.normal = shape;
            spot.open = openness.at(int(x), int(row));
            spot.part = f.part;
            it.shapes[i] = shape;
            it.open[i] = spot.open;
            // The finish reads spot, so it comes after everything that fills it. finishes must not
            // be empty; a number beyond its end wraps round, 5 of 3 being 2.
            it.paints[i] = finishes[size_t(f.finish) % finishes.size()](spot);
        }
    });
    return it;
}

uint8_t linear_byte(float x) { return static_cast<uint8_t>(clamp01(x) * 255 + 0.5f); }

// Linear light to an sRGB byte through a table that is built once, on first use, which saves a
// power for each texel. 0.5 looks up entry 2048 and gives 188.
uint8_t srgb_byte(float x) {
    static const std::vector<uint8_t> srgb = [] {
        std::vector<uint8_t> table(4097);
        for (int i = 0; i <= 4096; ++i) {
            double c = i / 4096.0;
            c = c <= 0.0031308 ? c * 12.92 : 1.055 * exact::pow(c, 1 / 2.4) - 0.055;
            table[size_t(i)] = static_cast<uint8_t>(c * 255 + 0.5);
        }
        return table;
    }();
    return srgb[static_cast<size_t>(clamp01(x) * 4096 + 0.5f)];
}

// Colour; normal; openness, roughness and metal.
std::array<Image, 3> Work::images(const Sheet& sheet, const Painted& painted) const {
    const int side = sheet.side;
    std::array<Image, 3> images{Image(side, side), Image(side, side), Image(side, side)};
    Vec3 mean{0};
    size_t filled = 0;
    // A sample of every seventh texel gives the mean colour. It fills the ground between charts,
    // so that filtering at a rim does not mix in a foreign colour.
    for (size_t i = 0; i < painted.paints.size(); i += 7)
        if (sheet.face_at[i] >= 0) mean += painted.paints[i].color, ++filled;
    mean = mean / static_cast<float>(std::max<size_t>(filled, 1));

    // Slope of the relief along the sheet, one-sided at the rim of a chart.
    auto relief = [&](int x, int y, const Face& f) {
        const float here = painted.paints[size_t(y) * size_t(side) + size_t(x)].height;
        // A neighbour off the sheet or on another chart returns the height here and is not
        // counted. Heights 1 and 3 on both sides make 2 over 2 steps, so 1 per texel; with one
        // neighbour the divisor is 1, and with none the slope is 0.
        auto height = [&](int dx, int dy, float& steps) {
            int nx = x + dx, ny = y + dy;
            if (nx < 0 || ny < 0 || nx >= side || ny >= side) return here;
            size_t k = size_t(ny) * size_t(side) + size_t(nx);
            if (sheet.face_at[k] < 0 || faces[size_t(sheet.face_at[k])].chart != f.chart) return here;
            steps += 1;
            return painted.paints[k].height;
        };
        const Chart& chart = sheet.charts[size_t(f.chart)];
        float su = 0, sv = 0;
        float du = height(1, 0, su) - height(-1, 0, su), dv = height(0, 1, sv) - height(0, -1, sv);
        return chart.u * (su > 0 ? du / su / glm::dot(chart.u, chart.u) : 0) +
               chart.v * (sv > 0 ? dv / sv / glm::dot(chart.v, chart.v) : 0);
    };
    // Against the normal and tangent that the mesh will have here.
    auto seen_from_mesh = [&](Vec3 shape, const Face& f, Vec2 texel) {
        Vec3 w = glm::clamp(Sheet::weights(f, texel), -0.5f, 1.5f);
        Vec3 up = normalise(f.normals[0] * w.x + f.normals[1] * w.y + f.normals[2] * w.z);
        const Vec3 along = sheet.charts[size_t(f.chart)].u;
        Vec3 right = normalise(along - up * glm::dot(up, along)), back = glm::cross(right, up);
        return normalise(
            Vec3(glm::dot(shape, right), glm::dot(shape, back), std::max(glm::dot(shape, up), 0.05f)));
    };
    Jobs::each(size_t(side), [&](size_t row) {
        int y = static_cast<int>(row);
        for (int x = 0; x < side; ++x) {
            size_t i = row * size_t(side) + size_t(x);
            uint8_t *c = images[0].at(x, y), *n = images[1].at(x, y), *m = images[2].at(x, y);
            c[3] = n[3] = m[3] = 255;
            if (sheet.face_at[i] < 0) {
                for (int k = 0; k < 3; ++k) c[k] = srgb_byte(mean[k]);
                n[0] = n[1] = 128, n[2] = 255;
                m[0] = 255, m[1] = 128, m[2] = 0;
                continue;
            }
            const Face& f = faces[size_t(sheet.face_at[i])];
            const Paint& paint = painted.paints[i];
            // Where the relief rises the normal leans back, so the slope is subtracted.
            const Vec3 shape = normalise(painted.shapes[i] - relief(x, y, f));
            const Vec3 local = seen_from_mesh(shape, f, Vec2(x, y) + 0.5f);
            for (int k = 0; k < 3; ++k) {
                c[k] = srgb_byte(paint.color[k]);
                n[k] = linear_byte(local[k] * 0.5f + 0.5f);
            }
            // build names these channels by number, 0, 1 and 2, so the order must match there.
            m[0] = linear_byte(painted.open[i]), m[1] = linear_byte(paint.roughness),
            m[2] = linear_byte(paint.metallic);
        }
    });
    return images;
}

Model Work::build(std::string name, std::array<Image, 3> images, int side) const {
    MaterialPtr material = std::make_shared<Material>();
    material->name = set.material;
    TexturePtr packed = make_texture(name + "_arm", std::move(images[2]), false);
    material->set("albedo_color", Color{});
    material->set("albedo_tex", make_texture(name + "_cor", std::move(images[0]), true));
    material->set("normal_tex", make_texture(name + "_nor", std::move(images[1]), false));
    material->set("normal_scale", set.normal_scale);
    material->set("metallic", 1);
    material->set("roughness", 1);
    material->set("ao_tex", packed);
    material->set("ao_channel", 0);
    material->set("roughness_tex", packed);
    material->set("roughness_channel", 1);
    material->set("metallic_tex", packed);
    material->set("metallic_channel", 2);

    Model model;
    model.name = name;
    std::vector<std::string> nodes;
    for (const Part& part : parts) {
        // All parts of a node are gathered at its first part, whose origin becomes the node's; the
        // origin of later parts is not read.
        if (std::find(nodes.begin(), nodes.end(), part.node) != nodes.end()) continue;
        nodes.push_back(part.node);
        Vec3 origin = part.origin * set.scale;
        Surface surface;
        surface.material = material;
        // Corners that agree in point, normal, sheet position and chart share a vertex. Normals
        // are rounded to 1/2000 and positions to 1/16 texel; the chart counts because the tangent
        // comes from it.
        std::map<std::array<int, 8>, uint32_t> known;
        for (const Face& f : faces) {
            if (parts[size_t(f.part)].node != part.node) continue;
            std::array<uint32_t, 3> corner;
            for (size_t k = 0; k < 3; ++k) {
                Vec3 n = f.normals[k];
                Vec2 uv = f.uv[k] / static_cast<float>(side);
                std::array<int, 8> key{static_cast<int>(f.points[k]),
                                       round_i(n.x * 2000),
                                       round_i(n.y * 2000),
                                       round_i(n.z * 2000),
                                       round_i(f.uv[k].x * 16),
                                       round_i(f.uv[k].y * 16),
                                       f.chart,
                                       0};
                auto [there, fresh] = known.emplace(key, static_cast<uint32_t>(surface.positions.size()));
                if (fresh) {
                    Vec3 u = charts[size_t(f.chart)].u;
                    surface.positions.push_back(points[f.points[k]] - origin);
                    surface.normals.push_back(n);
                    // u is made square to the normal as in images. The -1 turns cross(normal,
                    // tangent) round to the direction that is called back there.
                    surface.tangents.push_back(Vec4(normalise(u - n * glm::dot(n, u)), -1));
                    surface.uv.push_back(uv);
                }
                corner[k] = there->second;
            }
            surface.add_triangle(corner[0], corner[2], corner[1]);  // clockwise
        }
        ModelNode node;
        node.name = part.node;
        node.local.origin = origin;
        node.mesh = make_mesh(std::move(surface), part.node);
        model.nodes.push_back(std::move(node));
    }
    return model;
}

}  // namespace

Model dress(std::string name, std::vector<Part> parts, std::vector<Finish> finishes,
            const DressSettings& settings) {
    Work work(settings, parts, finishes);
    work.gather();
    if (settings.drop_hidden) work.drop_hidden();
    work.connect();
    work.smooth();
    work.sort_edges();
    // Plain copies of the SheetFace half go to lay_out and only that half is copied back, so part,
    // body and normals survive. Results are matched by index: flat must keep its order and length.
    std::vector<SheetFace> flat(work.faces.begin(), work.faces.end());
    Sheet sheet = lay_out(work.points, flat, settings.image);
    for (size_t i = 0; i < flat.size(); ++i) static_cast<SheetFace&>(work.faces[i]) = flat[i];
    work.charts = sheet.charts;
    std::array<Image, 3> images = work.images(sheet, work.paint(sheet));
    return work.build(std::move(name), std::move(images), settings.image);
}

}  // namespace standin
