#include "engine/scene/graphics.h"

namespace engine {

namespace {
RenderKind kind = RenderKind::desktop;
bool display = false;
}  // namespace

Graphics& Graphics::of_current() { return Game::current().state<Graphics>(); }
Graphics::Graphics() = default;

RenderKind Graphics::render_kind() { return kind; }
void Graphics::set_render_kind(RenderKind k) { kind = k; }
bool Graphics::has_display() { return display; }
void Graphics::set_has_display(bool has) { display = has; }

// --- map-wide values ---------------------------------------------------------------------------------------

void Graphics::set_global(std::string_view name, Param value) {
    ++globals_revision_;
    globals_.insert_or_assign(std::string(name), std::move(value));
}

const Param* Graphics::global(std::string_view name) const {
    auto found = globals_.find(name);
    return found == globals_.end() ? nullptr : &found->second;
}

void Graphics::reset_globals(std::string_view all_but) {
    ++globals_revision_;
    std::erase_if(globals_, [&](const auto& value) { return value.first != all_but; });
}

// --- where things are in the picture -----------------------------------------------------------------------

namespace {
Vec3 from_camera(const Ref<Camera>& camera, Vec3 point) {
    return camera ? camera->drawn().inverse()(point) : Vec3(0, 0, 1);
}
}  // namespace

Vec2 Graphics::on_screen(Vec3 point) const {
    Vec3 p = from_camera(camera, point);
    Vec2 half = Vec2(window) * 0.5f;
    if (!camera) return half;
    float pixels = camera->ortho_height > 0
                       ? float(window.y) / camera->ortho_height
                       : half.y / (std::tan(radians(camera->fov) / 2) * std::max(std::abs(p.z), 1e-4f));
    return {half.x + (p.x - camera->shift_x) * pixels, half.y - p.y * pixels};
}

bool Graphics::behind(Vec3 point) const { return from_camera(camera, point).z >= 0; }

bool Graphics::in_view(Vec3 point, float margin) const {
    Vec2 at = on_screen(point);
    return !behind(point) && at.x >= -margin && at.y >= -margin && at.x < float(window.x) + margin &&
           at.y < float(window.y) + margin;
}

void Graphics::draw(float) {
    if (!display) {  // nothing will ever be drawn
        for (View* view : views)
            for (auto& wish : std::exchange(view->read_backs, {})) wish.done({});
        return;
    }
    for (Emitter* it : world.emitters) it->note_place();
    for (View* view : views)
        if (view->own_world)
            for (Emitter* it : view->visual_world().emitters) it->note_place();
}

}  // namespace engine
