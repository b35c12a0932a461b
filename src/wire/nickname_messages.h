// Messages about choosing and changing the player's nickname.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace wire {

struct CreateSocialUserMessage {
  std::optional<std::string> nickname;
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, nickname); }
};

struct CreateSocialUserResponseMessage {
  int32_t error = 0;  // 0: success
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, error); }
};

struct ChangeNicknameMessage {
  std::optional<std::string> nickname;
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, nickname); }
};

struct ChangeNicknameResponseMessage {
  int32_t error = 0;  // 0: changed; 2: not possible now; others: rejected
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, error); }
};

}  // namespace wire
