#pragma once
// The gun game: everybody climbs the same ladder of weapons. Two kills lead to the next one, and two with the
// knife, the last, win. Dying costs nothing.
#include <array>
#include <map>

#include "game/shared/bot.h"
#include "game/shared/mode_events.h"

namespace game {

class Player;

class GunGame {
public:
    static constexpr std::array<std::string_view, 20> GG_LADDER = {
        "pistola", "mark23",   "magnum", "mp5",     "kriss",   "ump45", "shotgun",
        "benelli", "m4a1",     "ak47",   "scar",    "groza",   "awm",   "barrett",
        "rambo",   "awm_ouro", "rpg",    "molotov", "granada", "faca"};
    static constexpr int STEPS = int(GG_LADDER.size());
    static constexpr int GG_KILLS = 2;          // kills with each weapon that lead to the next
    static constexpr float GG_NADE_REFILL = 2;  // [s] until the next grenade

    struct Rung {
        int lvl = 0;  // step of the ladder, from 0; 20: this fighter has won
        int n = 0;    // kills with its weapon
    };
    Rung& gg_of(const Fighter& who) { return rungs_[const_cast<Fighter*>(&who)]; }
    static std::string_view weapon_of(const Rung& rung) {
        return GG_LADDER[size_t(std::clamp(rung.lvl, 0, STEPS - 1))];
    }
    static std::string_view gg_weapon_name(std::string_view id);  // its name, as messages about kills use it
    static std::string_view _gg_bot_weapon(int lvl);
    static std::string_view _gg_optic(std::string_view id);

    // --- who decides: counts a kill; true when it has won the match ----------------------------------------
    bool _gg_kill(Object* killer, const Fighter& victim, std::string_view weapon);

    // --- every machine -------------------------------------------------------------------------------------
    bool take(const GunGameLevel& level);  // true when that fighter needs its new weapon
    void _gg_arm_bot(BotSoldier& bot);
    void _gg_equip_me(Player& me);
    void _gg_tick(Player& me, float dt);  // rounds and grenades never run out

private:
    static void _gg_refill_ammo(Player& me);
    // The grenade that this step is about: "frag", "molotov" or "".
    static std::string_view grenade_of(std::string_view id);

    std::map<Ref<Fighter>, Rung> rungs_;
    float _gg_refill = GG_NADE_REFILL;
};

}  // namespace game
