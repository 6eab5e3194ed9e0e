#pragma once
// The progress file with its copy ".bak". The process may die at any step: no career that was written is lost.
#include <string>

#include "engine/files/config_file.h"

namespace game {
using namespace engine;

class CareerFile {
public:
    explicit CareerFile(std::string name) : name_(std::move(name)) {}  // without ".cfg"

    Result<ConfigFile> read() const;
    bool write(const ConfigFile& career) const;       // the old file becomes the copy
    void write_soon(const ConfigFile& career) const;  // the file alone, on another thread
    std::string path() const { return name_ + ".cfg"; }

private:
    void keep_copy() const;
    void set_aside() const;  // a broken file, so that nothing overwrites it

    std::string name_;
};

}  // namespace game
