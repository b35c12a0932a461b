#include "engine/qoi.h"

#include <array>
#include <cstring>

namespace engine {
namespace {

constexpr std::string_view Signature = "qoif";
constexpr size_t HeaderSize = 14, EndSize = 8;
constexpr int MaxSide = 16384;

struct Pixel {
  uint8_t R = 0, G = 0, B = 0, A = 0;
  size_t HashIndex() const { return (R * 3u + G * 5u + B * 7u + A * 11u) % 64; }
};

int ReadBigEndian(const uint8_t* at) {
  return int(uint32_t(at[0]) << 24 | uint32_t(at[1]) << 16 | uint32_t(at[2]) << 8 | at[3]);
}

}  // namespace

std::optional<Image> DecodeQoi(std::string_view file) {
  if (!file.starts_with(Signature) || file.size() < HeaderSize + EndSize) return {};
  const auto* in = reinterpret_cast<const uint8_t*>(file.data());
  const int width = ReadBigEndian(in + 4), height = ReadBigEndian(in + 8);
  if (width <= 0 || height <= 0 || width > MaxSide || height > MaxSide) return {};

  Image image(width, height);
  uint8_t *out = image.Pixels.data(), *const filled = out + image.Pixels.size();
  // The end marker is longer than any chunk, so reading a chunk that begins before it never goes past the end
  // of the file.
  const uint8_t* const end = in + file.size() - EndSize;
  std::array<Pixel, 64> seen{};
  Pixel pixel{0, 0, 0, 255};
  for (in += HeaderSize; out < filled; out += 4) {
    if (in >= end) return {};
    const uint8_t code = *in++;
    if (code == 0xFE || code == 0xFF) {  // an uncompressed pixel, with or without alpha
      pixel = {in[0], in[1], in[2], code == 0xFF ? in[3] : pixel.A};
      in += code == 0xFF ? 4 : 3;
    } else if (code >> 6 == 0) {  // a pixel that has already occurred
      pixel = seen[code];
    } else if (code >> 6 == 1) {  // a small difference from the previous pixel
      pixel.R = uint8_t(pixel.R + (code >> 4 & 3) - 2);
      pixel.G = uint8_t(pixel.G + (code >> 2 & 3) - 2);
      pixel.B = uint8_t(pixel.B + (code & 3) - 2);
    } else if (code >> 6 == 2) {  // a larger difference, mostly in brightness
      const int green = (code & 63) - 32, others = *in++;
      pixel.R = uint8_t(pixel.R + green + (others >> 4) - 8);
      pixel.G = uint8_t(pixel.G + green);
      pixel.B = uint8_t(pixel.B + green + (others & 15) - 8);
    } else {  // the previous pixel, repeated
      for (int more = code & 63; more > 0 && out + 4 < filled; --more, out += 4) std::memcpy(out, &pixel, 4);
    }
    std::memcpy(out, &pixel, 4);
    seen[pixel.HashIndex()] = pixel;
  }
  return image;
}

}  // namespace engine
