#pragma once
// Pictures to draw to.
#include <utility>

#include "engine/render/gl.h"

namespace engine {

class Target {
public:
    // Makes the target anew only when something differs. With a depth format of 0 it has no depth.
    void shape(IVec2 size, GLenum color, GLenum depth, int samples = 1, bool levels = false);
    void bind();        // to draw, with its viewport
    void begin();       // the same, when everything will be covered: the old content is not even fetched
    void drop_depth();  // for the target that is bound, once its depth is not read any more
    GLuint color() { return color_.get(); }
    GLuint depth() { return depth_.get(); }
    GLuint frame() { return frame_.get(); }
    IVec2 size() const { return size_; }
    int samples() const { return samples_; }
    void reset() { *this = Target(); }
    static int64_t all_bytes();  // on the graphics card, of all targets together

private:
    class Bytes {  // counts the bytes for as long as the target has them
    public:
        Bytes() = default;
        Bytes(Bytes&& other) noexcept : held_(std::exchange(other.held_, 0)) {}
        Bytes& operator=(Bytes&& other) noexcept {
            std::swap(held_, other.held_);
            return *this;
        }
        ~Bytes() { take(0); }
        void take(int64_t bytes);

    private:
        int64_t held_ = 0;
    } bytes_;
    gl::Frame frame_;
    gl::Texture color_, depth_;
    IVec2 size_{0};
    GLenum color_format_ = 0, depth_format_ = 0;
    int samples_ = 0;
    bool levels_ = false;
};

}  // namespace engine
