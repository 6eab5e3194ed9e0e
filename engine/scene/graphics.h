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
#include "engine/scene/visual_world.h"
#include "engine/tree/game.h"

namespace engine {

// What settings say about the picture.
struct GraphicsOptions {
    float render_scale = 1;  // 0.425 to 1.5
    Antialiasing antialiasing = Antialiasing::msaa4;
    int shadow_map = 4096;      // texels
    int shadow_softness = 3;    // 0 hard to 3
    float detail_error = 1;     // [pixels] that a simplified mesh may differ
    int occlusion_quality = 1;  // 0 to 3
    bool roughness_limiter = true;
    bool sharpen_weapon = true;
};

// Parameters of the two lens programs; null while the lens is off.
struct Lens {
    MaterialPtr material;  // program "lente" or "lente_leve"
};

struct FrameStats {
    int draw_calls = 0, objects = 0, triangles = 0;
    int64_t setup_microseconds = 0, cpu_microseconds = 0, gpu_microseconds = 0;
    // target_bytes: pictures that are drawn to, with shadow maps.
    int64_t texture_bytes = 0, mesh_bytes = 0, target_bytes = 0;
    int64_t card_bytes() const { return texture_bytes + mesh_bytes + target_bytes; }
};

enum class RenderKind : uint8_t { desktop, phone };

class Graphics : public System {
public:
    Graphics();
    static Graphics& of_current();

    VisualWorld world;   // the world of the game
    Ref<Camera> camera;  // of the main view; may be null
    EnvironmentPtr environment = std::make_shared<Environment>();
    GraphicsOptions options;
    Lens lens;
    FrameStats stats;
    std::vector<View*> views;
    IVec2 window{1280, 720};  // pixels
    int gpu_watchers = 0;     // how many want stats.gpu_microseconds to be measured
    int covered = 0;          // number of opaque screens that hide the main view, which is then not drawn

    // Map-wide values that every program can read. shaders/map_values.glsl declares them with their defaults.
    void set_global(std::string_view name, Param value);
    const Param* global(std::string_view name) const;   // null while it has its default
    void reset_globals(std::string_view all_but = {});  // back to their defaults
    const Params& globals() const { return globals_; }
    int64_t globals_revision() const { return globals_revision_; }

    Vec2 on_screen(Vec3 point) const;  // in pixels of the window, as the main camera sees it
    bool behind(Vec3 point) const;
    bool in_view(Vec3 point, float margin = 0) const;

    static RenderKind render_kind();
    static void set_render_kind(RenderKind kind);
    static bool has_display();
    static void set_has_display(bool has);

    void draw(float dt) override;  // notes the trails of emitters, where there is a display

private:
    Params globals_;
    int64_t globals_revision_ = 0;
};

// The world that an object stands in: that of the nearest view above it that has one, else the game's.
VisualWorld& visual_world_of(const Object& object);

}  // namespace engine
