// Every control, on a page like the game's settings. controls.txt plays with it.
#include "engine/ui/controls.h"

#include "engine/base/printf_text.h"
#include "game/shared/screens.h"
#include "tools/gallery/gallery.h"

namespace {

using namespace engine;

constexpr Color kAccent{1, 0.54f, 0.16f, 1};

struct Card : Panel {  // lights up while the pointer is anywhere on it
    explicit Card(float pad) : Panel(Box{.fill = {1, 1, 1, 0.035f}}.with_pad(pad, 0)) {
        pointer = Pointer::passes;
    }
    void hover_changed() override {
        style.fill = hovered() ? kAccent.with_alpha(0.14f) : Color{1, 1, 1, 0.035f};
        repaint();
    }
};

struct Tile : Canvas {  // things of the backpack change places
    static inline const char* const names[] = {"", "CURA", "PLACA", "FRAG"};
    int held;
    bool offered = false;
    explicit Tile(int held) : held(held) {
        pointer = Pointer::stops;
        painting = [this](Painter& p, Vec2 size) {
            Box box{.fill = {0.1f, 0.11f, 0.13f, hovered() ? 1 : 0.9f}, .radius = size.x / 16};
            p.box({0, 0, size.x, size.y},
                  box.with_border(offered ? 2 : 1, offered ? kAccent : Color{1, 1, 1, 0.15f}));
            draw(p, size);
        };
    }
    void draw(Painter& p, Vec2 size) const {
        if (!held) return;
        p.disc(size * Vec2(0.5f, 0.42f), size.x * 0.2f, hsv(float(held) * 0.23f, 0.6f, 0.9f));
        p.text(
            {0, size.y * 0.88f}, names[held],
            {.size = int(size.x * 0.17f), .color = {1, 1, 1, 0.8f}, .align = Align::center, .width = size.x});
    }
    Drag drag_from(Vec2) override {
        Drag drag;
        drag.kind = held;
        drag.preview = [this](Painter& p) {
            p.push_opacity(0.8f), p.push_transform(size() * -0.5f), draw(p, size()), p.pop(), p.pop();
        };
        return drag;
    }
    bool can_drop(const Drag& drag, Vec2) override {
        offered = drag.source != this;
        repaint();
        return offered;
    }
    void drop(const Drag& drag, Vec2) override {
        auto* from = dynamic_cast<Tile*>(drag.source.get());
        if (!from) return;
        std::swap(from->held, held);
        from->repaint(), repaint();
    }
    void drag_ended() override { offered = false, repaint(); }
    void hover_changed() override { repaint(); }
};

class Page : public Control {
public:
    void enter() override {
        fill_parent();
        screen_.open();
        resized.connect(*this, [this] { build(); });
        build();
    }

private:
    game::OpenScreen screen_{game::Screen::main_menu};
    float k = 1;  // of a 1920 x 1080 screen
    Column* rows = nullptr;
    int tab = 0;

    int text(float size) const { return ui()->font_size(size); }

    template <class T>
    T& row(const char* title, std::unique_ptr<T> control, Vec2 size) {
        Row& line = rows->add<Card>(12 * k).add<Row>(10 * k);
        line.min_size.y = 46 * k;
        line.add<Label>(title, text(19), Color{1, 1, 1, 0.92f}).grows_x = true;
        control->min_size = size * k;
        control->lie_y = Lie::center;
        return line.add(std::move(control));
    }

    void build() {
        for (Control* old : controls()) old->free_now();
        k = ui()->menu_scale();
        add<Panel>(Box{.fill = {0.03f, 0.035f, 0.045f, 1}}).fill_parent();
        Label& title = add<Label>("CONTROLES", text(42));
        title.bold = true;
        title.place(Rect{104 * k, 26 * k, 0, 0});

        Column& tabs = add<Column>(6 * k);
        tabs.place(Rect{40 * k, 108 * k, 180 * k, 0});
        for (int i = 0; i < 4; ++i) {
            static const char* const names[] = {"VÍDEO", "GRÁFICOS", "TECLAS", "ÁUDIO"};
            Button& button = tabs.add<Button>(names[i], ButtonStyle(text(20)));
            button.align = Align::left, button.min_size.y = 48 * k;
            button.set_on(i == tab);
            // The page that holds the button goes.
            button.clicked.connect(*this, [this, i] { tab = i, build(); });
        }

        ScrollArea& area = add<ScrollArea>();
        area.place({0, 240 * k}, {0, 108 * k}, {1, -660 * k}, {1, -36 * k});
        rows = &area.add<Column>(5 * k);
        fill_rows();
        fill_help();
    }

