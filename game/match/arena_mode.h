#pragma once
// What modes in arenas share: money and the rules of their shop, and bots that come back some time after their
// death. Each player's money and purchases exist only on that player's machine.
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
    bool leftover_input(const InputEvent& event) override;  // the key that opens the shop

protected:
    static std::string_view _random_bot_weapon(Rng& rng);

    // To be called in each step offline and on the host: bots that have been dead for so many seconds come back. A
    // new host begins to count anew.
    void bring_back_bots(float dt, float after);
    virtual void respawn_bot(BotSoldier&) {}

    GroundItems items_;  // dropped weapons and their like

private:
    struct Fallen {
        Ref<BotSoldier> who;
        float left;  // [s] until it comes back
    };
    std::vector<Fallen> fallen_;
};

}  // namespace game
