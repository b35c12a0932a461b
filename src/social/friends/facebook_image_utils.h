// The files with the round pictures of the player's friends.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/files.h"
#include "engine/image.h"

namespace game {

struct FacebookImageUtils {
  // Of both sides, in pixels.
  static constexpr int Size = 100;

  // Whether files and downloads may be named after that id: digits, and nothing else.
  static bool IsPlainId(std::string_view facebookId);

  // Where a friend's picture is, or where it would be; temporary ones last until the next start.
  static engine::Files::Path CircularImagePath(std::string_view facebookId, bool isTempImage);
  // The picture, or none while there is no file.
  static std::optional<engine::Image> Read(std::string_view facebookId);
  // Makes the file from a photo that was downloaded. Any thread may call it. False for what is no photo.
  static bool SaveCircularImage(const engine::Files::Path& photo, const engine::Files::Path& circle);
  // The middle of a photo, round, with nothing around it.
  static engine::Image CircularImage(const engine::Image& photo);

  static void ClearTemporaryImages();
  static void ClearFacebookImages();
};

}  // namespace game
