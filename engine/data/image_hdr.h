#pragma once
#include <string_view>

#include "engine/data/image.h"

namespace engine {

struct HdrHeader {
    IVec2 size{0};  // 0 for a damaged one
    std::string_view pixels;
};
HdrHeader read_hdr_header(std::string_view file);
Result<Image> read_hdr(const HdrHeader& header);

}  // namespace engine
