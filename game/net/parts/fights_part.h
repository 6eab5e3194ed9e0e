#pragma once
// Shots, grenades, hits and deaths between the machines.
#include "game/net/parts/fights_messages.h"
#include "game/net/parts/net_part.h"
#include "game/shared/events.h"

namespace game {

class FightsPart : public NetPart {
public:
    using NetPart::NetPart;
    void enter() override;
    void match_loads() override;
    void send_states(int64_t number) override;
    // A replica was hit here: the machine that plays it applies the damage.
    void pass_on(const Replica& victim, Vec3 feet, float amount, Zone zone, Object* attacker,
                 const Damage& damage);

private:
    void tell_shot(const Shot& shot);
    void tell_of_hit(const Hurt& hit, bool downed);
    void take_grenade(const GrenadeThrown& it, int from);
    void take_hit(const HitPerson& it, int from);
    void take_bot_hit(const HitBot& it, int from);
    void take_kill(const Killed& it);
    // The host only believes a client about that client's own player.
    static bool may_name(int from, int code) { return from == kHost || code == 0 || code == from; }
    std::optional<Damage> weigh(int from, const Fighter& victim, int code, float amount,
                                const SentDamage& sent);
    void count(const Replica& victim, float amount, Zone zone, int by, const Damage& damage);

    BotShots shots_;  // since the last states
};

}  // namespace game
