// A list with a fixed capacity, which never allocates memory.
#pragma once

#include <algorithm>
#include <array>
#include <cassert>
#include <cstddef>
#include <type_traits>

namespace engine {

// List of plain values, such as numbers or pointers. Copying only copies the elements in use.
template <class T, size_t Capacity>
class FixedList {
  static_assert(std::is_trivially_copyable_v<T>);

 public:
  FixedList() {}  // leaves the array uninitialised
  FixedList(const FixedList& other) { *this = other; }
  FixedList& operator=(const FixedList& other) {
    if (this == &other) return *this;
    std::copy(other.begin(), other.end(), _items.begin());
    _size = other._size;
    return *this;
  }

  void push_back(T item) {
    assert(_size < Capacity);
    _items[_size++] = item;
  }
  void pop_back() { --_size; }
  void clear() { _size = 0; }
  size_t size() const { return _size; }
  bool empty() const { return _size == 0; }
  bool Contains(const T& item) const { return std::find(begin(), end(), item) != end(); }

  T& operator[](size_t index) { return _items[index]; }
  const T& operator[](size_t index) const { return _items[index]; }
  T& back() { return _items[_size - 1]; }
  T* data() { return _items.data(); }
  const T* data() const { return _items.data(); }
  T* begin() { return _items.data(); }
  T* end() { return _items.data() + _size; }
  const T* begin() const { return _items.data(); }
  const T* end() const { return _items.data() + _size; }

 private:
  size_t _size = 0;
  std::array<T, Capacity> _items;
};

}  // namespace engine
