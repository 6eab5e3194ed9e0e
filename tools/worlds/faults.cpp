#include "tools/worlds/faults.h"

#include <algorithm>
#include <cmath>

#include "game/core/tables/props.h"
#include "game/maps/land/segment_grid.h"

using namespace game;

namespace {

struct Block {     // a box, turned any way
    Transform at;  // its middle
    Vec3 half{0};
    std::string_view name = {};  // of a model; empty: a wall or another plain form
    bool solid = true, hollow = false, grows = false;
    double radius() const { return double(glm::length(half)); }
};

// [m] that they would have to move apart; 0 or less when they don't touch.
double depth(const Block& a, const Block& b) {
    const Vec3 between = b.at.origin - a.at.origin;
    double least = kInfinity;
    auto along = [&](Vec3 axis) {
        const float length = glm::length(axis);
        if (length < 1e-3f) return;
        axis /= length;
        double reach = -std::abs(double(glm::dot(between, axis)));
        for (int i = 0; i < 3; ++i)
            reach += double(std::abs(glm::dot(a.at.basis[i], axis)) * a.half[i] +
                            std::abs(glm::dot(b.at.basis[i], axis)) * b.half[i]);
        least = std::min(least, reach);
    };
    for (int i = 0; i < 3; ++i) {
        along(a.at.basis[i]), along(b.at.basis[i]);
        for (int j = 0; j < 3; ++j) along(glm::cross(a.at.basis[i], b.at.basis[j]));
    }
    return least;
}

Vec3 half_of(const MapForm& form) {
    switch (form.kind) {
        case MapForm::Kind::box: return form.size * 0.5f;
        case MapForm::Kind::cylinder: {
            const float radius = 0.45f * (form.size.x + form.size.z);  // at both ends
            return {radius, form.size.y / 2, radius};
        }
        case MapForm::Kind::sphere:
        case MapForm::Kind::capsule: return {0.8f * form.size.x, form.size.y / 2, 0.8f * form.size.z};
        default: return Vec3(0);
    }
}

class Search {
public:
    explicit Search(const MapBuilder& builder) : b(builder) {
        for (const MapBody& body : b.bodies)
            for (const MapBody::Piece& it : body.shapes)
                add({.at = body.at * it.at,
                     .half = half_of(it.form),
                     .solid = (body.layer & MapBuilder::SOLID_LAYER) != 0,
                     .grows = it.form.kind == MapForm::Kind::capsule});
        walls_ = blocks_.size();
        for (const MapProp& it : b.props) {
            const Aabb box = b.prop_box(it.id);
            const Prop* row = Prop::find(it.id);
            if (box.empty()) continue;
            add({.at = {it.at.basis, it.at(box.center() * it.scale)},
                 .half = box.size() * (it.scale / 2),
                 .name = it.id,
                 .solid = it.collide,
                 .hollow = row && row->solid >= PropSolid::hulls});
        }
        things_end_ = blocks_.size();
        for (const MapPart& it : b.parts) add({.at = it.at, .half = half_of(it.form), .solid = false});
    }

    std::vector<Fault> all() {
        for (size_t i = walls_; i < things_end_; ++i) look_at(i);
        for (const NavLink& it : b.nav_links) look_through(it);
        for (const BuiltHouse& it : b.built) look_at_floor(it);
        for (const ChestSpot& it : b.spots->chest_spots) look_at_chest(it);
        for (const MapPart& it : b.parts) look_into(it);
        return std::move(found_);
    }

private:
    void add(const Block& it) {
        constexpr double kLargest = 260;  // [m]: what bounds the map
        if (it.half == Vec3(0) || it.radius() > kLargest) return;
        const double reach = it.radius() + kNear;
        grid_.add(int(blocks_.size()), it.at.origin, it.at.origin, reach);
        blocks_.push_back(it);
    }
    void tell(std::string what, Vec3 at) { found_.push_back({std::move(what), at}); }

    template <class Yes>
    const Block* any_near(Vec3 at, double reach, Yes yes) {
        constexpr double kApart = 6;  // [m] between the points that are asked
        const int around = int(std::ceil(std::max(reach - kNear, 0.0) / kApart));
        for (int x = -around; x <= around; ++x)
            for (int z = -around; z <= around; ++z)
                for (int i : grid_.near(at + Vec3(x * kApart, 0, z * kApart)))
                    if (yes(size_t(i), blocks_[size_t(i)])) return &blocks_[size_t(i)];
        return nullptr;
    }

    void look_at(size_t number) {
        constexpr double kTouch = 0.12, kDeep = 0.3;  // [m]
        const Block& it = blocks_[number];
        Block larger = it;
        larger.half += Vec3(float(kTouch));
        double gap = kInfinity;  // between its lower corners and the ground
        for (float x : {-1.0f, 0.0f, 1.0f})
            for (float z : {-1.0f, 0.0f, 1.0f}) {
                const Vec3 foot = it.at(it.half * Vec3(0.8f * x, -1, 0.8f * z));
                gap = std::min(gap, foot.y - b.terrain_height(foot));
            }
        const bool held =
            gap < 0.35 || any_near(it.at.origin, it.radius(), [&](size_t i, const Block& other) {
                return i != number && depth(larger, other) > 0;
            });
        if (!held) tell(std::string(it.name) + " hangs in the air", it.at.origin);

        if (!it.solid || it.hollow) return;
        const double smallest = 2 * double(std::min({it.half.x, it.half.y, it.half.z}));
        const Block* in = any_near(it.at.origin, it.radius(), [&](size_t i, const Block& other) {
            if (i >= things_end_ || !other.solid || other.hollow || i == number) return false;
            if (i >= walls_ && i < number) return false;  // told from the other one
            const double size = 2 * double(std::min({other.half.x, other.half.y, other.half.z}));
            const double deep = depth(it, other);
            return deep > kDeep && deep > 0.45 * std::min(smallest, size);
        });
        if (in)
            tell(std::string(it.name) + " stands in " +
                     (in->grows          ? std::string("a tree")
                      : in->name.empty() ? std::string("a wall")
                                         : std::string(in->name)),
                 it.at.origin);
    }

