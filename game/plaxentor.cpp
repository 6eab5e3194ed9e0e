// The game.
#include <iostream>
#include <thread>

#include "engine/app/app.h"
#include "engine/app/desktop.h"
#include "engine/files/file_tree.h"
#include "game/shared/user_data.h"
#include "game/start/start.h"

using namespace engine;

#ifdef _WIN32
// Laptops with two graphics chips play on the strong one.
extern "C" {
// Graphics drivers look for these two exports by name in the executable, so the spelling and the C
// linkage have to stay.
__declspec(dllexport) unsigned long NvOptimusEnablement = 1;
__declspec(dllexport) int AmdPowerXpressRequestHighPerformance = 1;
}
#endif

// After an update the game before this one may still be closing.
static bool claim_data() {
    // Twenty tries with 100 ms after each failed one: it gives up after about two seconds.
    for (int left = 20; left > 0; --left, std::this_thread::sleep_for(std::chrono::milliseconds(100)))
        if (UserFiles::claim()) return true;
    return false;
}

static bool data_can_be_written() {
    constexpr std::string_view kProbe = "teste_escrita";
    // Both steps must succeed; if the write fails, there is nothing to remove and the second is
    // skipped.
    return UserFiles::write_text(kProbe, kProbe) && UserFiles::remove(kProbe);
}

int main(int count, char** words) {
    Game game;
    // The first word is the program's own path, so the arguments begin after it.
    game::begin(game, {words + 1, words + count});
    // A server leaves here, before the App and the message windows that need a screen.
    if (Machine::has_argument("servidor")) return game::serve(game);
    tell_of_crashes(UserFiles::full_path(game::LOGS));
    // An empty shader folder is taken as the sign that the game's files are missing. This has to
    // be found out before the App is made.
    if (Files::list("shaders").empty()) {
        tell_person(
            "Os arquivos do jogo não estão ao lado do programa.\n\nSe você abriu o jogo de dentro do arquivo "
            "zip, "
            "extraia a pasta inteira e abra o jogo que está nela.");
        return 1;
    }

    App app(game, {.preparing = "PREPARANDO"});
    // A screen without a usable display points to the graphics driver, and a window can still say
    // so. The next test is then left with machines that have no screen, where the console is told
    // instead.
    if (!app.has_display() && app.has_screen()) {
        tell_person(
            "A placa de vídeo deste computador não oferece OpenGL 4.3, e sem ele o jogo não "
            "abre.\n\nAtualize o "
            "driver da placa de vídeo e tente de novo.");
        return 1;
    }
    if (!app.has_display()) {
        std::cerr << "There is no display here. Without one these work:\n"
                     "  ./run --servidor=br            a server (br or tdm)\n"
                     "  ./test                         all tests\n"
                     "  cmake --build build --target snapshot && build/bin/snapshot SCENE OUT.png\n"
                     "                                 a picture of any scene, with scripted input\n";
        return 1;
    }
    // Neither failure stops the game. The claim is tried only in a folder that can be written to,
    // so the person gets one message, not two.
    if (!data_can_be_written()) {
        tell_person(
            "Não é possível gravar na pasta em que o jogo guarda a sua carreira e as suas configurações:\n" +
            UserFiles::folder() +
            "\n\nO que você fizer não será salvo. Confira se há espaço no disco e se você tem permissão para "
            "gravar nela.");
    } else if (!claim_data()) {
        // Set before the services start, so that they can already read it.
        game::another_game_keeps_data = true;
        tell_person("O PLAXENTOR já está aberto em outra janela.\n\nO que você fizer nesta não será salvo.");
    }
    game::start_services(game);
    game.change_scene("atualizador");
    return app.run();
}
