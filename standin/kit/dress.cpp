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
    std::array<Image, 3> paint(const Sheet& sheet);
    Model build(std::string name, std::array<Image, 3> images, int side) const;
};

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
    std::map<std::string, int> nodes;
    std::vector<RayTree::Triangle> triangles;
    for (const Face& f : faces) {
        int node = nodes.emplace(parts[size_t(f.part)].node, static_cast<int>(nodes.size())).first->second;
        triangles.push_back({points[f.points[0]], points[f.points[1]], points[f.points[2]], node});
    }
    RayTree tree(triangles);
    std::vector<Vec3> directions = cosine_directions(32);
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
            int steps = std::clamp(static_cast<int>(glm::distance(a, b) / 4e-3f), 3, 60);
            for (int k = 0; k < steps * 3 && !seen[i]; ++k) {
                float v = std::array{0.1f, 0.4f, 0.8f}[size_t(k % 3)];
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
        if (users.size() != 2) continue;
        Face &f = faces[size_t(users[0].first)], &g = faces[size_t(users[1].first)];
        body[size_t(root(users[0].first))] = root(users[1].first);
        float turn = glm::dot(f.normal, g.normal);
        if (turn >= hard && f.finish == g.finish) {
            f.across[size_t(users[0].second)] = users[1].first;
            g.across[size_t(users[1].second)] = users[0].first;
        }
        if (turn > 0.94f) continue;
        Vec3 a = points[ends.first], b = points[ends.second];
        Vec3 other = points[g.points[size_t((users[1].second + 2) % 3)]];
        bool outer = glm::dot(f.normal, other - a) < 0;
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
    auto weight = [&](const Face& f, uint32_t point) {
        size_t k = f.points[1] == point ? 1 : f.points[2] == point ? 2 : 0;
        Vec3 a = normalise(points[f.points[(k + 1) % 3]] - points[point]),
             b = normalise(points[f.points[(k + 2) % 3]] - points[point]);
        return f.area * float(exact::acos(std::clamp(double(glm::dot(a, b)), -1.0, 1.0)));
    };
    for (Face& f : faces)
        for (size_t k = 0; k < 3; ++k) {
            Vec3 sum{0};
            for (uint32_t i : round[f.points[k]])
                if (glm::dot(faces[i].normal, f.normal) >= hard)
                    sum += faces[i].normal * weight(faces[i], f.points[k]);
            f.normals[k] = normalise(sum);
        }
}

void Work::sort_edges() {
    Aabb box;
    for (Vec3 p : points) box.add(p);
    float reach = std::max(set.bevel, set.wear_width);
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
                    if (distance_to_segment(middle, e.a, e.b) > reach + cell * 0.87f) continue;
                    const auto at = uint32_t((z * cells.y + y) * cells.x + x);
                    found.emplace_back(at, uint32_t(i));
                    ++edge_from[at + 2];
                }
    }
    std::partial_sum(edge_from.begin(), edge_from.end(), edge_from.begin());
    edge_cells.resize(found.size());
    for (const auto& [at, edge] : found) edge_cells[edge_from[at + 1]++] = edge;
}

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
            float near = (1 - d / set.wear_width) * e.bend;
            (e.outer ? spot.edge : spot.groove) = std::max(e.outer ? spot.edge : spot.groove, near);
        }
        if (e.hard && d < set.bevel) bend += (d1 > d2 ? e.n2 : e.n1) * (1 - d / set.bevel);
    }
    shape = normalise(shape + bend);
    return bend != Vec3(0);
}

