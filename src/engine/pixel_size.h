// Sizes and rectangles on the screen and on texture pages, in pixels.
#pragma once

namespace engine {

struct PixelSize {
  int Width = 0, Height = 0;
  // Whether width and height are positive. Some windows have no area while they are hidden or the device is
  // being rotated.
  bool HasArea() const { return Width > 0 && Height > 0; }
  bool operator==(const PixelSize&) const = default;
};

struct PixelRect {
  int X = 0, Y = 0, Width = 0, Height = 0;
  bool operator==(const PixelRect&) const = default;
};

}  // namespace engine
