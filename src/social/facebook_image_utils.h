// The files with pictures of the player's friends.
#pragma once

namespace game {

struct FacebookImageUtils {
  // Deletes those that only an earlier run needed.
  static void ClearTemporaryImages() {}
};

}  // namespace game
