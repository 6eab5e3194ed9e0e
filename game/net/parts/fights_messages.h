#pragma once
// Shots, grenades, hits and deaths. The shooter's machine decides what is hit; the victim's machine applies it.
#include "game/core/loot_names.h"
#include "game/net/parts/world_data.h"
#include "game/net/sent_damage.h"
#include "game/net/sent_item.h"

namespace game {

// --- what is seen of a shot --------------------------------------------------------------------------------
struct HumanShot {
    static constexpr Message message =
        Message{"_human_shot", Sender::anyone, Delivery::unreliable, 3}.at_most(20);
    std::vector<Vec3> ends;  // where the first bullets end
    void fields(Fields& f) { f(ends, 3, kFarthest); }
};

struct BotShots {  // of the host's bots since the last states
    static constexpr Message message{"_bot_shots", Sender::host, Delivery::unreliable, 3};
    static constexpr size_t MOST = 80;
    std::vector<int> bots;
    std::vector<Vec3> ends;
    void fields(Fields& f) {
        f(bots, MOST, 0, 255);
        f(ends, MOST, kFarthest);
        if (bots.size() != ends.size()) f.refuse();
    }
};

struct GrenadeThrown {
    static constexpr Message message = Message{"_grenade", Sender::anyone}.at_most(3);
    int thrower = 0;
    std::string kind;
    Vec3 from{0}, velocity{0};  // a rocket's velocity is its direction
    float cook = 0;             // [s]
    void fields(Fields& f) {
        f(thrower, INT32_MIN, INT32_MAX);
        f(kind, 16);
        f(from, kFarthest);
        f(velocity, 200);
        f(cook, 10);
    }
};

// --- hits --------------------------------------------------------------------------------------------------
struct HitPerson {  // sent to the machine of the person who was hit
    static constexpr Message message = Message{"_hit", Sender::anyone}.at_most(40).for_one();
    float amount = 0;
    int attacker = 0;
    SentDamage damage;
    Vec3 from{0};  // where the attacker stood
    void fields(Fields& f) {
        f(amount, 1e5);
        if (amount < 0) f.refuse();
        f(attacker, INT32_MIN, INT32_MAX);
        f(damage);
        f(from, kFarthest);
    }
};

struct HitBot {
    static constexpr Message message = Message{"_hit_bot", Sender::client}.at_most(40);
    int bot = 0;
    float amount = 0;
    int attacker = 0;
    SentDamage damage;
    void fields(Fields& f) {
        f(bot, 0, 255);
        f(amount, 1e5);
        if (amount < 0) f.refuse();
        f(attacker, INT32_MIN, INT32_MAX);
        f(damage);
    }
};

// To the shooter's machine:
struct ArmorBroke {
    static constexpr Message message{"_armor_broke", Sender::host};
    void fields(Fields&) {}
};
struct ArmorBrokePeer {
    static constexpr Message message = Message{"_armor_broke_peer", Sender::anyone}.at_most(5).for_one();
    void fields(Fields&) {}
};
struct EnemyDowned {
    static constexpr Message message = Message{"_enemy_downed", Sender::anyone}.at_most(5).for_one();
    void fields(Fields&) {}
};

// --- deaths ------------------------------------------------------------------------------------------------
struct Killed {
    static constexpr Message message{"_kill", Sender::host};
    int killer = 0, victim = 0;
    bool headshot = false;
    std::string weapon;
    int alive = 0;  // fighters that are left, where it matters
    bool comes_back = false;
    void fields(Fields& f) {
        f(killer, INT32_MIN, INT32_MAX);
        f(victim, INT32_MIN, INT32_MAX);
        f(headshot);
        f(weapon, 60);
        f(alive, 0, 200);
        f(comes_back);
    }
};

struct DeathReport {  // of the sender's own player
    static constexpr Message message = Message{"_death", Sender::client}.at_most(1);
    int killer = 0;
    bool headshot = false;
    std::string weapon{};
    std::vector<SentItem> drops{};
    bool comes_back = false;
    void fields(Fields& f) {
        f(killer, INT32_MIN, INT32_MAX);
        f(headshot);
        f(weapon, 60);
        f(drops, MAX_DROPS);
        f(comes_back);
    }
};

}  // namespace game
