// What the match sends by itself: crates from the air, air raids, and chests that are full again.
#include <algorithm>
#include <cmath>

#include "engine/base/hash.h"
#include "engine/base/printf_text.h"
#include "game/battle_royale/air_raid.h"
#include "game/battle_royale/br_mode.h"
#include "game/battle_royale/game_events.h"
#include "game/core/sound/sfx.h"
#include "game/shared/match_options.h"
#include "game/shared/network.h"

namespace game {
namespace {

constexpr Color kSupplies{1, 0.6f, 0.2f}, kDanger{1, 0.3f, 0.2f}, kFull{0.55f, 0.8f, 1};
constexpr int SUPPLY_PHASES[] = {1, 2}, RAID_PHASES[] = {1, 3};
constexpr float REFILL_EVERY = 150, REFILL_PART = 0.3f;  // [s]; of the chests that are open

bool is_one_of(std::span<const int> phases, int phase) { return std::ranges::count(phases, phase) > 0; }

}  // namespace

// Six of ten Christmases are white, and then the sea is frozen: all machines have to agree.
void BRMode::choose_season() {
    const Network& net = Network::current();
    const MatchSettings& match = net.match_settings;
    const MatchOptions& options = MatchOptions::current();
    Rng& rng = game().fx_rng;
    // Online both come from the match settings, so no machine draws for itself. The random number
    // for the event is drawn only offline.
    season_ = net.is_online() ? match.season : GameEvents::season(options);
    event_ = net.is_online() ? match.event : GameEvents::choose(options, rng.u32());
    // Online the seed is a hash of the match's own seed, which gives the same draw on each
    // machine; offline any number will do.
    const uint64_t seed =
        net.is_online() ? uint64_t(stable_hash(printf_text("natal%d", int(match.seed)))) : rng.next();
    // Weather that has been chosen already is left as it is.
    if (first_weather.empty() && GameEvents::christmas_snow(season_, Rng(seed).real()))
        first_weather = "neve";
}

// --- all machines ------------------------------------------------------------------------------------------

void BRMode::obey_events(ModeEvents& events) {
    // The machine that decides sends these events in send_events(), and what they show and start
    // happens here for all, so it takes the same path as the others.
    events.supply_started.connect(*this, [this](const SupplyFlight& flight) {
        supplies_.add(*this, flight);
        _feed_message("Avião de suprimentos a caminho! O drop está marcado no mapa.", kSupplies);
    });
    events.supply_released.connect(*this, [this](Vec3 target, int crate) {
        supplies_.released(target);
        const ChestRecord record = SupplyFlights::crate_for(target);
        // The deciding machine has already put its crate down in send_events(). The others build
        // one from the same target and enter it under the number they were told.
        if (!decides()) Things::current().add(*items_.spawn_chest(world(), record), crate);
        Sfx::play_at(this, record.pos, Sfx::stream("eventos/drop_solta"), 8, 1, 400);
        _feed_message("O drop foi solto!", kSupplies);
    });
    events.raid_started.connect(*this, [this](const Raid& raid) {
        raid_ = &add<AirRaid>(raid);
        // Noted by each machine that hears of the raid, so that arm_raid() does not arm a second
        // one in this phase.
        raid_phase_ = storm_->phase;
        _feed_message("BOMBARDEIO a caminho! Saia da area vermelha do mapa ou se proteja.", kDanger);
    });
}

void BRMode::show_events() {
    supplies_.show(view_);
    // Cleared each time, so the red area goes with the last bomb although the plane flies on.
    view_.raid = {};
    if (raid_ && raid_->is_bombing()) view_.raid = {raid_->raid.center, raid_->raid.radius};
}

// --- who decides -------------------------------------------------------------------------------------------

void BRMode::send_events(float dt, const Storm::News& news) {
    Rng& rng = game().fx_rng;
    if (news.marked && is_one_of(SUPPLY_PHASES, storm_->phase)) _start_supply();
    // One flight at a time: the next that waits begins only when none is in the air.
    if (supplies_wait_ > 0 && !supplies_.flying()) {
        --supplies_wait_;
        ModeEvents::current().supply_started(supplies_.plan(storm_->next, navigation, rng));
    }
    for (const Vec3 target : supplies_.due()) {
        // The crate has to exist before the event is sent, because its net_id goes along.
        const ChestBody* crate = put_chest(SupplyFlights::crate_for(target));
        ModeEvents::current().supply_released(target, crate->net_id);
    }

    if (news.marked) arm_raid();
    // Zero or less means that no raid is armed. With 0.01 s left, a step of 0.016 s brings it to
    // -0.006 and starts the raid; in the next step the first test already fails, so it starts
    // once.
    if (raid_in_ > 0 && (raid_in_ -= dt) <= 0) start_raid();

    // The clock runs from phase 0 on. A closing refills too and sets the clock back, so the next
    // refill by time comes REFILL_EVERY after it.
    if (storm_->phase >= 0) filled_since_ += dt;
    if (news.closed || filled_since_ >= REFILL_EVERY) _refill_chests();
}

void BRMode::arm_raid() {
    // The raid comes 20 to 50 s after the circle is marked, and not if this phase has had one.
    if (is_one_of(RAID_PHASES, storm_->phase) && raid_phase_ != storm_->phase)
        raid_in_ = float(game().fx_rng.real(20, 50));
}

void BRMode::start_raid() {
    ModeEvents::current().raid_started(AirRaid::choose(storm_->next, game().fx_rng));
}

void BRMode::_refill_chests() {
    // Set back before the test below, or a match without resurgence would come here again in each
    // step once the time is up.
    filled_since_ = 0;
    if (!resurgence) return;
    std::vector<ChestBody*> open = Things::current().all<ChestBody>();
    // Leaves the open, ordinary chests inside the safe zone; premium ones and supply crates are
    // not filled again.
    std::erase_if(open, [this](const ChestBody* it) {
        return !it->is_open || it->premium || it->is_in(Group::supply_drop) || !is_safe(it->world_position());
    });
    if (open.empty()) return;
    game().fx_rng.shuffle(open);
    // Cutting a shuffled list picks at random without taking a chest twice. Of 10 open chests 3
    // are filled; of a single one 0.3 rounds to 0, and the lower bound makes it 1.
    open.resize(std::max(size_t(std::lround(REFILL_PART * float(open.size()))), size_t(1)));
    for (ChestBody* chest : open) {
        chest->reset();
        ModeEvents::current().chest_reset(*chest);
    }
    _feed_message("Baus foram reabastecidos dentro da zona!", kFull);
}

// --- for bots ----------------------------------------------------------------------------------------------

const ChestBody* BRMode::open_supply_near(Vec3 p) const {
    // Stays null if each crate is open or still falling, so callers have to test the result.
    const ChestBody* nearest = nullptr;
    for (Object* one : game().group(Group::supply_drop)) {
        const auto* crate = dynamic_cast<const ChestBody*>(one);
        if (!crate || crate->is_open || crate->falling()) continue;
        if (!nearest ||
            glm::distance(p, crate->world_position()) < glm::distance(p, nearest->world_position()))
            nearest = crate;
    }
    return nearest;
}

}  // namespace game
