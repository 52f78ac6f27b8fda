#pragma once
#include "data/Errors.h"

#include <algorithm>
#include <cstring>
#include <initializer_list>
#include <type_traits>

namespace game {

// A list with a known upper bound that never touches the heap. Making one costs nothing, however roomy it is.
template <class T, int CAPACITY> class FixedList {
    static_assert(std::is_trivially_copyable_v<T>);

public:
    using value_type = T;

    FixedList() {}
    FixedList(std::initializer_list<T> items) {
        for (const T& item : items) push_back(item);
    }
    FixedList(const FixedList& other) { *this = other; }
    FixedList& operator=(const FixedList& other) {
        _size = other._size;
        std::memmove(static_cast<void*>(_items), other._items, sizeof(T) * std::size_t(_size));
        return *this;
    }

    void push_back(const T& item) {
        rt::require(_size < CAPACITY, "a fixed list overflows");
        _items[_size++] = item;
    }
    void pushIfAbsent(const T& item) {
        if (!contains(item)) push_back(item);
    }
    void pop_back() { --_size; }
    void remove(const T& item) { _size = int(std::remove(begin(), end(), item) - begin()); }
    void truncate(int size) { _size = std::clamp(size, 0, _size); }
    void clear() { _size = 0; }

    bool contains(const T& item) const { return std::find(begin(), end(), item) != end(); }
    int size() const { return _size; }
    bool empty() const { return _size == 0; }
    bool full() const { return _size == CAPACITY; }

    T& operator[](int index) { return _items[index]; }
    const T& operator[](int index) const { return _items[index]; }
    T& front() { return _items[0]; }
    const T& front() const { return _items[0]; }
    T& back() { return _items[_size - 1]; }
    const T& back() const { return _items[_size - 1]; }
    T* begin() { return _items; }
    T* end() { return _items + _size; }
    const T* begin() const { return _items; }
    const T* end() const { return _items + _size; }

private:
    int _size = 0;
    union {
        T _items[CAPACITY];
    };
};

}  // namespace game
