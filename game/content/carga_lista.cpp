#include "game/content/carga_lista.h"

#include <algorithm>

#include "game/content/real_textures.h"
#include "game/core/tables/props.h"

namespace game {
namespace {

constexpr std::string_view kVillage[] = {"armario_cozinha",
                                         "arvore_cha_y",
                                         "banco_madeira",
                                         "barrier_large",
                                         "blindado",
                                         "brinquedos",
                                         "broken_car",
                                         "cabine_tel",
                                         "cadeira",
                                         "cadeira_escritorio",
                                         "caixa_jornal",
                                         "caixote",
                                         "cama",
                                         "car_lada",
                                         "car_policia",
                                         "car_van",
                                         "cardboard_boxes_2",
                                         "cardboard_boxes_3",
                                         "comoda",
                                         "comoda_nova",
                                         "conteiner_a",
                                         "conteiner_b",
                                         "conteiner_c",
                                         "conteiner_d",
                                         "crate",
                                         "estante",
                                         "exploding_barrel",
                                         "fogao",
                                         "fonte_lago",
                                         "gerador",
                                         "hidrante",
                                         "lixeira_a",
                                         "lixeira_b",
                                         "lixeira_casa",
                                         "luminaria",
                                         "mesa_escritorio",
                                         "mesa_piquenique",
                                         "mesa_redonda",
                                         "mesinha",
                                         "pallet",
                                         "parada_moderna",
                                         "poltrona",
                                         "poltrona_antiga",
                                         "poste_duplo",
                                         "rocha_a",
                                         "rocha_b",
                                         "rocha_c",
                                         "ruina_pedra",
                                         "sofa",
                                         "tires",
                                         "traffic_cone",
                                         "tronco_caido",
                                         "tv",
                                         "vaso_barro"};
constexpr std::string_view kWarehouse[] = {
    "barreira_arame", "barril_metal", "cadeira_escritorio", "caixa_luz_nova",   "cardboard_boxes_2",
    "conteiner_a",    "conteiner_b",  "conteiner_c",        "conteiner_d",      "crate",
    "estante_aco",    "extintor",     "galao_novo",         "lixeira_galpao",   "mesa_office",
    "muro_concreto",  "pallet",       "piso_molhado",       "prateleira_metal", "quadro_branco"};
constexpr std::string_view kDesert[] = {
    "banco_madeira", "barril_vinho", "caixa_militar", "caixote",           "coqueiro_b", "exploding_barrel",
    "galao",         "ind_p_muro",   "ind_p_v1",      "ind_p_v2o3",        "ind_p_v3",   "ind_p_v4",
    "ind_p_v5",      "ind_p_v6",     "ind_p_v7",      "ind_tanque_grande", "ind_tubos",  "poste_duplo",
    "poste_madeira", "rocha_c",      "vaso_barro"};
constexpr std::string_view kColony[] = {
    "arvore_cha_y",     "barril_metal", "caixa_luz",   "conteiner_b",       "conteiner_c", "conteiner_d",
    "exploding_barrel", "gas_tank",     "ind_p_muro",  "ind_p_v2o3",        "ind_p_v3",    "ind_p_v4",
    "ind_p_v5",         "ind_p_v6",     "ind_p_v7",    "ind_tanque_grande", "ind_tubos",   "ind_tubulacao",
    "lixeira_a",        "lixeira_b",    "poste_duplo", "poste_madeira",     "rocha_c",     "tires"};
constexpr CargaLista::Row kRows[] = {
    {"tdm", kVillage}, {"galpao", kWarehouse}, {"deserto", kDesert}, {"colonia", kColony}};
constexpr std::string_view kGround[] = {"grass_acg_04", "ground_acg_37", "chao_terra", "rock_face_03",
                                        "burned_ground_01"};

void add_set(std::vector<std::string>& to, std::string_view set) {
    for (const char* part : {"_diff.jpg", "_nor.jpg", "_arm.jpg"}) {
        std::string path = std::string(RealTextures::DIR) + std::string(set) + part;
        if (std::ranges::find(to, path) == to.end()) to.push_back(std::move(path));
    }
}

void add_prop(std::vector<std::string>& to, const Prop* prop) {
    std::string path = prop ? prop->path() : std::string();
    if (!path.empty() && std::ranges::find(to, path) == to.end()) to.push_back(std::move(path));
}

}  // namespace

const std::span<const CargaLista::Row> CargaLista::LISTA = kRows;

std::vector<std::string> CargaLista::of(std::string_view content) {
    std::vector<std::string> paths;
    const Row* row = std::ranges::find(kRows, content, &Row::content);
    const bool island = content == "br";  // it has something of everything
    if (row == std::end(kRows) && !island) return paths;
    for (const RealTextures::PatternSet& set : RealTextures::SETS) add_set(paths, set.set);
    if (content != "galpao")
        for (std::string_view set : kGround) add_set(paths, set);
    if (island)
        for (const Prop& prop : Prop::all) add_prop(paths, &prop);
    else
        for (std::string_view id : row->props) add_prop(paths, Prop::find(id));
    return paths;
}

}  // namespace game
