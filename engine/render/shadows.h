#pragma once
// One picture of depths for all shadows of a view: the sun's cascades, and a strip for spotlights.
#include <vector>

#include "engine/render/lamps.h"
#include "engine/render/surfaces.h"
#include "engine/render/targets.h"
#include "engine/render/view_frame.h"

namespace engine {

class Shadows {
public:
    explicit Shadows(Card& card) : card_(card) {}

    void look(ViewFrame& view, Surfaces& surfaces, PosedSkins& skins);  // what throws them; fills the view's block
    void draw(Surfaces& surfaces);
    void bind();
    const std::vector<LampShadow>& lamps() const { return lamps_; }

private:
    struct Tile {
        IVec2 at;
        int size;
        size_t list;
        ViewBlock block;                 // as the light sees it
    };
    static constexpr int kLamps = 4;
    void place_tiles(const ViewFrame& view, int cascades);
    void shape(IVec2 size);
    void look_from_sun(ViewFrame& view, const SunLight& sun, int slot, Surfaces& surfaces, PosedSkins& skins);
    void look_from_lamps(ViewFrame& view, Surfaces& surfaces, PosedSkins& skins);
    Vec4 tile_rect(IVec2 at, int size) const;

    Card& card_;
    Target map_;
    IVec2 size_{0};
    int sun_tile_ = 0, lamp_tile_ = 0;
    std::vector<Tile> tiles_;
    std::vector<LampShadow> lamps_;
    DrawList list_;
    gl::Stream block_{GL_UNIFORM_BUFFER};
};

}  // namespace engine
