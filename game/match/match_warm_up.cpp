// What a match reads, builds and draws before it begins, so that no frame has to wait for it later.
#include "engine/base/clock.h"
#include "engine/scene/draw_ahead.h"
#include "engine/scene/graphics.h"
#include "game/content/pre_carga.h"
#include "game/content/warm_up.h"
#include "game/match/aquecer_efeitos.h"
#include "game/match/game_mode.h"
#include "game/player/body/fp_arms.h"
#include "game/player/body/skins.h"
#include "game/shared/loading.h"
#include "game/weapons/grenade.h"
#include "game/weapons/hit_effects.h"
#include "game/weapons/viewmodel.h"
#include "game/worldkit/scene/built_map.h"

namespace game {

Sequence GameMode::read_files() {
    if (!on_island()) PreCarga::release();
    load_ahead(content);
    if (!Graphics::has_display()) co_return;
    read_ahead(FPArms::path_for(Skins::player_skin()));
    const std::string_view first = on_island() ? BuiltMap::SKY_DIR : "";  // an island takes long to build
    co_await until([first] { return all_ahead_loaded(first); }, 30);
}

// Draws everything once that can be fired or thrown.
Sequence GameMode::warm_up() {
    HitEffects::warm_effects();
    Grenade::warm_effects();
    if (Graphics::has_display()) co_await warm_guns();
    warm_ = true;
}

Sequence GameMode::warm_guns() {
    std::vector<std::string_view> all;
    for (const WeaponDef& weapon : WeaponData::DEFS) all.push_back(weapon.id);
    std::vector<GunJob> jobs = gun_jobs(all);
    if (on_island())  // bots there wear only skins that are built
        for (GunJob& job : bot_skin_jobs()) jobs.push_back(std::move(job));
    int64_t turn = Clock::microseconds();
    for (const GunJob& job : jobs) {
        job.run();
        if (Clock::microseconds() - turn < WARM_UP_TIME) continue;
        co_await engine::frames();
        co_await until([this] { return !joins_; });
        turn = Clock::microseconds();
    }
    warm_pickups();
    std::vector<std::string_view> guns;
    for (const WeaponDef& weapon : WeaponData::DEFS)
        if (weapon.slot < 2) guns.push_back(weapon.id);
    Viewmodel::warm(guns);
    co_await until([] { return left_to_draw_ahead() == 0; }, 30);
}

Sequence GameMode::show_ahead() {
    std::vector<Ref<BotSoldier>> bots;
    for (const Ref<Fighter>& one : combatants)
        if (auto* bot = dynamic_cast<BotSoldier*>(one.get())) bots.emplace_back(bot);
    return AquecerEfeitos::run(Ref<Placed>(this), map->spawns, std::move(bots));
}

}  // namespace game
