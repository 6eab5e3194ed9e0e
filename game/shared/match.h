#pragma once
// The running match as everybody else sees it. Without a mode, HUD or connection every question has a neutral
// answer and every call does nothing, so nobody asks first whether there is one.
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/tree/game.h"
#include "game/shared/air.h"
#include "game/shared/fighter.h"

namespace game {

struct KillFeedEntry {
    float time = 0;       // of the match
    std::string message;  // either this
    Color mcolor;
    std::string killer, victim, weapon;  // or a kill; no killer: empty
    Color kcolor, vcolor;
    bool headshot = false;
};

struct ObjectiveSpot {
    Vec3 pos = kNowhere;
    bool crouch = false;
};

class ModeHooks {
public:
    virtual ~ModeHooks() = default;
    enum class Phase : uint8_t { LOADING, PLAYING, ENDED };
    Phase phase = Phase::PLAYING;
    float match_time = 0;
    std::vector<Ref<Fighter>> combatants;
    std::vector<KillFeedEntry> kill_feed;

    virtual std::string_view mode_id() const { return ""; }       // "br", "tdm", "zona", "bomba"
    virtual std::string_view loading_text() const { return ""; }  // what it prepares now
    virtual bool has_loading_screen() const { return false; }     // one of its own, still there
    virtual bool exists() const { return true; }
    virtual void on_kill(Object* /*killer*/, Fighter& /*victim*/, bool /*headshot*/,
                         std::string_view /*weapon*/) {}
    virtual float damage_scale() const { return 1; }
    virtual bool health_regen() const { return true; }
    virtual float regen_extra_delay() const { return 0; }
    virtual bool bullet_drop() const { return false; }
    virtual bool sniper_bomb() const { return false; }  // a sniper's hits count as in bomb rounds
    virtual bool wall_climb() const { return false; }
    virtual bool freeze_bots() const { return false; }
    virtual float quiet_speed() const { return 0; }
    virtual Vec3 zone_pos() const { return kNowhere; }
    virtual std::string zone_name() const { return {}; }
    virtual int zone_owner() const { return -1; }  // the team that holds it
    virtual bool is_in_zone(Vec3) const { return false; }
    virtual ObjectiveSpot get_objective_spot(const Fighter&) const { return {}; }
    virtual bool has_clamp_to_map() const { return false; }
    virtual Vec3 clamp_to_map(Vec3 point, float /*margin*/) const { return point; }
    virtual bool has_uav() const { return false; }
    virtual void start_uav(Fighter&) {}
    virtual void noise(Vec3, float /*radius*/ = 45) {}                  // what wildlife hears
    virtual std::string_view ground_surface(Vec3) const { return ""; }  // of the terrain; empty: ask the body
    virtual const WeatherView* weather() const { return nullptr; }
    virtual std::optional<StormView> storm() const { return {}; }
};

class HudCalls {
public:
    virtual ~HudCalls() = default;
    std::string interact_text;
    virtual void kill_mark(bool /*headshot*/, std::string_view /*weapon*/, std::string_view /*victim*/ = {},
                           float /*dist*/ = -1) {}
    virtual void pickup_flash(std::string_view /*text*/, Color) {}
    virtual void armor_break() {}
    virtual void enemy_downed() {}
    virtual void flash_blind(float /*seconds*/) {}
};

// The offline form: no peers, and every message goes nowhere.
class NetCalls {
public:
    virtual ~NetCalls() = default;
    virtual bool is_online() const { return false; }
    virtual bool is_host() const { return false; }
    virtual int my_id() const { return 1; }
    virtual bool dedicated() const { return false; }
    bool is_client() const { return is_online() && !is_host(); }
    // Does this machine decide what happens to that body? Offline always.
    virtual bool owns(const Object&) const { return true; }

    virtual int room_size() const { return 1; }          // people in the room
    virtual bool server_match() const { return false; }  // on a dedicated server
    virtual std::string_view match_mode() const {
        return "";
    }  // "br", "resurgence", "tdm", "gungame", "bomb"
    virtual bool can_rematch() const { return false; }
    virtual void rematch() {}
    virtual void leave() {}

    virtual void local_shot(const std::vector<Vec3>& /*ends*/) {}  // at most three
    virtual void grenade(Fighter& /*thrower*/, std::string_view /*kind*/, Vec3 /*from*/, Vec3 /*velocity*/,
                         float /*cook*/ = 0) {}
    virtual void tell_downed(Object* /*attacker*/) {}
    virtual void send_ping(Vec3, std::string_view /*kind*/, std::string_view /*label*/,
                           std::string_view /*author*/) {}
    virtual void want_vehicle(Object&) {}
    virtual void vehicle_exit(Object&) {}
};

class Match {
public:
    static ModeHooks& mode() { return get().mode_ ? *get().mode_ : get().no_mode_; }
    static HudCalls& hud() { return get().hud_ ? *get().hud_ : get().no_hud_; }
    static NetCalls& net() { return get().net_ ? *get().net_ : get().offline_; }
    static Fighter* player() { return get().player_.get(); }  // the local one

    // Whoever offers one of these takes it back (null) before it goes.
    static void set_mode(ModeHooks* mode) { get().mode_ = mode; }
    static void set_hud(HudCalls* hud) { get().hud_ = hud; }
    static void set_net(NetCalls* net) { get().net_ = net; }
    static void set_player(Fighter* player) { get().player_ = player; }

private:
    struct NoMode : ModeHooks {
        bool exists() const override { return false; }
    };
    static Match& get() { return Game::current().state<Match>(); }
    ModeHooks* mode_ = nullptr;
    HudCalls* hud_ = nullptr;
    NetCalls* net_ = nullptr;
    NoMode no_mode_;
    HudCalls no_hud_;
    NetCalls offline_;
    Ref<Fighter> player_;
};

}  // namespace game
