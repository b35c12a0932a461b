// Random numbers for the whole game.
#pragma once

#include <cstdint>
#include <iterator>
#include <utility>

namespace engine {

// A stream of random numbers. The same seed gives the same numbers on every machine.
class Random {
 public:
  constexpr explicit Random(uint64_t seed = 0) : _state(seed) {}

  // The stream for everything that affects the course of the game.
  static Random& Gameplay();
  // The stream for everything else: sparks, wobbles, variants of a sound. Using it never affects the course
  // of the game.
  static Random& Visuals();
  // Seeds both streams. Until the application does so, their seed is 0.
  static void Seed(uint64_t seed);
  // Returns an unpredictable number from the system, for seeds and ids.
  static uint64_t Entropy();

  // Returns a whole number from `min` up to, but not including, `max`; `min` if the range is empty.
  int Range(int min, int max);
  // Returns a number from `min` to `max`. Due to rounding, it can be exactly `max`.
  float Range(float min, float max);
  // Returns a number from 0 up to, but not including, 1.
  float Value();

  template <class List>
  void Shuffle(List& list) {
    for (int left = int(std::size(list)); left > 1; --left) {
      using std::swap;
      swap(list[size_t(left - 1)], list[size_t(Range(0, left))]);
    }
  }

  // The complete state of the stream, from which it can continue later.
  uint64_t State() const { return _state; }
  void SetState(uint64_t state) { _state = state; }

 private:
  uint64_t Next();

  uint64_t _state;
};

}  // namespace engine
