// What each mode shows, with made-up values: no match is needed to look at it.
#include "engine/ui/controls.h"
#include "game/core/teams.h"
#include "game/hud/bomb_panel.h"
#include "game/hud/duel_panel.h"
#include "game/hud/match_intro.h"
#include "game/hud/score_table.h"
#include "game/hud/zone_panel.h"
#include "tools/gallery/gallery.h"

namespace {

using namespace game;

// Shows the panels of each mode with fixed values over a small lit scene. A page fills a panel,
// first with what fill_common shares out and then with its own values, and hands page a painting
// that draws it. The canvas calls that painting with a painter and its size, which are wrapped in
// a HudPaint. The panels are locals of the gallery functions, so the paintings capture them by
// copy; a reference would dangle once the function returns. Nothing here advances the values, so
// clocks and timers stand still.
Layer& page(engine::Placed& root, std::function<void(const HudPaint&)> painting) {
    gallery::look_from(root, {3, 2.6f, 4.5f}, {0, 0.5f, 0});
    gallery::sunshine(root);
    gallery::floor(root, 8);
    Layer& layer = root.add<Layer>(1);
    layer
        .add<Canvas>([painting = std::move(painting)](Painter& p, Vec2 size) { painting(HudPaint(p, size)); })
        .fill_parent();
    // Handed back so that a page can hang more on the same layer, as hud_intro does with its
    // banner.
    return layer;
}

// Assigns the parts that the zone, duel and bomb panels have in common. It overwrites what it
// touches, so it has to run before a page sets its own values: hud_duel then clears the mates and
// hud_bomb renames the area.
void fill_common(MatchPanel& panel) {
    panel.shop = {12500, true};
    panel.squad.name = "Ana Luísa", panel.squad.area = "IGREJA";
    panel.squad.vitals.health = 62, panel.squad.vitals.armor = 120, panel.squad.vitals.tac_sprinting = true;
    panel.squad.vitals.tac_sprint = 0.6f;
    // Entries that stop early, such as Corvo's, leave their remaining members at the defaults.
    panel.squad.mates = {{"Lobo", true, 1, 0.4f}, {"Corvo", false}, {"Escorpiao", true, 0.3f}};
    // Three kinds of line: a plain message, a full kill with weapon and headshot, and a death that
    // names no killer. Whatever is not named keeps its default, so the last one also tests empty
    // fields.
    panel.feed = {{.message = "A zona se moveu para Igreja!", .mcolor = {1, 0.9f, 0.4f}},
                  {.killer = "Ana Luísa",
                   .victim = "Trovao",
                   .weapon = "AK-47",
                   .kcolor = Teams::color(0),
                   .vcolor = Teams::color(2),
                   .headshot = true},
                  {.victim = "Raio", .vcolor = Teams::color(1)}};
}

// Shared by the maps of the zone, duel and bomb pages. The zone page repeats the positions of
// Igreja and Mercado as literals, so moving a place here means moving it there too.
const std::vector<MapPlace> kPlaces = {
    {"Igreja", {-12, 0, -18}}, {"Praca", {4, 0, 3}}, {"Mercado", {20, 0, 15}}};

}  // namespace

