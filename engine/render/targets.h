#pragma once
// Pictures to draw to.
#include "engine/render/gl.h"

namespace engine {

class Target {
public:
    // Made anew only when something differs. A depth format of 0 leaves the depth away.
    void shape(IVec2 size, GLenum color, GLenum depth, int samples = 1, bool levels = false);
    void bind();        // to draw, with its viewport
    void begin();       // the same, to cover it all: what it held is not even fetched
    void drop_depth();  // nobody reads it any more; for the one that is bound
    GLuint color() { return color_.get(); }
    GLuint depth() { return depth_.get(); }
    GLuint frame() { return frame_.get(); }
    IVec2 size() const { return size_; }
    int samples() const { return samples_; }
    void reset() { *this = Target(); }

private:
    gl::Frame frame_;
    gl::Texture color_, depth_;
    IVec2 size_{0};
    GLenum color_format_ = 0, depth_format_ = 0;
    int samples_ = 0;
    bool levels_ = false;
};

}  // namespace engine
