// The shapes of trees: bent tubes for wood, clouds of cards for leaves.
#include "game/worldkit/builder/tree_gen.h"

#include <map>
#include <mutex>

#include "engine/base/exact.h"
#include "engine/base/hash.h"
#include "engine/base/rng.h"

namespace game {
namespace {

using Line = std::vector<Vec3>;

Vec3 round_about(double angle) { return Vec3(exact::cos(angle), 0, exact::sin(angle)); }

// `t` counts segments, not metres: on 7 points 0.5 gives f = 3, the fourth point. At 1 the index
// is held at the last segment with a fraction of 1, so nothing past the end is read. The line
// needs at least two points.
Vec3 along(const Line& line, double t) {
    const int last = static_cast<int>(line.size()) - 2;
    const double f = std::clamp(t, 0.0, 1.0) * (last + 1);
    const int i = std::min(static_cast<int>(f), last);
    return lerp(line[size_t(i)], line[size_t(i) + 1], static_cast<float>(f - i));
}

// Grows one tree into `tree`. A kind with leaves sets `crown` and `crown_radius` before its first
// `card`, which shades and lights the leaves from them. All chance comes from the one `rng`, so a
// draw added, dropped or moved changes what follows it. Several draws for one vector go into
// locals first, because C++ leaves the order of arguments open and compilers could grow different
// trees.
class Grower {
public:
    Grower(std::string_view kind, int variant)
        : rng(uint64_t(stable_hash(kind)) + uint64_t(variant) * 7919) {}

    Rng rng;
    TreeModel tree;
    Vec3 crown{0};
    double crown_radius = 3;

    double luck(double from, double to) { return rng.real(from, to); }
    // Even over the whole sphere: slices of equal height have equal area, so drawing the height
    // evenly keeps directions from crowding at the poles.
    Vec3 any_way() {
        const double z = luck(-1, 1);
        const double angle = luck(0, 2 * kPi);
        const double flat_part = std::sqrt(1 - z * z);
        return Vec3(flat_part * exact::cos(angle), z, flat_part * exact::sin(angle));
    }
    Vec3 within(double radius) {
        const Vec3 way = any_way();
        // The power of 0.33 is close to a cube root, which fills the ball evenly; a plain factor
        // would crowd the middle. A draw of 0.125 lands at about half the radius.
        return way * static_cast<float>(radius * exact::pow(rng.real(), 0.33));
    }
    Vec3 aside(double x, double low, double high) {  // each direction by itself
        const double a = luck(-x, x);
        const double b = luck(low, high);
        const double c = luck(-x, x);
        return Vec3(a, b, c);
    }
    // Seen from the middle of the crown, flat and never down.
    static Vec3 outward(Vec3 p) {
        // Height counts for 0.7 * 0.3 = 0.21 of itself: (1, 1, 0) becomes (1, 0.21, 0) before it
        // is normalised. A point straight below the middle has no direction left and gets up.
        const Vec3 way(p.x, std::max(0.7f * p.y, 0.0f) * 0.3f, p.z);
        return glm::length(way) < 0.01f ? kUp : normalise(way);
    }

    // A quadratic Bezier curve of `parts + 1` points. Its control point is the midpoint moved by
    // `bend`, so without wobble the curve passes at half that bend.
    Line curve(Vec3 a, Vec3 b, Vec3 bend, int parts, double wobble) {
        const Vec3 middle = (a + b) * 0.5f + bend;
        Line line;
        for (int i = 0; i <= parts; ++i) {
            const float t = static_cast<float>(i) / static_cast<float>(parts);
            Vec3 p = lerp(lerp(a, middle, t), lerp(middle, b, t), t);
            // The ends stay exact, so that a branch starts on its trunk and ends where the caller
            // put it.
            if (i > 0 && i < parts) p += within(wobble);
            line.push_back(p);
        }
        return line;
    }