GALLERY("hud_zone", "Zone control: the teams, the zone, the valley") {
    ZonePanel panel;
    fill_common(panel);
    panel.zone.scores[0] = 212.4f, panel.zone.scores[1] = 480, panel.zone.scores[2] = 36;
    panel.zone.zone_timer = 12, panel.zone.zone_hot = true;
    panel.zone.next_zone_name = "Mercado", panel.zone.next_zone_pos = {20, 0, 15};
    panel.owner = 1, panel.name = "Igreja", panel.place = {-12, 0, -18};
    // The spot and the distance are literals and are not worked out from the place or the camera,
    // so they stay as they are when either moves.
    panel.inside = panel.in_core = panel.marked = true, panel.spot = {{500, 300}}, panel.distance = 48;
    // All places, bases and people on this page have coordinates within 40 of the origin; the
    // farthest are the bases at 28.
    panel.map_half = 40, panel.places = kPlaces;
    panel.bases = {{0, 0, 28}, {-28, 0, -25}, {28, 0, -25}};
    panel.people = {{6, 0, 20}, true, 0.6f, {{2, 0, 22}, {-5, 0, 10}}, {{-14, 0, -12}}};
    page(root, [panel](const HudPaint& hud) { panel.draw(hud); });
}
GALLERY("hud_duel", "Deathmatch: the leader, the clock, the map that turns") {
    DuelPanel panel;
    fill_common(panel);
    // fill_common has put three mates in, so this has to come after it.
    panel.squad.mates.clear();
    panel.duel.leader_score = 31, panel.duel.score = 17, panel.duel.place = 3;
    panel.leader = "Escorpiao", panel.duel.time_left = 425, panel.shield_left = 1.4f;
    // A yaw other than zero, so that the turning of the map can be seen.
    panel.map.places = kPlaces, panel.map.yaw = 0.5f, panel.map.people.shooters = {{8, 0, -14}};
    page(root, [panel](const HudPaint& hud) { panel.draw(hud); });
}
GALLERY("hud_gun_game", "The gun game, dead for two more seconds") {
    DuelPanel panel;
    fill_common(panel);
    // Being alive is noted twice, in the panel and in its squad, and both have to say the same.
    panel.alive = panel.squad.alive = false;
    // The 1.4 s left count as the two seconds of the title when rounded up.
    panel.duel.gun_game = true, panel.duel.respawn_timer = 1.4f, panel.duel.score_max = 20;
    panel.duel.score = 7, panel.duel.ladder = {6, 20, 1, 2, "Escopeta", "Benelli M4"};
    page(root, [panel](const HudPaint& hud) { panel.draw(hud); });
}
GALLERY("hud_bomb", "Bomb rounds: the charge is planted and being defused") {
    BombPanel panel;
    fill_common(panel);
    panel.squad.area = "BOMBSITE A", panel.squad.vitals.armor_bars = 2;
    // Phases are words and not enum values, so the compiler does not notice a misspelt one. The
    // page for the end of a round uses "fim" in the same field.
    panel.bomb.phase = panel.bomb.bomb_state = "plantada", panel.bomb.phase_t = 31, panel.bomb.round_no = 7;
    panel.bomb.score[0] = 4, panel.bomb.score[1] = 2, panel.bomb.attackers = 1, panel.bomb.bomb_site = "A";
    panel.bomb.action_hint = "Segure [F] para desarmar", panel.bomb.action_kind = "desarmar";
    panel.bomb.action_progress = 0.45f, panel.charge = {-12, 0, -18}, panel.map_name = "PATIO";
    panel.own = {{"Ana", true, true, false, 0.62f},
                 {"Lobo", true},
                 {"Corvo", false},
                 {"Lince", true, false, false, 0.2f}};
    panel.others = {{"Trovao", true}, {"Raio", false}, {"Ninja", false}, {"Orca", true}};
    // The charge lies 6 away from the point of site A: the same x, and z at -18 against -12.
    panel.map_half = 30, panel.callouts = kPlaces, panel.sites = {{"A", {-12, 0, -12}}, {"B", {16, 0, 4}}};
    panel.people = {{0, 0, 10}, true, 0.4f, {{6, 0, 12}}, {{-8, 0, -10}}};
    page(root, [panel](const HudPaint& hud) { panel.draw(hud); });
}
GALLERY("hud_round_end", "Bomb rounds: a round is won") {
    BombPanel panel;
    fill_common(panel);
    // Only the phase, its time and the banner are set; the score and the rest of the round keep
    // their defaults.
    panel.bomb.phase = "fim", panel.bomb.phase_t = 4;
    panel.bomb.round_banner = {0, "SEU TIME VENCEU O ROUND", "Todos os inimigos eliminados",
                               "Ana - 4 abates"};
    page(root, [panel](const HudPaint& hud) { panel.draw(hud); });
}
GALLERY("hud_scores", "The score table of a deathmatch") {
    ScoreTable table;
    table.open = table.ranked = true, table.goal = 50, table.title = "MATA-MATA  -  50 abates vence";
    const std::string_view names[] = {"Escorpiao", "Trovao", "Ana Luísa", "Lobo", "Corvo", "Ninja", "Orca"};
    // Scores fall by 4 a row, from 31 down to 7, while the next two columns rise by 3 and by 1.
    // The flag is set for i == 2 alone, Ana Luísa, the name that fill_common gives the squad.
    for (int i = 0; i < int(std::size(names)); ++i)
        table.rows.push_back({std::string(names[i]), white(1), 31 - 4 * i, 3 * i, i, i == 2});
    page(root, [table](const HudPaint& hud) { table.draw(hud); });
}
GALLERY("hud_intro", "The banner at the start of a match") {
    // The banner is added to the layer that page returns. The canvas beneath it has nothing of its
    // own to draw, hence the empty painting.
    MatchIntro::show_on(page(root, [](const HudPaint&) {}), "MATA-MATA", "VILA",
                        "cada um por si  -  50 abates vence");
}
GALLERY("hud_markers", "Marks of an enemy, an item and a place behind the player") {
    MarkersView view;
    // The marks take their colours from the kinds of ping by name. Only the third sets the second
    // member of its spot, which makes it the place behind the player.
    view.marks = {{{{500, 300}}, Pings::kind_of("inimigo").color, "TROVAO", true, 1, 34},
                  {{{800, 420}}, Pings::kind_of("item").color, "BAU", false, 1, 12},
                  {{{300, 200}, true}, Pings::kind_of("destino").color, "IR AQUI", false, 1, 80}};
    page(root, [view](const HudPaint& hud) { draw_markers(hud, view); });
}
