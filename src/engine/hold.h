// Lets several owners block something at the same time, such as taps or falling pieces.
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/guard.h"
#include "engine/object.h"

namespace engine {

class Hold;

// Counts the `Hold` objects that block something, for example taps. The block ends when the last of them is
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

  // Resets the count to 0 for a new attempt at the level. Existing `Hold` objects then have no effect.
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

// Move-only token that blocks something until it is released or destroyed. HoldCounter::Take creates it.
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
    if (counter && --counter->_count == 0 && counter->OnFree) RunGuarded(counter->_name, counter->OnFree);
  }
  // Whether the hold is in effect; false after Release or HoldCounter::Reset.
  explicit operator bool() const { return bool(_counter); }

 private:
  friend class HoldCounter;
  explicit Hold(HoldCounter& counter) : _counter(counter) { ++counter._count; }
  Ref<HoldCounter> _counter;
};

inline Hold HoldCounter::Take() { return Hold(*this); }

}  // namespace engine
