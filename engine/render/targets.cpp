/*
 * Makes framebuffers with their colour and depth textures and keeps a sum of the memory they take.
 * shape() comes first and does nothing while its arguments stay the same, so it can be called for
 * each frame; bind() or begin() then directs the drawing there.
 */
#include "engine/render/targets.h"

#include <array>

#include "engine/base/log.h"
#include "engine/render/programs.h"

namespace engine {

namespace {
// The storage made here cannot change its size later, so a new shape needs new textures. With
// levels, 1024 x 512 gets 1 + 10 = 11 of them, down to a single pixel.
void make(GLuint name, IVec2 size, GLenum format, int samples, bool smooth, bool levels = false) {
    GLenum kind = samples > 1 ? GL_TEXTURE_2D_MULTISAMPLE : GL_TEXTURE_2D;
    leave_units();
    glBindTexture(kind, name);
    // Multisampled textures have neither levels nor filters; setting those would be a GL error.
    if (samples > 1) {
        glTexStorage2DMultisample(kind, samples, format, size.x, size.y, GL_TRUE);
        return;
    }
    glTexStorage2D(kind, levels ? 1 + int(std::log2(std::max(size.x, size.y))) : 1, format, size.x, size.y);
    glTexParameteri(kind, GL_TEXTURE_MIN_FILTER,
                    levels   ? GL_LINEAR_MIPMAP_LINEAR
                    : smooth ? GL_LINEAR
                             : GL_NEAREST);
    glTexParameteri(kind, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
    glTexParameteri(kind, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(kind, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

int64_t bytes_of(GLenum format) {  // of a pixel
    switch (format) {
        case 0: return 0;
        case GL_R8: return 1;
        case GL_DEPTH_COMPONENT16: return 2;
        case GL_RGBA16F: return 8;
        default: return 4;
    }
}

int64_t all = 0;  // only the thread that draws has targets
}  // namespace

int64_t Target::all_bytes() { return all; }
// Adds the difference to what was held: from 100 to 40 bytes, the sum falls by 60.
void Target::Bytes::take(int64_t bytes) { all += bytes - std::exchange(held_, bytes); }

void Target::shape(IVec2 size, GLenum color, GLenum depth, int samples, bool levels) {
    // This comes before the comparison, so that an empty size asked for again still matches the 1
    // x 1 that was made.
    size = glm::max(size, IVec2(1));
    if (size == size_ && color == color_format_ && depth == depth_format_ && samples == samples_ &&
        levels == levels_)
        return;
    reset();
    size_ = size, color_format_ = color, depth_format_ = depth, samples_ = samples, levels_ = levels;
    const int64_t pixels = int64_t(size.x) * size.y * samples;
    // The smaller levels add a third, rounded down for each pixel: 4 bytes become 16 / 3 = 5.
    bytes_.take(pixels * (bytes_of(color) * (levels ? 4 : 3) / 3 + bytes_of(depth)));
    GLenum kind = samples > 1 ? GL_TEXTURE_2D_MULTISAMPLE : GL_TEXTURE_2D;
    glBindFramebuffer(GL_FRAMEBUFFER, frame_.get());
    if (color) {
        make(color_.get(), size, color, samples, color != GL_R32F, levels);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, kind, color_.get(), 0);
    } else {
        // A frame draws to its first colour attachment unless told otherwise, and here there is
        // none.
        GLenum none = GL_NONE;
        glDrawBuffers(1, &none);
        glReadBuffer(GL_NONE);
    }
    if (depth) {
        make(depth_.get(), size, depth, samples, false);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, kind, depth_.get(), 0);
    }
    // The new shape is already noted, so the complaint comes once and not in each frame.
    if (GLenum state = glCheckFramebufferStatus(GL_FRAMEBUFFER); state != GL_FRAMEBUFFER_COMPLETE)
        complain("No picture of {} x {} with {} samples on this card ({:x})", size.x, size.y, samples, state);
}

void Target::bind() {
    glBindFramebuffer(GL_FRAMEBUFFER, frame_.get());
    glViewport(0, 0, size_.x, size_.y);
}

void Target::begin() {
    bind();
    GLenum color = GL_COLOR_ATTACHMENT0;
    glInvalidateFramebuffer(GL_FRAMEBUFFER, 1, &color);
}

// Acts on whichever frame is bound, not necessarily on this target's own.
void Target::drop_depth() {
    GLenum depth = GL_DEPTH_ATTACHMENT;
    glInvalidateFramebuffer(GL_FRAMEBUFFER, 1, &depth);
}

}  // namespace engine
