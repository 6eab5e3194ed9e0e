/*
 * Turns a plain record into a tuple of const references to its fields, all at compile time.
 * fields_of() asks field_count() how many values the record's braces accept, and field_count()
 * tries ever shorter lists of placeholders through detail::takes(). The count then picks the
 * structured binding with that many names. The tuple copies nothing, so the record must outlive
 * it.
 */
#pragma once
// The fields of a plain record, in their order. A function that works on all of them, such as a hash, then cannot
// forget one that is added later:
//
//     std::apply([&](const auto&... field) { (add(hash, field), ...); }, fields_of(record));
#include <cstddef>
#include <tuple>
#include <utility>

namespace engine {
namespace detail {

// Stands in for a field's value of whatever type, since it claims to convert to all of them.
struct Anything {
    template <class T>
    operator T() const;  // never defined: only types are asked
};
template <class T, size_t... I>
constexpr bool takes(std::index_sequence<I...>) {
    // The index only repeats the placeholder N times; its value is thrown away.
    return requires { T{(void(I), Anything{})...}; };
}

}  // namespace detail

// A higher limit needs a further branch in fields_of(), whose last else takes this count for
// granted.
inline constexpr size_t kMostFields = 12;

// Counts down and stops at the first length that fits: a record of three fields refuses 13 to 4
// values and takes 3. It begins one above the limit, so that a record with too many fields is
// noticed and not cut short.
template <class T, size_t N = kMostFields + 1>
constexpr size_t field_count() {
    if constexpr (N == 0 || detail::takes<T>(std::make_index_sequence<N>()))
        return N;
    else
        return field_count<T, N - 1>();
}

template <class T>
auto fields_of(const T& it) {
    constexpr size_t count = field_count<T>();
    // Both ends matter: 0 means that no field was found, 13 that there are more than the branches
    // below can name.
    static_assert(count > 0 && count <= kMostFields, "not a plain record of at most so many fields");
    if constexpr (count == 1) {
        auto& [a] = it;
        return std::tie(a);
    } else if constexpr (count == 2) {
        auto& [a, b] = it;
        return std::tie(a, b);
    } else if constexpr (count == 3) {
        auto& [a, b, c] = it;
        return std::tie(a, b, c);
    } else if constexpr (count == 4) {
        auto& [a, b, c, d] = it;
        return std::tie(a, b, c, d);
    } else if constexpr (count == 5) {
        auto& [a, b, c, d, e] = it;
        return std::tie(a, b, c, d, e);
    } else if constexpr (count == 6) {
        auto& [a, b, c, d, e, f] = it;
        return std::tie(a, b, c, d, e, f);
    } else if constexpr (count == 7) {
        auto& [a, b, c, d, e, f, g] = it;
        return std::tie(a, b, c, d, e, f, g);
    } else if constexpr (count == 8) {
        auto& [a, b, c, d, e, f, g, h] = it;
        return std::tie(a, b, c, d, e, f, g, h);
    } else if constexpr (count == 9) {
        auto& [a, b, c, d, e, f, g, h, i] = it;
        return std::tie(a, b, c, d, e, f, g, h, i);
    } else if constexpr (count == 10) {
        auto& [a, b, c, d, e, f, g, h, i, j] = it;
        return std::tie(a, b, c, d, e, f, g, h, i, j);
    } else if constexpr (count == 11) {
        auto& [a, b, c, d, e, f, g, h, i, j, k] = it;
        return std::tie(a, b, c, d, e, f, g, h, i, j, k);
    } else {
        auto& [a, b, c, d, e, f, g, h, i, j, k, l] = it;
        return std::tie(a, b, c, d, e, f, g, h, i, j, k, l);
    }
}

}  // namespace engine
