#pragma once
// Where the weapon points: the crosshair with the reload and hits, and the closed scope with its reticle.
#include "game/hud/hud_paint.h"

namespace game {

class Player;

struct AimView {
    bool gun = true;            // a gun is in hand
    float ads = 0, spread = 0;  // how far it is aimed, 0 to 1; [rad]
    bool sprinting = false, scoped = false;
    int optic_zoom = 0;
    bool adjustable = false;  // the scope's zoom can be changed: the "8x"
    int scope_zoom = 8;
    Vec2 kick{0};  // [rad] pitch, yaw
    bool uses_breath = false, holding_breath = false, breath_tired = false;
    float breath = 1;  // share of the breath that is left
    bool reloading = false;
    float reload_done = 0;
};
struct HitMarker {   // four ticks round the crosshair
    float left = 0;  // [s]
    bool kill = false, headshot = false;
};
void fill(AimView& view, const Player& player);
void draw_crosshair(const HudPaint& hud, const AimView& aim, const HitMarker& marker);
void draw_scope(const HudPaint& hud, const AimView& aim);
void draw_reticle(const HudPaint& hud, Vec2 at, float pixel, int zoom);
TexturePtr make_scope_texture(bool lines = true);
void warm_scopes();  // or the first look through one waits for its picture

}  // namespace game
