/*
 * Binds textures to units and draws a program over the bound target as one triangle without vertex
 * data. A Sheet puts each picture on the next unit and ends in cover, which sets the state and
 * draws.
 */
#include "engine/render/graphics_card.h"

namespace engine {

GraphicsCard::GraphicsCard(RenderKind kind) : kind(kind), programs(kind) {
    textures.halves = kind == RenderKind::phone;
}

void GraphicsCard::bind(int unit, GLenum target, GLuint texture) {
    glActiveTexture(GLenum(GL_TEXTURE0 + unit));
    glBindTexture(target, texture);
}

GraphicsCard::Sheet& GraphicsCard::Sheet::picture(const char* name, GLuint texture, GLenum target) {
    glUniform1i(program_.at(name), next_);
    card_.bind(next_++, target, texture);
    return *this;
}

void GraphicsCard::cover(const Program& program, bool behind) {
    glUseProgram(program.name);
    glUniform1f(program.at("upside_down"), upside_down ? 1.0f : 0.0f);
    glBindVertexArray(nothing_.get());
    glDisable(GL_CULL_FACE);
    gl::enable(GL_DEPTH_TEST, behind);
    // The depth is tested but not written. The mask must be put back, since clearing the depth
    // obeys it too.
    if (behind) glDepthMask(GL_FALSE);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    if (behind) glDepthMask(GL_TRUE);
    ++stats.draw_calls;
}

}  // namespace engine
