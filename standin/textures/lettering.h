#pragma once
// Words for pictures and things, in the interface's bold face, as distances: positive inside a letter.
#include <string>
#include <vector>

#include "engine/base/math.h"

namespace standin {

using namespace engine;

struct Letter {
    int left, top, width, height;  // pixels, from the word's first line start
    float reach;
    std::vector<float> inside;
};

class Lettering {
public:
    // tall: of a capital letter, pixels. apart: more room between letters. Distances are known up to reach; far ones
    // take long.
    Lettering(const std::string& word, float tall, float apart = 0, int reach = kReach);
    float width() const { return width_; }
    float tall() const { return tall_; }
    const std::vector<Letter>& letters() const { return letters_; }
    // Pixels to the next edge; (0, 0) is the upper left corner of the word.
    static constexpr int kReach = 32;
    float at(Vec2 p) const;
    static float at(const Letter& letter, Vec2 p);

private:
    float width_ = 0, tall_, reach_;
    std::vector<Letter> letters_;
};

}  // namespace standin
