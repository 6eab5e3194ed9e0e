#pragma once
// Assets that other makers have made already. A place needs many surfaces, and each takes long.
#include <string>

#include "standin/kit/assets.h"

namespace standin {

void read_made_from(std::string pack);
// The files of the entry whose first path this is, from that pack; what isn't there is made here.
std::vector<Bytes> files_of(const std::string& path);

}  // namespace standin
