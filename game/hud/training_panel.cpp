#include "game/hud/training_panel.h"

#include <algorithm>
#include <vector>

#include "engine/base/printf_text.h"
#include "game/core/accents.h"
#include "game/core/input_setup.h"
#include "game/core/settings.h"
#include "game/hud/hud.h"

namespace game {

void TrainingPanel::fill(const Hud& hud) {
    game::fill(vitals, hud.player);
    kills = hud.kills;
    headshots = hud.headshots;
    // All performance figures are seven lines.
    taken = GameSettings::v("show_fps").whole() > 1 ? 10 * float(hud.ui()->font_size(15)) : 0;
}

void TrainingPanel::draw(const HudPaint& hud) const {
    static constexpr std::string_view CONTROLS[] = {
        "{W|move_forward}{A|move_left}{S|move_back}{D|move_right} - mover",
        "{Shift|sprint} - correr (2x rapido = sprint tatico)",
        "{C / Ctrl|crouch} - agachar | correndo = deslizar",
        "{Z|prone} - deitar | correndo = mergulho",
        "{Espaco|jump} - pular | perto de borda = escalar",
        "{Mouse esq.|fire} - atirar | {Mouse dir.|ads} - mirar",
        "{1|weapon_1} / {2|weapon_2} / {rodinha|weapon_next} - trocar arma | {R|reload} - recarregar",
        "{B|fire_mode} - rajada / tiro unico (fuzis e submetralhadoras) | {T|inspect} - inspecionar a arma",
        "{3|weapon_3} - faca | {4|grenade} - granada ({4|grenade} de novo = fumaca)",
        "{5 / H|heal} - pilulas (Battle Royale)",
        "{Q|lean_left} / {E|lean_right} (segurar) - inclinar para os lados",
        "{Esc|toggle_mouse} - pausa / configuracoes"};
    const float s = hud.s;
    draw_vitals(hud, {24 * s, hud.h - 90 * s}, 300 * s, vitals);
    const std::string lines[] = {printf_text("Velocidade: %.1f m/s", vitals.speed),
                                 printf_text("Estado: %s", vitals.state_name),
                                 printf_text("Abates: %d  (na cabeca: %d)", kills, headshots)};
    const float first = std::max(70 * s, taken + 24 * s);
    hud.take({20, first - 18 * s, 260 * s, 72 * s});
    for (int i = 0; i < 3; ++i) hud.text({20, first + float(24 * i) * s}, lines[i], {17, white(0.9f)});
    std::vector<std::string_view> keys;
    for (std::string_view control : CONTROLS)
        if (Accents::can_be_done(control)) keys.push_back(control);
    if (GameInputSounds::pad_active())  // which has no buttons for each of the guns
        keys.push_back("{|weapon_next} - trocar arma | {|reload} - recarregar");
    float widest = 0;
    for (std::string_view control : keys) widest = std::max(widest, hud.width(control, 15));
    const Rect ground{hud.w - 32 * s - widest, 50 * s, widest + 24 * s, float(12 + 21 * keys.size()) * s};
    hud.p.rect(ground, black(0.55f));  // pale walls and the names of the lanes lie behind
    hud.panel(ground);
    for (size_t i = 0; i < keys.size(); ++i)
        hud.text({hud.w - 640 * s, float(70 + 21 * i) * s}, keys[i],
                 {15, white(0.9f), false, Align::right, 620 * s});
}

}  // namespace game
