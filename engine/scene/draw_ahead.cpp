#include "engine/scene/draw_ahead.h"

#include <deque>

#include "engine/base/clock.h"
#include "engine/scene/drawable.h"
#include "engine/scene/graphics.h"

namespace engine {

namespace {

class Backstage : public Object {
public:
    void ready() override {
        view_ = &add<View>();
        view_->size = {16, 16};
        view_->full_detail = true;
        view_->add<Camera>();
    }
    void frame(float) override {
        for (const Ref<Placed>& it : shown_)
            if (it) it->free();
        shown_.clear();
        if (waiting.empty()) return free();
        choose_pace();
        for (size_t i = 0; i < at_once_ && !waiting.empty(); ++i) show_next();
    }
    size_t left() const { return waiting.size() + shown_.size(); }
    std::deque<std::unique_ptr<Placed>> waiting;

private:
    // A fast card draws several in the time that a frame lasts anyway.
    void choose_pace() {
        constexpr int64_t kQuick = 30'000, kSlow = 60'000;  // [µs]
        constexpr size_t kMost = 8;
        const int64_t now = Clock::microseconds(), took = now - std::exchange(last_, now);
        if (took < kQuick) at_once_ = std::min(at_once_ + 1, kMost);
        if (took > kSlow) at_once_ = 1;
    }
    void show_next() {
        std::unique_ptr<Placed> next = std::move(waiting.front());
        waiting.pop_front();
        next->set_position({0, 0, -3});
        auto show = [](Object& object) {  // whatever hides it in its place
            if (auto* drawable = dynamic_cast<Drawable*>(&object)) {
                drawable->change().never_culled = true;
                drawable->change().range = {};
            }
            return true;
        };
        show(*next);
        next->walk(show);
        shown_.emplace_back(&view_->add(std::move(next)));
    }

    View* view_ = nullptr;
    std::vector<Ref<Placed>> shown_;
    size_t at_once_ = 0;
    int64_t last_ = 0;
};

struct Stage {
    Ref<Backstage> now;
};

}  // namespace

void draw_ahead(std::unique_ptr<Placed> thing) {
    if (!Graphics::has_display()) return;
    Game& game = Game::current();
    Ref<Backstage>& stage = game.state<Stage>().now;
    if (!stage || stage->freed()) {
        auto made = make<Backstage>();
        made->set_runs_when_paused(true);
        stage = &game.root().add(std::move(made));
    }
    stage->waiting.push_back(std::move(thing));
}

size_t left_to_draw_ahead() {
    const Ref<Backstage>& stage = Game::current().state<Stage>().now;
    return stage ? stage->left() : 0;
}

}  // namespace engine
