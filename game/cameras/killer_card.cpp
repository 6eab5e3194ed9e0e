#include "game/cameras/killer_card.h"

#include <cmath>

#include "engine/base/text.h"
#include "engine/ui/shades.h"
#include "game/cameras/death_cam.h"
#include "game/core/accents.h"
#include "game/core/input_setup.h"
#include "game/hud/minimap.h"
#include "game/player/player.h"
#include "game/shared/bot.h"

namespace game {
namespace {

struct Ink {  // lengths in 1/1080 of the screen's height
    Painter& p;
    float s;
    Vec2 corner;

    void rect(Rect r, Color color) const {
        p.rect({corner.x + r.x * s, corner.y + r.y * s, r.w * s, r.h * s}, color);
    }
    void text(Vec2 at, std::string_view text, float size, Color color, float width = -1,
              Align align = Align::left, bool bold = false) const {
        p.text(corner + at * s, text,
               {.size = trunc_i(size * s),
                .color = color,
                .outline = 3,
                .outline_color = black(0.55f * color.a),
                .align = align,
                .width = width * s,
                .bold = bold});
    }
    void bar(Rect r, float share, Color color) const {
        rect(r, white(0.12f));
        rect({r.x, r.y, r.w * clamp01(share), r.h}, color);
    }
};

float dealt_to(const std::map<Ref<Object>, float>& tally, const Object& who) {
    const auto found = tally.find(const_cast<Object*>(&who));
    return found == tally.end() ? 0 : found->second;
}

void draw_health(const Ink& card, const Fighter& killer, float x, float width) {
    constexpr float kEndless = 100'000, kFullArmor = 150;
    const auto* bot = dynamic_cast<const BotSoldier*>(&killer);
    if (bot && bot->puppet) return;  // only the killer's own machine knows
    if (killer.max_health <= 0 || killer.max_health >= kEndless) return;
    card.text({x, 30}, printf_text("VIDA %d", int(std::ceil(killer.health))), 15, white(0.7f));
    card.bar({x, 40, width, 10}, killer.health / killer.max_health, {0.4f, 0.95f, 0.5f});
    if (killer.armor > 0) card.bar({x, 56, width, 6}, killer.armor / kFullArmor, {0.45f, 0.75f, 1});
}

constexpr Vec2 kBadge{150, 40};
void draw_badge(const Ink& badge, float clock) {
    badge.rect({0, 0, kBadge.x, kBadge.y}, {0.8f, 0.1f, 0.08f, 0.85f});
    badge.p.disc(badge.corner + Vec2(20) * badge.s, 7 * badge.s, white(0.6f + 0.4f * std::sin(8 * clock)));
    badge.text({36, 28}, "REPLAY", 20, white(1), -1, Align::left, true);
}

// In the upper left corner, or below the small map where that has it.
Vec2 badge_corner(const HudPaint& hud, float s) {
    constexpr float kIn = 40;
    const Vec2 map = _mm_origin(hud, kSmallMap), corner(kIn * s);
    const float side = kSmallMap * hud.s;
    const bool free = !overlap({map.x, map.y, side, side}, {corner.x, corner.y, kBadge.x * s, kBadge.y * s});
    return free ? corner : Vec2(corner.x, map.y + side + kIn * s);  // some modes have a larger one
}

}  // namespace

void KillerCard::paint(Painter& p) {
    constexpr float kWide = 520, kHigh = 128, kBelow = 120;
    if (cam_.done() || !cam_.killer) return;
    const float s = std::clamp(size().y / 1080, 0.6f, 1.6f);
    if (cam_.in_replay()) draw_badge({p, s, badge_corner(HudPaint(p, size()), s)}, cam_.time());

    const Ink card{p, s, {(size().x - kWide * s) / 2, size().y - (kBelow + kHigh) * s}};
    const auto* killer = dynamic_cast<const Fighter*>(cam_.killer.get());

    card.rect({0, 0, kWide, kHigh}, {0.04f, 0.05f, 0.06f, 0.82f});
    card.rect({0, 0, 5, kHigh}, {0.95f, 0.3f, 0.2f});
    card.text({22, 30}, "ABATIDO POR", 15, white(0.6f));
    card.text({22, 64}, killer ? to_upper(killer->display_name) : "?", 30, white(1), 0.6f * kWide,
              Align::left, true);
    card.text({22, 90}, Accents::fix(cam_.weapon_name + (cam_.headshot ? "  -  NA CABECA" : "")), 16,
              cam_.headshot ? Color{1, 0.8f, 0.4f} : white(0.75f), 0.6f * kWide);
    card.text({22, 114},
              Accents::fill("Voce causou %d de dano  -  levou %d",
                            round_i(dealt_to(cam_.victim.dealt, *cam_.killer)),
                            round_i(dealt_to(cam_.victim.taken, *cam_.killer))),
              15, white(0.75f), kWide - 30);
    if (killer) draw_health(card, *killer, 0.64f * kWide, 0.32f * kWide);
    card.rect({0, kHigh - 3, kWide * cam_.left(), 3}, white(0.35f));
    card.text({0, kHigh + 26},
              Accents::fix(GameInputSounds::fingers_active()
                               ? std::string("[TOQUE] pular")
                               : std::string("[ESPACO] pular     ") +
                                     (cam_.reported ? "DENUNCIA GUARDADA" : "[R] denunciar")),
              16, white(0.7f), kWide, Align::center);
}

}  // namespace game
