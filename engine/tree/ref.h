#pragma once
// A reference that is null once the object is gone. Keep an object beyond a call only in a Ref.
#include <cstdint>
#include <functional>
#include <memory>

namespace engine {

class Object;

namespace detail {
struct Life {  // shared by an object and all references to it
    Object* object;
    uint64_t id;
};
const std::shared_ptr<Life>& life_of(const Object& object);
}  // namespace detail

template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) {
        if (object) life_ = detail::life_of(*object);
    }
    template <class U>
    requires std::convertible_to<U*, T*> Ref(const Ref<U>& other) : Ref(other.get()) {}

    T* get() const { return life_ ? static_cast<T*>(life_->object) : nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return get() != nullptr; }
    uint64_t id() const { return life_ ? life_->id : 0; }  // stays after the object's end; never used again

    bool operator==(const Ref& other) const { return id() == other.id(); }
    bool operator==(const T* other) const { return get() == other; }
    bool operator<(const Ref& other) const { return id() < other.id(); }

private:
    std::shared_ptr<detail::Life> life_;
};

}  // namespace engine

template <class T>
struct std::hash<engine::Ref<T>> {
    size_t operator()(const engine::Ref<T>& ref) const noexcept { return std::hash<uint64_t>()(ref.id()); }
};
