#pragma once
// Battle royale and its variant with returns: two planes bring everybody over the island, the fire closes in, and the
// last one wins. The parts that know nothing of the match have files of their own: storm.h, returns.h, flight.h,
// contracts.h. Here they meet:
//     br_mode.cpp     the start and the turn
//     br_drop.cpp     planes, bots, vehicles
//     br_zone.cpp     what bots and screens ask of the fire
//     br_deaths.cpp   deaths, returns, the end
//     br_loot.cpp     things and chests
//     br_events.cpp   crates from the air, air raids, chests that are full again
//     br_wild.cpp     animals, bears, the ball
#include "game/battle_royale/contracts.h"
#include "game/battle_royale/planes.h"
#include "game/battle_royale/returns.h"
#include "game/battle_royale/storm.h"
#include "game/battle_royale/storm_look.h"
#include "game/battle_royale/supply_flights.h"
#include "game/battle_royale/surroundings.h"
#include "game/battle_royale/uav.h"
#include "game/loot/belongings.h"
#include "game/loot/bot_looting.h"
#include "game/loot/ground_items.h"
#include "game/loot/strewing.h"
#include "game/match/game_mode.h"
#include "game/shared/kits.h"

namespace game {

class AirRaid;

class BRMode : public GameMode, public Kits, private LootKeeper {
public:
    static constexpr uint64_t MAP_SEED = 20261019;
    static constexpr float MERGE_CELL = 96, MERGE_BODIES = 64;  // [m]
    static constexpr int MAX_NIGHT_LIGHTS = 320;
    static constexpr float ROOFS = 90;          // [m] that the picture from above shows
    static constexpr float AUTO_PICK_R = 1.3f;  // [m] within which simple goods are picked up by themselves

    bool resurgence = false;
    int placement = 0;  // of this machine's player; 1: they have won
    int alive_count() const;

    std::string_view mode_id() const override { return "br"; }
    std::string_view title() const override { return resurgence ? "RESSURGENCIA" : "BATTLE ROYALE"; }
    std::string intro_line() const override;
    const RoyaleView* royale_view() const override { return &view_; }
    int fighters_left() const override { return alive_count(); }
    bool tokens_work() const override { return Returns::tokens_work(storm_->phase); }
    void net_rejoined(const Record& snapshot) override;

    // --- the fire ------------------------------------------------------------------------------------------
    const Storm& fire() const { return *storm_; }
    std::optional<StormView> storm() const override;
    Vec3 zone_pos() const override { return storm_->next.center; }
    std::string_view zone_name() const override { return "Zona segura"; }
    bool is_in_zone(Vec3 p) const override { return storm_->now.holds(p); }
    bool is_safe(Vec3 p, float margin = 0) const override { return storm_->next.holds(p, margin); }
    bool is_clear_of_fire(Vec3 p) const override { return storm_->is_clear(p); }
    Vec3 fire_way_out(Vec3 from) override;
    Vec3 keep_out_of_fire(Vec3 goal) const override;
    ObjectiveSpot get_objective_spot(const Fighter& bot) override;
    std::optional<Vec3> clamp_to_map(Vec3 p, float margin) const override;
    bool start_uav(Fighter& user) override;

    // --- crates from the air, air raids --------------------------------------------------------------------
    void start_raid();                                    // somewhere over the next circle
    void _start_supply() { ++supplies_wait_; }            // it starts once the plane before it is gone
    const ChestBody* open_supply_near(Vec3 point) const;  // the nearest crate that can be opened, or null

    // --- things and chests ---------------------------------------------------------------------------------
    LootZone loot_zone;  // the one with golden chests
    bool loot_zone_active() const;
    void want_loot(Fighter& who, WorldItem& thing) override;
    void want_chest(Fighter& who, ChestBody& chest) override;
    bool lets_go(Fighter& who, const LootItem& item) override;
    bool may_hold(Fighter& who, std::string_view weapon) override;
    std::optional<Remedies> remedies(Fighter& who) override;
    void report_death(Fighter& victim, const Death& death) override;

