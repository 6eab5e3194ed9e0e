/*
 * Builds two planes and a parachute, the planes entirely from numbers. Tables of cross-sections
 * and edges go through loft() and wing(), which return skins with their triangles turned the right
 * way; _mesh() gives each a material and hangs it in the tree. x points to the right, y up and the
 * nose toward -z. make() picks and builds a plane, and the hubs that _engine() notes in _props are
 * what frame() turns afterwards. The parachute comes from a model file, and inflate() animates its
 * scale.
 */
#include "game/vehicles/aircraft.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/base/cache.h"
#include "engine/scene/resources.h"
#include "engine/tree/timing.h"

namespace game {
namespace {

using Section = Aircraft::Section;

constexpr float kTurn = 28;  // [rad/s] of the propellers
// Growth of whatever lies on the hull, such as glass. At a half width of 1.9 it stands out by
// about 0.023, enough to keep the two surfaces from flickering through each other.
constexpr float kOverSkin = 1.012f;
constexpr float kSides[] = {-1, 1};

// Runs from the leading edge over the upper side to the trailing edge and back below. wing() joins
// neighbours and closes the ring itself, so the order matters and the first point is not repeated.
constexpr Vec2 PROFILE[] = {  // along the chord, and of half the thickness
    {0, 0},     {0.03f, 0.55f},  {0.15f, 0.95f}, {0.35f, 1},      {0.65f, 0.7f},
    {1, 0.08f}, {0.65f, -0.35f}, {0.35f, -0.5f}, {0.15f, -0.45f}, {0.03f, -0.3f}};

// From nose to tail: place along z, half width, half height, height of the middle, and the
// exponent for superellipse(). The build functions pick rows by number for the glass and stripes,
// so a row put in between moves those too.
constexpr Section TRANSPORT[] = {{-14.6f, 0.25f, 0.25f, -0.1f},
                                 {-14.1f, 0.95f, 0.9f, -0.05f},
                                 {-13.2f, 1.55f, 1.55f, 0.05f, 2.2f},
                                 {-11.8f, 1.9f, 1.95f, 0.15f, 2.4f},
                                 {-9, 2.05f, 2.1f, 0.15f, 2.6f},
                                 {3, 2.05f, 2.1f, 0.15f, 2.6f},
                                 {5.5f, 1.9f, 1.8f, 0.5f, 2.4f},
                                 {8.5f, 1.35f, 1.25f, 1.15f, 2.2f},
                                 {11, 0.7f, 0.75f, 1.75f},
                                 {12.4f, 0.2f, 0.35f, 2}};
constexpr Section SUPPLY[] = {{-7.8f, 0.2f, 0.2f, 0},         {-7.4f, 0.75f, 0.7f, 0.05f, 2.5f},
                              {-6.4f, 1.15f, 1.2f, 0.15f, 4}, {-4.5f, 1.3f, 1.4f, 0.2f, 5},
                              {3, 1.3f, 1.4f, 0.2f, 5},       {5.5f, 0.9f, 0.95f, 0.75f, 4},
                              {7.4f, 0.35f, 0.45f, 1.2f, 3},  {7.9f, 0.1f, 0.2f, 1.3f}};

// Mirrors a place given for the right: with side -1, x = 19.5 becomes -19.5. The mirroring also
// reverses the sense of the triangles, which seen_from_outside() sets right again.
Vec3 on_side(Vec3 right, float side) { return {right.x * side, right.y, right.z}; }

// All triangles have the same sense of rotation: if they face inward, all are turned.
Surface seen_from_outside(Surface it) {
    Vec3 middle{0};
    for (const Vec3& p : it.positions) middle += p / float(it.positions.size());
    float outward = 0;
    for (size_t i = 0; i < it.indices.size(); i += 3) {
        const Vec3 a = it.positions[it.indices[i]], b = it.positions[it.indices[i + 1]],
                   c = it.positions[it.indices[i + 2]];
        // Each triangle votes with its area on whether its normal points away from the middle. One
        // vote decides for all, so a shape whose triangles disagree among themselves cannot be
        // mended here. In the end the corners run clockwise as seen from outside.
        outward -= glm::dot(glm::cross(b - a, c - a), (a + b + c) / 3.0f - middle);
    }
    if (outward < 0)
        for (size_t i = 0; i < it.indices.size(); i += 3) std::swap(it.indices[i + 1], it.indices[i + 2]);
    make_normals(it, radians(50));
    return it;
}

// Bends a sine or cosine so that a circle becomes a rounded box. Exponent 2 changes nothing; with
// 4, the 0.707 at 45 degrees becomes 0.841, nearer to the corner. The power is taken of the
// absolute value, since a negative base with a broken exponent gives no number; the sign is put
// back after. The exponent must be above 0.
float superellipse(float direction, float exponent) {
    return std::copysign(std::pow(std::abs(direction), 2 / exponent), direction);
}

}  // namespace

// --- shapes ------------------------------------------------------------------------------------------------

Surface Aircraft::loft(std::span<const Section> sections, const Arc& arc) {
    // A full turn shares its first and last point, so 28 segments need 28 points in each ring. An
    // open arc needs one more: 12 segments, 13 points.
    const bool full = std::abs(arc.to - arc.from - 2 * kPi) < 0.001f;
    const auto segments = uint32_t(arc.segments), ring = segments + (full ? 0 : 1);
    Surface it;
    for (const Section& s : sections)
        for (uint32_t i = 0; i < ring; ++i) {
            // Angle 0 is the right side and 90 degrees the top, so an arc from 38 to 142 lies over
            // the roof. Growth widens the section about its middle but leaves the middle's height
            // alone.
            const float angle = lerp(arc.from, arc.to, float(i) / float(segments));
            it.positions.push_back({superellipse(std::cos(angle), s.e) * s.a * arc.growth,
                                    superellipse(std::sin(angle), s.e) * s.b * arc.growth + s.c, s.z});
        }
    const auto rows = uint32_t(sections.size());
    for (uint32_t row = 0; row + 1 < rows; ++row)
        for (uint32_t i = 0; i < segments; ++i) {
            // The remainder leads the last segment of a full ring back to its first point. In an
            // open arc i + 1 stays below `ring`, so nothing wraps.
            const uint32_t a = row * ring, b = a + ring, j = (i + 1) % ring;
            it.add_triangle(a + i, b + i, b + j);
            it.add_triangle(a + i, b + j, a + j);
        }
    // Only a closed hull gets ends, each a fan around the mean of its ring. The fan at the far end
    // runs the other way, so that all triangles keep the one sense seen_from_outside() relies on.
    if (full)
        for (const bool last : {false, true}) {
            const uint32_t first = last ? (rows - 1) * ring : 0;
            Vec3 mean{0};
            for (uint32_t i = 0; i < ring; ++i) mean += it.positions[first + i] / float(ring);
            const auto middle = uint32_t(it.positions.size());
            it.positions.push_back(mean);
            for (uint32_t i = 0; i < ring; ++i) {
                const uint32_t a = first + i, b = first + (i + 1) % ring;
                it.add_triangle(middle, last ? b : a, last ? a : b);
            }
        }
    return seen_from_outside(std::move(it));
}

// Lays the same profile on both edges, joins them and closes both ends with fans from the leading
// edge. `up` is the direction of the thickness, `along` that of the chord. With chord 4.6 and
// thickness 0.62 the highest point lies 1.61 behind the leading edge and 0.31 above it, the lowest
// 0.155 below.
Surface Aircraft::wing(const Edge& root, const Edge& tip, Vec3 up, Vec3 along) {
    constexpr auto kPoints = uint32_t(std::size(PROFILE));
    Surface it;
    for (const Edge* edge : {&root, &tip})
        for (const Vec2 p : PROFILE)
            it.positions.push_back(edge->at + along * (p.x * edge->chord) +
                                   up * (p.y * edge->thickness * 0.5f));
    for (uint32_t i = 0; i < kPoints; ++i) {
        const uint32_t j = (i + 1) % kPoints, b = kPoints;
        it.add_triangle(i, b + i, b + j);
        it.add_triangle(i, b + j, j);
    }
    for (uint32_t k = 1; k + 1 < kPoints; ++k) {
        it.add_triangle(0, k, k + 1);
        it.add_triangle(kPoints, kPoints + k + 1, kPoints + k);
    }
    return seen_from_outside(std::move(it));
}

// --- looks -------------------------------------------------------------------------------------------------

MaterialPtr Aircraft::paint(Color color, float roughness, float metallic) {
    static Cache<std::string, MaterialPtr> known{Lifetime::run};
    // Colours that agree to three decimals, and the other two values to two, share one material,
    // such as p0.380_0.410_0.420_0.62_0.30. Whoever alters a material from here alters it for all
    // its users.
    const std::string key =
        fmt::format("p{:.3f}_{:.3f}_{:.3f}_{:.2f}_{:.2f}", color.r, color.g, color.b, roughness, metallic);
    return known.get(key, [&] {
        MaterialPtr it = make_material(color, roughness, metallic);
        const TexturePtr plates = load_texture("assets/realistic/textures/metal_plate_02_nor.jpg", false);
        // Without the plate texture the plain paint serves, and is kept under the key like any
        // other.
        if (!plates) return it;
        it->set("normal_tex", plates);
        it->set("normal_scale", 0.7);
        it->set("roughness_tex", load_texture("assets/realistic/textures/metal_plate_02_arm.jpg", false));
        it->set("roughness_channel", 1);
        // loft() and wing() set no texture coordinates, so the plates are projected along the axes
        // instead.
        it->set("triplanar", 1);
        it->set("uv_scale", Vec2(0.22f));
        return it;
    });
}

MaterialPtr Aircraft::glass() {
    static Cache<int, MaterialPtr> known{Lifetime::run};
    return known.get(0, [] { return make_material({0.05f, 0.07f, 0.09f}, 0.06f, 0.6f); });
}

// Hangs the shape on `on`, or on the aircraft itself when that is null. The tree owns the result;
// callers only adjust it.
MeshObject& Aircraft::_mesh(Surface shape, const MaterialPtr& look, Placed* on) {
    MeshObject& it = (on ? *on : *this).add<MeshObject>(make_mesh(std::move(shape)));
    it.change().material = look;
    return it;
}

PointLight& Aircraft::_light(Vec3 at, Color color) {
    const MaterialPtr glow = make_material(color);
    glow->unshaded = true;
    MeshObject& bulb = _mesh(sphere_surface(0.12f, 12, 8), glow);
    // The light sits in the middle of this bulb, which therefore must not cast a shadow.
    bulb.change().shadow = Shadow::off;
    bulb.set_position(at);
    PointLight& light = add<PointLight>();
    light.color = color;
    light.energy = 2;
    light.range = 4;
    light.set_position(at);
    return light;
}

// Housing, intake and spinner scale with the radius, and `at` is the middle of the housing's
// front. Everything that turns hangs on the hub, a little ahead of it.
void Aircraft::_engine(const Engine& it, const MaterialPtr& body, const MaterialPtr& dark) {
    const float r = it.radius;
    const Section housing[] = {{-0.15f, 0.55f * r, 0.55f * r, 0},
                               {0, r, r, 0},
                               {0.7f * it.length, 0.95f * r, r, 0},
                               {it.length, 0.35f * r, 0.5f * r, 0.2f * r}};
    const Section intake[] = {{0.1f, 0.4f * r, 0.25f * r, -0.8f * r},
                              {0.5f * it.length, 0.45f * r, 0.3f * r, -0.7f * r}};
    _mesh(loft(housing, {.segments = 16}), body).set_position(it.at);
    _mesh(loft(intake, {.segments = 10}), dark).set_position(it.at);

    Placed& hub = add<Placed>();
    hub.set_position(it.at - Vec3(0, 0, 0.25f));
    const Section spinner[] = {
        {-0.55f, 0.02f, 0.02f, 0}, {-0.3f, 0.35f * r, 0.35f * r, 0}, {0, 0.5f * r, 0.5f * r, 0}};
    _mesh(loft(spinner, {.segments = 12}), body, &hub);
    const Surface blade = wing({{-0.17f, 0.4f * r, 0}, 0.34f, 0.07f},
                               {{-0.09f, it.propeller, 0}, 0.18f, 0.03f}, {0, 0, -1}, {1, 0, 0});
    for (int i = 0; i < it.blades; ++i) {
        // Two turns need two objects: the inner yaw twists the blade about its own length, then
        // the holder swings it round the hub. Four blades stand at 0, 90, 180 and 270 degrees.
        Placed& holder = hub.add<Placed>();
        holder.set_rotation({0, 0, 2 * kPi * float(i) / float(it.blades)});
        _mesh(blade, dark, &holder).set_yaw(0.35f);
    }
    static const MaterialPtr blur = [] {
        MaterialPtr made = make_material({0.1f, 0.1f, 0.1f, 0.14f});
        made->blend = Blend::alpha;
        made->two_sided = true;
        return made;
    }();
    // A faint disc as wide as the propeller stands for the blur of the blades. The pitch turns its
    // axis from y to that of the hub.
    MeshObject& disc = _mesh(cylinder_surface(it.propeller, it.propeller, 0.01f, 32), blur, &hub);
    disc.set_pitch(kPi / 2);
    disc.change().shadow = Shadow::off;
    _props.push_back(&hub);
}

// --- the planes --------------------------------------------------------------------------------------------

std::unique_ptr<Aircraft> Aircraft::make(std::string_view kind) {
    // Anything but "drop" gives the transport, unknown names too.
    auto it = engine::make<Aircraft>();
    it->set_blended(true);
    kind == "drop" ? it->build_supply_plane() : it->build_transport();
    return it;
}

void Aircraft::frame(float dt) {
    // About 4.5 turns a second, clockwise as seen from behind. The remainder keeps the angle
    // within one turn, so it does not lose precision as time goes on.
    for (Placed* hub : _props) hub->set_rotation({0, 0, std::fmod(hub->rotation().z - kTurn * dt, 2 * kPi)});
}

void Aircraft::build_transport() {
    const MaterialPtr body = paint({0.38f, 0.41f, 0.42f}, 0.62f, 0.3f),
                      belly = paint({0.3f, 0.32f, 0.33f}, 0.7f, 0.25f),
                      dark = paint({0.07f, 0.07f, 0.07f}, 0.5f, 0.4f);
    _mesh(loft(TRANSPORT, {.segments = 28}), body);
    // The windscreen reuses the third and fourth rows of the hull, so it follows the hull's shape
    // between z = -13.2 and -11.8.
    _mesh(loft(std::span(TRANSPORT).subspan(2, 2), {12, radians(38), radians(142), kOverSkin}), glass());
    const Section side_window[] = {{-11.6f, 1.92f, 1.97f, 0.15f, 2.4f}, {-10.6f, 1.98f, 2.04f, 0.15f, 2.5f}};
    // One window on each side: 18 to 42 degrees on the right, and its mirror image, 138 to 162, on
    // the left.
    for (const float from : {18.0f, 138.0f})
        _mesh(loft(side_window, {3, radians(from), radians(from + 24), kOverSkin}), glass());
    const Section gear[] = {{-4.5f, 0.45f, 0.6f, -1.2f},
                            {-3.5f, 0.6f, 0.75f, -1.25f},
                            {2.5f, 0.6f, 0.75f, -1.25f},
                            {3.5f, 0.4f, 0.55f, -1.1f}};
    for (const float side : kSides) {
        _mesh(loft(gear, {.segments = 14}), belly).set_position({1.75f * side, 0, 0});
        // The root lies at x = 0.5, well inside a hull with a half width of 2.05, so no gap shows
        // where they meet.
        _mesh(wing({on_side({0.5f, 2.15f, -3.8f}, side), 4.6f, 0.62f},
                   {on_side({19.5f, 2.35f, -2.6f}, side), 2.3f, 0.26f}),
              body);
        // Hubs 5.2 apart with blades of 2.05 leave 1.1 between neighbouring propellers, and the
        // inner ones clear the hull by 1.5.
        for (const float out : {5.6f, 10.8f})
            _engine({on_side({out, 1.75f, -6.6f}, side), 5.2f, 0.62f, 4, 2.05f}, body, dark);
        _mesh(wing({on_side({0.3f, 2.3f, 9.4f}, side), 3.4f, 0.32f},
                   {on_side({7, 2.5f, 11}, side), 1.7f, 0.14f}),
              body);
    }
    // With `up` to the side the wing stands upright and becomes the fin.
    _mesh(wing({{0, 2.4f, 7.6f}, 5.2f, 0.45f}, {{0, 8.6f, 11.6f}, 2.2f, 0.2f}, {1, 0, 0}), body);
    // Red on the left and green on the right, as aircraft carry them, with white on top of the
    // fin.
    _light({-19.6f, 2.35f, -1.6f}, {1, 0.1f, 0.1f});
    _light({19.6f, 2.35f, -1.6f}, {0.1f, 1, 0.2f});
    _light({0, 8.7f, 12.8f}, {1, 1, 1});
}

void Aircraft::build_supply_plane() {
    const MaterialPtr white = paint({0.86f, 0.87f, 0.85f}, 0.45f, 0.2f),
                      orange = paint({0.95f, 0.42f, 0.08f}, 0.45f, 0.2f),
                      dark = paint({0.07f, 0.07f, 0.07f}, 0.5f, 0.4f);
    _mesh(loft(SUPPLY, {.segments = 24}), white);
    for (const Vec2 arc : {Vec2(-22, 4), Vec2(158, 184)})
        _mesh(loft(std::span(SUPPLY).subspan(2, 3), {4, radians(arc.x), radians(arc.y), 1.01f}), orange);
    _mesh(loft(std::span(SUPPLY).subspan(1, 2), {12, radians(35), radians(145), kOverSkin}), glass());
    for (const float side : kSides) {
        _mesh(wing({on_side({0.4f, 1.55f, -2.6f}, side), 2.8f, 0.42f},
                   {on_side({11, 1.65f, -2}, side), 1.6f, 0.2f}),
              white);
        // An orange sleeve over the wing's tip. It must stay a little larger than the white wing
        // inside, which at x = 10.2 has a chord of about 1.69 and a thickness of 0.217.
        _mesh(wing({on_side({10.2f, 1.64f, -2.05f}, side), 1.7f, 0.22f},
                   {on_side({11.05f, 1.66f, -1.98f}, side), 1.6f, 0.2f}),
              orange);
        _engine({on_side({3.3f, 1.25f, -4.4f}, side), 3.6f, 0.45f, 3, 1.45f}, orange, dark);
        MeshObject& strut = _mesh(box_surface({0.12f, 0.12f, 4.2f}), white);
        strut.set_position(on_side({1.2f, -0.6f, -1.4f}, side));
        const Vec3 way = on_side({4.4f, 2.05f, 0}, side);
        // set_local() replaces the whole placement, so the position set before is read back and
        // kept.
        strut.set_local({looking_along(way), strut.position()});
        _mesh(wing({on_side({3, 0.6f, 5.2f}, side), 2.2f, 0.22f}, {on_side({3, 3, 6}, side), 1.3f, 0.14f},
                   {1, 0, 0}),
              orange);
    }
    // Reaches across both fins in one piece, hence outside the loop over the sides.
    _mesh(wing({{-3, 1.25f, 5.6f}, 1.7f, 0.2f}, {{3, 1.25f, 5.6f}, 1.7f, 0.2f}), white);
    _light({-11.1f, 1.66f, -1.2f}, {1, 0.1f, 0.1f});
    _light({11.1f, 1.66f, -1.2f}, {0.1f, 1, 0.2f});

    PointLight& beacon = _light({0, -1.25f, 0}, {1, 0.5f, 0.1f});
    // Half a second of fading and a flash of 0.05 s repeat every 0.55 s. Only the light's energy
    // changes; the bulb's glow stays. The functions refer to the beacon itself, which has to live
    // as long as they run.
    auto to = [&](float energy, float seconds, Tween& blink) {
        blink.to<float>(
            seconds, Curve::linear, energy, [&beacon] { return beacon.energy; },
            [&beacon](float now) { beacon.energy = now; });
    };
    Tween blink(beacon);
    to(0, 0.5f, blink);
    to(6, 0.05f, blink);
    blink.loop();
}

// --- parachutes --------------------------------------------------------------------------------------------

std::unique_ptr<Placed> Aircraft::parachute() {
    const ModelPtr model = load_model("assets/custom/paraquedas.glb");
    // Without the model an empty object is returned, so callers can place and inflate it all the
    // same.
    auto it = model ? build_model(*model) : engine::make<Placed>();
    if (auto* cords = it->find<Placed>("Cordas")) {
        std::vector<Drawable*> lines = cords->find_all<Drawable>();
        // The cords may be a drawable themselves and not just hold some, so they are added too.
        if (auto* itself = dynamic_cast<Drawable*>(cords)) lines.push_back(itself);
        for (Drawable* line : lines) {
            line->change().shadow = Shadow::off;
            line->change().range.end = CHUTE_CORDS_RANGE;
        }
    }
    return it;
}

void Aircraft::inflate(Placed& parachute, float seconds) {
    // Set at once, so that the canopy starts out folded. It swells slightly past full size in the
    // first three quarters of the time and settles in the last: for 2 s, 1.5 and 0.5. The
    // parachute must outlive the animation, whose functions refer to it.
    parachute.set_scale({0.12f, 0.35f, 0.5f});
    auto get = [&parachute] { return parachute.scale(); };
    auto set = [&parachute](Vec3 size) { parachute.set_scale(size); };
    Tween(parachute)
        .to<Vec3>(0.75f * seconds, Curve::quad_out, {1.06f, 1.02f, 1}, get, set)
        .to<Vec3>(0.25f * seconds, Curve::sine_out, Vec3(1), get, set);
}

}  // namespace game
