/*
 * Finds what nothing holds up. What one sees is first joined into groups of touching blocks, and a
 * group is told when even its lowest point is clear of the ground. After that single models, long
 * planks and wide floors are looked at, since a group that touches the ground somewhere can still
 * have a side or an end in the air. The faults go straight into the caller's list.
 */
#include "tools/worlds/hanging.h"

#include <fmt/format.h>

#include <cmath>
#include <numeric>

#include "game/maps/land/river.h"

using namespace game;

namespace {

// Works on references to the builder, the blocks and the list, which must all outlive it. The
// blocks before first_ are the solid plain forms; they are left out of the groups but may still
// hold up a foot or an end.
class Hanging {
public:
    Hanging(const MapBuilder& builder, const Blocks& all, std::vector<Fault>& found)
        : b(builder), blocks_(all), found_(found), first_(all.walls_end()) {}

    void find() {
        // The groups need the leaders, which are set here.
        join();
        look_at_groups();
        for (size_t i = first_; i < blocks_.things_end(); ++i) look_at_feet(blocks_[i], i);
        for (size_t i = 0; i < first_; ++i) look_at_ends(blocks_[i]);
        for (const MapPart& it : b.parts)
            if (it.form.kind == MapForm::Kind::plane) look_at_floor(it);
    }

private:
    static constexpr float kTouch = 0.08f, kOnGround = 0.16f;  // [m]

    void tell(std::string what, Vec3 at) { found_.push_back({std::move(what), at}); }

    // Negative when the point is under the ground.
    double over_ground(Vec3 p) const { return p.y - b.terrain_height(p); }
    // Of its lowest sides, and of its middle.
    double gap_of(const Block& it) const {
        // Tries both faces across y, so that a box turned upside down is measured as well. The
        // middles count because a hill may touch a wide box there and not at its corners.
        double least = kInfinity;
        for (float x : {-1.0f, 0.0f, 1.0f})
            for (float z : {-1.0f, 0.0f, 1.0f})
                for (float y : {-1.0f, 1.0f})
                    least = std::min(least, over_ground(it.at(it.half * Vec3(x, y, z))));
        return least;
    }
    // True when the water's surface cuts through its bounds; a thing wholly above or below it does
    // not float.
    bool floats(const Block& it) const {
        const Aabb box = it.bounds();
        return box.min.y < River::WATER_Y && box.max.y > River::WATER_Y;
    }

