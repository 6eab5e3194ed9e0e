#include "game/hud/loading_view.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/scene/resources.h"
#include "game/core/accents.h"
#include "game/shared/mode.h"

namespace game {
namespace {

constexpr std::string_view TIPS[] = {
    "Deitado ({Z|prone}) no mato alto, os bots so te veem de muito perto.",
    "A AWM mata com um tiro na cabeca; no corpo tira 80% da vida.",
    "Tecla {4|grenade} pega a granada; aperte {4|grenade} de novo para trocar para a fumaca.",
    "No Battle Royale a vida nao volta sozinha: pegue pilulas e cure com a tecla {5|heal}.",
    "Segure {Q|lean_left} ou {E|lean_right} para inclinar e espiar pela quina sem sair da cobertura.",
    "Faca ({3|weapon_3}) pelas costas: a estocada ({botao direito|ads}) mata na hora.",
    "No Battle Royale você leva 2 armas; com as 2 cheias, troca a que está na mão.",
    "Mirar, agachar e deitar diminuem o recuo das armas.",
    "No Battle Royale, baus brilham e fazem barulho: siga o som.",
    "Itens dourados (lendarios) dao mais dano que os cinzas.",
    "Ouca os passos: inimigos correndo fazem mais barulho.",
    "Fique de olho no minimapa: inimigos aparecem quando atiram.",
    "Segure {M|map_big} para ver o mapa grande no Battle Royale.",
    "Segure {TAB|scoreboard} para ver o placar."};

}  // namespace

void fill(LoadingView& it, Rng& luck) {
    if (it.tip.empty()) {
        do it.tip = TIPS[luck.whole(0, int(std::size(TIPS)) - 1)];
        while (!Accents::can_be_done(it.tip));
        it.background = load_texture("assets/ui/menu_bg.png");
    }
    it.title = Mode::current().title();
    it.doing = Mode::current().loading_text;
    it.clock = double(Clock::milliseconds()) / 1000;
}

void draw_loading(const HudPaint& hud, const LoadingView& it) {
    const float s = hud.s, title = 0.72f * hud.h;
    const Color amber{1, 0.62f, 0.2f, 1};
    if (it.background) hud.p.picture(it.background, {0, 0, hud.w, hud.h}, {0.55f, 0.55f, 0.6f, 1});
    hud.p.rect({0, 0.62f * hud.h, hud.w, 0.38f * hud.h}, black(0.55f));
    hud.text({70 * s, title}, it.title, {56, white(1), true});

    std::string doing(it.doing.empty() ? "Preparando o mapa" : it.doing);
    if (doing.ends_with("...")) doing.resize(doing.size() - 3);
    doing.append(1 + size_t(it.clock / 0.4) % 3, '.');
    hud.text({70 * s, title + 40 * s}, doing, {22, amber, true});
    hud.text({70 * s, title + 80 * s}, "DICA: " + std::string(it.tip), {19, white(0.85f)});

    Rect track{70 * s, hud.h - 50 * s, hud.w - 140 * s, 4 * s};
    hud.p.rect(track, white(0.15f));
    const float swept = float(std::fmod(it.clock / 1.5, 1));
    hud.p.rect({track.x + 0.8f * swept * track.w, track.y, 0.2f * track.w, track.h}, amber);
}

}  // namespace game
