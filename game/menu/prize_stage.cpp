/*
 * Puts the rewards of the season pass on a turntable. place_prize_stage() sets light and camera;
 * show_prize() hands the stage a key, the files to read and a callback, and that callback builds
 * the model through put_prize(). The callback refers to the stage and the reward without copying
 * them, so both must still exist when it runs.
 */
#include "game/menu/prize_stage.h"

#include <algorithm>

#include "engine/scene/drawable.h"
#include "game/core/career/battle_pass.h"
#include "game/menu/painted_vehicle.h"
#include "game/menu/prize.h"
#include "game/player/body/skins.h"

namespace game {
namespace {

// Long guns fill the width, short ones don't grow too tall.
constexpr float kGunWide = 1.8f, kGunHigh = 0.85f;
constexpr float kSoldier = 1.42f, kFeet = 1.72f;
constexpr float kCar = 2.1f, kCarTilt = -0.14f, kMedal = 0.95f;

// A coin that reads from both sides.
std::unique_ptr<Placed> _medalha() {
    auto medal = make<Placed>();
    auto& coin = medal->add<MeshObject>(make_mesh(cylinder_surface(0.7f, 0.7f, 0.12f, 40)));
    coin.change().material = make_material({0.95f, 0.72f, 0.28f}, 0.4f, 0.55f);
    coin.set_rotation({kPi / 2, 0, 0});
    for (float side : {1.0f, -1.0f}) {
        auto& text = medal->add<WorldText>();
        text.text = "XP";
        text.bold = true, text.two_sided = false;
        text.font_size = 160, text.pixel_size = 0.006f;
        text.color = {0.3f, 0.17f, 0.03f};
        // The coin's faces lie at 0.06, half its thickness, so 0.07 keeps the letters just clear
        // of them. Each text shows from one side only, hence the half turn for the one at the
        // back.
        text.set_position({0, 0, 0.07f * side});
        text.set_yaw(side > 0 ? 0 : kPi);
    }
    return medal;
}

void put_prize(Turntable& stage, Placed& pivot, const PassReward& reward, const std::string& gun) {
    if (reward.kind == "roupa") {
        pivot.set_scale(kSoldier);
        // The pivot's scale multiplies the offset again: 1.72 / 1.42 is about 1.21, and 1.21 *
        // 1.42 brings the feet back to 1.72 below the pivot.
        put_soldier(pivot, Skins::player_skin(), reward.id, kFeet / kSoldier);
    } else if (reward.kind == "carro") {
        pivot.set_position({0, 0.15f, 0});
        fit(pivot.add(vehicle_model("carro", reward.id)), kCar);
        stage.tilt = kCarTilt;
    } else if (reward.kind == "xp") {
        pivot.set_position({0, 0.3f, 0});
        fit(pivot.add(_medalha()), kMedal);
    } else {
        pivot.set_position({0, 0.15f, 0});
        const Vec3 sides = center(put_gun(pivot, gun, reward.id));
        // The smaller scale wins. A gun 1.2 long and 0.3 high gets min(1.5, 2.83) = 1.5, a pistol
        // of 0.3 by 0.2 gets min(6, 4.25) = 4.25.
        pivot.set_scale(std::min(kGunWide / std::max({sides.x, sides.y, sides.z, 0.01f}),
                                 kGunHigh / std::max(sides.y, 0.01f)));
    }
}

}  // namespace

void place_prize_stage(Turntable& stage) {
    stage.prize_light();
    stage.look(28, {0, 0.1f, -4.2f}, Vec3(0), 0.08f);
}

void show_prize(Turntable& stage, int tier, const PassReward& reward, std::string gun) {
    // Only a gun's skin depends on the gun; for other kinds it would make keys differ for the same
    // thing.
    if (reward.kind != "arma") gun.clear();
    const std::string key =
        std::to_string(tier) + '|' + std::string(reward.kind) + '|' + std::string(reward.id) + '|' + gun;
    std::vector<std::string> files;
    // The coin is built from code and has no file to read.
    if (reward.kind != "xp") files = prize_files(reward.kind, gun);
    stage.show(key, std::move(files),
               [&stage, &reward, gun](Placed& pivot) { put_prize(stage, pivot, reward, gun); });
}

}  // namespace game
