// Images in memory. Loads them from files, even untrusted ones, and saves them as PNG.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// An image in memory: rows from top to bottom, with four bytes per pixel (red, green, blue, alpha). The
// colours are premultiplied.
struct Image {
  int Width = 0, Height = 0;
  std::vector<uint8_t> Pixels;

  Image() = default;
  Image(int width, int height) : Width(width), Height(height), Pixels(size_t(width) * height * 4) {}
  uint8_t* At(int x, int y) { return &Pixels[(size_t(y) * Width + x) * 4]; }
  const uint8_t* At(int x, int y) const { return &Pixels[(size_t(y) * Width + x) * 4]; }

  // Reads a packed picture file of the game, in the QOI format and with premultiplied colours. Returns
  // nothing if it is missing or broken.
  static std::optional<Image> Load(const std::string& path);
  // Decodes a picture from an untrusted source, such as a photo. Accepts only PNG and JPEG with sides of at
  // most 2,048 pixels, and returns nothing for other files. The size is checked before anything is decoded.
  // Callers must make sure that the file is complete, because truncated JPEG files are accepted.
  static std::optional<Image> DecodeUntrusted(std::string_view file);
  // Returns a copy in another size. Each pixel is the average of the area it covers, so that a smaller copy
  // stays smooth. A width or height below 1 counts as 1.
  Image Resized(int width, int height) const;
  // Returns the image as a PNG file; empty if that fails.
  std::string ToPng() const;
  // Writes the image to a PNG file. Returns false if that fails.
  bool SavePng(const std::string& path) const;
};

}  // namespace engine
