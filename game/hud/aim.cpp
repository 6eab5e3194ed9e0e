#include "game/hud/aim.h"

#include <cmath>

#include "engine/base/printf_text.h"
#include "game/hud/vitals.h"
#include "game/player/player.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr int kPicture = 384;     // pixels of a scope's picture
constexpr int kClosedZoom = 4;    // from here on one looks through a tube
constexpr float kScopeIn = 0.7f;  // aimed so far

void draw_spread(const HudPaint& hud, float spread) {
    float gap = (6 + 500 * spread) * hud.s, end = gap + 9 * hud.s;
    for (Vec2 way : {Vec2(1, 0), Vec2(-1, 0), Vec2(0, -1), Vec2(0, 1)}) {
        hud.p.line(hud.c + way * gap, hud.c + way * end, black(0.5f), 4);
        hud.p.line(hud.c + way * gap, hud.c + way * end, white(0.92f), 2);
    }
    hud.p.disc(hud.c, 1.5f * hud.s, white(1));
}

void draw_marker(const HudPaint& hud, const HitMarker& marker) {
    Color color = marker.kill       ? Color{1, 0.2f, 0.2f, 1}
                  : marker.headshot ? Color{1, 0.85f, 0.2f, 1}
                                    : white(1);
    for (Vec2 way : {Vec2(1, 1), Vec2(-1, 1), Vec2(1, -1), Vec2(-1, -1)})
        hud.p.line(hud.c + way * (7 * hud.s), hud.c + way * (15 * hud.s), color, 2.5f * hud.s);
}

void draw_breath(const HudPaint& hud, const AimView& aim) {
    const std::string_view text = aim.holding_breath ? "SEGURANDO A RESPIRACAO"
                                  : aim.breath_tired ? "SEM FOLEGO"
                                                     : "[{SHIFT|sprint}] SEGURAR A RESPIRACAO";
    const float s = hud.s, wide = std::max(160 * s, hud.width(text, 14));
    const Rect bar{hud.c.x - 80 * s, hud.h - 120 * s, 160 * s, 6 * s};
    const Color color = aim.breath_tired ? Color{1, 0.4f, 0.3f, 1} : Color{0.85f, 0.95f, 1, 1};
    hud.stand(HudColumn::under_crosshair, Weight::state, {hud.c.x - wide / 2, bar.y - 21 * s, wide, 27 * s},
              [&hud, bar, text, color, share = aim.breath](float) {
                  draw_bar(hud, bar, share, white(0.18f), color);
                  hud.centered(bar.y - 8 * hud.s, text, 14, white(0.85f));
              });
}

const TexturePtr& scope_picture(bool lines) {  // built once, for the whole run
    static const TexturePtr with = make_scope_texture(true), without = make_scope_texture(false);
    return lines ? with : without;
}

}  // namespace

void fill(AimView& it, const Player& me) {
    const Weapon& weapon = *me.weapon;
    it.gun = weapon.is_gun();
    it.reloading = weapon.reloading;
    it.reload_done = weapon.reload_progress();
    it.ads = weapon.ads;
    it.spread = weapon.is_gun() ? weapon.current_spread() : 0;
    it.sprinting = me.is_sprinting;
    it.scoped = weapon.is_scoped();
    it.optic_zoom = weapon.is_gun() ? WeaponData::optic_zoom(weapon.optic) : 0;
    it.adjustable = weapon.optic == "8x";
    it.scope_zoom = weapon.scope_zoom;
    it.kick = me.recoil_offset;
    it.uses_breath = weapon.uses_breath();
    it.holding_breath = weapon.holding_breath;
    it.breath_tired = weapon.breath_tired;
    it.breath = weapon.breath / Weapon::BREATH_HOLD;
}

void draw_crosshair(const HudPaint& hud, const AimView& aim, const HitMarker& marker) {
    if (aim.ads < 0.5f && !aim.sprinting && !aim.scoped) draw_spread(hud, aim.spread);
    if (aim.scoped && aim.adjustable)
        hud.tell(HudColumn::under_crosshair, Weight::state, printf_text("%dx", aim.scope_zoom),
                 {20, white(0.92f), true, hud.c.y + 150 * hud.s});
    if (aim.reloading)
        hud.progress(hud.c, 24 * hud.s, aim.reload_done, white(0.92f), 3 * hud.s, 4 * hud.s, black(0.4f));
    if (marker.left > 0) draw_marker(hud, marker);
}

