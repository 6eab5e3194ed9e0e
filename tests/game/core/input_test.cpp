/*
 * Feeds made-up events to the input layer and checks what comes out of it: binds, key names in
 * prompts, the pointer, clicks and rumble. An event is pushed into the current Input, one frame
 * runs, and the result is read back through GameInputSounds, Accents or Input itself. Prompts
 * depend on which device was last in use, so the order of the sends within a test matters.
 */
#include "engine/scene/window.h"
#include "game/core/accents.h"
#include "game/core/input_setup.h"
#include "game/core/settings.h"
#include "tests/game/core/core_test.h"
#include "tests/support/own_process.h"

namespace game {
namespace {

// Keeps the middle strength of the last rumble, so a value still at 0 shows that nothing reached
// the device.
struct Pad : Input::Device {
    std::string pad_name() override { return "pad"; }
    void rumble(float, float strong, float) override { rumbled = strong; }
    float rumbled = 0;
};

class InputTest : public CoreTest {
protected:
    // CoreTest has already made the game when this runs. Input gets a plain pointer to a member of
    // this fixture.
    InputTest() {
        game->root().add<GameInputSounds>();
        Input::of_current().device = &pad;
    }
    // The pad dies before CoreTest's destructor ends the game, so the pointer has to be cleared
    // here.
    ~InputTest() override {
        if (game) Input::of_current().device = nullptr;
    }
    // Runs a whole turn after the push, so checks that follow see the event handled.
    void send(InputEvent event) {
        Input::of_current().push(std::move(event));
        frame();
    }
    InputEvent pad_event(InputEvent::Kind kind, int code, float strength) {
        InputEvent event;
        event.kind = kind;
        event.code = code;
        event.strength = strength;
        // Derived from the strength: a button passes true as 1 and false as 0, and an axis at -1
        // counts as pressed too.
        event.pressed = strength != 0;
        return event;
    }
    void button(PadButton b, bool pressed) {
        send(pad_event(InputEvent::Kind::pad_button, static_cast<int>(b), pressed));
    }
    void axis(PadAxis a, float strength) {
        send(pad_event(InputEvent::Kind::pad_axis, static_cast<int>(a), strength));
    }
    static Binding key_bind(Key key) { return {Binding::Kind::key, key, 1}; }
    static Binding mouse_bind(int button) { return {Binding::Kind::mouse, button, 1}; }

