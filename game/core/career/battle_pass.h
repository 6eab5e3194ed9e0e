#pragma once
// The season pass of 100 tiers and the locker: what the player owns and wears. Everything that shows the player's
// cosmetics asks here, and gets an empty id for an item that is not owned any more.
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "game/core/career/career.h"
#include "game/core/tables/catalogue.h"

namespace game {

struct PassReward {
    std::string_view kind;  // arma, roupa, carro or xp
    std::string_view id;
    int xp = 0;
};

struct CarPaint {
    std::string_view id;
    std::string_view name;  // pages show the part before " ("
    Color color;
    float metal = 0, rough = 0.5f;
    float heat = 0;  // 1: the body glows with speed
    Color heat_color{1.0f, 0.3f, 0.05f};
    Color fire{0, 0, 0, 0};  // sparks behind the car at speed; transparent: none
    Color wake{0, 0, 0, 0};  // of the jet-ski; transparent: the plain one
};

class BattlePass {
public:
    static constexpr int TIERS = 100;
    static constexpr int XP_PER_TIER = 8000;
    static constexpr int BONUS_TIERS = 30;  // all collected: the bonus operator may be worn
    static constexpr std::string_view BONUS_SKINS[] = {"skins/swat_feminina"};
    static const std::span<const PassReward> REWARDS;  // by tier - 1
    static const Catalogue<CarPaint> CAR_PAINTS;

    // --- tiers; a reward is named by its tier - 1 ----------------------------------------------------------
    static int tier() { return tier_of(Career::get().pass.xp); }
    static int tier_xp();  // inside the tier; 0 after the last
    static std::string reward_name(const PassReward& reward);
    static bool is_claimed(int i) { return Career::get().pass.claimed.contains(i); }
    static bool can_claim(int i) { return i >= 0 && i < tier() && !is_claimed(i); }
    static std::vector<int> claimable();
    static bool claim(int i);
    static bool is_complete();
    static void add_xp(int64_t amount);  // the career's

    // --- what is owned; kind and id together name an item --------------------------------------------------
    static bool is_unlocked(std::string_view kind, std::string_view id);
    static std::vector<std::string_view> unlocked(std::string_view kind);
    static bool owns(std::string_view kind, std::string_view id);  // also true for "", the plain look
    // All items of a kind: first those of the pass by tier, then those of the ranks, each once.
    static std::vector<std::string_view> obtainable(std::string_view kind);
    struct Source {
        int rank = -1, tier = -1;  // only one of them is set; both -1: it cannot be had
    };
    static Source source_of(std::string_view kind, std::string_view id);
    static bool skin_allowed(std::string_view operator_skin);
    static std::string skin_lock_text(std::string_view operator_skin);

    // --- what is worn --------------------------------------------------------------------------------------
    static const std::string& equipped_outfit() { return Career::get().locker.outfit; }  // as stored
    static std::string skin_for(std::string_view weapon);
    static std::string gear(std::string_view kind);  // tiro, granada or faca
    static std::string_view knife();                 // the model, one of KNIVES
    static std::string equipped_car_paint() { return vehicle_paint("carro"); }
    static std::string vehicle_paint(std::string_view vehicle);  // "jetski", anything else is the car
    static const auto& weapon_skins() { return Career::get().locker.weapon_skins; }
    static void set_outfit(std::string_view id);
    static void set_weapon_skin(std::string_view weapon, std::string_view skin);  // "" takes it off
    static void set_gear(std::string_view kind, std::string_view id);
    static void set_vehicle_paint(std::string_view vehicle, std::string_view id);
    static void set_car_paint(std::string_view id) { set_vehicle_paint("carro", id); }

    // --- its two sections of the progress file -------------------------------------------------------------
    static void load_from(const ConfigFile& file, PassState& pass, Locker& locker);
    static void save_to(ConfigFile& file, const PassState& pass, const Locker& locker);

private:
    static int tier_of(int64_t xp);
    static void load_locker(const ConfigFile& file, Locker& locker);
    static void save_locker(ConfigFile& file, const Locker& locker);
};

}  // namespace game
