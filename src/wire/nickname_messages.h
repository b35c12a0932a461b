// Messages about choosing and changing the player's nickname.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace wire {

// Body of CREATE_SOCIAL_USER_MSG.
struct CreateSocialUserMessage {
  std::optional<std::string> nickname;
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, nickname); }
};

// Body of CREATE_SOCIAL_USER_RESPONSE.
struct CreateSocialUserResponseMessage {
  int32_t error = 0;  // 0: success
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, error); }
};

// Body of CHANGE_NICKNAME_MSG.
struct ChangeNicknameMessage {
  std::optional<std::string> nickname;
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, nickname); }
};

// Body of CHANGE_NICKNAME_RESPONSE.
struct ChangeNicknameResponseMessage {
  int32_t error = 0;  // 0: changed; 2: not possible now; others: refused
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, error); }
};

}  // namespace wire
