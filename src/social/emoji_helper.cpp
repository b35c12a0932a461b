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

std::string ReadEmojiKey(std::string_view key) {
  std::string text;
  for (size_t dash = 0; dash != key.npos; key.remove_prefix(dash == key.npos ? 0 : dash + 1)) {
    dash = key.find('-');
    text += ReadCodePoint(key.substr(0, dash), 16);
  }
  return RemoveVariationSelectors(text);
}

}  // namespace

void EmojiHelper::LoadEmojiLib() {
  emojiModificationDict->clear();
  std::istringstream file(engine::ReadAsset("words/emoji.txt").value_or(""));
  try {
    for (std::string line; std::getline(file, line) && line.size() > 1;) {
      const size_t colon = std::min(line.find(':'), line.size() - 1);
      const std::string_view text = line;
      emojiModificationDict->insert_or_assign(ReadEmojiKey(text.substr(0, colon)),
                                              ReadCodePoint(text.substr(colon + 1), 10));
    }
  } catch (const std::runtime_error& error) {
    LogManager::Error(LogTags::EmojiHelper, "Error Loading Emoji Lib. Error:{0}", error.what());
  }
}

bool EmojiHelper::IsEmoji(std::string_view character) {
  return emojiModificationDict->contains(RemoveVariationSelectors(character));
}

std::string EmojiHelper::ParseEmojis(std::string_view text) {
  std::string shown;
  for (size_t at = 0; at < text.size();) {
    const std::string_view character = text.substr(at, engine::CharacterEnd(text, at) - at);
    at += character.size();
    const auto other = emojiModificationDict->find(RemoveVariationSelectors(character));
    // Variation selectors without a preceding character are dropped.
    if (other != emojiModificationDict->end())
      shown += other->second;
    else if (!character.starts_with(variationSelector))
      shown += character;
  }
  return shown;
}

}  // namespace game
