// Holds, with which several owners can block something at the same time, such as falls or taps.
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/object.h"

namespace engine {

class Hold;

// Counts the holds on something, such as falls, taps or a single cell. It is blocked until all holds are
// released.
class HoldCounter : public Object {
 public:
  explicit HoldCounter(const char* name) : _name(name) {}

  bool IsFree() const { return _count == 0; }
  bool IsHeld() const { return _count > 0; }
  int Count() const { return _count; }
  const char* Name() const { return _name; }

  // Takes a hold, which lasts until the returned token is destroyed or released.
  [[nodiscard]] Hold Take();

  // Drops all holds at the start of a new attempt. Tokens of the old attempt then have no effect.
  void Reset() {
    _count = 0;
    InvalidateRefs();
  }

  // Called each time the last hold is released.
  std::function<void()> OnFree;

 private:
  friend class Hold;
  const char* _name;
  int _count = 0;
};

// Move-only token for one hold, which is released only once. After HoldCounter::Reset, the token has no
// effect.
class Hold {
 public:
  Hold() = default;
  Hold(Hold&& other) noexcept : _counter(std::exchange(other._counter, nullptr)) {}
  Hold& operator=(Hold&& other) noexcept {
    if (this != &other) {
      Release();
      _counter = std::exchange(other._counter, nullptr);
    }
    return *this;
  }
  ~Hold() { Release(); }

  // Releases the hold now. Does nothing if there is none.
  void Release() {
    HoldCounter* counter = std::exchange(_counter, nullptr).Get();
    if (counter && --counter->_count == 0 && counter->OnFree) counter->OnFree();
  }
  // Whether the token still has a hold.
  explicit operator bool() const { return bool(_counter); }

 private:
  friend class HoldCounter;
  explicit Hold(HoldCounter& counter) : _counter(counter) { ++counter._count; }
  Ref<HoldCounter> _counter;
};

inline Hold HoldCounter::Take() { return Hold(*this); }

}  // namespace engine
