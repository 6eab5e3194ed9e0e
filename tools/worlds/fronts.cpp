// What hangs across doors and windows, and light that comes from nothing.
#include <algorithm>
#include <cmath>

#include "game/maps/land/segment_grid.h"
#include "tools/worlds/faults.h"

using namespace game;

namespace {

// The box is kept as its middle, its turn and its half sizes. A half may be 0, as with panes,
// letters and stains, which have no thickness.
struct Sheet {  // what one sees, as a box
    Transform at;
    Vec3 half{0};
    std::string_view name;
    bool flat = false;  // only its +z is seen
    // Seen through: it counts in front of a door but not in front of a window.
    bool clear = false;
};

// Gathers whatever may cover an opening as sheets in a grid, then holds each door, each pane that
// breaks and each light against the sheets nearby. The constructor has to fill the grid before
// all() can ask it, and all() moves its list out, so it is called once.
class Fronts {
public:
    explicit Fronts(const MapBuilder& builder) : b(builder) {
        // Box sizes are halved, while the size.x of a cylinder is already a radius and is used
        // whole. Other kinds of form are left out.
        for (const MapPart& it : b.parts)
            if (it.form.kind == MapForm::Kind::box)
                add({it.at, it.form.size * 0.5f, "a sheet"});
            else if (it.form.kind == MapForm::Kind::plane)
                add({it.at, {it.form.size.x / 2, 0, it.form.size.z / 2}, "a pane", false, true});
            else if (it.form.kind == MapForm::Kind::cylinder)
                add({it.at, {it.form.size.x, it.form.size.y / 2, it.form.size.x}, "a pole"});
        for (const MapText& it : b.texts)
            if (it.painted) add(letters(it));
        // The axes of a stain are put together so that z is its normal, which the test of flat
        // sheets relies on.
        for (const MapDecal& it : b.decals)
            add({{{normalise(it.half_width), normalise(it.half_height), it.normal}, it.center},
                 {glm::length(it.half_width), glm::length(it.half_height), 0},
                 "a stain",
                 true});
        for (const MapProp& it : b.props)
            if (const Aabb box = b.prop_box(it.id); !box.empty())
                add({{it.at.basis, it.at(box.center() * it.scale)}, box.size() * (it.scale / 2), it.id});
    }

    std::vector<Fault> all() {
        // The hinge is at a lower corner of the door, so half the width and half the height lead
        // to its middle.
        for (const MapDoor& it : b.doors)
            look(true, it.hinge * Transform{Mat3(1), {it.width / 2, it.height / 2, 0}}, it.width / 2,
                 it.height / 2);
        for (const MapPane& it : b.panes)
            if (it.breaks)
                look(false, {{glm::cross(kUp, it.normal), kUp, it.normal}, it.center}, it.half_width,
                     it.half_height);
        for (const LightSpot& it : b.spots->light_spots) look_at_light(it);
        return std::move(found_);
    }

private:
    // Estimates the area of a text from its longest line and its number of lines. With letters of
    // 0.2 m, "ab" above "cde" has 3 letters and 2 lines, so it is 0.6 * 0.2 * 3 = 0.36 m wide and
    // 1.15 * 0.2 * 2 = 0.46 m high. Bytes that continue a UTF-8 letter are not counted.
    static Sheet letters(const MapText& it) {
        constexpr float kWide = 0.6f, kLine = 1.15f;  // of the size of a letter
        size_t longest = 0, line = 0, lines = 1;
        for (char c : it.text) {
            if (c == '\n')
                ++lines, line = 0;
            else
                longest = std::max(longest, line += (c & 0xC0) != 0x80);
        }
        const float size = it.pixel_size * float(it.font_size);
        // The name is a view of the first line, so the text must outlive the sheet.
        return {{it.basis, it.at},
                {kWide * size * float(longest) / 2, kLine * size * float(lines) / 2, 0},
                std::string_view(it.text).substr(0, it.text.find('\n')),
                true};
    }
    void add(const Sheet& it) {
        constexpr float kLargest = 60;  // [m]
        const float radius = glm::length(it.half);
        if (radius > kLargest) return;
        // The 2 m on top let an opening find sheets whose edge is near its middle, the one point
        // that look asks.
        grid_.add(int(all_.size()), it.at.origin, it.at.origin, radius + 2);
        all_.push_back(it);
    }

