/*
 * Gathers the painted strokes into one list of vertices and one of indices, joins neighbours that
 * share their state into runs, and draws each run with one call. The order of painting is kept, as
 * there is no depth test and later strokes must lie over earlier ones. draw rebuilds the lists
 * through add each time, uploads them and then walks the runs.
 */
#include "engine/render/interface.h"

namespace engine {

namespace {
Rect common(Rect a, Rect b) {  // an empty one cuts nothing
    if (a.w <= 0 && a.h <= 0) return b;
    if (b.w <= 0 && b.h <= 0) return a;
    float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    // Clips that do not meet must not come out empty, since empty means unclipped. From 0 to 10
    // and from 20 to 30 give x 20 and a width of 0.001, which rounds to a scissor box without
    // width.
    return {x, y, std::max(std::min(a.x + a.w, b.x + b.w) - x, 1e-3f),
            std::max(std::min(a.y + a.h, b.y + b.h) - y, 1e-3f)};
}
}  // namespace

void Interface::add(const Controls::Painted& it) {
    if (it.opacity <= 0) return;
    auto base = uint32_t(vertices_.size());
    vertices_.insert(vertices_.end(), it.strokes->vertices.begin(), it.strokes->vertices.end());
    if (it.at != Vec2(0) || it.opacity != 1)  // a HUD over the whole window stays as it is
        for (size_t i = base; i < vertices_.size(); ++i)
            vertices_[i].position += it.at, vertices_[i].color.a *= it.opacity;
    for (const PaintBatch& batch : it.strokes->batches) {
        Rect clip = batch.clip;
        // The batch's clip moves along with the strokes, while it.clip is used as it comes.
        if (clip.w > 0 || clip.h > 0) clip.x += it.at.x, clip.y += it.at.y;
        clip = common(clip, it.clip);
        auto first = uint32_t(indices_.size());
        auto from = it.strokes->indices.begin() + batch.first_index;
        indices_.insert(indices_.end(), from, from + batch.index_count);
        // The indices count from the first vertex of their own strokes, so they are shifted to
        // where those now begin.
        for (size_t i = first; i < indices_.size(); ++i) indices_[i] += base;
        // Only the last run may grow, as its indices end where the new ones start. Pictures A, B,
        // A therefore make three runs.
        bool goes_on = !runs_.empty() && runs_.back().texture == batch.texture.get() &&
                       runs_.back().clip == clip && runs_.back().alpha_only == batch.alpha_only;
        if (goes_on)
            runs_.back().count += batch.index_count;
        else
            runs_.push_back(
                {batch.texture.get(), batch.texture, batch.alpha_only, clip, first, batch.index_count});
    }
}

void Interface::draw(const std::vector<Controls::Painted>& painted, IVec2 window, bool whole) {
    vertices_.clear(), indices_.clear(), runs_.clear();
    for (const Controls::Painted& it : painted) add(it);
    if (runs_.empty()) return;

    for (const Run& run : runs_) card_.textures.get(run.held);
    card_.textures.read_asked(whole);
    glBindVertexArray(array_.get());
    vertex_buffer_.write(vertices_);
    index_buffer_.write(indices_);
    auto form = [](GLuint at, int count, size_t offset) {
        glEnableVertexAttribArray(at);
        glVertexAttribPointer(at, count, GL_FLOAT, false, sizeof(PaintVertex),
                              reinterpret_cast<const void*>(offset));
    };
    form(0, 2, offsetof(PaintVertex, position));
    form(1, 2, offsetof(PaintVertex, uv));
    form(2, 4, offsetof(PaintVertex, color));

    const Program& program = card_.programs.mesh_pass("interface");
    glUseProgram(program.name);
    glUniform1i(program.at("painted"), 0);
    glUniform2f(program.at("window"), float(window.x), float(window.y));
    GLint kind = program.at("kind");
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    // Alpha has its own factors so that coverage adds up in the target: 0.5 over 0.5 gives 0.75,
    // where the colour's factors would give 0.5.
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    for (const Run& run : runs_) {
        bool clipped = run.clip.w > 0 || run.clip.h > 0;
        gl::enable(GL_SCISSOR_TEST, clipped);
        if (clipped) {
            // The edges are rounded, not the width, so that clips side by side meet without a gap:
            // one that ends at 10.8 and one that begins there both use 11.
            int left = round_i(run.clip.x), right = round_i(run.clip.x + run.clip.w),
                top = round_i(run.clip.y), bottom = round_i(run.clip.y + run.clip.h);
            // The scissor box counts from the bottom: in a window 720 high, a clip from 100 to 150
            // starts at 570.
            glScissor(left, window.y - bottom, std::max(right - left, 0), std::max(bottom - top, 0));
        }
        glUniform1i(kind, run.alpha_only ? 1
                          : run.texture && run.texture->srgb &&
                                  run.texture->image.format == PixelFormat::rgba8 &&
                                  run.texture->image.width > 0
                              ? 2
                              : 0);
        card_.bind(0, GL_TEXTURE_2D, card_.textures.get(run.held));
        glDrawElements(GL_TRIANGLES, GLsizei(run.count), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(run.first * sizeof(uint32_t)));
        ++card_.stats.draw_calls;
    }
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_BLEND);
}

}  // namespace engine
