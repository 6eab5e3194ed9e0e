#include "engine/render/renderer.h"

#include <epoxy/gl.h>

namespace engine {

struct Renderer::Inside {
    IVec2 size{0};
};

Renderer::Renderer(RenderKind) : inside_(std::make_unique<Inside>()) {}
Renderer::~Renderer() = default;

void Renderer::draw(Game& game, IVec2 window) {
    inside_->size = window;
    Color back = game.state<Scene>().environment->background_color;
    glViewport(0, 0, window.x, window.y);
    glClearColor(back.r, back.g, back.b, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

Image Renderer::picture() {
    Image image(inside_->size.x, inside_->size.y);
    glReadPixels(0, 0, image.width, image.height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
    for (int y = 0; y < image.height / 2; ++y)
        std::swap_ranges(image.at(0, y), image.at(0, y) + image.width * 4, image.at(0, image.height - 1 - y));
    return image;
}

void Renderer::prepare_programs() {}
std::string Renderer::adapter() const { return reinterpret_cast<const char*>(glGetString(GL_RENDERER)); }

}  // namespace engine
