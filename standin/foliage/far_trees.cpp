// Far trees: the front view of the trees that the game grows, so that nobody sees where the one takes over from the other.
#include "engine/base/exact.h"
#include "engine/base/jobs.h"
#include "game/worldkit/builder/tree_gen.h"
#include "standin/foliage/kit/sprays.h"
#include "standin/kit/assets.h"
#include "standin/textures/cloud.h"

namespace standin {
namespace {

using game::TreeGen;
using game::TreeModel;

constexpr int kWide = 512, kFine = 3;  // pixels; rays a pixel in each direction

// Each texel keeps the nearest hit so far, so bark and leaves can be drawn in any order. Call
// image() after the last triangle; it averages blocks of kFine x kFine texels, so pixels must be a
// multiple of kFine.
class Front {  // a picture of depths and colours, seen along -z
public:
    Front(Vec2 size, IVec2 pixels) : size_(size), pixels_(pixels), v_(size_t(pixels.x) * size_t(pixels.y)) {}

    // color(share of b, share of c) gives the colour there and whether there is anything.
    template <class Paint>
    void triangle(Vec3 a, Vec3 b, Vec3 c, Paint paint) {
        const Vec2 pa = place(a), pb = place(b), pc = place(c);
        const Vec2 low = glm::max(glm::floor(glm::min(pa, glm::min(pb, pc))), Vec2(0)),
                   high = glm::min(glm::ceil(glm::max(pa, glm::max(pb, pc))), Vec2(pixels_ - 1));
        const Vec2 ab = pb - pa, ac = pc - pa;
        const float area = ab.x * ac.y - ab.y * ac.x;
        // Triangles seen edge-on cover nothing, and the shares below divide by this area.
        if (std::abs(area) < 1e-6f) return;
        for (int y = int(low.y); y <= int(high.y); ++y)
            for (int x = int(low.x); x <= int(high.x); ++x) {
                const Vec2 p = Vec2(x, y) + 0.5f - pa;
                // Shares of b and c: at corner b they are 1 and 0. Dividing by the signed area
                // makes both windings work, so triangles show from either side.
                const float u = (p.x * ac.y - p.y * ac.x) / area, v = (ab.x * p.y - ab.y * p.x) / area;
                if (u < 0 || v < 0 || u + v > 1) continue;
                const float near = a.z + (b.z - a.z) * u + (c.z - a.z) * v;
                Texel& there = v_[size_t(y) * size_t(pixels_.x) + size_t(x)];
                // A larger z is nearer. Testing before paint saves the colour lookup for hidden
                // texels.
                if (there.seen && there.near >= near) continue;
                const Vec4 color = paint(u, v);
                // Below the limit neither colour nor depth is stored, so what lies behind shows
                // through the gaps between leaves.
                if (color.a >= 0.45f) there = {Vec3(color), near, true};
            }
    }

