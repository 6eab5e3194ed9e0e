// Sharp booleans by cutting each solid along the planes of the other.
#include <algorithm>
#include <array>
#include <map>
#include <memory>

#include "standin/kit/solid.h"

namespace standin {
namespace {

using Point = glm::dvec3;

// The normal has length 1, which polygons_of sees to, so side gives a true distance: above 0 in
// front, which is outward for a face of a solid, and below 0 behind.
struct Plane {
    Point normal;
    double offset = 0;
    double side(Point p) const { return glm::dot(normal, p) - offset; }
};

struct Polygon {
    std::vector<Point> points;
    Plane plane;
    int finish = 0;
    int source = 0;  // the face that it is a piece of
};

// How near a plane counts as on it, in a unit of which models measure some hundreds.
constexpr double kThick = 1e-5;

// A tree of planes that splits space. Each node takes the plane of one of its polygons, so it
// needs at least one, and gives the rest to a front and a back child. Where a child is missing,
// front means outside the solid and back means inside.
class Tree {
public:
    explicit Tree(std::vector<Polygon> polygons) {
        plane_ = polygons[polygons.size() / 2].plane;
        std::vector<Polygon> front, back;
        for (Polygon& p : polygons) {
            double low = 1e300, high = -1e300;
            for (Point q : p.points)
                low = std::min(low, plane_.side(q)), high = std::max(high, plane_.side(q));
            // The polygon that gave the plane falls out here as well, so each child gets a shorter
            // list and the recursion ends.
            if (high <= kThick && low >= -kThick) continue;  // lies in the plane
            if (low >= -kThick)
                front.push_back(std::move(p));
            else if (high <= kThick)
                back.push_back(std::move(p));
            else {
                auto [f, b] = divided(p);
                front.push_back(std::move(f)), back.push_back(std::move(b));
            }
        }
        if (!front.empty()) front_ = std::make_unique<Tree>(std::move(front));
        if (!back.empty()) back_ = std::make_unique<Tree>(std::move(back));
    }

    // Hands each piece of the polygon to take(piece, inside).
    template <class Take>
    void sort(Polygon p, bool shared_faces_inside, Take take) const {
        double low = 1e300, high = -1e300;
        for (Point q : p.points) low = std::min(low, plane_.side(q)), high = std::max(high, plane_.side(q));
        bool in_plane = high <= kThick && low >= -kThick;
        if (in_plane) {
            // For faces that look the same way the flag decides: true sends the piece behind,
            // false in front. Both callers pass true for the first solid and false for the second,
            // so cut drops such a face from both and leaves the hole open, while common keeps it
            // once.
            bool along = glm::dot(p.plane.normal, plane_.normal) > 0;
            // A face that lies on the other's surface counts as inside or outside as a whole.
            if (along == shared_faces_inside)
                down(back_, std::move(p), true, shared_faces_inside, take);
            else
                down(front_, std::move(p), false, shared_faces_inside, take);
        } else if (low >= -kThick)
            down(front_, std::move(p), false, shared_faces_inside, take);
        else if (high <= kThick)
            down(back_, std::move(p), true, shared_faces_inside, take);
        else {
            // Each half goes on through its own subtree, so a polygon may end as many pieces. take
            // is copied on the way down; what it gathers has to live outside it, as kept and lost
            // in pieces do.
            auto [f, b] = divided(p);
            down(front_, std::move(f), false, shared_faces_inside, take);
            down(back_, std::move(b), true, shared_faces_inside, take);
        }
    }

private:
    std::pair<Polygon, Polygon> divided(const Polygon& p) const {
        Polygon front = p, back = p;
        front.points.clear(), back.points.clear();
        for (size_t i = 0; i < p.points.size(); ++i) {
            Point a = p.points[i], b = p.points[(i + 1) % p.points.size()];
            double da = plane_.side(a), db = plane_.side(b);
            // A point within kThick of the plane goes to both halves, and its edges get no
            // crossing. A near hit thus yields one point and not two that almost coincide.
            if (da >= -kThick) front.points.push_back(a);
            if (da <= kThick) back.points.push_back(a);
            if ((da > kThick && db < -kThick) || (da < -kThick && db > kThick)) {
                // The crossing divides the edge by the two distances: with da = 3 and db = -1 it
                // lies 3 / 4 of the way to b. The signs differ, so da - db cannot be 0.
                Point m = a + (b - a) * (da / (da - db));
                front.points.push_back(m), back.points.push_back(m);
            }
        }
        return {front, back};
    }
    template <class Take>
    static void down(const std::unique_ptr<Tree>& side, Polygon p, bool inside, bool shared, Take take) {
        if (p.points.size() < 3) return;
        if (side)
            side->sort(std::move(p), shared, take);
        else
            take(std::move(p), inside);
    }

