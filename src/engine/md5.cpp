#include "engine/md5.h"

#include <array>
#include <bit>
#include <cmath>
#include <cstdint>

namespace engine {
namespace {

constexpr size_t BlockSize = 64;

using State = std::array<uint32_t, 4>;

// The constants of the algorithm, which are derived from the sine function.
const std::array<uint32_t, 64>& Sines() {
  static const auto sines = [] {
    std::array<uint32_t, 64> list;
    for (size_t i = 0; i < list.size(); ++i) list[i] = uint32_t(std::abs(std::sin(double(i + 1))) * 0x1p32);
    return list;
  }();
  return sines;
}

uint32_t ReadWord(std::string_view block, size_t index) {
  uint32_t word = 0;
  for (size_t i = 0; i < 4; ++i) word |= uint32_t(uint8_t(block[index * 4 + i])) << (8 * i);
  return word;
}

void ProcessBlock(State& state, std::string_view block) {
  static constexpr int Rotations[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
  auto [a, b, c, d] = state;
  for (size_t i = 0; i < 64; ++i) {
    const size_t round = i / 16;
    const uint32_t mixed[] = {(b & c) | (~b & d), (d & b) | (~d & c), b ^ c ^ d, c ^ (b | ~d)};
    const size_t words[] = {i, 5 * i + 1, 3 * i + 5, 7 * i};
    const uint32_t sum = a + mixed[round] + Sines()[i] + ReadWord(block, words[round] % 16);
    a = d;
    d = c;
    c = b;
    b += std::rotl(sum, Rotations[round][i % 4]);
  }
  state = {state[0] + a, state[1] + b, state[2] + c, state[3] + d};
}

void AppendNumber(std::string& bytes, uint64_t number, int size) {
  for (int i = 0; i < size; ++i) bytes += char(number >> (8 * i));
}

}  // namespace

std::string Md5(std::string_view bytes) {
  State state = {0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};
  const uint64_t bits = uint64_t(bytes.size()) * 8;
  for (; bytes.size() >= BlockSize; bytes.remove_prefix(BlockSize))
    ProcessBlock(state, bytes.substr(0, BlockSize));

  std::string rest(bytes);
  rest += '\x80';
  while (rest.size() % BlockSize != BlockSize - 8) rest += '\0';
  AppendNumber(rest, bits, 8);
  for (size_t i = 0; i < rest.size(); i += BlockSize)
    ProcessBlock(state, std::string_view(rest).substr(i, BlockSize));

  std::string digest;
  for (uint32_t word : state) AppendNumber(digest, word, 4);
  std::string text;
  for (char byte : digest) {
    text += "0123456789abcdef"[uint8_t(byte) >> 4];
    text += "0123456789abcdef"[uint8_t(byte) & 15];
  }
  return text;
}

}  // namespace engine