std::array<Image, 3> Work::paint(const Sheet& sheet) {
    int side = sheet.side;
    size_t count = size_t(side) * size_t(side);
    std::vector<RayTree::Triangle> triangles;
    for (const Face& f : faces)
        triangles.push_back({points[f.points[0]], points[f.points[1]], points[f.points[2]], 0});
    RayTree tree(std::move(triangles));

    // Light is gathered at every fourth texel, on large sheets at fewer, and blended within a chart.
    constexpr int kRays = 40;
    const int kStep = std::max(4, side / 256), coarse = side / kStep + 2;
    std::vector<float> open(size_t(coarse) * size_t(coarse), -1);
    std::vector<Vec3> directions = cosine_directions(kRays);
    auto place = [&](const Face& f, Vec2 texel) {
        Vec3 w = Sheet::weights(f, texel);
        return points[f.points[0]] * w.x + points[f.points[1]] * w.y + points[f.points[2]] * w.z;
    };
    auto look = [&](const Face& f, Vec3 p, uint32_t seed) {
        Mat3 basis = basis_about(f.normal);
        int free = 0;
        Vec2 spin{unit(seed) * 2 - 1, unit(seed * 0x9e3779b1u) * 2 - 1};
        spin = spin == Vec2(0) ? Vec2(1, 0) : normalise(spin);
        for (int i = 0; i < kRays; ++i) {
            Vec3 d = directions[size_t(i)];
            d = {d.x * spin.x - d.y * spin.y, d.x * spin.y + d.y * spin.x, d.z};
            // Rays of many lengths: near walls darken more than far ones.
            float share = (static_cast<float>(i) + 0.5f) / kRays;
            free += !tree.blocked(p + f.normal * 1e-4f, basis * d, set.shade_reach * share * share + 0.0015f);
        }
        return static_cast<float>(free) / kRays;
    };
    Jobs::each(size_t(coarse), [&](size_t row) {
        for (int x = 0; x < coarse; ++x) {
            int tx = x * kStep, ty = static_cast<int>(row) * kStep;
            if (tx >= side || ty >= side) continue;
            int face = sheet.face_at[size_t(ty) * size_t(side) + size_t(tx)];
            if (face < 0) continue;
            const Face& f = faces[size_t(face)];
            open[row * size_t(coarse) + size_t(x)] =
                look(f, place(f, Vec2(tx, ty) + 0.5f), cell_bits(tx, ty, 7));
        }
    });
    auto light = [&](int x, int y, const Face& f) {
        float sum = 0, whole = 0;
        for (int k = 0; k < 4; ++k) {
            int cx = x / kStep + (k & 1), cy = y / kStep + (k >> 1), tx = cx * kStep, ty = cy * kStep;
            if (tx >= side || ty >= side) continue;
            int other = sheet.face_at[size_t(ty) * size_t(side) + size_t(tx)];
            if (other < 0 || faces[size_t(other)].chart != f.chart) continue;
            float wx = 1 - std::abs(float(tx - x)) / float(kStep),
                  wy = 1 - std::abs(float(ty - y)) / float(kStep);
            float w = wx * wy + 1e-3f;
            sum += open[size_t(cy) * size_t(coarse) + size_t(cx)] * w, whole += w;
        }
        return whole > 0 ? sum / whole : -1.0f;
    };
    // Small charts lie between those texels: each is looked at once in every square that it touches.
    std::vector<std::vector<std::pair<int, float>>> small(open.size());
    Jobs::each(size_t(coarse), [&](size_t row) {
        for (int y = int(row) * kStep; y < std::min(side, (int(row) + 1) * kStep); ++y)
            for (int x = 0; x < side; ++x) {
                const int face = sheet.face_at[size_t(y) * size_t(side) + size_t(x)];
                if (face < 0) continue;
                const Face& f = faces[size_t(face)];
                auto& known = small[row * size_t(coarse) + size_t(x / kStep)];
                if (std::ranges::find(known, f.chart, &std::pair<int, float>::first) != known.end()) continue;
                const float there = light(x, y, f);
                known.emplace_back(f.chart,
                                   there < 0 ? look(f, place(f, Vec2(x, y) + 0.5f), cell_bits(x, y, 3)) : -1);
            }
    });

    std::vector<Paint> paints(count);
    std::vector<Vec3> shapes(count);
    std::vector<float> shade(count, 1);
    Jobs::each(size_t(side), [&](size_t row) {
        for (int x = 0; x < side; ++x) {
            size_t i = row * size_t(side) + size_t(x);
            if (sheet.face_at[i] < 0) continue;
            const Face& f = faces[size_t(sheet.face_at[i])];
            Vec2 texel = Vec2(x, row) + 0.5f;
            Vec3 w = glm::clamp(Sheet::weights(f, texel), -0.5f, 1.5f);
            Spot spot;
            spot.position = place(f, texel);
            Vec3 shape = normalise(f.normals[0] * w.x + f.normals[1] * w.y + f.normals[2] * w.z);
            bool bent = nearby_edges(spot.position, f, spot, shape);
            if (const Field& relief = parts[size_t(f.part)].relief; relief && !bent) {
                Vec3 fine = slope(relief, spot.position / set.scale, 0.0005f / set.scale);
                if (glm::dot(fine, f.normal) > 0.2f) shape = fine;
            }
            spot.normal = shape;
            spot.open = light(x, static_cast<int>(row), f);
            if (spot.open < 0)
                for (const auto& [chart, there] :
                     small[row / size_t(kStep) * size_t(coarse) + size_t(x / kStep)])
                    if (chart == f.chart) spot.open = there;
            spot.part = f.part;
            shapes[i] = shape;
            shade[i] = spot.open;
            paints[i] = finishes[size_t(f.finish) % finishes.size()](spot);
        }
    });

    std::array<Image, 3> images{Image(side, side), Image(side, side), Image(side, side)};
    static const std::vector<uint8_t> srgb = [] {
        std::vector<uint8_t> table(4097);
        for (int i = 0; i <= 4096; ++i) {
            double c = i / 4096.0;
            c = c <= 0.0031308 ? c * 12.92 : 1.055 * exact::pow(c, 1 / 2.4) - 0.055;
            table[size_t(i)] = static_cast<uint8_t>(c * 255 + 0.5);
        }
        return table;
    }();
    auto byte = [](float x) { return static_cast<uint8_t>(clamp01(x) * 255 + 0.5f); };
    auto colour_byte = [&](float x) { return srgb[static_cast<size_t>(clamp01(x) * 4096 + 0.5f)]; };
    Vec3 mean{0};
    size_t filled = 0;
    for (size_t i = 0; i < count; i += 7)
        if (sheet.face_at[i] >= 0) mean += paints[i].color, ++filled;
    mean = mean / static_cast<float>(std::max<size_t>(filled, 1));
    Jobs::each(size_t(side), [&](size_t row) {
        int y = static_cast<int>(row);
        for (int x = 0; x < side; ++x) {
            size_t i = row * size_t(side) + size_t(x);
            uint8_t *c = images[0].at(x, y), *n = images[1].at(x, y), *m = images[2].at(x, y);
            c[3] = n[3] = m[3] = 255;
            if (sheet.face_at[i] < 0) {
                for (int k = 0; k < 3; ++k) c[k] = colour_byte(mean[k]);
                n[0] = n[1] = 128, n[2] = 255;
                m[0] = 255, m[1] = 128, m[2] = 0;
                continue;
            }
            const Face& f = faces[size_t(sheet.face_at[i])];
            const Chart& chart = sheet.charts[size_t(f.chart)];
            const Paint& paint = paints[i];
            // Slope of the relief along the sheet, one-sided at the rim of a chart.
            auto height = [&](int dx, int dy, float& steps) {
                int nx = x + dx, ny = y + dy;
                if (nx < 0 || ny < 0 || nx >= side || ny >= side) return paint.height;
                size_t k = size_t(ny) * size_t(side) + size_t(nx);
                if (sheet.face_at[k] < 0 || faces[size_t(sheet.face_at[k])].chart != f.chart)
                    return paint.height;
                steps += 1;
                return paints[k].height;
            };
            float su = 0, sv = 0;
            float du = height(1, 0, su) - height(-1, 0, su), dv = height(0, 1, sv) - height(0, -1, sv);
            Vec3 slope = chart.u * (su > 0 ? du / su / glm::dot(chart.u, chart.u) : 0) +
                         chart.v * (sv > 0 ? dv / sv / glm::dot(chart.v, chart.v) : 0);
            Vec3 shape = normalise(shapes[i] - slope);
            // Against the normal and tangent that the mesh will have here.
            Vec3 w = glm::clamp(Sheet::weights(f, Vec2(x, y) + 0.5f), -0.5f, 1.5f);
            Vec3 up = normalise(f.normals[0] * w.x + f.normals[1] * w.y + f.normals[2] * w.z);
            Vec3 right = normalise(chart.u - up * glm::dot(up, chart.u)), back = glm::cross(right, up);
            Vec3 local{glm::dot(shape, right), glm::dot(shape, back), std::max(glm::dot(shape, up), 0.05f)};
            local = normalise(local);
            for (int k = 0; k < 3; ++k) {
                c[k] = colour_byte(paint.color[k]);
                n[k] = byte(local[k] * 0.5f + 0.5f);
            }
            m[0] = byte(shade[i]), m[1] = byte(paint.roughness), m[2] = byte(paint.metallic);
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
        if (std::find(nodes.begin(), nodes.end(), part.node) != nodes.end()) continue;
        nodes.push_back(part.node);
        Vec3 origin = part.origin * set.scale;
        Surface surface;
        surface.material = material;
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
    std::vector<SheetFace> flat(work.faces.begin(), work.faces.end());
    Sheet sheet = lay_out(work.points, flat, settings.image);
    for (size_t i = 0; i < flat.size(); ++i) static_cast<SheetFace&>(work.faces[i]) = flat[i];
    work.charts = sheet.charts;
    std::array<Image, 3> images = work.paint(sheet);
    return work.build(std::move(name), std::move(images), settings.image);
}

}  // namespace standin