    // The line of the trunk.
    Line stem(Vec3 top, Vec3 bend, int parts, double wobble) {
        // The stem starts at the origin, so the first point above this height also gives the
        // direction from the foot. A lower stem leaves `tree.trunk` as it was.
        constexpr float kHead = 1.4f;  // [m]
        Line line = curve(Vec3(0), top, bend, parts, wobble);
        const auto at = std::ranges::find_if(line, [](Vec3 p) { return p.y > kHead; });
        if (at != line.end()) tree.trunk = normalise(*at);
        return line;
    }

    // Adds a tapering tube, open at both ends, to the bark. A ring has `sides + 1` vertices: the
    // last lies on the first but ends the picture, or the last face would run it backwards. The
    // line needs two points or more, since the radius is divided by their count less one.
    void tube(const Line& line, double from, double to, int sides) {
        MapMesh& m = tree.bark;
        // Set by the starting radius for the full length. 0.25 m gives 1.57 / 1.2 = 1.31 pictures
        // round; a twig of 0.03 m counts as 0.3 m round and gets 0.25.
        const double round = std::max(from * 2 * kPi, 0.3) / 1.2;  // the picture repeats every 1.2 m
        const uint32_t first = uint32_t(m.positions.size()), ring = uint32_t(sides) + 1;
        double went = 0;
        Vec3 side(0);
        for (size_t i = 0; i < line.size(); ++i) {
            const Vec3 ahead = normalise(line[std::min(i + 1, line.size() - 1)] - line[i > 0 ? i - 1 : 0]);
            // The first ring decides how all of them are turned, or the tube would be wrung where it bends.
            side = i == 0 ? glm::cross(ahead, std::abs(ahead.y) > 0.9f ? kForward : kUp)
                          : side - ahead * glm::dot(side, ahead);
            side = normalise(side);
            const Vec3 up = normalise(glm::cross(side, ahead));
            const double radius = lerp(from, to, double(i) / double(line.size() - 1));
            if (i > 0) went += glm::length(line[i] - line[i - 1]);
            for (int k = 0; k <= sides; ++k) {
                const double angle = 2 * kPi * k / sides;
                const Vec3 normal =
                    side * static_cast<float>(exact::cos(angle)) + up * static_cast<float>(exact::sin(angle));
                m.positions.push_back(line[i] + normal * static_cast<float>(radius));
                m.normals.push_back(normal);
                m.uv.push_back(Vec2(double(k) / sides * round, went / 1.2));
            }
        }
        for (uint32_t i = 0; i + 1 < line.size(); ++i)
            for (uint32_t k = 0; k < uint32_t(sides); ++k) {
                const uint32_t a = first + i * ring + k, b = a + ring;
                m.indices.insert(m.indices.end(), {a, a + 1, b, a + 1, b + 1, b});
            }
    }