    // --- whatever hangs together, as one sees it ---------------------------------------------------------------
    size_t leader(size_t i) {
        while (leader_[i] != i) i = leader_[i] = leader_[leader_[i]];
        // On the way up each visited entry is hung onto the leader of its leader. In a chain 5, 3,
        // 1 the entry of 5 then points to 1, which keeps later searches short.
        return i;
    }
    void join() {
        const size_t count = blocks_.all().size();
        leader_.resize(count);
        // At first each block is a group of its own.
        std::iota(leader_.begin(), leader_.end(), size_t(0));
        std::vector<Aabb> bounds;
        for (const Block& it : blocks_.all()) bounds.push_back(it.bounds());
        for (size_t i = first_; i < count; ++i) {
            Block larger = blocks_[i];
            // Half sizes leave out the round of a form, so it is added here to the sides, along
            // with the 8 cm that still pass as touching.
            larger.half += Vec3(kTouch) + Vec3(larger.round, 0, larger.round);
            const Aabb reach = bounds[i].grown(kTouch);
            // The answer is always false, so that the search goes through all blocks nearby
            // instead of stopping at the first; the work is done on the side.
            blocks_.any_near(larger.at.origin, larger.radius(), [&](size_t k, const Block& other) {
                // The cheap tests come before depth. Of two blocks the one with the smaller radius
                // finds the other, which keeps the searched area small; with equal radii both may.
                if (k < first_ || k == i || !reach.touches(bounds[k]) || leader(i) == leader(k) ||
                    other.radius() < blocks_[i].radius())  // it finds this one
                    return false;
                Block whole = other;
                whole.half += Vec3(other.round, 0, other.round);
                // Links the two leaders, not the two blocks, so that both groups become one as a
                // whole.
                if (depth(larger, whole) > 0) leader_[leader(k)] = leader(i);
                return false;
            });
        }
    }
    std::string away_from_others(size_t one) {
        // Widens the blocks of the group step by step until one meets another group. The answer is
        // the first width that does, so "30 cm" means more than 15 and up to about 30.
        for (const float far : {0.08f, 0.15f, 0.3f, 0.6f, 1.2f})
            for (size_t i = first_; i < leader_.size(); ++i) {
                if (leader(i) != leader(one)) continue;
                Block larger = blocks_[i];
                larger.half += Vec3(far);
                if (blocks_.any_near(larger.at.origin, larger.radius(), [&](size_t k, const Block& other) {
                        return k >= first_ && leader(k) != leader(one) && depth(larger, other) > 0;
                    }))
                    return fmt::format("{:.0f} cm", 100 * far);
            }
        return "far";
    }
    void look_at_groups() {
        constexpr float kLarge = 12, kSameLevel = 0.15f, kStep = 0.5f;  // [m]
        struct Group {
            size_t largest = 0, count = 0;
            double gap = kInfinity, lowest = kInfinity;
            bool floats = false;
            Aabb bounds;
        };
        // One entry for each block, but only those at the number of a leader are filled; the
        // others keep a count of 0.
        std::vector<Group> groups(blocks_.all().size());
        for (size_t i = first_; i < groups.size(); ++i) {
            const Block& it = blocks_[i];
            Group& group = groups[leader(i)];
            if (group.count++ == 0 || it.radius() > blocks_[group.largest].radius()) group.largest = i;
            // The least gap of its blocks is that of the group, so a single one on the ground
            // holds up all the others.
            group.gap = std::min(group.gap, gap_of(it));
            group.floats = group.floats || floats(it);
            group.bounds.add(it.bounds());
        }
        auto name = [&](const Group& it) {
            const Block& largest = blocks_[it.largest];
            std::string text(largest.name);
            if (text.empty()) text = fmt::format("something of {:.1f} m", 2 * largest.radius());
            return it.count > 1 ? fmt::format("{} with {} others", text, it.count - 1) : text;
        };
        for (const Group& it : groups)
            if (it.count > 0 && it.gap > kOnGround && !it.floats)
                tell(fmt::format("{} hangs in the air, {} from anything", name(it),
                                 away_from_others(it.largest)),
                     blocks_[it.largest].at.origin);

        // A machine of several parts stands on one wheel.
        for (size_t i = first_; i < groups.size(); ++i) {
            const Group& group = groups[leader(i)];
            const Vec3 size = group.bounds.size();
            // Lone blocks, wide groups and floating ones are left out; on a wide group a high part
            // is nothing odd.
            if (group.count < 2 || std::max(size.x, size.z) > kLarge || group.floats) continue;
            const Aabb box = blocks_[i].bounds();
            // Only parts whose underside is within 15 cm of the group's lowest are taken for feet.
            if (box.min.y > group.bounds.min.y + kSameLevel) continue;
            const double gap = over_ground({box.center().x, box.min.y, box.center().z});
            // A group whose least gap is too large has been told above already.
            if (gap < kStep || group.gap > kOnGround) continue;
            tell(fmt::format("{} stands {:.1f} m in the air", name(group), gap), blocks_[i].at.origin);
            // With a count of 0 its other feet fail the test for two blocks, so the group is told
            // once.
            groups[leader(i)].count = 0;  // told
        }
    }

