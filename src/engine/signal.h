// Signals: events with a list of subscribers.
#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "engine/guard.h"
#include "engine/object.h"

namespace engine {

// Calls its subscribers in the order in which they subscribed. Subscribers may be added and removed while the
// signal is being raised: removed ones aren't called any more, and new ones are first called the next time.
template <class... Args>
class Signal {
 public:
  using Handler = std::function<void(Args...)>;

  // Subscribes until Unsubscribe is called with the number returned.
  uint64_t Subscribe(Handler handler) { return Add({std::move(handler), {}}); }

  // Subscribes until the owner is destroyed or returned to its pool.
  template <class T>
  uint64_t Subscribe(T& owner, Handler handler) {
    return Add({std::move(handler), Ref<Object>(static_cast<Object*>(&owner))});
  }

  void Unsubscribe(uint64_t number) {
    for (Entry& entry : _entries)
      if (entry.Number == number) entry.Number = 0;
    RemoveDeadEntries();
  }

  void Clear() {
    for (Entry& entry : _entries) entry.Number = 0;
    RemoveDeadEntries();
  }

  // Calls every subscriber. If one throws an exception, logs an error and still calls the others.
  void Raise(Args... args) {
    const size_t count = _entries.size();
    ++_raiseDepth;
    for (size_t i = 0; i < count; ++i) {
      if (!IsAlive(_entries[i])) continue;
      Handler run = _entries[i].Run;  // a copy, because the handler may add subscribers
      RunGuarded("Signal", _entries[i].Owner.value_or(nullptr), [&] { run(args...); });
    }
    --_raiseDepth;
    RemoveDeadEntries();
  }
  void operator()(Args... args) { Raise(args...); }

  bool Empty() const {
    return std::none_of(_entries.begin(), _entries.end(), [](const Entry& e) { return IsAlive(e); });
  }

 private:
  struct Entry {
    Handler Run;
    std::optional<Ref<Object>> Owner;
    uint64_t Number = 0;  // 0 once the subscription has ended
  };

  static bool IsAlive(const Entry& entry) { return entry.Number && (!entry.Owner || *entry.Owner); }

  uint64_t Add(Entry entry) {
    entry.Number = ++_last;
    _entries.push_back(std::move(entry));
    return _last;
  }

  // Takes all dead entries out of the list before destroying them, because destroying what their handlers
  // have captured may call code that uses this signal.
  void RemoveDeadEntries() {
    if (_raiseDepth) return;
    const auto dead = std::ranges::stable_partition(_entries, IsAlive);
    const std::vector<Entry> removed(std::move_iterator(dead.begin()), std::move_iterator(dead.end()));
    _entries.erase(dead.begin(), dead.end());
  }

  std::vector<Entry> _entries;
  uint64_t _last = 0;
  int _raiseDepth = 0;
};

}  // namespace engine