    Image image() const {
        Image out(pixels_.x / kFine, pixels_.y / kFine);
        for (int y = 0; y < out.height; ++y)
            for (int x = 0; x < out.width; ++x) {
                Vec3 sum(0);
                float count = 0;
                for (int k = 0; k < kFine * kFine; ++k) {
                    const Texel& it =
                        v_[size_t(y * kFine + k / kFine) * size_t(pixels_.x) + size_t(x * kFine + k % kFine)];
                    // Only texels that were hit enter the average, so outlines don't darken; the
                    // misses count in the alpha instead. Three hits of nine give their mean colour
                    // at alpha 0.33.
                    if (it.seen) sum += it.color, count += 1;
                }
                const Vec3 c = linear_to_srgb(glm::min(sum / std::max(count, 1.0f), Vec3(1)));
                out.set(x, y, {c.x, c.y, c.z, count / float(kFine * kFine)});
            }
        bleed_colors(out, 1, 1);
        return out;
    }

private:
    struct Texel {
        Vec3 color{0};
        float near = 0;
        bool seen = false;
    };
    // x = 0 falls in the middle of the picture and y = 0 on its lower edge; anything below that is
    // cut off.
    Vec2 place(Vec3 p) const { return Vec2(p.x / size_.x + 0.5f, 1 - p.y / size_.y) * Vec2(pixels_); }
    Vec2 size_;  // [m]
    IVec2 pixels_;
    std::vector<Texel> v_;
};

Vec3 bark(std::string_view kind) {
    if (TreeGen::is_burned(kind)) return {0.012f, 0.011f, 0.010f};
    return TreeGen::is_bare(kind) ? Vec3(0.13f, 0.10f, 0.075f) : Vec3(0.10f, 0.075f, 0.05f);
}

Bytes picture(std::string_view kind) {
    const TreeModel& tree = TreeGen::info(TreeGen::model_name(kind, 0));
    const Vec3 box = tree.bounds.size();
    const Vec2 size(std::max(box.x, box.z), tree.bounds.max.y);
    // Keeps the tree's proportions between the limits: 4 m wide and 6 m high gives 512 x 768. At
    // 10 m the height would be 1280, so it stops at 1024 and the width shrinks to 409. A very low
    // tree is stretched to 128 rows.
    const int high = std::clamp(int(float(kWide) * size.y / size.x), 128, 1024);
    const bool tall = high >= 1024;
    Front front(size, IVec2(tall ? int(1024 * size.x / size.y) : kWide, high) * kFine);

    const game::MapMesh& wood = tree.bark;
    for (size_t i = 0; i + 2 < wood.indices.size(); i += 3) {
        const uint32_t a = wood.indices[i], b = wood.indices[i + 1], c = wood.indices[i + 2];
        // One shade for the whole triangle, from its first corner: 1 where it faces the viewer,
        // 0.55 where it is side-on.
        const float round = 0.55f + 0.45f * std::abs(wood.normals[a].z);
        front.triangle(wood.positions[a], wood.positions[b], wood.positions[c],
                       [&](float, float) { return Vec4(bark(kind) * round, 1); });
    }
    // Bare kinds end here, before any leaves are read.
    if (TreeGen::is_bare(kind)) return write_png(front.image());

    const bool needles = kind == "pinheiro" || kind == "alta";
    const Image sprays = needles ? needle_sprays() : broad_sprays();
    const game::MapMesh& leaves = tree.leaves.mesh;
    const Vec3 one = srgb_to_linear(needles ? Vec3(0.62f, 0.78f, 0.6f) : Vec3(0.72f, 0.95f, 0.62f)),
               other = srgb_to_linear(needles ? Vec3(0.75f, 0.82f, 0.55f) : Vec3(1, 0.95f, 0.6f));
    for (size_t i = 0; i + 2 < leaves.indices.size(); i += 3) {
        const uint32_t a = leaves.indices[i], b = leaves.indices[i + 1], c = leaves.indices[i + 2];
        const Color shade = tree.leaves.shades[a];  // as in leaves.glsl
        // shade.g shifts the hue and brightens: 0 mixes in 10% of other, 1 mixes in 50%. shade.r
        // darkens, down to 0.45 at 0.2 or less.
        const Vec3 tint = lerp(one, other, 0.1f + 0.4f * shade.g) * 1.2f * (0.88f + 0.24f * shade.g) *
                          lerp(0.45f, 1.0f, smoothstep(0.2f, 0.95f, shade.r));
        const Vec2 ua = leaves.uv[a], ub = leaves.uv[b] - ua, uc = leaves.uv[c] - ua;
        front.triangle(leaves.positions[a], leaves.positions[b], leaves.positions[c], [&](float u, float v) {
            const Vec2 at = (ua + ub * u + uc * v) * Vec2(sprays.width, sprays.height);
            // A texture coordinate of exactly 1 would otherwise read one pixel past the edge.
            const Color leaf = sprays.color(std::clamp(int(at.x), 0, sprays.width - 1),
                                            std::clamp(int(at.y), 0, sprays.height - 1));
            return Vec4(srgb_to_linear(leaf.rgb()) * tint, leaf.a);
        });
    }
    return write_png(front.image());
}

// Paths and files are matched by their place in this list. It must stay above cards, whose path
// list is built from it during static initialisation.
const std::vector<std::string> kKinds = {"pinheiro", "alta", "arbusto", "queimada",
                                         "queimado", "seco", "seca",    "larga"};
const Asset cards(
    [] {
        std::vector<std::string> paths;
        for (const std::string& kind : kKinds)
            paths.push_back("assets/realistic/foliage/impostor_" + kind + ".png");
        return paths;
    }(),
    [] {
        std::vector<Bytes> files(kKinds.size());
        // The vector already has its full size and each job fills its own slot, so the order in
        // which jobs finish doesn't matter.
        Jobs::each(kKinds.size(), [&](size_t i) { files[i] = picture(kKinds[i]); });
        return files;
    });

}  // namespace
}  // namespace standin
