/*
 * Binds textures and draws full-target passes, which leave culling and the depth test switched
 * off.
 */
#include "engine/render/card.h"

namespace engine {

Card::Card(RenderKind kind) : kind(kind), programs(kind) {}

void Card::bind(int unit, GLenum target, GLuint texture) {
    glActiveTexture(GLenum(GL_TEXTURE0 + unit));
    glBindTexture(target, texture);
}

void Card::cover(const Program& program) {
    glUseProgram(program.name);
    // Core profiles need some vertex array bound to draw, even an empty one.
    glBindVertexArray(nothing_.get());
    glDisable(GL_CULL_FACE);
    glDisable(GL_DEPTH_TEST);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    ++stats.draw_calls;
}

}  // namespace engine
