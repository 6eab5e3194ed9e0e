#include "game/menu/weapon_texts.h"

#include "game/core/tables/weapon_data.h"

namespace game {
namespace {

// Those from the air that take a skin.
std::vector<std::string_view> drops() {
    std::vector<std::string_view> ids;
    for (std::string_view id : WeaponData::AIRDROP_WEAPONS)
        if (const WeaponDef& def = WeaponData::get_def(id); !def.gold && !def.rocket) ids.push_back(id);
    return ids;
}

constexpr WeaponText kTexts[] = {
    {"ak47", "FUZIL",
     "Fuzil robusto de calibre pesado: cada tiro machuca, mas o coice sobe rápido. Vale a pena controlar a "
     "rajada."},
    {"m4a1", "FUZIL",
     "Fuzil equilibrado e preciso. Recuo baixo e cadência boa: funciona de perto e a média distância."},
    {"scar", "FUZIL",
     "Fuzil de batalha: dano alto em cada tiro e coice pesado. Mata rápido a média distância se você segurar "
     "o recuo."},
    {"ump45", "SUBMETRALHADORA",
     "Submetralhadora de calibre .45: mais forte que a MP5, corre rápido e ganha troca de tiro dentro de "
     "casa."},
    {"mp5", "SUBMETRALHADORA",
     "A submetralhadora mais rápida do jogo: quase sem coice, ótima de perto. De longe o dano cai bastante."},
    {"kriss", "SUBMETRALHADORA", "Submetralhadora de cadência altíssima. Derrete de perto, sofre de longe."},
    {"shotgun", "ESCOPETA",
     "Espingarda de bomba: um tiro bem dado de perto resolve. De longe, os chumbos espalham."},
    {"benelli", "ESCOPETA",
     "Escopeta semiautomática: não precisa bombear, atira tão rápido quanto você aperta. Rainha dos "
     "corredores."},
    {"awm", "SNIPER",
     "Fuzil de precisão de ferrolho. Na cabeça, um tiro só. Lenta para mirar e pesada para correr."},
    {"barrett", "SNIPER",
     "Sniper semiautomática de calibre .50: atira de novo sem puxar o ferrolho. Pesada para correr."},
    {"pistola", "PISTOLA",
     "Pistola de serviço: pente grande e tiro rápido. A arma de quem ainda não achou nada melhor."},
    {"mark23", "PISTOLA", "Pistola .45 pesada. Poucos tiros, muito dano."},
    {"magnum", "PISTOLA",
     "Pistola de calibre pesado: poucos tiros, mas cada um conta. Dois na cabeça não tem volta."},
    {"rambo", "METRALHADORA (DROP)",
     "Metralhadora do drop aéreo: 100 balas no pente e red dot fixo. Anda mais devagar e demora para "
     "recarregar."},
    {"groza", "FUZIL (DROP)",
     "Fuzil compacto do drop aéreo: calibre pesado e cadência alta, vem com a mira holográfica. Ganha "
     "qualquer troca de "
     "perto."},
};

}  // namespace

const std::vector<WeaponClass> CATS = {
    {"FUZIL DE ASSALTO", WeaponData::guns_for_all("rifle")},
    {"SUBMETRALHADORA", WeaponData::guns_for_all("smg")},
    {"ESCOPETA", WeaponData::guns_for_all("shotgun")},
    {"SNIPER", WeaponData::guns_for_all("sniper")},
    {"PISTOLA", WeaponData::guns_for_all("pistol")},
    {"DROP AÉREO", drops()},
};
const Catalogue<WeaponText> WEAPON_TEXTS{kTexts};

std::vector<std::string_view> arsenal_weapons() {
    std::vector<std::string_view> all;
    for (const WeaponClass& it : CATS) all.insert(all.end(), it.weapons.begin(), it.weapons.end());
    return all;
}

}  // namespace game
