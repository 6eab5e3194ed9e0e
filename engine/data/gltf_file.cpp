/*
 * Opens a glTF file, as text or binary, and hands out its rows, views and pictures after checking
 * them against the bytes at hand. open() checks lengths and nesting before the parser runs, then
 * the version and the required extensions. rows() goes through view() and gives a GltfRows that
 * points into the model's buffers, or into a copy of its own where rows are sparse or have no
 * view. Rows and spans that point into the model last only as long as its buffers do.
 */
#include "engine/data/gltf_file.h"

#include <cstring>
#include <limits>

namespace engine {
namespace {

constexpr int kDeepest = 64;  // brackets within brackets

// Puts the lowest byte first whatever the machine's order, and needs no alignment: 2C 01 00 00
// gives 300. The caller makes sure that four bytes are there.
uint32_t number_at(std::span<const std::byte> file, size_t at) {
    uint32_t value = 0;
    for (size_t i = 0; i < 4; ++i) value |= uint32_t(file[at + i]) << (8 * i);
    return value;
}

// Pictures are decoded later, and only those that are used. Those within the text arrive here as bytes.
bool keep_packed(tinygltf::Image* image, int, std::string*, std::string*, int, int,
                 const unsigned char* bytes, int size, void*) {
    // A picture in a buffer view stays there, where picture() finds it; others need this copy,
    // since the parser's bytes are only lent.
    if (image->bufferView < 0) image->image.assign(bytes, bytes + size);
    return true;
}

bool is_picture(std::string_view path) {
    return path.ends_with(".png") || path.ends_with(".jpg") || path.ends_with(".jpeg");
}

// The parser opens no file itself.
tinygltf::FsCallbacks files_beside(const GltfOptions& options) {
    tinygltf::FsCallbacks calls{};
    // The parser gets a pointer to the options, not a copy, so they must live until it has loaded
    // the file.
    calls.user_data = const_cast<GltfOptions*>(&options);
    calls.FileExists = [](const std::string& path, void* user) {
        // Lets "textures/a.png" through, but not "../a.png", "C:a.png" or "/a.png". Two dots
        // anywhere are enough to be refused.
        bool plain = !path.empty() && path.find("..") == path.npos &&
                     path.find_first_of(":\\") == path.npos && path[0] != '/';
        const auto& options = *static_cast<const GltfOptions*>(user);
        // Without options.pictures a picture is reported as missing, and so is any file when
        // beside is unset.
        bool wanted = options.pictures || !is_picture(path);
        return plain && wanted && options.beside;
    };
    calls.ExpandFilePath = [](const std::string& path, void*) { return path; };
    calls.ReadWholeFile = [](std::vector<unsigned char>* out, std::string* error, const std::string& path,
                             void* user) {
        Result<std::vector<std::byte>> file = static_cast<const GltfOptions*>(user)->beside(path);
        if (!file) {
            *error = file.why();
            return false;
        }
        auto* begin = reinterpret_cast<const unsigned char*>(file->data());
        out->assign(begin, begin + file->size());
        return true;
    };
    calls.WriteWholeFile = [](std::string*, const std::string&, const std::vector<unsigned char>&, void*) {
        return false;
    };
    return calls;
}

// For signed bytes 127 gives 1, while -127 and -128 both give -1.
float share(float value, float most) { return std::max(value / most, -1.0f); }

}  // namespace

// Walks the text once without calling itself and counts the brackets open outside quotes: 64
// within each other pass, the 65th does not. Whether the kinds match is left to the parser.
bool too_deep(std::string_view json) {
    int depth = 0;
    bool quoted = false;
    for (size_t i = 0; i < json.size(); ++i) {
        char c = json[i];
        if (quoted) {
            // Steps over the escaped character, so that an escaped quote does not end the string.
            if (c == '\\') ++i;
            if (c == '"') quoted = false;
        } else if (c == '"') {
            quoted = true;
        } else if (c == '[' || c == '{') {
            if (++depth > kDeepest) return true;
        } else if (c == ']' || c == '}') {
            --depth;
        }
    }
    return false;
}

Result<GltfFile> GltfFile::open(std::span<const std::byte> file, const GltfOptions& options) {
    // The first 20 bytes are the head of a binary file and that of its first part, so the numbers
    // read at 8 and 12 are there. The upper bound lets the size fit the parser's unsigned length.
    if (file.size() < 20 || file.size() > size_t(std::numeric_limits<int>::max()))
        return Error{"no glTF file"};
    bool binary = std::memcmp(file.data(), "glTF", 4) == 0;
    std::string_view json(reinterpret_cast<const char*>(file.data()), file.size());
    if (binary) {
        // The parser overlooks that the second part has a head too, and would read past the end.
        size_t length = number_at(file, 8), text = number_at(file, 12);
        if (length > file.size() || text > length - 20) return Error{"glTF file cut off"};
        // The second head takes 8 bytes after the text. With a length of 100 and 40 bytes of text,
        // the second part may have 100 - 28 - 40 = 32 bytes.
        if (length >= 28 + text && number_at(file, 20 + text) > length - 28 - text)
            return Error{"glTF file cut off"};
        json = json.substr(20, text);
    }
    if (too_deep(json)) return Error{"glTF text nested too deeply"};

    GltfFile out;
    // By now json is cut down to the text alone: 40 bytes of it put the start of the numbers at 20
    // + 40 + 8 = 68.
    if (binary) out.numbers_ = 20 + json.size() + 8;
    tinygltf::TinyGLTF parser;
    parser.SetImageLoader(keep_packed, nullptr);
    parser.SetFsCallbacks(files_beside(options));
    std::string error, warning;
    bool good = false;
    // An exception leaves good as false, so it ends in the same kind of error as a file that the
    // parser refuses.
    try {
        auto* bytes = reinterpret_cast<const unsigned char*>(file.data());
        good = binary
                   ? parser.LoadBinaryFromMemory(&out.model_, &error, &warning, bytes, unsigned(file.size()))
                   : parser.LoadASCIIFromString(&out.model_, &error, &warning, json.data(),
                                                unsigned(json.size()), "");
    } catch (const std::exception& e) {
        error = e.what();
    }
    if (!good) return damaged(error.substr(0, 300));
    if (!out.model_.asset.version.starts_with("2")) {
        return Error{"glTF of the unknown version " + out.model_.asset.version.substr(0, 20)};
    }
    // A required extension can change what the data means, so an unknown one ends the reading.
    // Those that are merely used are not looked at here.
    for (const std::string& needed : out.model_.extensionsRequired) {
        bool known = needed == "KHR_texture_transform" || needed == "KHR_mesh_quantization" ||
                     needed == "KHR_materials_unlit" || needed == "KHR_materials_emissive_strength";
        if (!known) return Error{"glTF with the unknown extension " + needed};
    }
    // 64 MB and 64 times the file: one of 1 MB may have lists of 128 MB made from it.
    out.allowance_ = (size_t(64) << 20) + 64 * file.size();
    return out;
}

// What is taken from the allowance is not given back, and a refusal takes nothing. Comparing first
// keeps the subtraction from wrapping round.
bool GltfFile::afford(size_t bytes) {
    if (bytes > allowance_) return false;
    allowance_ -= bytes;
    return true;
}

Result<std::span<const std::byte>> GltfFile::view(int buffer_view) const {
    if (buffer_view < 0 || size_t(buffer_view) >= model_.bufferViews.size())
        return Error{"glTF with a wrong buffer view"};
    const tinygltf::BufferView& v = model_.bufferViews[size_t(buffer_view)];
    if (v.buffer < 0 || size_t(v.buffer) >= model_.buffers.size()) return Error{"glTF with a wrong buffer"};
    std::span<const std::byte> all = std::as_bytes(std::span(model_.buffers[size_t(v.buffer)].data));
    // Subtracts instead of adding offset and length, whose sum could wrap round and pass. The
    // first test keeps the subtraction from wrapping too.
    if (v.byteOffset > all.size() || v.byteLength > all.size() - v.byteOffset)
        return Error{"glTF with a view outside its buffer"};
    return all.subspan(v.byteOffset, v.byteLength);
}

Result<std::span<const std::byte>> GltfFile::picture(int image) const {
    if (image < 0 || size_t(image) >= model_.images.size()) return Error{"glTF with a wrong image"};
    const tinygltf::Image& i = model_.images[size_t(image)];
    // An image without a view has its bytes from keep_packed(); if none came, the span is empty
    // and there is no error.
    if (i.bufferView >= 0) return view(i.bufferView);
    return std::as_bytes(std::span(i.image));
}

size_t GltfFile::place_of(int image) const {
    // picture() has checked the image, its view and the view's buffer, so the places below are
    // used without further tests.
    const int v = picture(image) ? model_.images[size_t(image)].bufferView : -1;
    if (numbers_ == 0 || v < 0) return 0;
    const tinygltf::BufferView& view = model_.bufferViews[size_t(v)];
    // Buffer 0 without a uri is the binary part. With numbers_ at 68 and an offset of 100 the
    // picture begins at byte 168.
    const bool inside = view.buffer == 0 && model_.buffers[0].uri.empty();
    return inside ? numbers_ + view.byteOffset : 0;
}

// Checks the accessor against its view here, because real() and whole() check nothing: their row
// must be below count() and their column below columns().
Result<GltfRows> GltfFile::rows(int accessor, int columns) {
    if (accessor < 0 || size_t(accessor) >= model_.accessors.size())
        return Error{"glTF with a wrong accessor"};
    const tinygltf::Accessor& a = model_.accessors[size_t(accessor)];
    int width = tinygltf::GetNumComponentsInType(uint32_t(a.type));
    int size = tinygltf::GetComponentSizeInBytes(uint32_t(a.componentType));
    // More columns than asked for are fine, such as four where three are read. Components of 8
    // bytes are refused, as the readers below know none.
    if (width < columns || size <= 0 || size > 4) return Error{"glTF with an accessor of the wrong kind"};
    size_t row = size_t(width) * size_t(size);

    GltfRows out;
    out.count_ = a.count;
    out.stride_ = row;
    out.columns_ = width;
    out.component_ = a.componentType;
    out.shares_ = a.normalized;
    if (a.bufferView >= 0) {
        Result<std::span<const std::byte>> bytes = view(a.bufferView);
        if (!bytes) return Error{bytes.why()};
        size_t stride = model_.bufferViews[size_t(a.bufferView)].byteStride;
        if (stride != 0) out.stride_ = stride;
        if (out.stride_ < row) return Error{"glTF with overlapping rows"};
        // The last row need not fill its stride: 100 bytes with rows of 12 at a stride of 16 hold
        // (100 - 12) / 16 + 1 = 6. Dividing keeps a huge count from overflowing.
        bool inside = a.count == 0 || (a.byteOffset <= bytes->size() && row <= bytes->size() - a.byteOffset &&
                                       a.count - 1 <= (bytes->size() - a.byteOffset - row) / out.stride_);
        if (!inside) return Error{"glTF with an accessor outside its view"};
        out.data_ = reinterpret_cast<const unsigned char*>(bytes->data()) + a.byteOffset;
    }
    // These rows are read in place and cost nothing of the allowance.
    if (a.bufferView >= 0 && !a.sparse.isSparse) return out;

    // Zeros, or the rows above, with some replaced.
    if (a.count > std::numeric_limits<uint32_t>::max() || !afford(a.count * row))
        return Error{"glTF with an absurd count"};
    out.own_.resize(a.count * row);
    if (out.data_) {
        for (size_t i = 0; i < a.count; ++i)
            std::memcpy(&out.own_[i * row], out.data_ + i * out.stride_, row);
    }
    // Stays right when the GltfRows is moved, since a moved vector keeps its storage.
    out.data_ = out.own_.data();
    out.stride_ = row;
    if (!a.sparse.isSparse) return out;

    Result<std::span<const std::byte>> places = view(a.sparse.indices.bufferView);
    Result<std::span<const std::byte>> values = view(a.sparse.values.bufferView);
    if (!places || !values) return Error{"glTF with a wrong buffer view"};
    int place_size = tinygltf::GetComponentSizeInBytes(uint32_t(a.sparse.indices.componentType));
    auto fits = [&](std::span<const std::byte> bytes, int offset, size_t each) {
        return offset >= 0 && size_t(offset) <= bytes.size() &&
               size_t(a.sparse.count) <= (bytes.size() - size_t(offset)) / each;
    };
    // The order counts: a negative count must go before fits() casts it, and a place_size of 0
    // before fits() divides by it.
    if (a.sparse.count < 0 || place_size <= 0 || place_size > 4 ||
        !fits(*places, a.sparse.indices.byteOffset, size_t(place_size)) ||
        !fits(*values, a.sparse.values.byteOffset, row)) {
        return Error{"glTF with a wrong sparse accessor"};
    }
    // The indices are dressed as rows of one column, so that whole() can read them in each of
    // their widths.
    GltfRows place;
    place.data_ = reinterpret_cast<const unsigned char*>(places->data()) + a.sparse.indices.byteOffset;
    place.stride_ = size_t(place_size);
    place.component_ = a.sparse.indices.componentType;
    for (size_t i = 0; i < size_t(a.sparse.count); ++i) {
        size_t at = place.whole(i, 0);
        // The index comes from the file and decides where the next line writes, so each one is
        // checked.
        if (at >= a.count) return Error{"glTF with a wrong sparse accessor"};
        std::memcpy(&out.own_[at * row], values->data() + size_t(a.sparse.values.byteOffset) + i * row, row);
    }
    return out;
}

float GltfRows::real(size_t row, int column) const {
    const unsigned char* at = data_ + row * stride_;
    // The argument only tells the type. Copying the bytes out works at any alignment, which a cast
    // pointer would not.
    auto value = [&]<class T>(T) {
        T v;
        std::memcpy(&v, at + size_t(column) * sizeof(T), sizeof(T));
        // A normalised unsigned byte of 51 gives 51 / 255 = 0.2; floats are not divided even when
        // marked.
        return shares_ && std::is_integral_v<T> ? share(float(v), float(std::numeric_limits<T>::max()))
                                                : float(v);
    };
    switch (component_) {
        case TINYGLTF_COMPONENT_TYPE_FLOAT: return value(float());
        case TINYGLTF_COMPONENT_TYPE_BYTE: return value(int8_t());
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE: return value(uint8_t());
        case TINYGLTF_COMPONENT_TYPE_SHORT: return value(int16_t());
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT: return value(uint16_t());
        case TINYGLTF_COMPONENT_TYPE_INT: return value(int32_t());
        // Reads 4 bytes, the most that rows() lets a component have.
        default: return value(uint32_t());
    }
}

uint32_t GltfRows::whole(size_t row, int column) const {
    const unsigned char* at = data_ + row * stride_;
    switch (component_) {
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE: return at[column];
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:
            // The lower byte comes first: 34 12 gives 0x1234.
            return uint32_t(at[2 * column] | at[2 * column + 1] << 8);
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT: {
            uint32_t v;
            std::memcpy(&v, at + size_t(column) * 4, 4);
            return v;
        }
        default: return 0;
    }
}

}  // namespace engine
