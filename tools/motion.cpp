// motion SCENE [--input FILE] [--rate FRAMES] [--after SECONDS] [--size WxH]
// Plays timed input into a scene without a display and writes what the player's eyes do, one line a frame:
// for plots of how a movement feels, and which actions are held down. Other rates than 60 show what the steps
// between frames hide; the size matters to fingers on the screen.
#include <cstdio>
#include <iostream>

#include "engine/base/prof.h"
#include "engine/ui/controls.h"
#include "game/player/player.h"
#include "game/shared/fighter.h"
#include "game/start/start.h"
#include "tools/call.h"
#include "tools/gallery/gallery.h"
#include "tools/script.h"

using namespace engine;

static std::string held_actions() {
    const Input& input = Input::of_current();
    std::string all;
    for (const std::string& action : input.actions())
        if (input.pressed(action)) all += (all.empty() ? "" : "+") + action;
    return all;
}

int main(int count, char** words) {
    Game game;
    Game::Use use(game);
    gallery::register_all(game);
    game::register_scenes(game);
    tools::Script script;
    double rate = 60, after = 0.5;
    IVec2 window{1280, 720};
    std::string input;
    const bool understood =
        count > 1 &&
        tools::read_words({words + 2, words + count},
                          {{"--rate", &rate}, {"--after", &after}, {"--size", &window}, {"--input", &input}});
    auto names = game.scenes();
    if (!understood || std::ranges::find(names, words[1]) == names.end())
        return std::cerr << "motion SCENE [--input FILE] [--rate FRAMES] [--after SECONDS] [--size WxH]\n", 2;
    if (const std::string wrong = input.empty() ? "" : script.read(input); !wrong.empty())
        return std::cerr << wrong << '\n', 1;
    tools::begin(tools::own_folder("motion"));
    game::start_services(game);
    Controls::of_current().window = Vec2(window);
    game.change_scene(words[1]);

    std::puts(
        "time,x,y,z,speed,rise,eye_x,eye_y,eye_z,pitch,yaw,roll,fov,on_floor,state,held,"
        "car_height,car_pitch,car_yaw,car_roll");
    std::vector<std::string> pictures;
    Prof::on = true;
    for (int64_t frame = 0; !script.done() || double(frame) < after * rate; ++frame) {
        double time = double(frame) / rate;
        script.frame(game, time, pictures);
        game.finish_jobs();  // or ways would come when they like, and nothing twice
        game.turn(1 / rate);
        auto* player = dynamic_cast<game::Player*>(game::Fighter::local());
        if (!player) continue;
        Vec3 at = player->drawn_position(), eye = player->camera->world_position();
        Vec3 turned = to_euler(player->camera->world().basis);
        std::printf("%.4f,%.4f,%.4f,%.4f,%.4f,%.4f,%.4f,%.4f,%.4f,%.4f,%.4f,%.4f,%.2f,%d,%s,%s", time, at.x,
                    at.y, at.z, glm::length(flat(player->velocity)), player->velocity.y, eye.x, eye.y, eye.z,
                    turned.x, turned.y, turned.z, player->camera->fov, player->is_on_floor(),
                    std::string(player->get_state_name()).c_str(), held_actions().c_str());
        if (player->vehicle) {
            const Transform car = player->vehicle->drawn();
            const Vec3 leans = to_euler(car.basis);
            std::printf(",%.4f,%.4f,%.4f,%.4f", car.origin.y, leans.x, leans.y, leans.z);
        }
        std::puts("");
    }
    const double steps = double(std::max<int64_t>(game.step_number(), 1));
    for (const auto& [key, spent] : Prof::take())
        std::fprintf(stderr, "%-16s %.1f us a step, %.3f %% of 1/60 s\n", key.c_str(), double(spent) / steps,
                     double(spent) / steps / 166.67);
}
