#include "engine/tree/object.h"

#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <ctime>
#include <typeinfo>
#ifdef __GNUG__
#include <cxxabi.h>
#endif

#include "engine/base/log.h"
#include "engine/base/prof.h"
#include "engine/tree/game.h"

namespace engine {

namespace {
std::atomic<uint64_t> next_id{1};

std::string kind_of(const Object& object) {
    const char* name = typeid(object).name();
#ifdef __GNUG__
    if (char* plain = abi::__cxa_demangle(name, nullptr, nullptr, nullptr)) {
        std::string kind = plain;
        std::free(plain);
        return kind;
    }
#endif
    return name;
}

// Time of this thread's own work, so that a busy machine doesn't blame the object that it interrupts.
double worked_milliseconds() {
#ifdef CLOCK_THREAD_CPUTIME_ID
    timespec it{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &it);
    return double(it.tv_sec) * 1000 + double(it.tv_nsec) / 1e6;
#else
    return 0;
#endif
}

// While profiling is on, logs names of objects whose callback takes a good part of a frame.
template <class Call>
void watched(const Object& object, const char* what, Call call) {
    constexpr int64_t kSlow = 4000;  // microseconds
    int64_t began = Prof::start();
    if (!began) return call();
    const Ref<Object> who(const_cast<Object*>(&object));  // it may be gone afterwards
    const double worked = worked_milliseconds();
    call();
    if (int64_t took = Prof::start() - began; took > kSlow)
        say("[lento] {} of {}: {:.1f} ms, {:.1f} of them at work", what,
            who ? kind_of(*who) + " \"" + who->name + "\"" : "something that is gone", double(took) / 1000,
            worked_milliseconds() - worked);
}
}  // namespace

const std::shared_ptr<detail::Life>& detail::life_of(const Object& object) { return object.life_; }

Object::Object() : life_(std::make_shared<detail::Life>(detail::Life{this, next_id++})) {}

Object::~Object() {
    assert(!inside());
    life_->object = nullptr;
    while (!children_.empty()) {
        Object* last = children_.back();
        children_.pop_back();
        delete last;
    }
}

void Object::adopt(std::unique_ptr<Object> child) {
    Object* it = child.release();
    assert(it->parent_ == nullptr && !is_below(*it));
    it->parent_ = this;
    children_.push_back(it);
    if (it->is_busy()) busy_.push_back(it);
    count(it->steppers_, it->framers_, it->listeners_);
    it->parent_changed();
    if (game_) {
        it->enter_tree(*game_);
        it->ready_tree();
    }
}

std::unique_ptr<Object> Object::take_out() {
    assert(parent_);
    if (game_) leave_tree();
    std::erase(parent_->children_, this);
    std::erase(parent_->busy_, this);
    parent_->count(-steppers_, -framers_, -listeners_);
    parent_ = nullptr;
    parent_changed();
    return std::unique_ptr<Object>(this);
}

void Object::move_to(Object& new_parent) {
    auto self = take_out();
    new_parent.adopt(std::move(self));
}

void Object::move_to_front() {
    auto& siblings = parent_->children_;
    auto it = std::find(siblings.begin(), siblings.end(), this);
    std::rotate(it, it + 1, siblings.end());
    parent_->list_busy(*this);
}

bool Object::is_below(const Object& other) const {
    for (const Object* o = this; o; o = o->parent_)
        if (o == &other) return true;
    return false;
}

void Object::enter_tree(Game& game) {
    if (game_) return;  // a parent's enter callback has added it already
    game_ = &game;
    for (size_t g = 0; g < size_t(Group::count); ++g)
        if (groups_ & (1u << g)) game.groups_[g].push_back(this);
    enter();
    each(children_, [&](Object& child) { child.enter_tree(game); });
}

void Object::ready_tree() {
    if (is_ready_ || !game_) return;
    is_ready_ = true;
    each(children_, [](Object& child) { child.ready_tree(); });
    ready();
}

void Object::leave_tree() {
    for (size_t i = children_.size(); i-- > 0;)
        if (i < children_.size() && children_[i]->game_) children_[i]->leave_tree();
    leave();
    for (size_t g = 0; g < size_t(Group::count); ++g)
        if (groups_ & (1u << g)) std::erase(game_->groups_[g], this);
    game_ = nullptr;
    is_ready_ = false;
}

void Object::free() {
    if (freed_) return;
    freed_ = true;
    Game& game = game_ ? *game_ : Game::current();
    game.later(*this, [this] { free_now(); });
}

void Object::free_now() {
    if (parent_)
        take_out();  // the owner that it returns ends it here
    else
        delete this;
}

bool Object::running() const {
    if (!game_ || !game_->paused) return true;
    for (const Object* o = this; o; o = o->parent_)
        if (o->runs_when_paused_) return true;
    return false;
}

void Object::count(int by_steps, int by_frames, int by_input) {
    if (!by_steps && !by_frames && !by_input) return;
    for (Object* o = this; o; o = o->parent_) {
        const bool was_busy = o->is_busy();
        o->steppers_ += by_steps, o->framers_ += by_frames, o->listeners_ += by_input;
        if (o->parent_ && o->is_busy() != was_busy) o->parent_->list_busy(*o);
    }
}

void Object::list_busy(Object& child) {
    std::erase(busy_, &child);
    if (!child.is_busy()) return;
    auto place = busy_.begin();
    for (auto it = children_.begin(); *it != &child; ++it)
        if (place != busy_.end() && *place == *it) ++place;
    busy_.insert(place, &child);
}

void Object::set_steps(bool on) {
    bool is_on = !(switched_off_ & steps);
    if (!(callbacks_ & steps) || is_on == on) return;
    switched_off_ ^= steps;
    count(on ? 1 : -1, 0, 0);
}

void Object::set_frames(bool on) {
    bool is_on = !(switched_off_ & frames);
    if (!(callbacks_ & frames) || is_on == on) return;
    switched_off_ ^= frames;
    count(0, on ? 1 : -1, 0);
}

void Object::join(Group group) {
    if (is_in(group)) return;
    groups_ = uint16_t(groups_ | (1u << unsigned(group)));
    if (game_) game_->groups_[size_t(group)].push_back(this);
}

void Object::leave_group(Group group) {
    if (!is_in(group)) return;
    groups_ = uint16_t(groups_ & ~(1u << unsigned(group)));
    if (game_) std::erase(game_->groups_[size_t(group)], this);
}

void Object::later(std::function<void()> fn) {
    (game_ ? *game_ : Game::current()).later(*this, std::move(fn));
}

template <class Visit>
void Object::each(const std::vector<Object*>& children, Visit visit) {
    for (size_t i = 0; i < children.size(); ++i) {
        Object* child = children[i];
        visit(*child);
        if (i >= children.size() || children[i] != child)
            i = size_t(-1);  // somebody went elsewhere: from the start
    }
}

void Object::call_steps(float dt, bool held) {
    if (round_ == game_->round_) return;
    round_ = game_->round_;
    held = held && !runs_when_paused_;
    if (!held && (callbacks_ & steps) && !(switched_off_ & steps)) {
        if (runs_last_)
            game_->last_runners_.push_back(this);
        else
            watched(*this, "step", [&] { step(dt); });
    }
    each(busy_, [&](Object& child) {
        if (child.steppers_ && child.game_) child.call_steps(dt, held);
    });
}

void Object::call_frames(float dt, bool held) {
    if (round_ == game_->round_) return;
    round_ = game_->round_;
    held = held && !runs_when_paused_;
    if (!held && (callbacks_ & frames) && !(switched_off_ & frames)) {
        if (runs_last_)
            game_->last_runners_.push_back(this);
        else
            watched(*this, "frame", [&] { frame(dt); });
    }
    each(busy_, [&](Object& child) {
        if (child.framers_ && child.game_) child.call_frames(dt, held);
    });
}

bool Object::offer_input(const InputEvent& event, bool early_stage, bool held) {
    if (listeners_ == 0) return false;
    held = held && !runs_when_paused_;
    for (size_t i = children_.size(); i-- > 0;)
        if (i < children_.size() && children_[i]->offer_input(event, early_stage, held)) return true;
    if (held) return false;
    if (early_stage) return (callbacks_ & early) && early_input(event);
    return (callbacks_ & leftover) && leftover_input(event);
}

void Object::parent_changed() {
    for (Object* child : children_) child->parent_changed();
}

void Object::parent_moved() {
    for (Object* child : children_) child->parent_moved();
}

bool Object::walk(const std::function<bool(Object&)>& visit) const {
    for (size_t i = 0; i < children_.size(); ++i) {  // a visit may add some
        Object* child = children_[i];
        if (!visit(*child) || !child->walk(visit)) return false;
    }
    return true;
}

bool Object::matches(std::string_view name, std::string_view pattern) {
    size_t n = 0, p = 0, star = std::string_view::npos, resume = 0;
    while (n < name.size()) {
        if (p < pattern.size() && pattern[p] == '*')
            star = p++, resume = n;
        else if (p < pattern.size() && pattern[p] == name[n])
            ++p, ++n;
        else if (star != std::string_view::npos)
            p = star + 1, n = ++resume;
        else
            return false;
    }
    while (p < pattern.size() && pattern[p] == '*') ++p;
    return p == pattern.size();
}

}  // namespace engine
