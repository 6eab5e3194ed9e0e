#pragma once
// Instancing: what a view or a shadow map draws, with equal meshes and materials together, and the place of each one
// that is seen.
#include <span>
#include <unordered_map>
#include <vector>

#include "engine/scene/visual_world.h"

namespace engine {

struct Instance {    // as the graphics card reads it
    float rows[12];  // a 3 x 4 matrix, to places relative to the eye
    float layers;    // their bits, as a whole number
    float fade;      // as in VisualWorld::Seen
    float alpha;
    float first_bone;  // place of its bones in PosedSkins
};

// The matrices of all skinned meshes of a frame, one after another.
class PosedSkins {
public:
    void clear() { rows.clear(), first_.clear(); }
    uint32_t first_bone(const MeshObject& object);  // adds the bones when first asked for
    std::vector<Vec4> rows;                         // three a bone, from the mesh to the skeleton's space

private:
    std::unordered_map<const MeshObject*, uint32_t> first_;
};

class DrawList {
public:
    struct Run {
        const Batch* batch;
        int level = 0;                  // 0: the whole mesh; above: simpler and simpler forms
        bool dissolves = false;         // some of its instances are fading in or out
        uint32_t first = 0, count = 0;  // in instances
        float nearness = 0;             // of its nearest instance: scale divided by metres
    };
    struct Detail {  // how simple a form may be
        // [pixels] height of something a metre high, a metre away; 0: always the whole mesh
        float pixels = 0;
        float error = 1;        // [pixels] that a simplified form may differ
        bool parallel = false;  // orthographic view: everything is as large as if it were a metre away
        float least = 0;        // [m] that any form may differ: for shadow maps with wider texels than that
    };
    // `within`: when there are more planes than a sight has.
    void fill(const VisualWorld& world, const VisualWorld::Sight& sight, Vec3 eye, Detail detail,
              PosedSkins& skins, std::span<const Vec4> within = {});

    std::vector<Instance> instances;
    std::vector<Run> solid;    // by program, material and mesh
    std::vector<Run> blended;  // by priority, then from far to near
    size_t seen() const { return seen_.size(); }

private:
    struct Entry {
        uint32_t bucket, seen;
    };
    struct Far {
        const Batch* batch;
        float distance, nearness;
        uint32_t seen;
    };
    Instance instance(const VisualWorld::Seen& seen, Vec3 eye, PosedSkins& skins) const;

    std::vector<VisualWorld::Seen> seen_;
    std::vector<Entry> entries_;
    std::vector<Far> far_;
    std::vector<uint32_t> counts_;   // by bucket; all 0 between two fills
    std::vector<float> nearness_;    // likewise
    std::vector<uint64_t> touched_;  // a bit a bucket
};

}  // namespace engine
