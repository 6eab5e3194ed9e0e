/*
 * Plays the main menu through pushed input events, reads the texts on screen and compares them
 * with what ends up in the match options, settings, career and net. Calling open() a second time
 * builds a new menu inside the same game, which separates what the game remembers from what lived
 * in the old menu. Controls belong to the menu of the moment, so they are looked up again after a
 * rebuild. A few tests also set static values, such as the shop's offers, that do not belong to
 * the game object.
 */
#include <algorithm>

#include "engine/net/local_net.h"
#include "engine/ui/seen_texts.h"
#include "game/core/career/battle_pass.h"
#include "game/core/settings.h"
#include "game/menu/card.h"
#include "game/menu/hangar.h"
#include "game/menu/lobby.h"
#include "game/menu/play_tab.h"
#include "game/menu/shop_page.h"
#include "game/net/net.h"
#include "game/shared/match_options.h"
#include "tests/game/menu/menu_test.h"
#include "tests/support/own_process.h"

namespace game {
namespace {

class MainMenuTest : public MenuTest {
protected:
    MatchOptions& options() { return game->state<MatchOptions>(); }
    // Cards and the large button paint their own words.
    void choose_card(int card) {
        // Another row might hold as many controls as there are modes, so the wide gap of 12,
        // scaled with the menu, picks out the row of cards. One less is let through for rounding.
        const float gap = 12 * menu().ui()->menu_scale();
        for (Row* row : menu().find_all<Row>())
            if (row->controls().size() == PlayTab::MODOS.size() && row->gap > gap - 1)
                return click(*row->controls()[size_t(card)]);
        FAIL() << "no cards";
    }
    // The large button has no text to search for. An empty text fits the first visible drop-down,
    // and from there the way goes up to its row and on to the button around it.
    void press_play() {
        Control* chips = shown<DropDown>("")->nearest_above<Row>();
        const Rect button = chips->nearest_above<Button>()->screen_rect();
        // The drop-downs lie inside the button, so the click goes to a spot 10 below its top edge,
        // away from them.
        const Vec2 at{button.center().x, button.y + 10};
        game->state<Input>().push(InputEvent::of_motion(at, {1, 1}));
        for (bool pressed : {true, false})
            game->state<Input>().push(InputEvent::of_button(mouse::left, pressed, at));
        game->run(3 * kStep);
    }
};

TEST_F(MainMenuTest, AMatchIsChosenAndStartedWithTheMouse) {
    choose_card(3);
    click(*shown<DropDown>("10 JOGADORES"));
    // The opened drop-down offers its entries as buttons, which is why this lookup asks for the
    // default type and the one before for a DropDown.
    click(*shown("16 JOGADORES"));
    click(*shown<DropDown>("SORTEADO"));
    click(*shown("GALPAO"));
    EXPECT_EQ(options().force_map, "galpao");
    press_play();
    EXPECT_EQ(game->scene_name(), "tdm");
    // Cards 2 and 3 both start the "tdm" scene, and gun_game is what tells SENHOR DAS ARMAS from
    // MATA-MATA.
    EXPECT_TRUE(options().gun_game);
    EXPECT_EQ(options().tdm_players, 16);

    open();  // on the card of before
    EXPECT_TRUE(shown<Label>("SENHOR DAS ARMAS"));
    EXPECT_TRUE(shown<DropDown>("16 JOGADORES"));
    choose_card(0);  // has no match yet
    EXPECT_TRUE(shown<Label>("SENHOR DAS ARMAS"));
}

TEST_F(MainMenuTest, ANewWindowSizeKeepsTheChoices) {
    choose_card(2);
    click(*shown<DropDown>("10 JOGADORES"));
    click(*shown("12 JOGADORES"));
    for (Vec2 size : {Vec2(300, 20), Vec2(2560, 1080)}) {  // drawn small by its edge, and large
        // Changing the size in Controls stands for a resized window. The menu gets 0.1 seconds to
        // lay itself out, and its controls are then searched for anew.
        game->state<Controls>().window = size;
        game->run(0.1);
    }
    EXPECT_TRUE(shown<Label>("MATA-MATA"));
    ASSERT_TRUE(shown<DropDown>("12 JOGADORES"));
    press_play();
    EXPECT_FALSE(options().gun_game);
    EXPECT_EQ(options().tdm_players, 12);
}

TEST_F(MainMenuTest, InASmallWindowTheCornerCoversNoTab) {
    for (Vec2 size : {Vec2(640, 480), Vec2(1024, 576)}) {
        game->state<Controls>().window = size;
        game->run(0.1);
        const std::vector<Button*> buttons = menu().find_all<Button>();
        // Found by its tooltip, as shown() goes by the text of a button.
        const auto gear = std::ranges::find(buttons, "Configuracoes", &Button::tooltip);
        ASSERT_NE(gear, buttons.end());
        const Rect last = shown("LOJA")->screen_rect();
        // The right edge of the last tab may touch the left edge of the gear but not pass it.
        EXPECT_LE(last.x + last.w, (*gear)->screen_rect().x) << size.x;
    }
}

TEST_F(MainMenuTest, APhoneAsksBeforeTheGameEndsAndItsWayBackStays) {
    // With this variable at 1, leaving asks first. It is not part of the game object, so the test
    // sets it again before it ends.
    set_variable("PLAXEN_TOQUE", "1");
    const auto back = [this] {
        for (const bool down : {true, false})
            game->state<Input>().push(InputEvent::of_key(key::escape, down));
        game->run(2 * kStep);
    };
    // The question is opened by the button twice and turned down in two ways, first with the way
    // back and then with Nao. After that the way back, with no question open, has to bring up the
    // question and not end the game.
    for (int i = 0; i < 2; ++i) {
        const std::vector<Button*> buttons = menu().find_all<Button>();
        click(**std::ranges::find(buttons, "Sair do jogo", &Button::tooltip));
        EXPECT_TRUE(shown<Label>("Fechar o jogo?"));
        i == 0 ? back() : click(*shown("Nao"));
        EXPECT_FALSE(shown<Label>("Fechar o jogo?"));
    }
    back();
    EXPECT_TRUE(shown<Label>("Fechar o jogo?"));
    EXPECT_FALSE(game->wants_to_quit());
    click(*shown("Sim"));
    EXPECT_TRUE(game->wants_to_quit());
    set_variable("PLAXEN_TOQUE", "");
}

TEST_F(MainMenuTest, ALookAtAnotherCardAndTabKeepsTheChoices) {
    // MenuTest does not register this scene. It is added before the menu is built again, so that
    // card 1 has a match to choose.
    game->register_scene("br", [] { return make<Object>(); });
    open();
    choose_card(1);
    click(*shown<DropDown>("24 JOGADORES"));
    click(*shown("60 JOGADORES"));
    choose_card(0);
    menu()._select_tab("LOJA");
    menu()._select_tab("JOGAR");
    game->run(0.1);
    choose_card(1);
    EXPECT_TRUE(shown<DropDown>("60 JOGADORES"));
}

TEST_F(MainMenuTest, LightGraphicsLowerTheBotsOnceARun) {
    options().bot_count = 49;
    open();
    EXPECT_EQ(options().bot_count, 49);
    // The light preset brings 49 bots down to 23 when the menu next opens. A player who then sets
    // 49 again keeps it, because the lowering is not repeated.
    GameSettings::apply_preset(GameSettings::LEVE);
    open();
    EXPECT_EQ(options().bot_count, 23);
    options().bot_count = 49;
    open();
    EXPECT_EQ(options().bot_count, 49);
}

TEST_F(MainMenuTest, AMissionIsSwappedAndItsButtonStaysUnderThePointer) {
    Label* mission = shown<Label>("TROCAS: 3");
    ASSERT_TRUE(mission);
    EXPECT_FALSE(shown("TROCAR"));
    // The parent of the counter holds the missions too: its last control is the bonus, and the
    // third from the end is a mission that can be swapped.
    Control* rows = mission->nearest_above<Control>();
    point(*rows->controls().back());  // the bonus can't be swapped
    EXPECT_FALSE(shown("TROCAR"));
    point(*rows->controls()[rows->controls().size() - 3]);
    ASSERT_TRUE(shown("TROCAR"));
    // The swap button shows while the pointer is on its mission. It must stay when the pointer
    // moves onto the button itself, or it could not be clicked.
    point(*shown("TROCAR"));
    ASSERT_TRUE(shown("TROCAR"));
    click(*shown("TROCAR"));
    EXPECT_TRUE(shown<Label>("TROCAS: 2"));
}

TEST_F(MainMenuTest, ACrashWhileLoadingIsToldOnce) {
    // Such a file left behind means that the last loading did not finish. The first menu to open
    // tells it, and the next one has to be silent.
    UserFiles::write_text("ultimo_carregamento.txt", "VILA|Juntando o cenario|jogo 900 MB");
    open();
    EXPECT_TRUE(shown<Label>("O jogo fechou sozinho"));
    open();
    EXPECT_FALSE(shown<Label>("O jogo fechou sozinho"));
}

TEST_F(MainMenuTest, OnlyThePageOfTheChosenTabHasContents) {
    auto open_pages = [this] {
        int open = 0;
        // A page counts when it is both visible and filled, so an empty page on screen would give
        // 0 and two filled ones on screen 2.
        for (const MenuPage* page : menu().find_all<MenuPage>())
            open += page->visible() && !page->children().empty();
        return open;
    };
    for (const MainMenu::Tab& tab : MainMenu::TABS) {
        click(*shown(tab.name));
        EXPECT_EQ(menu().tab(), tab.name);
        EXPECT_EQ(open_pages(), 1) << tab.name;
        game->run(0.3);
    }
    game->change_scene("training");
    game->run(0.1);
    // This value lives in the game and outlasts the menu, so the page open at the end has to give
    // back what it covered.
    EXPECT_EQ(game->state<Graphics>().covered, 0);  // whatever page was open
}

TEST_F(MainMenuTest, TheShopShowsItsOffersAndSellsNothing) {
    click(*shown("LOJA"));
    EXPECT_TRUE(shown<Label>("ITENS DA TEMPORADA"));
    EXPECT_FALSE(menu().find<View>());

    ShopPage::itens() = {{"arma", "selva", 300}, {"roupa", "cacador_mato", 800}, {"carro", "brasa", 600}};
    // XP for exactly one tier, with tier 0 already claimed, makes the first offer one that the
    // player owns.
    Career::get().pass = {BattlePass::XP_PER_TIER, {0}};  // selva is the first reward
    open();
    click(*shown("LOJA"));
    EXPECT_TRUE(shown<Label>("SELVA"));
    EXPECT_TRUE(shown<Label>("JÁ É SEU"));
    click(*menu().find_all<Card>()[2]);
    EXPECT_TRUE(shown<Label>("BRASA"));  // without what stands in brackets
    EXPECT_TRUE(shown<Label>("600 MOEDAS"));
    const PassState before = Career::get().pass;
    click(*shown("EM BREVE"));
    EXPECT_EQ(Career::get().pass, before);
    // The third offer is still chosen when the list shrinks to one. The page has to fall back to
    // an offer that exists instead of reading past the end.
    ShopPage::itens().resize(1);
    click(*shown("JOGAR"));
    click(*shown("LOJA"));  // the chosen one is gone
    EXPECT_TRUE(shown<Label>("SELVA"));
}

TEST_F(MainMenuTest, LinesOfCardsStandApartOnLowScreens) {
    // Has to be on before anything is painted, because the texts are read from the kept strokes.
    Strokes::keeps_writings = true;
    ShopPage::itens() = {{"roupa", "cacador_mato", 800}, {"carro", "brasa", 600}};
    for (Vec2 size : {Vec2(900, 415), Vec2(1280, 590)}) {
        game->state<Controls>().window = size;
        open();
        menu()._select_tab("LOJA");
        game->run(0.5);  // it has faded in
        const auto& painted = game->state<Controls>().painted();
        // Makes sure that a price was painted at all. Without it, a page with no texts would pass
        // the search for overlaps.
        EXPECT_TRUE(std::ranges::any_of(painted, [](const Controls::Painted& it) {
            return std::ranges::any_of(it.strokes->writings,
                                       [](const auto& line) { return line.text == "600 MOEDAS"; });
        }));
        for (const TextsThatOverlap& it : texts_that_overlap(painted))
            ADD_FAILURE() << it.below.text << " lies below " << it.above.text << " at a height of " << size.y;
    }
    Strokes::keeps_writings = false;
}

TEST_F(MainMenuTest, TheLobbyOpensByItselfForWhoComesFromAServersRoom) {
    LocalNet line(1, {});
    Net& net = *game->root().find<Net>();
    // The flag opens the lobby while there is a connection and does nothing after leaving, yet it
    // is used up both times. Leaving in the second round also ends the use of the line, a local
    // that is gone before the game is.
    for (bool connected : {true, false}) {
        if (connected)
            net.host_over(line.host());
        else
            net.leave();
        net.reopen_lobby = true;
        open();
        EXPECT_EQ(menu().find<LobbyMenu>() != nullptr, connected);
        EXPECT_FALSE(net.reopen_lobby);
    }
    click(*shown("CONVIDAR AMIGOS"));
    EXPECT_TRUE(menu().find<LobbyMenu>());
}

TEST_F(MainMenuTest, WhyAnOnlineMatchEndedIsToldOnce) {
    Net& net = *game->root().find<Net>();
    net.ended_because = "O host fechou a partida.";
    // Opening the menu shows the reason and uses it up, so the second menu has nothing to tell.
    open();
    EXPECT_TRUE(shown<Label>("O host fechou a partida."));
    open();
    EXPECT_FALSE(shown<Label>("O host fechou a partida."));
}

TEST_F(MainMenuTest, TheHangarFollowsTheTabAndTheHeroStaysAsLongAsTheLook) {
    Hangar& hangar = *menu().find<Hangar>();
    Camera& camera = *hangar.find<Camera>();
    EXPECT_FLOAT_EQ(camera.fov, Hangar::JOGAR_FOV);  // at once
    hangar._cam_view(false);
    // The first view was set without a glide, but a change of view takes time: after 0.1 seconds
    // the angle lies between the two, and after 0.5 it has arrived.
    game->run(0.1);
    EXPECT_GT(camera.fov, Hangar::JOGAR_FOV);
    EXPECT_LT(camera.fov, Hangar::OUTRAS_FOV);
    game->run(0.4);
    EXPECT_FLOAT_EQ(camera.fov, Hangar::OUTRAS_FOV);

    const uint64_t hero = hangar.hero()->id();
    hangar._show_hero();
    // An equal id proves that the same soldier was kept and not built again for an unchanged look.
    EXPECT_EQ(hangar.hero()->id(), hero);
    hangar.op_mostra_veiculo("carro", "");
    game->run(0.1);
    EXPECT_FALSE(hangar.hero());
    hangar._show_hero();
    EXPECT_TRUE(hangar.hero());
}

}  // namespace
}  // namespace game
