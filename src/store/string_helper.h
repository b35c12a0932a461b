// Encodes the messages between the game and the app store's billing library on the device.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// Converts between lists of strings and messages. In a message, each string is encoded in Base64, and "|"
// separates the strings. Strings can be missing.
struct StringHelper {
  using Fields = std::vector<std::optional<std::string>>;

  static std::string ToStringRepresentation(const Fields& fields);
  // Decodes a message. Throws std::invalid_argument if a field isn't valid Base64.
  static Fields ToObjectsFromStringRepresentation(std::string_view text);
  // Returns whether the field is "true", ignoring case.
  static bool IsTrue(const std::optional<std::string>& field);
};

}  // namespace game
