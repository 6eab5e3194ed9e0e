#include "engine/scene/view.h"

#include "engine/scene/graphics.h"

namespace engine {

namespace {
Ref<Camera>& current_of(const Camera& camera) {
    View* view = camera.nearest_above<View>();
    return view ? view->camera : camera.game().state<Graphics>().camera;
}
}  // namespace

void Camera::make_current() { current_of(*this) = this; }
bool Camera::is_current() const { return inside() && current_of(*this) == this; }
void Camera::give_up() {
    if (is_current()) current_of(*this) = nullptr;
}
void Camera::enter() {
    if (!current_of(*this)) make_current();
}
void Camera::leave() { give_up(); }

VisualWorld& View::visual_world() {
    if (!own_world) return game().state<Graphics>().world;
    if (!world_) world_ = std::make_shared<VisualWorld>();
    return *world_;
}

void View::enter() {
    if (!texture) {
        texture = std::make_shared<Texture>();
        texture->name = "view";
        texture->repeat = texture->mipmaps = false;
    }
    game().state<Graphics>().views.push_back(this);
}
void View::leave() { std::erase(game().state<Graphics>().views, this); }

void View::read_back(int after_frames, std::function<void(Image)> done) {
    read_backs.push_back({after_frames, std::move(done)});
}

VisualWorld& visual_world_of(const Object& object) {
    for (View* view = object.nearest_above<View>(); view; view = view->nearest_above<View>())
        if (view->own_world) return view->visual_world();
    return object.game().state<Graphics>().world;
}

}  // namespace engine
