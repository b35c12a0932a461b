// Pixels in memory: what was read from a file, and what was read back from the screen.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace engine {

// Rows from top to bottom, four bytes a pixel: red, green, blue, alpha; the colours are multiplied by alpha.
struct Image {
  int Width = 0, Height = 0;
  std::vector<uint8_t> Pixels;

  Image() = default;
  Image(int width, int height) : Width(width), Height(height), Pixels(size_t(width) * height * 4) {}
  uint8_t* At(int x, int y) { return &Pixels[(size_t(y) * Width + x) * 4]; }
  const uint8_t* At(int x, int y) const { return &Pixels[(size_t(y) * Width + x) * 4]; }

  // Reads any picture file; none when it is missing or broken. Files hold plain colours unless told that
  // they are multiplied by alpha already.
  static std::optional<Image> Load(const std::string& path, bool premultiplied = false);
  // Writes a PNG with plain colours; false when the file can't be written.
  bool SavePng(const std::string& path) const;
};

}  // namespace engine
