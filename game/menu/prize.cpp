/*
 * Turns a reward's kind and id into words, a picture, the files to read and a model. "roupa" and
 * "carro" are told apart by name, and whatever else comes in is handled as a skin of a gun. The
 * pictures are looked up by key, while the put functions add a model under a pivot and return it,
 * so that the caller can go on to measure or place it.
 */
#include "game/menu/prize.h"

#include "game/content/assets.h"
#include "game/content/weapon_portrait.h"
#include "game/core/career/battle_pass.h"
#include "game/core/tables/outfits.h"
#include "game/core/tables/weapon_data.h"
#include "game/core/teams.h"
#include "game/menu/painted_vehicle.h"
#include "game/menu/retratos.h"
#include "game/player/body/skin_model.h"

namespace game {

std::vector<std::string_view> with_plain(std::string_view kind) {
    std::vector<std::string_view> ids = BattlePass::obtainable(kind);
    ids.insert(ids.begin(), "");
    return ids;
}

std::string_view prize_kind(std::string_view kind) {
    if (kind == "roupa") return "Roupa de operador";
    if (kind == "carro") return "Pintura de veículo";
    return "Skin de arma";
}

std::string prize_name(std::string_view kind, std::string_view id) {
    std::string_view name = WeaponData::skin_name(id);
    if (kind == "roupa") name = Outfits::display_name(id);
    if (kind == "carro") {
        const CarPaint* paint = BattlePass::CAR_PAINTS.find(id);
        // A paint that the table doesn't hold gets an empty name.
        name = paint ? paint->name : "";
    }
    // Without brackets find() gives npos and substr() keeps the whole name; "Areia (rara)" becomes
    // "Areia".
    return std::string(name.substr(0, name.find(" (")));
}

TexturePtr prize_picture(std::string_view kind, std::string_view id, std::string_view gun) {
    if (kind == "roupa") return Retratos::get_tex("corpo", Skins::player_skin(), id);
    if (kind == "carro") return Retratos::get_tex("veiculo", "carro", id);
    return WeaponPortrait::get_tex(gun, "", id);
}

std::vector<std::string> prize_files(std::string_view kind, std::string_view gun) {
    if (kind == "roupa") return {Assets::file(Skins::player_skin())};
    if (kind == "carro") return {vehicle_file("carro")};
    return {Assets::file(WeaponData::get_def(gun).mesh)};
}

Placed& put_gun(Placed& pivot, std::string_view gun, std::string_view skin) {
    const WeaponDef& def = WeaponData::get_def(gun);
    return pivot.add(Assets::gun(def, 1.5f * def.length, "", skin));
}

Placed& put_soldier(Placed& pivot, std::string_view skin, std::string_view outfit, float feet) {
    SkinModel& soldier = pivot.add(SkinModel::create(skin, Teams::color(2), outfit));
    // The offset is in the pivot's frame, so a scale on the pivot stretches it along with the
    // soldier.
    soldier.set_position({0, -feet, 0});
    soldier.play("Idle", 0);
    return soldier;
}

}  // namespace game