    Pad pad;
};

// Copies what it is offered, so a test can count clicks and wheel turns that it did not send
// itself.
struct Listener : Object {
    bool early_input(const InputEvent& event) override {
        events.push_back(event);
        return false;
    }
    int count(auto matches) { return static_cast<int>(std::count_if(events.begin(), events.end(), matches)); }
    std::vector<InputEvent> events;
};

// The second bind of an action outlives the change: crouch keeps control and ping keeps the middle
// mouse button.
TEST_F(InputTest, RebindingReplacesTheFirstKey) {
    using Binds = std::vector<Binding>;
    GameInputSounds::set_bind("crouch", key_bind('X'));
    EXPECT_EQ(GameInputSounds::binds_of("crouch"), (Binds{key_bind('X'), key_bind(key::control)}));
    GameInputSounds::set_bind("ping", key_bind('P'));
    EXPECT_EQ(GameInputSounds::binds_of("ping"), (Binds{key_bind('P'), mouse_bind(mouse::middle)}));
    // The answer names the action that already has the key; R belongs to reloading.
    EXPECT_EQ(GameInputSounds::set_bind("interact", key_bind('R')), "Recarregar");
    EXPECT_EQ(GameInputSounds::set_bind("interact", key_bind('K')), "");

    send(InputEvent::of_key('K', true));
    EXPECT_TRUE(Input::of_current().pressed("interact"));
    // K has to be up before F is tried, or interact would still be held by it.
    send(InputEvent::of_key('K', false));
    send(InputEvent::of_key('F', true));
    EXPECT_FALSE(Input::of_current().pressed("interact"));
    button(PadButton::right_shoulder, true);  // the gamepad's stay
    EXPECT_TRUE(Input::of_current().pressed("interact"));

    GameInputSounds::reset_binds();
    EXPECT_EQ(GameInputSounds::binds_of("crouch"), (Binds{key_bind('C'), key_bind(key::control)}));
}

TEST_F(InputTest, BrokenBindsFallBack) {
    Record binds;
    // A number where a list belongs counts as no bind at all, so jump keeps its default key.
    binds["jump"] = 7;
    // This is a list, but neither entry is a usable bind, so the name becomes a question mark.
    binds["prone"] = List{Value("k"), Value(Record())};
    GameSettings::set_value("binds", binds);
    EXPECT_EQ(GameInputSounds::key_of("jump"), "ESPAÇO");
    EXPECT_EQ(GameInputSounds::key_of("prone"), "?");
}

TEST_F(InputTest, FingersReadTheWordsOfTheirButtons) {
    // At 1 the prompts name the buttons on the screen in place of keys.
    set_variable("PLAXEN_TOQUE", "1");
    EXPECT_EQ(Accents::fix("[F] Abrir porta, [ESPACO] SALTAR"), "[PEGAR] Abrir porta, [PULAR] SALTAR");
    // The words around the key change with it: "a tecla" turns into "o botão", so article and noun
    // still agree.
    EXPECT_EQ(Accents::fix("Cure com a tecla {5|heal}, {4|grenade} de novo"),
              "Cure com o botão CURA, GRANADA de novo");
    // Prone and plate have touch buttons; the two leans have none, so their hint cannot be
    // followed.
    EXPECT_TRUE(Accents::can_be_done("{Z|prone}, {X|plate}"));
    EXPECT_FALSE(Accents::can_be_done("Segure {Q|lean_left} ou {E|lean_right}"));
    EXPECT_EQ(Accents::fix("[{SHIFT|sprint}] SEGURAR"), "[JOYSTICK] SEGURAR");
    // A gamepad in use goes before touch, even with the variable still set.
    button(PadButton::y, true);
    EXPECT_EQ(Accents::fix("[F] Abrir porta"), "[RB] Abrir porta");
    set_variable("PLAXEN_TOQUE", "");
    send(InputEvent::of_key('W', true));
    EXPECT_TRUE(Accents::can_be_done("Segure {Q|lean_left}"));
}

// The prompts change sides with the last device used, but small movements must not make them
// flicker.
TEST_F(InputTest, PromptsFollowTheHands) {
    EXPECT_EQ(Accents::fix("[F] Abrir porta"), "[F] Abrir porta");
    button(PadButton::y, true);
    EXPECT_TRUE(GameInputSounds::pad_active());
    EXPECT_EQ(Accents::fix("[F] Abrir porta"), "[RB] Abrir porta");
    // key_of falls back to the keyboard's Z here, so its answer does not tell whether the pad can
    // do the action; can_be_done does.
    EXPECT_EQ(GameInputSounds::key_of("prone"), "Z");  // a gamepad has none
    EXPECT_FALSE(Accents::can_be_done("Deitado ({Z|prone})"));
    EXPECT_TRUE(Accents::can_be_done("Tecla {4|grenade}, {botao direito|ads}"));
    // One pixel each way is too little to take the prompts from the pad; the 20 pixels below are
    // enough.
    send(InputEvent::of_motion({100, 100}, {1, 1}));
    EXPECT_TRUE(GameInputSounds::pad_active());
    send(InputEvent::of_motion({120, 100}, {20, 0}));
    EXPECT_FALSE(GameInputSounds::pad_active());
    // A stick resting at 0.2 must not win the prompts back from the mouse.
    axis(PadAxis::left_x, 0.2f);
    EXPECT_FALSE(GameInputSounds::pad_active());
}

TEST_F(InputTest, AGamepadDrivesThePointerInMenus) {
    Listener& listener = game->root().add<Listener>();
    send(InputEvent::of_motion({100, 100}, {0, 0}));
    // 0.15 lies in the dead zone, so the pointer stays where the motion put it.
    axis(PadAxis::left_x, 0.15f);
    EXPECT_EQ(Input::of_current().pointer(), Vec2(100, 100));
    axis(PadAxis::left_x, 0.5f);
    for (int i = 0; i < 60; ++i) frame();
    // Half a deflection squared is 0.25, and 225 is a quarter of the 900 a full one covers in 60
    // frames. That is 3.75 a frame, so the 8 leaves room for two frames more or less, such as the
    // one axis() runs.
    EXPECT_NEAR(Input::of_current().pointer().x, 100 + 225, 8);  // the square of the deflection

    button(PadButton::a, true);
    button(PadButton::a, false);
    frame();
    // One press and one release of the left button, both made from the pad's A.
    EXPECT_EQ(listener.count([](auto& e) { return e.is_button(mouse::left); }), 2);
    EXPECT_TRUE(GameInputSounds::pad_active()) << "its own click counted as the mouse's";

    axis(PadAxis::right_y, -1);
    for (int i = 0; i < 60; ++i) frame();
    // Counts presses alone, as releases would double the number. Nine to twelve in some 60 frames
    // is a notch every five to seven.
    int turns = listener.count([](auto& e) { return e.is_button(mouse::wheel_up) && e.pressed; });
    EXPECT_GE(turns, 9);
    EXPECT_LE(turns, 12);
}

TEST_F(InputTest, NoClickStaysBehindWhenAMenuCloses) {
    button(PadButton::a, true);
    EXPECT_TRUE(Input::of_current().pressed("fire"));
    // A is still down when the pointer is captured. The click made from it has to be let go by the
    // game itself, or the weapon would go on firing.
    Input::of_current().set_pointer(Input::Pointer::captured);
    frame();
    frame();
    EXPECT_FALSE(Input::of_current().pressed("fire"));
    button(PadButton::a, false);
    button(PadButton::a, true);  // a jump
    frame();
    EXPECT_FALSE(Input::of_current().pressed("fire"));
}

TEST_F(InputTest, RumblesOnlyInTheHand) {
    // No pad event has come yet, so the call must not reach the device.
    GameInputSounds::vibrate(0.1f, 0.5f, 0.2f);
    EXPECT_EQ(pad.rumbled, 0);
    button(PadButton::a, true);
    GameInputSounds::vibrate(0.1f, 0.5f, 0.2f);
    EXPECT_EQ(pad.rumbled, 0.5f);
}

TEST_F(InputTest, RestoresAccents) {
    struct Case {
        const char *text, *shown;
    };
    // Capitals follow the word, and odd mixtures like nAO stay. "Faca" is an order before a number
    // but a knife before "(3)", so the text after it decides. Digits and underscores end a word,
    // and a bracket without its end is left alone.
    for (const Case& c : {
             Case{"nao Nao NAO nAO", "não Não NÃO nAO"},
             Case{"Ja JA ja MES", "Já JA já MÊS"},
             Case{"Faca 8 abates no Battle Royale", "Faça 8 abates no Battle Royale"},
             Case{"MISSAO COMPLETA: Faca 8 abates", "MISSÃO COMPLETA: Faça 8 abates"},
             Case{"Faca (3) pelas costas: a estocada (botao direito) mata na hora.",
                  "Faca (3) pelas costas: a estocada (botão direito) mata na hora."},
             Case{"nivel2 nivel_nivel", "nível2 nível_nível"},
             Case{"[C] ou [ESPACO] Abrir o paraquedas de novo", "[C] ou [ESPAÇO] Abrir o paraquedas de novo"},
             Case{"[nada] [F", "[nada] [F"},
             Case{"A zona esta em %s! Nitidez", "A zona está em %s! Nitidez"},
             Case{"O veículo já vê você.", "O veículo já vê você."},
             Case{"", ""},
             Case{"já não", "já não"},
         }) {
        EXPECT_EQ(Accents::fix(c.text), c.shown);
        EXPECT_EQ(Accents::fix(c.text), c.shown) << "from the cache";
    }
}

// The text names default keys, and both must be replaced in one pass: one after the other would
// turn F into R and then back into F.
TEST_F(InputTest, ExchangedKeysKeepTheirHints) {
    GameInputSounds::set_bind("interact", key_bind('R'));
    GameInputSounds::set_bind("reload", key_bind('F'));
    EXPECT_EQ(Accents::fix("[F] Abrir, [R] Recarregar"), "[R] Abrir, [F] Recarregar");
}

// Single letters may run together as WASD, but a longer name gets a space on both sides to stay
// readable.
TEST_F(InputTest, KeysInARowStandApartOnceTheyHaveNames) {
    const char* row = "{W|move_forward}{A|move_left}{S|move_back}{D|move_right} - mover";
    EXPECT_EQ(Accents::fix(row), "WASD - mover");
    GameInputSounds::set_bind("move_left", key_bind(key::left));
    EXPECT_EQ(Accents::fix(row), "W " + GameInputSounds::key_of("move_left") + " SD - mover");
}

// The text is mended before the name goes in; the other way round, the [F] in the name would be
// taken for a key.
TEST_F(InputTest, NamesOfPlayersStayAsTyped) {
    EXPECT_EQ(Accents::fill("%s nao ficou aqui", "Joao Leao [F]"), "Joao Leao [F] não ficou aqui");
}

}  // namespace
}  // namespace game
