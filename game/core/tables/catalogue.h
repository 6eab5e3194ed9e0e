#pragma once
// A constant table whose rows have an `id` and keep their order.
#include <cassert>
#include <cstddef>
#include <span>
#include <string_view>

namespace game {

template <class Row>
class Catalogue {
public:
    constexpr Catalogue(std::span<const Row> rows) : rows_(rows) {}

    const Row* find(std::string_view id) const {
        for (const Row& row : rows_) {
            if (row.id == id) return &row;
        }
        return nullptr;
    }
    bool has(std::string_view id) const { return find(id) != nullptr; }
    const Row& operator[](std::string_view id) const {  // the id must exist
        const Row* row = find(id);
        assert(row);
        return *row;
    }
    int index_of(std::string_view id) const {  // -1 when there is none
        const Row* row = find(id);
        return row ? static_cast<int>(row - rows_.data()) : -1;
    }
    const Row& at(int index) const { return rows_[static_cast<size_t>(index)]; }
    int size() const { return static_cast<int>(rows_.size()); }
    auto begin() const { return rows_.begin(); }
    auto end() const { return rows_.end(); }

private:
    std::span<const Row> rows_;
};

}  // namespace game
