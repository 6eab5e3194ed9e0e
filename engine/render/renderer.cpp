#include "engine/render/renderer.h"

#include "engine/base/clock.h"
#include "engine/render/interface.h"
#include "engine/render/lamps.h"
#include "engine/render/shadows.h"
#include "engine/render/surfaces.h"
#include "engine/render/targets.h"
#include "engine/render/view_frame.h"

namespace engine {

struct Renderer::Inside {
    Card card;
    Surfaces surfaces{card};
    Shadows shadows{card};
    Lamps lamps{card};
    Interface interface{card};
    DepthForm depth;
    IVec2 window{0};
    struct Pictures {                    // of one view
        Target scene, finished;
    };
    Pictures main;
    DrawList list;
    PosedSkins skins;
    gl::Stream view_buffer{GL_UNIFORM_BUFFER};

    explicit Inside(RenderKind kind) : card(kind), depth{can_reverse()} {
        card.programs.zero_to_one = depth.reversed;
        if (depth.reversed) glClipControl(GL_LOWER_LEFT, GL_ZERO_TO_ONE);
        glFrontFace(GL_CW);
        if (kind == RenderKind::desktop) glEnable(GL_TEXTURE_CUBE_MAP_SEAMLESS);
    }
    static bool can_reverse() {
        return epoxy_has_gl_extension("GL_ARB_clip_control") || epoxy_has_gl_extension("GL_EXT_clip_control");
    }

    void draw_view(ViewFrame& view, Pictures& pictures, GLuint to, double seconds) {
        place_view(view, depth, seconds);
        view.world.take_in();
        collect_suns(view);
        skins.clear();
        surfaces.begin();
        list.fill(view.world, view.sight, view.place.origin, view.detail, skins);
        size_t seen = surfaces.add(list, Surfaces::For::picture);
        shadows.look(view, surfaces, skins);
        surfaces.upload(skins);
        lamps.prepare(view, shadows.lamps());

        Environment& air = view.air;
        view.block.ambient = Vec4(air.ambient.rgb() * air.ambient_energy, 0);
        shadows.draw(surfaces);
        shadows.bind();
        view_buffer.write(&view.block, sizeof view.block);
        glBindBufferBase(GL_UNIFORM_BUFFER, block::view, view_buffer.get());
        card.map_values.bind(view.scene, card.programs.map_values(), card.textures);

        pictures.scene.shape(view.size, GL_RGBA16F, depth.reversed ? GL_DEPTH_COMPONENT32F : GL_DEPTH_COMPONENT24);
        pictures.scene.bind();
        Color back = air.background_color;
        glClearColor(back.r, back.g, back.b, 1);
        glClearDepthf(depth.reversed ? 0 : 1);
        glDepthFunc(depth.reversed ? GL_GEQUAL : GL_LEQUAL);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        surfaces.draw_solid(seen, false);
        surfaces.draw_blended(seen, view.transparent);

        glBindFramebuffer(GL_FRAMEBUFFER, to);
        glViewport(0, 0, view.size.x, view.size.y);
        const Program& finish = card.programs.pass("finish");
        glUseProgram(finish.name);
        glUniform1i(finish.at("source"), 0);
        glUniform1i(finish.at("glow"), 1);
        glUniform4f(finish.at("film"), air.exposure, air.contrast, air.saturation, air.white);
        glUniform4f(finish.at("finish"), 0, air.brightness, 0, 0);
        card.bind(0, GL_TEXTURE_2D, pictures.scene.color());
        card.bind(1, GL_TEXTURE_2D, card.textures.get(nullptr, "black"));
        card.cover(finish);
    }
};

Renderer::Renderer(RenderKind kind) : inside_(std::make_unique<Inside>(kind)) {}
Renderer::~Renderer() = default;

void Renderer::draw(Game& game, IVec2 window) {
    Game::Use use(game);
    Scene& scene = game.state<Scene>();
    inside_->window = window;
    if (scene.camera) {
        ViewFrame view{scene, scene.world, *scene.camera, scene.camera->environment ? *scene.camera->environment : *scene.environment, window, scene.options.antialiasing};
        view.main = true;
        inside_->draw_view(view, inside_->main, 0, game.frame_time());
    } else {
        Color back = scene.environment->background_color;
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glViewport(0, 0, window.x, window.y);
        glClearColor(back.r, back.g, back.b, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    inside_->interface.draw(game.state<Ui>().painted(), window);
}

Image Renderer::picture() {
    Image image(inside_->window.x, inside_->window.y);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, image.width, image.height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
    for (int y = 0; y < image.height / 2; ++y)
        std::swap_ranges(image.at(0, y), image.at(0, y) + image.width * 4, image.at(0, image.height - 1 - y));
    return image;
}

void Renderer::prepare_programs() {
    Card& card = inside_->card;
    Target small;
    small.shape({8, 8}, GL_RGBA16F, inside_->depth.reversed ? GL_DEPTH_COMPONENT32F : GL_DEPTH_COMPONENT24);
    small.bind();
    card.programs.build_all([&](const Program& program) { card.cover(program); });  // drivers finish them at the first use
}
std::string Renderer::adapter() const { return reinterpret_cast<const char*>(glGetString(GL_RENDERER)); }

}  // namespace engine
