#include "engine/image.h"

#include <SDL_image.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <fstream>
#include <memory>

#include "engine/qoi.h"
#include "engine/read_file.h"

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

std::optional<Image> ToImage(Surface file) {
  if (!file) return {};
  if (file->format->format != SDL_PIXELFORMAT_RGBA32)
    file.reset(SDL_ConvertSurfaceFormat(file.get(), SDL_PIXELFORMAT_RGBA32, 0));
  if (!file) return {};
  Image image(file->w, file->h);
  for (int y = 0; y < image.Height; ++y)
    std::memcpy(image.At(0, y), static_cast<uint8_t*>(file->pixels) + size_t(y) * file->pitch,
                size_t(image.Width) * 4);
  return image;
}

constexpr unsigned MaxSide = 2048;

struct ImageHeader {
  unsigned Width = 0, Height = 0;
  SDL_Surface* (*Decode)(SDL_RWops*) = nullptr;
};

unsigned ReadBigEndian(std::string_view file, size_t at, size_t bytes) {
  unsigned number = 0;
  for (size_t i = at; i < at + bytes && i < file.size(); ++i) number = number << 8 | uint8_t(file[i]);
  return number;
}

// Maximum number of scans in a JPEG. Progressive photos have about ten.
constexpr int MaxScans = 30;
int CountScans(std::string_view file) {
  int scans = 0;
  for (size_t at = 0; (at = file.find("\xFF\xDA", at)) != file.npos; at += 2) ++scans;
  return scans;
}

// Whether a JPEG marker begins the header of a frame. C4, C8 and CC in this range have other meanings.
bool IsFrameHeader(unsigned marker) {
  return marker >= 0xC0 && marker <= 0xCF && marker != 0xC4 && marker != 0xC8 && marker != 0xCC;
}

// Whether a JPEG marker is unusual before the header of the first frame: one without a length, or the
// beginning of picture data.
bool IsUnusualBeforeFrame(unsigned marker) {
  return marker < 0xC0 || marker == 0xFF || (marker >= 0xD0 && marker < 0xDB);
}

// A JPEG consists of sections, each with a marker and its length. The size is in the header of the first
// frame.
ImageHeader ReadJpegHeader(std::string_view file) {
  if (CountScans(file) > MaxScans) return {};
  for (size_t at = 2; at + 9 < file.size() && file[at] == '\xFF'; at += 2 + ReadBigEndian(file, at + 2, 2)) {
    const unsigned marker = uint8_t(file[at + 1]);
    if (IsUnusualBeforeFrame(marker)) return {};
    if (IsFrameHeader(marker))
      return {ReadBigEndian(file, at + 7, 2), ReadBigEndian(file, at + 5, 2), IMG_LoadJPG_RW};
  }
  return {};
}

// The size of a PNG is in its first chunk, which must be an IHDR of 13 bytes.
ImageHeader ReadPngHeader(std::string_view file) {
  if (file.substr(8, 8) != std::string_view("\0\0\0\x0DIHDR", 8)) return {};
  return {ReadBigEndian(file, 16, 4), ReadBigEndian(file, 20, 4), IMG_LoadPNG_RW};
}

// Reads the type and size of an image from the header of its file. Rejects files with unusual data before the
// size: the decoder might find a different size in them, which would bypass the size limit.
ImageHeader ReadHeader(std::string_view file) {
  if (file.starts_with("\x89PNG\r\n\x1A\n")) return ReadPngHeader(file);
  if (file.starts_with("\xFF\xD8")) return ReadJpegHeader(file);
  return {};
}

// Returns a PNG with only those chunks that are needed for the picture, because text chunks could fill the
// memory. Stops at a chunk that claims to be longer than the rest of the file, because the decoder would hang
// on it. Always adds the final chunk, which some files lack.
std::string StripPng(std::string_view file) {
  constexpr std::string_view end("\0\0\0\0IEND\xAE\x42\x60\x82", 12);
  std::string plain(file.substr(0, 8));
  uint64_t size = 0;
  for (size_t at = 8; at + 12 <= file.size(); at += size) {
    size = uint64_t(ReadBigEndian(file, at, 4)) + 12;
    const std::string_view name = file.substr(at + 4, 4);
    if (size > file.size() - at || name == "IEND") break;
    for (const char* kept : {"IHDR", "PLTE", "tRNS", "IDAT"})
      if (name == kept) plain += file.substr(at, size);
  }
  return plain.append(end);
}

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
void WriteAverage(const Image& picture, const std::vector<PixelWeight>& columns,
                  const std::vector<PixelWeight>& rows, uint8_t* pixel) {
  std::array<float, 4> sum{};
  for (const PixelWeight& row : rows)
    for (const PixelWeight& column : columns)
      for (size_t channel = 0; channel < sum.size(); ++channel)
        sum[channel] += row.Weight * column.Weight * picture.At(column.Pixel, row.Pixel)[channel];
  for (size_t channel = 0; channel < sum.size(); ++channel)
    pixel[channel] = uint8_t(std::lround(std::min(sum[channel], 255.0f)));
}

// Returns a stream to which SDL can write. It appends everything to `file`.
SDL_RWops AppendingTo(std::string& file) {
  SDL_RWops stream{};
  stream.hidden.unknown.data1 = &file;
  stream.write = [](SDL_RWops* self, const void* bytes, size_t size, size_t count) {
    auto& target = *static_cast<std::string*>(self->hidden.unknown.data1);
    target.append(static_cast<const char*>(bytes), size * count);
    return count;
  };
  return stream;
}

}  // namespace

std::optional<Image> Image::Load(const std::string& path) { return DecodeQoi(ReadFile(path).value_or("")); }

std::optional<Image> Image::DecodeUntrusted(std::string_view file) {
  const auto [width, height, decode] = ReadHeader(file);
  if (!decode || width > MaxSide || height > MaxSide) return {};
  std::string png;
  if (decode == IMG_LoadPNG_RW) file = png = StripPng(file);
  const std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)> bytes(
      SDL_RWFromConstMem(file.data(), int(file.size())), SDL_RWclose);
  auto image = ToImage({decode(bytes.get()), SDL_FreeSurface});
  if (image) Premultiply(image->Pixels);
  return image;
}

Image Image::Resized(int width, int height) const {
  Image resized(std::max(width, 1), std::max(height, 1));
  if (Width < 1 || Height < 1) return resized;
  const auto columns = ComputeResizeWeights(Width, resized.Width),
             rows = ComputeResizeWeights(Height, resized.Height);
  for (int y = 0; y < resized.Height; ++y)
    for (int x = 0; x < resized.Width; ++x)
      WriteAverage(*this, columns[size_t(x)], rows[size_t(y)], resized.At(x, y));
  return resized;
}

std::string Image::ToPng() const {
  std::vector<uint8_t> plain = Pixels;
  Unpremultiply(plain);
  const Surface surface(
      SDL_CreateRGBSurfaceWithFormatFrom(plain.data(), Width, Height, 32, Width * 4, SDL_PIXELFORMAT_RGBA32),
      SDL_FreeSurface);
  std::string file;
  SDL_RWops stream = AppendingTo(file);
  return surface && IMG_SavePNG_RW(surface.get(), &stream, 0) == 0 ? file : std::string();
}

bool Image::SavePng(const std::string& path) const {
  const std::string png = ToPng();
  std::ofstream file(path, std::ios::binary);
  return !png.empty() && file.write(png.data(), std::streamsize(png.size())).flush();
}

}  // namespace engine
