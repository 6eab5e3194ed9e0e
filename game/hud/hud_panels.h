#pragma once
// The panels of the HUD, each in a file of its own. They paint what a HudView says and ask nobody.
#include "engine/base/rng.h"
#include "game/hud/hud_paint.h"
#include "game/hud/hud_view.h"

namespace game {

struct HitMarker {   // four ticks round the crosshair
    float left = 0;  // s
    bool kill = false, headshot = false;
};

// hud_crosshair.cpp
void draw_crosshair(const HudPaint& hud, const WeaponView& weapon, const HitMarker& marker);
void draw_scope(const HudPaint& hud, const WeaponView& weapon);
void draw_reticle(const HudPaint& hud, Vec2 at, float pixel, int zoom);
TexturePtr make_scope_texture(bool lines = true);

// hud_weapon.cpp
void draw_weapon_panel(const HudPaint& hud, const WeaponView& weapon, float gadget_alpha);
void draw_fuse(const HudPaint& hud, float cook_left);

// hud_vitals.cpp
void draw_vitals(const HudPaint& hud, Vec2 corner, float width, const VitalsView& vitals);
void draw_healing(const HudPaint& hud, const HealView& heal);
void draw_vehicle(const HudPaint& hud, const VehicleView& vehicle);
void draw_underwater(const HudPaint& hud, const VitalsView& vitals);

// hud_compass.cpp
void draw_compass(const HudPaint& hud, float heading, const ObjectiveView& objective, float alpha);

// hud_status.cpp
void draw_net_status(const HudPaint& hud, const VitalsView& vitals, const NetView& net);

// hud_sparks.cpp: of a fire over the whole screen; `clock` in seconds
void draw_plaxens(const HudPaint& hud, float clock);

// hud_loading.cpp: of a mode that has no loading screen of its own
void draw_loading(const HudPaint& hud, const LoadingView& loading);
std::string_view pick_tip(Rng& luck);

// hud_training.cpp
// `taken` pixels at the top left belong to others.
void draw_training(const HudPaint& hud, const VitalsView& vitals, int kills, int headshots, float taken = 0);

}  // namespace game
