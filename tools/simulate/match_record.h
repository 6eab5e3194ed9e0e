#pragma once
// What the fighters of one match did: how often they fought and died, of what, and which of them stood still or were
// stuck.
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "game/bots/bot.h"
#include "game/match/game_mode.h"

namespace game {

std::string doing_of(const Fighter& who);  // empty for simple fighters

class MatchRecord {
public:
    static constexpr float EVERY = 0.5f;  // [s] that pass between two looks
    explicit MatchRecord(GameMode& match);
    void look();
    void print();

private:
    struct Life {         // does the fight come to a fighter who has just appeared, but not at once?
        float born = -1;  // [s] of match_time; -1: dead
        bool met = false;
    };
    struct Stay {  // how long a fighter has been at one place
        Vec3 at{0};
        double since = 0, longest = 0;
        double stuck = 0, longest_stuck = 0;  // [s] of that time in which the fighter wanted to go on
        Vec3 there{0}, stuck_at{0};           // where each took longest
        std::string doing;
    };
    void note(const Kill& kill);
    void look_at(const Ref<Fighter>& who);
    void print_scores() const;
    void print_lives();
    void print_stays() const;

    GameMode& match_;
    std::map<std::string, std::pair<int, int>> deaths_;  // by weapon: all deaths, and those without a killer
    std::map<Ref<Fighter>, Life> lives_;
    std::vector<float> waits_;  // [s] until fighters saw their first enemy
    int born_ = 0, died_soon_ = 0;
    std::map<Ref<Fighter>, Stay> stays_;
    int looks_ = 0, fights_ = 0, walks_ = 0, waiting_ = 0;  // at bots that live, and what they did
};

}  // namespace game
