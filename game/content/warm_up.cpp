#include "game/content/warm_up.h"

#include <algorithm>

#include "engine/scene/graphics.h"
#include "engine/scene/resources.h"
#include "game/content/assets.h"
#include "game/content/carga_lista.h"
#include "game/core/career/battle_pass.h"
#include "game/core/tables/weapon_skins.h"

namespace game {
namespace {

constexpr float kLengths[] = {1.25f, 1.5f};  // of the weapon's own: in the hand of others, and lying about
constexpr size_t kBotSkins = 3;

struct Warm {  // of the run
    std::vector<std::string_view> bot_skins;
    std::vector<std::string> ahead;  // files
};
Warm& warm() { return Game::current().state<Warm>(); }

}  // namespace

void GunJob::run() const {
    if (!Assets::gun_ready(*def, length, optic, skin)) Assets::gun(*def, length, optic, skin);
}

std::vector<GunJob> gun_jobs(std::span<const std::string_view> weapons) {
    std::vector<GunJob> jobs;
    const std::vector<std::string_view> owned = BattlePass::unlocked("arma");
    for (std::string_view id : weapons) {
        const WeaponDef& def = WeaponData::get_def(id);
        if (def.mesh.empty() || def.length <= 0) continue;
        for (float factor : kLengths) {
            for (std::string_view optic : {"", "?"})
                jobs.push_back({&def, factor * def.length, std::string(optic), "", id});
            for (std::string_view optic : WeaponData::OPTIC_ORDER)
                if (WeaponData::optic_fits(id, optic))
                    jobs.push_back({&def, factor * def.length, std::string(optic), "", id});
        }
        for (std::string_view skin : owned)
            if (WeaponData::SKINS.has(skin))
                jobs.push_back({&def, kLengths[0] * def.length, "", std::string(skin), id});
    }
    return jobs;
}

const std::vector<std::string_view>& bot_skins() {
    std::vector<std::string_view>& chosen = warm().bot_skins;
    if (!chosen.empty()) return chosen;
    for (const SkinDef& skin : WeaponData::SKINS)
        if (!skin.rank) chosen.push_back(skin.id);
    Game::current().fx_rng.shuffle(chosen);
    chosen.resize(std::min(chosen.size(), kBotSkins));
    return chosen;
}

std::vector<GunJob> bot_skin_jobs() {
    std::vector<GunJob> jobs;
    for (std::string_view id : WeaponData::PRIMARIES) {
        const WeaponDef& def = WeaponData::get_def(id);
        if (def.mesh.empty() || def.length <= 0) continue;
        for (std::string_view skin : bot_skins())
            jobs.push_back({&def, kLengths[0] * def.length, "", std::string(skin), id});
    }
    return jobs;
}

void warm_pickups() {
    for (std::string_view optic : WeaponData::OPTIC_ORDER) Assets::optic_model(optic);
    for (std::string_view prop : CargaLista::PICKUPS)
        if (Assets::is_real(prop)) Assets::real_instance(prop);
}

void warm_guns(std::span<const std::string_view> weapons) {
    for (const GunJob& job : gun_jobs(weapons)) job.run();
    warm_pickups();
}

void load_ahead(std::string_view content) {
    warm().ahead.clear();
    if (!Graphics::has_display() || Graphics::render_kind() != RenderKind::desktop) return;
    for (std::string& path : CargaLista::of(content)) read_ahead(std::move(path));
}

void read_ahead(std::string path) {
    if (request(path)) warm().ahead.push_back(std::move(path));
}

bool all_ahead_loaded(std::string_view folder) {
    return std::ranges::all_of(
        warm().ahead, [&](const std::string& path) { return !path.starts_with(folder) || ready(path); });
}

void load_ahead_end() { warm().ahead.clear(); }

}  // namespace game
