#pragma once
// Culling and levels of detail. Everything visible in one world is kept in such a way that looking at an island of
// 30,000 drawables costs little: the cells of a grid hold compact marks for culling, and beside them stands what
// drawing needs of those that are seen.
#include <memory>
#include <vector>

#include "engine/scene/drawable.h"

namespace engine {

class Light;
struct ProgramText;
class Emitter;

// One surface of one mesh with one material. Objects that share it are drawn together.
struct Batch {
    static constexpr int kLevels = 6;  // the whole mesh and up to five simpler forms
    MeshPtr mesh;
    uint32_t surface = 0;
    MaterialPtr material;
    Drawable* alone = nullptr;  // drawn by itself: it has parameters, instances or a shape of its own
    uint32_t users = 0;

    float errors[kLevels] = {};  // metres by which each level differs from the mesh
    int levels = 1;
    Blend blend = Blend::opaque;  // the program's, else the material's
    bool two_sided = false;
    bool blended = false;  // drawn one by one, from far to near
    const ProgramText* program = nullptr;
    uint32_t position = 0;  // of its first bucket in the order of drawing
};

class VisualWorld {
public:
    VisualWorld();
    ~VisualWorld();

    struct Sight {  // what a camera or a shadow map asks for
        Vec3 eye{0};
        Vec4 planes[6];  // inward; xyz normal, w distance
        int plane_count = 6;
        DrawLayers layers = draw_layers::all;
        float range_scale = 1;  // of the drawables' visible ranges
        bool shadow_casters = false;
        float smallest = 0;          // [m] radius; smaller things are left out
        float farthest = kInfinity;  // [m] for things that do not say themselves how far they are seen
        float magnifies = 1;         // how many times nearer a scope shows what it shows
    };
    struct Place {  // of a drawable, as drawn
        float rows[12];
        Drawable* drawable;
        uint32_t parts;  // the first of its list
        float scale;
    };
    struct Seen {
        const Place* place;  // valid until the next take_in
        float distance;      // from the eye
        float fade;  // 1: whole; less while it dissolves; negative: it fills in where another form dissolves
        uint32_t bits;  // layers, and the marks below
    };
    static constexpr uint32_t kSkinned = 1u << 30, kTranslucent = 1u << 29;

    void take_in();  // takes in what has changed; to be called once a frame, before looking
    void look(const Sight& sight, std::vector<Seen>& seen) const;
    size_t drawables() const;
    // All meshes in turn, for work on those that have not been seen yet: returns the next one from `place` on, and
    // moves `place` on. Null at the end.
    MeshPtr next_mesh(size_t& place) const;

    std::vector<Light*> lights;
    std::vector<Decal*> decals;
    std::vector<Emitter*> emitters;

    void add(Drawable& it);
    void remove(Drawable& it);
    void changed(Drawable& it, bool look);  // its place, or also its look

private:
    friend class DrawList;
    struct Inside;
    std::unique_ptr<Inside> inside_;
};

}  // namespace engine
