#pragma once
// The register of what the stand-in pack holds. A new asset is a new file standin/<kind>/<name>.cpp with one
// line
//
//     static const Asset frag("assets/guns/r_granada.glb", make_frag);
//
// The assets of a file are made again when it, its kind's kit (standin/<kind>/kit/) or the common kits have
// changed.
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
    std::string source;  // "guns/ak47" for those of guns/ak47.cpp
    std::vector<std::string> paths;
    std::function<std::vector<Bytes>()> make;
};
const std::vector<Entry>& entries();  // by path

}  // namespace standin
