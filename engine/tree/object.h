#pragma once
// The scene graph, a tree of living things. A parent owns its children; adding a child runs its enter and
// ready callbacks at once, inside the call that adds. Freeing waits for the end of the step or frame.
//
//     auto lamp = make<Lamp>();      // make, set fields, add, then place
//     lamp->energy = 3;
//     Lamp& there = room.add(std::move(lamp));
//
// Callbacks are called only where a class has them: override them in public and make objects with make<T>().
#include <cassert>
#include <concepts>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/tree/ref.h"

namespace engine {

class Game;
struct InputEvent;

enum class Group : uint8_t { game_mode, damageable, usable, loot, chest, supply_drop, nav_source, count };

class Object {
public:
    Object();
    virtual ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    std::string name;

    // --- callbacks -----------------------------------------------------------------------------------------
    virtual void enter() {}       // parents are called first
    virtual void ready() {}       // children are called first
    virtual void leave() {}       // also when the whole scene goes
    virtual void step(float) {}   // 60 times a second
    virtual void frame(float) {}  // once a drawn frame
    // True: it takes the event, and nobody else gets it.
    virtual bool early_input(const InputEvent&) { return false; }
    virtual bool leftover_input(const InputEvent&) { return false; }

    // --- the tree ------------------------------------------------------------------------------------------
    template <class T>
    T& add(std::unique_ptr<T> child) {
        T& it = *child;
        adopt(std::move(child));
        return it;
    }
    template <class T, class... A>
    T& add(A&&... arguments);            // make<T>(arguments...) and add
    std::unique_ptr<Object> take_out();  // out of its parent, still alive
    void move_to(Object& new_parent);    // leaves and enters again
    void move_to_front();                // becomes the last child, painted over the others
    Object* parent() const { return parent_; }
    const std::vector<Object*>& children() const { return children_; }
    bool inside() const { return game_ != nullptr; }  // it is part of a game's tree
    Game& game() const {
        assert(game_);
        return *game_;
    }
    bool is_below(const Object& other) const;  // also true for the object itself

    void free();                               // at the end of the step or frame
    void free_now();                           // only outside the tree, and where a comment allows it
    bool freed() const { return freed_; }      // free() has been called
    uint64_t id() const { return life_->id; }  // never used again

    // --- what it takes part in -----------------------------------------------------------------------------
    void set_steps(bool on);  // step callbacks, where the class has them
    void set_frames(bool on);
    void set_runs_when_paused(bool on) { runs_when_paused_ = on; }  // for itself and all below
    bool running() const;                                           // false while a pause stops it
    void set_runs_last(bool on) { runs_last_ = on; }                // after all others of the step and frame
    void join(Group group);
    void leave_group(Group group);
    bool is_in(Group group) const { return groups_ & (1u << unsigned(group)); }
    // Has no callbacks and no groups, so that it may be merged away.
    bool is_plain() const { return !has_callbacks_ && !groups_; }

    // Runs fn at the end of the current step or frame, in the order of asking; dropped when this object is
    // gone.
    void later(std::function<void()> fn);

    // --- searching below, depth first in the order of the children -----------------------------------------
    template <class T>
    T* find(std::string_view pattern = "*") const {  // by name: "Roda_*", "*mira*"; the first of that type
        T* found = nullptr;
        walk([&](Object& o) {
            if (auto* it = dynamic_cast<T*>(&o); it && matches(o.name, pattern)) found = it;
            return found == nullptr;
        });
        return found;
    }
    template <class T>
    std::vector<T*> find_all(std::string_view pattern = "*") const {
        std::vector<T*> found;
        walk([&](Object& o) {
            if (auto* it = dynamic_cast<T*>(&o); it && matches(o.name, pattern)) found.push_back(it);
            return true;
        });
        return found;
    }
    // Visits all objects below; ends when `visit` returns false.
    bool walk(const std::function<bool(Object&)>& visit) const;
    static bool matches(std::string_view name, std::string_view pattern);
    template <class T>
    T* nearest_above() const {  // the nearest object of that type above this one
        for (Object* o = parent_; o; o = o->parent_)
            if (auto* it = dynamic_cast<T*>(o)) return it;
        return nullptr;
    }

protected:
    virtual void parent_changed();  // this object, or one above it, has another parent now
    virtual void parent_moved();    // the place of something above it changed

private:
    template <class T, class... A>
    friend std::unique_ptr<T> make(A&&... arguments);
    friend const std::shared_ptr<detail::Life>& detail::life_of(const Object&);
    friend class Game;

    enum Callback : uint8_t { steps = 1, frames = 2, early = 4, leftover = 8 };
    void adopt(std::unique_ptr<Object> child);
    void enter_tree(Game& game);
    void ready_tree();
    void leave_tree();
    void count(int by_steps, int by_frames, int by_input);
    bool is_busy() const { return steppers_ || framers_; }
    void list_busy(Object& child);  // or takes it off the list
    // Children may come, go and change places meanwhile; one may be visited twice.
    template <class Visit>
    static void each(const std::vector<Object*>& children, Visit visit);
    void call_steps(float dt, bool held);  // held by a pause
    void call_frames(float dt, bool held);
    bool offer_input(const InputEvent& event, bool early_stage, bool held);

    std::vector<Object*> children_;  // owned
    // The children that have steps or frames, or something below them that has, in the same order. The loop
    // asks no others: hundreds of doors and things on the ground cost nothing.
    std::vector<Object*> busy_;
    Object* parent_ = nullptr;
    Game* game_ = nullptr;
    std::shared_ptr<detail::Life> life_;
    // Callbacks here and below.
    int steppers_ = 0, framers_ = 0, listeners_ = 0;
    // The last round in which the loop called this object: once a round, wherever it moves meanwhile.
    uint32_t round_ = 0;
    uint16_t groups_ = 0;
    uint8_t callbacks_ = 0;  // what the class has
    uint8_t switched_off_ = 0;
    bool has_callbacks_ = false;
    bool freed_ = false;
    bool runs_when_paused_ = false;
    bool runs_last_ = false;
    bool is_ready_ = false;
};

template <class T, class... A>
std::unique_ptr<T> make(A&&... arguments) {
    static_assert(std::derived_from<T, Object>);
    auto it = std::make_unique<T>(std::forward<A>(arguments)...);
    Object& o = *it;
    // A member function that a class has not overridden keeps the type of Object's.
    if constexpr (!std::is_same_v<decltype(&T::step), void (Object::*)(float)>) o.callbacks_ |= Object::steps;
    if constexpr (!std::is_same_v<decltype(&T::frame), void (Object::*)(float)>)
        o.callbacks_ |= Object::frames;
    if constexpr (!std::is_same_v<decltype(&T::early_input), bool (Object::*)(const InputEvent&)>)
        o.callbacks_ |= Object::early;
    if constexpr (!std::is_same_v<decltype(&T::leftover_input), bool (Object::*)(const InputEvent&)>)
        o.callbacks_ |= Object::leftover;
    o.has_callbacks_ = o.callbacks_ != 0;
    o.steppers_ = (o.callbacks_ & Object::steps) != 0;
    o.framers_ = (o.callbacks_ & Object::frames) != 0;
    o.listeners_ = (o.callbacks_ & (Object::early | Object::leftover)) != 0;
    return it;
}

template <class T, class... A>
T& Object::add(A&&... arguments) {
    return add(make<T>(std::forward<A>(arguments)...));
}

}  // namespace engine
