/*
 * Shows a warning while Career::refused() holds and touches the career again after each AGAIN
 * seconds of it. ready() has to run before frame(), which uses the label made there.
 */
#include "game/core/career/save_notice.h"

#include <algorithm>

#include "game/core/career/career.h"

namespace game {

void SaveNotice::ready() {
    Label& notice = add<Label>("Sua carreira não está sendo salva: o disco está cheio ou protegido.",
                               ui()->font_size(18));
    notice.set_color({1, 0.75f, 0.3f});
    notice.outline = std::max(2.0f, 4 * ui()->menu_scale());
    notice.outline_color = {0, 0, 0, 1};
    notice.align = Align::center;
    notice.set_visible(false);
    notice_ = &notice;
}

void SaveNotice::frame(float dt) {
    const bool refused = Career::refused();
    notice_->set_visible(refused);
    const float s = ui()->menu_scale();
    // Every screen leaves the middle of its bottom edge free.
    notice_->place({0}, {1, -29 * s}, {1}, {1, -3 * s});
    // Starts from zero with each refusal, so the first new attempt comes a full AGAIN after it.
    since_ = refused ? since_ + dt : 0;
    if (since_ < AGAIN) return;
    since_ = 0;
    Career::get().touch();
}

}  // namespace game
