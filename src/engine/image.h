// Pixels in memory: what was read from a file, and what was read back from the screen.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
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

  // Reads any picture file of the game's own; none when it is missing or broken. Files hold plain colours
  // unless told that they are multiplied by alpha already.
  static std::optional<Image> Load(const std::string& path, bool premultiplied = false);
  // Reads the file of a picture that comes from outside, such as a photo: PNG or JPEG with sides of at most
  // 2,048 pixels, and none for all else. The size is looked at before anything is decoded.
  static std::optional<Image> ReadForeign(std::string_view file);
  // The same for a file of the player's device, in another thread: the picture comes in a later frame, unless
  // the run ends before. A JPEG that was cut off reads as a picture too, so only whole ones should be given.
  static void LoadForeign(std::string path, std::function<void(std::optional<Image>)> done);
  // The file of a PNG with plain colours; empty when it can't be made.
  std::string Png() const;
  // Writes it; false when it can't be written.
  bool SavePng(const std::string& path) const;
};

}  // namespace engine
