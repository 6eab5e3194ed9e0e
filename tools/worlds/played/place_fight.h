#pragma once
// A deathmatch at one place of the island of battle royale, and then at the next: how do fights go there, and which
// bots get stuck? Bots roam between its chests.
//
//     fight.go_to(*fight.find("Porto"));     // everybody begins anew there
#include "game/match/deathmatch/tdm_mode.h"

class PlaceFight : public game::TdmMode {
public:
    explicit PlaceFight(std::string first = {}) : first_(std::move(first)) {}

    struct Place {
        game::MapPlace at;
        std::vector<game::ChestSpot> chests;
    };
    const std::vector<Place>& places() const { return places_; }  // those with chests, once it is loaded
    const Place* find(std::string_view name) const;               // that begins so
    const Place& now() const { return *now_; }
    void go_to(const Place& place);
    game::ObjectiveSpot get_objective_spot(const game::Fighter& bot) override;

protected:
    void prepare() override;
    engine::Sequence ready_ground() override;

private:
    void gather_places();
    void choose_spots(const Place& place);
    std::string first_;
    std::vector<Place> places_;
    const Place* now_ = nullptr;
};
