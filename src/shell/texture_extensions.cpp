#include "shell/texture_extensions.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace game {
namespace {

// Weight of an original pixel in a pixel of the resized picture. Computed separately for columns and rows.
struct PixelWeight {
  int Pixel;
  float Weight;
};

// Returns the weights for each column or row of the resized picture. `from` and `to`: old and new size.
std::vector<std::vector<PixelWeight>> ComputeResizeWeights(int from, int to) {
  std::vector<std::vector<PixelWeight>> all{size_t(to)};
  // Each new pixel averages an area at least as wide as an old pixel, so enlarged pictures look soft.
  const float step = float(from) / float(to), reach = std::max(step, 1.0f) / 2;
  for (int i = 0; i < to; ++i) {
    const float middle = (float(i) + 0.5f) * step;
    const float begin = std::clamp(middle - reach, 0.0f, float(from)),
                end = std::min(middle + reach, float(from));
    for (int pixel = int(begin); pixel < from && float(pixel) < end; ++pixel) {
      const float covered = std::min(end, float(pixel + 1)) - std::max(begin, float(pixel));
      if (covered > 0) all[size_t(i)].push_back({pixel, covered / (end - begin)});
    }
  }
  return all;
}

// Writes the weighted average of several original pixels to a pixel of the resized picture.
void WriteAverage(const engine::Image& picture, const std::vector<PixelWeight>& columns,
                  const std::vector<PixelWeight>& rows, uint8_t* pixel) {
  std::array<float, 4> sum{};
  for (const PixelWeight& row : rows)
    for (const PixelWeight& column : columns)
      for (size_t channel = 0; channel < sum.size(); ++channel)
        sum[channel] += row.Weight * column.Weight * picture.At(column.Pixel, row.Pixel)[channel];
  for (size_t channel = 0; channel < sum.size(); ++channel)
    pixel[channel] = uint8_t(std::lround(std::min(sum[channel], 255.0f)));
}

}  // namespace

// Resizes the picture smoothly.
void TextureExtensions::ResizePro(engine::Image& picture, int width, int height) {
  engine::Image resized(std::max(width, 1), std::max(height, 1));
  if (picture.Width < 1 || picture.Height < 1) {
    picture = std::move(resized);
    return;
  }
  const auto columns = ComputeResizeWeights(picture.Width, resized.Width),
             rows = ComputeResizeWeights(picture.Height, resized.Height);
  for (int y = 0; y < resized.Height; ++y)
    for (int x = 0; x < resized.Width; ++x)
      WriteAverage(picture, columns[size_t(x)], rows[size_t(y)], resized.At(x, y));
  picture = std::move(resized);
}

}  // namespace game
