#include "standin/kit/assets.h"

#include <algorithm>

namespace standin {
namespace {

std::vector<Entry>& list() {
    static std::vector<Entry> entries;
    return entries;
}

std::string group_of(std::string file) {
    file = file.substr(file.find_last_of("/\\") + 1);
    return file.substr(0, file.find_first_of("_."));
}

}  // namespace

Asset::Asset(std::string path, std::function<Bytes()> make, const char* file)
    : Asset(
          std::vector<std::string>{std::move(path)},
          [make = std::move(make)] { return std::vector<Bytes>{make()}; }, file) {}

Asset::Asset(std::vector<std::string> paths, std::function<std::vector<Bytes>()> make, const char* file) {
    Entry entry{group_of(file), std::move(paths), std::move(make)};
    auto later = [](const Entry& a, const Entry& b) { return a.paths < b.paths; };
    list().insert(std::upper_bound(list().begin(), list().end(), entry, later), std::move(entry));
}

const std::vector<Entry>& entries() { return list(); }

}  // namespace standin
