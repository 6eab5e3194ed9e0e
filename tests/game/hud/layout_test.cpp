// Texts of different panels never lie on one another, whatever the screen's shape. The tool `crowded` looks for more, in
// matches.
#include <functional>

#include "engine/ui/seen_texts.h"
#include "game/hud/bomb_panel.h"
#include "game/hud/chat_box.h"
#include "game/hud/duel_panel.h"
#include "game/hud/kill_medal.h"
#include "game/hud/royale_panel.h"
#include "game/hud/zone_panel.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

// The shapes run from 4:3 (1024 x 768) to about 2.39:1 (3440 x 1440) and the heights from 768 to
// 1440, so a place fixed in pixels meets one that goes by a share of the screen in several ways.
constexpr Vec2 kScreens[] = {{1024, 768}, {1366, 768}, {1920, 1080}, {3440, 1440}};

// The switch is static and outlives a test. Turning it off in the destructor also covers a test
// that an ASSERT ends early.
struct HudLayout : PlayerTest {
    HudLayout() { Strokes::keeps_writings = true; }
    ~HudLayout() override { Strokes::keeps_writings = false; }

    // The HudPaint is a temporary that lives until draw returns, so draw may use it but must not
    // keep its address. The strokes are handed back by value and outlast the painter.
    static Strokes painted(Vec2 screen, const std::function<void(const HudPaint&)>& draw) {
        Strokes strokes;
        Painter p(strokes);
        draw(HudPaint(p, screen));
        return strokes;
    }
    // On each screen, with these words among all that is written.
    static void expect_apart(const std::function<void(const HudPaint&)>& draw, std::string_view words) {
        for (Vec2 screen : kScreens) {
            const Strokes strokes = painted(screen, draw);
            // A panel that wrote nothing would have no overlapping texts either, so the words have
            // to be found before the search for overlaps means anything.
            EXPECT_TRUE(std::ranges::any_of(
                strokes.writings, [&](const auto& it) { return it.text.find(words) != it.text.npos; }))
                << words << " on " << screen.x << " x " << screen.y;
            // All that draw paints goes into one Strokes, so a single layer is enough to compare
            // the texts of different panels with each other. The layer holds only a pointer, so
            // strokes must live as long as it does.
            const Controls::Painted layer{&strokes, Vec2(0), 1, {}};
            for (const TextsThatOverlap& it : texts_that_overlap({&layer, 1}))
                ADD_FAILURE() << it.below.text << " lies below " << it.above.text << " on " << screen.x
                              << " x " << screen.y;
        }
    }
};

BombPanel five_a_side() {
    BombPanel panel;
    panel.bomb.phase = "compra", panel.bomb.phase_t = 9, panel.bomb.round_no = 3, panel.map_name = "COLONIA";
    // One chained assignment gives both teams the same five names, so the rows on both sides are
    // full.
    panel.own =
        panel.others = {{"Ana", true}, {"Lobo", true}, {"Corvo", true}, {"Lince", true}, {"Orca", true}};
    return panel;
}

TEST_F(HudLayout, NewsStandBesideThePanelsAtTheTopOrBelowThem) {
    BombPanel bomb = five_a_side();
    DuelPanel duel;
    duel.leader = "Escorpiao", duel.duel.leader_score = 31;
    ZonePanel zone;
    RoyalePanel royale;
    // The feed belongs to the base MatchPanel, so one loop can fill it in four kinds of panel. The
    // first message is a long sentence and the second a kill with both names, a weapon and a
    // headshot: two rows of different make, in each panel.
    for (MatchPanel* panel : std::initializer_list<MatchPanel*>{&bomb, &duel, &zone, &royale}) {
        panel->feed = {
            {.message = "Mata-mata, cada um por si: 50 abates vence! Municao so no chao."},
            {.killer = "Gaviao Real", .victim = "Lobo Guara", .weapon = "Remington 870", .headshot = true}};
        expect_apart([&](const HudPaint& hud) { panel->draw(hud); }, "Gaviao Real");
    }
}