    // Adds one square leaf card with `upward` as its upright axis. A zero `facing` means a random
    // one and costs two more draws. The part of the facing along the upright is removed to keep
    // the corners square, and a facing nearly parallel to it is replaced.
    void card(Vec3 center, Vec3 upward, double size, Vec3 facing = Vec3(0)) {
        const Vec3 up = normalise(upward);
        Vec3 normal = facing == Vec3(0) ? any_way() : facing;
        normal -= up * glm::dot(normal, up);
        if (glm::length(normal) < 0.05f) normal = glm::cross(up, Vec3(1, 0, 0));
        normal = normalise(normal);
        const Vec3 half_up = up * static_cast<float>(size / 2),
                   half_right = normalise(glm::cross(normal, up)) * static_cast<float>(size / 2);
        // One quarter of a picture of two by two: cell 3 gives the corner (0.5, 0.5).
        const uint32_t cell = rng.u32() % 4;
        const Vec2 corner(float(cell % 2) / 2, float(cell / 2) / 2);
        const double tone = rng.real();

        const float away = glm::length(center - crown);
        // Distance from the crown's middle, a random tone, and height. At 1.5 m from the middle of
        // a 3 m crown and 4 m above the ground, the first is 0.5 and the last 0.4.
        const Color shade{std::clamp(away / static_cast<float>(std::max(crown_radius, 0.1)), 0.25f, 1.0f),
                          static_cast<float>(tone), std::clamp(center.y / 10, 0.1f, 1.0f)};
        // Leans more on the way out of the crown than on the card, so that the cloud is lit like
        // one round body.
        const Vec3 lit = normalise(normalise(center - crown) * 0.75f + normal * 0.25f + Vec3(0, 0.2f, 0));
        LeafCards& to = tree.leaves;
        const uint32_t first = uint32_t(to.mesh.positions.size());
        to.mesh.positions.insert(to.mesh.positions.end(),
                                 {center - half_up - half_right, center - half_up + half_right,
                                  center + half_up + half_right, center + half_up - half_right});
        to.mesh.uv.insert(to.mesh.uv.end(), {corner + Vec2(0, 0.5f), corner + Vec2(0.5f, 0.5f),
                                             corner + Vec2(0.5f, 0), corner});
        to.mesh.normals.insert(to.mesh.normals.end(), 4, lit);
        to.shades.insert(to.shades.end(), 4, shade);
        to.mesh.indices.insert(to.mesh.indices.end(),
                               {first, first + 1, first + 2, first, first + 2, first + 3});
    }

