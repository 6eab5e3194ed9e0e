// What nearly all of the world is made of: boxes, cylinders, planes, roads, walls, ramps, plinths, signs and
// lamps.
#include <algorithm>
#include <cmath>

#include "engine/base/exact.h"
#include "game/worldkit/builder/map_builder.h"

namespace game {
namespace {

// Turns simple shapes into map records: parts are what is seen, bodies what is solid. box and
// cylinder add to both lists from one transform, the visual_ methods add parts alone and
// invisible_wall a body alone. Walls, ramps and foundations are worked out here and then go
// through box. Planes and roads have no body, but they mark paved ground in the urban grid.
// Returned bodies stay valid while more are built, so callers can add marks to them later.
Transform placed(Vec3 center, Vec3 rotation) { return {from_euler(rotation), center}; }
Vec3 raised(Vec3 point, double by) { return {point.x, point.y + by, point.z}; }
Vec3 turned(double yaw) { return {0, yaw, 0}; }

// What a box of that pattern sounds like, and how bullets go through it.
void mark(MapBody& body, Pattern pattern, Vec3 size) {
    if (pattern == Pattern::METAL) body.surface = "metal";
    if (pattern != Pattern::WOOD) return;
    body.surface = "madeira";
    // The thinnest side decides, whichever way the box is turned.
    if (std::min({size.x, size.y, size.z}) < MapBuilder::WOOD_THIN) body.soft = MapBuilder::WOOD_THROUGH;
}

}  // namespace

// The reference holds only until the next part is added, since parts is a vector.
MapPart& MapBuilder::_add_part(const MapForm& form, const Transform& at, int material) {
    return parts.emplace_back(MapPart{form, at, material});
}

MapBody& MapBuilder::box(Vec3 center, Vec3 size, Color color, Vec3 rotation, P pattern, bool visible) {
    // Settled first, because both the body's marks and the material depend on the final pattern.
    if (pattern == P::by_color) pattern = pattern_for(color);
    Transform at = placed(center, rotation);
    MapBody& body = bodies.emplace_back();
    body.at = at;
    body.shapes.push_back({MapForm::box(size), {}});
    mark(body, pattern, size);
    if (visible) _add_part(MapForm::box(size), at, material_of(color, pattern));
    return body;
}

MapBody& MapBuilder::group_body() { return bodies.emplace_back(); }

void MapBuilder::box_shape(MapBody& group, Vec3 center, Vec3 size, Color color, Vec3 rotation, P pattern,
                           bool visible) {
    Transform at = placed(center, rotation);
    // The same transform places the shape within the group and the part in the world, so the two
    // coincide only while the group's own transform stays at its default. No surface is marked
    // here; that is left to the caller.
    group.shapes.push_back({MapForm::box(size), at});
    if (visible) _add_part(MapForm::box(size), at, material_of(color, pattern));
}

void MapBuilder::visual_box(Vec3 center, Vec3 size, Color color, Vec3 rotation, P pattern) {
    _add_part(MapForm::box(size), placed(center, rotation), material_of(color, pattern));
}

void MapBuilder::visual_cylinder(Vec3 center, double radius, double height, Color color, Vec3 rotation,
                                 P pattern, int segments) {
    _add_part(MapForm::cylinder(radius, radius, height, segments), placed(center, rotation),
              material_of(color, pattern, true));
}

MapBody& MapBuilder::cylinder(Vec3 base, double radius, double height, Color color, int segments, P pattern) {
    MapForm form = MapForm::cylinder(radius, radius, height, segments);
    // Takes the base, unlike visual_cylinder, which takes the centre: a base at 2 m with a height
    // of 3 m is centred at 3.5 m.
    Transform at{Mat3(1), raised(base, height / 2)};
    _add_part(form, at, material_of(color, pattern, true));
    MapBody& body = bodies.emplace_back();
    body.at = at;
    body.shapes.push_back({form, {}});
    return body;
}

MapBody& MapBuilder::invisible_wall(Vec3 center, Vec3 size) {
    MapBody& body = bodies.emplace_back();
    // Only the origin is set, so the wall stands along the axes.
    body.at.origin = center;
    body.shapes.push_back({MapForm::box(size), {}});
    return body;
}

void MapBuilder::plane(Vec3 center, Vec2 size, Color color, double yaw, double lift, P pattern) {
    // The disc has half the shorter side as its radius, so it needs no yaw and stays within the
    // plane: 20 by 10 m marks a radius of 5 m, not the far ends.
    if (color == PAVING || color == CONCRETE || color == ASPHALT)
        _mark_urban_disc(center, std::min(size.x, size.y) / 2);
    _add_part(MapForm::plane(size.x, size.y), placed(raised(center, lift), turned(yaw)),
              material_of(color, pattern));
}

// However worn it is.
static bool is_asphalt(Color color) {
    // Nearly grey counts as asphalt: channels of 0.30, 0.31 and 0.33 differ by 0.03 and pass,
    // while a brown of 0.45, 0.38 and 0.30 differs by 0.15 and becomes dirt.
    return std::max({color.r, color.g, color.b}) - std::min({color.r, color.g, color.b}) < 0.05f;
}

void MapBuilder::road(Vec3 a, Vec3 b, double width, Color color, double lift) {
    _mark_urban_line(a, b, width);
    // The plane lies level at the mean height of both ends, so its length is the flat one.
    float length = flat_distance(a, b);
    int material = material_of({color, is_asphalt(color) ? P::ROAD : P::DIRT, false, false, length});
    parts.push_back({MapForm::plane(width, length),
                     placed(raised((a + b) * 0.5f, lift), turned(yaw_front(b - a))), material});
}

namespace {

// The two rims of a ribbon at one of its points, mitred so that it keeps its width round bends.
struct Rims {
    Vec3 left, right;
};
Rims rims_at(std::span<const Vec3> p, size_t i, bool closed, float half_width) {
    size_t last = p.size() - 1;
    // In a closed ribbon the first and last points coincide, so the neighbour across the seam is
    // one further in. At an open end the point stands in for its missing neighbour.
    Vec3 before = i > 0    ? p[i - 1]
                  : closed ? p[last - 1]
                           : p[i],
         after = i < last ? p[i + 1]
                 : closed ? p[1]
                          : p[i];
    // A missing neighbour gives no direction, so the other side's is used and the ribbon ends
    // square.
    Vec3 in = normalise(before == p[i] ? after - p[i] : p[i] - before),
         out = after == p[i] ? in : normalise(after - p[i]);
    Vec3 side = normalise(glm::cross(normalise(in + out), kUp));
    // A right-angled bend widens the reach by 1 / 0.707, about 1.41. The floor of 0.5 limits it to
    // double, so that sharp bends do not grow long spikes.
    float mitre = 1 / std::max(glm::dot(side, normalise(glm::cross(in, kUp))), 0.5f);
    Vec3 reach = side * (half_width * mitre);
    return {p[i] - reach, p[i] + reach};
}

}  // namespace

void MapBuilder::road_strip(std::span<const Vec3> points, double width, Color color, double lift) {
    constexpr size_t kRun = 24;  // segments of one mesh
    if (points.size() < 2) return;
    std::vector<double> along{0};
    for (size_t i = 1; i < points.size(); ++i) {
        _mark_urban_line(points[i - 1], points[i], width);
        along.push_back(along.back() + glm::length(points[i] - points[i - 1]));
    }
    // Keeps the division for v valid when all points coincide.
    double total = std::max(along.back(), 1e-6);
    bool closed = points.size() > 2 && glm::length(points.front() - points.back()) < 0.01f;
    int material =
        material_of({color, color == ASPHALT ? P::ROAD : P::DIRT, false, false, static_cast<float>(total)});

    // Neighbouring runs share a point, and its rims come from the whole list, so the meshes meet
    // without a gap. 60 points are 59 segments: runs of 24, 24 and 11.
    for (size_t start = 0, end; start < points.size() - 1; start = end) {
        end = std::min(start + kRun, points.size() - 1);
        // Here lift is the height itself, not an addition as in road: the heights of the points do
        // not reach the mesh.
        Vec3 middle = (points[start] + points[end]) * 0.5f, origin(middle.x, lift, middle.z);
        MapMesh mesh;
        for (size_t i = start; i <= end; ++i) {
            Rims rims = rims_at(points, i, closed, static_cast<float>(width / 2));
            float v = static_cast<float>(along[i] / total);
            mesh.positions.insert(mesh.positions.end(),
                                  {flat(rims.left - origin), flat(rims.right - origin)});
            mesh.normals.insert(mesh.normals.end(), 2, kUp);
            mesh.uv.insert(mesh.uv.end(), {Vec2(0, v), Vec2(1, v)});
        }
        // Each point gave a left and a right vertex, so a and a + 1 are one pair and a + 2 and a +
        // 3 the next. This order is clockwise from above, as MapMesh requires.
        for (uint32_t a = 0; a + 3 < mesh.positions.size(); a += 2)
            mesh.indices.insert(mesh.indices.end(), {a, a + 2, a + 1, a + 1, a + 2, a + 3});
        meshes.push_back(std::move(mesh));
        // The mesh has to be in the list already, since the form refers to it by its index.
        parts.push_back(
            {MapForm::mesh(static_cast<int>(meshes.size()) - 1), {Mat3(1), origin}, material, false});
    }
}

void MapBuilder::wall_line(Vec3 a, Vec3 b, double height, double thickness, Color color, P pattern,
                           bool follow_ground) {
    double length = flat_distance(a, b);
    Vec3 turn = turned(yaw_front(b - a));
    bool dressed = height > 1.2 && thickness > 0.3;  // with a coping, and on flat ground a plinth
    if (!follow_ground) {
        Vec3 middle = (a + b) * 0.5f;
        box(raised(middle, height / 2), Vec3(thickness, height, length), color, turn, pattern);
        if (!dressed) return;
        visual_box(raised(middle, height + 0.06), Vec3(thickness + 0.12, 0.12, length + 0.12), STONE, turn,
                   P::STONE);
        visual_box(raised(middle, 0.25), Vec3(thickness + 0.08, 0.5, length + 0.04), STONE.darkened(0.08f),
                   turn, P::STONE);
        return;
    }
    // Pieces of at most 3 m let the wall step with the ground; 10 m makes 4 of 2.5 m. The heights
    // of a and b are not used on this path.
    int pieces = std::max(static_cast<int>(std::ceil(length / 3)), 1);
    for (int i = 0; i < pieces; ++i) {
        Vec3 from = lerp(a, b, static_cast<float>(i) / static_cast<float>(pieces)),
             to = lerp(a, b, static_cast<float>(i + 1) / static_cast<float>(pieces));
        double ground_from = terrain_height(from), ground_to = terrain_height(to);
        // The foot goes 0.4 m below the lower end, and the top is the wall's height above the mean
        // ground. With ground at 2 and 3 m and a height of 2 m, it runs from 1.6 to 4.5 m.
        double lower = std::min(ground_from, ground_to), low = lower - 0.4,
               top = lower + height + std::abs(ground_from - ground_to) * 0.5;
        Vec3 middle = (from + to) * 0.5f;
        // The extra 2 cm make neighbouring pieces overlap.
        box(Vec3(middle.x, (low + top) / 2, middle.z), Vec3(thickness, top - low, length / pieces + 0.02),
            color, turn, pattern);
        if (dressed)
            visual_box(Vec3(middle.x, top + 0.06, middle.z),
                       Vec3(thickness + 0.12, 0.12, length / pieces + 0.12), STONE, turn, P::STONE);
    }
}

void MapBuilder::ramp(Vec3 start, double width, double height, double length, Color color, double yaw) {
    float turn = static_cast<float>(yaw);
    // start is the middle of the lower edge, so the centre lies half the length ahead and half the
    // height up.
    Vec3 center = raised(start + from_yaw_forward(turn) * static_cast<float>(length / 2), height / 2);
    // Length and height are the legs and the box is the hypotenuse: 4 m long and 3 m high needs a
    // box of 5 m.
    box(center, Vec3(width, 0.3, std::sqrt(height * height + length * length)), color,
        Vec3(exact::atan2(height, length), yaw, 0));
}

void MapBuilder::foundation(Vec3 base, double yaw, double width, double depth, Color color, P pattern) {
    foundation(base, yaw, {Vec3(-width / 2, 0, -depth / 2), Vec3(width / 2, 0, depth / 2)}, color, pattern);
}

void MapBuilder::foundation(Vec3 base, double yaw, const Aabb& bounds, Color color, P pattern) {
    constexpr double kLeastGap = 0.15;
    Transform place{from_yaw(static_cast<float>(yaw)), raised(base, bounds.min.y)};
    // Starting from the underside keeps the gap from going negative where the ground is higher.
    double low = place.origin.y;
    for (int i = 0; i <= 4; ++i) {
        for (int j = 0; j <= 4; ++j) {
            // Of the 5 by 5 grid, the 16 points of the rim and the middle one are sampled.
            bool rim = i % 4 == 0 || j % 4 == 0, middle = i == 2 && j == 2;
            if (!rim && !middle) continue;
            Vec3 corner(lerp(bounds.min.x, bounds.max.x, i / 4.0f), 0,
                        lerp(bounds.min.z, bounds.max.z, j / 4.0f));
            low = std::min(low, terrain_height(place(corner)));
        }
    }
    // With the underside at 10 m and the lowest ground at 9 m, the gap is 1 m and the height 1.4
    // m. The block then reaches from 10.02 down to 8.62 m, so its foot is buried.
    double gap = place.origin.y - low, height = gap + 0.4;
    if (gap < kLeastGap) return;
    if (pattern == P::by_color)
        pattern = std::max({color.r, color.g, color.b}) < 0.6f ? P::CONCRETE : P::STONE;
    Vec3 size = bounds.size(), center = place(flat(bounds.center()));
    box(raised(center, 0.02 - height / 2), Vec3(size.x + 0.12, height, size.z + 0.12), color, turned(yaw),
        pattern);
}

void MapBuilder::sign(std::string text, Vec3 at, double scale) {
    texts.push_back({std::move(text), at, static_cast<float>(0.01 * scale)});
}

void MapBuilder::glowing_box(Vec3 center, Vec3 size, Color color) {
    int material = material_of({color, P::PLAIN, false, true});
    // No body and no shadow; it stands along the axes.
    parts.push_back({MapForm::box(size), {Mat3(1), center}, material, false});
}

// Change the returned light before adding another, since lights is a vector and may move its
// contents.
MapLight& MapBuilder::light(Vec3 at, Color color, double energy, double range, double attenuation) {
    return lights.emplace_back(MapLight{at, color, static_cast<float>(energy), static_cast<float>(range),
                                        static_cast<float>(attenuation)});
}

}  // namespace game
