/*
 * Hands a reader up to `times` damaged copies of a file and leaves the checking to it. One
 * generator with a fixed seed makes all choices, so an added or moved draw changes the damage that
 * follows.
 */
#pragma once
// Damaged forms of a file, the same in every run: cut short, bytes changed, parts doubled or taken out.
#include <algorithm>
#include <functional>
#include <vector>

#include "engine/base/rng.h"

template <class File, class Read>
void with_damage(const File& file, int times, Read read) {
    engine::Rng rng(1);
    for (int i = 0; i < times; ++i) {
        File damaged = file;
        // Looks up begin() and size() anew, since each change may move or shrink the data; it
        // needs at least one element.
        auto place = [&] { return damaged.begin() + rng.whole(0, static_cast<int>(damaged.size()) - 1); };
        for (int changes = rng.whole(1, 4); changes > 0 && !damaged.empty(); --changes) {
            auto a = place();
            auto b = place();
            if (b < a) std::swap(a, b);
            switch (rng.whole(0, 5)) {
                case 0: damaged.erase(a, damaged.end()); break;
                case 1: damaged.erase(a, std::min(b, a + 40)); break;
                case 2: {
                    // Copied out first, because a container cannot insert a range of itself.
                    File part(a, std::min(b, a + 40));
                    damaged.insert(place(), part.begin(), part.end());
                    break;
                }
                case 3: *a = *b; break;
                default: *a = static_cast<typename File::value_type>(rng.u32() & 255);
            }
        }
        if (damaged != file) read(damaged);
    }
}
