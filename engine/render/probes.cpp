/*
 * Takes cube pictures of the rooms around the nearest reflection probes, one side at a time, and
 * describes the finished ones to a view. In a frame find_rooms() comes first, as seen_ holds plain
 * pointers; next() then sets up the camera for one side, and keep() stores it once it is drawn.
 * After the sixth side the cube is blurred into the room's layer and the room counts as taken.
 */
#include "engine/render/probes.h"

#include <algorithm>

#include "engine/render/cubes.h"

namespace engine {

void Probes::find_rooms(const ViewFrame& main) {
    const Vec3 eye = main.camera.world_position();
    seen_.clear();
    for (const Light* light : main.world.lights)
        if (auto* probe = exactly<ReflectionProbe>(light);
            probe && probe->energy > 0 && probe->visible_in_world())
            seen_.push_back(probe);
    std::ranges::stable_sort(
        seen_, {}, [&](const ReflectionProbe* probe) { return glm::distance(probe->world_position(), eye); });
    // room_of() relies on this limit to find a layer.
    if (seen_.size() > kMost) seen_.resize(kMost);
}

// The layer that it had before, else one that none of them needs.
Probes::Room& Probes::room_of(const ReflectionProbe& probe) {
    auto held = std::ranges::find(rooms_, probe.id(), &Room::probe);
    if (held != rooms_.end()) return *held;
    // Always finds one: there are kMost rooms and at most kMost probes, and this probe holds none,
    // so the others occupy at most seven.
    return *std::ranges::find_if(rooms_, [&](const Room& room) {
        return std::ranges::none_of(seen_, [&](const Object* it) { return it->id() == room.probe; });
    });
}

bool Probes::next(const ViewFrame& main) {
    for (const ReflectionProbe* probe : seen_) {
        Room& room = room_of(*probe);
        const Transform place = probe->world();
        // A probe that was moved, resized or given another viewpoint falls through and loses its
        // picture, as does a new one.
        if (room.probe == probe->id() && room.place == place && room.size == probe->size &&
            room.from == probe->taken_from)
            continue;
        room = {probe->id(), place, probe->size, probe->taken_from, false};
        // Sides already taken show the old place, so the cube starts again from the first side.
        if (&room - rooms_.data() == taking_) taking_ = -1;
    }
    if (taking_ < 0) {
        for (const ReflectionProbe* probe : seen_)
            if (Room& room = room_of(*probe); taking_ < 0 && !room.taken)
                taking_ = int(&room - rooms_.data());
        side_ = 0;
    }
    if (taking_ < 0) return false;
    const Room& room = rooms_[size_t(taking_)];
    const auto probe = std::ranges::find(seen_, room.probe, [](const Object* it) { return it->id(); });
    // The probe has dropped out of the nearest ones, so its cube is given up; the next call picks
    // another room.
    if (probe == seen_.end()) return taking_ = -1, false;

    const Mat4 ways = cube::ways(side_);
    const Mat3 turn = orthonormalised(room.place.basis) * Mat3(Vec3(ways[0]), Vec3(ways[1]), -Vec3(ways[2]));
    eye_.set_local({turn, room.place(room.from)});
    // Six square views of 90 degrees close to a full cube without gaps.
    eye_.fov = 90;
    eye_.far = (*probe)->reach;
    eye_.sees = (*probe)->sees;
    air_ = main.air;
    air_.background = Environment::Background::color;  // what shines in by the windows, but no sky
    if (main.air.background == Environment::Background::sky) air_.background_color = main.air.fog_color;
    air_.fog_density = 0;
    return true;
}

void Probes::keep() {
    // Enough levels to go down to one texel: 128 gives 7 + 1 = 8.
    if (!sharp_) cube::shape(sharp_, texels(), int(std::log2(texels())) + 1);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, shot_.frame());
    glBindTexture(GL_TEXTURE_CUBE_MAP, sharp_.get());
    glCopyTexSubImage2D(GLenum(GL_TEXTURE_CUBE_MAP_POSITIVE_X + side_), 0, 0, 0, 0, 0, texels(), texels());
    if (++side_ < 6) return;
    // Needs all six sides and works on the cube bound above.
    glGenerateMipmap(GL_TEXTURE_CUBE_MAP);
    make_rough();
    rooms_[size_t(taking_)].taken = true;
    taking_ = -1;
}

void Probes::make_rough() {
    bind();
    glBindFramebuffer(GL_FRAMEBUFFER, frame_.get());
    for (int level = 0; level < levels(); ++level)
        for (int side = 0; side < 6; ++side) {
            // A cube array counts its layers in sides: side 3 of room 2 is layer 15.
            glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, pictures_.get(), level,
                                      taking_ * 6 + side);
            glViewport(0, 0, texels() >> level, texels() >> level);
            // The last number rises evenly from 0 to 1 over the levels, by 0.25 a step with five
            // of them.
            cube::mirror(card_, sharp_, texels(), side, float(level) / float(levels() - 1));
        }
}

void Probes::describe(ViewFrame& view) const {
    int count = 0;
    for (size_t i = seen_.size(); i-- > 0;) {  // the nearest last: it lies over the others
        const ReflectionProbe& probe = *seen_[i];
        const auto room = std::ranges::find(rooms_, probe.id(), &Room::probe);
        // Rooms without a complete picture are left out, so count can be smaller than seen_.
        if (room == rooms_.end() || !room->taken) continue;
        const Mat3 turn = orthonormalised(room->place.basis);
        Vec4* to = view.block.room[count++];
        for (int axis = 0; axis < 3; ++axis) to[axis] = Vec4(turn[axis], room->size[axis] / 2);
        // The centre is given relative to the view's own origin, and the blend is kept above zero.
        to[3] = Vec4(room->place.origin - view.place.origin, std::max(probe.blend, 0.01f));
        // The position in rooms_ is also the layer in pictures_, as make_rough() wrote it.
        to[4] = Vec4(room->from, float(room - rooms_.begin()));
        to[5] = Vec4(light_of(probe.color) * probe.energy, 0);
    }
    view.block.rooms = {float(count), float(levels() - 1), 0, 0};
}

void Probes::bind() {
    if (!pictures_) cube::shape_array(pictures_, kMost, texels(), levels());
    card_.bind(unit::rooms, GL_TEXTURE_CUBE_MAP_ARRAY, pictures_.get());
}

}  // namespace engine
