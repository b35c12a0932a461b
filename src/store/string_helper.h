// The form in which the game and the store's library on the device talk to each other.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// Lists of texts, each in Base64 and joined by "|"; some of them may be none.
struct StringHelper {
  using Fields = std::vector<std::optional<std::string>>;

  static std::string ToStringRepresentation(const Fields& fields);
  // Throws std::invalid_argument when a field isn't Base64.
  static Fields ToObjectsFromStringRepresentation(std::string_view text);
  // "True" in any spelling; all else is false.
  static bool IsTrue(const std::optional<std::string>& field);
};

}  // namespace game
