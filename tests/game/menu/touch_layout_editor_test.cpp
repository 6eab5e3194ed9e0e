#include "game/menu/settings/touch_layout_editor.h"

#include "game/core/input_setup.h"
#include "game/core/settings.h"
#include "tests/game/core/core_test.h"

namespace game {
namespace {

struct EditorTest : CoreTest {
    Vec2 screen{1600, 900};
    TouchLayoutEditor* editor = nullptr;

    EditorTest() {
        game->root().add<GameSettings>();
        game->root().add<GameInputSounds>();
        Controls::of_current().window = screen;
        open();
    }
    void open() {
        editor = &game->root().add<Layer>(1).add<TouchLayoutEditor>();
        game->run(2 * kStep);
    }
    void pointer(Vec2 from, Vec2 to) {
        Input& input = game->state<Input>();
        input.push(InputEvent::of_motion(from, {1, 1}));
        input.push(InputEvent::of_button(mouse::left, true, from));
        game->run(kStep);
        input.push(InputEvent::of_motion(to, to - from));
        game->run(kStep);
        input.push(InputEvent::of_button(mouse::left, false, to));
        game->run(2 * kStep);
    }
    void press(std::string_view text) {
        for (Button* it : editor->find_all<Button>())
            if (it->text() == text) return pointer(it->screen_rect().center(), it->screen_rect().center());
        FAIL() << text;
    }
    TouchButton now(std::string_view id) {
        for (const TouchButton& it : TouchLayout::layout(screen, true))
            if (it.id == id) return it;
        return {};
    }
};

TEST_F(EditorTest, MovesAndResizesButtonsAndKeepsOnlyWhatIsSaved) {
    const Rect bar = editor->find<Row>()->find<Button>()->screen_rect();
    EXPECT_NEAR(bar.y, 0.3f * screen.y, 1);
    EXPECT_GT(bar.x, 0.2f * screen.x);
    const TouchButton jump = now("jump");
    pointer(jump.center + Vec2(10, 0), Vec2(5000, 500));  // the pointer leaves the window
    for (int i = 0; i < 12; ++i) press("MAIOR");
    EXPECT_EQ(now("jump").center, jump.center);
    press("SALVAR");
    EXPECT_NEAR(now("jump").center.x, screen.x, 0.1f);
    EXPECT_NEAR(now("jump").center.y, 500, 0.1f);
    EXPECT_FLOAT_EQ(now("jump").radius, 2.5f * jump.radius);
    EXPECT_EQ(GameSettings::v("touch_layout").record().size(), 1u);

    open();
    press("PADRÃO");
    press("CANCELAR");
    EXPECT_NE(now("jump").center, jump.center);
    open();
    press("PADRÃO");
    press("SALVAR");
    EXPECT_EQ(now("jump").center, jump.center);
}

}  // namespace
}  // namespace game
