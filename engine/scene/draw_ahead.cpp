#include "engine/scene/draw_ahead.h"

#include <deque>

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
        if (shown_) shown_->free();
        shown_ = nullptr;
        if (waiting.empty()) return free();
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
        shown_ = &view_->add(std::move(next));
    }
    size_t left() const { return waiting.size() + (shown_ ? 1 : 0); }
    std::deque<std::unique_ptr<Placed>> waiting;

private:
    View* view_ = nullptr;
    Ref<Placed> shown_;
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
