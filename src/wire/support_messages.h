// Messages and log files for the support team.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace wire {

// Body of SEND_TICKET_MSG: the player's message to the support team, or a report of a chat message
struct SendTicketMessage {
  std::string subject;
  std::string body;
  std::string language;
  std::string device;                  // model and operating system
  std::optional<std::string> logFile;  // a zip archive of the log files
  std::string platform;
  std::string email;
  std::string lastUnlockedLevel;  // a number as a string, like the version
  int32_t coins = 0;
  std::string version;
  std::string name;
  std::string device_id;
  int32_t paid_user = 0;  // 1: has paid
  int64_t team_id = 0;
  std::string team_name;
  std::string nick_name;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Optional(1, subject);
    field.Optional(2, body);
    field.Optional(3, language);
    field.Optional(4, device);
    field.Bytes(5, logFile);
    field.Optional(6, platform);
    field.Optional(7, email);
    field.Optional(8, lastUnlockedLevel);
    field.Optional(9, coins);
    field.Optional(10, version);
    field.Optional(11, name);
    field.Optional(12, device_id);
    field.Optional(13, paid_user);
    field.Optional(14, team_id);
    field.Optional(15, team_name);
    field.Optional(16, nick_name);
  }
};

struct SendLogFileMessage {
  std::optional<std::string> filename;
  std::optional<std::string> body;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, filename);
    field.Bytes(2, body);
  }
};

}  // namespace wire
