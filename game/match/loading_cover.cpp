#include "game/match/loading_cover.h"

#include "game/shared/mode.h"

namespace game {

void LoadingCover::enter() {
    fill_parent();
    Loading::make_current();
}

void LoadingCover::set_progress(float share, std::string_view stage) {
    share_ = std::max(share_, share);
    stage_ = stage;
}

void LoadingCover::frame(float) {
    if (Mode::current().state == Mode::State::LOADING) return repaint();
    Loading::step_down();
    parent()->free();  // with its layer
}

void LoadingCover::paint(Painter& p) {
    const HudPaint hud(p, size());
    fill(view_, game().fx_rng);
    if (view_.doing.empty()) view_.doing = stage_;
    draw_loading(hud, view_);
    const float title = 0.72f * hud.h;
    hud.text({70 * hud.s, title - 88 * hud.s}, map_, {26, white(0.9f), true});
    hud.text({70 * hud.s, title - 60 * hud.s}, info_, {19, white(0.8f)});
    p.rect({70 * hud.s, hud.h - 40 * hud.s, share_ * (hud.w - 140 * hud.s), 2 * hud.s}, white(0.5f));
}

}  // namespace game
