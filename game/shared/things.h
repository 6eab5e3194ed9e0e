#pragma once
// One number for each thing that lies or stands about and can be taken or opened, the same on every machine: items,
// chests, crates and boxes share a counter. The host gives the next number; clients take over what they are told.
//
//     Things::current().add(item);                        // host
//     Things::current().add(item, message.id);            // client
//     if (auto* chest = Things::current().find<ChestBody>(message.id)) chest->open();
#include <map>
#include <vector>

#include "engine/tree/game.h"
#include "engine/tree/ref.h"

namespace game {
using namespace engine;

struct Thing {
    int net_id = 0;  // 0: it has none
};

class Things {
public:
    int take() { return next_++; }                           // a number for a thing that is listed elsewhere
    void taken(int id) { next_ = std::max(next_, id + 1); }  // the host has given this number away

    template <class T>
    void add(T& thing, int id) {
        thing.net_id = id;
        taken(id);
        by_id_[id] = &thing;
    }
    template <class T>
    void add(T& thing) {
        add(thing, next_);
    }
    template <class T>
    T* find(int id) const {  // null when it is gone, about to go or of another type
        const auto it = by_id_.find(id);
        return it == by_id_.end() ? nullptr : still<T>(it->second);
    }
    template <class T>
    std::vector<T*> all() const {  // in the order of their numbers
        std::vector<T*> found;
        for (const auto& [id, thing] : by_id_)
            if (T* it = still<T>(thing)) found.push_back(it);
        return found;
    }
    void forget(const Thing& thing) { by_id_.erase(thing.net_id); }

    static Things& current() { return Game::current().scene_state<Things>(); }

private:
    template <class T>
    static T* still(const Ref<Object>& thing) {
        return thing && !thing->freed() ? dynamic_cast<T*>(thing.get()) : nullptr;
    }
    std::map<int, Ref<Object>> by_id_;
    int next_ = 1;
};

}  // namespace game
