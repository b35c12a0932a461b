#include "backend/support_commands.h"

#include <stdexcept>

#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/level_helper.h"
#include "data/support_helper.h"
#include "data/user_id_helper.h"
#include "data/user_settings.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/utf8.h"
#include "shell/addresses.h"
#include "shell/constants.h"
#include "shell/string_extensions.h"
#include "shell/tessary_native_tools.h"
#include "social/chat_message.h"

namespace game {
namespace {

constexpr int MaxTeamNameLength = 20;

std::string Truncate(std::string_view text, int characters) {
  return std::string(engine::TruncateText(text, characters));
}

std::string ReadLog(const std::string& path) {
  const auto log = engine::Files::Current().Read(path);
  if (!log) throw std::runtime_error("the log is missing");
  return *log;
}

void DescribePlayer(wire::SendTicketMessage& ticket) {
  const UserIdHelper& player = *UserIdHelper::Instance();
  const DeviceNames device = TessaryNativeTools::CurrentDeviceNames();
  ticket.language = Truncate(UserSettings::Instance()->GetLanguage(), 10);
  ticket.device = device.Model + "/" + device.System;
  ticket.platform = Truncate(device.Platform, 10);
  ticket.lastUnlockedLevel = engine::ToText(LevelHelper::Instance()->GetHighestLevelUserWon() + 1);
  ticket.coins = InventoryHelper::Instance()->GetItemAmount(InventoryItemType::Coins);
  ticket.version = Constants::ClientVersion;
  ticket.paid_user = player.IsPaidUser;
  ticket.team_id = player.TeamId();
  ticket.team_name = Truncate(player.TeamName(), MaxTeamNameLength);
}

}  // namespace

SupportCommand::SupportCommand(std::string_view email, std::string_view message, std::string pathToZippedFile,
                               Callback<bool> onUploadCompleted)
    : _pathToZippedFile(std::move(pathToZippedFile)), _onUploadCompleted(std::move(onUploadCompleted)) {
  _ticket.subject = "Brisklet Ticket";
  _ticket.body = Truncate(message, MaxMessageLength);
  _ticket.email = Truncate(StringExtensions::Trim(email), MaxEmailLength);  // some keyboards append a space
}

SupportCommand::SupportCommand(const ChatMessage& reported, std::string_view email, std::string_view message,
                               Callback<bool> onUploadCompleted)
    : _onUploadCompleted(std::move(onUploadCompleted)) {
  _ticket.subject = "Brisklet Chat Message Report";
  _ticket.name = "Chat Message Report";
  _ticket.email = Key("ChatReportMailbox");
  _ticket.body = engine::Format(
      "Chat Message Report\nMessage Id:{0}\nMessage:{1}\nReported Id:{2}\nReported Name:{3}\nUser Message: "
      "{4}\n"
      "User Email: {5}",
      reported.Id, engine::ToSingleLine(reported.Message), reported.FromId, reported.FromName,
      Truncate(message, MaxMessageLength), Truncate(email, MaxEmailLength));
}

void SupportCommand::Fill(Message& message) {
  message = _ticket;
  DescribePlayer(message);
  if (!_pathToZippedFile.empty()) message.logFile = ReadLog(_pathToZippedFile);
}

void UploadLogFileCommand::Fill(Message& message) {
  message.filename = _fileName;
  message.body = ReadLog(_pathToZippedFile);
}

void UploadLogFileCommand::PerformSuccessOperation(Reply&) { SupportHelper::LogFileUploaded(); }

}  // namespace game
