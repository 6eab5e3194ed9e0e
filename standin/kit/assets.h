#pragma once
// The register of what the stand-in pack holds. A new asset is one line in any standin/<group>_*.cpp:
//
//     static const Asset frag("assets/guns/r_granada.glb", make_frag);
//
// A group is remade when one of its files, the kit or the engine's data folder has changed, so keep what
// several groups need in the kit.
#include <cstddef>
#include <functional>
#include <string>
#include <vector>

#include "engine/base/math.h"

namespace standin {

using namespace engine;
using Bytes = std::vector<std::byte>;

class Asset {
public:
    Asset(std::string path, std::function<Bytes()> make, const char* file = __builtin_FILE());
    // Several files that are made together; make gives them in the order of the paths.
    Asset(std::vector<std::string> paths, std::function<std::vector<Bytes>()> make,
          const char* file = __builtin_FILE());
};

struct Entry {
    std::string group;  // of the source file: "guns" for guns_ak47.cpp
    std::vector<std::string> paths;
    std::function<std::vector<Bytes>()> make;
};
const std::vector<Entry>& entries();  // by path

}  // namespace standin
