#pragma once

#include <algorithm>
#include <initializer_list>
#include <string>
#include <utility>
#include <vector>

namespace kt {

// A small map that keeps its order of entry, for what the player sees as a list: goods, messages, effects. Lookups walk
// the list, which is quicker than hashing up to some dozens of entries.
template <class Key, class Value> class OrderedMap {
public:
    using Entry = std::pair<Key, Value>;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<Entry> entries) : _entries(entries) {}

    auto begin() { return _entries.begin(); }
    auto end() { return _entries.end(); }
    auto begin() const { return _entries.begin(); }
    auto end() const { return _entries.end(); }
    int size() const { return static_cast<int>(_entries.size()); }
    bool empty() const { return _entries.empty(); }
    void clear() { _entries.clear(); }

    template <class K> Value* find(const K& key) {
        for (auto& entry : _entries)
            if (entry.first == key) return &entry.second;
        return nullptr;
    }
    template <class K> const Value* find(const K& key) const { return const_cast<OrderedMap*>(this)->find(key); }
    template <class K> bool has(const K& key) const { return find(key) != nullptr; }
    // The value, or `fallback` where the key is missing.
    template <class K> Value get(const K& key, Value fallback = {}) const {
        const Value* found = find(key);
        return found ? *found : fallback;
    }
    // Adds a default value at the end where the key is missing.
    template <class K> Value& operator[](const K& key) {
        if (Value* found = find(key)) return *found;
        return _entries.emplace_back(Key(key), Value{}).second;
    }
    template <class K> bool erase(const K& key) {
        const auto at = std::find_if(_entries.begin(), _entries.end(), [&](const Entry& e) { return e.first == key; });
        if (at == _entries.end()) return false;
        _entries.erase(at);
        return true;
    }
    template <class Test> void erase_if(Test test) { std::erase_if(_entries, test); }
    bool operator==(const OrderedMap&) const = default;

private:
    std::vector<Entry> _entries;
};

} // namespace kt
