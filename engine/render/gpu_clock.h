/*
 * Puts a timestamp query before and after a stretch of GL commands and turns the difference into
 * microseconds. begin and end are called as a pair around the work. The pairs go round a ring of
 * four, and end reads the oldest one, which is also the next that begin writes over.
 */
#pragma once
// How long the card takes for a frame, or for one view in it. The answer comes some frames later, so that nothing
// waits for it.
#include "engine/render/gl.h"

namespace engine {

class GpuClock {
public:
    static bool available() {
        return epoxy_is_desktop_gl() || epoxy_has_gl_extension("GL_EXT_disjoint_timer_query");
    }
    void begin(bool wanted) {
        running_ = wanted && available();
        if (running_) note(frames_[next_].began);
    }
    void end() {
        if (!running_) return;
        note(frames_[next_].ended);
        next_ = (next_ + 1) % kFrames;
        if (asked_ < kFrames) ++asked_;
        // The first three calls stop here, as the slot at next_ has not been written yet. After
        // the fourth, next_ is back at 0 and holds the oldest pair. If that one is not ready, the
        // last value stays.
        if (asked_ < kFrames) return;
        GLuint ready = 0;
        glGetQueryObjectuiv(frames_[next_].ended.get(), GL_QUERY_RESULT_AVAILABLE, &ready);
        if (ready)
            microseconds_ = int64_t(moment(frames_[next_].ended) - moment(frames_[next_].began)) / 1000;
    }
    int64_t microseconds() const { return running_ ? microseconds_ : 0; }

private:
    static constexpr int kFrames = 4;
    struct Frame {
        gl::Query began, ended;
    };
    static void note(gl::Query& query) {
        epoxy_is_desktop_gl() ? glQueryCounter(query.get(), GL_TIMESTAMP)
                              : glQueryCounterEXT(query.get(), GL_TIMESTAMP);
    }
    static GLuint64 moment(gl::Query& query) {  // [ns]
        GLuint64 at = 0;
        epoxy_is_desktop_gl() ? glGetQueryObjectui64v(query.get(), GL_QUERY_RESULT, &at)
                              : glGetQueryObjectui64vEXT(query.get(), GL_QUERY_RESULT, &at);
        return at;
    }
    Frame frames_[kFrames];
    int next_ = 0, asked_ = 0;
    int64_t microseconds_ = 0;
    bool running_ = false;
};

}  // namespace engine
