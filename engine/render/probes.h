#pragma once
// Pictures of rooms, taken by reflection probes: in each frame one side of a cube, and only after a probe was
// placed. Surfaces mirror them as if they lay on the sides of the room (parallax correction).
#include <array>

#include "engine/render/graphics_card.h"
#include "engine/render/targets.h"
#include "engine/render/view_frame.h"
#include "engine/scene/reflection_probe.h"

namespace engine {

class Probes {
public:
    static constexpr int kMost = 8;  // only the nearest probes; as in view_block.h
    explicit Probes(GraphicsCard& card) : card_(card) {}

    void find_rooms(const ViewFrame& main);  // first in each frame: probes of the one before may be gone
    // The next side to be drawn to shot(), through eye() and in air(); false when every room has its picture.
    bool next(const ViewFrame& main);
    const Camera& eye() const { return eye_; }
    Environment& air() { return air_; }
    IVec2 size() const { return IVec2(texels()); }
    Target& shot() { return shot_; }
    void keep();  // to be called once the side has been drawn

    void describe(ViewFrame& view) const;
    void bind();

private:
    struct Room {  // its pictures are a layer of the cubes
        uint64_t probe = 0;
        Transform place;
        Vec3 size{0}, from{0};
        bool taken = false;
    };
    int texels() const { return card_.kind == RenderKind::phone ? 64 : 128; }
    int levels() const { return card_.kind == RenderKind::phone ? 4 : 5; }  // down to 8 x 8
    Room& room_of(const ReflectionProbe& probe);
    void make_rough();

    GraphicsCard& card_;
    std::vector<const ReflectionProbe*> seen_;  // nearest first
    std::array<Room, kMost> rooms_;
    int taking_ = -1, side_ = 0;  // the room whose picture is being taken
    Camera eye_;
    Environment air_;
    Target shot_;
    gl::Texture sharp_, pictures_;
    gl::Frame frame_;
};

}  // namespace engine
