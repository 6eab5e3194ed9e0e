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
    const auto tell = [&hud](Weight weight, std::string_view text, HudPaint::Line look) {
        hud.tell(HudColumn::under_crosshair, weight, text, look);
    };
    switch (sky.state) {
        case SkyState::PLANE:
            if (sky.opening) break;
            tell(Weight::state, "[ESPACO] SALTAR DO AVIAO", {26, kCall, true, 0.62f * hud.h});
            tell(Weight::hint, "Escolha onde cair olhando o minimapa ({M|map_big} = mapa grande)",
                 {16, white(0.8f), false, 0.62f * hud.h + 30 * s});
            break;
        case SkyState::FREEFALL:
            tell(Weight::state, metres, {30, white(1), true, y});
            tell(Weight::state, fall_hint(sky), {16, white(0.85f), false, y + 30 * s});
            break;
        case SkyState::CHUTE:
            tell(Weight::state, metres, {26, white(1), true, y});
            tell(Weight::hint, "[C] Cortar o paraquedas", {15, white(0.75f), false, y + 28 * s});
            break;
        case SkyState::NONE:
            if (sky.can_open) tell(Weight::state, "[ESPACO] ABRIR PARAQUEDAS", {22, kCall, true, y});
    }
}

}  // namespace game
