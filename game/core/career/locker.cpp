// What the player wears.
#include "game/core/career/battle_pass.h"
#include "game/core/career/rank_rewards.h"
#include "game/core/settings.h"
#include "game/core/tables/knives.h"
#include "game/core/tables/weapon_data.h"

namespace game {
namespace {

using Choices = std::map<std::string, std::string, std::less<>>;

// A key without an entry gives the same as an empty choice, so callers need only one test.
std::string choice(const Choices& choices, std::string_view key) {
    auto it = choices.find(key);
    return it == choices.end() ? std::string() : it->second;
}

// Taking an item off removes its entry, so no empty ids gather in the map and the file. Ownership
// is not checked here but when the choice is read.
void choose(Choices& choices, std::string_view key, std::string_view id) {
    if (id.empty()) {
        if (auto it = choices.find(key); it != choices.end()) choices.erase(it);
    } else {
        choices[std::string(key)] = id;
    }
    Career::get().touch();
}

Value write_choices(const Choices& choices) {
    Record record;
    for (const auto& [key, id] : choices) record[key] = id;
    return record;
}

Choices read_choices(const Value& value) {
    Choices choices;
    const Record* record = value.as<Record>();
    if (!record) return choices;
    for (const auto& [key, id] : *record) {
        if (const auto* name = std::get_if<std::string>(&key)) choices[*name] = id.text();
    }
    return choices;
}

// Outfits that were renamed.
constexpr std::pair<std::string_view, std::string_view> OLD_OUTFITS[] = {
    {"tigre_cacador", "cacador_mato"},
    {"toxina", "pantano"},
    {"rosa_choque", "coiote"},
    {"canarinho", "mata_noturna"},
};

}  // namespace

// An item that is not owned is only hidden: the stored choice stays and shows again once the item
// is owned.
std::string BattlePass::skin_for(std::string_view weapon) {
    std::string skin = choice(Career::get().locker.weapon_skins, weapon);
    return !skin.empty() && is_unlocked("arma", skin) ? skin : std::string();
}

std::string BattlePass::gear(std::string_view kind) {
    std::string id = choice(Career::get().locker.rank_gear, kind);
    return RankRewards::reached(kind, id) ? id : std::string();
}

// Comes from the settings, not from the locker, and needs no ownership. An unknown id falls back
// to the mesh of the weapon "faca".
std::string_view BattlePass::knife() {
    const KnifeModel* chosen = KNIVES.find(GameSettings::v("knife_model").text());
    return chosen ? chosen->id : WeaponData::get_def("faca").mesh;
}

std::string BattlePass::vehicle_paint(std::string_view vehicle) {
    const Locker& locker = Career::get().locker;
    const std::string& paint = vehicle == "jetski" ? locker.jet_paint : locker.car_paint;
    // Paints of the jet-ski are owned as "carro" too: both vehicles draw on the same paints.
    return !paint.empty() && is_unlocked("carro", paint) ? paint : std::string();
}

void BattlePass::set_outfit(std::string_view id) {
    Career::get().locker.outfit = id;
    Career::get().touch();
}

void BattlePass::set_weapon_skin(std::string_view weapon, std::string_view skin) {
    choose(Career::get().locker.weapon_skins, weapon, skin);
}

void BattlePass::set_gear(std::string_view kind, std::string_view id) {
    choose(Career::get().locker.rank_gear, kind, id);
}

void BattlePass::set_vehicle_paint(std::string_view vehicle, std::string_view id) {
    Locker& locker = Career::get().locker;
    (vehicle == "jetski" ? locker.jet_paint : locker.car_paint) = id;
    Career::get().touch();
}

void BattlePass::load_locker(const ConfigFile& file, Locker& locker) {
    locker.outfit = file.get("armario", "roupa").text();
    locker.car_paint = file.get("armario", "carro").text();
    // A file without this entry gives the jet-ski the car's paint, so car_paint has to be read
    // first: with only "gelo" for the car, both get "gelo".
    locker.jet_paint = file.get("armario", "jetski").text(locker.car_paint);
    locker.lobby_theme = file.get("armario", "tema").text();
    locker.weapon_skins = read_choices(file.get("armario", "armas"));
    locker.rank_gear = read_choices(file.get("armario", "carreira"));
    // Works on the loaded copy alone; the new name reaches the disk with the next write. No new id
    // in the list is also an old one, so one replacement is enough.
    for (const auto& [old_id, id] : OLD_OUTFITS) {
        if (locker.outfit == old_id) {
            locker.outfit = id;
            break;
        }
    }
    for (auto& [weapon, skin] : locker.weapon_skins) {
        // Only the choice is replaced, nothing is given away: skin_for() still asks whether
        // "dourada" is owned.
        if (skin == "rosa") skin = "dourada";
    }
}

void BattlePass::save_locker(ConfigFile& file, const Locker& locker) {
    file.set("armario", "roupa", locker.outfit);
    file.set("armario", "carro", locker.car_paint);
    file.set("armario", "jetski", locker.jet_paint);
    file.set("armario", "tema", locker.lobby_theme);
    file.set("armario", "armas", write_choices(locker.weapon_skins));
    // Must remain the last entry. CareerFile::read() puts a leftover ".tmp" in place of the
    // progress file if it has this entry; written earlier, it would let a file that was cut off
    // behind it pass as complete.
    file.set("armario", "carreira", write_choices(locker.rank_gear));
}

}  // namespace game
