/*
 * Finds the skins in the game data and settles which one a player or a bot wears. scan() makes ids
 * from file names, available() keeps them as state of the current game, and the choices draw on
 * that list. The list must never be empty, because player_skin() and pick_for_bot() take an
 * element without asking.
 */
#include "game/player/body/skins.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/files/file_tree.h"
#include "engine/tree/game.h"
#include "game/core/career/battle_pass.h"
#include "game/core/career/rank_rewards.h"
#include "game/core/settings.h"
#include "game/core/tables/outfits.h"

namespace game {
namespace {

constexpr std::pair<std::string_view, std::string_view> kNames[] = {{"skins/jogador", "Jogador"},
                                                                    {"skins/gas_mask", "Mascara de Gas"},
                                                                    {"skins/swat", "SWAT"},
                                                                    {"skins/swat_guy", "SWAT 2"},
                                                                    {"skins/swat_feminina", "SWAT Feminina"},
                                                                    {"skins/supersoldado", "Super Soldado"}};

std::vector<std::string> scan() {
    std::vector<std::string> found;
    for (const std::string& file : Files::list(Skins::FOLDER)) {
        if (!file.ends_with(".glb")) continue;
        // The last four characters are ".glb": "swat.glb" becomes "skins/swat".
        std::string id = "skins/" + file.substr(0, file.size() - 4);
        if (id != Skins::REMOVED) found.push_back(id);
    }
    // Keeps front() and the remainder in pick_for_bot() valid even where the folder holds no
    // usable model.
    if (found.empty()) found.emplace_back(Skins::DEFAULT);
    return found;
}

bool earned(std::string_view id) {  // nobody wears it without having played for it
    return std::ranges::count(BattlePass::BONUS_SKINS, id) ||
           std::ranges::count(RankRewards::rank_skins(), id);
}

}  // namespace

const std::vector<std::string>& Skins::available() {
    struct Found {
        std::vector<std::string> skins = scan();
    };
    return Game::current().state<Found>().skins;
}

// The two iterators come from separate calls, so available() has to return the same vector by
// reference, not a copy.
bool Skins::has(std::string_view id) { return std::ranges::find(available(), id) != available().end(); }

std::string Skins::pick_for_bot() {
    std::vector<std::string> choice = available();
    std::erase_if(choice, earned);
    // If each skin must be earned, bots draw from the whole list after all, as a remainder by zero
    // would be undefined.
    const auto& from = choice.empty() ? available() : choice;
    return from[size_t(Game::current().fx_rng.u32()) % from.size()];
}

std::string Skins::player_skin() {
    std::string wanted = GameSettings::v("player_skin").text();
    // A saved wish counts only while its model exists and the player may wear it. Otherwise the
    // default is worn, or the first skin found if that is absent too.
    if (has(wanted) && BattlePass::skin_allowed(wanted)) return wanted;
    return has(DEFAULT) ? std::string(DEFAULT) : available().front();
}

std::string Skins::player_outfit() {
    const std::string& outfit = BattlePass::equipped_outfit();
    return Outfits::has(outfit) && BattlePass::is_unlocked("roupa", outfit) ? outfit : "";
}

std::string Skins::display_name(std::string_view id) {
    for (auto [known, name] : kNames)
        if (known == id) return std::string(name);
    if (is_skin(id)) id.remove_prefix(6);
    // 0 is a digit, 1 a capital, 2 anything else, the underscore included.
    auto kind = [](char c) { return c >= '0' && c <= '9' ? 0 : c >= 'A' && c <= 'Z' ? 1 : 2; };
    std::string name;
    char before = '_';
    for (char c : id) {
        // A word starts after an underscore, between digit and non-digit, and at a capital after a
        // small letter. "skins/swat_guy2" gives "Swat Guy 2" and "skins/RedFox" gives "Red Fox".
        bool starts = before == '_' || c == '_' || (kind(before) == 0) != (kind(c) == 0) ||
                      (kind(before) == 2 && kind(c) == 1);
        if (starts && !name.empty() && name.back() != ' ') name += ' ';
        if (c != '_') name += starts ? to_upper(std::string(1, c)) : to_lower(std::string(1, c));
        before = c;
    }
    return name;
}

}  // namespace game