    // Outside, from where neither frame nor bars are.
    void look(bool is_door, const Transform& opening, float half_width, float half_height) {
        constexpr float kBefore = 0.17f, kFar = 0.45f, kBar = 0.15f, kWall = 0.2f;  // [m]
        constexpr float kLeast = 0.12f;                                             // of its area
        for (int i : grid_.near(opening.origin)) {
            const Sheet& it = all_[size_t(i)];
            float sides[] = {2 * it.half.x, 2 * it.half.y, 2 * it.half.z};
            std::ranges::sort(sides);
            // Sorted, the first side is the thickness and the second the width. More than 0.2 m
            // thick is no sheet, and less than 0.15 m wide is a mere bar.
            if (sides[0] > kWall || sides[1] < kBar) continue;
            // From here on x and y run across the opening and z points out of it, with 0 at its
            // middle.
            const Transform in = opening.inverse() * it.at;
            if ((it.flat && in.basis[2].z < 0.5f) || (it.clear && !is_door)) continue;
            Vec3 reach(0);
            for (int axis = 0; axis < 3; ++axis) reach += glm::abs(in.basis[axis]) * it.half[axis];
            const Vec3 low = in.origin - reach, high = in.origin + reach;
            // Keeps what stands out in front by at least 0.17 m, begins no further off than 0.45 m
            // and does not reach far behind the opening. What lies within the depth of the frame
            // is passed over.
            if (high.z < kBefore || low.z > kFar || low.z < -kBefore || high.z - low.z > kFar) continue;
            const float wide = std::min(high.x, half_width) - std::max(low.x, -half_width),
                        tall = std::min(high.y, half_height) - std::max(low.y, -half_height);
            // For a door of 1 x 2 m, the part that is covered has to be at least 0.24 square
            // metres.
            if (wide <= 0 || tall <= 0 || wide * tall < kLeast * 4 * half_width * half_height) continue;
            found_.push_back(
                {std::string(it.name) + " hangs across a " + (is_door ? "door" : "window"), opening.origin});
        }
    }

    void look_at_light(const LightSpot& light) {
        constexpr float kNear = 0.35f, kModelled = 250;  // [m]
        auto modelled = [&](const MapScenery& it) {      // with its lamps
            return flat_distance(it.at.origin, light.pos) < kModelled;
        };
        // Near such scenery no lamp is looked for, as the lights may belong to its model.
        if (std::ranges::any_of(b.scenery, modelled)) return;
        const bool held = std::ranges::any_of(grid_.near(light.pos), [&](int i) {
            const Sheet& it = all_[size_t(i)];
            // Brings the light into the sheet's own axes, where being within 0.35 m of the box is
            // one comparison on each axis.
            const Vec3 local = glm::abs(glm::transpose(it.at.basis) * (light.pos - it.at.origin));
            return local.x < it.half.x + kNear && local.y < it.half.y + kNear && local.z < it.half.z + kNear;
        });
        if (!held && !is_of_scenery(light.pos))
            found_.push_back({"a light burns where no lamp is", light.pos});
    }
    // The long bridge has its lamps in its own model.
    bool is_of_scenery(Vec3 p) const {
        constexpr float kWide = 6, kLong = 106;  // [m] of the model, from its middle
        return std::ranges::any_of(b.scenery, [&](const MapScenery& it) {
            const Vec3 local = glm::abs(it.at.inverse()(p));
            return local.x < kWide && local.z < kLong;
        });
    }

    const MapBuilder& b;
    std::vector<Sheet> all_;
    SegmentGrid grid_{4};
    std::vector<Fault> found_;
};

}  // namespace

std::vector<Fault> front_faults(const MapBuilder& b) { return Fronts(b).all(); }
