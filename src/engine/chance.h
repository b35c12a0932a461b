// The one place where chance comes from.
#pragma once

#include <cstdint>
#include <iterator>
#include <utility>

namespace engine {

// A stream of random numbers. The same seed gives the same numbers on every machine.
class Chance {
 public:
  constexpr explicit Chance(uint64_t seed = 0) : _state(seed) {}

  // What decides how the game goes. A replay needs its seed only.
  static Chance& Rules();
  // What only shows: sparks, wobbles, variants of a sound. Drawing from it never changes how the game goes.
  static Chance& Looks();
  // Starts both streams from one number. Until the application does so, they start from 0.
  static void Seed(uint64_t seed);
  // A number that nobody can foresee, from the system: for seeds and identities.
  static uint64_t Unforeseeable();

  // A whole number from `min` up to, but never reaching, `max`. `min` when there is none between them.
  int Range(int min, int max);
  // A number between both, ends included.
  float Range(float min, float max);
  // A number from 0 up to, but never reaching, 1.
  float Value();

  // Puts the elements of a list in a random order.
  template <class List>
  void Shuffle(List& list) {
    for (int left = int(std::size(list)); left > 1; --left) {
      using std::swap;
      swap(list[size_t(left - 1)], list[size_t(Range(0, left))]);
    }
  }

  // All that the stream is, to be set again later.
  uint64_t State() const { return _state; }
  void SetState(uint64_t state) { _state = state; }

 private:
  uint64_t Next();

  uint64_t _state;
};

}  // namespace engine