    Plane plane_;
    std::unique_ptr<Tree> front_, back_;
};

std::vector<Polygon> polygons_of(const Solid& s) {
    std::vector<Polygon> out;
    for (const Solid::Face& f : s.faces) {
        Polygon p;
        p.points = {Point(s.points[f.a]), Point(s.points[f.b]), Point(s.points[f.c])};
        Point n = glm::cross(p.points[1] - p.points[0], p.points[2] - p.points[0]);
        double length = glm::length(n);
        if (length < 1e-9) continue;
        p.plane = {n / length, glm::dot(n / length, p.points[0])};
        p.finish = f.finish;
        p.source = static_cast<int>(out.size());
        out.push_back(std::move(p));
    }
    return out;
}

// The pieces of each face that lie on the wanted side; whole faces stay whole.
std::vector<Polygon> pieces(const std::vector<Polygon>& faces, const Aabb& reach, const Tree& tree,
                            bool inside, bool shared) {
    std::vector<Polygon> out;
    for (const Polygon& face : faces) {
        Aabb box;
        for (Point p : face.points) box.add(Vec3(p));
        if (!box.grown(1e-3f).touches(reach)) {
            if (!inside) out.push_back(face);
            continue;
        }
        std::vector<Polygon> kept;
        bool lost = false;
        tree.sort(face, shared, [&](Polygon piece, bool in) {
            if (in == inside)
                kept.push_back(std::move(piece));
            else
                lost = true;
        });
        // The tree may have split a face that lies wholly on the wanted side; the uncut original
        // then replaces its pieces.
        if (!lost)
            out.push_back(face);
        else
            std::move(kept.begin(), kept.end(), std::back_inserter(out));
    }
    return out;
}

// Pieces of one plane grow together again where their union is convex: fewer slivers.
void merge(std::vector<Polygon>& list) {
    std::map<int, std::vector<size_t>> by_source;
    for (size_t i = 0; i < list.size(); ++i) by_source[list[i].source].push_back(i);
    auto same = [](Point a, Point b) { return glm::distance(a, b) < kThick * 4; };
    for (auto& [source, group] : by_source) {
        bool again = group.size() > 1;
        while (again) {
            again = false;
            for (size_t i = 0; i < group.size() && !again; ++i)
                for (size_t k = 0; k < group.size() && !again; ++k) {
                    Polygon &p = list[group[i]], &q = list[group[k]];
                    if (i == k || p.points.empty() || q.points.empty()) continue;
                    size_t n = p.points.size(), m = q.points.size();
                    for (size_t a = 0; a < n && !again; ++a)
                        for (size_t b = 0; b < m && !again; ++b) {
                            // Both polygons run the same way round, so an edge they share is
                            // walked in opposite directions: a of one meets b + 1 of the other.
                            if (!same(p.points[a], q.points[(b + 1) % m]) ||
                                !same(p.points[(a + 1) % n], q.points[b]))
                                continue;
                            std::vector<Point> whole;
                            // The outline is all n points of p, starting after the shared edge,
                            // then the m - 2 points of q that are not on it. Two triangles give 3
                            // + 1 = 4 points.
                            for (size_t s = 1; s <= n; ++s) whole.push_back(p.points[(a + s) % n]);
                            for (size_t s = 2; s < m; ++s) whole.push_back(q.points[(b + s) % m]);
                            bool convex = true;
                            std::vector<Point> lean;
                            for (size_t s = 0; s < whole.size(); ++s) {
                                Point u = whole[s] - whole[(s + whole.size() - 1) % whole.size()];
                                Point v = whole[(s + 1) % whole.size()] - whole[s];
                                double turn = glm::dot(glm::cross(u, v), p.plane.normal);
                                convex &= turn > -1e-9 * glm::length(u) * glm::length(v) - 1e-12;
                                // lean leaves out points where the outline runs straight on. One
                                // of them may still be a corner of a neighbour, and solid_of
                                // closes the crack that this makes.
                                if (turn > 1e-7 * glm::length(u) * glm::length(v)) lean.push_back(whole[s]);
                            }
                            if (!convex || lean.size() < 3) continue;
                            p.points = lean;
                            q.points.clear();
                            // This also leaves all the loops over pairs and edges, because n, m
                            // and the outlines they count have changed.
                            again = true;
                        }
                }
        }
    }
    std::erase_if(list, [](const Polygon& p) { return p.points.empty(); });
}

Solid solid_of(std::vector<Polygon> list) {
    merge(list);
    Solid s;
    for (const Polygon& p : list) {
        uint32_t first = static_cast<uint32_t>(s.points.size());
        for (Point q : p.points) s.points.push_back(Vec3(q));
        // A fan from the first point works because the polygons are convex: four points give 0 1 2
        // and 0 2 3.
        for (uint32_t i = 2; i < p.points.size(); ++i)
            s.faces.push_back({first, first + i - 1, first + i, static_cast<uint8_t>(p.finish)});
    }
    s = welded(s, 2e-3f);

    // A point in the middle of a neighbour's edge would leave a crack: the neighbour gets it too.
    std::map<std::pair<uint32_t, uint32_t>, int> sides;
    // An edge of a closed surface is counted twice. A count of 1 marks an open one, and the ends
    // of open edges are the points tried below.
    for (const Solid::Face& f : s.faces)
        for (auto [a, b] : {std::pair{f.a, f.b}, {f.b, f.c}, {f.c, f.a}}) ++sides[std::minmax(a, b)];
    std::vector<uint32_t> loose;
    for (const auto& [ends, count] : sides)
        if (count == 1) loose.push_back(ends.first), loose.push_back(ends.second);
    std::sort(loose.begin(), loose.end());
    loose.erase(std::unique(loose.begin(), loose.end()), loose.end());
    for (size_t i = 0; i < s.faces.size(); ++i) {
        Solid::Face f = s.faces[i];
        for (auto [a, b, c] : {std::array{f.a, f.b, f.c}, {f.b, f.c, f.a}, {f.c, f.a, f.b}}) {
            if (sides[std::minmax(a, b)] != 1) continue;
            Vec3 pa = s.points[a], pb = s.points[b];
            uint32_t found = ~0u;
            for (uint32_t p : loose) {
                if (p == a || p == b || p == c) continue;
                Vec3 q = s.points[p];
                float length = glm::distance(pa, pb), way = glm::dot(q - pa, pb - pa) / length;
                // Well between the ends: each cut makes clearly shorter edges, so this ends.
                if (way > 0.01f && way < length - 0.01f &&
                    glm::distance(q, lerp(pa, pb, way / length)) < 3e-3f) {
                    found = p;
                    break;
                }
            }
            if (found == ~0u) continue;
            // The long edge is gone and its halves count once more; if the neighbour already has
            // both, they reach 2 and are closed. The new edge from found to c belongs to both
            // triangles, so it counts twice.
            --sides[std::minmax(a, b)];
            s.faces[i] = {a, found, c, f.finish};
            s.faces.push_back({found, b, c, f.finish});
            ++sides[std::minmax(a, found)], ++sides[std::minmax(found, b)], ++sides[std::minmax(found, c)],
                ++sides[std::minmax(found, c)];
            --i;  // look at the smaller one again
            break;
        }
    }
    return s;
}

}  // namespace

// What remains is the surface of from outside the tool, plus the tool's surface inside from,
// turned round to line the hole. An empty solid, or bounds that do not touch, give from back
// unchanged.
Solid cut(const Solid& from, const Solid& tool) {
    std::vector<Polygon> a = polygons_of(from), b = polygons_of(tool);
    if (a.empty() || b.empty() || !from.bounds().touches(tool.bounds())) return from;
    // Without the shift, face 0 of both solids would fall into one group in merge, though their
    // planes differ.
    for (Polygon& p : b) p.source += static_cast<int>(a.size());
    Tree tree_a(a), tree_b(b);
    std::vector<Polygon> out = pieces(a, tool.bounds(), tree_b, false, true);
    for (Polygon& p : pieces(b, from.bounds(), tree_a, true, false)) {
        // Seen from the material that is left, the tool's faces look the other way. merge tests
        // convexity against the normal, so it has to turn with the points.
        std::reverse(p.points.begin(), p.points.end());
        p.plane.normal = -p.plane.normal;
        out.push_back(std::move(p));
    }
    return solid_of(std::move(out));
}

// Keeps of each solid the surface that lies inside the other. Bounds that lie apart need no test
// of their own: every face drops out in pieces and the result is empty.
Solid common(const Solid& a, const Solid& b) {
    std::vector<Polygon> pa = polygons_of(a), pb = polygons_of(b);
    if (pa.empty() || pb.empty()) return {};
    for (Polygon& p : pb) p.source += static_cast<int>(pa.size());
    Tree tree_a(pa), tree_b(pb);
    std::vector<Polygon> out = pieces(pa, b.bounds(), tree_b, true, true);
    std::vector<Polygon> more = pieces(pb, a.bounds(), tree_a, true, false);
    std::move(more.begin(), more.end(), std::back_inserter(out));
    return solid_of(std::move(out));
}

}  // namespace standin
