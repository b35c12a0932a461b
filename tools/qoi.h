// Writes pictures in the QOI format (qoiformat.org): lossless, and ten times as fast to read as PNG.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

struct Pixel {
  uint8_t R = 0, G = 0, B = 0, A = 0;
  bool operator==(const Pixel&) const = default;
};

inline std::vector<uint8_t> EncodeQoi(const Pixel* pixels, int width, int height) {
  std::vector<uint8_t> out = {'q', 'o', 'i', 'f'};
  for (int number : {width, height})
    for (int shift = 24; shift >= 0; shift -= 8) out.push_back(uint8_t(number >> shift));
  out.insert(out.end(), {4, 0});

  std::array<Pixel, 64> seen{};
  Pixel last{0, 0, 0, 255};
  int run = 0;
  auto endRun = [&] {
    if (run > 0) out.push_back(uint8_t(0xC0 | (run - 1)));
    run = 0;
  };
  for (const Pixel* p = pixels; p != pixels + size_t(width) * height; ++p) {
    if (*p == last) {
      if (++run == 62) endRun();
      continue;
    }
    endRun();
    const int slot = (p->R * 3 + p->G * 5 + p->B * 7 + p->A * 11) % 64;
    const int r = int8_t(p->R - last.R), g = int8_t(p->G - last.G), b = int8_t(p->B - last.B);
    const int rg = int8_t(r - g), bg = int8_t(b - g);
    auto within = [](int value, int bits) { return value >= -(1 << bits) / 2 && value < (1 << bits) / 2; };
    if (seen[slot] == *p) {
      out.push_back(uint8_t(slot));
    } else if (p->A != last.A) {
      out.insert(out.end(), {0xFF, p->R, p->G, p->B, p->A});
    } else if (within(r, 2) && within(g, 2) && within(b, 2)) {
      out.push_back(uint8_t(0x40 | (r + 2) << 4 | (g + 2) << 2 | (b + 2)));
    } else if (within(g, 6) && within(rg, 4) && within(bg, 4)) {
      out.insert(out.end(), {uint8_t(0x80 | (g + 32)), uint8_t((rg + 8) << 4 | (bg + 8))});
    } else {
      out.insert(out.end(), {0xFE, p->R, p->G, p->B});
    }
    seen[slot] = last = *p;
  }
  endRun();
  out.insert(out.end(), {0, 0, 0, 0, 0, 0, 0, 1});
  return out;
}
