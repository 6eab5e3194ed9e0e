#pragma once
// How a world keeps its drawables; only for the files of this folder.
#include <span>
#include <unordered_map>

#include "engine/scene/occluder.h"

namespace engine {

struct VisualWorld::Inside {
    // What culling reads: two of them fit into a line of the processor's cache.
    struct Mark {
        Vec3 center;
        float radius;
        float begin, end;                   // metres; an end of infinity is for ever
        uint16_t begin_margin, end_margin;  // decimetres
        uint32_t bits;                      // layers and the bits below
    };
    static_assert(sizeof(Mark) == 32);
    static constexpr uint32_t kCasts = 1u << 20, kSeen = 1u << 21, kFades = 1u << 22, kAlways = 1u << 23,
                              kMagnified = 1u << 24;

    struct Cell {
        std::vector<Mark> marks;
        std::vector<Place> places;             // beside them, in the same order
        std::vector<Vec3> halves;              // half the sizes of their boxes
        Vec3 min{kInfinity}, max{-kInfinity};  // round everything that has stood in this cell
        float reach = 0;                       // the farthest end
    };
    static constexpr float kCellSize = 64;  // metres
    static constexpr float kLarge = 8;      // [m] radius
    std::vector<Cell> cells{1};             // the first holds what is too large for a cell, or never culled
    std::unordered_map<uint64_t, uint32_t> cell_at;

    std::vector<Drawable*> stale, restless;
    size_t count = 0;
    std::vector<Occluder*> occluders;

    // Of the last look: what was hidden, and how near each seen thing comes [m].
    HiddenParts hidden;
    std::vector<float> nearest;
    std::vector<Vec4> planes;  // all planes that a thing had to lie within

    // Batches by number, and the parts of the drawables: chains of batch numbers.
    struct Part {
        uint32_t batch, next;
    };
    static constexpr uint32_t kEnd = UINT32_MAX;
    std::vector<Part> parts;
    uint32_t free_part = kEnd;
    std::vector<Batch> batches;
    // How the depths of a batch are drawn. Those of the same kind go in one call.
    struct DepthForm {
        static constexpr int kLevels = 4;
        uint8_t kind = 0;
        // Levels that serve its shadow alone: how many, and the first one's number in the mesh.
        uint8_t levels = 0, first = 0;
        float errors[kLevels] = {};  // metres
    };
    std::vector<DepthForm> depth_forms;  // of the batches
    std::vector<uint32_t> free_batches;
    std::vector<uint32_t> order;  // the solid ones by program, material and mesh
    struct Key {
        const Mesh* mesh;
        const Material* material;
        const Drawable* alone;
        uint32_t surface;
        bool operator==(const Key&) const = default;
    };
    struct KeyHash {
        size_t operator()(const Key& k) const {
            size_t h = std::hash<const void*>()(k.mesh) * 31 + std::hash<const void*>()(k.material);
            return (h * 31 + std::hash<const void*>()(k.alone)) * 31 + k.surface;
        }
    };
    std::unordered_map<Key, uint32_t, KeyHash> batch_of;
    bool order_stale = false;
    uint32_t buckets = 0;                // two a level: whole ones and those that dissolve
    std::vector<uint32_t> bucket_owner;  // the batch of each

    const Skeleton* posed = nullptr;  // whose box of bones stands here, in this frame
    Aabb bones;

    void take_in();
    void look(const Sight& sight, std::span<const Vec4> within, std::vector<Seen>& seen);
    Aabb posed_bounds(const Skeleton& skeleton, float flesh);
    void take_place(Drawable& it);
    void take_look(Drawable& it);
    void watch(Drawable& it);
    void put(Drawable& it, const Mark& mark, const Place& place, Vec3 half);
    void take_out(Drawable& it);
    void add_parts(Drawable& it, const MeshPtr& mesh, Place& place);
    void add_part(Place& place, const Key& key, const MeshPtr& mesh, const MaterialPtr& material,
                  Drawable* alone);
    void drop_parts(Place& place);
    static DepthForm depth_form_of(const Batch& batch);
    void sort_batches();
};

}  // namespace engine
