// The cameras that only battle royale asks for, over a deathmatch.
#include "game/shared/cameras.h"

#include <cstdlib>

#include "game/cameras/intro_cam.h"
#include "game/cameras/victory_cam.h"
#include "game/match/deathmatch/tdm_mode.h"
#include "game/player/player.h"
#include "game/shared/match_menu.h"
#include "game/shared/shop.h"
#include "game/shared/vehicle.h"
#include "game/weapons/weapon.h"
#include "tools/gallery/gallery.h"
#include "tools/gallery/proving_ground.h"

namespace {

using namespace game;

// Calls once when the player has been in play for a second.
class InPlay : public Object {
public:
    explicit InPlay(std::function<void(Player&)> then) : then_(std::move(then)) {}
    void frame(float dt) override {
        auto* player = dynamic_cast<Player*>(Fighter::local());
        if (!player || Mode::current().state != Mode::State::PLAYING || (time_ += dt) < 1) return;
        then_(*player);
        free();
    }

private:
    std::function<void(Player&)> then_;
    float time_ = 0;
};

}  // namespace

GALLERY("winner", "The winner is shown from all sides, then the end screen opens") {
    root.add<TdmMode>();
    root.add<InPlay>([](Player& player) {
        Shop::current().deploy_player();
        player.weapon->give_weapon("scar");
        Cameras::current().show_victory([] { MatchMenu::current().open_end("CAMPEÃO!", "Fim"); });
    });
}

GALLERY("intro", "The wide turn over the map, which ends in the player's eyes") {
    root.add<TdmMode>();
    root.add<InPlay>([](Player& player) {
        Shop::current().deploy_player();
        player.sky_state = SkyState::PLANE;
        Cameras::current().show_intro();
    });
}

GALLERY("champion",
        "Who wins at the wheel stands beside it: HOW=carro, jetski, nada (swimming) or voa (falling)") {
    gallery::add_proving_ground(root);
    const char* how = std::getenv("HOW");
    const std::string way = how ? how : "carro";
    const Vec2 at = way == "carro"    ? Vec2(3, 34)
                    : way == "jetski" ? Vec2(-121, 24)
                    : way == "nada"   ? Vec2(-128, 5)
                                      : Vec2(14, 20);
    auto made = make<Player>();
    made->set_position({at.x, way == "voa" ? 60 : gallery::ground_height(at.x, at.y) + 0.2f, at.y});
    Player& player = root.add(std::move(made));
    after(root, 0.5f, [&player, way] {
        if (way == "voa") player.drop_from_sky();
        for (VehicleBody* it : VehicleBody::all())
            if (it->kind == way && !player.vehicle) player.enter_vehicle(*it);
    });
    after(root, 1.5f, [&root, &player] { root.add<VictoryCam>(player, [] {}); });
}
