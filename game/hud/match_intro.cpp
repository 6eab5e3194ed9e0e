#include "game/hud/match_intro.h"

#include <cmath>

#include "engine/ui/shades.h"
#include "game/core/accents.h"
#include "game/hud/hud_paint.h"
#include "game/shared/screens.h"

namespace game {
namespace {

constexpr Color PLAXEN{1, 0.45f, 0.12f};

}  // namespace

MatchIntro::MatchIntro(std::string title, std::string map, std::string info)
    : title_(std::move(title)), map_(std::move(map)), info_(std::move(info)) {
    pointer = Pointer::ignored;
}

void MatchIntro::show_on(Control& parent, std::string title, std::string map, std::string info) {
    parent.add<MatchIntro>(std::move(title), std::move(map), std::move(info)).fill_parent();
}

void MatchIntro::animate(float dt) {
    t_ += dt;
    t_ >= TIME ? free() : repaint();
}

void MatchIntro::paint(Painter& p) {
    band_ = {};
    if (!Screens::current().may_draw_texts()) return;
    const HudPaint hud(p, size());
    const Rect place{0.22f * hud.w, 0.2f * hud.h, 0.56f * hud.w, 130 * hud.h / 1080};
    hud.stand(HudColumn::over_crosshair, Weight::news, place, [this, &p, place](float moved) {
        band_ = {place.x, place.y + moved, place.w, place.h};
        draw(p, place);
    });
}

void MatchIntro::draw(Painter& p, Rect place) const {
    const float w = size().x, k = size().y / 1080;
    const float come = 1 - std::pow(1 - clamp01(t_ / 0.45f), 4.0f);
    const float gone = std::pow(clamp01((t_ - 3.7f) / 0.5f), 2.5f), a = 1 - gone;
    const Rect band{w / 2 - place.w / 2 * come + 0.12f * w * gone, place.y, place.w * come, place.h};
    p.rect(band, {0.02f, 0.025f, 0.03f, 0.72f * a});
    p.rect({band.x, band.y, band.w, 4 * k}, PLAXEN.with_alpha(a));
    p.rect({band.x, band.y + band.h - 2 * k, band.w, 2 * k}, white(0.25f * a));

    const float in = clamp01((t_ - 0.2f) / 0.35f), away = (1 - in) * 40 * k;
    auto line = [&](std::string_view text, float size, float x, float y, Color color) {
        Painter::TextStyle style;
        style.size = std::max(int(size * k), 1);
        style.color = color.with_alpha(color.a * a * in);
        style.align = Align::center;
        style.width = w;
        style.bold = true;
        p.text({x, band.y + y * k}, Accents::fix(text), style);
    };
    line(title_, 58, 0, 62, white(1));
    line(map_, 26, -away, 96, PLAXEN);
    line(info_, 18, away, 121, white(0.7f));
}

}  // namespace game