    void broadleaf();
    void conifer();
    void cypress();
    void bush();
    void dead_broadleaf();
    void dead_conifer();

private:
    // `off` is a share of the gap between neighbours: with 6 branches and 0.3, each is up to 18 of
    // 60 degrees off, so they cannot change places.
    double turned(int i, int count, double off) { return 2 * kPi * (i + luck(-off, off)) / count; }
};

// The trunk runs 2.2 m past `top` into the crown, and branches leave it at points 2 to 4. The ends
// of trunk, branches and twigs carry five cards each: six branches give (1 + 6 * 3) * 5 = 95, and
// the shell adds 110.
void Grower::broadleaf() {
    const double tall = luck(2, 3), radius = luck(0.2, 0.3);
    const Vec3 lean = aside(0.4, 0, 0), top = Vec3(0, tall, 0) + lean;
    const Line trunk = stem(top + Vec3(0, 2.2f, 0), lean * 0.5f, 6, 0.15);
    tube(trunk, radius, radius * 0.35, 8);
    crown = top + Vec3(0, luck(2.2, 2.8), 0);
    crown_radius = luck(3, 3.8);
    Line tips{trunk.back()};
    const int branches = rng.whole(5, 7);
    for (int i = 0; i < branches; ++i) {
        const double angle = turned(i, branches, 0.3);
        const Vec3 from = trunk[std::min(size_t(luck(2, 4.6)), trunk.size() - 1)];
        const Vec3 way = normalise(round_about(angle) + Vec3(0, luck(0.6, 1.1), 0));
        const double length = luck(2.6, 3.8);
        const Line branch = curve(from, from + way * float(length) + Vec3(0, 0.6f, 0), Vec3(0), 5, 0.2);
        tube(branch, radius * 0.45, 0.03, 6);
        tips.push_back(branch.back());
        for (size_t k : {2, 3}) {
            const Vec3 off = normalise(way + aside(0.8, 0, 0.6));
            const Line twig = curve(branch[k], branch[k] + off * float(luck(1.2, 1.8)), Vec3(0), 3, 0.15);
            tube(twig, 0.04, 0.015, 4);
            tips.push_back(twig.back());
        }
    }
    for (Vec3 tip : tips)
        for (int i = 0; i < 5; ++i) {
            const Vec3 at = tip + within(0.9);
            card(at, outward(at - crown) + Vec3(0, 0.4f, 0), luck(1.2, 1.6));
        }
    for (int i = 0; i < 110; ++i) {  // a shell
        const Vec3 way = any_way();
        const double out = crown_radius * luck(0.7, 1);
        Vec3 at = crown + Vec3(way.x, 0.72f * (0.75f * way.y + 0.1f), way.z) * float(out);
        const double lowest = tall + 0.6;
        // Cards that would hang too low are spread over half a metre, or the underside would be a
        // flat cut.
        if (at.y < lowest) at.y = float(lowest + rng.real() * 0.5);
        card(at, outward(at - crown) + Vec3(0, 0.5f, 0), luck(1.2, 1.7));
    }
}

// Whorls of branches climb the trunk, shorter toward the tip. Wood covers just the first 0.3 of a
// branch, and cards are spread over its full length.
void Grower::conifer() {
    const double tall = luck(10, 13);
    const double x = luck(-0.2, 0.2);
    const double z = luck(-0.2, 0.2);
    const Line trunk = stem(Vec3(x, tall, z), Vec3(0), 6, 0.05);
    tube(trunk, luck(0.22, 0.3), 0.03, 7);
    crown = Vec3(0, tall / 2, 0);
    crown_radius = 0.32 * tall;
    for (double y = luck(1.6, 2.2); y < tall - 0.6; y += luck(0.42, 0.58)) {
        // Halfway up, 0.5 ^ 0.85 * 3.4 + 0.35 is about 2.24 m, which makes trunc(2.48) + 1 = 3
        // places for cards below.
        const double t = y / tall, length = exact::pow(1 - t, 0.85) * 3.4 + 0.35;
        const Vec3 from = along(trunk, t);
        const int branches = rng.whole(4, 6);
        // A new turn for each whorl, or the branches would tend to stand in columns.
        const double first = luck(0, 2 * kPi);
        for (int i = 0; i < branches; ++i) {
            const double angle = first + turned(i, branches, 0.2);
            const Vec3 way = normalise(round_about(angle) + Vec3(0, luck(-0.25, 0.05), 0));
            tube({from, from + way * float(length * 0.3)}, 0.035, 0.015, 4);
            const int cards = std::clamp(trunc_i(length / 0.9) + 1, 1, 4);
            for (int k = 0; k < cards; ++k) {
                const double f = (k + 0.5) / cards, size = std::clamp(length * 0.9, 0.9, 1.6);
                const Vec3 at = from + way * float(length * f) - Vec3(0, 0.15 * f * length, 0);
                card(at, way, size, normalise(aside(0.3, 1, 1)));
                // Others hang across them, or the branches would be plates.
                const Vec3 across = glm::cross(way, kUp);
                card(at - Vec3(0, 0.16 * size, 0), way - Vec3(0, 0.25f, 0), size * 0.8,
                     across + aside(0.35, 0, 0.5));
            }
        }
    }
    for (int i = 0; i < 4; ++i) card(trunk.back() - Vec3(0, 0.3f, 0), aside(0.3, 1, 1), 0.9);
}

void Grower::cypress() {
    const double tall = luck(8, 10);
    const Line trunk = stem(Vec3(0, tall * 0.9, 0), Vec3(0), 5, 0.04);
    tube(trunk, luck(0.18, 0.24), 0.04, 6);
    const double widest = luck(0.9, 1.2);
    crown = Vec3(0, tall / 2, 0);
    crown_radius = widest;
    for (int i = 0; i < 170; ++i) {
        const double t = luck(0.08, 1);
        // A spindle: the sine peaks where t ^ 0.75 = 0.5, at a t of about 0.4, and falls to 0 at
        // the tip. The last factor puts some cards further in.
        const double radius = widest * exact::sin(kPi * exact::pow(t, 0.75)) * luck(0.55, 1);
        const Vec3 out = round_about(luck(0, 2 * kPi));
        const Vec3 up = normalise(out * float(luck(0.35, 0.7)) + kUp);
        card(out * float(radius) + Vec3(0, 0.6 + t * (tall - 0.6), 0), up, luck(1, 1.4) * lerp(1.0, 0.6, t));
    }
}

void Grower::bush() {
    crown = {0, 0.6f, 0};
    crown_radius = 1;
    for (int i = 0; i < 5; ++i) {
        const Vec3 tip = round_about(2 * kPi * i / 5) * 0.5f + Vec3(0, luck(0.7, 1.1), 0);
        tube({Vec3(0), tip * 0.6f}, 0.03, 0.012, 4);
    }
    for (int i = 0; i < 46; ++i) {
        const Vec3 way = any_way();
        // Folded to the upper half, so that the middles of the cards lie between about 0.12 and
        // 1.1 m above the ground.
        const float y = std::abs(way.y) * 0.85f + 0.05f;
        const Vec3 at = Vec3(0.85f * way.x, 1.05f * y + 0.15f, 0.85f * way.z) * float(luck(0.6, 1));
        card(at, outward(at - crown) + Vec3(0, 0.6f, 0), luck(0.7, 1));
    }
}

// Built like `broadleaf`, but it calls no `card`, so `leaves` stays empty.
void Grower::dead_broadleaf() {
    const double tall = luck(2.2, 3.2), radius = luck(0.2, 0.3);
    const Vec3 lean = aside(0.6, 0, 0), top = Vec3(0, tall, 0) + lean;
    const Line trunk = stem(top + Vec3(0, luck(1, 2.6), 0), lean * 0.6f, 6, 0.2);
    tube(trunk, radius, radius * 0.3, 8);
    crown = top + Vec3(0, 2, 0);
    const int branches = rng.whole(4, 7);
    for (int i = 0; i < branches; ++i) {
        const double angle = turned(i, branches, 0.3);
        const Vec3 from = trunk[std::min(size_t(luck(2, 4.8)), trunk.size() - 1)];
        const Vec3 way = normalise(round_about(angle) + Vec3(0, luck(0.3, 1), 0));
        const bool whole = rng.real() < 0.7;  // others are broken off
        const double length = whole ? luck(1, 3.4) : luck(0.4, 0.9);
        const Line branch = curve(from, from + way * float(length) + Vec3(0, 0.3f, 0), Vec3(0), 4, 0.25);
        tube(branch, radius * 0.42, 0.02, 5);
        const int twigs = rng.whole(1, 3);
        for (int k = 0; k < twigs; ++k) {
            // Each twig starts one point further out, the first at point 1, so that they do not
            // all leave from one place.
            const Vec3 start = branch[std::min(size_t(k) + 1, branch.size() - 1)];
            const Vec3 off = normalise(way + aside(0.9, 0, 0.7));
            tube(curve(start, start + off * float(luck(0.5, 1.4)), Vec3(0), 3, 0.12), 0.035, 0.008, 4);
        }
    }
}

void Grower::dead_conifer() {
    double tall = luck(8, 11);
    // About one in three is cut to 0.6 of its height. This comes before the trunk and the loop,
    // which both use the new height.
    if (rng.real() < 0.35) tall *= 0.6;
    const double x = luck(-0.3, 0.3);
    const double z = luck(-0.3, 0.3);
    const Line trunk = stem(Vec3(x, tall, z), Vec3(0), 6, 0.06);
    tube(trunk, luck(0.22, 0.3), 0.04, 7);
    crown = Vec3(0, tall / 2, 0);
    crown_radius = 0.25 * tall;
    for (double y = luck(1.5, 2.5); y < tall - 0.8; y += luck(0.6, 1.1)) {
        const double t = y / tall;
        const Vec3 from = along(trunk, t);
        const int stubs = rng.whole(1, 3);
        for (int i = 0; i < stubs; ++i) {
            const Vec3 out = round_about(luck(0, 2 * kPi));
            const Vec3 way = normalise(out + Vec3(0, luck(-0.35, 0.1), 0));
            const double length = exact::pow(1 - t, 0.8) * luck(0.6, 1.8) + 0.2;
            tube({from, from + way * float(length)}, 0.04, 0.008, 4);
        }
    }
}

// A kind with no case of its own grows as a broadleaf. The bounds come last, since they are taken
// from the finished vertices of wood and leaves.
TreeModel grow(std::string_view kind, int variant) {
    Grower it(kind, variant);
    if (kind == "pinheiro")
        it.conifer();
    else if (kind == "alta")
        it.cypress();
    else if (kind == "arbusto")
        it.bush();
    else if (kind == "queimada" || kind == "seca")
        it.dead_broadleaf();
    else if (kind == "queimado" || kind == "seco")
        it.dead_conifer();
    else
        it.broadleaf();
    for (const MapMesh* mesh : {&it.tree.bark, &it.tree.leaves.mesh})
        for (Vec3 p : mesh->positions) it.tree.bounds.add(p);
    // A plain return would copy the meshes, because `tree` is a member and not a local.
    return std::move(it.tree);
}

}  // namespace

// The number wraps at VARIANTS. `info` reads the variant back from the last character alone, so
// VARIANTS must not exceed 10.
std::string TreeGen::model_name(std::string_view kind, uint32_t number) {
    return "_tree_" + std::string(kind) + "_" + std::to_string(number % VARIANTS);
}

// "_tree_alta_2" gives "alta". The name has to begin with the prefix, and a kind must hold no
// underscore.
std::string_view TreeGen::kind_of(std::string_view model) {
    model.remove_prefix(std::string_view("_tree_").size());
    return model.substr(0, model.find('_'));
}

bool TreeGen::is_burned(std::string_view kind) { return kind == "queimada" || kind == "queimado"; }
// The four kinds that `grow` gives no leaves; the two lists have to agree.
bool TreeGen::is_bare(std::string_view kind) { return is_burned(kind) || kind == "seco" || kind == "seca"; }

// Grows a model at its first request and keeps it. The lock is held while growing, so two threads
// cannot grow the same one. The reference stays good after the lock is gone, because a std::map
// does not move its elements and nothing is erased here.
const TreeModel& TreeGen::info(std::string_view model) {
    static std::mutex lock;
    static std::map<std::string, TreeModel, std::less<>> models;
    std::scoped_lock hold(lock);
    auto found = models.find(model);
    if (found == models.end()) found = models.emplace(model, grow(kind_of(model), model.back() - '0')).first;
    return found->second;
}

// Lays one leaf card flat against the wall at each point. The kind given to the Grower has no
// effect, as its shape is not grown and its generator is replaced by one from `seed`.
LeafCards TreeGen::wall_mesh(std::span<const Vec3> points, Vec3 wall_normal, Vec2 sizes, uint32_t seed) {
    Grower it("arbusto", 0);
    it.rng = Rng(seed);
    Vec3 sum(0);
    for (Vec3 p : points) sum += p;
    // Set 2 m behind the middle of the points, so that the normals for the light fan out from the
    // wall. A card at that middle gets a first shade of 2 / 2.4 = 0.83. The max keeps an empty
    // span from dividing by zero.
    it.crown = sum / float(std::max(points.size(), size_t(1))) - wall_normal * 2.0f;
    it.crown_radius = 2.4;
    for (Vec3 p : points) {
        Vec3 up = it.aside(1, -0.3, 1);
        // Turns the upright into the plane of the wall; if almost nothing of it is left, kUp takes
        // its place.
        up -= wall_normal * glm::dot(up, wall_normal);
        if (glm::length(up) <= 0.05f) up = kUp;
        it.card(p, up, it.luck(sizes.x, sizes.y), wall_normal);
    }
    return std::move(it.tree.leaves);
}

}  // namespace game
