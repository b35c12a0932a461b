#include "engine/sha1.h"

#include <array>
#include <bit>
#include <cstdint>

namespace engine {
namespace {

constexpr size_t BlockSize = 64;

using State = std::array<uint32_t, 5>;

void ProcessBlock(State& state, std::string_view block) {
  std::array<uint32_t, 80> words{};
  for (size_t i = 0; i < BlockSize; ++i) words[i / 4] = words[i / 4] << 8 | uint8_t(block[i]);
  for (size_t i = 16; i < 80; ++i)
    words[i] = std::rotl(words[i - 3] ^ words[i - 8] ^ words[i - 14] ^ words[i - 16], 1);
  auto [a, b, c, d, e] = state;
  for (size_t i = 0; i < 80; ++i) {
    static constexpr uint32_t constants[] = {0x5A827999, 0x6ED9EBA1, 0x8F1BBCDC, 0xCA62C1D6};
    const uint32_t mixed[] = {(b & c) | (~b & d), b ^ c ^ d, (b & c) | (b & d) | (c & d), b ^ c ^ d};
    const uint32_t sum = std::rotl(a, 5) + mixed[i / 20] + e + constants[i / 20] + words[i];
    e = d;
    d = c;
    c = std::rotl(b, 30);
    b = a;
    a = sum;
  }
  state = {state[0] + a, state[1] + b, state[2] + c, state[3] + d, state[4] + e};
}

void AppendNumber(std::string& bytes, uint64_t number, int size) {
  for (int bits = 8 * (size - 1); bits >= 0; bits -= 8) bytes += char(number >> bits);
}

}  // namespace

std::string Sha1(std::string_view bytes) {
  State state = {0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476, 0xC3D2E1F0};
  std::string padded(bytes);
  padded += '\x80';
  while (padded.size() % BlockSize != BlockSize - 8) padded += '\0';
  AppendNumber(padded, uint64_t(bytes.size()) * 8, 8);
  for (size_t i = 0; i < padded.size(); i += BlockSize)
    ProcessBlock(state, std::string_view(padded).substr(i, BlockSize));

  std::string digest;
  for (const uint32_t word : state) AppendNumber(digest, word, 4);
  return digest;
}

}  // namespace engine
