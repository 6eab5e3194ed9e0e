#pragma once
// Clustered lighting: sorts lamps and decals into clusters, which are boxes of the view's pyramid. Each cluster has
// lists of what reaches it. Nights have hundreds of lamps.
#include <array>
#include <vector>

#include "engine/render/decals.h"
#include "engine/render/graphics_card.h"
#include "engine/render/view_frame.h"

namespace engine {

// A spotlight with a shadow, as it stands in the shadow map.
struct LampShadow {
    const PointLight* light = nullptr;
    float share = 1;  // share of its shadows: those of the farthest lamps fade in
    Mat4 to_tile{1};  // from places relative to the eye; x, y and depth from 0 to 1 after the division
    Vec4 tile{0}, form{0};
};

class Lamps {
public:
    explicit Lamps(GraphicsCard& card) : card_(card) {}
    void prepare(ViewFrame& view, const std::vector<LampShadow>& shadows,
                 const std::vector<Decals::Laid>& decals);
    int count() const { return int(lit_.size()); }

private:
    static constexpr int kColumns = 16, kRows = 9, kSlices = 20;
    static constexpr int kTexels = 7;                       // a lamp
    static constexpr int kMost = 512, kMostTexels = 65536;  // what every card reads from one buffer
    struct Lit {
        const PointLight* light;
        Vec3 place;  // relative to the eye
        float radius, energy, distance;
    };
    struct Box {
        IVec3 min, max;  // cells
    };
    struct Plane {     // between two columns or rows of clusters
        float slope;   // to its side, a metre ahead
        float across;  // the distance from it, for a metre to its side
    };
    void collect(const ViewFrame& view);
    Box box_of(const ViewFrame& view, Vec3 place, float range) const;
    void write_lamps(const ViewFrame& view, const std::vector<LampShadow>& shadows);
    void write_clusters(ViewFrame& view, const std::vector<Decals::Laid>& decals);
    // Writes the lists of one kind of thing, `texels` apart from `first` on; the heads of the clusters get their
    // places.
    template <class Things>
    void write_lists(const ViewFrame& view, const Things& things, size_t heads, int head_part, size_t first,
                     int texels);

    GraphicsCard& card_;
    std::vector<Lit> lit_;
    std::vector<Vec4> texels_;
    std::vector<Box> boxes_;
    std::vector<uint32_t> counts_;
    gl::Stream buffer_{GL_TEXTURE_BUFFER};
    gl::Texture texture_;
    float slice_scale_ = 1, slice_offset_ = 0;
    std::array<Plane, kColumns> planes_[2];
};

}  // namespace engine
