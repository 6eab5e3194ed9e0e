#include "game/net/parts/wild_part.h"

#include "game/battle_royale/ball.h"
#include "game/net/parts/wild_messages.h"
#include "game/shared/world_items.h"
#include "game/wildlife/bear.h"

namespace game {
namespace {

// States between two of a ball or bear that does not move, so that machines that come late hear of it too.
constexpr int kRarely = 20;

template <class T>
T* numbered(const std::vector<T*>& all, int number) {
    return size_t(number) < all.size() ? all[size_t(number)] : nullptr;
}

}  // namespace

void WildPart::enter() {
    take<BallSnap>([](const BallSnap& it, int) {
        if (Ball* ball = numbered(Ball::all(), it.ball)) ball->net_target(it.pos, it.rotation);
    });
    take<BearSnap>([this](const BearSnap& it, int) {
        if (Bear* bear = numbered(Bear::all(), it.bear))
            repeat([&] {
                bear->follow({it.pos, it.yaw, it.health, it.awake, it.swipes, match.roll.node_of(it.killer)});
            });
    });
    take<BearHoard>([](const BearHoard& it, int) {
        if (Things::current().find<ChestBody>(it.chest.id)) return;
        if (ChestBody* chest = WorldItems::current().spawn_chest(*Game::current().scene(), it.chest.record))
            Things::current().add(*chest, it.chest.id);
    });
    take<HitBear>([this](const HitBear& it, int from) {
        Bear* bear = numbered(Bear::all(), it.bear);
        BotSoldier* who = match.roll.human(from);
        if (!bear || !who) return;
        const std::optional<Damage> damage =
            match.referee.weigh(from, it.damage, it.amount, {bear->world_position()});
        if (!damage) return;
        bear->take_damage(it.amount, *bear->get_aim_point(), who, *damage);
    });
}

void WildPart::match_loads() {
    told_hoards_.clear();
    rests_.clear();
}

void WildPart::hit(const Bear& bear, float amount, Zone zone, const Damage& damage) {
    const auto& all = Bear::all();
    send(HitBear{int(std::ranges::find(all, &bear) - all.begin()), amount, SentDamage(damage, zone)});
}

void WildPart::send_states(int64_t number) {
    if (!is_host()) return;
    send_balls(number);
    send_bears(number);
}

void WildPart::send_balls(int64_t number) {
    const auto& all = Ball::all();
    rests_.resize(all.size());
    for (size_t i = 0; i < all.size(); ++i) {
        rests_[i] = all[i]->at_rest() ? rests_[i] + 1 : 0;
        if (rests_[i] <= AT_REST || number % kRarely == 0)
            send(BallSnap{int(i), all[i]->world_position(),
                          glm::quat_cast(orthonormalised(all[i]->world().basis))});
    }
}

void WildPart::send_bears(int64_t number) {
    const auto& all = Bear::all();
    for (size_t i = 0; i < all.size(); ++i) {
        const Bear& bear = *all[i];
        const bool news = !bear.alive && told_hoards_.insert(int(i)).second;
        if (auto* chest = dynamic_cast<const ChestBody*>(bear.hoard.get()); news && chest)
            send(BearHoard{{chest->net_id, chest->record()}});
        if (!bear.awake && !news && number % kRarely != 0) continue;
        const BearState it = bear.state();
        send(BearSnap{int(i), it.pos, it.yaw, it.health, it.awake, uint8_t(it.swipes),
                      match.roll.code_of(it.killer)});
    }
}

}  // namespace game
