#pragma once
// All forms and models of a map as boxes, and which of them lie near a point.
#include <algorithm>
#include <string_view>
#include <vector>

#include "game/maps/land/segment_grid.h"
#include "game/worldkit/builder/map_builder.h"

struct Block {                   // a box, turned any way
    game::Transform at;          // its middle
    game::Vec3 half{0};          // [m]
    std::string_view name = {};  // of a model; empty: a wall or another plain form
    bool solid = true, hollow = false, grows = false;
    float round = 0;  // [m] that it reaches further than its box, to all sides but up and down
    double radius() const { return double(glm::length(half)) + round; }
    game::Aabb bounds() const;
};

// [m] that they would have to move apart; 0 or less when they don't touch.
double depth(const Block& a, const Block& b);
game::Vec3 half_of(const game::MapForm& form);

class Blocks {
public:
    explicit Blocks(const game::MapBuilder& b);
    const std::vector<Block>& all() const { return all_; }
    const Block& operator[](size_t i) const { return all_[i]; }
    // What is solid first, then the models, then what is only seen: most of all solid forms once more.
    bool is_wall(size_t i) const { return i < walls_; }
    bool is_thing(size_t i) const { return i >= walls_ && i < things_; }
    bool is_seen(size_t i) const { return i >= walls_; }
    size_t walls_end() const { return walls_; }
    size_t things_end() const { return things_; }

    template <class Yes>
    const Block* any_near(game::Vec3 at, double reach, Yes yes) const {
        constexpr double kApart = 6;  // [m] between the points that are asked
        const int around = int(std::ceil(std::max(reach - kNear, 0.0) / kApart));
        for (int x = -around; x <= around; ++x)
            for (int z = -around; z <= around; ++z)
                for (int i : grid_.near(at + game::Vec3(x * kApart, 0, z * kApart)))
                    if (yes(size_t(i), all_[size_t(i)])) return &all_[size_t(i)];
        return nullptr;
    }

private:
    static constexpr double kNear = 3;  // [m] round itself in which each is found at once
    void add(const Block& it);
    void add_mesh(const game::MapMesh& mesh, const game::Transform& at);
    std::vector<Block> all_;
    size_t walls_ = 0, things_ = 0;
    game::SegmentGrid grid_{6};
};
