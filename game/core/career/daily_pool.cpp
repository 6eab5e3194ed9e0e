/*
 * Lists the missions from which the dailies are drawn, each with its id, text, goal, xp, category
 * and the event that it counts, in the order of the same fields in Mission. Two rows may count one
 * event with different goals: "kills_br" asks for 8 and "kills_br_hard" for 20, both on the event
 * "kills_br". So the id tells missions apart, and the event does not. Inserting, removing or
 * moving a row can change what a given day draws.
 */
#include "game/core/career/progress.h"

namespace game {
namespace {

// clang-format off
constexpr MissionKind kPool[] = {  // a day's draw hangs on the order
    {"br_matches", "Termine 3 partidas de Battle Royale", 3, 1500, "br", "br_matches"},
    {"br_top10", "Fique entre os 10 melhores no Battle Royale", 1, 1500, "br", "br_top10"},
    {"br_top3", "Fique entre os 3 melhores no Battle Royale", 1, 2500, "br", "br_top3"},
    {"br_win", "Venca uma partida de Battle Royale", 1, 3000, "br", "br_win"},
    {"kills_br", "Faca 8 abates no Battle Royale", 8, 2000, "br", "kills_br"},
    {"kills_br_hard", "Faca 20 abates no Battle Royale", 20, 3000, "br", "kills_br"},
    {"headshots_br", "Faca 5 abates na cabeca no Battle Royale", 5, 2500, "br", "headshots_br"},
    {"tdm_matches", "Termine 2 partidas de Mata-mata", 2, 1000, "tdm", "tdm_matches"},
    {"tdm_win", "Venca uma partida de Mata-mata", 1, 2500, "tdm", "tdm_win"},
    {"kills_tdm", "Faca 20 abates no Mata-mata", 20, 1500, "tdm", "kills_tdm"},
    {"kills_tdm_hard", "Faca 50 abates no Mata-mata", 50, 3000, "tdm", "kills_tdm"},
    {"headshots_tdm", "Faca 10 abates na cabeca no Mata-mata", 10, 2000, "tdm", "headshots_tdm"},
    {"knife_tdm", "Faca 2 abates com faca no Mata-mata", 2, 2500, "tdm", "knife_tdm"},
    {"bomb_matches", "Termine 2 partidas de Bomba", 2, 1000, "bomba", "bomb_matches"},
    {"bomb_win", "Venca uma partida de Bomba", 1, 2500, "bomba", "bomb_win"},
    {"bomb_plant", "Arme a bomba 2 vezes", 2, 1500, "bomba", "bomb_plant"},
    {"bomb_defuse", "Desarme a bomba 1 vez", 1, 2000, "bomba", "bomb_defuse"},
    {"kills_bomb", "Faca 10 abates no modo Bomba", 10, 1500, "bomba", "kills_bomb"},
    {"kills_bomb_hard", "Faca 25 abates no modo Bomba", 25, 3000, "bomba", "kills_bomb"},
    {"bomb_rounds", "Venca 6 rounds no Bomba", 6, 2000, "bomba", "bomb_rounds"},
    {"kills_any", "Faca 15 abates em qualquer modo", 15, 1000, "geral", "kills_any"},
    {"headshots", "Faca 5 abates na cabeca", 5, 1500, "geral", "headshots"},
    {"kills_rifle", "Faca 10 abates com fuzis de assalto", 10, 1000, "geral", "kills_rifle"},
    {"kills_smg", "Faca 8 abates com submetralhadora", 8, 1500, "geral", "kills_smg"},
    {"kills_sniper", "Faca 3 abates com sniper", 3, 2000, "geral", "kills_sniper"},
    {"kills_pistol", "Faca 3 abates com pistola", 3, 1500, "geral", "kills_pistol"},
    {"kills_shotgun", "Faca 5 abates com escopeta", 5, 1500, "geral", "kills_shotgun"},
    {"kills_knife", "Faca 1 abate com faca", 1, 2000, "geral", "kills_knife"},
    {"matches_any", "Termine 3 partidas em qualquer modo", 3, 1000, "geral", "matches_any"},
};
// clang-format on

}  // namespace

// The career file holds its own copy of each running mission, with text, goal and xp. A row edited
// here therefore does not alter missions that are read back from a file. The texts can stay
// without accents, since Accents adds them when they are shown.
const Catalogue<MissionKind> Progress::DAILY_POOL{kPool};

}  // namespace game
