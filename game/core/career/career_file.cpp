#include "game/core/career/career_file.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/files/file_tree.h"

namespace game {
namespace {

// An empty file parses too, and power cuts leave such files behind.
Result<ConfigFile> read_career(const std::string& path) {
    auto file = ConfigFile::load(path);
    if (file && !file->section("carreira")) return Error{"no career in " + path};
    return file;
}

bool complete(const std::string& path) {
    auto file = read_career(path);
    return file && file->find("armario", "carreira");  // the last entry that is written
}

}  // namespace

Result<ConfigFile> CareerFile::read() const {
    std::string cut_off = path() + ".tmp";  // a write that only lacked its last step: newer than the file
    if (complete(cut_off)) {
        keep_copy();
        UserFiles::rename(cut_off, path());
    }
    auto career = read_career(path());
    if (career) return career;
    if (UserFiles::exists(path())) set_aside();
    return read_career(path() + ".bak");
}

bool CareerFile::write(const ConfigFile& career) const {
    keep_copy();
    return career.save(path());
}

void CareerFile::write_soon(const ConfigFile& career) const { career.save_later(path(), path() + ".bak"); }

void CareerFile::keep_copy() const {
    if (read_career(path())) {
        UserFiles::copy(path(), path() + ".bak");
    } else if (UserFiles::exists(path())) {
        set_aside();
    }
}

void CareerFile::set_aside() const {
    int64_t stamp = Clock::unix_time();
    auto aside = [&] { return name_ + "_quebrado_" + std::to_string(stamp) + ".cfg"; };
    while (UserFiles::exists(aside())) ++stamp;
    UserFiles::rename(path(), aside());
    complain("Arquivo de progresso com problema, guardado como {}", aside());
}

}  // namespace game
