#pragma once
// What modes in arenas share: money and the rules of their shop, and bots that come back some time after their
// death. Money and purchases exist only on the machine of the one who plays.
#include "game/loot/ground_items.h"
#include "game/match/game_mode.h"
#include "game/shared/shop.h"

namespace game {

class ArenaMode : public GameMode, public Shop {
public:
    bool buy_weapon(std::string_view id) override;
    bool buy_armor() override;
    bool buy_grenade(std::string_view kind) override;
    bool buy_optic(std::string_view id) override;
    bool buy_mag() override;
    bool buy_ammo() override;
    int optic_price(std::string_view id) const override;
    int accessory_slot() const override;
    bool can_buy_optic(std::string_view id) const override;
    bool can_buy_mag() const override;
    bool can_deploy() const override;

    void enter() override;
    bool leftover_input(const InputEvent& event) override;  // the shop's key

protected:
    static std::string_view _random_bot_weapon(Rng& rng);

    // Each step, by who decides: bots that have been dead for so many seconds come back. A new host begins to
    // count anew.
    void bring_back_bots(float dt, float after);
    virtual void respawn_bot(BotSoldier&) {}

    GroundItems items_;  // what was dropped

private:
    struct Fallen {
        Ref<BotSoldier> who;
        float left;  // [s]
    };
    std::vector<Fallen> fallen_;
};

}  // namespace game
