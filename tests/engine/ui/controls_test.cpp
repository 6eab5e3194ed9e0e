/*
 * Runs a whole game in a test fixture, feeds it made-up input events and checks the layout,
 * signals and painted output of the controls. The fixture's helpers push events into the input and
 * then run the game, so handlers have had their turn by the time a check follows. Layout tests
 * call ui.arrange() instead and read the rectangles without running a frame. Expected positions
 * count on a window of 1280 by 720 until a test sets ui.window. Small controls defined along the
 * way record what they are told, or free something in the middle of a call.
 */
#include "engine/ui/controls.h"

#include <gtest/gtest.h>

#include "engine/scene/window.h"
#include "engine/ui/font.h"

using namespace engine;

namespace {

// A control with nothing but a minimum size, so that layout results follow from plain numbers and
// not from the measures of a font.
struct Blank : Control {
    explicit Blank(Vec2 size = Vec2(0)) { min_size = size; }
};

struct UiTest : testing::Test {
    // Members are initialised in the order they stand in, so the game has to come before the
    // references taken from it.
    Game game;
    Controls& ui = game.state<Controls>();
    Input& input = game.state<Input>();
    Layer& layer = game.root().add<Layer>(1);

    void move(Vec2 to) {
        // The motion is worked out from where the pointer was before this event, so the event has
        // to be built before the game runs and the pointer moves on.
        input.push(InputEvent::of_motion(to, to - input.pointer()));
        game.run(kStep);
    }
    void press(Vec2 at, int button = mouse::left) {
        input.push(InputEvent::of_button(button, true, at));
        game.run(kStep);
    }
    void release(Vec2 at, int button = mouse::left) {
        input.push(InputEvent::of_button(button, false, at));
        game.run(kStep);
    }
    void click(const Control& on) {
        // The control may have been added a moment ago and have no place yet. Without arranging
        // first, the centre would come from an outdated rectangle.
        ui.arrange();
        Vec2 at = on.screen_rect().center();
        press(at), release(at);
    }
    // A notch is a press and release of a wheel button, and positive counts scroll down. The
    // notches are queued together before the game runs.
    void wheel(Vec2 at, int notches) {
        for (int i = 0; i < std::abs(notches); ++i) {
            int code = notches > 0 ? mouse::wheel_down : mouse::wheel_up;
            input.push(InputEvent::of_button(code, true, at)),
                input.push(InputEvent::of_button(code, false, at));
        }
        game.run(1);
    }
    // Sends text without key events, while tap() sends key events without text. Tests of shortcuts
    // depend on the two being apart.
    void type(const std::string& text) {
        input.push(InputEvent::of_text(text));
        game.run(kStep);
    }
    // Down and up are queued together, so both are handled within the same run and the key is up
    // again afterwards.
    void tap(Key key) {
        input.push(InputEvent::of_key(key, true)), input.push(InputEvent::of_key(key, false));
        game.run(kStep);
    }
};

// --- layout ------------------------------------------------------------------------------------------------

TEST_F(UiTest, ContainersShareTheirRoom) {
    Row& row = layer.add<Row>(10);
    row.place(Rect{100, 50, 500, 40});
    Blank &a = row.add<Blank>(Vec2(100, 20)), &b = row.add<Blank>(Vec2(50, 20)),
          &c = row.add<Blank>(Vec2(50, 20));
    // The row has 500 - 100 - 50 - 50 - 2 * 10 = 280 left over. Shares of 1 and 3 give b 50 + 70 =
    // 120 and c 50 + 210 = 260.
    b.grows_x = c.grows_x = true, c.grow_share = 3;
    c.lie_y = Control::Lie::end;
    Row& ratio = layer.add<Row>(20);
    // By ratio the shares divide the whole width and not just what the minimum sizes leave. Of
    // 1280 - 2 * 20 = 1240, the first column gets 1240 * 0.9 / 3.15, about 354, which is still
    // above its minimum of 300.
    ratio.by_ratio = true;
    // The pairs are left, top, right and bottom, each a share of the parent plus pixels: here the
    // full width, from 100 to 200 down.
    ratio.place({0, 0}, {0, 100}, {1, 0}, {0, 200});
    for (float share : {0.9f, 1.25f, 1.0f}) ratio.add<Blank>(Vec2(300, 10)).grow_share = share;
    Grid& grid = layer.add<Grid>(2, Vec2(4));
    grid.place(Rect{0, 300, 0, 0});
    for (float width : {30.0f, 80.0f, 60.0f}) grid.add<Blank>(Vec2(width, width));
    Center& center = layer.add<Center>();
    center.fill_parent();
    Blank& middle = center.add<Blank>(Vec2(200, 100));
    ui.arrange();

    EXPECT_EQ(a.rect(), (Rect{0, 0, 100, 40}));
    EXPECT_EQ(b.rect(), (Rect{110, 0, 120, 40}));  // 280 to share, 1 to 3
    EXPECT_EQ(c.rect(), (Rect{240, 20, 260, 20}));
    EXPECT_EQ(c.on_screen(), Vec2(340, 70));
    std::vector<Control*> columns = ratio.controls();
    EXPECT_NEAR(columns[1]->size().x / columns[0]->size().x, 1.25f / 0.9f, 0.01f);
    // Checked without tolerance: the fractions of the columns must not leave a gap or an overhang
    // at the right edge.
    EXPECT_EQ(columns[2]->rect().x + columns[2]->size().x, 1280);
    EXPECT_EQ(grid.size(), Vec2(60 + 4 + 80, 80 + 4 + 60));
    EXPECT_EQ(grid.controls()[2]->rect(), (Rect{0, 84, 60, 60}));
    EXPECT_EQ(middle.on_screen(), Vec2(540, 310));

    // A hidden control gives up its room and its gap as well, so c moves to 100 + 10. The centred
    // one follows the new window: (1920 - 200) / 2 = 860 and (1080 - 100) / 2 = 490.
    b.set_visible(false);
    ui.window = {1920, 1080};
    ui.arrange();
    EXPECT_EQ(c.rect().x, 110);
    EXPECT_EQ(middle.on_screen(), Vec2(860, 490));
}

// A wrapped text knows its height when its width is known. One arrange() has to settle both, or
// the control below would stand too high for a frame.
TEST_F(UiTest, WrappedTextsPushWhatFollowsInTheSameFrame) {
    Column& column = layer.add<Column>(10);
    column.place(Rect{0, 0, 200, 0});
    Label& text = column.add<Label>("uma frase que precisa de mais de uma linha para caber", 20);
    text.wraps = true;
    Paragraph& mixed = column.add<Paragraph>(std::vector<Paragraph::Run>{
        {"Janela: ", 20, {}, true}, {"o jogo fica em uma janela comum, que pode ser movida", 20, {}, false}});
    Blank& below = column.add<Blank>(Vec2(10));
    ui.arrange();
    float line = Font::standard().line_height(20);
    EXPECT_GE(text.size().y, 3 * line);
    EXPECT_GE(mixed.size().y, 3 * line);
    // The 20 are the two gaps of 10 between the three controls.
    EXPECT_EQ(below.rect().y, text.size().y + mixed.size().y + 20);
    text.set_text("curta");
    ui.arrange();
    EXPECT_EQ(text.size().y, line);
}

struct Page : Column {  // rebuilds itself at another size, as menus do
    int builds = 0;
    void enter() override {
        // Connected before the page gets its size, yet the first layout must not count as a
        // resize: the test below expects a single build after two steps.
        resized.connect(*this, [this] { build(); });
        fill_parent();
        build();
    }
    void build() {
        // The old label goes at once and not at the end of the frame, so controls()[0] is the new
        // one as soon as build() returns.
        for (Control* old : controls()) old->free_now();
        ++builds;
        add<Label>("Título", ui()->font_size(42));
    }
};

TEST_F(UiTest, APageRebuiltForANewWindowIsPaintedOnceAndRight) {
    Page& page = layer.add<Page>();
    game.run(2 * kStep);
    EXPECT_EQ(page.builds, 1);
    ui.window = {1920, 1080};
    game.run(kStep);
    EXPECT_EQ(page.builds, 2);
    // A font size of 42 comes out as 42 in a window of 1920 by 1080. A label kept from the smaller
    // window would have another width, so this tells whether the rebuild used the new size.
    EXPECT_EQ(page.controls()[0]->wanted_size().x, std::ceil(Font::standard().width("Título", 42)));
    EXPECT_FALSE(ui.painted().empty());
}

TEST_F(UiTest, APageThatIsFirstShownInAnotherWindowIsMadeForThatOne) {
    Page& page = layer.add<Page>();
    page.set_visible(false);
    game.run(2 * kStep);
    // The window changes while the page is hidden. When it is shown later, its label must fit this
    // window and not the one in which the page was added.
    ui.window = {1920, 1080};
    game.run(2 * kStep);
    page.set_visible(true);
    game.run(kStep);
    EXPECT_EQ(page.controls()[0]->wanted_size().x, std::ceil(Font::standard().width("Título", 42)));
}

// --- clicks ------------------------------------------------------------------------------------------------

TEST_F(UiTest, AClickMayRebuildTheMenuThatHoldsItsButton) {
    int clicks = 0;
    // Held in a std::function and captured by reference, so that the click handler can call it
    // again for the next button.
    std::function<void()> build = [&] {
        Button& button = layer.add<Button>("Jogar");
        button.place(Rect{100, 100, 200, 40});
        button.clicked.connect(layer, [&, old = &button] {
            ++clicks;
            // Frees the button whose signal is being sent. The handler still calls build() through
            // its own captures afterwards, so the signal must keep the handler alive until it
            // returns.
            old->free_now();
            build();
        });
    };
    build();
    for (int i = 1; i <= 3; ++i) {
        press({150, 120});
        // The click comes with the release: after the press of round i the count is still i - 1.
        EXPECT_EQ(clicks, i - 1);
        release({150, 120});
        EXPECT_EQ(clicks, i);
    }
    press({150, 120}), release({500, 120});  // thought better of it
    EXPECT_EQ(clicks, 3);
    press({150, 120}, mouse::right), release({150, 120}, mouse::right);
    EXPECT_EQ(clicks, 3);
    // Each click replaced the button, so the one to disable is looked up among the layer's
    // controls; a reference to an earlier one would dangle.
    dynamic_cast<Button&>(*layer.controls()[0]).set_disabled(true);
    press({150, 120}), release({150, 120});
    EXPECT_EQ(clicks, 3);
}

// Counts the presses that the controls let through. It returns false, so it does not claim the
// event for itself.
struct Leftovers : Object {
    int presses = 0;
    bool leftover_input(const InputEvent& event) override { return presses += event.pressed, false; }
};

TEST_F(UiTest, ThePointerStopsPassesOrIsIgnored) {
    struct Taker : Blank {
        int seen = 0;
        bool takes = false;
        bool pointer_event(const InputEvent& event, Vec2) override { return seen += event.pressed, takes; }
    };
    // The card lies inside the page and both contain the point 100, 100, so the pointer settings
    // alone decide who sees a press.
    Leftovers& rest = game.root().add<Leftovers>();
    Taker& page = layer.add<Taker>();
    page.place(Rect{0, 0, 400, 400});
    Taker& card = page.add<Taker>();
    card.place(Rect{0, 0, 200, 200});
    struct Row {
        Pointer page, card;
        int page_sees, card_sees, rest_sees;
    };
    // The press starts at the card and works outward. Stopping ends it there, passing shows it and
    // hands it on, and ignoring hands it on unseen. With both passing, card, page and leftovers
    // count one each.
    for (const Row& row : {Row{Pointer::stops, Pointer::stops, 0, 1, 0},
                           {Pointer::stops, Pointer::passes, 1, 1, 0},
                           {Pointer::stops, Pointer::ignored, 1, 0, 0},
                           {Pointer::passes, Pointer::passes, 1, 1, 1},
                           {Pointer::ignored, Pointer::ignored, 0, 0, 1}}) {
        page.pointer = row.page, card.pointer = row.card;
        page.seen = card.seen = rest.presses = 0;
        press({100, 100}), release({100, 100});
        EXPECT_EQ(page.seen, row.page_sees);
        EXPECT_EQ(card.seen, row.card_sees);
        EXPECT_EQ(rest.presses, row.rest_sees);
    }
    page.pointer = card.pointer = Pointer::stops;
    card.seen = rest.presses = 0;
    input.set_pointer(Input::Pointer::captured);  // in play no control is met
    press({100, 100}), release({100, 100});
    EXPECT_EQ(card.seen, 0);
    EXPECT_EQ(rest.presses, 1);
    input.set_pointer(Input::Pointer::free);
    game.paused = true;  // and in a pause only what runs on
    press({100, 100}), release({100, 100});
    EXPECT_EQ(card.seen, 0);
    layer.set_runs_when_paused(true);
    press({100, 100}), release({100, 100});
    EXPECT_EQ(card.seen, 1);
}

// Being hovered includes the controls inside. Going from the card to its child and back must send
// neither an entry nor an exit.
TEST_F(UiTest, ACardStaysHoveredWhileThePointerIsOnItsControls) {
    Panel& card = layer.add<Panel>();
    card.place(Rect{100, 100, 300, 100});
    Blank& inner = card.add<Blank>(Vec2(50));
    // Placed at the beginning in both directions, the inner control keeps its 50 by 50. That
    // leaves 300, 150 on the card alone and 110, 110 on both.
    inner.lie_x = inner.lie_y = Control::Lie::begin;
    std::string news;
    card.pointer_entered.connect(card, [&] { news += "in "; });
    card.pointer_left.connect(card, [&] { news += "out "; });
    move({300, 150});
    move({110, 110});
    EXPECT_TRUE(card.hovered() && inner.hovered());
    move({350, 150});
    EXPECT_FALSE(inner.hovered());
    EXPECT_EQ(news, "in ");
    move({50, 50});
    EXPECT_EQ(news, "in out ");
    move({110, 110});
    inner.free();  // what lay under the pointer goes; the card is still there
    game.run(kStep);
    EXPECT_TRUE(card.hovered());
    // The pointer does not move here. Hiding the card has to be enough for it to report that the
    // pointer left.
    card.set_visible(false);
    game.run(kStep);
    EXPECT_FALSE(card.hovered());
    EXPECT_EQ(news, "in out in out ");
}

// --- scrolling ---------------------------------------------------------------------------------------------

TEST_F(UiTest, AFingerTakesTheRowAlongWhateverItCameDownOn) {
    ScrollArea& area = layer.add<ScrollArea>(true);
    area.place(Rect{0, 0, 300, 100});
    Row& row = area.add<Row>(0);
    int clicks = 0;
    for (int i = 0; i < 20; ++i) {
        // Twenty cards of 100 make 2000 in an area of 300, so there is plenty of room to scroll
        // and to run on after the finger lifts.
        Button& card = row.add<Button>("Carta", ButtonStyle(11));
        card.min_size = {100, 80};
        card.clicked.connect(
            layer, [&] { ++clicks; }, i + 1);
    }
    game.run(kStep);
    auto finger = [&](bool down, bool drags, Vec2 at, Vec2 motion = Vec2(0)) {
        InputEvent event;
        event.kind = drags ? InputEvent::Kind::touch_drag : InputEvent::Kind::touch;
        event.pressed = down, event.position = at, event.motion = motion;
        input.push(event);
        game.run(kStep);
    };
    finger(true, false, {250, 40});
    // The finger travels 10 * 20 = 200 and the row follows by 180, because the first 20 go into
    // telling a drag from a tap.
    for (int i = 1; i <= 10; ++i) finger(false, true, {250 - 20.0f * float(i), 42}, {-20, 0});
    const float under_finger = area.offset();
    EXPECT_NEAR(under_finger, 180, 1);  // from where it began to scroll
    finger(false, false, {50, 42});
    game.run(1);
    EXPECT_GT(area.offset(), under_finger + 50);  // it ran on
    // The finger came down on a card and went up again, but a touch that scrolled must not count
    // as a click.
    EXPECT_EQ(clicks, 0);

    // The row has to come to rest first, as the following checks compare against an offset that no
    // longer changes.
    game.run(3);
    const float rests = area.offset();
    finger(true, false, {250, 40}), finger(false, false, {250, 40});
    EXPECT_EQ(clicks, 1);
    // A drag mostly across the scrolling direction, 50 down against 10 sideways, leaves the row
    // where it is.
    finger(true, false, {250, 40}), finger(false, true, {240, 90}, {-10, 50}),
        finger(false, false, {240, 90});
    press({250, 40}), move({150, 40}), release({150, 40});  // a mouse has its wheel
    EXPECT_EQ(area.offset(), rests);
}

TEST_F(UiTest, TheWheelScrollsOverButtonsAndTheOffsetSurvivesARebuild) {
    ScrollArea& area = layer.add<ScrollArea>();
    area.place(Rect{0, 0, 300, 200});
    auto fill = [&] {
        Column& page = area.add<Column>(0);
        for (int i = 0; i < 40; ++i) page.add<Button>("Linha", ButtonStyle(11)).min_size.y = 30;
    };
    fill();
    move({50, 50});
    wheel({50, 50}, 4);
    float offset = area.offset();
    EXPECT_GT(offset, 100);
    Control* page = area.controls()[0];
    // The contents move by the rounded offset, which keeps them on whole pixels even when the
    // offset itself is a fraction.
    EXPECT_EQ(page->controls()[0]->on_screen().y, -std::round(offset));
    page->free_now();
    // With no contents there is nothing to scroll, yet the offset must not be pulled back to zero,
    // or a page that is rebuilt would jump to its top.
    game.run(kStep);  // a frame with nothing in it
    fill();
    game.run(kStep);
    EXPECT_EQ(area.controls()[0]->controls()[0]->on_screen().y, -std::round(offset));
    wheel({50, 50}, 100);
    // Forty lines of 30 are 1200 high and the area shows 200 of them, so the offset ends at 1000
    // however far the wheel turns.
    EXPECT_EQ(area.offset(), 40 * 30 - 200);
    // The third line begins at 2 * 30 = 60. It lies above what is visible, so the area scrolls
    // just far enough to bring it to the top edge.
    area.show(*area.controls()[0]->controls()[2]);
    EXPECT_EQ(area.offset(), 60);
    game.run(kStep);
    // What is scrolled out of sight takes no clicks.
    EXPECT_EQ(ui.under_pointer(), area.controls()[0]->controls()[3]);
    move({50, 250});
    EXPECT_EQ(ui.under_pointer(), nullptr);
}

// --- controls ----------------------------------------------------------------------------------------------

TEST_F(UiTest, SlidersSendEachStepWhileDragged) {
    Slider& slider = layer.add<Slider>(0.0f, 100.0f, 5.0f);
    slider.place(Rect{100, 100, 300, 24});
    std::vector<float> sent;
    int ends = 0;
    slider.changed.connect(slider, [&](float value) { sent.push_back(value); });
    slider.released.connect(slider, [&](float) { ++ends; });
    // A value set by code snaps to the nearest step, 48 to 50, and sends no change. Otherwise a
    // handler that sets the slider would call itself.
    slider.set_value(48);
    EXPECT_EQ(slider.value(), 50);
    EXPECT_TRUE(sent.empty());
    // 250 is the middle of the slider and means 50, the value it already has, so the press sends
    // nothing.
    press({250, 112});
    for (float x = 250; x <= 600; x += 5) move({x, 300});  // the pointer may leave it
    release({600, 300});
    // The 71 moves of 5 pixels are smaller than a step, but each new value is sent once. Past the
    // right end the value stays at 100 and nothing more follows.
    EXPECT_EQ(sent, (std::vector<float>{55, 60, 65, 70, 75, 80, 85, 90, 95, 100}));
    EXPECT_EQ(ends, 1);
    press({250, 112});
    // Letting go of the input must end the drag like a real release does, or the next move would
    // still change the value.
    input.release_all();  // focus lost in the middle
    game.run(kStep);
    EXPECT_EQ(ends, 2);
    sent.clear();
    move({300, 112});
    EXPECT_TRUE(sent.empty());
}

TEST_F(UiTest, DropDownsOfferTheirChoicesOverEverything) {
    DropDown& choice = layer.add<DropDown>(std::vector<std::string>{"Baixo", "Médio", "Alto"});
    choice.place(Rect{100, 650, 200, 40});  // near the lower edge: the list opens upward
    Button& behind = layer.add<Button>("atrás");
    // The list covers this button when it opens, so the click on the entry also shows that the
    // list comes first.
    behind.place(Rect{100, 500, 200, 140});
    std::vector<int> chosen;
    choice.chose.connect(choice, [&](int index) { chosen.push_back(index); });
    auto entry = [&](std::string_view text) -> Button* {
        for (Button* it : game.root().find_all<Button>())
            if (it->text() == text && it != &choice) return it;
        return nullptr;
    };
    click(choice);
    ASSERT_TRUE(entry("Alto"));
    EXPECT_LT(entry("Alto")->screen_rect().y, 650);
    click(*entry("Alto"));
    EXPECT_EQ(chosen, std::vector<int>{2});
    EXPECT_EQ(choice.text(), "Alto");
    EXPECT_FALSE(entry("Alto"));
    click(choice);
    Leftovers& rest = game.root().add<Leftovers>();
    tap(key::escape);  // closes the list and nothing else
    EXPECT_FALSE(entry("Alto"));
    EXPECT_EQ(rest.presses, 0);
    click(choice);
    layer.free();  // the menu goes, and its list with it
    game.run(2 * kStep);
    EXPECT_FALSE(entry("Alto"));
    // Closing the list by escape or along with its menu chooses nothing, so the one choice from
    // before remains.
    EXPECT_EQ(chosen.size(), 1u);
}

TEST_F(UiTest, TextLinesTakeAccentsAndLeaveTheGameItsShortcuts) {
    input.add_action("jump");
    input.set_bindings("jump", {{Binding::Kind::key, key::space}});
    Leftovers& rest = game.root().add<Leftovers>();
    TextLine& line = layer.add<TextLine>();
    line.place(Rect{100, 100, 200, 30});
    // The limit counts letters and not bytes: "Aço de J" has 8 letters but takes 9 bytes in UTF-8.
    line.most_letters = 8;
    std::string sent;
    line.submitted.connect(line, [&](const std::string& text) { sent = text; });
    type("x");
    EXPECT_EQ(line.text(), "");  // not before it has the focus
    // The text typed without focus may have gone to the leftovers, so counting starts again here.
    rest.presses = 0;
    click(line);
    // The space key adds nothing by itself; the blanks come from the text " de ". After 3 + 4
    // letters there is room for one more, so only the J of the name gets in.
    type("Aço"), tap(key::space), type(" de "), type("João");
    EXPECT_EQ(line.text(), "Aço de J");
    EXPECT_FALSE(input.held("jump"));
    // Home and right put the caret behind the A, so delete takes the ç. Backspace at the end takes
    // the J, which makes room for the ã.
    tap(key::home), tap(key::right), tap(key::del), tap(key::end), tap(key::backspace), type("ã");
    EXPECT_EQ(line.text(), "Ao de ã");
    EXPECT_EQ(rest.presses, 0);
    tap(key::enter);
    EXPECT_EQ(sent, "Ao de ã");
    // The line holds 7 of its 8 letters. Of the pasted text one letter fits, and it goes in at the
    // caret, which home has put in front.
    game.state<Window>().copy_text("52CJ\n");
    tap(key::home);
    input.push(InputEvent::of_key(key::control, true)), tap('V');
    input.push(InputEvent::of_key(key::control, false));
    game.run(kStep);
    EXPECT_EQ(line.text(), "5Ao de ã");  // as much as there is room for
    // The focused line keeps letters and editing keys to itself but lets escape through. The press
    // beside it and the W afterwards make the other two.
    tap(key::escape);
    EXPECT_EQ(rest.presses, 1);
    press({500, 500}), release({500, 500});
    EXPECT_FALSE(line.has_focus());
    tap('W');
    EXPECT_EQ(rest.presses, 3);
}

TEST_F(UiTest, PagesHearWhenTheyAreSeen) {
    Control& tab = layer.add<Blank>();
    Control& page = tab.add<Blank>();
    std::string news;
    // Tells whether the page can really be seen, which depends on its parents as well as on
    // itself.
    page.shown.connect(page, [&](bool seen) { news += seen ? "+" : "-"; });
    game.run(2 * kStep);
    tab.set_visible(false);
    game.run(kStep);
    // The page hides itself in the same frame in which its tab returns. It was out of sight before
    // and stays so, and no news is sent.
    page.set_visible(false), tab.set_visible(true);
    game.run(kStep);
    EXPECT_EQ(news, "+-");
    page.set_visible(true);
    game.run(kStep);
    layer.free();
    game.run(kStep);
    EXPECT_EQ(news, "+-+-");
}

TEST_F(UiTest, WhatIsHiddenIsNotPaintedAndWhatIsPaintedIsKept) {
    struct Counter : Blank {
        int paints = 0;
        void paint(Painter& p) override { ++paints, p.rect({0, 0, 10, 10}, {}); }
    };
    // The layers stand on either side of the fixture's 1, so the order of painting follows their
    // numbers and not the order in which they were added.
    Layer& above = game.root().add<Layer>(5);
    Layer& below = game.root().add<Layer>(0);
    Counter &a = layer.add<Counter>(), &b = above.add<Counter>(), &c = below.add<Counter>();
    Counter& inside = a.add<Counter>();
    game.run(1);
    EXPECT_EQ(a.paints + b.paints + c.paints + inside.paints, 4);
    EXPECT_EQ(ui.painted().size(), 4u);
    above.set_opacity(0.5f);
    a.set_visible(false);
    // A repaint asked for while the parent is hidden must not paint: the count stays at 1.
    inside.repaint();
    game.run(kStep);
    EXPECT_EQ(ui.painted().size(), 2u);
    EXPECT_EQ(inside.paints, 1);
    EXPECT_EQ(ui.painted()[0].opacity, 1);  // the lowest layer first
    EXPECT_EQ(ui.painted()[1].opacity, 0.5f);
}

TEST_F(UiTest, AViewIsDrawnAtTheSizeOfItsBox) {
    View& view = layer.add<View>();
    ViewBox& box = layer.add<ViewBox>(&view);
    // Half of 1280 and a quarter of 720: the view is to be drawn at 640 by 180.
    box.place({0, 0}, {0, 0}, {0.5f, 0}, {0.25f, 0});
    game.run(kStep);
    EXPECT_EQ(view.size, IVec2(640, 180));
    view.texture = make_texture("another", Image(4, 4));
    game.run(kStep);
    EXPECT_EQ(ui.painted().back().strokes->batches[0].texture, view.texture);
    // The box outlives its view and must then paint nothing, without holding on to the freed one.
    view.free();
    game.run(2 * kStep);
    EXPECT_TRUE(ui.painted().empty());
}

// --- drag and drop -----------------------------------------------------------------------------------------

struct Slot : Button {
    std::string& log;
    int number;
    bool accepts = true;
    Slot(std::string& log, int number) : log(log), number(number) {
        place(Rect{float(number) * 100, 0, 90, 90});
        // The parameter hides the member of the same name, so the handler has to reach the member
        // through this.
        clicked.connect(*this, [this] { this->log += "click "; });
    }
    Drag drag_from(Vec2) override {
        Drag drag;
        // A kind of 0 means there is nothing to drag. An empty slot therefore behaves as a plain
        // button.
        drag.kind = text().empty() ? 0 : 1, drag.index = number;
        drag.preview = [](Painter& p) { p.rect({0, 0, 20, 20}, {}); };
        return drag;
    }
    bool can_drop(const Drag& drag, Vec2) override { return accepts && drag.index != number; }
    void drop(const Drag& drag, Vec2) override {
        log += std::to_string(drag.index) + ">" + std::to_string(number) + " ";
    }
    void drag_began(const Drag&) override { log += "b"; }
    void drag_ended() override { log += "e"; }
};

TEST_F(UiTest, DragsCarryThingsAndAreNoClicks) {
    std::string log;
    Slot &a = layer.add<Slot>(log, 0), &b = layer.add<Slot>(log, 1);
    a.set_text("arma");
    auto drag = [&](Vec2 from, Vec2 to) {
        log.clear();
        press(from);
        // Moves in quarters of the way, as a real pointer would, so the drag has to begin during
        // the motion and not at the release.
        for (int i = 1; i <= 4; ++i) move(lerp(from, to, float(i) / 4));
        bool preview = ui.drag() && ui.painted().back().at == glm::round(to);
        release(to);
        return preview;
    };
    EXPECT_TRUE(drag({40, 40}, {140, 40}));
    // Both slots hear the beginning and the end, not just the two that take part in the drop. The
    // drop comes before the end.
    EXPECT_EQ(log, "bb0>1 ee");
    EXPECT_TRUE(drag({40, 40}, {50, 60}));  // back onto itself
    EXPECT_EQ(log, "bbee");
    b.accepts = false;
    drag({40, 40}, {140, 40});
    EXPECT_EQ(log, "bbee");
    EXPECT_FALSE(drag({140, 40}, {160, 40}));  // an empty slot: an ordinary click
    EXPECT_EQ(log, "click ");
    // The pointer moves about 2 pixels, too little to begin a drag. The 22 pixels of the drag back
    // onto itself were enough.
    EXPECT_FALSE(drag({40, 40}, {42, 41}));  // a click of an unsteady hand
    EXPECT_EQ(log, "click ");
}

struct Undertaker : Control {  // frees another control, or itself, whenever it is told something
    Ref<Control> victim;
    void bury() {
        // The reference is emptied before the control is freed. Freeing may lead back into bury(),
        // which then finds nothing to do, and no member is touched after the control has freed
        // itself.
        if (const Ref<Control> it = std::exchange(victim, {})) it->free_now();
    }
    Undertaker() {
        shown.connect(*this, [this](bool) { bury(); });
    }
    void focus_changed() override { bury(); }
    void drag_ended() override { bury(); }
};

TEST_F(UiTest, WhoIsToldSomethingMayFreeAnybodyAtOnce) {
    TextLine& line = layer.add<TextLine>();
    line.place({0, 0, 100, 30});
    std::string heard;
    line.changed.connect(layer, [&](const std::string& text) {
        line.free_now();
        // The line that sent the signal is gone by now, so the text passed to the handler must not
        // live inside it.
        heard = text;
    });
    line.take_focus();
    type("loja");
    EXPECT_EQ(heard, "loja");

    for (bool itself : {false, true}) {
        Control& page = layer.add<Control>();
        Undertaker& first = page.add<Undertaker>();
        Control& second = page.add<Control>();
        // Lets the page be shown while there is no victim yet. Set earlier, the victim would be
        // freed by this first news and not by the hiding below.
        ui.repaint(0);
        first.victim = itself ? static_cast<Control*>(&first) : &second;
        page.set_visible(false);
        ui.repaint(0);
        // One of the two is gone in both rounds: the second control, which was next to be told, or
        // the one being told.
        EXPECT_EQ(page.children().size(), 1u);
        page.free_now();

        std::string log;
        Slot& dragged = layer.add<Slot>(log, 0);
        dragged.set_text("arma");
        Undertaker& about = layer.add<Undertaker>();
        Undertaker& after = layer.add<Undertaker>();
        // As above, the news of being shown has to pass before the victim is set, so that the end
        // of the drag does the freeing.
        game.run(kStep);
        const Ref<Control> victim(itself ? &about : &after);
        about.victim = victim;
        press({40, 40}), move({80, 80}), release({80, 80});
        EXPECT_FALSE(victim);
        // The slot keeps a reference to the log of this round and must go before it.
        dragged.free_now();
    }

    Undertaker& before = layer.add<Undertaker>();
    before.take_focus();
    Control& next = layer.add<Control>();
    const Ref<Control> taker(&next);
    before.victim = taker;
    // The control losing the focus frees the one that is just taking it, so take_focus() has to
    // cope with its own control being gone.
    next.take_focus();
    EXPECT_FALSE(taker);
}

}  // namespace
