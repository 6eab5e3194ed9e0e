// Radiance HDR: three mantissas and a common exponent. The decoder that serves the other kinds never ends on
// a file that is cut off.
#include "engine/data/image_hdr.h"

#include <cstdlib>

namespace engine {
namespace {

// Takes the line off the front of text. Without a line break the rest is the line and text ends up
// empty, which ends the caller's loop.
std::string_view next_line(std::string_view& text) {
    size_t end = std::min(text.find('\n'), text.size());
    std::string_view line = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    return line;
}

// Gives 0 if the word is missing. The copy gives atoi its closing zero: from "-Y 512 +X 1024" the
// piece after "-Y " is "512 +X 1", read as 512.
int number_after(std::string_view line, std::string_view word) {
    size_t at = line.find(word);
    return at == line.npos ? 0 : std::atoi(std::string(line.substr(at + word.size(), 8)).c_str());
}

// Each channel of a row by itself, as runs and plain pieces. False if it breaks off or runs over.
bool unpack_row(std::string_view& bytes, std::vector<uint8_t>& row, size_t width) {
    for (size_t channel = 0; channel < 4; ++channel) {
        for (size_t x = 0; x < width;) {
            if (bytes.size() < 2) return false;
            size_t count = uint8_t(bytes[0]);
            // 131 means the next byte three times; 5 means that five plain bytes follow.
            bool run = count > 128;
            if (run) count -= 128;
            // A count of 0 would never move x on, and one beyond width - x would write past the
            // channel's part of the row.
            if (count == 0 || count > width - x || bytes.size() < (run ? 2 : 1 + count)) return false;
            for (size_t i = 0; i < count; ++i) row[(x++) * 4 + channel] = uint8_t(bytes[run ? 1 : 1 + i]);
            bytes.remove_prefix(run ? 2 : 1 + count);
        }
    }
    return true;
}

}  // namespace

HdrHeader read_hdr_header(std::string_view file) {
    HdrHeader header;
    bool known = false;
    while (!file.empty()) {
        std::string_view line = next_line(file);
        known = known || line == "FORMAT=32-bit_rle_rgbe";
        if (line.empty()) break;
    }
    std::string_view sizes = next_line(file);
    // Only rows from the top, each from the left, are taken; another order leaves the size at 0.
    if (known && sizes.starts_with("-Y "))
        header.size = {number_after(sizes, "+X "), number_after(sizes, "-Y ")};
    // A view into the caller's bytes, which must outlive the header.
    header.pixels = file;
    return header;
}

// Expects a size that is positive and within limits, as header() in image_files.cpp sees to.
Result<Image> read_hdr(const HdrHeader& header) {
    std::string_view bytes = header.pixels;
    size_t width = size_t(header.size.x);
    // The shortest row is four channels of runs.
    if (bytes.size() < size_t(header.size.y) * (width / 127 + 1) * 2)
        return Error{"damaged picture: cut off"};
    Image image(header.size.x, header.size.y, PixelFormat::rgba32f);
    std::vector<uint8_t> row(width * 4);
    for (int y = 0; y < image.height; ++y) {
        // Decided anew for each row: a packed one begins with 2, 2 and the width in two bytes, 4
        // and 0 for 1024. Otherwise four plain bytes a pixel follow.
        bool packed = width >= 8 && width < 32768 && bytes.size() > 4 && bytes[0] == 2 && bytes[1] == 2 &&
                      size_t(uint8_t(bytes[2])) * 256 + uint8_t(bytes[3]) == width;
        if (packed) {
            bytes.remove_prefix(4);
            if (!unpack_row(bytes, row, width)) return Error{"damaged picture: bad row"};
        } else {
            if (bytes.size() < row.size()) return Error{"damaged picture: cut off"};
            std::copy_n(bytes.begin(), row.size(), row.begin());
            bytes.remove_prefix(row.size());
        }
        for (int x = 0; x < image.width; ++x) {
            const uint8_t* from = &row[size_t(x) * 4];
            // The exponent is stored with 128 added, and the mantissas count in 256ths, hence 136.
            // Exponent 129 gives a unit of 1/128, so a mantissa of 128 becomes 1.0.
            float unit = from[3] == 0 ? 0 : std::ldexp(1.0f, from[3] - 136);
            image.set(x, y, {float(from[0]) * unit, float(from[1]) * unit, float(from[2]) * unit, 1});
        }
    }
    return image;
}

}  // namespace engine
