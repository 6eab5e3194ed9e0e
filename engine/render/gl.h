#pragma once
// Objects of the graphics card that are freed with their owner. Only for the files of this folder.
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

// A buffer that is written anew every frame and grows as needed: one of several in turn, since the card may still read
// what the last ones hold. Asking the driver for new room each time costs more than the writing.
class Stream {
public:
    static inline int64_t frame = 0;  // counted by the renderer

    explicit Stream(GLenum target) : target_(target) {}
    void write(const void* bytes, size_t size) {
        // [frames] after which a buffer may be written again, since the card may lag; and after which an unused one
        // is freed
        constexpr int64_t kBehind = 3, kIdle = 300;
        size_t next = turns_.empty() ? 0 : (now_ + 1) % turns_.size();
        if (turns_.empty() || frame - turns_[next].written < kBehind)
            turns_.emplace(turns_.begin() + std::ptrdiff_t(next = turns_.empty() ? 0 : now_ + 1));
        now_ = next;
        Turn& it = turns_[now_];
        it.written = frame;
        glBindBuffer(target_, it.buffer.get());
        if (size > it.room) {
            it.room = size * 3 / 2;
            glBufferData(target_, GLsizeiptr(it.room), nullptr, GL_STREAM_DRAW);
        }
        glBufferSubData(target_, 0, GLsizeiptr(size), bytes);
        if (now_ + 1 < turns_.size() && frame - turns_[now_ + 1].written > kIdle)
            turns_.erase(turns_.begin() + std::ptrdiff_t(now_ + 1));
    }
    template <class T>
    void write(const std::vector<T>& all) {
        write(all.data(), all.size() * sizeof(T));
    }
    // The buffer that was written last.
    GLuint get() { return turns_.empty() ? 0 : turns_[now_].buffer.get(); }

private:
    struct Turn {
        Buffer buffer;
        size_t room = 0;
        int64_t written = 0;
    };
    GLenum target_;
    std::vector<Turn> turns_;
    size_t now_ = 0;
};

inline void enable(GLenum what, bool on) { on ? glEnable(what) : glDisable(what); }

}  // namespace engine::gl
