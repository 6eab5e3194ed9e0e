/*
 * Builds the parts of a ship in the ship's own frame, where y = 0 is the deck and +z leads
 * forward. The methods take points in that frame and turn them into world positions and angles
 * through `at`, so a part fits whichever way the ship lies. Larger parts are put together from
 * boxes, posts and bars, which go on to the map builder to be drawn or to places to be solid.
 * Round or thin things that block do so with a plainer hidden box. The bow is instead collected as
 * plates, whose meshes are both drawn and put into a body.
 */
#include "game/maps/places/ship_parts.h"

#include "engine/base/exact.h"

namespace game {
namespace {

constexpr Color kIron{0.16f, 0.16f, 0.17f}, kPale{0.82f, 0.82f, 0.79f};

// Plates of sheet metal, each seen from one side.
struct Plates {
    MapMesh mesh;
    // Stores the triangle so that it is seen from the side of `out`, whatever the order of its
    // corners; `out` need only point to the right side. For (0,0,0), (1,0,0), (0,1,0) the cross
    // product is +z: with `out` = +z, b and c are swapped and the normal stays, with -z the order
    // stays and the normal is turned.
    void triangle(Vec3 a, Vec3 b, Vec3 c, Vec3 out) {
        Vec3 normal = glm::cross(b - a, c - a);
        // At the tip of the bow both sides meet, so corners coincide: in the deck's last plate b
        // equals c, and that half has no area and no normal to scale.
        if (glm::length(normal) < 1e-5f) return;
        if (glm::dot(normal, out) > 0)
            std::swap(b, c);  // clockwise
        else
            normal = -normal;
        const uint32_t first = uint32_t(mesh.positions.size());
        for (Vec3 p : {a, b, c}) {
            mesh.positions.push_back(p);
            mesh.normals.push_back(normalise(normal));
            mesh.uv.push_back({p.z, p.y});
        }
        mesh.indices.insert(mesh.indices.end(), {first, first + 1, first + 2});
    }
    // The corners must go round the plate in order, for it is cut along the line from a to c.
    void plate(Vec3 a, Vec3 b, Vec3 c, Vec3 d, Vec3 out) { triangle(a, b, c, out), triangle(a, c, d, out); }
    // Moves the mesh into the builder, so it is to be called once for a set of plates. The form
    // names the mesh by its index, which is why the mesh is pushed first; the caller puts the
    // returned form into a body.
    MapForm place(MapBuilder& b, const Transform& at, Color color, Pattern pattern) {
        b.meshes.push_back(std::move(mesh));
        const MapForm form = MapForm::mesh(int(b.meshes.size()) - 1);
        b._add_part(form, at, b.material_of(color, pattern));
        return form;
    }
};

}  // namespace

void ShipFrame::box(Vec3 middle, Vec3 size, Color color, P pattern, Vec3 rotation) const {
    // The part's own rotation is applied first and the ship's after it, so `rotation` is about the
    // ship's axes.
    places._solid(at(middle), size, color, to_euler(at.basis * from_euler(rotation)), pattern);
}
void ShipFrame::seen(Vec3 middle, Vec3 size, Color color, P pattern, Vec3 rotation) const {
    places.b.visual_box(at(middle), size, color, to_euler(at.basis * from_euler(rotation)), pattern);
}
void ShipFrame::post(Vec3 foot, double radius, double height, Color color, bool solid) const {
    const Vec3 turn = to_euler(at.basis), middle = at(foot + Vec3(0, height / 2, 0));
    places.b.visual_cylinder(middle, radius, height, color, turn, P::METAL, 10);
    // 1.7 radii lie between the square inside the circle (1.41) and the one round it (2): a post
    // of radius 0.42 is 0.84 across and blocks 0.71.
    if (solid) places._solid(middle, Vec3(1.7 * radius, height, 1.7 * radius), color, turn, P::METAL, false);
}
void ShipFrame::bar(Vec3 from, Vec3 to, double thick, Color color, P pattern) const {
    // Already turned into the world, so the angles taken from it need no further at.basis.
    const Vec3 way = at.basis * (to - from);
    places.b.visual_box(at((from + to) * 0.5f), Vec3(thick, thick, glm::length(way)), color,
                        to_euler(looking_along(way)), pattern);
}

// The further forward, the narrower; and lower down it is narrower still and ends sooner.
void ShipFrame::bow(const Bow& it) const {
    constexpr int kStations = 10;
    // The last three in metres.
    constexpr double kRake = 0.22, kFlare = 0.45, kBulwark = 1.05, kBand = 0.9, kThick = 0.14;
    const double length = it.to - it.from;
    // A point of the hull. t goes from 0 at the root to 1 at the tip; low from 0 at the deck to 1
    // at the keel, and stays 0 above the deck. With a half of 14, halfway along it is 14 * 0.75 =
    // 10.5 at the deck and 10.5 * 0.775 = 8.1 at the keel, which ends at 0.78 of the length.
    // `within` draws the point inward and back for the bulwark's inner face, but not across the
    // middle.
    auto side = [&](int station, double y, double way, double within = 0) {
        const double t = double(station) / kStations, low = clamp01(y / it.keel);
        const double half = it.half * (1 - t * t) * (1 - kFlare * t * low);
        return Vec3(way * std::max(half - within, 0.0), y,
                    it.from + length * t * (1 - kRake * low) - within * t);
    };
    Plates hull, band, deck;
    // Heights from the deck, which must rise: the water line has to lie more than 0.9 m below the
    // deck. The second strip, from 0.2 m under the water to 0.9 m over it, is the darker band.
    const double levels[] = {it.keel, it.water - 0.2, it.water + kBand, 0, kBulwark};
    for (int i = 0; i < kStations; ++i) {
        const Vec3 ahead(0, 0, 1);
        for (double way : {-1.0, 1.0}) {
            const Vec3 out = Vec3(way, 0, 0) + ahead * 0.2f;
            for (int k = 0; k < 4; ++k)
                (k == 1 ? band : hull)
                    .plate(side(i, levels[k], way), side(i + 1, levels[k], way),
                           side(i + 1, levels[k + 1], way), side(i, levels[k + 1], way), out);
            const double top = levels[4];
            // As plates show one side only, the bulwark needs an inner face and a rim of its own.
            hull.plate(side(i, 0, way, kThick), side(i + 1, 0, way, kThick), side(i + 1, top, way, kThick),
                       side(i, top, way, kThick), -out);
            hull.plate(side(i, top, way), side(i + 1, top, way), side(i + 1, top, way, kThick),
                       side(i, top, way, kThick), kUp);
        }
        deck.plate(side(i, 0, -1), side(i + 1, 0, -1), side(i + 1, 0, 1), side(i, 0, 1), kUp);
    }
    MapBuilder& b = places.b;
    MapBody& body = b.group_body();
    body.surface = "metal";
    // The plates are in the ship's frame, so the same `at` places both what is drawn and what
    // blocks.
    body.shapes.push_back({hull.place(b, at, it.color, P::PAINT), at});
    body.shapes.push_back({band.place(b, at, it.color.darkened(0.5f), P::PAINT), at});
    body.shapes.push_back({deck.place(b, at, Color{0.42f, 0.39f, 0.35f}, P::METAL), at});

    for (double way : {-1.0, 1.0}) {  // anchors in their pipes
        const int station = 5;
        // Halfway along the bow and 1.6 m below the deck; the pieces are moved along `out` so that
        // the hull does not swallow them.
        const Vec3 p = side(station, -1.6, way), out = normalise(Vec3(way, 0, 0.6));
        const Vec3 turn(0, yaw_front(out), 0);
        seen(p + out * 0.1f, {1.1f, 1.1f, 0.25f}, kIron, P::METAL, turn);
        seen(p + out * 0.3f - Vec3(0, 0.9f, 0), {0.28f, 1.7f, 0.25f}, kIron, P::METAL, turn);
        seen(p + out * 0.3f - Vec3(0, 1.7f, 0), {1.5f, 0.3f, 0.3f}, kIron, P::METAL, turn);
    }
    const double windlass = it.from + 0.42 * length;
    box(Vec3(0, 0.5, windlass), {3.4f, 1, 1.3f}, kIron.lightened(0.12f));
    // The drums are drawn only, the block under them is solid; a quarter turn about z lays them
    // across the ship.
    for (double x : {-1.1, 1.1})
        places.b.visual_cylinder(at(Vec3(x, 0.75, windlass)), 0.7, 0.5, kIron,
                                 to_euler(at.basis * from_euler({0, 0, float(kTurn / 4)})), P::METAL, 12);
}

void ShipFrame::rail(Vec3 from, Vec3 to) const {
    constexpr double kHigh = 1, kApart = 2.6;  // [m]
    const double length = glm::distance(from, to);
    // Ten metres give 4 spans of 2.5 m. At least one is needed, or a short rail would divide by
    // zero below.
    const int spans = std::max(round_i(length / kApart), 1);
    for (int i = 0; i <= spans; ++i)
        seen(lerp(from, to, float(i) / float(spans)) + Vec3(0, kHigh / 2, 0), Vec3(0.05, kHigh, 0.05), kPale);
    for (double y : {0.52, kHigh}) bar(from + Vec3(0, y, 0), to + Vec3(0, y, 0), 0.05, kPale);
    // One thin hidden box blocks for the whole rail. Softness and see_through are set on the body,
    // so it holds nothing else. The box takes only the yaw of the rail, so both ends should be
    // equally high.
    MapBody& body = places.b.group_body();
    body.surface = "metal";
    body.soft = 0.95f;
    body.see_through = true;
    const Vec3 turn(0, yaw_front(to - from), 0);
    places.b.box_shape(body, at((from + to) * 0.5f + Vec3(0, kHigh / 2, 0)), Vec3(0.08, kHigh, length), kPale,
                       to_euler(at.basis * from_euler(turn)), P::METAL, false);
}

void ShipFrame::hatch(double x, double z, double width, double length, Color cover) const {
    constexpr double kHigh = 1.05;
    constexpr int kLids = 4;
    box(Vec3(x, kHigh / 2, z), Vec3(width, kHigh, length), cover.darkened(0.3f));
    // A length of 12 gives lids of 3 with middles at -4.5, -1.5, 1.5 and 4.5, each 2.88 long to
    // leave a gap.
    const double lid = length / kLids;
    for (int i = 0; i < kLids; ++i)
        box(Vec3(x, kHigh + 0.09, z + (i + 0.5) * lid - length / 2), Vec3(width + 0.3, 0.18, lid - 0.12),
            cover, P::PAINT);
}

void ShipFrame::derrick(double z, double apart, double height, double boom, Color color) const {
    for (double x : {-apart / 2, apart / 2}) {
        post(Vec3(x, 0, z), 0.42, height, color, true);
        // The booms lean inward: posts 10 m apart stand at 5 to each side, their heads at 2.75.
        // Only the posts block.
        const Vec3 heel(x, 1.6, z + 0.6), head(0.55 * x, height - 1.2, z + boom);
        bar(heel, head, 0.3, color);
        bar(Vec3(x, height, z), head, 0.06, kIron);
        bar(head, Vec3(0.55 * x, 3.4, z + boom), 0.05, kIron);
        seen(Vec3(0.55 * x, 3.2, z + boom), {0.35f, 0.6f, 0.35f}, kIron);
    }
    bar(Vec3(-apart / 2, height - 0.4, z), Vec3(apart / 2, height - 0.4, z), 0.5, color);
}

void ShipFrame::mast(Vec3 foot, double height, Color color) const {
    post(foot, 0.22, height, color, true);
    for (double share : {0.62, 0.86}) {
        // The higher yard is the shorter: 1.64 m to each side at 0.62 of the height, 1.01 m at
        // 0.86.
        const double half = 2.6 * (1.25 - share);
        bar(foot + Vec3(-half, share * height, 0), foot + Vec3(half, share * height, 0), 0.12, color);
    }
    seen(foot + Vec3(0, 0.74 * height, 0.5), {2.4f, 0.22f, 0.28f}, kPale);  // its radar
    seen(foot + Vec3(0, 0.74 * height - 0.3, 0.25), {0.3f, 0.4f, 0.7f}, color);
    post(foot + Vec3(0, height, 0), 0.04, 2, kIron);
}

void ShipFrame::funnel(Vec3 foot, double height, Color color) const {
    const Vec3 turn = to_euler(at.basis);
    auto ring = [&](double from, double to, double radius, Color paint) {
        places.b.visual_cylinder(at(foot + Vec3(0, (from + to) / 2, 0)), radius, to - from, paint, turn,
                                 P::PAINT, 16);
    };
    ring(0, 0.5 * height, 1.5, color);
    ring(0.5 * height, 0.72 * height, 1.52, kPale);
    ring(0.72 * height, height, 1.5, kIron);
    places._solid(at(foot + Vec3(0, height / 2, 0)), Vec3(2.5, height, 2.5), color, turn, P::METAL, false);
}

void ShipFrame::lifeboat(Vec3 middle) const {
    constexpr Color kOrange{0.88f, 0.38f, 0.12f};
    box(middle, {1.9f, 0.9f, 5.2f}, kOrange, P::PAINT);
    box(middle + Vec3(0, 0.75f, -0.2f), {1.5f, 0.7f, 3.4f}, kOrange.lightened(0.12f), P::PAINT);
    for (float end : {-1.0f, 1.0f}) {
        // An eighth of a turn brings a corner to the front, which gives the boat pointed ends.
        seen(middle + Vec3(0, 0.05f, end * 2.7f), {1.3f, 0.7f, 0.7f}, kOrange, P::PAINT, Vec3(0, 0.785f, 0));
        // Scaling x by 0.86 sets the foot nearer the middle of the ship on either side: a boat at
        // 10 has it at 8.6. The top is as high as the hook, so the arm lies level.
        const Vec3 foot(middle.x * 0.86f, 0, middle.z + end * 1.7f),
            top = foot + Vec3(0, middle.y + 1.9f, 0), hook = middle + Vec3(0, 1.9f, end * 1.7f);
        bar(foot, top, 0.22, kPale), bar(top, hook, 0.2, kPale);
        bar(hook, hook - Vec3(0, 1.6f, 0), 0.05, kIron);
    }
}

}  // namespace game
