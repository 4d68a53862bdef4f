#pragma once

#include <concepts>
#include <cstdlib>
#include <initializer_list>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <vector>

namespace kt {

// A constant table: rows in an order that is part of the data, each with a unique `id`. It is built when something
// first asks for it, so other constants may use it freely, and never changes afterwards.
template <class Row> class Table {
public:
    constexpr explicit Table(std::vector<Row> (*build)()) : _build(build) {}

    const std::vector<Row>& rows() const { return built().rows; }
    auto begin() const { return rows().begin(); }
    auto end() const { return rows().end(); }
    int size() const { return static_cast<int>(rows().size()); }

    const Row* find(std::string_view id) const { // null when there is no such row
        const auto& index = built().index;
        const auto at = index.find(id);
        return at == index.end() ? nullptr : at->second;
    }
    bool has(std::string_view id) const { return find(id); }
    int index_of(std::string_view id) const { // among `rows`; -1 when there is no such row
        const Row* row = find(id);
        return row ? static_cast<int>(row - rows().data()) : -1;
    }
    // For an id that is known to be there; any other gives an empty row.
    const Row& operator[](std::string_view id) const {
        static const Row EMPTY{};
        const Row* row = find(id);
        return row ? *row : EMPTY;
    }

private:
    struct Built {
        std::vector<Row> rows;
        std::unordered_map<std::string_view, const Row*> index;
    };
    const Built& built() const {
        if (!_built) {
            auto* made = new Built{_build(), {}}; // lives as long as the program
            for (const Row& row : made->rows) made->index.emplace(row.id, &row);
            _built = made;
        }
        return *_built;
    }

    std::vector<Row> (*_build)();
    mutable const Built* _built = nullptr;
};

// A row given by its id or by its address; null when the table has no such id. Functions that take one serve windows,
// which know ids, and ships, which keep their rows.
template <class Row> class RowRef {
public:
    constexpr RowRef() = default;
    constexpr RowRef(const Row* row) : _row(row) {}
    constexpr RowRef(const Row& row) : _row(&row) {}
    template <std::convertible_to<std::string_view> Text> RowRef(const Text& id)
        : _row(find_row(std::string_view(id), static_cast<const Row*>(nullptr))) {}

    explicit constexpr operator bool() const { return _row; }
    constexpr const Row* get() const { return _row; }
    constexpr const Row* operator->() const { return _row; }
    constexpr const Row& operator*() const { return *_row; }

private:
    const Row* _row = nullptr;
};

// A short list inside a constant row. More than `N` entries don't compile.
template <class T, int N> class FixedList {
public:
    constexpr FixedList() = default;
    constexpr FixedList(std::initializer_list<T> values) {
        for (const T& value : values) push_back(value);
    }
    constexpr void push_back(const T& value) {
        if (_size == N) std::abort();
        _values[_size++] = value;
    }
    constexpr const T* begin() const { return _values; }
    constexpr const T* end() const { return _values + _size; }
    constexpr int size() const { return _size; }
    constexpr bool empty() const { return _size == 0; }
    constexpr const T& operator[](int i) const { return _values[i]; }
    constexpr bool has(const T& value) const {
        for (const T& v : *this)
            if (v == value) return true;
        return false;
    }

private:
    T _values[N]{};
    int _size = 0;
};

} // namespace kt
