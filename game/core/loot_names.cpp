#include "game/core/loot_names.h"

#include "engine/base/printf_text.h"
#include "game/core/inventory.h"
#include "game/core/tables/weapon_skins.h"

namespace game {
namespace {

constexpr std::string_view kOptic = "optic_", kMag = "mag_", kAmmo = "ammo_";

std::string gun_label(const LootItem& it) {
    const std::string_view skin = it.skin.empty() ? "" : WeaponData::skin_name(it.skin);
    std::string label =
        printf_text("%s (%s)", WeaponData::get_def(it.id).name, RARITIES[rarity_of(it.id, it.rarity)].name);
    if (!skin.empty()) label.append(" - skin ").append(skin);
    if (!it.optic.empty()) label.append(" + ").append(WeaponData::optic_name(it.optic));
    if (it.mag) label += " + Carreg. ext.";
    if (it.silencer) label += " + Silenciador";
    return label;
}

}  // namespace

std::string label_of(const LootItem& it) {
    if (it.type == "weapon") return gun_label(it);
    if (it.type == "revida") return "Revida (morreu, volta de paraquedas)";
    if (const BackpackKind* bag = Inventory::BACKPACKS.find(it.type))
        return printf_text(it.type == "mochila" ? "Mochila (+%d espacos)" : "Mochila militar (+%d espacos)",
                           bag->extra_slots);
    const std::string id = inv_id(it);
    if (id.empty()) return "?";
    const int n = inv_count(it);
    const std::string_view name = Inventory::info(id).name;
    return n > 1 ? printf_text("%s x%d", name, n) : std::string(name);
}

Color color_of(const LootItem& it) {
    if (it.type == "weapon") return RARITIES[rarity_of(it.id, it.rarity)].color;
    if (it.type == "revida") return {1, 0.3f, 0.3f};
    if (Inventory::BACKPACKS.has(it.type)) return {0.55f, 0.8f, 0.4f};
    const std::string id = inv_id(it);
    return id.empty() ? Color{0.85f, 0.85f, 0.85f} : Inventory::info(id).color;
}

LootItem from_inv(std::string_view id, int n) {
    if (id.starts_with(kAmmo)) return {.type = "ammo", .id = std::string(id.substr(kAmmo.size())), .n = n};
    if (id.starts_with(kOptic)) return {.type = "optic", .id = std::string(id.substr(kOptic.size()))};
    if (id == "plate") return {.type = "armor", .n = n};
    if (id == "mag_rapido") return {.type = "quick", .n = n};
    if (id.starts_with(kMag)) return {.type = "mag", .id = std::string(id.substr(kMag.size()))};
    return {.type = std::string(id), .n = n};
}

std::string_view mag_kind_of(const LootItem& item) {
    const MagKind* kind = WeaponData::MAG_KINDS.find(item.id);
    return kind ? kind->id : "fuzil";
}

std::string inv_id(const LootItem& item) {
    if (item.type == "ammo") return std::string(kAmmo) + (item.id.empty() ? "fuzil" : item.id);
    if (item.type == "optic") return std::string(kOptic) + item.id;
    if (item.type == "mag") return std::string(kMag).append(mag_kind_of(item));
    if (item.type == "armor") return "plate";
    if (item.type == "quick") return "mag_rapido";
    return Inventory::ITEMS.has(item.type) ? item.type : "";
}

int inv_count(const LootItem& item) {
    if (item.n > 0) return item.n;
    if (item.type == "bandage") return 2;
    if (item.type != "ammo") return 1;
    const auto row = std::ranges::find(AMMO_DROP, item.id.empty() ? "fuzil" : item.id, &AmmoDrop::id);
    return row == std::end(AMMO_DROP) ? Inventory::info(inv_id(item)).stack : row->n;  // rockets
}

// --- what comes from other machines ------------------------------------------------------------------------

static int most_of(std::string_view inv) {
    const ItemInfo info = Inventory::info(inv);
    return info.max > 0 ? info.max : info.stack * Inventory::MAX_SLOTS;
}

static bool is_sound_gun(const LootItem& it) {
    const WeaponDef* gun = WeaponData::DEFS.find(it.id);
    if (!gun || gun->slot > 1 || it.n != 0) return false;
    return it.rarity >= 0 && it.rarity < int(std::size(RARITIES)) && it.ammo >= LootItem::FULL &&
           it.ammo <= WeaponData::mag_size(it.id, it.mag) && it.reserve >= 0 &&
           it.reserve <= most_of(Inventory::ammo_id(it.id)) &&
           (it.optic.empty() || WeaponData::OPTICS.has(it.optic)) &&
           (it.skin.empty() || WeaponData::SKINS.has(it.skin));
}

bool is_sound(const LootItem& it) {
    if (it.type == "weapon") return is_sound_gun(it);
    if (it != LootItem{.type = it.type, .id = it.id, .n = it.n, .largado = it.largado}) return false;
    if (it.type == "revida" || Inventory::BACKPACKS.has(it.type)) return it.id.empty() && it.n == 0;
    const std::string id = inv_id(it);
    const bool has_id = it.type == "ammo" || it.type == "optic" || it.type == "mag";
    return Inventory::ITEMS.has(id) && (has_id || it.id.empty()) && it.n >= 0 && it.n <= most_of(id);
}

}  // namespace game
