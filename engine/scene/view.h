#pragma once
// Drawing goes through views (viewports, render targets): a world, a camera, an environment, a target. The main view
// fills the window; others (portraits, the menu's stages, the map's picture) are objects of the tree.
#include <functional>
#include <string>

#include "engine/scene/environment.h"
#include "engine/scene/light.h"

namespace engine {

class View;

class Camera : public Placed {
public:
    float fov = 70;  // vertical, degrees
    float near = 0.05f, far = 600;
    float ortho_height = 0;  // metres; above 0 it is orthographic
    float shift_x = 0;       // metres sideways
    DrawLayers sees = draw_layers::all & ~draw_layers::own_body;
    EnvironmentPtr environment;  // instead of the view's own

    void make_current();  // of the view that it stands in
    void give_up();       // leaves the view without a camera
    bool is_current() const;
    void enter() override;
    void leave() override;
};

enum class Antialiasing : uint8_t { none, fxaa, msaa2, msaa4, temporal };

class View : public Object {
public:
    IVec2 size{320, 400};
    bool own_world = true;
    bool transparent = false;
    bool unlit = false;
    bool full_detail = false;  // draws no simplified meshes
    Antialiasing antialiasing = Antialiasing::msaa4;
    enum class Draws : uint8_t { always, once, never } draws = Draws::always;
    EnvironmentPtr environment = std::make_shared<Environment>();
    Ref<Camera> camera;
    bool measured = false;  // fills gpu_microseconds, some frames late
    int64_t gpu_microseconds = 0;

    TexturePtr texture;  // what the view draws to; the interface may show it
    // Delivers the picture after so many drawn frames; without a display an empty one.
    void read_back(int after_frames, std::function<void(Image)> done);
    struct ReadBack {
        int frames_left;
        std::function<void(Image)> done;
    };
    std::vector<ReadBack> read_backs;

    VisualWorld& visual_world();
    void enter() override;
    void leave() override;

private:
    std::shared_ptr<VisualWorld> world_;
};

}  // namespace engine
