#include "engine/image.h"

#include <SDL_image.h>
#include <gtest/gtest.h>

#include <cstring>
#include <fstream>

#include "engine/assets.h"
#include "engine/qoi.h"
#include "support/temporary_folder.h"

namespace engine {
namespace {

std::string Png(int width, int height) {
  const support::TemporaryFolder folder;
  Image image(width, height);
  for (uint8_t& value : image.Pixels) value = 255;
  image.SavePng(folder.Path() / "a.png");
  std::ifstream file(folder.Path() / "a.png");
  return {std::istreambuf_iterator<char>(file), {}};
}

std::string Jpeg(int width, int height) {
  const support::TemporaryFolder folder;
  const std::string path = folder.Path() / "a.jpg";
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 24, SDL_PIXELFORMAT_RGB24);
  IMG_SaveJPG(surface, path.c_str(), 90);
  SDL_FreeSurface(surface);
  std::ifstream file(path);
  return {std::istreambuf_iterator<char>(file), {}};
}

// The game's texture pages are good test data, because they contain every type of QOI chunk.
TEST(QoiTest, DecodesPackedPagesAndRejectsTruncatedOnes) {
  const std::string file = *ReadAsset("pictures/half/board_0.qoi");
  const auto image = DecodeQoi(file);
  ASSERT_TRUE(image);
  SDL_Surface* expected = IMG_LoadTyped_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1, "QOI");
  ASSERT_EQ(expected->pitch, image->Width * 4);
  EXPECT_EQ(std::memcmp(expected->pixels, image->Pixels.data(), image->Pixels.size()), 0);
  SDL_FreeSurface(expected);
  // The header has 14 bytes, the mark at the end 8.
  for (size_t size : {size_t(0), size_t(3), size_t(14), size_t(23), file.size() / 2, file.size() - 9})
    EXPECT_FALSE(DecodeQoi(std::string(file.data(), size))) << size;
}

TEST(ForeignImage, IsDecodedOnlyIfItIsASmallPngOrJpeg) {
  for (const std::string& file : {Png(30, 20), Jpeg(30, 20)}) {
    const auto image = Image::DecodeUntrusted(file);
    ASSERT_TRUE(image);
    EXPECT_EQ(std::pair(image->Width, image->Height), std::pair(30, 20));
    EXPECT_EQ(image->At(29, 19)[3], 255);
    for (size_t size = 0; size < file.size(); size += 7)
      Image::DecodeUntrusted(std::string_view(file).substr(0, size));  // must not crash
  }
  constexpr int maxSide = 2048;
  EXPECT_TRUE(Image::DecodeUntrusted(Png(maxSide, 1)));
  EXPECT_FALSE(Image::DecodeUntrusted(Png(maxSide + 1, 1)));
  EXPECT_FALSE(Image::DecodeUntrusted(Jpeg(1, maxSide + 1)));
  EXPECT_FALSE(
      Image::DecodeUntrusted(R"(<svg xmlns="http://www.w3.org/2000/svg" width="9999" height="9999"/>)"));
}

// Files are also rejected if the size check and the decoder might disagree about the size of the image, or if
// decoding would take too long.
TEST(ForeignPng, MustBeginWithItsSize) {
  const std::string png = Png(30, 20);
  // A text chunk whose content looks like a size of 1 × 1.
  const std::string textChunk("\0\0\0\x04tEXt\0\0\0\x01\0\0\0\x01", 16);
  const size_t signatureEnd = 8, sizeEnd = signatureEnd + 25, endChunkSize = 12;
  const auto insert = [&](size_t at, const std::string& bytes) {
    return png.substr(0, at) + bytes + png.substr(at);
  };
  EXPECT_FALSE(Image::DecodeUntrusted(insert(signatureEnd, textChunk)));
  EXPECT_TRUE(Image::DecodeUntrusted(insert(sizeEnd, textChunk)));
  EXPECT_FALSE(Image::DecodeUntrusted(png.substr(0, sizeEnd) + textChunk.substr(0, 8)))
      << "a text chunk is longer than the file";
  EXPECT_TRUE(Image::DecodeUntrusted(png.substr(0, png.size() - endChunkSize)))
      << "only the final chunk is missing";
}

TEST(ForeignJpeg, MustHaveNormalSectionsAndFewScans) {
  const std::string jpeg = Jpeg(30, 20), start = "\xFF\xD8", end = "\xFF\xD9";
  EXPECT_FALSE(Image::DecodeUntrusted(start + "\xFF\xE0" + std::string(20, '\0')))
      << "sections without a length";
  // The decoder would ignore padding, and this marker together with the two bytes after it.
  for (const std::string& ignored : {std::string("\xFF"), std::string("\xFF\xD0\0\x02", 4)})
    EXPECT_FALSE(Image::DecodeUntrusted(start + ignored + jpeg.substr(start.size()))) << ignored.size();
  const size_t scanAt = jpeg.find("\xFF\xDA");
  const std::string scan = jpeg.substr(scanAt, jpeg.size() - end.size() - scanAt);
  std::string slow = jpeg.substr(0, scanAt);
  for (int i = 0; i < 1000; ++i) slow += scan;
  EXPECT_FALSE(Image::DecodeUntrusted(slow + end));
}

}  // namespace
}  // namespace engine
