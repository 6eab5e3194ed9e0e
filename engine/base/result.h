#pragma once
// An expected failure is a value: Result<T> holds a T or the reason why there is none.
#include <string>
#include <utility>
#include <variant>

namespace engine {

struct Error {
    std::string why;
};

template <class T>
class [[nodiscard]] Result {
public:
    Result(T value) : held_(std::in_place_index<0>, std::move(value)) {}
    Result(Error error) : held_(std::in_place_index<1>, std::move(error)) {}

    explicit operator bool() const { return held_.index() == 0; }
    T& operator*() { return std::get<0>(held_); }
    const T& operator*() const { return std::get<0>(held_); }
    T* operator->() { return &std::get<0>(held_); }
    const T* operator->() const { return &std::get<0>(held_); }
    const std::string& why() const { return std::get<1>(held_).why; }
    T value_or(T other) && { return *this ? std::move(std::get<0>(held_)) : std::move(other); }

private:
    std::variant<T, Error> held_;
};

}  // namespace engine
