// Players who are shot, burn, heal and die as honest machines have it, on lines and machines of all kinds: the host must
// never count one as dead who is alive.
#include <deque>

#include "engine/base/clock.h"
#include "engine/base/rng.h"
#include "game/core/tables/weapon_data.h"
#include "game/net/endurance.h"
#include "game/weapons/combat.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

using P = PlayerRules;
constexpr int kAna = 5;
constexpr Vec3 kMiddle{0, 0.01f, 0}, kFarOut{60, 0.01f, 0};

struct Playing : Object, Mode {
    void enter() override { make_current(), state = State::PLAYING; }
};

struct HonestLives : PlayerTest {
    struct News {
        double due;  // [s]
        std::function<void()> act;
    };
    using Line = std::deque<News>;
    Line to_her, to_host, states;
    Rng rng;
    Playing& mode = game.root().add<Playing>();
    Endurance host;
    Kits::Remedies found;
    double now = 0, stalls_until = 0, delay = 0, varies = 0, loss = 0;  // [s], of them the last a share
    // `unheard`: the news of her death is on its way.
    bool seen_alive = true, seen_down = false, unheard = false;
    double seen_dead = -9;
    int wrong = 0;

    HonestLives() { Clock::replace(1000, 1000), place(); }
    ~HonestLives() override { Clock::restore(); }

    bool happens(double every) { return rng.real() * every < 1.0 / 60; }  // in this turn; [s]
    double arrives() { return std::max(now, stalls_until) + delay + varies * rng.real(); }
    void post(Line& line, std::function<void()> act) {  // reliable, and in order
        double due = arrives();
        while (rng.real() < loss) due += 2 * delay + 0.1;
        line.push_back({line.empty() ? due : std::max(due, line.back().due), std::move(act)});
    }
    void deliver(Line& line) {
        std::ranges::stable_sort(line, {}, &News::due);
        while (!line.empty() && line.front().due <= now) {
            const auto act = std::move(line.front().act);
            line.pop_front();
            act();
        }
    }
    static int& of(Kits::Remedies& all, std::string_view id) {
        return id == "bandage"  ? all.pills
               : id == "medkit" ? all.medkits
               : id == "plate"  ? all.plates
                                : all.syringes;
    }

    void is_hit(const WeaponDef& gun) {
        Damage damage = damage_of(gun);
        damage.force_zone = rng.real() < 0.15 ? Zone::cabeca : Zone::peito;
        const float amount = damage.dmg->peito;
        host.hit(kAna, Combat::split_damage(amount, damage.force_zone, damage, 0, 100).total, -1);
        post(to_her,
             [this, amount, damage] { player->take_damage(amount, player->feet() + kUp, nullptr, damage); });
    }
    void finds(const std::string& id) {  // what has no room in the backpack is laid down again
        ++of(found, id);
        post(to_her, [this, id] {
            const int has = player->weapon->inv.count(id);
            if (player->alive && has < Inventory::info(id).max)
                return player->weapon->inv.set_count(id, has + 1);
            post(to_host, [this, id] { --of(found, id); });
        });
    }
    void heals() {
        if (player->downed) return player->use_syringe();
        if (player->is_healing()) return;
        if (player->armor >= P::MAX_ARMOR || !player->start_heal("plate"))
            if (!player->start_heal(player->health < 40 ? "medkit" : "bandage"))
                player->start_heal("bandage");
    }
    void tells() {
        if (rng.real() < loss) return;
        states.push_back({arrives(), [this, at = player->feet(), flags = net_flags(*player)] {
                              const bool lives = flags & NF_ALIVE;
                              if (!lives || now - seen_dead > 1.5) seen_alive = lives;
                              seen_down = flags & NF_DOWN;
                              wrong +=
                                  !host.can_be(kAna, at, flags, found) && (lives ? player->alive : unheard);
                          }});
    }
    void dies() {
        for (const char* id : {"bandage", "medkit", "plate", "seringa"})
            for (; player->weapon->inv.remove(id, 1);) post(to_host, [this, id] { --of(found, id); });
        unheard = true;
        post(to_host, [this] { host.has_died(kAna), seen_alive = unheard = false, seen_dead = now; });
    }
    void begins(bool royale) {
        delay = rng.real(0.02, 0.25), varies = rng.real(0, 0.2), loss = rng.real(0, 0.12);
        player->respawn_at(kMiddle);
        player->armor = 0;
        if (!royale) return player->give_spawn_shield();
        player->set_plates(P::START_PLATES);
        found.plates += P::START_PLATES;
    }

    void play(bool royale, int lives) {
        mode.health_regen = mode.bot_habits.shield = !royale;
        const char* const things[] = {"bandage", "bandage", "bandage", "plate", "medkit", "seringa"};
        const WeaponDef* gun = nullptr;
        Damage fire;
        fire.name = "Fogo", fire.storm = true;
        float circle = 1000, burns = 0;                       // [m], hit points a second
        double speed = 1, owed = 0, next_shot = 0, died = 0;  // of her machine; [s]
        int step = 0;
        begins(royale);
        for (int turn = 0; lives > 0; ++turn) {
            now += 1.0 / 60, Clock::advance(1.0 / 60);
            deliver(to_her), deliver(to_host), deliver(states);
            if (turn % 15 == 0) host.sees_fire({.center = kMiddle, .radius = circle}, burns);
            if (happens(8)) gun = rng.real() < 0.5 ? nullptr : &WeaponData::DEFS.begin()[rng.u32() % 6];
            if (gun && now > next_shot && seen_alive && !seen_down)
                next_shot = now + rng.real(1, 5) * 60 / gun->rpm, is_hit(*gun);
            if (royale && happens(3)) finds(things[rng.u32() % std::size(things)]);
            if (royale && happens(20)) circle = rng.real() < 0.35 ? 30 : 1000, burns = float(rng.real(2, 24));
            if (happens(40)) stalls_until = now + rng.real(0.3, 4);
            if (happens(20)) speed = rng.real() < 0.5 ? 1 : rng.real(0.25, 1);

            for (owed += speed; owed >= 1; owed -= 1, ++step) {
                const bool lived = player->alive;
                if (royale && lived && step % 240 == 0)
                    player->teleport_to(rng.real() < 0.6 ? kFarOut : kMiddle);
                if (lived && step % 20 == 0) heals();
                if (royale && step % 60 == 0 && glm::length(flat(player->feet())) > circle)
                    player->take_damage(burns, player->feet(), nullptr, fire);
                game.run(kStep);
                if (step % 3 == 0) tells();
            }
            if (player->alive)
                died = 0;
            else if (died == 0)
                died = now, --lives, dies();
            else if (now - died > (royale ? 12 : 3))
                begins(royale);
        }
        EXPECT_EQ(wrong, 0);
    }
};

TEST_F(HonestLives, InBattleRoyaleAreBelieved) { play(true, 200); }
TEST_F(HonestLives, InDeathmatchAreBelieved) { play(false, 200); }

}  // namespace
}  // namespace game