    // Somebody has to fit through each doorway.
    void look_through(const NavLink& link) {
        constexpr float kLongest = 4, kFoot = 0.45f, kHead = 1.6f, kWide = 0.22f;  // [m]
        if (flat_distance(link.from, link.to) > kLongest || std::abs(link.from.y - link.to.y) > 1.2f) return;
        for (float share : {0.0f, 0.25f, 0.5f, 0.75f, 1.0f}) {
            Vec3 feet = lerp(link.from, link.to, share);
            feet.y = std::max(link.from.y, link.to.y);
            const Block body{.at = {Mat3(1), feet + Vec3(0, (kFoot + kHead) / 2, 0)},
                             .half = {kWide, (kHead - kFoot) / 2, kWide}};
            const Block* in = any_near(feet, 1, [&](size_t i, const Block& other) {
                return i < things_end_ && other.solid && !other.hollow && depth(body, other) > 0.02;
            });
            if (!in) continue;
            return tell("a doorway is blocked by " +
                            (in->name.empty() ? std::string("a wall") : std::string(in->name)),
                        feet);
        }
    }

    void look_at_floor(const BuiltHouse& house) {
        constexpr double kOver = 0.045;  // [m] or it covers the floor
        for (float x = -0.45f; x < 0.46f; x += 0.15f)
            for (float z = -0.45f; z < 0.46f; z += 0.15f) {
                const Vec3 p = house.base + from_yaw(house.yaw) * (house.size * Vec3(x, 0, z));
                if (b.terrain_height(p) > house.base.y + kOver)
                    return tell("the ground rises into a house", p);
            }
    }

    void look_at_chest(const ChestSpot& chest) {
        constexpr double kHangs = 0.45;  // [m]
        const Block box{.at = {from_yaw(chest.yaw), chest.pos + Vec3(0, 0.45f, 0)},
                        .half = {0.3f, 0.15f, 0.2f}};
        const Block below{.at = {Mat3(1), chest.pos - Vec3(0, float(kHangs) / 2, 0)},
                          .half = {0.2f, float(kHangs) / 2, 0.2f}};
        const Block* in = any_near(chest.pos, 1, [&](size_t i, const Block& other) {
            return i < things_end_ && other.solid && !other.hollow && depth(box, other) > 0.1;
        });
        if (in)
            tell("a chest stands in " + (in->name.empty() ? std::string("a wall") : std::string(in->name)),
                 chest.pos);
        if (chest.pos.y < b.terrain_height(chest.pos) - 0.4) tell("a chest is under the ground", chest.pos);
        const bool held = chest.pos.y - b.terrain_height(chest.pos) < kHangs ||
                          any_near(chest.pos, 1, [&](size_t i, const Block& other) {
                              return i < things_end_ && other.solid && depth(below, other) > 0;
                          });
        if (!held) tell("a chest hangs in the air", chest.pos);
    }

    // From inside of it one sees out, but nobody sees in.
    void look_into(const MapPart& part) {
        constexpr float kLeastWide = 0.9f, kLeastHigh = 1.3f, kFoot = 0.3f, kHead = 1.2f, kBody = 0.25f,
                        kStep = 0.5f;  // [m]
        const MapMaterial& look = b.materials[size_t(part.material)];
        if (look.transparent || part.form.kind == MapForm::Kind::mesh) return;
        const Vec3 half = half_of(part.form);
        if (2 * std::min({half.x, half.y, half.z}) < kLeastWide) return;
        auto solid = [&](Vec3 feet, float from, float to) {
            const Block body{.at = {Mat3(1), feet + Vec3(0, (from + to) / 2, 0)},
                             .half = {kBody, (to - from) / 2, kBody}};
            return any_near(feet, 1, [&](size_t i, const Block& other) {
                       return i < things_end_ && other.solid && depth(body, other) > 0;
                   }) != nullptr;
        };
        for (float x : {0.0f, -0.6f, 0.6f})
            for (float z : {0.0f, -0.6f, 0.6f}) {
                const float top = part.at(half * Vec3(x, 1, z)).y;
                for (float up = 0; up + kLeastHigh < 2 * half.y; up += kStep) {
                    const Vec3 feet = part.at(half * Vec3(x, -1, z) + Vec3(0, up, 0));
                    const double over = feet.y - b.terrain_height(feet);
                    if (over < -0.1 || feet.y + kLeastHigh > top) continue;
                    if ((over < kStep || solid(feet, -kStep, 0)) && !solid(feet, kFoot, kHead))
                        return tell("one can hide in what looks solid", feet);
                }
            }
    }

    static constexpr double kNear = 3;  // [m] round itself in which each is found at once
    const MapBuilder& b;
    std::vector<Block> blocks_;  // walls, then models, then what is only seen
    size_t walls_ = 0, things_end_ = 0;
    SegmentGrid grid_{6};
    std::vector<Fault> found_;
};

}  // namespace

std::vector<Fault> map_faults(const MapBuilder& b) { return Search(b).all(); }
