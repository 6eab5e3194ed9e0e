// On the training range: vitals, what the soldier is doing, and the keys.
#include "engine/base/printf_text.h"
#include "game/hud/hud_panels.h"

namespace game {

void draw_training(const HudPaint& hud, const VitalsView& vitals, int kills, int headshots) {
    static constexpr std::string_view CONTROLS[] = {
        "WASD - mover",
        "Shift - correr (2x rapido = sprint tatico)",
        "C / Ctrl - agachar | correndo = deslizar",
        "Z - deitar | correndo = mergulho",
        "Espaco - pular | perto de borda = escalar",
        "Mouse esq. - atirar | Mouse dir. - mirar",
        "1 / 2 / rodinha - trocar arma | R - recarregar",
        "B - rajada / tiro unico (fuzis e submetralhadoras) | T - inspecionar a arma",
        "3 - faca | 4 - granada (4 de novo = fumaca)",
        "5 / H - pilulas (Battle Royale)",
        "Q / E (segurar) - inclinar para os lados",
        "Esc - pausa / configuracoes"};
    const float s = hud.s;
    draw_vitals(hud, {24 * s, hud.h - 90 * s}, 300 * s, vitals);
    const std::string lines[] = {printf_text("Velocidade: %.1f m/s", vitals.speed),
                                 printf_text("Estado: %s", vitals.state_name),
                                 printf_text("Abates: %d  (na cabeca: %d)", kills, headshots)};
    for (int i = 0; i < 3; ++i) hud.text({20, float(70 + 24 * i) * s}, lines[i], {17, white(0.9f)});
    for (int i = 0; i < int(std::size(CONTROLS)); ++i)
        hud.text({hud.w - 440 * s, float(70 + 21 * i) * s}, CONTROLS[i],
                 {15, white(0.7f), false, Align::right, 420 * s});
}

}  // namespace game
