#include "game/hud/net_status.h"

#include <algorithm>
#include <cmath>

#include "engine/base/printf_text.h"
#include "game/content/item_icon.h"
#include "game/core/accents.h"
#include "game/core/input_setup.h"
#include "game/shared/fighter.h"
#include "game/shared/network.h"

namespace game {
namespace {

void draw_downed(const HudPaint& hud, const VitalsView& it) {
    const float s = hud.s;
    const std::string text =
        it.syringe_on ? printf_text("SERINGA: LEVANTANDO EM %d s", int(std::ceil(it.downed_left)))
                      : printf_text("[{|fire}] USAR A SERINGA  (%d s)", int(std::ceil(it.downed_wait)));
    const Color words = it.syringe_on ? Color{0.5f, 1, 0.75f} : Color{1, 0.55f, 0.4f},
                done = it.syringe_on ? Color{0.4f, 0.95f, 0.7f} : Color{0.95f, 0.35f, 0.25f};
    const float share =
        it.syringe_on ? 1 - it.downed_left / it.syringe_time : it.downed_wait / it.downed_time;
    constexpr float kLetters = 24;
    const Rect bar{hud.c.x - 170 * s, 0.62f * hud.h, 340 * s, 14 * s};
    const float wide = std::max(bar.w, hud.width(text, kLetters, true));
    hud.stand(HudColumn::under_crosshair, Weight::danger, {hud.c.x - wide / 2, bar.y - 34 * s, wide, 48 * s},
              [=, &hud](float) {
                  draw_bar(hud, bar, share, black(0.55f), done);
                  hud.centered(bar.y - 12 * hud.s, text, kLetters, words, true);
              });
}

void draw_reconnecting(const HudPaint& hud, const NetView& net) {
    const std::string text =
        net.next_host.empty()
            ? printf_text("Tentando voltar para a partida...  %d s", net.retry_seconds)
            : printf_text("Procurando o novo host (%s)...  %d s", net.next_host, net.retry_seconds);
    const Rect band{0, 0.18f * hud.h, hud.w, 74 * hud.s};
    hud.stand(HudColumn::over_crosshair, Weight::danger, band, [&hud, band, text](float) {
        hud.p.rect(band, black(0.6f));
        hud.centered(band.y + 32 * hud.s, "A CONEXAO CAIU", 26, {1, 0.75f, 0.3f}, true);
        hud.centered(band.y + 60 * hud.s, text, 17, white(1));
    });
}

// At the right edge.
void tell_at_edge(const HudPaint& hud, Weight weight, float baseline, std::string text, float size,
                  Color color) {
    const float high = float(hud.pixels(size)), wide = hud.width(text, size, true), edge = hud.w - 8 * hud.s;
    baseline = std::max(baseline, 0.85f * high);  // letters are larger on a phone
    hud.stand(HudColumn::news, weight, {edge - wide, baseline - 0.85f * high, wide, 0.95f * high},
              [=, &hud, text = std::move(text)](float) {
                  hud.text({0, baseline}, text, {size, color, true, Align::right, edge});
              });
}

}  // namespace

void fill(NetView& it) {
    const Network& net = Network::current();
    it.online = net.is_online();
    if (!it.online) return;
    it.reconnecting = net.reconnecting();
    it.retry_seconds = net.retry_seconds();
    it.next_host = net.next_host_name();
    it.next_is_me = Fighter::local() && it.next_host == Fighter::local()->display_name;
    it.shows_next = Input::of_current().held("scoreboard");
    it.ping = net.ping_ms();
}

void draw_net_status(const HudPaint& hud, const VitalsView& it, const NetView& net) {
    const float s = hud.s;
    if (it.has_revida && it.alive) {
        const Rect box{(24 + 232) * s, hud.h - 118 * s, 34 * s, 34 * s};
        hud.stand(HudColumn::over_map, Weight::state, box, [&hud, box](float) {  // above the rows of friends
            hud.p.rect(box, {0.02f, 0.03f, 0.03f, 0.55f});
            hud.p.rect_outline(box, {1, 0.35f, 0.35f, 0.9f}, 1);
            ItemIcon::draw_icon(hud.p, "revida", box.grown(-5 * hud.s), {1, 0.3f, 0.3f, 1});
        });
    }
    if (it.downed) draw_downed(hud, it);
    if (!net.online) return;
    if (net.reconnecting) return draw_reconnecting(hud, net);
    if (net.shows_next && !net.next_host.empty())
        tell_at_edge(
            hud, Weight::state, 28 * s,
            printf_text("Se o host sair, assume: %s", net.next_is_me ? std::string("voce") : net.next_host),
            14, {1, 0.85f, 0.4f});
    if (net.ping >= 0)
        tell_at_edge(hud, Weight::danger, 11 * s, printf_text("PING %d ms", net.ping), 13,
                     net.ping < 80    ? Color{0.55f, 1, 0.55f, 0.9f}
                     : net.ping < 150 ? Color{1, 0.85f, 0.4f, 0.95f}
                                      : Color{1, 0.4f, 0.3f});
}

}  // namespace game
