#pragma once
// The fields of a message, named once with their limits. The same lines write them, read and check them, and
// make a log line of them:
//
//     void fields(Fields& f) {
//         f(name, 64);              // a text of at most 64 bytes
//         f(weapon, 0, 18);         // a whole number; takes as many bytes as its limits need
//         f(position, kFarthest);   // every coordinate finite and within
//         f(ends, 3, kFarthest);    // a list of at most 3 of these
//     }
//
// A value beyond its limits is neither sent nor accepted.
#include <concepts>
#include <map>
#include <span>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/base/bytes.h"
#include "engine/base/math.h"

namespace engine {

class Fields {
public:
    static Fields writer(Bytes& to) { return Fields(&to, nullptr, {}); }
    static Fields reader(std::span<const std::byte> from) { return Fields(nullptr, nullptr, from); }
    static Fields describer(std::string& to) { return Fields(nullptr, &to, {}); }

    bool ok() const { return ok_; }
    bool reading() const { return !out_ && !text_; }
    std::span<const std::byte> left() const { return in_; }
    void refuse() { ok_ = false; }  // for rules between several fields

    void operator()(bool& v);
    void operator()(float& v, double most = 1e30);
    void operator()(double& v, double most = 1e300);
    void operator()(Vec2& v, double most);
    void operator()(Vec3& v, double most);
    void operator()(Quat& v);  // of length 1
    void operator()(Transform& v, double most);
    void operator()(Color& v, double most = 100);
    void operator()(std::string& v, size_t most_bytes);
    void operator()(Bytes& v, size_t most);
    void secret(std::string& v, size_t most_bytes);  // stays out of the log

    template <std::integral T>
    void operator()(T& v, int64_t least, int64_t most) {
        int64_t wide = static_cast<int64_t>(v);
        whole(wide, least, most);
        if (reading()) v = static_cast<T>(wide);
    }
    template <class T>
    requires std::is_enum_v<T>
    void operator()(T& v, T last) {
        int64_t wide = static_cast<int64_t>(v);
        whole(wide, 0, static_cast<int64_t>(last));
        if (reading()) v = static_cast<T>(wide);
    }
    template <class T>
    requires requires(T& v, Fields& f) { v.fields(f); }
    void operator()(T& v) {
        open('(');
        v.fields(*this);
        close(')');
    }
    template <class T, class... Limits>
    void operator()(std::vector<T>& list, size_t most, Limits... of_each) {
        size_t size = count(list.size(), most);
        if (reading()) list.clear(), list.reserve(size);
        open('[');
        for (size_t i = 0; i < size && ok_; ++i) {
            if (reading()) list.emplace_back();
            (*this)(list[i], of_each...);
        }
        close(']');
    }
    template <class T, class... Limits>
    void operator()(std::map<int, T>& by_peer, size_t most, Limits... of_each) {
        size_t size = count(by_peer.size(), most);
        if (reading()) by_peer.clear();
        open('{');
        auto next = by_peer.begin();
        for (int last = 0; size-- > 0 && ok_;) {
            int peer = reading() ? 0 : next->first;
            (*this)(peer, 1, INT32_MAX);
            if (peer <= last) return refuse();  // in order and none twice
            last = peer;
            (*this)(reading() ? by_peer[peer] : (next++)->second, of_each...);
        }
        close('}');
    }

private:
    Fields(Bytes* out, std::string* text, std::span<const std::byte> in) : out_(out), text_(text), in_(in) {}

    void raw(void* v, size_t size);
    void whole(int64_t& v, int64_t least, int64_t most);
    size_t count(size_t size, size_t most);
    void describe(std::string_view what);
    void open(char bracket);
    void close(char bracket);

    Bytes* out_;
    std::string* text_;
    std::span<const std::byte> in_;
    bool ok_ = true;
};

}  // namespace engine
