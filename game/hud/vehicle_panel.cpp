#include "game/hud/vehicle_panel.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/core/input_setup.h"
#include "game/hud/vitals.h"
#include "game/player/player.h"
#include "game/vehicles/vehicle.h"

namespace game {

void fill(VehicleView& it, const Player& me) {
    it.driving = bool(me.vehicle);
    if (!it.driving) return;
    const VehicleBody& car = *me.vehicle;
    it.kmh = round_i(std::abs(car.forward_speed()) * 3.6f);
    it.name = car.display_name();
    it.health = car.health / std::max(car.max_health, 1.0f);
    it.lights = car.lights_on;
}

void draw_vehicle(const HudPaint& hud, const VehicleView& it) {
    const float s = hud.s;
    const std::string_view keys =
        GameInputSounds::fingers_active() ? "{|jump} freio   FAROL luz   {|interact} sair"
        : GameInputSounds::pad_active()
            ? "DIRECIONAL acelerar e virar  {|jump} freio  {|reload} farol  {|interact} sair"
            : "{W|move_forward}/{S|move_back} acelerar  {A|move_left}/{D|move_right} virar  "
              "{ESPACO|jump} freio  {L|flashlight} farol  {F|interact} sair";
    const float wide = std::max(250 * s, hud.width(keys, 12) + 32 * s);  // small text keeps a size to be read
    Rect r{hud.w - 24 * s - wide, hud.h - 128 * s, wide, 104 * s};
    hud.panel(r);
    hud.take({r.x, r.y - 24 * s, r.w, 24 * s});
    hud.text({r.x + 16 * s, r.y + 48 * s}, std::to_string(it.kmh), {40, white(1), true});
    hud.text({r.x + 110 * s, r.y + 46 * s}, "km/h", {16, white(0.7f)});
    hud.text({r.x + 16 * s, r.y - 8 * s}, to_upper(it.name), {15, {1, 0.75f, 0.4f, 1}, true});
    Color color = it.health > 0.5f ? Color{0.45f, 0.9f, 0.45f, 1} : health_color(it.health);
    draw_bar(hud, {r.x + 16 * s, r.y + 62 * s, r.w - 32 * s, 10 * s}, it.health, white(0.15f), color);
    hud.text({r.x + 16 * s, r.y + 92 * s}, keys, {12, it.lights ? Color{1, 0.9f, 0.5f, 1} : white(0.65f)});
}

}  // namespace game
