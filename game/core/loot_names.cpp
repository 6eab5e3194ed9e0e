#include "game/core/loot_names.h"

#include "engine/base/printf_text.h"
#include "game/core/inventory.h"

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

std::string inv_id(const LootItem& item) {
    if (item.type == "ammo") return std::string(kAmmo) + (item.id.empty() ? "fuzil" : item.id);
    if (item.type == "optic") return std::string(kOptic) + item.id;
    if (item.type == "mag")
        return std::string(kMag) + (WeaponData::MAG_KINDS.has(item.id) ? item.id : "fuzil");
    if (item.type == "armor") return "plate";
    if (item.type == "quick") return "mag_rapido";
    return Inventory::ITEMS.has(item.type) ? item.type : "";
}

int inv_count(const LootItem& item) {
    if (item.n > 0) return item.n;
    if (item.type == "bandage") return 2;
    if (item.type != "ammo") return 1;
    return item.id == "sniper" ? 12 : item.id == "escopeta" ? 10 : item.id == "foguete" ? 30 : 40;
}

}  // namespace game
