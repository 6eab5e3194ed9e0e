#include "engine/net/fields.h"

#include <fmt/format.h>

#include <bit>
#include <cmath>
#include <cstring>

#include "engine/base/text.h"

namespace engine {

static_assert(std::endian::native == std::endian::little, "numbers travel as they lie in memory");

namespace {

size_t bytes_for(uint64_t highest) {
    return highest < 1u << 8 ? 1 : highest < 1u << 16 ? 2 : highest <= UINT32_MAX ? 4 : 8;
}

bool well_formed(std::string_view text) {
    std::string again;
    for (size_t at = 0; at < text.size();) append_letter(again, next_letter(text, at));
    return again == text;
}

}  // namespace

void Fields::raw(void* v, size_t size) {
    if (out_) {
        auto* from = static_cast<const std::byte*>(v);
        out_->insert(out_->end(), from, from + size);
    } else if (size > in_.size()) {
        ok_ = false;
    } else if (ok_ && size > 0) {
        std::memcpy(v, in_.data(), size);
        in_ = in_.subspan(size);
    }
}

void Fields::describe(std::string_view what) {
    if (!text_->empty() && !std::strchr("([{", text_->back())) *text_ += ", ";
    *text_ += what;
}

void Fields::open(char bracket) {
    if (text_) describe({&bracket, 1});
}
void Fields::close(char bracket) {
    if (text_) *text_ += bracket;
}

void Fields::whole(int64_t& v, int64_t least, int64_t most) {
    if (text_) return describe(fmt::to_string(v));
    uint64_t span = static_cast<uint64_t>(most) - static_cast<uint64_t>(least);
    uint64_t above = static_cast<uint64_t>(v) - static_cast<uint64_t>(least);
    if (reading()) above = 0;
    raw(&above, bytes_for(span));
    if (above > span) ok_ = false;
    if (reading()) v = static_cast<int64_t>(static_cast<uint64_t>(least) + above);
}

size_t Fields::count(size_t size, size_t most) {
    if (text_) return size;
    int64_t wide = static_cast<int64_t>(size);
    whole(wide, 0, static_cast<int64_t>(most));
    if (reading() && static_cast<size_t>(wide) > in_.size()) ok_ = false;  // each takes a byte at least
    return ok_ ? static_cast<size_t>(wide) : 0;
}

void Fields::operator()(bool& v) {
    int64_t wide = v;
    whole(wide, 0, 1);
    if (reading()) v = wide != 0;
}

void Fields::operator()(float& v, double most) {
    if (text_) return describe(fmt::format("{:.2f}", v));
    raw(&v, sizeof v);
    if (!(std::abs(double{v}) <= most)) ok_ = false;  // nor is it "not a number"
}

void Fields::operator()(double& v, double most) {
    if (text_) return describe(fmt::format("{:.2f}", v));
    raw(&v, sizeof v);
    if (!(std::abs(v) <= most)) ok_ = false;
}

void Fields::operator()(Vec2& v, double most) {
    for (int i = 0; i < 2; ++i) (*this)(v[i], most);
}
void Fields::operator()(Vec3& v, double most) {
    for (int i = 0; i < 3; ++i) (*this)(v[i], most);
}
void Fields::operator()(Quat& v) {
    for (int i = 0; i < 4; ++i) (*this)(v[i], 1.001);
    if (!text_ && !(std::abs(glm::dot(v, v) - 1) < 0.01f)) ok_ = false;
}
void Fields::operator()(Transform& v, double most) {
    for (int i = 0; i < 3; ++i) (*this)(v.basis[i], 1000);
    (*this)(v.origin, most);
}
void Fields::operator()(Color& v, double most) {
    for (float* part : {&v.r, &v.g, &v.b, &v.a}) (*this)(*part, most);
}

void Fields::operator()(std::string& v, size_t most_bytes) {
    if (text_) return describe(fmt::format("\"{}\"", v));
    v.resize(count(v.size(), most_bytes));
    raw(v.data(), v.size());
    if (!well_formed(v)) ok_ = false;
}

void Fields::secret(std::string& v, size_t most_bytes) {
    if (text_) return describe("...");
    (*this)(v, most_bytes);
}

void Fields::operator()(Bytes& v, size_t most) {
    if (text_) return describe(fmt::format("{} bytes", v.size()));
    v.resize(count(v.size(), most));
    raw(v.data(), v.size());
}

}  // namespace engine