    void fill_rows() {
        Label& section = rows->add<Label>("TELA", text(20), kAccent.lightened(0.2f));
        section.bold = true, section.drop = 1, section.min_size.y = 38 * k;
        auto choices = [&](std::vector<std::string> texts) {
            auto it = make<DropDown>(std::move(texts), ButtonStyle(text(18)));
            it->clips_text = true;
            return it;
        };
        row("Modo da janela", choices({"Janela", "Tela cheia", "Tela cheia exclusiva"}), {270, 38});
        row("Resolução", choices({"1920 x 1080, a do monitor principal", "1280 x 720"}), {270, 38})
            .set_disabled(true);
        row("Sincronização vertical", make<Switch>(), {52, 28}).set_on(true);
        row("Mostrar FPS", make<Switch>(), {52, 28});
        Slider& slider = row("Volume geral", make<Slider>(0.0f, 100.0f, 1.0f), {200, 24});
        Label& value = slider.parent()->add<Label>("65%", text(19));
        value.min_size.x = 70 * k, value.align = Align::right, value.bold = true;
        slider.set_value(65);
        slider.changed.connect(value, [&value](float v) { value.set_text(printf_text("%.0f%%", v)); });
        row("Nome", make<TextLine>(text(18)), {270, 0}).placeholder = "Seu nome";
        row("Progresso", make<ProgressBar>(), {270, 10}).set_value(0.4f);
        Button& measure =
            row("Medir meu PC", make<Button>("Medir e escolher gráficos", ButtonStyle(text(18))), {270, 38});
        measure.tooltip = "Mede o computador por três segundos e escolhe a qualidade que roda bem nele.";
        measure.clicked.connect(
            *this, [this] { message_box(*this, "Medição", "Este computador roda bem a qualidade alta."); });
        Grid& tiles = rows->add<Grid>(8, Vec2(8 * k));
        for (int i = 0; i < 16; ++i) tiles.add<Tile>(i < 4 ? i : 0).min_size = Vec2(84 * k);
        for (int i = 1; i <= 8; ++i)
            row(("Mais uma linha " + std::to_string(i)).c_str(), make<Switch>(), {52, 28});
    }

    void fill_help() {
        Panel& help = add<Panel>(Box{.fill = {1, 1, 1, 0.04f}}.with_pad(24 * k, 18 * k));
        help.place({1, -640 * k}, {0, 108 * k}, {1, -40 * k}, {1, -36 * k});
        Column& column = help.add<Column>(12 * k);
        column.add<Label>("MODO DA JANELA", text(36)).bold = true;
        column
            .add<Label>(
                "Como o jogo ocupa o monitor. A tela cheia exclusiva costuma dar mais quadros por segundo, "
                "mas demora mais para trocar de programa.",
                text(20), Color{1, 1, 1, 0.88f})
            .wraps = true;
        Color name = kAccent.lightened(0.2f), plain{1, 1, 1, 0.88f};
        column.add<Paragraph>(std::vector<Paragraph::Run>{
            {"Janela: ", text(19), name, true},
            {"o jogo fica em uma janela comum, que pode ser movida e mudada de tamanho.", text(19), plain,
             false}});
        column.add<Paragraph>(std::vector<Paragraph::Run>{
            {"Tela cheia: ", text(19), name, true}, {"ocupa o monitor inteiro.", text(19), plain, false}});
        Row& chips = column.add<Row>(8 * k);
        for (auto [name, color] : {std::pair{"CPU: BAIXO", Color{0.5f, 0.88f, 0.54f, 1}},
                                   {"PLACA: MÉDIO", {1, 0.82f, 0.4f, 1}},
                                   {"MEMÓRIA: ALTO", {1, 0.5f, 0.42f, 1}}}) {
            Box box{.fill = {0, 0, 0, 0.4f}, .radius = 3 * k};
            chips
                .add<Panel>(
                    box.with_border(std::max(k, 1.0f), color.with_alpha(0.5f)).with_pad(10 * k, 5 * k))
                .add<Label>(name, text(15), color);
        }
    }
};

GALLERY("controls", "Every control of the interface") { root.add<Layer>(1).add<Page>(); }

}  // namespace
