#pragma once
// Things that are made or loaded once and then shared by their key. Any thread may ask, and workers can make things
// ahead. A cache is declared with how long it keeps them:
//
//     Cache<std::string, ModelPtr> models{Lifetime::run};
//     ModelPtr model = models.get(path, [&] { return read(path); });
#include <algorithm>
#include <condition_variable>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <utility>

#include "engine/base/jobs.h"

namespace engine {

enum class Lifetime {
    run,    // for all games, until the program ends or AnyCache::clear_all() is called
    owner,  // as long as the game, match or object that has the cache
};

class AnyCache {
public:
    static void clear_all();  // clears those that last for the run: packs were mounted, or a test begins
    // To be called while no other thread asks; waits for workers that are making something.
    virtual void clear() = 0;

protected:
    explicit AnyCache(Lifetime lifetime);
    virtual ~AnyCache();
    AnyCache(const AnyCache&) = delete;
};

template <class Key, class Value>
class Cache : public AnyCache {
public:
    explicit Cache(Lifetime lifetime) : AnyCache(lifetime) {}

    // The value is made at the first request, by the thread that asks, unless a worker is making it: then the thread
    // waits for that worker. A value that is made from another thing may name that as its `source`, and lasts no
    // longer; the key then holds the source's address. The value keeps its place in memory until it goes.
    template <class Make>
    const Value& get(const Key& key, Make&& make, const std::shared_ptr<const void>& source = nullptr) {
        std::unique_lock lock(shelf_->mutex);
        return shelf_->value(lock, key, make, source);
    }
    // The same for workers, which may still ask while the cache is being cleared.
    template <class Make>
    Value copy(const Key& key, Make&& make) {
        std::unique_lock lock(shelf_->mutex);
        return shelf_->value(lock, key, make, nullptr);
    }

    void make_ahead(const Key& key, std::function<Value()> make) {  // on a worker
        {
            std::lock_guard lock(shelf_->mutex);
            auto [entry, is_new] = shelf_->entries.try_emplace(key);
            if (!is_new) return;
            entry->second.wanted = std::move(make);
        }
        Jobs::run([shelf = shelf_, key] {
            std::unique_lock lock(shelf->mutex);
            auto found = shelf->entries.find(key);
            if (found != shelf->entries.end() && found->second.wanted)
                shelf->fill(lock, found->second, std::exchange(found->second.wanted, {}));
        });
    }
    // Hands over the value if it is there or was asked for ahead, and forgets it. Nothing when it was never asked
    // for.
    std::optional<Value> take(const Key& key) {
        std::unique_lock lock(shelf_->mutex);
        auto found = shelf_->entries.find(key);
        if (found == shelf_->entries.end()) return {};
        Entry& entry = found->second;
        if (entry.wanted) shelf_->fill(lock, entry, std::exchange(entry.wanted, {}));
        shelf_->made.wait(lock, [&] { return !entry.busy; });
        std::optional<Value> value = std::move(entry.value);
        shelf_->entries.erase(found);
        return value;
    }

    bool ready(const Key& key) const {
        std::lock_guard lock(shelf_->mutex);
        auto found = shelf_->entries.find(key);
        return found != shelf_->entries.end() && found->second.value;
    }
    size_t size() const {
        std::lock_guard lock(shelf_->mutex);
        return shelf_->entries.size();
    }
    void clear() override {
        std::unique_lock lock(shelf_->mutex);
        std::erase_if(shelf_->entries, [](const auto& it) { return !it.second.busy; });
        shelf_->made.wait(lock, [&] {
            return std::ranges::none_of(shelf_->entries, [](const auto& it) { return it.second.busy; });
        });
        shelf_->entries.clear();
    }

private:
    struct Entry {
        std::optional<Value> value;
        std::function<Value()> wanted;  // asked for ahead, and not begun yet
        bool busy = false;              // some thread makes it
        std::weak_ptr<const void> source;
        bool has_source = false;
        bool lost() const { return has_source && source.expired() && !busy; }
    };
    struct Shelf {  // shared, since workers hold it too
        std::mutex mutex;
        std::condition_variable made;
        std::map<Key, Entry> entries;

        template <class Make>
        const Value& value(std::unique_lock<std::mutex>& lock, const Key& key, Make&& make,
                           const std::shared_ptr<const void>& source) {
            if (source) sweep(key);
            Entry& entry = entries[key];
            if (source) entry.source = source, entry.has_source = true;
            made.wait(lock, [&] { return !entry.busy; });
            if (!entry.value) fill(lock, entry, make);
            return *entry.value;
        }
        template <class Make>
        void fill(std::unique_lock<std::mutex>& lock, Entry& entry, Make&& make) {
            entry.busy = true;
            entry.wanted = {};
            lock.unlock();
            Value value = make();
            lock.lock();
            entry.value = std::move(value);
            entry.busy = false;
            made.notify_all();
        }
        void sweep(const Key& key) {  // looks at all keys only where one is missing
            auto found = entries.find(key);
            if (found == entries.end() || found->second.lost())
                std::erase_if(entries, [](const auto& it) { return it.second.lost(); });
        }
    };
    std::shared_ptr<Shelf> shelf_ = std::make_shared<Shelf>();
};

}  // namespace engine
