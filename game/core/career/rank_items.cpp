/*
 * Holds the tables of what the ranks unlock and of how the unlocked tracers, knives and grenade
 * trails look. For the kinds tiro, faca and granada, the id in kItems is also the id of a row in
 * the matching table of looks, so both have to be changed together. The definitions at the end
 * hand the tables to RankRewards, whose methods search LIST.
 */
#include "game/core/career/rank_rewards.h"

namespace game {
namespace {

// Rank 0 has no row, so text_of gives INSIGNIA for it. Rank 16 has six, which text_of sums up as
// one set. Names are listed in the order of the rows.
constexpr RankItem kItems[] = {
    {1, "arma", "aco_quente", "Aco Quente"},
    {2, "tiro", "ambar", "Tiro Âmbar"},
    {3, "faca", "faiscas", "Faca de Faiscas"},
    {4, "roupa", "veias_cinza", "Veias de Cinza"},
    {5, "carro", "asfalto_quente", "Asfalto Quente"},
    {6, "arma", "rachadura", "Rachadura"},
    {7, "tiro", "azul", "Tiro Azul"},
    {8, "carro", "vapor", "Vapor"},
    {9, "granada", "rastro", "Rastro de Brasa"},
    {10, "arma", "magma", "Magma"},
    {11, "operador", "skins/supersoldado", "Super Soldado"},
    {12, "faca", "chamas", "Faca em Chamas"},
    {13, "carro", "inferno", "Inferno"},
    {14, "tiro", "fogo", "Tiro de Fogo"},
    {15, "roupa", "veias_brasa", "Veias de Brasa"},
    {16, "arma", "general", "General"},
    {16, "roupa", "general", "General"},
    {16, "carro", "general", "General"},
    {16, "tiro", "general", "Tiro do General"},
    {16, "faca", "general", "Faca do General"},
    {16, "granada", "cometa", "Cometa"},
};

// The fourth value is the thickness factor: 2.0 for "general" makes 0.024 m.
constexpr TracerLook kTiros[] = {
    {"ambar", {1.0f, 0.62f, 0.15f}, {1.0f, 0.7f, 0.3f}, 1.0f, false},
    {"azul", {0.3f, 0.75f, 1.0f}, {0.45f, 0.8f, 1.0f}, 1.3f, false},
    {"fogo", {1.0f, 0.32f, 0.06f}, {1.0f, 0.42f, 0.1f}, 1.6f, true},
    {"general", {1.0f, 0.82f, 0.35f}, {1.0f, 0.8f, 0.4f}, 2.0f, true},
};

constexpr KnifeLook kFacas[] = {
    {"faiscas", {1.0f, 0.6f, 0.2f}},
    {"chamas", {1.0f, 0.5f, 0.12f}, {1.0f, 0.42f, 0.08f}},
    {"general", {1.0f, 0.82f, 0.35f}, {1.0f, 0.72f, 0.25f}},
};

constexpr TrailLook kGranadas[] = {
    {"rastro", {1.0f, 0.5f, 0.12f}, 24},
    {"cometa", {1.0f, 0.8f, 0.35f}, 48},
};

}  // namespace

const std::span<const RankItem> RankRewards::LIST{kItems};
const Catalogue<TracerLook> RankRewards::TIROS{kTiros};
const Catalogue<KnifeLook> RankRewards::FACAS{kFacas};
const Catalogue<TrailLook> RankRewards::GRANADAS{kGranadas};

}  // namespace game
