#pragma once
// Bomb rounds: five against five. One side carries a charge to one of two sites, plants it there and guards it until
// it explodes; the other defends both sites and defuses it. Five rounds win the match, and the sides swap before the
// fifth. Nobody comes back inside a round. One file for each matter:
//     bomb_mode                the start of the match, each step, its end, and what others ask
//     bomb_rounds              how a round begins, goes live and ends
//     bomb_charge, bomb_hold   what happens to the charge, and the player's hands at it
//     bomb_money, bomb_shop    what is earned and what it buys
//     bomb_kills               deaths, and guns on the ground
// BombTactics plays the bots as two teams. The host announces what it decides (mode_events.h), and each machine, the
// host too, carries it out when it hears that.
#include <array>

#include "game/match/arena_mode.h"
#include "game/match/bomb/bomb_tactics.h"
#include "game/match/bomb/charge_look.h"
#include "game/match/bomb/round_plays.h"
#include "game/shared/bomb_rules.h"
#include "game/shared/kits.h"

namespace game {

class BombMode : public ArenaMode, public BombRules, public Kits {
public:
    BombMode() : tactics_(*this) {}
    int winner = -1;

    // --- the sides -----------------------------------------------------------------------------------------
    static int side(int team) { return std::clamp(team, 0, 1); }
    int attackers() const { return view_.attackers; }
    int defenders() const { return 1 - view_.attackers; }
    bool is_attacker(const Fighter& who) const { return who.team == attackers(); }
    std::string_view side_name(int team) const { return side(team) == attackers() ? "ATAQUE" : "DEFESA"; }
    std::string_view on_side(int team) const { return side(team) == attackers() ? "no ATAQUE" : "na DEFESA"; }
    int alive_on(int team) const;
    std::vector<BotSoldier*> own_bots() const;  // the bots that this machine plays, the dead included

    // --- the round -----------------------------------------------------------------------------------------
    const BombView* bomb_view() const override { return &view_; }
    const BombView& round() const { return view_; }
    const BombPlan& plan() const { return *map->bomb_plan(); }
    const std::vector<Vec3>& _side_spawns(int team) const;
    void start_round();
    void _end_round(int winning, std::string_view reason);
    void end_match_bomb(int winning);

    // --- the charge ----------------------------------------------------------------------------------------
    Fighter* carrier() const;
    bool can_plant(const Fighter& who) const;
    bool can_defuse(const Fighter& who) const;
    void plant_bomb(Fighter& planter, Vec3 place);
    void defuse_bomb(Fighter& defuser);
    void want_plant(Fighter& who, Vec3 place) override;
    void want_defuse(Fighter& who) override;
    std::string action_hint() const;

    // --- money and the shop --------------------------------------------------------------------------------
    struct Purse {  // money and kit of a bot
        int money = BOMB_START_MONEY;
        bool kit = false;
    };
    Purse& purse(const Fighter& bot) { return purses_[bot.id()]; }
    std::array<int, 2> loss_streak{};  // rounds lost in a row, by team
    static int kill_reward(std::string_view weapon_name);
    void _add_money(int amount) { money = std::clamp(money + amount, 0, MAX_MONEY); }

    bool near_own_base() const override;
    bool can_deploy() const override { return false; }  // nobody comes back inside a round
    void deploy_player() override { ShopScreen::current().close(); }
    bool buy_weapon(std::string_view id) override;
    bool buy_armor() override;
    bool buy_kit() override;
    bool has_kit() const override { return view_.has_kit; }
    bool buy_flashlight() override;
    bool buy_grenade(std::string_view kind) override;
    int armor_price() const override { return VEST_PRICE; }
    int ammo_price() const override { return AMMO_MAG_PRICE; }
    int optic_price(std::string_view id) const override { return bomb_optic_price(id); }
    int mag_price() const override { return BOMB_MAG_PRICE; }
    bool can_buy_optic(std::string_view id) const override;
    bool can_buy_mag() const override;
    bool can_buy_quick_mag() const override;
    bool buy_quick_mag() override;
    std::string ammo_weapon_id() const override;
    bool can_buy_ammo() const override;
    bool buy_ammo() override;

    // --- guns on the ground --------------------------------------------------------------------------------
    void want_loot(Fighter& who, WorldItem& item) override;
    void remove_loot(WorldItem& item);
    bool lets_go(Fighter& who, const LootItem& item) override;
    // Gives it to the player; returns what there was no room for.
    LootItem net_apply_item(const LootItem& item);

