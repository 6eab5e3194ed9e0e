/*
 * Gives tests a game whose "menu" scene is the real MainMenu, while the match scenes are empty
 * objects. The constructor adds settings, input and net to the root before it opens the menu.
 * Input is pushed into a queue, so each helper runs some steps before it returns.
 */
#pragma once
// The main menu without a display, used with the mouse.
#include "game/core/input_setup.h"
#include "game/core/settings.h"
#include "game/menu/menu.h"
#include "game/net/net.h"
#include "tests/game/core/core_test.h"

namespace game {

class MenuTest : public CoreTest {
protected:
    MenuTest() {
        game->root().add<GameSettings>();
        game->root().add<GameInputSounds>();
        game->root().add<Net>();
        game->register_scene("menu", [] { return make<MainMenu>(); });
        for (const char* scene : {"tdm", "training"})
            game->register_scene(scene, [] { return make<Object>(); });
        open();
    }
    // Builds a new menu, so references to controls of the old one must not be used afterwards.
    void open() {
        game->change_scene("menu");
        game->run(0.1);
    }
    MainMenu& menu() { return dynamic_cast<MainMenu&>(*game->scene()); }
    void point(const Control& control) {
        game->state<Input>().push(InputEvent::of_motion(control.screen_rect().center(), {1, 1}));
        game->run(2 * kStep);
    }
    // Moves the pointer there first, since some buttons appear under the pointer.
    void click(const Control& control) {
        point(control);
        for (bool pressed : {true, false})
            game->state<Input>().push(
                InputEvent::of_button(mouse::left, pressed, control.screen_rect().center()));
        game->run(2 * kStep);
    }
    template <class T = Button>
    T* shown(std::string_view text) {
        for (Object* top : {game->scene(), &game->root()})
            for (T* it : top->find_all<T>())
                if (it->text().find(text) != std::string::npos && it->visible_on_screen()) return it;
        return nullptr;
    }
};

}  // namespace game
