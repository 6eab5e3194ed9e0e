#pragma once
// A Game owns everything that changes: its tree, its clocks, its queue, its random generators and the state
// of every class-level service. Host and clients, or two tests, are two Games in one process.
//
// One turn of the loop:
//     events          window and input, in their three stages
//     messages        network, finished downloads
//     up to 15 steps  step callbacks, the physics world, contacts and triggers, the queue
//     one frame       timers, tweens, clips, frame callbacks, skeleton modifiers, posed callbacks, the queue,
//                     waiting sequences, scene switch, repaints, drawing
// The queue answers finished jobs first.
#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/jobs.h"
#include "engine/base/rng.h"
#include "engine/tree/object.h"

namespace engine {

inline constexpr float kStep = 1.0f / 60;

// A facility of a game, with what it does in each part of a turn. Game::state<T>() makes it and hooks it in.
class System {
public:
    virtual ~System() = default;
    virtual void events() {}
    virtual void messages() {}
    virtual void before_steps() {}
    virtual void step(float) {}  // after the step callbacks
    virtual void contacts() {}
    virtual void step_end() {}        // after the queue
    virtual void animate(float) {}    // timers and tweens first, then clips
    virtual void pose(float) {}       // after the frame callbacks: skeleton modifiers, then posed callbacks
    virtual void frame_end(float) {}  // after the queue: waiting sequences
    virtual void repaint(float) {}
    virtual void draw(float) {}
};

class Game {
public:
    Game();
    ~Game();
    Game(const Game&) = delete;

    static Game& current();
    static bool has_current();
    struct Use {  // makes a game the current one for a scope; turn() does so by itself
        explicit Use(Game& game);
        ~Use();
        Game* before;
    };

    Object& root() { return *root_; }
    Object* scene() const { return scene_.get(); }

    // The state of a class-level service: made at its first use, and gone with the game.
    template <class T>
    T& state() {
        size_t slot = slot_of<T>();
        if (slot >= states_.size()) states_.resize(slot + 1);
        if (!states_[slot]) {
            auto made = std::make_unique<Held<T>>(*this);
            T& it = made->value;
            states_[slot] = std::move(made);
            made_order_.push_back(slot);
            if constexpr (std::derived_from<T, System>) systems_.push_back(&it);
        }
        return static_cast<Held<T>&>(*states_[slot]).value;
    }
    // The same for the state of a match: each new scene begins with a new one.
    template <class T>
    T& scene_state() {
        static_assert(!std::derived_from<T, System>);
        T& it = state<T>();
        states_[slot_of<T>()]->ends_with_scene = true;
        return it;
    }

    // --- time ----------------------------------------------------------------------------------------------
    void turn(double elapsed);  // seconds since the last turn
    void run(double seconds);   // without a display: one frame after each step, as fast as it can
    int serve();  // without a display, in real time, until the game wants to quit; returns its exit code
    double time() const { return time_; }                // [s] of steps; stops in a pause
    double frame_time() const { return frame_time_; }    // [s] of frames; goes on in a pause
    double turn_length() const { return turn_length_; }  // [s] since the turn before
    int64_t step_number() const { return step_number_; }
    int64_t frame_number() const { return frame_number_; }
    float fraction() const { return fraction_; }  // of the way between the last two steps, for drawing
    bool in_step() const { return in_step_; }
    bool paused = false;
    double speed = 1;  // slow motion, for looking at things

    // --- the queue -----------------------------------------------------------------------------------------
    void later(std::function<void()> fn);                        // at the end of the step or frame
    void later(const Object& target, std::function<void()> fn);  // dropped when the target is gone
    void run_queue();  // called by the loop, and by tests that run no loop

    // --- work on other threads -----------------------------------------------------------------------------
    // Runs `work` on a worker; `answer` is then called through the queue of this game. The work holds its data by
    // value: it goes on when the game or the target is gone, and only the answer is dropped.
    void start_job(std::function<void()> work, std::function<void()> answer = {});
    void start_job(const Object& target, std::function<void()> work, std::function<void()> answer);
    void finish_jobs();  // waits for all jobs and calls their answers: for tests and for the end of a load

    // --- groups and scenes ---------------------------------------------------------------------------------
    std::vector<Object*> group(Group group) const;  // a copy, in the order of joining
    Object* first(Group group) const;
    void register_scene(std::string name, std::function<std::unique_ptr<Object>()> make);
    // At the end of the frame: frees the old tree, then builds the new.
    void change_scene(std::string_view name);
    void restart_scene();
    void no_scene();
    const std::string& scene_name() const { return scene_name_; }
    std::vector<std::string> scenes() const;

    // Offers an event to the objects of the tree, the last painted first; true when one took it.
    bool offer_input(const InputEvent& event, bool early_stage);

    void quit(int code = 0) { quit_ = true, exit_code_ = code; }
    bool wants_to_quit() const { return quit_; }
    int exit_code() const { return exit_code_; }

    // Seeded with the match; until loading ends, only the mode and its map take numbers from it.
    Rng match_rng;
    Rng fx_rng;  // for effects, spread, pitches, bots, loot

private:
    friend class Object;
    struct AnyState {
        virtual ~AnyState() = default;
        bool ends_with_scene = false;
    };
    template <class T>
    struct Held : AnyState {
        explicit Held(Game& game) : value(make_value(game)) {}
        static T make_value(Game& game) {
            if constexpr (std::is_constructible_v<T, Game&>)
                return T(game);
            else
                return (void)game, T();
        }
        T value;
    };
    static size_t next_slot();
    template <class T>
    static size_t slot_of() {
        static const size_t slot = next_slot();
        return slot;
    }

    void one_step();
    void one_frame(float dt);
    void switch_scene();
    void end_scene_states();

    std::vector<std::unique_ptr<AnyState>> states_;
    std::vector<size_t> made_order_;
    std::vector<System*> systems_;
    std::unique_ptr<Object> root_;
    Ref<Object> scene_;
    std::string scene_name_;
    std::function<void()> next_scene_;
    std::map<std::string, std::function<std::unique_ptr<Object>()>, std::less<>> scene_makers_;

    struct Call {
        bool bound;
        Ref<Object> target;
        std::function<void()> fn;
    };
    std::vector<Call> queue_;
    Jobs jobs_;
    std::array<std::vector<Object*>, size_t(Group::count)> groups_;
    std::vector<Ref<Object>> last_runners_;

    double backlog_ = 0, time_ = 0, frame_time_ = 0, turn_length_ = 0;
    int64_t step_number_ = 0, frame_number_ = 0;
    uint32_t round_ = 0;  // counts the rounds of step and frame callbacks
    float fraction_ = 1;
    bool in_step_ = false, in_queue_ = false, quit_ = false;
    int exit_code_ = 0;
};

}  // namespace engine
