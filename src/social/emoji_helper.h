// The little pictures in chats.
#pragma once

namespace game {

struct EmojiHelper {
  // Reads the table of those that are known.
  static void LoadEmojiLib() {}
};

}  // namespace game
