#pragma once
// Deathmatch: everybody against everybody until one has 50 kills or the time is up. Weapons are free and chosen
// once; the choice comes back after each death. With MatchOptions::gun_game the same match climbs the ladder of
// gun_game.h instead.
#include "game/match/arena_mode.h"
#include "game/match/deathmatch/ammo_boxes.h"
#include "game/match/deathmatch/gun_game.h"
#include "game/match/deathmatch/saved_loadout.h"
#include "game/shared/kits.h"

namespace game {

class TdmMode : public ArenaMode, public Kits {
public:
    static constexpr int KILLS_TO_WIN = 50;
    static constexpr float TIME_LIMIT = 900, TDM_RESPAWN = 3, OBJECTIVE_TIME = 18;  // [s]
    static constexpr int FREE_MONEY = 1'000'000;                                    // enough for every price
    static constexpr int GROZA_STREAK = 5;  // kills in one life that earn the Groza for the next

    bool gun_game = false;
    float time_left = TIME_LIMIT;
    Ref<Fighter> champion;

    // --- scores --------------------------------------------------------------------------------------------
    Fighter* leader();
    int score_of(const Fighter& who);
    int score_max() const { return gun_game ? GunGame::STEPS : KILLS_TO_WIN; }
    const DuelView* duel_view() const override { return &view_; }

    // --- the mode, as others ask it ------------------------------------------------------------------------
    std::string_view mode_id() const override { return "tdm"; }
    std::string_view title() const override { return gun_game ? "SENHOR DAS ARMAS" : "MATA-MATA"; }
    std::string intro_line() const override;
    std::string_view zone_name() const override { return "Vila"; }
    Vec3 zone_pos() const override;  // the place to which bots roam
    ObjectiveSpot get_objective_spot(const Fighter& bot) override;

    // --- the free shop -------------------------------------------------------------------------------------
    bool near_own_base() const override;
    bool groza_available() const override;
    bool buy_weapon(std::string_view id) override;
    bool buy_armor() override { return false; }
    bool buy_ammo() override { return false; }  // ammunition lies on the ground instead
    bool buy_grenade(std::string_view kind) override;
    bool buy_optic(std::string_view id) override;
    bool buy_mag() override;
    void deploy_player() override;

    // Guns are free here: what players on other machines drop is gone.
    void drop_item(Fighter& who, const LootItem& item, Vec3 place) override;
    void report_death(Fighter& victim, const Death& death) override;
    std::optional<Remedies> remedies(Fighter&) override { return Remedies{}; }  // wounds close by themselves

    bool leftover_input(const InputEvent& event) override;

protected:
    void prepare() override;
    void obey(ModeEvents& events) override;
    std::string loading_info() const override;
    Vec3 start_place() override;
    void add_to_world() override;
    void add_screens(Layer& screen, Hud& hud) override;
    Sequence draw_map() override;
    Sequence ready_ground() override;
    void spawn_bots() override;
    void start_match() override;
    void play(float dt) override;
    void take_clock(const MatchClock& clock) override;
    void judge(const Kill& kill) override;
    void player_died(const Kill& kill) override;
    void note_player_kill() override;
    void respawn_bot(BotSoldier& bot) override;

private:
    // --- tdm_spawns.cpp ------------------------------------------------------------------------------------
    std::vector<Vec3> enemies_of(int team) const;  // those that are alive
    Vec3 spawn_point(int team);
    float spawn_yaw(const Fighter& who);
    Vec3 _random_spot();
    void clear_spawns();
    Vec3 _clear_spawn_near(Vec3 point) const;  // kNowhere: there is no room near it
    bool _spawn_is_clear(Vec3 ground) const;

    static Vec3 behind(const Fighter& fallen);
    void choose_weapons();  // opens the shop at the start and after a death
    void _try_auto_deploy();
    void take_level(const GunGameLevel& level);
    void move_objective(float dt);
    void _end_ffa(Fighter* who, std::string_view why);
    void end_match_net(Fighter* who);
    std::string climbed(std::string_view name, const Fighter* who);  // the text for the end of gun game
    void fill_view();

    GunGame ladder_;
    AmmoBoxes boxes_;
    SavedLoadout loadout_;
    DuelView view_;
    size_t zone_index_ = 0;
    float objective_t_ = 0;  // [s] since the objective moved
    bool auto_deploy_ = false;
    int kill_run_ = 0;  // the player's kills in this life
    bool groza_ready_ = false, groza_life_ = false;

    // The guns of this life, with the rounds that were in them as the player exchanged them. The shop is free and
    // always near: a gun that came back full would be quicker than any reload, and nobody would need the boxes of
    // rounds.
    std::map<std::string, int, std::less<>> had_;
};

}  // namespace game