void draw_scope(const HudPaint& hud, const AimView& aim) {
    if (!aim.gun || aim.optic_zoom < kClosedZoom || aim.ads < 0.45f) return;
    if (aim.ads < kScopeIn)
        return hud.p.rect({0, 0, hud.w, hud.h}, black((aim.ads - 0.45f) / (kScopeIn - 0.45f)));

    bool narrow = aim.optic_zoom > 4;
    float side = (narrow ? 0.98f : 1.1f) * hud.h;
    Vec2 middle = hud.c + Vec2(400 * aim.kick.y, -400 * aim.kick.x);
    Rect r{middle.x - side / 2, middle.y - side / 2, side, side};
    hud.p.picture(scope_picture(narrow), r);
    draw_reticle(hud, middle, side / kPicture, aim.optic_zoom);
    hud.p.rect({-10, -10, r.x + 11, hud.h + 20}, black(1));
    hud.p.rect({r.x + r.w - 1, -10, hud.w - r.x - r.w + 11, hud.h + 20}, black(1));
    hud.p.rect({-10, -10, hud.w + 20, r.y + 11}, black(1));
    hud.p.rect({-10, r.y + r.h - 1, hud.w + 20, hud.h - r.y - r.h + 11}, black(1));

    if (aim.uses_breath) draw_breath(hud, aim);
}

void warm_scopes() { scope_picture(true); }

void draw_reticle(const HudPaint& hud, Vec2 at, float pixel, int zoom) {
    const Color red{1, 0.12f, 0.1f, 0.95f}, ink = black(0.9f);
    const float line = std::max(1.2f * hud.s, 1.0f);
    if (zoom != 4) return hud.p.disc(at, std::max(0.8f * hud.s, 0.8f), red);
    for (float side : {-1.0f, 1.0f})
        hud.p.line(at + Vec2(16 * pixel * side, 0), at + Vec2(185 * pixel * side, 0), ink, line);
    hud.p.line(at + Vec2(0, 16 * pixel), at + Vec2(0, 185 * pixel), ink, line);
    for (int i = 0; i < 4; ++i) {
        float down = float(28 + 20 * i) * pixel, half = float(16 - 3 * i) * pixel;
        hud.p.line(at + Vec2(-half, down), at + Vec2(half, down), ink, line);
    }
    const Vec2 chevron[] = {at + Vec2(-4, 5) * pixel, at, at + Vec2(4, 5) * pixel};
    hud.p.polyline(chevron, red, 0.9f * line);
}

TexturePtr make_scope_texture(bool lines) {
    Image image(kPicture, kPicture);
    const float middle = kPicture / 2.0f, r = 190;
    for (int y = 0; y < kPicture; ++y)
        for (int x = 0; x < kPicture; ++x) {
            float dx = float(x) + 0.5f - middle, dy = float(y) + 0.5f - middle;
            float d = std::hypot(dx, dy);
            float alpha = d > r ? 1 : d > r - 18 ? 0.95f * std::pow((d - (r - 18)) / 18, 1.5f) : 0;
            if (lines && d <= r) {
                float ax = std::abs(dx), ay = std::abs(dy);
                bool hair = (ax < 0.8f && ay > 3) || (ay < 0.8f && ax > 3);
                bool post = (ax < 2.5f && ay > r / 2) || (ay < 2.5f && ax > r / 2);
                bool dot = false;
                for (int i = 1; i <= 4; ++i) {
                    float along = 18 * float(i);
                    dot |= std::hypot(ax - along, ay) <= 2 || std::hypot(ax, ay - along) <= 2;
                }
                if (hair || post || dot) alpha = 1;
            }
            image.set(x, y, {0, 0, 0, alpha});
        }
    return make_texture(lines ? "scope" : "lens", std::move(image), true, false);
}

}  // namespace game
