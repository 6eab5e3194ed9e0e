/*
 * Searches a built world for spots where what is seen and what stops a bullet disagree. Looks
 * copies the drawn surfaces into bodies on layers of their own, so that rays with different masks
 * can compare sight with collision. sight_faults then drops rays over a jittered grid, and from
 * each floor with room to stand it asks hidden_inside and stopped_in_the_air. The rows run as
 * parallel jobs, and their findings are put together afterwards. The copies must be in place and
 * the physics world settled before the first ray.
 */
#include "tools/worlds/played/sight_faults.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <optional>

#include "engine/base/jobs.h"
#include "engine/physics/physics.h"
#include "engine/scene/drawable.h"
#include "game/shared/posture.h"

using namespace game;

namespace {

constexpr BodyLayers kSeen = 1u << 20, kLeaves = 1u << 21;  // what can be seen lies there, and nothing else
constexpr BodyLayers kStops = collision::world | collision::bullets;
constexpr float kEyes = shape_of(Posture::stands).eyes, kHeight = shape_of(Posture::stands).height;

PhysicsWorld& world() { return PhysicsWorld::of_current(); }

// Copies of all that is drawn from near by and hides what is behind it.
class Looks {
public:
    // The bodies are added under the given root and stay there after this object is gone.
    explicit Looks(Placed& to) : to_(to) {
        for (MeshObject* it : to.find_all<MeshObject>())
            if (it->mesh() && from_near(*it))
                for (size_t i = 0; i < it->mesh()->surfaces.size(); ++i)
                    add(*it->mesh(), i, it->material_of(i), it->world());
        // Each instance gets a body of its own, and a material set on the object goes before that
        // of the surface.
        for (InstancedMesh* it : to.find_all<InstancedMesh>())
            if (it->mesh && from_near(*it))
                for (size_t i = 0; i < it->mesh->surfaces.size(); ++i)
                    for (const InstancedMesh::Instance& one : it->instances)
                        add(*it->mesh, i,
                            it->look().material ? it->look().material : it->mesh->surfaces[i].material,
                            it->world() * placed(one.rows));
    }

private:
    // What is drawn only from some distance on is left out, or coarse far versions would count as
    // seen from near by.
    static bool from_near(const Drawable& it) { return it.visible_in_world() && it.look().range.begin <= 0; }
    // The floats are three rows of four with the shift at the end of each, while Mat3 takes
    // columns: r[0], r[4], r[8] are the first.
    static Transform placed(const float* r) {
        return {Mat3(r[0], r[4], r[8], r[1], r[5], r[9], r[2], r[6], r[10]), {r[3], r[7], r[11]}};
    }

