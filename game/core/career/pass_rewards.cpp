/*
 * Holds the rewards of the pass and the paints of the vehicles, which BattlePass reads through
 * REWARDS and CAR_PAINTS. A reward's place in the table is its tier: entry 0 belongs to tier 1,
 * and the career file stores claims by that index. Moving or inserting a reward thus changes what
 * players have already collected. The table needs TIERS entries, because claim() and add_xp()
 * index it by tier without asking for its size.
 */
#include "game/core/career/battle_pass.h"

namespace game {
namespace {

// These helpers fix the spelling of the kinds, which BattlePass compares as text. A reward's id
// must exist in the table of its kind, or for outfits and paints reward_name() gives an empty
// name.
constexpr PassReward arma(std::string_view skin) { return {"arma", skin, 0}; }
constexpr PassReward roupa(std::string_view outfit) { return {"roupa", outfit, 0}; }
constexpr PassReward carro(std::string_view paint) { return {"carro", paint, 0}; }
// Has no id, as there is nothing to own: claim() pays the amount once.
constexpr PassReward xp(int amount) { return {"xp", {}, amount}; }

// clang-format off
constexpr PassReward kRewards[] = {
    arma("selva"), roupa("selva_recruta"), xp(2000), arma("deserto"), carro("carmim"),  // 5
    arma("artico"), xp(2000), arma("carnaval"), arma("urbano"), roupa("noturno"),  // 10
    xp(2500), arma("tigre"), carro("oceano"), xp(2500), arma("carbono"),  // 15
    arma("templario"), xp(3000), arma("dourada"), roupa("marinha"), carro("brasa"),  // 20
    arma("canarinho"), xp(3000), arma("cromo"), arma("natal"), arma("neon"),  // 25
    roupa("cromo"), xp(3500), arma("brasa"), carro("mata"), roupa("lenda_brasa"),  // 30
    xp(3500), arma("cavaleiro"), xp(3500), arma("samurai"), xp(3500),  // 35
    carro("ametista"), xp(4000), arma("abobora"), xp(4000), arma("asteca"),  // 40
    xp(4000), arma("serpente"), xp(4000), carro("gelo"), xp(4500),  // 45
    arma("viking"), xp(4500), arma("sakura"), xp(4500), arma("fantasma"),  // 50
    xp(5000), arma("cangaco"), xp(5000), arma("farao"), xp(5000),  // 55
    carro("noite"), xp(5000), arma("ano_novo"), xp(5500), arma("veneno"),  // 60
    xp(5500), arma("rei"), xp(5500), arma("filete_ouro"), arma("reator"),  // 65
    arma("filete_rubi"), xp(6000), arma("dragao"), arma("filete_safira"), xp(6000),  // 70
    arma("vulcao"), arma("filete_esmeralda"), xp(6500), arma("filete_plasma"), xp(6500),  // 75
    arma("filete_ametista"), xp(7000), arma("filete_lava"), xp(7000), arma("filete_aurora"),  // 80
    xp(7500), arma("filete_circuito"), xp(7500), arma("filete_eclipse"), xp(7500),  // 85
    xp(8000), xp(8000), xp(8000), xp(8000), xp(8000),  // 90
    xp(9000), xp(9000), xp(9000), xp(9000), xp(9000),  // 95
    xp(10000), xp(10000), xp(10000), xp(12000), xp(20000),  // 100
};

// Fields left out keep the defaults of CarPaint: "inferno" glows in the default orange, and
// "vapor" has no sparks because its fire stays transparent. The designators have to follow the
// order of the declaration. No tier gives the last four paints.
constexpr CarPaint kPaints[] = {
    {.id = "brasa", .name = "Brasa (veiculos)", .color = {0.95f, 0.36f, 0.05f}, .metal = 0.55f,
     .rough = 0.28f},
    {.id = "carmim", .name = "Carmim", .color = {0.5f, 0.03f, 0.05f}, .metal = 0.5f, .rough = 0.25f},
    {.id = "oceano", .name = "Oceano", .color = {0.04f, 0.2f, 0.42f}, .metal = 0.6f, .rough = 0.22f},
    {.id = "mata", .name = "Mata", .color = {0.07f, 0.24f, 0.12f}, .metal = 0.3f, .rough = 0.45f},
    {.id = "ametista", .name = "Ametista", .color = {0.26f, 0.08f, 0.42f}, .metal = 0.7f, .rough = 0.2f},
    {.id = "gelo", .name = "Gelo", .color = {0.72f, 0.84f, 0.92f}, .metal = 0.5f, .rough = 0.18f},
    {.id = "noite", .name = "Noite", .color = {0.02f, 0.02f, 0.03f}, .metal = 0.7f, .rough = 0.15f},
    {.id = "asfalto_quente", .name = "Asfalto Quente", .color = {0.1f, 0.09f, 0.09f}, .metal = 0.4f,
     .rough = 0.45f, .heat = 1.0f},
    {.id = "vapor", .name = "Vapor", .color = {0.1f, 0.4f, 0.45f}, .metal = 0.5f, .rough = 0.3f,
     .heat = 1.0f, .heat_color = {0.25f, 0.85f, 1.0f}, .wake = {0.3f, 0.9f, 1.0f, 0.75f}},
    {.id = "inferno", .name = "Inferno", .color = {0.08f, 0.05f, 0.04f}, .metal = 0.5f, .rough = 0.35f,
     .heat = 1.0f, .fire = {1.0f, 0.45f, 0.1f}, .wake = {1.0f, 0.45f, 0.15f, 0.75f}},
    {.id = "general", .name = "General", .color = {0.95f, 0.74f, 0.32f}, .metal = 1.0f, .rough = 0.22f,
     .heat = 1.0f, .heat_color = {1.0f, 0.55f, 0.15f}, .fire = {1.0f, 0.72f, 0.25f},
     .wake = {1.0f, 0.78f, 0.3f, 0.75f}},
};
// clang-format on

}  // namespace

// The span only points at kRewards, which lives as long as the program, so the ids that unlocked()
// and obtainable() take from it stay valid.
const std::span<const PassReward> BattlePass::REWARDS{kRewards};
// Lockers store paints by id, so rows may change places without harm to saved careers, but a
// renamed id loses its wearers.
const Catalogue<CarPaint> BattlePass::CAR_PAINTS{kPaints};

}  // namespace game
