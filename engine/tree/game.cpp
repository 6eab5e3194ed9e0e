#include "engine/tree/game.h"

#include <algorithm>
#include <chrono>
#include <csignal>
#include <thread>

#include "engine/base/log.h"
#include "engine/tree/job_pace.h"
#include "engine/tree/systems.h"

namespace engine {

namespace {
Game* current_game = nullptr;
constexpr int kMostSteps = 15;  // in a turn; further backlog is dropped
}  // namespace

Game::Use::Use(Game& game) : before(current_game) { current_game = &game; }
Game::Use::~Use() { current_game = before; }

Game& Game::current() {
    assert(current_game);
    return *current_game;
}
bool Game::has_current() { return current_game != nullptr; }

size_t Game::next_slot() {
    static size_t slots = 0;
    return slots++;
}

Game::Game() {
    if (!current_game) current_game = this;
    Use use(*this);
    state<TimeSystem>();
    state<Blending>();
    root_ = make<Object>();
    root_->name = "root";
    root_->enter_tree(*this);
    root_->ready_tree();
}

Game::~Game() {
    {
        Use use(*this);
        root_->leave_tree();
        root_.reset();
        queue_.clear();
        jobs_.drop();
        next_scene_ = {};
        for (size_t i = made_order_.size(); i-- > 0;) states_[made_order_[i]].reset();
    }
    if (current_game == this) current_game = nullptr;
}

void Game::turn(double elapsed) {
    Use use(*this);
    for (size_t i = 0; i < systems_.size(); ++i) systems_[i]->events();
    for (size_t i = 0; i < systems_.size(); ++i) systems_[i]->messages();

    turn_length_ = elapsed;
    elapsed = std::clamp(elapsed, 0.0, double(kMostSteps) * kStep) * speed;
    backlog_ += elapsed;
    for (size_t i = 0; i < systems_.size(); ++i) systems_[i]->before_steps();
    int steps = std::min(int(backlog_ / kStep + 1e-6), kMostSteps);
    for (int i = 0; i < steps; ++i) one_step();
    backlog_ = std::clamp(backlog_ - steps * double(kStep), 0.0, double(kStep));
    fraction_ = float(backlog_ / kStep);
    one_frame(float(elapsed));
}

void Game::run(double seconds) {
    int steps = int(seconds / kStep + 0.5);
    for (int i = 0; i < steps && !quit_; ++i) {
        backlog_ = 0;
        turn(kStep / speed);
        fraction_ = 1;
    }
}

// Also ends when the system asks for it. Without a scene nothing moves, and it need not wake for each turn.
int Game::serve() {
    using Steady = std::chrono::steady_clock;
    constexpr auto kTurn = std::chrono::duration_cast<Steady::duration>(std::chrono::duration<double>(kStep));
    constexpr int kTurnsAtRest = 6;
    static volatile std::sig_atomic_t asked_to_end;
    asked_to_end = 0;
    const auto end = [](int) { asked_to_end = 1; };
    for (int signal : {SIGTERM, SIGINT}) std::signal(signal, end);
#ifdef SIGHUP  // the terminal was closed; whoever calls with nohup wants it to go on
    if (std::signal(SIGHUP, end) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
#endif
    for (Steady::time_point due = Steady::now(); !quit_;) {
        const int turns = scene_ ? 1 : kTurnsAtRest;
        due = std::max(due + turns * kTurn, Steady::now() - kMostSteps * kTurn);
        std::this_thread::sleep_until(due);
        for (int i = 0; i < turns && !quit_; ++i) turn(kStep);
        if (asked_to_end) quit();
    }
    return exit_code_;
}

void Game::one_step() {
    in_step_ = true;
    ++step_number_;
    if (!paused) time_ += kStep;
    ++round_;
    root_->call_steps(kStep, paused);
    for (auto& last : std::exchange(last_runners_, {}))
        if (last) last->step(kStep);
    for (size_t i = 0; i < systems_.size(); ++i) systems_[i]->step(kStep);
    for (size_t i = 0; i < systems_.size(); ++i) systems_[i]->contacts();
    run_queue();
    for (size_t i = 0; i < systems_.size(); ++i) systems_[i]->step_end();
    in_step_ = false;
}

void Game::one_frame(float dt) {
    ++frame_number_;
    if (!paused) frame_time_ += dt;
    for (size_t i = 0; i < systems_.size(); ++i) systems_[i]->animate(dt);
    ++round_;
    root_->call_frames(dt, paused);
    for (auto& last : std::exchange(last_runners_, {}))
        if (last) last->frame(dt);
    for (size_t i = 0; i < systems_.size(); ++i) systems_[i]->pose(dt);
    run_queue();
    for (size_t i = 0; i < systems_.size(); ++i) systems_[i]->frame_end(dt);
    switch_scene();
    for (size_t i = 0; i < systems_.size(); ++i) systems_[i]->repaint(dt);
    for (size_t i = 0; i < systems_.size(); ++i) systems_[i]->draw(dt);
}

void Game::later(std::function<void()> fn) { queue_.push_back({false, {}, std::move(fn)}); }

void Game::later(const Object& target, std::function<void()> fn) {
    queue_.push_back({true, Ref<Object>(const_cast<Object*>(&target)), std::move(fn)});
}

void Game::run_queue() {
    if (in_queue_) return;  // asked by one of its calls: the rest follows anyway
    in_queue_ = true;
    Use use(*this);
    jobs_.answer();
    for (size_t i = 0; i < queue_.size(); ++i) {  // calls added meanwhile run in the same go
        Call call = std::move(queue_[i]);
        if (!call.bound || call.target) call.fn();
    }
    queue_.clear();
    in_queue_ = false;
}

void Game::start_job(std::function<void()> work, std::function<void()> answer) {
    if (!state<JobPace>().at_once) return jobs_.start(std::move(work), std::move(answer));
    work();
    if (answer) later(std::move(answer));
}

void Game::start_job(const Object& target, std::function<void()> work, std::function<void()> answer) {
    start_job(std::move(work),
              [target = Ref<Object>(const_cast<Object*>(&target)), answer = std::move(answer)] {
                  if (target) answer();
              });
}

void Game::finish_jobs() {
    Use use(*this);
    jobs_.finish();
    run_queue();
}

std::vector<Object*> Game::group(Group group) const { return groups_[size_t(group)]; }

Object* Game::first(Group group) const {
    const auto& all = groups_[size_t(group)];
    return all.empty() ? nullptr : all.front();
}

void Game::register_scene(std::string name, std::function<std::unique_ptr<Object>()> make) {
    scene_makers_[std::move(name)] = std::move(make);
}

std::vector<std::string> Game::scenes() const {
    std::vector<std::string> names;
    for (const auto& [name, make] : scene_makers_) names.push_back(name);
    return names;
}

void Game::change_scene(std::string_view name) {
    auto it = scene_makers_.find(name);
    if (it == scene_makers_.end()) {
        complain("There is no scene \"{}\"", name);
        return;
    }
    next_scene_ = [this, name = it->first, make = it->second] {
        scene_name_ = name;
        auto scene = make();
        scene_ = scene.get();  // its enter callbacks may ask for it
        root_->add(std::move(scene));
    };
}

void Game::restart_scene() { change_scene(scene_name_); }

void Game::no_scene() {
    next_scene_ = [this] { scene_name_.clear(); };
}

void Game::switch_scene() {
    if (!next_scene_) return;
    auto build = std::exchange(next_scene_, {});
    if (scene_) scene_->free_now();
    run_queue();
    end_scene_states();
    paused = false;
    build();
    run_queue();
    if (!scene_) return;
    // Its first picture shows it as its first frame leaves it, not as it was put together.
    ++round_;
    scene_->call_frames(kStep, false);
    for (auto& last : std::exchange(last_runners_, {}))
        if (last) last->frame(kStep);
    for (size_t i = 0; i < systems_.size(); ++i) systems_[i]->pose(kStep);
    run_queue();
}

void Game::end_scene_states() {
    for (size_t i = made_order_.size(); i-- > 0;) {
        auto& it = states_[made_order_[i]];
        if (!it->ends_with_scene) continue;
        it.reset();
        made_order_.erase(made_order_.begin() + std::ptrdiff_t(i));
    }
}

bool Game::offer_input(const InputEvent& event, bool early_stage) {
    Use use(*this);
    return root_->offer_input(event, early_stage, paused);
}

}  // namespace engine
