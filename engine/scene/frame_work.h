#pragma once

namespace engine {

// What the last frame cost this machine, without its wait for the monitor or for the limit of the frame rate.
struct FrameWork {
    double seconds = 0;  // of the processor or the graphics card, whichever took longer; 0: not known
};

}  // namespace engine
