// A map that keeps only the newest entries.
#pragma once

#include <deque>
#include <map>

namespace game {

// Map that removes its oldest entry when it is full. An update of a value takes up as much space as a new
// entry, so it can also remove the oldest entry. The updated entry doesn't become newer.
template <class K, class V>
class SimpleLimitedCache {
 public:
  explicit SimpleLimitedCache(size_t capacity) : _capacity(capacity) {}

  void Put(const K& key, V value) {
    if (!_keysQueue.empty() && _keysQueue.size() >= _capacity) {
      _map.erase(_keysQueue.front());
      _keysQueue.pop_front();
    }
    _keysQueue.push_back(key);
    _map.insert_or_assign(key, std::move(value));
  }
  // Returns the value, or null. Valid until the next Put.
  const V* Get(const K& key) const {
    const auto found = _map.find(key);
    return found == _map.end() ? nullptr : &found->second;
  }
  bool HasKey(const K& key) const { return _map.contains(key); }
  void Clear() {
    _map.clear();
    _keysQueue.clear();
  }

 private:
  size_t _capacity;
  std::deque<K> _keysQueue;
  std::map<K, V> _map;
};

}  // namespace game