    // --- the mode, as others ask it ------------------------------------------------------------------------
    std::string_view mode_id() const override { return "bomba"; }
    std::string_view title() const override { return "BOMBA"; }
    std::string intro_line() const override;
    std::string_view zone_name() const override;
    Vec3 zone_pos() const override;
    Vec3 zone_pos_for(const Fighter& bot) const override;
    bool is_in_zone(Vec3 point) const override { return !map->site_at(point).empty(); }
    ObjectiveSpot get_objective_spot(const Fighter& bot) override { return tactics_.get_objective_spot(bot); }
    bool bot_sneak(const Fighter& bot) const override { return tactics_.bot_sneak(bot); }
    bool can_spectate(const Fighter& who) const override;
    void net_rejoined(const Record& snapshot) override;

    void frame(float dt) override;

protected:
    void prepare() override;
    void obey(ModeEvents& events) override;
    std::string loading_info() const override;
    void add_to_world() override;
    Vec3 start_place() override;
    Sequence ready_ground() override;
    void add_screens(Layer& screen, Hud& hud) override;
    void spawn_bots() override { _spawn_bots(); }
    void start_match() override;
    void play(float dt) override;
    std::vector<LootItem> drops_of(Fighter& who) override;
    void _feed_kill(const Kill& kill) override;
    void judge(const Kill& kill) override;
    void player_died(const Kill&) override { _my_death(); }

private:
    void _spawn_bots();
    void run_clock(float dt);
    void decide();

    // --- bomb_rounds.cpp -----------------------------------------------------------------------------------
    std::vector<BombRound::Place> send_to_spawns(bool halftime);
    void send_bot(BotSoldier& bot, Vec3 place, bool halftime);
    void take_round(const BombRound& round);
    void _round_begin_local(Vec3 own_spawn, bool halftime);
    float _face_yaw(Vec3 from) const;
    void _go_live();
    bool is_late(int round, std::string_view phase) const;  // the match is already further than that
    void take_phase(const BombPhase& phase);
    void take_bomb_clock(const BombClock& clock);
    void _check_elimination();
    void _round_end_local(const BombRoundEnd& end);
    void _after_round();
    void join_running(const BombView& now);
    void _wait_next_round();

    // --- bomb_charge.cpp -----------------------------------------------------------------------------------
    void _place_start_bomb();
    void pick_up_bomb();
    void keep_carried();
    void _drop_bomb(Vec3 place);
    Vec3 in_reach(Vec3 place) const;
    void _explode();
    void take_event(const BombEvent& event);
    void lies(const BombEvent& event);
    void is_carried(const BombEvent& event);
    void is_planted(const BombEvent& event);
    void is_defused(const BombEvent& event);
    void explodes(const BombEvent& event);

    // --- bomb_hold.cpp -------------------------------------------------------------------------------------
    void hold_step(float dt);
    void finish_hold();
    void stop_hold();

    // --- bomb_money.cpp ------------------------------------------------------------------------------------
    std::array<int, 2> settle_round(int winning, std::string_view reason);
    void pay(Object* who, int amount);  // does nothing for fighters of other machines
    void _note_kill_ammo(const Fighter& victim);
    void _kill_ammo_tick();

    // --- bomb_shop.cpp -------------------------------------------------------------------------------------
    void buy_for_player();  // where there is no shop's screen
    void send_bots_shopping();
    void _bot_buy(BotSoldier& bot, bool team_is_poor);
    std::string_view bot_gun(const BotSoldier& bot, int has);

    // --- bomb_kills.cpp ------------------------------------------------------------------------------------
    void _my_death();
    void _player_pickup_tick();
    void _bot_pickups();
    void _clear_drops();

    BombView view_;
    std::string layout_;
    std::map<std::pair<Ref<Fighter>, std::string>, int>
        let_go_;  // in this round, by players on other machines
    BombTactics tactics_;
    RoundPlays plays_;
    ChargeLook charge_;
    std::map<uint64_t, Purse> purses_;  // by the bot's id
    bool _planted_this_round = false;
    Vec3 _round_spawn = kNowhere;  // where the player began this round
    struct KillAmmo {
        Vec3 pos;
        std::string ammo;  // kind of ammunition, as the backpack names it
        int n;
    };
    std::vector<KillAmmo> _kill_ammo;  // the oldest first
};

}  // namespace game
