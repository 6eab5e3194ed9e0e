#pragma once
// Words for pictures, in the interface's bold face, as distances: positive inside a letter.
#include <string>

#include "standin/textures/canvas.h"

namespace standin {

struct Letter {
    int left, top, width, height;  // pixels, from the word's first line start
    std::vector<float> inside;
};

class Lettering {
public:
    // tall: of a capital letter, pixels. apart: more room between letters.
    Lettering(const std::string& word, float tall, float apart = 0);
    float width() const { return width_; }
    float tall() const { return tall_; }
    const std::vector<Letter>& letters() const { return letters_; }
    // Pixels to the next edge, known up to kReach; (0, 0) is the upper left corner of the word.
    static constexpr int kReach = 32;
    float at(Vec2 p) const;
    static float at(const Letter& letter, Vec2 p);

private:
    float width_ = 0, tall_;
    std::vector<Letter> letters_;
};

}  // namespace standin
