#include "game/hud/match_panel.h"

#include "engine/base/printf_text.h"
#include "game/hud/hud.h"
#include "game/player/player.h"
#include "game/shared/mode.h"
#include "game/shared/shop.h"

namespace game {

void MatchPanel::fill(const Hud& hud) {
    alive = hud.player.alive;
    game::fill(squad, hud.player);
    const Shop& seller = Shop::current();
    shop = {seller.money, alive && seller.near_own_base()};
    feed = Mode::current().kill_feed;
}

void MatchPanel::draw_money(const HudPaint& hud, int money) {
    const float s = hud.s;
    const Rect r{hud.w - 200 * s, 14 * s, 180 * s, 40 * s};
    hud.panel(r);
    hud.text({r.x, 44 * s}, Hud::money_str(money), {26, {0.55f, 1, 0.55f}, true, Align::center, r.w});
}

void MatchPanel::draw_shop_key(const HudPaint& hud, std::string_view text) {
    hud.tell(HudColumn::under_crosshair, Weight::hint, text, {18, white(0.85f), false, hud.h - 150 * hud.s});
}

std::string MatchPanel::clock_text(float seconds) {
    const int s = std::max(int(std::ceil(seconds)), 0);
    return printf_text("%d:%02d", s / 60, s % 60);
}

void MatchPanel::draw_score(const HudPaint& hud, Rect r, const Score& it) {
    const float s = hud.s, base = r.y + 0.5f * r.h;
    hud.panel(r);
    hud.p.rect({r.x + 2, r.y + 2, (r.w - 4) * clamp01(it.share), r.h - 4}, it.color.with_alpha(0.6f));
    if (it.mine) hud.p.rect_outline(r, white(0.8f), 2);
    hud.text({r.x + 8 * s, base + 5 * s}, it.label,
             {.size = 14, .color = white(1), .bold = true, .width = r.w - 50 * s, .typed = it.typed});
    hud.text({r.x, base + 0.36f * it.score_size * s}, it.score,
             {it.score_size, white(1), true, Align::right, r.w - 8 * s});
}

}  // namespace game
