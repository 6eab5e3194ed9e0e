#pragma once
// The worlds that views draw, the map-wide values of material programs, and the switches of the picture.
#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/scene/environment.h"
#include "engine/scene/light.h"
#include "engine/scene/particles.h"
#include "engine/scene/view.h"
#include "engine/tree/game.h"

namespace engine {

// All that can be seen in one world, sorted for drawing: compact records in a grid, so that culling an island of
// 30,000 drawables costs little.
class SceneWorld {
public:
    SceneWorld();
    ~SceneWorld();

    struct Sight {                       // what a camera or a shadow map asks for
        Vec3 eye;
        Vec4 planes[6];                  // inward; xyz normal, w distance
        uint32_t layers = layers::all;
        float range_scale = 1;
        bool shadow_casters = false;
    };
    struct Seen {
        Drawable* drawable;
        float distance;                  // from the eye
        float fade;                      // 1 whole, 0 gone: for the dithered margins
    };
    void look(const Sight& sight, std::vector<Seen>& seen);
    size_t drawables() const;

    std::vector<Light*> lights;
    std::vector<Decal*> decals;

    void add(Drawable& it);
    void remove(Drawable& it);
    void moved(Drawable& it);            // its place or its look; taken in before the next look()

private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};

// What settings say about the picture.
struct GraphicsOptions {
    float render_scale = 1;              // 0.425 to 1.5
    Antialiasing antialiasing = Antialiasing::msaa4;
    int shadow_map = 4096;               // texels
    int shadow_softness = 3;             // 0 hard to 3
    float detail_error = 1;              // pixels that a simplified mesh may differ
    int occlusion_quality = 1;           // 0 to 3
    bool roughness_limiter = true;
    bool sharpen_weapon = true;
};

// Parameters of the two lens programs; null while the lens is off.
struct Lens {
    MaterialPtr material;                // program "lente" or "lente_leve"
};

struct FrameStats {
    int draw_calls = 0, objects = 0, triangles = 0;
    int64_t setup_microseconds = 0, cpu_microseconds = 0, gpu_microseconds = 0;
    int64_t texture_bytes = 0, mesh_bytes = 0;
};

enum class RenderKind : uint8_t { desktop, phone };

class Scene : public System {
public:
    Scene();
    static Scene& of_current() { return Game::current().state<Scene>(); }

    SceneWorld world;                    // the game's
    Ref<Camera> camera;                  // the main view's; may be none
    EnvironmentPtr environment = std::make_shared<Environment>();
    GraphicsOptions options;
    Lens lens;
    FrameStats stats;
    std::vector<View*> views;
    IVec2 window{1280, 720};             // pixels

    // Map-wide values that every program can read: terrain_hmap_rect, weather_night, wind_dir, ...
    void set_global(std::string_view name, Param value);
    const Param* global(std::string_view name) const;
    void reset_globals();                // to a dry day, all but parallax_on
    const Params& globals() const { return globals_; }
    int64_t globals_revision() const { return globals_revision_; }

    Vec2 on_screen(Vec3 point) const;    // in window pixels, through the main camera
    bool behind(Vec3 point) const;
    bool in_view(Vec3 point, float margin = 0) const;

    static RenderKind render_kind();
    static void set_render_kind(RenderKind kind);
    static bool has_display();
    static void set_has_display(bool has);

private:
    Params globals_;
    int64_t globals_revision_ = 0;
};

// The world that an object stands in: of the nearest view above that owns one, else the game's.
SceneWorld& scene_world_of(const Object& object);

}  // namespace engine
