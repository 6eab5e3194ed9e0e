#pragma once
// Names of the graphics card that give themselves back. For this folder only.
#include <epoxy/gl.h>

#include <cstddef>
#include <utility>
#include <vector>

#include "engine/base/math.h"

namespace engine::gl {

enum class Kind { buffer, texture, frame, array, query };

template <Kind kind>
class Name {
public:
    Name() = default;
    Name(Name&& other) noexcept : name_(std::exchange(other.name_, 0)) {}
    Name& operator=(Name&& other) noexcept {
        std::swap(name_, other.name_);
        return *this;
    }
    ~Name() { reset(); }

    GLuint get() {  // made when first asked for
        if (!name_) {
            if constexpr (kind == Kind::buffer) glGenBuffers(1, &name_);
            if constexpr (kind == Kind::texture) glGenTextures(1, &name_);
            if constexpr (kind == Kind::frame) glGenFramebuffers(1, &name_);
            if constexpr (kind == Kind::array) glGenVertexArrays(1, &name_);
            if constexpr (kind == Kind::query) glGenQueries(1, &name_);
        }
        return name_;
    }
    explicit operator bool() const { return name_ != 0; }
    void reset() {
        if (!name_) return;
        if constexpr (kind == Kind::buffer) glDeleteBuffers(1, &name_);
        if constexpr (kind == Kind::texture) glDeleteTextures(1, &name_);
        if constexpr (kind == Kind::frame) glDeleteFramebuffers(1, &name_);
        if constexpr (kind == Kind::array) glDeleteVertexArrays(1, &name_);
        if constexpr (kind == Kind::query) glDeleteQueries(1, &name_);
        name_ = 0;
    }

private:
    GLuint name_ = 0;
};
using Buffer = Name<Kind::buffer>;
using Texture = Name<Kind::texture>;
using Frame = Name<Kind::frame>;
using Array = Name<Kind::array>;
using Query = Name<Kind::query>;

// A buffer that is written anew every frame and grows as needed.
class Stream {
public:
    explicit Stream(GLenum target) : target_(target) {}
    void write(const void* bytes, size_t size) {
        glBindBuffer(target_, buffer_.get());
        if (size > room_) room_ = size * 3 / 2;
        glBufferData(target_, GLsizeiptr(room_), nullptr,
                     GL_STREAM_DRAW);  // the card may still read the old content
        glBufferSubData(target_, 0, GLsizeiptr(size), bytes);
    }
    template <class T>
    void write(const std::vector<T>& all) {
        write(all.data(), all.size() * sizeof(T));
    }
    GLuint get() { return buffer_.get(); }

private:
    GLenum target_;
    Buffer buffer_;
    size_t room_ = 16;
};

inline void enable(GLenum what, bool on) { on ? glEnable(what) : glDisable(what); }

}  // namespace engine::gl
