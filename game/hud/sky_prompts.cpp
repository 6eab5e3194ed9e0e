#include "game/hud/sky_prompts.h"

#include "engine/base/printf_text.h"
#include "game/player/player.h"
#include "game/shared/mode.h"

namespace game {
namespace {

constexpr Color kCall{1, 0.9f, 0.4f};

std::string_view fall_hint(const SkyView& sky) {
    if (sky.chute_cut) return "[C] ou [ESPACO] Abrir o paraquedas de novo";
    return sky.height < PlayerRules::CHUTE_MIN_HEIGHT
               ? "[ESPACO] Abrir paraquedas"
               : "[ESPACO] Abrir paraquedas  -  olhe para baixo para cair mais rapido";
}

}  // namespace

void fill(SkyView& it, const Player& me) {
    it.state = me.sky_state;
    it.opening = Screens::current().is_open(Screen::opening);
    it.chute_cut = me._chute_cut;
    const bool falls = it.state == SkyState::FREEFALL || it.state == SkyState::CHUTE;
    it.height = falls ? me.height_above_ground() : 0;
    it.can_open = Mode::current().tells_of_chute && me.can_low_chute();
}

void draw_sky_prompts(const HudPaint& hud, const SkyView& sky) {
    const float s = hud.s, y = 0.66f * hud.h;
    const std::string metres = printf_text("%d m", int(sky.height));
    switch (sky.state) {
        case SkyState::PLANE:
            if (sky.opening) break;
            hud.centered(0.62f * hud.h, "[ESPACO] SALTAR DO AVIAO", 26, kCall, true);
            hud.centered(0.62f * hud.h + 30 * s,
                         "Escolha onde cair olhando o minimapa ({M|map_big} = mapa grande)", 16, white(0.8f));
            break;
        case SkyState::FREEFALL:
            hud.centered(y, metres, 30, white(1), true);
            hud.centered(y + 30 * s, fall_hint(sky), 16, white(0.85f));
            break;
        case SkyState::CHUTE:
            hud.centered(y, metres, 26, white(1), true);
            hud.centered(y + 28 * s, "[C] Cortar o paraquedas", 15, white(0.75f));
            break;
        case SkyState::NONE:
            if (sky.can_open) hud.centered(y, "[ESPACO] ABRIR PARAQUEDAS", 22, kCall, true);
    }
}

}  // namespace game