    void leave() override;
    void frame(float dt) override;

protected:
    Sequence ready_ground() override;
    Sequence strew() override;
    void prepare() override;
    void obey(ModeEvents& events) override;
    std::string loading_info() const override;
    bool on_island() const override { return true; }
    Vec3 start_place() override { return {0, Flight::HEIGHT, 0}; }
    void add_to_world() override;
    void add_screens(Layer& screen, Hud& hud) override;
    Sequence draw_map() override;
    Sequence show_ahead() override;
    void spawn_bots() override;
    void start_match() override;
    void play(float dt) override;
    void take_over() override;
    void take_start(const ClientStart& start) override;
    void weigh(Kill& kill) override;
    void judge(const Kill& kill) override;
    void _feed_kill(const Kill& kill) override;
    void player_died(const Kill& kill) override;
    void note_player_kill() override { contract_step("abates"); }
    std::vector<LootItem> drops_of(Fighter& who) override;

private:
    void equip_player();
    void fill_view();
    void advance_storm(float dt);
    void tell(const Storm::News& news);
    void tell_of_zone();
    void follow(const RoyaleClock& clock);
    void burn(float dt);
    void offer_contracts(float dt);
    void contract_step(std::string_view kind);

    // --- br_drop.cpp ---------------------------------------------------------------------------------------
    void add_bots();
    void fly(float dt);
    void seat_again();

    // --- br_zone.cpp ---------------------------------------------------------------------------------------
    static constexpr float PACE = 60;  // [m] of its way that a bot is sent at a time
    Vec3 pace_toward(Vec3 from, Vec3 to) const;
    std::optional<Vec3> crate_to_reach(const Fighter& who);
    std::optional<Vec3> thing_to_fetch(const BotSoldier& bot);
    std::optional<Vec3> place_to_search(Vec3 here, std::vector<Vec3>& sought) const;

    // --- br_loot.cpp ---------------------------------------------------------------------------------------
    WorldItem* put_item(const LootItem& item, Vec3 place) override;
    ChestBody* put_chest(const ChestRecord& record) override;
    void take_away(WorldItem& item) override;
    void _on_chest_opened(ChestBody& chest);
    void take_given(const LootItem& item);
    Belongings& belongings_of(Fighter& who);
    void _player_take(Placed& thing);
    void pick_up(float dt);
    bool offers_thing(float dt);

    // --- br_events.cpp -------------------------------------------------------------------------------------
    void choose_season();
    void obey_events(ModeEvents& events);
    void send_events(float dt, const Storm::News& news);
    void show_events();
    void arm_raid();  // if this circle has a raid that has not come yet
    void _refill_chests();

    // --- br_wild.cpp ---------------------------------------------------------------------------------------
    void add_wildlife();
    void add_bears();
    Vec3 off_lairs(Vec3 place) const;  // the nearest place to go without waking a bear

    // --- br_deaths.cpp -------------------------------------------------------------------------------------
    std::vector<Fighter*> survivors() const;
    void drop_kit(const BotSoldier& bot);
    void bring_back(float time);
    void bring_back(BotSoldier& bot, Vec3 spot);
    void bring_back_player(Vec3 spot);
    void judge_end();
    void end_match(Fighter* champion);
    void eliminated();
    std::string score_text(bool won);
    void watch_others();

    std::optional<Storm> storm_;
    std::unique_ptr<StormLook> storm_look_;
    std::unique_ptr<Surroundings> surroundings_;
    std::optional<Returns> returns_;
    Planes planes_;
    Contracts contracts_;
    Uav uav_;
    std::string season_, event_;  // as the host has chosen them
    SupplyFlights supplies_;
    int supplies_wait_ = 0;  // supply flights that wait until the one before is gone
    Ref<AirRaid> raid_;
    float raid_in_ = 0, filled_since_ = 0;           // [s]; raid_in_ of 0: no raid is on its way
    int raid_phase_ = -1;                            // circle in which the last raid came
    std::map<Ref<Fighter>, Belongings> belongings_;  // of people on other machines
    bool knows_belongings_ = true;                   // false on a machine that became the host later
    GroundItems items_;
    BotLooting bot_looting_;
    Ref<Placed> offered_;       // the thing that the screen offers to the player
    Ref<ChestBody> asked_for_;  // the host has yet to open it: pressing the key again counts no more
    float offer_in_ = 0, pick_up_in_ = 0;      // [s]
    std::map<Ref<Placed>, float> not_before_;  // [s] of match_time at which the player tries a thing again
    std::vector<MapPlace> places_;
    std::map<Ref<Fighter>, std::vector<Vec3>> sought_;  // places to which each bot has been sent for things
    RoyaleView view_;
    std::optional<ClientStart> told_start_;                  // on a client: how the host has begun
    int told_alive_ = 0;                                     // on a client: the number that the host tells
    bool comes_late_ = false;                                // the planes had gone when this machine came
    float burn_in_ = 0, zone_hit_at_ = -10, fell_at_ = -10;  // [s]
    bool last_wave_told_ = false, zone_told_ = false, out_ = false, fell_last_ = false;
};

}  // namespace game
