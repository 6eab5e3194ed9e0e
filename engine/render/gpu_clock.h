#pragma once
// How long the card takes for a frame. The answer comes some frames later, so that nobody waits for it.
#include "engine/render/gl.h"

namespace engine {

class GpuClock {
public:
    void begin(bool wanted) {
        running_ = wanted;
        if (wanted) glBeginQuery(GL_TIME_ELAPSED, queries_[next_].get());
    }
    void end() {
        if (!running_) return;
        glEndQuery(GL_TIME_ELAPSED);
        next_ = (next_ + 1) % kFrames;
        if (asked_ < kFrames) ++asked_;
        if (asked_ < kFrames) return;
        GLuint ready = 0, nanoseconds = 0;
        glGetQueryObjectuiv(queries_[next_].get(), GL_QUERY_RESULT_AVAILABLE, &ready);
        if (!ready) return;
        glGetQueryObjectuiv(queries_[next_].get(), GL_QUERY_RESULT, &nanoseconds);
        microseconds_ = nanoseconds / 1000;
    }
    int64_t microseconds() const { return running_ ? microseconds_ : 0; }

private:
    static constexpr int kFrames = 4;
    gl::Query queries_[kFrames];
    int next_ = 0, asked_ = 0;
    int64_t microseconds_ = 0;
    bool running_ = false;
};

}  // namespace engine
