// Creates, reads and deletes the files with friends' pictures, which are cropped to a circle.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/files.h"
#include "engine/image.h"

namespace game {

struct FacebookImageUtils {
  // Width and height in pixels.
  static constexpr int Size = 100;

  // Returns whether the id consists only of digits, so that files and downloads can safely be named after it.
  static bool IsPlainId(std::string_view facebookId);

  // Returns the path of a friend's picture, whether or not the file exists. Check the id with IsPlainId
  // first. Temporary pictures last until the next start.
  static engine::Files::Path CircularImagePath(std::string_view facebookId, bool isTempImage);
  // Returns the picture, or none if there is no file.
  static std::optional<engine::Image> Read(std::string_view facebookId);
  // Creates the round picture from a downloaded photo. Returns false if the file isn't a photo. Can be called
  // from any thread.
  static bool SaveCircularImage(const engine::Files::Path& photo, const engine::Files::Path& circle);
  // Returns the middle of a photo as a circle on a transparent background.
  static engine::Image CircularImage(const engine::Image& photo);

  static void ClearTemporaryImages();
  static void ClearFacebookImages();
};

}  // namespace game
