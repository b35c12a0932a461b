#include "engine/image.h"

#include <SDL_image.h>

#include <cstring>
#include <memory>

namespace engine {
namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

void Premultiply(std::vector<uint8_t>& pixels) {
  for (size_t i = 0; i < pixels.size(); i += 4) {
    const unsigned alpha = pixels[i + 3];
    if (alpha == 255) continue;
    for (size_t c = i; c < i + 3; ++c) pixels[c] = uint8_t((pixels[c] * alpha + 127) / 255);
  }
}

void Unpremultiply(std::vector<uint8_t>& pixels) {
  for (size_t i = 0; i < pixels.size(); i += 4) {
    const unsigned alpha = pixels[i + 3];
    if (alpha == 0 || alpha == 255) continue;
    for (size_t c = i; c < i + 3; ++c)
      pixels[c] = uint8_t(std::min(255u, (pixels[c] * 255 + alpha / 2) / alpha));
  }
}

}  // namespace

std::optional<Image> Image::Load(const std::string& path, bool premultiplied) {
  Surface file(IMG_Load(path.c_str()), SDL_FreeSurface);
  if (!file) return {};
  if (file->format->format != SDL_PIXELFORMAT_RGBA32)
    file.reset(SDL_ConvertSurfaceFormat(file.get(), SDL_PIXELFORMAT_RGBA32, 0));
  if (!file) return {};
  Image image(file->w, file->h);
  for (int y = 0; y < image.Height; ++y)
    std::memcpy(image.At(0, y), static_cast<uint8_t*>(file->pixels) + size_t(y) * file->pitch,
                size_t(image.Width) * 4);
  if (!premultiplied) Premultiply(image.Pixels);
  return image;
}

bool Image::SavePng(const std::string& path) const {
  std::vector<uint8_t> plain = Pixels;
  Unpremultiply(plain);
  Surface surface(
      SDL_CreateRGBSurfaceWithFormatFrom(plain.data(), Width, Height, 32, Width * 4, SDL_PIXELFORMAT_RGBA32),
      SDL_FreeSurface);
  return surface && IMG_SavePNG(surface.get(), path.c_str()) == 0;
}

}  // namespace engine
