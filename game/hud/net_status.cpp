#include "game/hud/net_status.h"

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
    Rect bar{hud.c.x - 170 * s, 0.62f * hud.h, 340 * s, 14 * s};
    hud.p.rect(bar, black(0.55f));
    auto fill = [&](float share, Color color) {
        hud.p.rect({bar.x, bar.y, bar.w * clamp01(share), bar.h}, color);
    };
    if (it.syringe_on) {
        hud.centered(bar.y - 12 * s,
                     printf_text("SERINGA: LEVANTANDO EM %d s", int(std::ceil(it.downed_left))), 24,
                     {0.5f, 1, 0.75f, 1}, true);
        fill(1 - it.downed_left / it.syringe_time, {0.4f, 0.95f, 0.7f, 1});
    } else {
        hud.centered(bar.y - 12 * s,
                     printf_text("[{|fire}] USAR A SERINGA  (%d s)", int(std::ceil(it.downed_wait))), 24,
                     {1, 0.55f, 0.4f, 1}, true);
        fill(it.downed_wait / it.downed_time, {0.95f, 0.35f, 0.25f, 1});
    }
}

void draw_reconnecting(const HudPaint& hud, const NetView& net) {
    const float s = hud.s, top = 0.18f * hud.h;
    hud.p.rect({0, top, hud.w, 74 * s}, black(0.6f));
    hud.centered(top + 32 * s, "A CONEXAO CAIU", 26, {1, 0.75f, 0.3f, 1}, true);
    hud.centered(top + 60 * s,
                 net.next_host.empty()
                     ? printf_text("Tentando voltar para a partida...  %d s", net.retry_seconds)
                     : printf_text("Procurando o novo host (%s)...  %d s", net.next_host, net.retry_seconds),
                 17, white(1));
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
        Rect box{(24 + 232) * s, hud.h - 118 * s, 34 * s, 34 * s};
        hud.p.rect(box, {0.02f, 0.03f, 0.03f, 0.55f});
        hud.p.rect_outline(box, {1, 0.35f, 0.35f, 0.9f}, 1);
        ItemIcon::draw_icon(hud.p, "revida", box.grown(-5 * s), {1, 0.3f, 0.3f, 1});
    }
    if (it.downed) draw_downed(hud, it);
    if (!net.online) return;
    if (net.reconnecting) return draw_reconnecting(hud, net);
    auto right = [&](float baseline, std::string_view text, float size, Color color) {
        hud.text({0, baseline}, text, {size, color, true, Align::right, hud.w - 8 * s});
    };
    if (net.shows_next && !net.next_host.empty())
        right(28 * s,
              printf_text("Se o host sair, assume: %s", net.next_is_me ? std::string("voce") : net.next_host),
              14, {1, 0.85f, 0.4f, 1});
    if (net.ping >= 0)
        right(11 * s, printf_text("PING %d ms", net.ping), 13,
              net.ping < 80    ? Color{0.55f, 1, 0.55f, 0.9f}
              : net.ping < 150 ? Color{1, 0.85f, 0.4f, 0.95f}
                               : Color{1, 0.4f, 0.3f, 1});
}

}  // namespace game
