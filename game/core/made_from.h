#pragma once
// Materials that are made from others, once each, and kept for as long as their source lives.
#include <map>
#include <memory>
#include <utility>

#include "engine/data/material.h"

namespace game {
using namespace engine;

template <class Key = int>
class MadeFrom {
public:
    template <class Make>
    MaterialPtr get(const MaterialPtr& source, const Key& key, Make make) {
        auto found = made_.find({source.get(), key});
        if (found != made_.end() && !found->second.source.expired()) return found->second.material;
        std::erase_if(made_, [](const auto& it) { return it.second.source.expired(); });
        MaterialPtr material = make(*source);
        made_[{source.get(), key}] = {source, material};
        return material;
    }
    size_t size() const { return made_.size(); }

private:
    struct Entry {
        std::weak_ptr<Material> source;
        MaterialPtr material;  // may be the source itself
    };
    std::map<std::pair<const Material*, Key>, Entry> made_;
};

}  // namespace game
