#pragma once
// What can be seen, as plain descriptions: meshes, instances, lights, cameras, decals, particles, texts. Nothing
// here knows the graphics card; engine/render reads it, and without a display nothing does.
#include <cstdint>
#include <vector>

#include "engine/anim/anim.h"
#include "engine/base/layers.h"
#include "engine/data/mesh.h"
#include "engine/tree/placed.h"

namespace engine {

// The layers of drawables. Cameras, lights, shadow casters and decals name those that they see or reach.
namespace draw_layers {
inline constexpr DrawLayers world = 1;
inline constexpr DrawLayers effects = 2;  // blood and puffs: splats and scorches are not laid onto them
inline constexpr DrawLayers not_for_spectators = 1 << 16;
inline constexpr DrawLayers own_body = 1 << 18;  // only its shadow is drawn
inline constexpr DrawLayers weapon = 1 << 19;    // the weapon in first person
inline constexpr DrawLayers all = (1 << 20) - 1;
}  // namespace draw_layers

enum class Shadow : uint8_t { off, on, only };

struct VisibleRange {  // [m] from the camera; an end of 0: it is seen at any distance
    float begin = 0, end = 0;
    float begin_margin = 0, end_margin = 0;
    bool fades = false;      // dithered over the margins; false: it appears and vanishes at once
    bool magnified = false;  // counts as near as a scope shows it, or its coarse form would hide people
    bool operator==(const VisibleRange&) const = default;
};

class VisualWorld;

class Drawable : public Placed {
public:
    // How it is drawn. Read look(), and change it through change(), so that the world notices.
    struct Look {
        DrawLayers layers = draw_layers::world;
        Shadow shadow = Shadow::on;
        VisibleRange range;
        float transparency = 0;  // 0 to 1; 1 is invisible
        bool never_culled = false;
        Aabb fixed_bounds;                           // empty: from the mesh
        MaterialPtr material;                        // for the whole object, above all others
        MaterialPtr overlay;                         // drawn once more, over the object
        std::vector<MaterialPtr> surface_materials;  // by surface; null: the mesh's own
        Params params;                               // of this object alone: "progress", "glow_energy"
    };
    const Look& look() const { return look_; }
    Look& change();

    virtual Aabb local_bounds() const = 0;
    VisualWorld* visual_world() const { return world_; }

    void enter() override;
    void leave() override;

protected:
    void place_changed() override;
    void visibility_changed() override;
    friend class VisualWorld;
    Look look_;
    VisualWorld* world_ = nullptr;
    struct Kept {  // where the world keeps it
        uint32_t cell = kNone, at = 0;
        uint32_t stale_at = kNone, restless_at = kNone;
        bool look_stale = false;
        uint8_t still_frames = 0;
        static constexpr uint32_t kNone = UINT32_MAX;
    } kept_;
};

class MeshObject : public Drawable {
public:
    explicit MeshObject(MeshPtr mesh = {}) : mesh_(std::move(mesh)) {}
    const MeshPtr& mesh() const { return mesh_; }
    void set_mesh(MeshPtr mesh);
    void set_skin(Skeleton* skeleton, SkinPtr skin);
    Skeleton* skeleton() const { return skeleton_.get(); }
    const SkinPtr& skin() const { return skin_; }
    // The bones of the skeleton, in the order of the skin's binds.
    const std::vector<int>& skin_bones() const { return skin_bones_; }
    // The whole object's, else the surface's, else the mesh's own.
    MaterialPtr material_of(size_t surface) const;
    Aabb local_bounds() const override;

private:
    friend class VisualWorld;
    MeshPtr mesh_;
    Ref<Skeleton> skeleton_;
    SkinPtr skin_;
    std::vector<int> skin_bones_;
    float flesh_ = 0;  // [m] by which the skinned mesh stands out from its bones
};

// The same mesh many times over, culled as one drawable.
class InstancedMesh : public Drawable {
public:
    struct Instance {
        float rows[12];  // a 3 x 4 matrix, row by row
        Vec4 custom{0};
    };
    static Instance instance(const Transform& at, Vec4 custom = Vec4(0));

    MeshPtr mesh;
    std::vector<Instance> instances;
    int visible_count = -1;                                   // -1: all
    void changed(size_t first = 0, size_t count = SIZE_MAX);  // after writing to instances
    int64_t revision() const { return revision_; }
    Aabb local_bounds() const override;

private:
    friend class InstanceStore;
    int64_t revision_ = 0;
    size_t changed_from_ = SIZE_MAX, changed_to_ = 0;  // the part that the graphics card has not got yet
    mutable Aabb bounds_;
};

// A text in the world.
class WorldText : public Drawable {
public:
    std::string text;
    // [m] for each pixel of the text; when constant_size: share of the screen's height
    float pixel_size = 0.005f;
    int font_size = 32;
    Color color, outline_color{0, 0, 0, 1};
    float outline = 0;
    float wrap_width = 0;  // pixels
    bool bold = false, two_sided = true, lit = false, constant_size = false, over_everything = false;
    Facing facing = Facing::fixed;
    Aabb local_bounds() const override;
};

// A picture laid onto whatever stands in its box, along its -y.
class Decal : public Placed {
public:
    Vec3 size{1};
    TexturePtr albedo, normal, arm;
    Color tint;
    float normal_fade = 0.3f;            // how steep a surface may turn away
    float begin_fade = 0, end_fade = 0;  // metres from the camera: where it fades out; 0: never
    DrawLayers reaches = draw_layers::world;
    void enter() override;
    void leave() override;
};

}  // namespace engine