    // --- one by one --------------------------------------------------------------------------------------------
    bool lies_on_something(Vec3 foot, const Block* self = nullptr) const {  // other than itself
        constexpr float kDown = 0.3f, kWide = 0.15f;                        // [m]
        // Half the height is the whole kDown, so the box reaches from 0.15 m above the foot to
        // 0.45 m below it.
        const Block below{.at = {Mat3(1), foot - Vec3(0, kDown / 2, 0)}, .half = {kWide, kDown, kWide}};
        return blocks_.any_near(foot, 1, [&](size_t, const Block& other) {
            // Compared by address, so self has to be a block of the list and not a copy.
            return &other != self && depth(below, other) > 0;
        }) != nullptr;
    }
    // All of a model's foot stands on something. Rocks are round below.
    void look_at_feet(const Block& it, size_t) {
        constexpr double kStep = 0.5;  // [m]
        if (it.name.starts_with("roch") || it.name.starts_with("rock") || it.name.starts_with("ruina_pedra"))
            return;
        double worst = 0;
        bool on_ground = false;
        for (float x : {-0.85f, 0.85f})
            for (float z : {-0.85f, 0.85f}) {
                // The feet are taken at 85 % of the way to the corners, so a slightly narrower
                // base still counts.
                const Vec3 foot = it.at(it.half * Vec3(x, -1, z));
                const double gap = over_ground(foot);
                on_ground = on_ground || gap < kOnGround;
                if (gap > std::max(worst, kStep) && !lies_on_something(foot, &it)) worst = gap;
            }
        // One foot has to be near the ground. A model with none there, such as one on a wall or a
        // table, is left to the check of the groups.
        if (worst > 0 && on_ground)
            tell(fmt::format("a side of {} is {:.1f} m in the air", it.name, worst), it.at.origin);
    }
    // A plank lies on something at both ends.
    void look_at_ends(const Block& it) {
        constexpr float kLong = 5, kThin = 0.2f, kEnd = 0.12f, kSteep = 0.9f;  // [m]; shares of its length
        // The longer of the two level axes; 2 - along is then the other one.
        const int along = it.half.x > it.half.z ? 0 : 2;
        const float half = it.half[along];
        // A plank is solid, at least 5 m long and at most a fifth as thick and as wide as it is
        // long, and it does not stand upright.
        if (!it.solid || half < kLong / 2 || it.half.y > kThin * half || it.half[2 - along] > kThin * half ||
            std::abs(it.at.basis[along].y) > kSteep)
            return;
        for (float side : {-1.0f, 1.0f}) {
            // A box round the last part of the plank. With a half length of 3 m its middle is at
            // 2.64 m and its half 0.36 + 0.16 = 0.52 m, so it covers 2.12 m to 3.16 m.
            Block end = it;
            Vec3 middle(0);
            middle[along] = side * half * (1 - kEnd);
            end.at.origin = it.at(middle);
            end.half = it.half + Vec3(2 * kTouch);
            end.half[along] = kEnd * half + 2 * kTouch;
            if (gap_of(end) < 0.5 || floats(end)) continue;
            const bool held = blocks_.any_near(end.at.origin, end.radius(), [&](size_t, const Block& other) {
                // A form that shares the plank's middle within 2 cm is taken for the same plank as
                // one sees it, and cannot hold it.
                return &other != &it && glm::distance(other.at.origin, it.at.origin) > 0.02f &&
                       depth(end, other) > 0;
            });
            if (!held) tell(fmt::format("a plank of {:.0f} m ends in the air", 2 * half), end.at.origin);
        }
    }
    void look_at_floor(const MapPart& it) {
        constexpr float kLeast = 4;                   // [m]
        constexpr double kUnder = 0.05, kOver = 0.5;  // [m]
        const Vec3 half = it.form.size * 0.5f;
        if (!b.materials[size_t(it.material)].program.empty()) return;  // water
        if (std::min(half.x, half.z) < kLeast / 2) return;
        // Both start at 0, so a floor level with the ground leaves nothing to tell.
        double low = 0, high = 0;
        Vec3 lowest(0), highest(0);
        for (float x = -0.9f; x < 1; x += 0.3f)
            for (float z = -0.9f; z < 1; z += 0.3f) {
                const Vec3 p = it.at(half * Vec3(x, 0, z));
                const double over = over_ground(p);
                if (over < low) low = over, lowest = p;
                // The lookup is made only where the gap would be a new highest. No self is needed,
                // as a plane has a half of zero and never becomes a block.
                if (over > high && !lies_on_something(p)) high = over, highest = p;
            }
        const std::string what = fmt::format("a floor of {:.0f} x {:.0f} m", 2 * half.x, 2 * half.z);
        if (low < -kUnder) tell(fmt::format("{} lies {:.0f} cm under the ground", what, -100 * low), lowest);
        if (high > kOver) tell(fmt::format("{} lies {:.1f} m over the ground", what, high), highest);
    }

    const MapBuilder& b;
    const Blocks& blocks_;
    std::vector<Fault>& found_;
    const size_t first_;  // of what one sees
    // For each block another of its group, or itself when it leads; follow it through leader().
    std::vector<size_t> leader_;
};

}  // namespace

void find_hanging(const MapBuilder& b, const Blocks& blocks, std::vector<Fault>& found) {
    Hanging(b, blocks, found).find();
}