    void add(const Mesh& mesh, size_t number, const MaterialPtr& look, const Transform& at) {
        const Surface& surface = mesh.surfaces[number];
        const std::string_view program = look ? std::string_view(look->program) : "";
        // Blended surfaces and those that turn to the viewer give no fixed, solid cover. A surface
        // without material counts as opaque.
        if (look && (look->blend != Blend::opaque || look->facing != Facing::fixed)) return;
        if (surface.indices.empty() || program == "water" || program == "grass") return;
        StaticBody& body = to_.add<StaticBody>();
        body.surface = mesh.name.empty() ? "something" : mesh.name;
        // Leaves lie apart because hidden_inside looks through them, while stopped_in_the_air lets
        // them hide a head.
        body.set_layers(program == "leaves" ? kLeaves : kSeen, 0);
        const float scale = glm::length(at.basis[0]);
        const auto as_long = [&](Vec3 axis) { return std::abs(glm::length(axis) - scale) < 1e-3f * scale; };
        if (!as_long(at.basis[1]) || !as_long(at.basis[2])) {  // shapes are never stretched
            // With unequal axes the points themselves are moved into the world, so this shape fits
            // one placement only and is not shared.
            std::vector<Vec3> points = surface.positions;
            for (Vec3& p : points) p = at(p);
            body.add_shape(triangle_shape(std::move(points), surface.indices));
            return;
        }
        // Evenly scaled copies of a surface share one shape, built at the first of them.
        ShapePtr& shape = shapes_[&surface];
        if (!shape) shape = triangle_shape(surface.positions, surface.indices);
        body.add_shape(shape);
        body.set_world(at);
    }
    Placed& to_;
    std::map<const Surface*, ShapePtr> shapes_;
};

bool is_free(Vec3 from, Vec3 to, BodyLayers layers) { return !world().ray(from, to, {.mask = layers}); }

bool has_room(Vec3 feet) {
    constexpr float kRadius = 0.3f, kOver = 0.1f;  // [m]
    // Shortened and lifted, so that the floor under the feet does not count as an obstacle. Being
    // static, it is built once for all jobs.
    static const ShapePtr body = capsule_shape(kRadius, kHeight - 2 * kOver);
    return !world().overlaps(*body, {Mat3(1), feet + Vec3(0, kHeight / 2 + kOver, 0)},
                             {.mask = collision::world});
}

// Judges only the first thing hit: if that is steeper than about 45 degrees or too cramped,
// nothing lower is tried.
std::optional<Vec3> floor_below(Vec3 p, float deep) {
    constexpr float kFlat = 0.7f;
    const Hit floor = world().ray(p, p - Vec3(0, deep, 0), {.mask = collision::world});
    if (!floor || floor.normal.y < kFlat || !has_room(floor.point)) return {};
    return floor.point;
}

struct Found {
    std::string what;
    Vec3 at{0};
    const Body* in = nullptr;
};

// Leaves, fences and glass, and the unseen wall round an arena, behind which nobody stands.
bool may_stop(const Hit& hit) {
    constexpr float kHigh = 20;  // [m]
    const engine::Shape& shape = *hit.body->shapes()[size_t(hit.shape)].shape;
    return hit.body->soft < 1 || hit.body->see_through || hit.body->surface_of(hit.shape) == "arame" ||
           (shape.kind == engine::Shape::Kind::box && shape.size.y > kHigh);
}

// A head that is seen as a whole over something that stops the bullet for it.
std::optional<Found> stopped_in_the_air(Vec3 eye, Vec3 way) {
    constexpr float kReach = 25, kNear = 0.5f, kHead = 0.13f;  // [m]
    const Hit first = world().ray(eye, eye + kReach * way, {.mask = kStops});
    if (!first || first.distance < kNear || may_stop(first)) return {};
    // Tries somebody standing close behind the obstacle, then further off. The search for a floor
    // starts half a metre above the height of the hit and goes 3 m down.
    for (const float behind : {0.7f, 1.5f, 3.0f}) {
        const std::optional<Vec3> feet = floor_below(first.point + behind * way + Vec3(0, 0.5f, 0), 3);
        if (!feet) continue;
        const Vec3 head = *feet + Vec3(0, kEyes, 0);
        // Asked again for the head itself, since the line to it may meet something other than the
        // first ray did.
        const Hit hit = world().ray(eye, head, {.mask = kStops});
        if (!hit || may_stop(hit)) continue;
        const Vec3 aside = kHead * normalise(glm::cross(head - eye, kUp)), up = kHead * kUp;
        const Vec3 parts[] = {head, head + aside, head - aside, head + up, head - up};
        // All five points must be seen and none reached by a bullet, so a head partly in cover is
        // not reported.
        if (std::ranges::all_of(parts, [&](Vec3 part) { return is_free(eye, part, kSeen | kLeaves); }) &&
            std::ranges::none_of(parts, [&](Vec3 part) { return is_free(eye, part, kStops); }))
            return Found{"one sees people past it whom no bullet reaches", hit.point, hit.body};
    }
    return {};
}

// A place that bullets reach from all sides, and glances from none; or ground that lies over what carries people.
std::optional<Found> hidden_inside(Vec3 feet) {
    constexpr int kSides = 8;
    constexpr float kOutside = 2.5f, kChest = 1.1f, kDeep = 0.35f;  // [m]
    const Vec3 eye = feet + Vec3(0, kEyes, 0), chest = feet + Vec3(0, kChest, 0);
    int open = 0, hidden = 0;
    std::string in;
    for (int i = 0; i < kSides; ++i) {
        const Vec3 out = kOutside * from_yaw_front(2 * kPi * float(i) / kSides);
        // Only sides from which a bullet reaches both chest and eyes are counted; behind a real
        // wall, being hidden is right.
        if (!is_free(chest + out, chest, kStops) || !is_free(eye + out, eye, kStops)) continue;
        ++open;
        const Hit hides = world().ray(chest + out, chest, {.mask = kSeen});
        if (!hides || is_free(eye + out, eye, kSeen)) continue;
        ++hidden;
        in = hides.body->surface;
    }
    // At least five sides must be open, and more than four fifths of them hidden: 7 of 8, or 5 of
    // 5.
    if (open > kSides / 2 && hidden > 0.8f * float(open))
        return Found{"one stands inside of " + in + " and sees out", feet};
    // The second case: looking down from the eyes, a drawn surface that faces up lies more than
    // 0.35 m above the feet.
    const Hit ground = world().ray(eye, feet - Vec3(0, 0.2f, 0), {.mask = kSeen});
    if (ground && ground.point.y > feet.y + kDeep && ground.normal.y > 0.7f)
        return Found{
            fmt::format("people stand {:.1f} m deep in {}", ground.point.y - feet.y, ground.body->surface),
            feet};
    return {};
}

// The prop there, or the size of what else is met.
std::string name_of(const MapBuilder& b, Vec3 p, const Body& body) {
    // The point is taken into each prop's own space, scale included, and tested against its box
    // grown by 0.1 m. The first prop that holds it gives the name.
    constexpr float kAround = 0.1f, kLargest = 30;  // [m]
    for (const MapProp& it : b.props)
        if (const Aabb box = b.prop_box(it.id); flat_distance(it.at.origin, p) < kLargest && !box.empty() &&
                                                box.grown(kAround).contains(it.at.inverse()(p) / it.scale))
            return std::string(it.id);
    Aabb all;
    for (const PlacedShape& it : body.shapes()) all.add(it.shape->bounds().moved_by(it.at));
    const Vec3 size = all.size();
    return fmt::format("something of {:.1f} x {:.1f} x {:.1f} m", size.x, size.y, size.z);
}

}  // namespace

