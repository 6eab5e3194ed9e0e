// The lobby as people use it: two of them on one machine, over real connections.
#include "game/menu/lobby.h"

#include <thread>

#include "engine/scene/window.h"
#include "game/core/input_setup.h"
#include "game/core/settings.h"
#include "game/distribution/build_settings.h"
#include "game/net/net_game.h"
#include "game/net/room_code.h"
#include "game/shared/mode.h"
#include "tests/engine/net/bad_line.h"
#include "tests/support/pad.h"
#include "tests/support/temp_folder.h"
#include "tests/support/web_server.h"

namespace game {
namespace {

// The scene of a match is an Object and a Mode at once. Making itself current on entry is what
// lets a test find it through Mode::current() and end the match by setting its state.
struct Match : Object, Mode {
    void enter() override { make_current(); }
};

// One player with a whole Game of its own, so that several can live in one process. Code that adds
// objects or asks for Mode::current() first selects the game with Game::Use, which holds until the
// end of its block.
struct Person {
    Game game;
    Net* net = nullptr;
    const int port;

    // The settings, input and net objects go into the root before open() builds the lobby. The
    // "menu" scene is a bare Control, and the lobby is put into it afterwards.
    explicit Person(int port) : port(port) {
        Game::Use use(game);
        game.root().add<GameSettings>();
        game.root().add<GameInputSounds>();
        net = &game.root().add<Net>();
        game.root().add<NetGame>();
        // Both matches are the same class here, so a test tells them apart by scene_name().
        for (const char* scene : {"tdm", "br"}) game.register_scene(scene, [] { return make<Match>(); });
        game.register_scene("menu", [] { return make<Control>(); });
        open();
    }
    // A step is run between change_scene() and game.scene(), so that the lobby goes into the new
    // scene. Calling this again gives the person a fresh lobby.
    void open() {
        game.change_scene("menu");
        game.run(kStep);
        Game::Use use(game);
        game.scene()->add<LobbyMenu>(port);
        game.run(kStep);
    }
    LobbyMenu& lobby() { return *game.scene()->find<LobbyMenu>(); }
    // Looks through the scene and then the root, and returns the first visible T whose text
    // contains the given part, or null. A part is enough, so "ENTRAR" also fits a button reading
    // "ENTRAR:  SERVIDOR".
    template <class T = Button>
    T* shown(std::string_view text) {
        for (Object* top : {game.scene(), &game.root()})
            for (T* it : top->find_all<T>())
                if (it->text().find(text) != std::string::npos && it->visible_on_screen()) return it;
        return nullptr;
    }
    // Goes the way of a real mouse: the pointer moves to the middle of the button, then the button
    // goes down and up there. A failed ASSERT leaves this method, not the test that called it.
    void press(std::string_view text) {
        Button* button = shown(text);
        ASSERT_TRUE(button) << text;
        const Vec2 at = button->screen_rect().center();
        Input& input = game.state<Input>();
        input.push(InputEvent::of_motion(at, {1, 1}));
        for (bool pressed : {true, false}) input.push(InputEvent::of_button(mouse::left, pressed, at));
        game.run(3 * kStep);
    }
    void copy(std::string text) { game.state<Window>().copy_text(std::move(text)); }
    std::string status() { return lobby().status(); }
    // The button to create a room is on screen while the player can still choose between hosting
    // and joining. It is gone while connecting and inside a room, so this tells whether the lobby
    // is back at its start.
    bool chooses() { return shown("CRIAR SALA"); }
};

// Turns each game in the list by one step and then asks the condition, so at least one turn passes
// before success. Sleeping 4 ms a round lets real time pass for the connections: 15,000 rounds
// make at least 60 seconds. A person left out of the list stands still meanwhile and answers
// nobody.
template <class Holds>
bool until(std::vector<Person*> all, Holds holds) {
    for (int i = 0; i < 15'000; ++i) {  // a minute
        for (Person* it : all) it->game.turn(kStep);
        if (holds()) return true;
        std::this_thread::sleep_for(std::chrono::milliseconds(4));
    }
    return false;
}

// Host and guests of one test share this port. The folder is a member of the fixture and so
// outlives the Person objects, which are locals of the tests.
struct Lobby : testing::Test {
    TempFolder folder;
    const int port = free_port();
};

TEST_F(Lobby, ACodeBringsAFriendIntoTheRoomAndTheMatch) {
    Person rui(port), ana(port);
    rui.press("BATTLE ROYALE");
    rui.press("SENHOR DAS ARMAS");
    rui.press("CRIAR SALA");
    EXPECT_EQ(rui.status(), "Sala criada. Quando todos entrarem, clique em INICIAR PARTIDA.");
    EXPECT_TRUE(rui.shown<Label>("SALA: SENHOR DAS ARMAS"));
    EXPECT_TRUE(rui.shown<DropDown>("7"));

    // The space and the line break around the code have to be dropped on pasting, as text copied
    // from a chat often brings them.
    ana.copy(" " + room_code("127.0.0.1") + "\n");
    ana.press("COLAR");
    ana.press("ENTRAR");
    ASSERT_TRUE(until({&rui, &ana}, [&] { return ana.shown<Label>("(2/20)"); }));
    EXPECT_EQ(ana.status(), "Conectado! Esperando o host iniciar a partida...");
    EXPECT_FALSE(ana.shown("INICIAR PARTIDA"));
    EXPECT_TRUE(rui.shown<Label>("* Jogador (host)\n- Jogador 2"));

    rui.press("INICIAR PARTIDA");
    EXPECT_TRUE(until({&rui, &ana}, [&] { return ana.game.scene_name() == "tdm"; }));
    // The scene name would not show which mode was chosen, since SENHOR DAS ARMAS is played in
    // "tdm" too. The mode and the seven bots of the host's drop-down must have travelled to the
    // guest.
    EXPECT_EQ(ana.net->match_settings.mode, "gungame");
    EXPECT_EQ(ana.net->match_settings.bots, 7);
}

// One reads that the match has to end first, and is in the room as soon as it has.
TEST_F(Lobby, WhoComesLateGetsInOnceTheMatchIsOver) {
    Person rui(port), ana(port);
    rui.press("CRIAR SALA");
    rui.press("INICIAR PARTIDA");
    ana.copy(room_code("127.0.0.1"));
    ana.press("COLAR");
    ana.press("ENTRAR");
    const char* wait = "A partida ja comecou. Espere ela acabar.";
    // Both have to hold in the same turn: she is back at the choice and still reads why she was
    // refused.
    ASSERT_TRUE(until({&rui, &ana}, [&] { return ana.chooses() && ana.status() == wait; }));
    for (int i = 0; i < 400; ++i) {  // she may do something else meanwhile
        // The condition holds at once, so each call turns both games one time and returns before
        // the sleep: 400 steps in which the waiting must not take the choice away.
        until({&rui, &ana}, [] { return true; });
        EXPECT_TRUE(ana.chooses());
    }
    {
        // Mode::current() depends on the game in use, so the host's game is selected before its
        // match is ended. The block closes before until() turns the guest's game as well.
        Game::Use use(rui.game);
        Mode::current().state = Mode::State::ENDED;
    }
    // Nothing is pressed in between: the lobby has to try the room again by itself.
    ASSERT_TRUE(until({&rui, &ana}, [&] { return ana.shown<Label>("(2/20)"); }));
    EXPECT_EQ(ana.status(), "Conectado! Esperando o host iniciar a partida...");
    {
        Game::Use use(rui.game);
        rui.net->rematch();
    }
    EXPECT_TRUE(until({&rui, &ana}, [&] { return ana.net->match_settings.teams.size() == 2; }));
}

TEST_F(Lobby, AGamepadOpensARoomAndLeavesIt) {
    // Declared before the Person, so that it outlives the game whose Input points to it.
    Pad pad;
    Person rui(port);
    Input& input = rui.game.state<Input>();
    input.device = &pad;
    // Serves buttons and axes alike, hence the auto code. Above a strength of 0.5 the event counts
    // as pressed, so a tap is a strength of 1 followed by 0.
    auto send = [&](InputEvent::Kind kind, auto code, float strength) {
        InputEvent it;
        it.kind = kind, it.code = int(code), it.strength = strength, it.pressed = strength > 0.5f;
        input.push(it);
    };
    auto tap = [&](PadButton button) {
        for (float strength : {1.0f, 0.0f}) send(InputEvent::Kind::pad_button, button, strength);
        rui.game.run(3 * kStep);
    };
    const Vec2 goal = rui.shown("CRIAR SALA")->screen_rect().center();
    // The direction is worked out anew each step, with the stick tilted by 0.6, until the pointer
    // is within 10 of the goal. That distance also keeps normalise() from getting a zero vector.
    // After 300 steps the loop gives up, and the checks below fail instead of the test hanging.
    for (int i = 0; i < 300 && glm::distance(input.pointer(), goal) > 10; ++i) {
        const Vec2 stick = normalise(goal - input.pointer()) * 0.6f;
        send(InputEvent::Kind::pad_axis, PadAxis::left_x, stick.x);
        send(InputEvent::Kind::pad_axis, PadAxis::left_y, stick.y);
        rui.game.run(kStep);
    }
    // A stick left tilted would carry the pointer on during the steps of the tap and off the
    // button.
    for (PadAxis axis : {PadAxis::left_x, PadAxis::left_y}) send(InputEvent::Kind::pad_axis, axis, 0);
    tap(PadButton::a);
    EXPECT_EQ(rui.status(), "Sala criada. Quando todos entrarem, clique em INICIAR PARTIDA.");
    EXPECT_TRUE(rui.net->is_host());
    tap(PadButton::b);
    EXPECT_FALSE(rui.game.scene()->find<LobbyMenu>());
    EXPECT_FALSE(rui.net->is_online());
    input.device = nullptr;
}

TEST_F(Lobby, SaysWhatWentWrongAndOffersTheChoiceAgain) {
    Person rui(port), ana(port), eva(port);
    const struct {
        const char *typed, *said;
    } wrong[] = {{"", "Digite o codigo da sala."},
                 {"BX4K-9QT", "Codigo invalido. Confira com o host."},
                 {"localhost", "Codigo invalido. Confira com o host."}};
    for (const auto& it : wrong) {
        ana.copy(it.typed);
        ana.press("COLAR");
        ana.press("ENTRAR");
        EXPECT_EQ(ana.status(), it.said);
        EXPECT_TRUE(ana.chooses());
    }
    rui.press("CRIAR SALA");
    // The first room already holds this port, so the second cannot be opened on it.
    eva.press("CRIAR SALA");
    EXPECT_EQ(eva.status(),
              "Nao foi possivel criar a partida (porta " + std::to_string(port) + " ocupada?).");
    EXPECT_TRUE(eva.chooses());

    ana.copy("127.0.0.1");
    ana.press("COLAR");
    ana.press("ENTRAR");
    // Nobody but the guest has had a turn since the click, so she must still be connecting.
    EXPECT_EQ(ana.status(), "Conectando a 127.0.0.1...");
    EXPECT_FALSE(ana.chooses());
    ASSERT_TRUE(until({&rui, &ana}, [&] { return ana.shown<Label>("(2/20)"); }));
    rui.press("Voltar");
    EXPECT_FALSE(rui.net->is_online());
    ASSERT_TRUE(until({&rui, &ana}, [&] { return ana.chooses(); }));
    EXPECT_EQ(ana.status(), "A conexao com o servidor caiu.");
}

// A player reads what a host refuses; when no host or no list of servers answers, the lobby waits some seconds.
TEST_F(Lobby, WhoIsNotLetInMayTryAnotherRoom) {
    WebServer web;
    // The list is set up before the first Person, because a lobby starts asking for it as soon as
    // it opens. BuildSettings is shared by the games in this process and is cleared again at the
    // end.
    web.pages()["/servidores.json"] = {.fault = WebServer::Fault::silent};
    BuildSettings::get().server_list = web.address();
    Person ana(port);
    EXPECT_TRUE(ana.shown<Label>("Procurando servidores..."));
    // The last guest gets another free port on which nobody hosts. She therefore has to run into
    // the time limit, while the other guest gets a refusal from the host.
    Person rui(port), eva(free_port());
    rui.press("CRIAR SALA");
    rui.press("INICIAR PARTIDA");
    for (Person* it : {&ana, &eva}) {
        it->copy("127.0.0.1");
        it->press("COLAR");
        it->press("ENTRAR");
    }
    EXPECT_TRUE(until({&rui, &ana, &eva}, [&] { return ana.chooses(); }));
    EXPECT_EQ(ana.status(), "A partida ja comecou. Espere ela acabar.");
    ASSERT_TRUE(until({&rui, &ana, &eva}, [&] { return eva.chooses(); }));
    EXPECT_EQ(eva.status(), "Nao foi possivel conectar.");
    EXPECT_FALSE(eva.net->is_online());
    EXPECT_TRUE(until({&ana}, [&] { return ana.shown<Label>("Nenhum servidor oficial no ar agora."); }));
    BuildSettings::get().server_list.clear();
}

TEST_F(Lobby, OfficialServersAreJoinedFromTheirList) {
    WebServer web;
    const std::string here = R"("endereco": "127.0.0.1", "porta": )" + std::to_string(port);
    // One good entry among broken ones: an object without an address, a bare number, and a port of
    // 70000 where 65535 is the highest. The good name holds spaces and a line break that have to
    // be tidied for its button.
    std::string many = R"({"nome": "sem endereco"}, 7, {"endereco": "a", "porta": 70000}, {)" + here +
                       R"(, "nome": "São  \n Paulo"})";
    // The many further entries make the list longer than the lobby shows, so the count below
    // proves the cut at kMostListed. Having neither a name nor a known mode, they are titled
    // SERVIDOR.
    for (int i = 0; i < 200; ++i) many += R"(, {"endereco": "a.b", "modo": "zona"})";
    web.pages()["/servidores.json"] = {.body = R"({"servidores": [)" + many + "]}"};
    BuildSettings::get().server_list = web.address();

    Person ana(port);
    ASSERT_TRUE(until({&ana}, [&] { return ana.shown("ENTRAR:  "); }));
    EXPECT_EQ(ana.lobby().find<ScrollArea>()->find_all<Button>().size(), kMostListed);
    EXPECT_TRUE(ana.shown("ENTRAR:  SERVIDOR"));
    Person server(port);
    // The server's own lobby is taken away first, since a dedicated server runs without a player
    // at its screen.
    server.game.no_scene();
    {
        Game::Use use(server.game);
        ASSERT_EQ(server.net->start_dedicated("tdm", port), 0);
    }
    ana.press("ENTRAR:  SÃO");
    ASSERT_TRUE(
        until({&server, &ana}, [&] { return ana.shown<Label>("MATA-MATA  -  a partida comeca em "); }));
    EXPECT_EQ(ana.status(), "");
    EXPECT_FALSE(ana.shown<Label>("(host)"));
    ana.game.state<Input>().push(InputEvent::of_key(key::escape, true));  // as a pad's B
    ana.game.run(3 * kStep);
    EXPECT_FALSE(ana.game.scene()->find<LobbyMenu>());
    // Closing the lobby must also end the connection, which shows when the server's list of
    // players runs empty.
    EXPECT_TRUE(until({&server, &ana}, [&] { return server.net->players.empty(); }));

    // A page that is not JSON counts as a list without servers. The lobby is opened anew to make
    // it ask again.
    web.pages()["/servidores.json"].body = "<html>not yet</html>";
    ana.open();
    EXPECT_TRUE(until({&ana}, [&] { return ana.shown<Label>("Nenhum servidor oficial no ar agora."); }));
    BuildSettings::get().server_list.clear();
}

// A title comes from the name if there is one, else from the mode, and without either it is BATTLE
// ROYALE. A missing port becomes Net::PORT, spaces around an address go, and capitals work for
// letters with accents.
TEST(ServerList, GivesEachServerATitle) {
    const std::vector<ListedServer> list = read_server_list(
        R"({"servidores": [{"endereco": " a.b "}, {"endereco": "c", "modo": "tdm", "porta": 9}, {"endereco": "d", "nome": "Trovão"}]})");
    ASSERT_EQ(list.size(), 3u);
    EXPECT_EQ(list[0].address, "a.b");
    EXPECT_EQ(list[0].port, Net::PORT);
    EXPECT_EQ(list[0].title, "BATTLE ROYALE");
    EXPECT_EQ(list[1].port, 9);
    EXPECT_EQ(list[1].title, "MATA-MATA");
    EXPECT_EQ(list[2].title, "TROVÃO");
}

}  // namespace
}  // namespace game
