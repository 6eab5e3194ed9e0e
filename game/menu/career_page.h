#pragma once
// CARREIRA: the ranks with what each of them unlocks, the player's rank, and the player's matches. Nothing is
// changed here.
#include "game/menu/menu_page.h"

namespace game {

class Turntable;
struct RankItem;

class CareerPage : public MenuPage {
public:
    void select(int rank, int item = 0);

    bool hides_hall() const override { return true; }

protected:
    void opened() override;
    void fill() override;

private:
    // In design units; a width or height of 0 or less ends so far before the edge.
    Panel& add_panel(Rect place);
    float right_width() const;  // [pixels] of the panels beside the ranks
    void add_ranks();
    void add_summary();
    void add_stage();
    void add_statistics();
    void describe_item(Control& panel, const RankItem& item);
    void add_chips(Control& panel);
    void _make_preview(const RankItem& item);

    int _rank = -1;  // none before the page is first opened
    int _item = 0;   // of that rank
    Canvas* glow_ = nullptr;
    Turntable* stage_ = nullptr;
};

}  // namespace game