// Each panel is put in a state that has something to say, such as a banner, a burning player or
// the wait for a respawn, since a medal can turn up in any of them. "MASSACRE!" is expected from
// the medal, the one thing that all six drawings share.
TEST_F(HudLayout, MedalsLieOnNoText) {
    ZonePanel zone;
    zone.zone.next_zone_name = "Mercado", zone.inside = true;
    BombPanel bomb;
    bomb.bomb.phase = "fim";
    bomb.bomb.round_banner = {0, "SEU TIME VENCEU O ROUND", "Todos os inimigos eliminados", "Ana - 4 abates"};
    RoyalePanel burning, returns;
    burning.burns = true;
    returns.alive = false, returns.royale.resurge_left = 9, returns.royale.last_wave = true;
    BombPanel fallen;  // in the moment in which the player kills somebody
    fallen.alive = false, fallen.bomb.phase = "plantada", fallen.bomb.bomb_site = "A";
    DuelPanel respawns;
    respawns.alive = false, respawns.duel.respawn_timer = 3;
    const KillMedal medal{1, MedalKind::cabeca, 6, "Gaviao Real", true, "Remington 870", 148};
    for (const HudPanel* panel :
         std::initializer_list<const HudPanel*>{&zone, &bomb, &burning, &returns, &fallen, &respawns})
        expect_apart(
            [&](const HudPaint& hud) {
                // Medal and panel go through the same hud, one after the other, and so end up in
                // the same strokes. Drawn apart they could not be compared.
                draw_kill_mark(hud, medal);
                panel->draw(hud);
            },
            "MASSACRE!");
}

TEST_F(HudLayout, NamesOnAMapLieOnNoOther) {
    BombPanel panel;
    // The places are crowded on purpose: "Mercado" at x 14 is two metres from site B at x 16, and
    // three callouts lie within x 0 to 6. "Base CT" at 39, -39 is one short of the corner of a map
    // that reaches 40 each way.
    panel.map_half = 40, panel.sites = {{"A", {-12, 0, -12}}, {"B", {16, 0, 4}}};
    panel.callouts = {{"Meio", {0, 0, 0}},       {"Sala da janela", {4, 0, 2}}, {"B Curto", {6, 0, 3}},
                      {"Conector", {-20, 0, 3}}, {"Base CT", {39, 0, -39}},     {"Mercado", {14, 0, 4}}};
    // Each name is asked for in turn, so a map that avoids overlaps by leaving a name out fails as
    // well.
    for (const MapPlace& it : panel.callouts)
        expect_apart([&](const HudPaint& hud) { panel.draw(hud); }, it.name);
}

TEST_F(HudLayout, WhatPeopleSayLiesOnNoContract) {
    // The chat is a control in the tree and the panel a plain object. The test draws both by hand
    // into one hud, which is what lets their texts meet.
    ChatBox& chat = game.root().add<Layer>(1).add<ChatBox>(place());
    chat.add_line("Ana", "Cuidado com a AWM, ele acerta de muito longe e já derrubou dois de nós na ponte");
    chat.add_line("Lobo", "Vou pela esquerda");
    RoyalePanel panel;
    panel.alive = panel.on_foot = true, panel.royale.uav_left = 9;
    panel.royale.contract = {"Saqueador", "Abra %d baus", 5, 2};
    expect_apart(
        [&](const HudPaint& hud) {
            chat.draw(hud);
            panel.draw(hud);
        },
        "Vou pela esquerda");
}

TEST_F(HudLayout, WhatStandsAloneStandsAtItsOwnHeight) {
    BombPanel won;
    won.bomb.phase = "fim", won.bomb.round_banner = {0, "VITORIA", "", ""};
    DuelPanel dead;
    dead.alive = false, dead.duel.respawn_timer = 3;
    ChatBox& chat = game.root().add<Layer>(1).add<ChatBox>(place());
    chat.add_line("Ana", "Ali");
    // The draw functions hold references to won, dead and chat, which therefore have to be
    // declared before the table and outlive it.
    const struct {
        std::function<void(const HudPaint&)> draw;
        std::string_view text;
        float baseline;  // pixels of a screen of 1080
    } cases[] = {{[&](const HudPaint& hud) { won.draw(hud); }, "VIT", 0.24f * 1080 + 40 * 1.2f},
                 {[&](const HudPaint& hud) { dead.draw(hud); }, "Renasce", 0.3f * 1080},
                 {[&](const HudPaint& hud) { chat.draw(hud); }, "Ali", 1080 - 340}};
    for (const auto& it : cases) {
        const Strokes strokes = painted({1920, 1080}, it.draw);
        const auto found = std::ranges::find_if(
            strokes.writings, [&](const auto& writing) { return writing.text.starts_with(it.text); });
        // The loop must stop here when the text is missing, as the next line reads through found.
        ASSERT_NE(found, strokes.writings.end()) << it.text;
        // The lower edge of the text is compared, with two pixels to spare: 259.2 + 48 = 307.2 for
        // the banner, 324 for the respawn and 740 for the chat.
        EXPECT_NEAR(found->r.y + found->r.h, it.baseline, 2) << it.text;
    }
}

}  // namespace
}  // namespace game
