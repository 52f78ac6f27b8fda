#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace rt {

// A small map that keeps its entries in the order in which they were added.
template <class T> class OrderedMap {
public:
    using Entry = std::pair<std::string, T>;
    using key_type = std::string;
    using mapped_type = T;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<Entry> entries) : _entries(entries) {}

    const T* find(std::string_view key) const {
        for (const Entry& entry : _entries)
            if (entry.first == key) return &entry.second;
        return nullptr;
    }
    T* find(std::string_view key) { return const_cast<T*>(std::as_const(*this).find(key)); }
    bool contains(std::string_view key) const { return find(key) != nullptr; }
    T get(std::string_view key, T otherwise = {}) const {
        const T* found = find(key);
        return found ? *found : otherwise;
    }

    T& operator[](std::string_view key) {
        if (T* found = find(key)) return *found;
        return _entries.emplace_back(key, T{}).second;
    }
    void erase(std::string_view key) {
        std::erase_if(_entries,
                      [unwanted = std::string(key)](const Entry& e) { return e.first == unwanted; });
    }
    void clear() { _entries.clear(); }

    std::size_t size() const { return _entries.size(); }
    bool empty() const { return _entries.empty(); }
    auto begin() const { return _entries.begin(); }
    auto end() const { return _entries.end(); }
    auto begin() { return _entries.begin(); }
    auto end() { return _entries.end(); }
    bool operator==(const OrderedMap&) const = default;

private:
    std::vector<Entry> _entries;
};

}  // namespace rt
