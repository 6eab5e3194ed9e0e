/*
 * Builds a sagging cable between two posts or a rope hanging from a roof, judges who can reach it
 * and hands the user over to the climbing code. make() or rope() must set the ends before enter()
 * draws them. End 0 is a and end 1 is b throughout; near_end() picks one, and 1 minus it is the
 * far one. On a rope, a is the top.
 */
#include "game/worldkit/zipline.h"

#include "engine/scene/drawable.h"
#include "game/shared/climber.h"
#include "game/shared/collision.h"

namespace game {
namespace {

constexpr float kRope = 0.022f;  // [m] half as thick as the rope

// A round bar between two points, six-sided and shaded smoothly.
void add_bar(Surface& to, Vec3 from, Vec3 until, float radius, Color color = {}) {
    Vec3 way = until - from, up = normalise(way);
    // A cross product with a parallel vector is zero, so a steep bar takes the z axis in place of
    // kUp. The two points must differ, or there is no direction at all.
    Vec3 side = normalise(glm::cross(up, std::abs(up.y) > 0.9f ? Vec3(0, 0, 1) : kUp));
    Surface bar = cylinder_surface(radius, radius, glm::length(way), 6);
    bar.colors.assign(bar.positions.size(), color);
    // The middle column turns the cylinder's y axis along the bar, and its centre goes halfway
    // between the points.
    append(to, bar, {Mat3(side, up, glm::cross(side, up)), (from + until) * 0.5f});
}

void add_box(Surface& to, Vec3 center, Vec3 size, Color color) {
    Surface box = box_surface(size);
    box.colors.assign(box.positions.size(), color);
    append(to, box, {Mat3(1), center});
}

// The foot stands at the origin and the arm reaches along +z, so the cable hangs at (0, ARM_H,
// ARM_L); add_post() counts on that.
MeshPtr post_mesh() {
    constexpr Color orange{0.86f, 0.38f, 0.07f}, dark{0.1f, 0.1f, 0.11f}, steel{0.32f, 0.33f, 0.35f};
    constexpr float h = Zipline::ARM_H, l = Zipline::ARM_L;
    Surface post;
    add_box(post, {0, 0.09f, -0.1f}, {0.95f, 0.18f, 1.2f}, dark);
    add_box(post, {0, 0.3f, -0.3f}, {0.6f, 0.3f, 0.6f}, orange);
    add_bar(post, {0, 0.3f, 0}, {0, h + 0.12f, 0}, 0.08f, orange);
    add_bar(post, {0, h + 0.1f, -0.25f}, {0, h + 0.1f, l}, 0.065f, orange);
    add_bar(post, {0, 1, 0}, {0, h + 0.05f, 0.7f * l}, 0.04f, orange);
    add_bar(post, {0, h + 0.1f, l}, {0, h - 0.02f, l}, 0.03f, steel);
    add_bar(post, {-0.05f, h, l}, {0.05f, h, l}, 0.075f, dark);
    post.material = make_material({}, 0.55f, 0.25f);
    // The parts differ only in their vertex colours, so one mesh with one material is enough.
    post.material->set("vertex_color", 1);
    return make_mesh(std::move(post), "Poste");
}

void add_drawn(Placed& to, MeshPtr mesh, const Transform& at, Shadow shadow) {
    MeshObject& it = to.add<MeshObject>(std::move(mesh));
    it.change().range.end = Zipline::VIEW_RANGE;
    it.change().shadow = shadow;
    it.set_world(at);
}

}  // namespace

std::unique_ptr<Zipline> Zipline::make(Vec3 from, Vec3 to) {
    // Qualified, because the class's own make hides the engine's here.
    auto it = engine::make<Zipline>();
    it->a = from;
    it->b = to;
    it->join(Group::usable);
    return it;
}

std::unique_ptr<Zipline> Zipline::rope(Vec3 tip, float ground, Vec3 roof) {
    // The lower end is straight below the tip and 0.15 m above the ground; near_end() and
    // behind_wall() rely on a being the higher one.
    auto it = make(tip, {tip.x, ground + 0.15f, tip.z});
    it->vertical = true;
    it->roof = roof;
    return it;
}

Vec3 Zipline::point_at(float t) const {
    // 4t(1 - t) is 0 at both ends and 1 in the middle, so the cable hangs lowest there, by SAG
    // times its length; at t = 0.25 it is three quarters of that.
    float sag = vertical ? 0 : glm::length(b - a) * SAG * 4 * t * (1 - t);
    return lerp(a, b, t) - Vec3(0, sag, 0);
}

int Zipline::near_end(Vec3 from) const {
    if (vertical) return from.y > (a.y + b.y) / 2 ? 0 : 1;
    return glm::length(from - a) <= glm::length(from - b) ? 0 : 1;
}

float Zipline::usable_dist(const Fighter& by) const {
    constexpr float kHands = 3;  // [m] nobody uses what is further away, so walls in between don't matter
    if (by.downed) return kInfinity;
    const float away = distance_from(by.world_position());
    // The ray is cast only for those within reach, as && stops at the distance.
    return away < kHands && behind_wall(by) ? kInfinity : away;
}

// It is too thin to be aimed at: the eye is turned to it, or along the cable, and not to the floor.
bool Zipline::is_looked_at(const Transform& eye) const {
    // That is at most 30 degrees downwards and about 20 to either side.
    constexpr float kFloor = -0.5f, kToward = 0.94f;  // sine, cosine
    const Vec3 look = -normalise(eye.basis[2]), there = vertical ? a : end_pos(1 - near_end(eye.origin));
    return look.y > kFloor && glm::dot(normalise(flat(look)), normalise(flat(there - eye.origin))) > kToward;
}

float Zipline::distance_from(Vec3 at) const {
    constexpr float kOutOfReach = 99;
    if (!vertical) {
        Vec3 tip = end_pos(near_end(at));
        // HANG is how far the feet are below the tip, and height counts half: 2 m beside it and 1
        // m too low gives 2.5.
        return flat_distance(at, tip) + std::abs(at.y + HANG - tip.y) / 2;
    }
    if (on_roof(at)) return flat_distance(at, roof) + std::abs(at.y - roof.y) / 2;
    // A rope can be taken at any height from its lower end up, with 1.5 m to spare; further down
    // the extra 99 puts it beyond kHands.
    return flat_distance(at, a) + (at.y >= b.y - 1.5f ? 0 : kOutOfReach);
}

// From inside a house nobody reaches what hangs before its wall or stands on its roof.
bool Zipline::behind_wall(const Fighter& by) const {
    constexpr float kKnee = 0.4f, kChest = 1.1f;  // [m]
    const Vec3 feet = by.world_position();
    auto wall_at = [&](float height, Vec3 there) {
        return bool(PhysicsWorld::of_current().ray(feet + Vec3(0, height, 0), there,
                                                   {.mask = collision::world, .self = &by}));
    };
    // Aims at chest height of somebody who already hangs there, with the feet HANG below the tip.
    if (!vertical) return wall_at(kChest, end_pos(near_end(feet)) - Vec3(0, HANG - kChest, 0));
    if (on_roof(feet)) return wall_at(kChest, roof + Vec3(0, kChest, 0));
    // The point of the rope level with the fighter, kept between its two ends.
    auto beside = [&](float height) { return Vec3(a.x, std::clamp(feet.y + height, b.y, a.y), a.z); };
    // A look through a window passes at chest height, but the wall under the sill stops the one at
    // the knee.
    return wall_at(kChest, beside(kChest)) || wall_at(kKnee, beside(kKnee));  // nor through its windows
}

std::string Zipline::use_label(const Fighter& by) const {
    int end = near_end(by.world_position());
    if (vertical) return end == 0 ? "[F] Descer pela corda" : "[F] Subir pela corda";
    // Only a far end more than 2 m higher counts as up; a level cable says down.
    return end_pos(1 - end).y > end_pos(end).y + 2 ? "[F] Subir na tirolesa" : "[F] Descer na tirolesa";
}

void Zipline::use(Fighter& by) {
    // A fighter who is no Climber is passed over without a word.
    if (auto* climber = dynamic_cast<Climber*>(&by))
        climber->start_zipline(*this, near_end(by.world_position()));
}

void Zipline::add_post(Vec3 tip, Vec3 toward) {
    static const MeshPtr post = post_mesh();
    // Steps back from the tip by the arm's height and length, so that the arm ends exactly there.
    // toward must be level and of length 1.
    add_drawn(*this, post, {from_yaw(yaw_front(toward)), tip - Vec3(0, ARM_H, 0) - toward * ARM_L},
              Shadow::on);
}

void Zipline::enter() {
    static const MaterialPtr fibre = make_material({0.09f, 0.09f, 0.085f}, 0.9f);
    constexpr int kPieces = 12;
    Surface line;  // drawn from its own beginning: far from the origin numbers are too coarse for a thin rope
    if (vertical) {
        add_post(a, normalise(flat(a - roof)));
        add_bar(line, Vec3(0), b - a, kRope);
        // A thicker piece at the bottom, from 0.02 to 0.32 m above the end of the rope.
        add_bar(line, b - a + Vec3(0, 0.32f, 0), b - a + Vec3(0, 0.02f, 0), 0.06f);
    } else {
        Vec3 way = normalise(flat(b - a));
        add_post(a, way);
        add_post(b, -way);
        // Twelve straight pieces follow the sag. Each begins where the last one ended, so there
        // are no gaps, and the outer ones meet a and b.
        for (int i = 0; i < kPieces; ++i)
            add_bar(line, point_at(float(i) / kPieces) - a, point_at(float(i + 1) / kPieces) - a, kRope);
    }
    line.material = fibre;
    add_drawn(*this, make_mesh(std::move(line), "Cabo"), {Mat3(1), a}, Shadow::off);
}

}  // namespace game
