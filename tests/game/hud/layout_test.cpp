// Texts of different panels never lie on one another, whatever the screen's shape.
#include <functional>

#include "game/hud/bomb_panel.h"
#include "game/hud/chat_box.h"
#include "game/hud/compass.h"
#include "game/hud/duel_panel.h"
#include "game/hud/kill_medal.h"
#include "game/hud/royale_panel.h"
#include "game/hud/weapon_panel.h"
#include "game/hud/zone_panel.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

using Drawing = std::function<void(const HudPaint&)>;

// Where letters are, without the outlines that they may share.
std::vector<Rect> letters(const Strokes& strokes) {
    std::vector<Rect> found;
    for (const PaintBatch& batch : strokes.batches) {
        if (!batch.alpha_only) continue;
        for (uint32_t i = batch.first_index; i + 2 < batch.first_index + batch.index_count; i += 3) {
            const PaintVertex* at[3];
            for (uint32_t k = 0; k < 3; ++k) at[k] = &strokes.vertices[strokes.indices[i + k]];
            if (at[0]->uv == at[1]->uv || at[0]->color.a < 0.1f) continue;  // a plain shape
            Vec2 low = at[0]->position, high = low;
            for (const PaintVertex* it : at)
                low = glm::min(low, it->position), high = glm::max(high, it->position);
            if (batch.clip.w > 0) {
                low = glm::max(low, Vec2(batch.clip.x, batch.clip.y));
                high = glm::min(high, Vec2(batch.clip.x + batch.clip.w, batch.clip.y + batch.clip.h));
            }
            constexpr float kOutline = 3;
            if (high.x - low.x > 2 * kOutline && high.y - low.y > 2 * kOutline)
                found.push_back({low.x + kOutline, low.y + kOutline, high.x - low.x - 2 * kOutline,
                                 high.y - low.y - 2 * kOutline});
        }
    }
    return found;
}

std::vector<Rect> letters(Vec2 screen, const Drawing& draw) {
    Strokes strokes;
    Painter p(strokes);
    draw(HudPaint(p, screen));
    return letters(strokes);
}

// Of the second, those that the first has not.
std::vector<Rect> added(const std::vector<Rect>& to, std::vector<Rect> all) {
    std::erase_if(all, [&](const Rect& it) { return std::ranges::find(to, it) != to.end(); });
    return all;
}

int overlaps(const std::vector<Rect>& a, const std::vector<Rect>& b) {
    int count = 0;
    for (const Rect& one : a)
        count += int(std::ranges::count_if(b, [&](const Rect& other) { return overlap(one, other); }));
    return count;
}

constexpr Vec2 kScreens[] = {{1024, 768}, {1366, 768}, {1920, 1080}, {3440, 1440}};

const std::vector<KillFeedEntry> kNews = {
    {.message = "Mata-mata, cada um por si: 50 abates vence! Municao so no chao."},
    {.killer = "Gaviao Real", .victim = "Lobo Guara", .weapon = "Remington 870", .headshot = true}};

using HudLayout = PlayerTest;

template <class Panel>
void expect_room_for_news(Panel panel) {
    for (Vec2 screen : kScreens) {
        panel.feed.clear();
        const std::vector<Rect> rest = letters(screen, [&](const HudPaint& hud) { panel.draw(hud); });
        panel.feed = kNews;
        const auto all = letters(screen, [&](const HudPaint& hud) { panel.draw(hud); });
        const std::vector<Rect> news = added(rest, all);
        EXPECT_GT(news.size(), 50u);
        EXPECT_EQ(overlaps(rest, news), 0) << screen.x << " x " << screen.y;
    }
}

BombPanel five_a_side() {
    BombPanel panel;
    panel.bomb.phase = "compra", panel.bomb.phase_t = 9, panel.bomb.round_no = 3, panel.map_name = "COLONIA";
    panel.own =
        panel.others = {{"Ana", true}, {"Lobo", true}, {"Corvo", true}, {"Lince", true}, {"Orca", true}};
    return panel;
}

TEST_F(HudLayout, NewsStandBesideThePanelsAtTheTopOrBelowThem) {
    expect_room_for_news(five_a_side());
    DuelPanel duel;
    duel.leader = "Escorpiao", duel.duel.leader_score = 31;
    expect_room_for_news(duel);
    expect_room_for_news(ZonePanel());
    expect_room_for_news(RoyalePanel());
}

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
        for (Vec2 screen : kScreens)
            EXPECT_EQ(overlaps(letters(screen, [&](const HudPaint& hud) { panel->draw(hud); }),
                               letters(screen,
                                       [&](const HudPaint& hud) {
                                           draw_kill_mark(hud, medal, panel->texts_end());
                                       })),
                      0)
                << screen.x << " x " << screen.y;
}

TEST_F(HudLayout, NamesOnAMapLieOnNoOther) {
    BombPanel panel;
    panel.map_half = 40, panel.sites = {{"A", {-12, 0, -12}}, {"B", {16, 0, 4}}};
    const std::pair<const char*, Vec3> names[] = {{"Meio", {0, 0, 0}},       {"Sala da janela", {4, 0, 2}},
                                                  {"B Curto", {6, 0, 3}},    {"Conector", {-20, 0, 3}},
                                                  {"Base CT", {39, 0, -39}}, {"Mercado", {14, 0, 4}}};
    for (Vec2 screen : kScreens) {
        panel.callouts.clear();
        auto draw = [&](const HudPaint& hud) { panel.draw(hud); };
        std::vector<Rect> before = letters(screen, draw);
        for (const auto& [name, place] : names) {
            panel.callouts.push_back({name, place});
            const std::vector<Rect> now = letters(screen, draw);
            EXPECT_GT(now.size(), before.size()) << name;
            EXPECT_EQ(overlaps(before, added(before, now)), 0) << name << " on " << screen.x;
            before = now;
        }
    }
}

TEST_F(HudLayout, WhatPeopleSayLiesOnNoContract) {
    ChatBox& chat = game.root().add<Layer>(1).add<ChatBox>(place());
    chat.add_line("Ana", "Cuidado com a AWM, ele acerta de muito longe e já derrubou dois de nós na ponte");
    chat.add_line("Lobo", "Vou pela esquerda");
    steps(1);
    RoyalePanel panel;
    panel.alive = panel.on_foot = true, panel.royale.uav_left = 9;
    panel.royale.contract = {"Saqueador", "Abra %d baus", 5, 2};
    const Vec2 screen = chat.size();
    Strokes said;
    Painter p(said);
    chat.paint(p);
    const std::vector<Rect> words = letters(said);
    EXPECT_GT(words.size(), 50u);
    EXPECT_EQ(overlaps(words, letters(screen, [&](const HudPaint& hud) { panel.draw(hud); })), 0);
}

}  // namespace
}  // namespace game
