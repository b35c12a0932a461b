#include "social/friends/facebook_image_utils.h"

#include <algorithm>

#include "data/download_manager.h"
#include "shell/texture_extensions.h"

namespace game {
namespace {

constexpr size_t MaxPhotoBytes = 1024 * 1024;

constexpr const char *permanentFolder = "FacebookImages", *temporaryFolder = "TempFacebookImages";

engine::Files::Path ImageFolder(bool isTempImage) {
  return engine::Files::Current().DataFolder() / (isTempImage ? temporaryFolder : permanentFolder);
}

}  // namespace

bool FacebookImageUtils::IsPlainId(std::string_view facebookId) {
  return !facebookId.empty() && facebookId.size() <= 32 &&
         std::ranges::all_of(facebookId, [](char c) { return c >= '0' && c <= '9'; });
}

engine::Files::Path FacebookImageUtils::CircularImagePath(std::string_view facebookId, bool isTempImage) {
  return ImageFolder(isTempImage) / DownloadPurposes::GetPurposeFbId(facebookId);
}

std::optional<engine::Image> FacebookImageUtils::Read(std::string_view facebookId) {
  if (!IsPlainId(facebookId)) return {};
  for (const bool isTempImage : {false, true})
    if (const auto file = engine::Files::Current().Read(CircularImagePath(facebookId, isTempImage)))
      return engine::Image::DecodeUntrusted(*file);
  return {};
}

bool FacebookImageUtils::SaveCircularImage(const engine::Files::Path& photo,
                                           const engine::Files::Path& circle) {
  const auto file = engine::Files::Current().Read(photo);
  const bool isPhoto = file && file->size() <= MaxPhotoBytes;
  const auto image = isPhoto ? engine::Image::DecodeUntrusted(*file) : std::nullopt;
  return image && engine::Files::Current().Write(circle, CircularImage(*image).ToPng());
}

// Returns the photo as a small round picture. Crops it to a square before resizing it, so that it isn't
// distorted.
engine::Image FacebookImageUtils::CircularImage(const engine::Image& photo) {
  const int side = std::min(photo.Width, photo.Height);
  engine::Image circle(side, side);
  for (int y = 0; y < side; ++y)
    std::copy_n(photo.At((photo.Width - side) / 2, (photo.Height - side) / 2 + y), side * 4, circle.At(0, y));
  TextureExtensions::ResizePro(circle, Size, Size);
  constexpr int radius = Size / 2;
  for (int y = 0; y < Size; ++y)
    for (int x = 0; x < Size; ++x)
      if ((x - radius) * (x - radius) + (y - radius) * (y - radius) >= radius * radius)
        std::fill_n(circle.At(x, y), 4, uint8_t(0));
  return circle;
}

void FacebookImageUtils::ClearTemporaryImages() { engine::Files::Current().Remove(ImageFolder(true)); }
void FacebookImageUtils::ClearFacebookImages() { engine::Files::Current().Remove(ImageFolder(false)); }

}  // namespace game
