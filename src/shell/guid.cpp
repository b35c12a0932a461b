#include "shell/guid.h"

#include "engine/random.h"

namespace game {

std::string NewGuid() {
  std::string text = "xxxxxxxx-xxxx-4xxx-8xxx-xxxxxxxxxxxx";
  uint64_t randomBits = 0;
  int digitsLeft = 0;  // in randomBits
  for (char& digit : text) {
    if (digit != 'x') continue;
    if (digitsLeft == 0) {
      randomBits = engine::Random::Entropy();
      digitsLeft = 16;
    }
    digit = "0123456789abcdef"[randomBits % 16];
    randomBits /= 16;
    --digitsLeft;
  }
  return text;
}

std::string ShortGuid() {
  constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";
  std::string text;
  for (int bits = 128; bits > 0; bits -= 6) {
    const size_t letter = engine::Random::Entropy() % 64;
    text += letters[bits >= 6 ? letter : letter & 0x30];  // the last letter holds only two bits
  }
  return text;
}

}  // namespace game
