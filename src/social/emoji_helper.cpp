#include "social/emoji_helper.h"

#include <charconv>
#include <sstream>
#include <stdexcept>
#include <unordered_map>

#include "engine/assets.h"
#include "engine/per_run.h"
#include "engine/utf8.h"
#include "shell/log_manager.h"

namespace game {
namespace {

constexpr std::string_view variationSelector = "\uFE0F";
constexpr char32_t maxCodePoint = 0x10FFFF;

engine::PerRun<std::unordered_map<std::string, std::string>> emojiModificationDict;

std::string RemoveVariationSelectors(std::string_view character) {
  std::string text(character);
  for (size_t at; (at = text.find(variationSelector)) != text.npos;) text.erase(at, variationSelector.size());
  return text;
}

std::string ReadCodePoint(std::string_view number, int base) {
  uint32_t code = 0;
  const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), code, base);
  if (error != std::errc() || end != number.data() + number.size() || !code || code > maxCodePoint)
    throw std::runtime_error("\"" + std::string(number) + "\" is not a character");
  std::string character;
  engine::AppendCodePoint(character, code);
  return character;
}

// Reads an emoji whose code points are joined by "-", such as "1F468-200D-1F33E".
std::string ReadEmojiKey(std::string_view key) {
  std::string emoji;
  for (size_t begin = 0; begin <= key.size();) {
    const size_t end = std::min(key.find('-', begin), key.size());
    emoji += ReadCodePoint(key.substr(begin, end - begin), 16);
    begin = end + 1;
  }
  return RemoveVariationSelectors(emoji);
}

// Reads a line such as "1FAE9:128553": an emoji and the character to show instead.
void ReadReplacement(std::string_view line) {
  const size_t colon = line.find(':');
  if (colon == line.npos) throw std::runtime_error("\"" + std::string(line) + "\" has no colon");
  emojiModificationDict->insert_or_assign(ReadEmojiKey(line.substr(0, colon)),
                                          ReadCodePoint(line.substr(colon + 1), 10));
}

}  // namespace

void EmojiHelper::LoadEmojiLib() {
  emojiModificationDict->clear();
  std::istringstream file(engine::ReadAsset("words/emoji.txt").value_or(""));
  try {
    std::string line;
    while (std::getline(file, line) && !line.empty()) ReadReplacement(line);
  } catch (const std::runtime_error& error) {
    LogManager::Error(LogTags::EmojiHelper, "Error Loading Emoji Lib. Error:{0}", error.what());
  }
}

bool EmojiHelper::IsEmoji(std::string_view character) {
  return emojiModificationDict->contains(RemoveVariationSelectors(character));
}

// Replaces emoji that the fonts don't contain.
std::string EmojiHelper::ParseEmojis(std::string_view text) {
  std::string shown;
  for (size_t at = 0; at < text.size();) {
    const std::string_view character = text.substr(at, engine::CharacterEnd(text, at) - at);
    at += character.size();
    const auto replacement = emojiModificationDict->find(RemoveVariationSelectors(character));
    // Variation selectors without a preceding character are dropped.
    if (replacement != emojiModificationDict->end())
      shown += replacement->second;
    else if (!character.starts_with(variationSelector))
      shown += character;
  }
  return shown;
}

}  // namespace game
