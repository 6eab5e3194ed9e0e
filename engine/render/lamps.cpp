/*
 * Prepares clustered lighting for one view: picks the lamps that matter, writes them and the
 * decals as texels, and lists for each cell of a grid what reaches it. One array holds it all, in
 * this order: lamps, their shadows, decals, a head for each cell, then the lists that the heads
 * point to. The order of the steps matters, as collect chooses the lamps, write_lamps starts the
 * array afresh, and write_clusters sets the depth scale and planes that box_of reads.
 */
#include "engine/render/lamps.h"

#include <algorithm>

#include "engine/scene/room_light.h"

namespace engine {

void Lamps::collect(const ViewFrame& view) {
    lit_.clear();
    for (const Light* any : view.world.lights) {
        auto* light = dynamic_cast<const PointLight*>(any);
        if (!light || light->energy <= 0 || light->range <= 0) continue;
        Vec3 place = light->drawn_position() - view.place.origin;
        float distance = glm::length(place), energy = light->energy;
        // Beyond fade_begin the energy falls evenly to nothing: with a begin of 40 and a length of
        // 10, a lamp 45 away keeps half.
        if (light->fade_begin > 0)
            energy *= 1 - clamp01((distance - light->fade_begin) / std::max(light->fade_length, 0.01f));
        if (energy <= 0) continue;
        bool outside = false;
        // A lamp drops out when its whole ball lies behind one of the planes. They are in world
        // space, so the origin is added back.
        for (const Vec4& plane : view.sight.planes)
            outside |= glm::dot(Vec3(plane), place + view.place.origin) + plane.w < -light->range;
        if (outside || !light->visible_in_world()) continue;
        lit_.push_back({light, place, light->range, energy, distance});
    }
    if (lit_.size() <= kMost) return;
    // Brings the nearest kMost to the front without sorting them. The lists are built later from
    // the final places in lit_, so their order does not matter.
    std::nth_element(lit_.begin(), lit_.begin() + kMost, lit_.end(),
                     [](const Lit& a, const Lit& b) { return a.distance < b.distance; });
    lit_.resize(kMost);
}

void Lamps::write_lamps(const ViewFrame& view, const std::vector<LampShadow>& shadows) {
    texels_.assign(lit_.size() * kTexels, Vec4(0));
    for (size_t i = 0; i < lit_.size(); ++i) {
        const PointLight& light = *lit_[i].light;
        auto* spot = dynamic_cast<const SpotLight*>(&light);
        float shadow = -1, share = 1;
        for (const LampShadow& it : shadows)
            if (it.light == &light) {
                share = it.share;
                // The shadow's six texels go behind the fixed part of all lamps, and the lamp
                // keeps the index of the first: with two lamps, the first shadow starts at 14 and
                // the next at 20. Lamps without a shadow keep -1.
                shadow = float(texels_.size());
                for (int c = 0; c < 4; ++c) texels_.push_back(it.to_tile[c]);
                texels_.push_back(it.tile);
                texels_.push_back(it.form);
            }
        // Taken only now, because push_back above may move the array and leave an earlier pointer
        // dangling.
        Vec4* to = &texels_[i * kTexels];
        to[0] = Vec4(lit_[i].place, light.range);
        to[1] = Vec4(light_of(light.color) * lit_[i].energy, light.attenuation);
        auto* room = dynamic_cast<const RoomLight*>(&light);
        const float around = room ? room->around : 0;
        // The last number tells the kinds apart. A spotlight has a cosine there, never below -1,
        // so -2 can mean a lamp without a cone, and -3 below one with walls.
        to[2] = spot ? Vec4(spot->drawn().basis[2] * -1.0f, std::cos(radians(spot->angle)))
                     : Vec4(around, 0, 0, -2);
        if (spot) to[2] = Vec4(normalise(Vec3(to[2])), to[2].w);
        to[3] = Vec4(float(light.reaches.bits), light.specular, spot ? spot->angle_attenuation : 1, shadow);
        to[4] = {light.fog_share, share, 0, 0};
        if (const PointLight::Walls& walls = light.walls; !spot && walls.size.x > 0) {
            to[2] = Vec4(walls.size * 0.5f, -3);
            to[3].z = walls.windows;
            to[4].z = std::cos(walls.yaw), to[4].w = std::sin(walls.yaw);
            const bool in_house = room && room->house_size.x > 0;
            // The box of the house if the room has one, else that of the walls. Its middle is
            // given from the middle of the walls and turned back by their yaw, so that it lies
            // along their axes.
            const Vec3 half = (in_house ? room->house_size : walls.size) * 0.5f,
                       aside =
                           in_house ? from_yaw(-walls.yaw) * (room->house_middle - walls.middle) : Vec3(0);
            to[5] = Vec4(walls.middle - view.place.origin, around);
            to[6] = Vec4(aside.x, aside.z, half.x, half.z);
        }
    }
}

// Which cells a ball reaches: by its depth, and by the pyramid's planes between the columns and rows.
Lamps::Box Lamps::box_of(const ViewFrame& view, Vec3 place, float range) const {
    Vec3 p(glm::dot(Vec3(view.block.eye_right), place), glm::dot(Vec3(view.block.eye_up), place),
           glm::dot(Vec3(view.block.eye_forward), place));
    auto slice = [&](float depth) {
        return std::clamp(int(std::floor(std::log2(std::max(depth, 1e-3f)) * slice_scale_ + slice_offset_)),
                          0, kSlices - 1);
    };
    Box box{{0, 0, slice(p.z - range)}, {kColumns - 1, kRows - 1, slice(p.z + range)}};
    // The planes fan out from the eye, which does not fit a parallel view, so there all columns
    // and rows are kept.
    if (view.camera.ortho_height > 0) return box;
    for (int axis = 0; axis < 2; ++axis) {
        int cells = axis == 0 ? kColumns : kRows;
        for (int cell = 1; cell < cells; ++cell) {
            const Plane& plane = planes_[axis][size_t(cell)];
            // The slope gives the sideways offset at this depth, and across turns it into a true
            // distance. The middle plane of 16 columns is 8, with slope 0: a ball of range 2 that
            // lies 3 to the right starts at column 8. Once a ball lies wholly before a plane, it
            // lies before the later ones too, so the loop can stop.
            float side = (p[axis] - p.z * plane.slope) * plane.across;  // metres to the right of or above it
            if (side > range) box.min[axis] = cell;
            if (side < -range) {
                box.max[axis] = std::min(box.max[axis], cell - 1);
                break;
            }
        }
    }
    return box;
}

// Works in two passes. The first keeps the box of each thing and counts what reaches each cell;
// then each cell gets its room at the end of the array, and the second pass fills it, with counts_
// now as the place to write next.
template <class Things>
void Lamps::write_lists(const ViewFrame& view, const Things& things, size_t heads, int head_part,
                        size_t first_thing, int texels) {
    constexpr int cells = kColumns * kRows * kSlices;
    auto each = [&](const Box& box, auto visit) {
        for (int z = box.min.z; z <= box.max.z; ++z)
            for (int y = box.min.y; y <= box.max.y; ++y)
                for (int x = box.min.x; x <= box.max.x; ++x) visit(size_t((z * kRows + y) * kColumns + x));
    };
    counts_.assign(cells, 0);
    boxes_.clear();
    for (const auto& it : things) {
        boxes_.push_back(box_of(view, it.place, it.radius));
        each(boxes_.back(), [&](size_t cell) { ++counts_[cell]; });
    }
    for (size_t cell = 0; cell < cells; ++cell) {
        // A texel holds four entries, so 5 things need 2 texels.
        size_t first = texels_.size(), room = (counts_[cell] + 3) / 4;
        // A list that would pass the limit is left empty, so the lists never push the array beyond
        // it. Shorter lists of later cells may still fit.
        if (first + room > kMostTexels) counts_[cell] = 0, room = 0;
        texels_[heads + cell][head_part] = float(first);
        texels_[heads + cell][head_part + 1] = float(counts_[cell]);
        texels_.resize(first + room);
        counts_[cell] = 0;
    }
    for (size_t i = 0; i < boxes_.size(); ++i)
        each(boxes_[i], [&](size_t cell) {
            const Vec4& head = texels_[heads + cell];
            uint32_t n = counts_[cell]++;
            // This fails only for a cell whose list was left empty, which has no room to write to.
            // Otherwise entry 5 goes to the second texel, at its second number.
            if (float(n) < head[head_part + 1])
                texels_[size_t(head[head_part]) + n / 4][int(n % 4)] =
                    float(first_thing + i * size_t(texels));
        });
}

void Lamps::write_clusters(ViewFrame& view, const std::vector<Decals::Laid>& decals) {
    float near = 0.5f, far = std::max(view.camera.far, 10.0f);
    // Slices grow evenly in the logarithm of the depth. With far at 512 the scale is 20 / 10 = 2
    // and the offset 2, so a depth of 8 falls into slice 3 * 2 + 2 = 8.
    slice_scale_ = float(kSlices) / std::log2(far / near);
    slice_offset_ = -std::log2(near) * slice_scale_;
    for (int axis = 0; axis < 2; ++axis)
        for (int cell = 1, cells = axis == 0 ? kColumns : kRows; cell < cells; ++cell) {
            const float slope = (float(cell) / float(cells) * 2 - 1) / view.projection[axis][axis];
            planes_[axis][size_t(cell)] = {slope, 1 / std::sqrt(1 + slope * slope)};
        }
    size_t first_decal = texels_.size();
    for (const Decals::Laid& it : decals) texels_.insert(texels_.end(), it.texels.begin(), it.texels.end());
    size_t heads = texels_.size();
    texels_.resize(heads + kColumns * kRows * kSlices);
    view.block.cluster_form = {kColumns, kRows, kSlices, float(heads)};
    view.block.cluster_depth = {slice_scale_, slice_offset_, 0, 0};
    view.block.switches.y = !decals.empty();
    write_lists(view, lit_, heads, 0, 0, kTexels);
    // Both kinds share the heads: lamps use the first two numbers, decals the last two. The step
    // of 6 must match the number of texels that each decal brings.
    write_lists(view, decals, heads, 2, first_decal, 6);
}

void Lamps::prepare(ViewFrame& view, const std::vector<LampShadow>& shadows,
                    const std::vector<Decals::Laid>& decals) {
    collect(view);
    write_lamps(view, shadows);
    write_clusters(view, decals);
    buffer_.write(texels_);
    card_.bind(unit::lamps, GL_TEXTURE_BUFFER, texture_.get());
    glTexBuffer(GL_TEXTURE_BUFFER, GL_RGBA32F, buffer_.get());
}

}  // namespace engine
