#pragma once

namespace engine {

struct ShaderEdits {  // the state of a game
    int times = 0;    // that somebody has edited shaders/: after each, all programs are built anew
};

}  // namespace engine
