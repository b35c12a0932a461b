// Keeps bad words out of names and chats.
#pragma once

namespace game {

struct BadWordController {
  // Reads the lists of words.
  static void Init() {}
};

}  // namespace game
