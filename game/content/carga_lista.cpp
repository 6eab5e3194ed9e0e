#include "game/content/carga_lista.h"

#include <algorithm>

#include "engine/files/file_tree.h"
#include "game/content/assets.h"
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
                                         "caixa_azul",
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
                                         "sack_trench",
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
constexpr std::string_view kDesert[] = {"banco_madeira",
                                        "barril_vinho",
                                        "caixa_militar",
                                        "caixote",
                                        "coqueiro_b",
                                        "exploding_barrel",
                                        "galao",
                                        "ind_p_muro",
                                        "ind_p_p1",
                                        "ind_p_p2",
                                        "ind_p_p3",
                                        "ind_p_v1",
                                        "ind_p_v2o3",
                                        "ind_p_v3",
                                        "ind_p_v4",
                                        "ind_p_v5",
                                        "ind_p_v6",
                                        "ind_p_v7",
                                        "ind_tanque_grande",
                                        "ind_tubos",
                                        "poste_duplo",
                                        "poste_madeira",
                                        "rocha_c",
                                        "sack_trench",
                                        "vaso_barro",
                                        "ind_p_tijolo",
                                        "ind_p_v2",
                                        "ind_poste",
                                        "predio_comercial_novo",
                                        "predio_ghost"};
constexpr std::string_view kColony[] = {"arvore_cha_y",
                                        "barril_metal",
                                        "caixa_luz",
                                        "conteiner_a",
                                        "conteiner_b",
                                        "conteiner_c",
                                        "conteiner_d",
                                        "exploding_barrel",
                                        "gas_tank",
                                        "ind_p_muro",
                                        "ind_p_i1",
                                        "ind_p_i2",
                                        "ind_p_i3",
                                        "ind_p_p1",
                                        "ind_p_p3",
                                        "ind_p_v1",
                                        "ind_p_v2o3",
                                        "ind_p_v3",
                                        "ind_p_v4",
                                        "ind_p_v5",
                                        "ind_p_v6",
                                        "ind_p_v7",
                                        "ind_tanque_grande",
                                        "ind_tubos",
                                        "ind_tubulacao",
                                        "lixeira_a",
                                        "lixeira_b",
                                        "poste_duplo",
                                        "poste_madeira",
                                        "rocha_c",
                                        "sack_trench",
                                        "tires",
                                        "ind_p_v2",
                                        "ind_p_tijolo",
                                        "ind_poste",
                                        "predio_ghost",
                                        "predio_comercial_novo"};
constexpr std::string_view kValley[] = {"arbusto_samambaia",
                                        "armario_cozinha",
                                        "arvore_cha_a",
                                        "arvore_cha_m",
                                        "arvore_cha_y",
                                        "barrier_large",
                                        "barrier_trash",
                                        "barril_metal",
                                        "blindado",
                                        "brinquedos",
                                        "broken_car",
                                        "cadeira",
                                        "cadeira_escritorio",
                                        "caixa_azul",
                                        "caixa_predio",
                                        "caixote",
                                        "cama",
                                        "car_cherokee",
                                        "car_policia",
                                        "car_queimados",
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
                                        "fardo_feno",
                                        "fogao",
                                        "fonte_lago",
                                        "ind_caixa_eletrica",
                                        "ind_gerador",
                                        "ind_hangar",
                                        "ind_sacos",
                                        "ind_suporte",
                                        "ind_tanque",
                                        "ind_tanque_grande",
                                        "ind_tubulacao",
                                        "lixeira_a",
                                        "lixeira_b",
                                        "lixeira_casa",
                                        "luminaria",
                                        "mesa_escritorio",
                                        "mesa_redonda",
                                        "mesinha",
                                        "pallet",
                                        "poltrona",
                                        "poltrona_antiga",
                                        "poste_madeira",
                                        "rocha_a",
                                        "rocha_b",
                                        "rocha_c",
                                        "sack_trench",
                                        "sofa",
                                        "street_light",
                                        "tapete_persa",
                                        "toco",
                                        "traffic_cone",
                                        "tronco_caido",
                                        "tv",
                                        "vaso_barro",
                                        "vaso_flor"};
constexpr std::string_view kSteelworks[] = {"conteiner_a", "conteiner_b", "conteiner_c", "conteiner_d"};
// What any map under the open sky may have.
constexpr std::string_view kStreets[] = {
    "broken_car",       "car_carcaca", "car_cherokee",   "car_lada",          "car_van",
    "car_queimados",    "car_policia", "crate",          "cardboard_boxes_2", "cardboard_boxes_3",
    "exploding_barrel", "pallet",      "tires",          "gas_tank",          "barrier_single",
    "traffic_cone",     "dumpster",    "lixeira_grande", "barril_metal",      "barreira_arame",
    "ar_condicionado",  "caixa_luz",   "caixa_militar",  "ind_tanque",        "ind_tubulacao"};
constexpr CargaLista::Row kRows[] = {{"tdm", kVillage},           {"galpao", kWarehouse},
                                     {"industrial", kSteelworks}, {"deserto", kDesert},
                                     {"colonia", kColony},        {"zona", kValley}};
constexpr std::string_view kGround[] = {"grass_acg_04", "ground_acg_37",    "chao_terra",
                                        "rock_face_03", "burned_ground_01", "snow_02"};

void add_set(std::vector<std::string>& to, std::string_view set) {
    for (const char* part : {"_diff.jpg", "_nor.jpg", "_arm.jpg"}) {
        std::string path = std::string(RealTextures::DIR) + std::string(set) + part;
        if (std::ranges::find(to, path) == to.end()) to.push_back(std::move(path));
    }
}

void add_model(std::vector<std::string>& to, std::string_view id) {
    std::string path = CargaLista::file_of(id);
    if (!path.empty() && std::ranges::find(to, path) == to.end()) to.push_back(std::move(path));
}

void add_folder(std::vector<std::string>& to, std::string_view folder, std::string_view begins = {}) {
    for (const std::string& name : Files::list(folder))
        if (name.starts_with(begins) && !name.ends_with('/')) to.push_back(std::string(folder) + name);
}

}  // namespace

const std::span<const CargaLista::Row> CargaLista::LISTA = kRows;

std::string CargaLista::file_of(std::string_view id) {
    const Prop* prop = Prop::find(id);
    std::string path = prop ? prop->path() : std::string();
    return path.empty() ? Assets::file(id) : path;
}

std::vector<std::string> CargaLista::of(std::string_view content) {
    std::vector<std::string> paths;
    const Row* row = std::ranges::find(kRows, content, &Row::content);
    const bool island = content == "br";  // it has something of everything
    if (row == std::end(kRows) && !island) return paths;
    add_folder(paths, "assets/realistic/sky/");  // wanted before all else
    for (const RealTextures::PatternSet& set : RealTextures::SETS) add_set(paths, set.set);
    if (content != "galpao" && content != "industrial") {
        for (std::string_view set : kGround) add_set(paths, set);
        add_folder(paths, "assets/realistic/foliage/");
        for (std::string_view id : kStreets) add_model(paths, id);
    }
    add_folder(paths, RealTextures::DIR, "fx_");
    if (island)
        for (const Prop& prop : Prop::all) add_model(paths, prop.id);
    else
        for (std::string_view id : row->models) add_model(paths, id);
    for (std::string_view id : PICKUPS) add_model(paths, id);
    add_folder(paths, Assets::GUNS_DIR);
    add_folder(paths, "assets/custom/skins/");
    if (island) add_folder(paths, "assets/custom/veiculos/");
    return paths;
}

}  // namespace game
