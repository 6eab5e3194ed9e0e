#include "game/hud/end_screen.h"

#include <cmath>

#include "engine/ui/font.h"
#include "engine/ui/sparks.h"
#include "game/core/soft_circle.h"

namespace game {

EndScreen::EndScreen() { pointer = Pointer::ignored; }

void EndScreen::setup(std::string title, bool victory) {
    title_ = std::move(title);
    won_ = victory;
    t_ = 0;
    repaint();
}

void EndScreen::animate(float dt) {
    t_ += dt;
    repaint();
}

void EndScreen::paint(Painter& p) {
    const float w = size().x, h = size().y, k = h / 1080;
    const Color main = won_ ? Color{1, 0.78f, 0.3f, 1} : Color{0.86f, 0.26f, 0.2f, 1};
    p.rect({0, 0, w, h}, won_ ? Color{0.09f, 0.06f, 0.02f, 0.94f} : Color{0.07f, 0.025f, 0.025f, 0.94f});

    float glow = clamp01(t_ / 0.8f);
    for (int i = 0; i < 8; ++i) {  // soft ones: bare discs would be rings
        const float radius = w * (0.15f + 0.075f * float(i)) * 1.3f * glow;
        p.picture(soft_circle(), {0.5f * w - radius, 0.08f * h - radius, 2 * radius, 2 * radius},
                  main.with_alpha(0.035f));
    }

    if (won_) {
        Sparks sparks;
        sparks.count = 70;
        sparks.from = {0, h, w, 0};
        sparks.reach = h;
        sparks.slowest = 0.03f * h, sparks.fastest = 0.12f * h;
        sparks.smallest = 1.5f * k, sparks.largest = 4 * k;
        sparks.sway = 0.008f * w, sparks.sway_rate = 0.7f;
        sparks.colors = {{0, main.with_alpha(0.75f)}, {1, main.with_alpha(0.25f)}};
        sparks.paint(p, t_);
    }

    float grown = 1 - std::pow(1 - clamp01(t_ / 0.45f), 1 / 0.3f);
    Painter::TextStyle style;
    style.size = std::max(int(lerp(128, 92, grown) * k), 11);
    style.bold = true;
    style.align = Align::center;
    style.width = w;
    style.color = {0, 0, 0, 0.6f * grown};
    std::string title = ui() ? ui()->translated(title_) : title_;
    p.text({0, 0.15f * h + 4 * k}, title, style);
    style.color = main.with_alpha(grown);
    p.text({0, 0.15f * h}, title, style);
    float bar = 0.34f * w * grown;
    p.rect({(w - bar) / 2, 0.17f * h, bar, 3 * k}, main.with_alpha(0.9f));
}

}  // namespace game
