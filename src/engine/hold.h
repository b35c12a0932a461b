// Counters that block work, and the tokens that hold them.
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/object.h"

namespace engine {

class Hold;

// Something that can be held back by several owners at once: falls, taps, shuffles, the win, one cell.
// It is free when nobody holds it.
class HoldCounter : public Object {
 public:
  explicit HoldCounter(const char* name) : _name(name) {}

  bool Free() const { return _count == 0; }
  bool Held() const { return _count > 0; }
  int Count() const { return _count; }
  const char* Name() const { return _name; }

  // Takes one hold; it is given back when the token ends or is released.
  [[nodiscard]] Hold Take();

  // Forgets all holds at the start of a new attempt: tokens of the old one then release nothing.
  void Reset() {
    _count = 0;
    Renew();
  }

  // Called each time the last hold is released.
  std::function<void()> OnFree;

 private:
  friend class Hold;
  const char* _name;
  int _count = 0;
};

// Move-only token of one hold: releases it exactly once, and never one of a later attempt.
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

  // Gives the hold back now. Harmless when there is none.
  void Release() {
    HoldCounter* counter = std::exchange(_counter, nullptr).Get();
    if (counter && --counter->_count == 0 && counter->OnFree) counter->OnFree();
  }
  // Whether a hold is still kept.
  explicit operator bool() const { return bool(_counter); }

 private:
  friend class HoldCounter;
  explicit Hold(HoldCounter& counter) : _counter(counter) { ++counter._count; }
  Ref<HoldCounter> _counter;
};

inline Hold HoldCounter::Take() { return Hold(*this); }

}  // namespace engine