std::vector<Fault> sight_faults(Placed& root, const MapBuilder& b, float apart) {
    constexpr float kHigh = 200, kLow = -20, kStorey = 0.5f;  // [m]
    constexpr int kWays = 10, kLeast = 2, kStoreys = 12;
    const Looks looks(root);
    // Must come after the copies are added and before any ray is cast.
    world().settle();
    Aabb all;
    // Only origins are gathered, not extents, so the grid spans the outermost origins and not the
    // full size of what stands there.
    for (const MapBody& it : b.bodies)
        if (!it.shapes.empty()) all.add((it.at * it.shapes[0].at).origin);
    for (const MapProp& it : b.props) all.add(it.at.origin);

    // One more than the whole steps that fit, to cover the rest: 100 m at 3 m apart gives 34.
    const int wide = int(all.size().x / apart) + 1, deep = int(all.size().z / apart) + 1;
    std::vector<std::vector<Found>> found(static_cast<size_t>(deep));
    Jobs::each(found.size(), [&](size_t row) {
        // Seeded by the row, and each row writes to its own list. The result does not depend on
        // the order of the jobs, and no lock is needed.
        Rng rng(row);
        for (int column = 0; column < wide; ++column) {
            const float x = all.min.x + apart * (float(column) + float(rng.real())),
                        z = all.min.z + apart * (float(row) + float(rng.real()));
            float top = kHigh;
            for (int i = 0; i < kStoreys; ++i) {
                const Hit floor = world().ray({x, top, z}, {x, kLow, z}, {.mask = collision::world});
                if (!floor) break;
                // Moved down before the floor is judged, so that a rejected one is passed too and
                // the next ray starts half a metre beneath it.
                top = floor.point.y - kStorey;
                if (floor.normal.y < 0.7f || !has_room(floor.point)) continue;
                if (auto it = hidden_inside(floor.point)) found[row].push_back(*it);
                const Vec3 eye = floor.point + Vec3(0, kEyes, 0);
                for (int k = 0; k < kWays; ++k) {
                    Vec3 way = from_yaw_front(float(rng.real(0, 2 * 3.14159265358979)));
                    // From about 14 degrees down to 9 degrees up.
                    way.y = float(rng.real(-0.25, 0.15));
                    if (auto it = stopped_in_the_air(eye, normalise(way))) found[row].push_back(*it);
                }
            }
        }
    });

    // One line for each thing, the worst first.
    struct Heap {
        Found first;
        int count = 0;
    };
    constexpr float kOne = 6;  // [m]
    std::vector<Heap> heaps;
    for (const auto& row : found)
        for (const Found& it : row) {
            const auto same = std::ranges::find_if(heaps, [&](const Heap& heap) {
                // Findings on the same body are one heap however far apart they are. Those without
                // a body, as hidden_inside returns them, join when within 6 m of the heap's first,
                // whose words and position stand for all.
                return heap.first.in == it.in && (it.in || glm::distance(heap.first.at, it.at) < kOne);
            });
            if (same == heaps.end())
                heaps.push_back({it, 1});
            else
                ++same->count;
        }
    std::ranges::sort(heaps, std::greater(), &Heap::count);
    std::vector<Fault> faults;
    // A thing met only once is dropped.
    for (const Heap& it : heaps)
        if (it.count >= kLeast)
            faults.push_back({fmt::format("{}{}, {} times",
                                          it.first.in ? name_of(b, it.first.at, *it.first.in) + ": " : "",
                                          it.first.what, it.count),
                              it.first.at});
    return faults;
}
