#pragma once
// Shadow maps: one picture of depths holds the sun's cascades and two rows for lamps. Spotlights throw shadows into
// their cone, plain lamps into a wide cone below them.
#include <array>
#include <span>
#include <vector>

#include "engine/render/lamps.h"
#include "engine/render/surfaces.h"
#include "engine/render/targets.h"
#include "engine/render/view_frame.h"

namespace engine {

class Shadows {
public:
    explicit Shadows(GraphicsCard& card) : card_(card) {}

    // Draws what throws shadows, and fills the view's block.
    void look(ViewFrame& view, Surfaces& surfaces, PosedSkins& skins);
    void draw(Surfaces& surfaces);
    void bind();
    const std::vector<LampShadow>& lamps() const { return lamps_; }

private:
    struct Tile {
        std::string_view name;  // of the pass
        IVec2 at;
        int size;
        size_t list;
        ViewBlock block;  // as the light sees it
    };
    struct Cascade {  // a ball of the world, seen from the sun
        glm::dvec3 center{0};
        Mat3 turn{1};  // z toward the sun
        float radius = 0, texel = 0;
        bool drawn = false;
    };
    // The shadows of a lamp that hangs still hardly change: its tile is only drawn anew now and then, the nearest
    // lamp's in each frame.
    struct LampTile {
        uint64_t lamp = 0;  // its id
        Transform place;
        bool drawn = false;
    };
    static constexpr int kLamps = 8;
    Cascade cascade_of(const ViewFrame& view, const SunLight& sun, float from, float to) const;
    bool still_good(const Cascade& cascade, const Cascade& wanted, int number, int count);
    static bool in_every_frame(int number, int count) { return number < count / 2; }
    Mat4 seen_from_sun(const Cascade& cascade, Vec3 eye, float depth) const;
    void look_from_cascade(ViewFrame& view, const SunLight& sun, const Cascade& cascade, const Mat4& to_clip,
                           IVec2 at, float room, Surfaces& surfaces, PosedSkins& skins);
    void place_tiles(const ViewFrame& view, int cascades);
    void shape(IVec2 size);
    void look_from_sun(ViewFrame& view, const SunLight& sun, int slot, Surfaces& surfaces, PosedSkins& skins);
    void look_from_lamps(ViewFrame& view, Surfaces& surfaces, PosedSkins& skins);
    void look_from_lamp(ViewFrame& view, const Mat4& to_clip, IVec2 at, const PointLight& light,
                        Surfaces& surfaces, PosedSkins& skins);
    Vec4 tile_rect(IVec2 at, int size) const;

    GraphicsCard& card_;
    Target map_;
    IVec2 size_{0};
    int sun_tile_ = 0, lamp_tile_ = 0;
    std::vector<Tile> tiles_;
    std::array<Cascade, ViewBlock::kCascades> cascades_;
    const VisualWorld* of_ = nullptr;  // the world whose cascades these are
    int frame_ = 0;
    std::vector<LampShadow> lamps_;
    std::array<LampTile, kLamps> lamp_tiles_;
    LampTile& tile_of(const PointLight& light, std::span<const PointLight* const> all);
    DrawList list_;
    gl::Stream block_{GL_UNIFORM_BUFFER};
};

}  // namespace engine
