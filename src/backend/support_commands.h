// What the player sends to the support.
#pragma once

#include <string>
#include <utility>

#include "backend/command.h"
#include "wire/support_messages.h"

namespace game {

struct ChatMessage;

// A question of the player, with the zipped log files; or a report of somebody's line in the chat.
class SupportCommand : public CommandOf<wire::MessageTypes::SEND_TICKET_MSG, wire::SendTicketMessage> {
 public:
  // In characters; what is longer is cut.
  static constexpr int LongestMessage = 2048, LongestEmail = 100;

  // Without a path, the question goes alone.
  SupportCommand(std::string_view email, std::string_view message, std::string pathToZippedFile,
                 Callback<bool> onUploadCompleted = {});
  SupportCommand(const ChatMessage& reported, std::string_view email, std::string_view message,
                 Callback<bool> onUploadCompleted);
  int GetTimeout() const override { return 20; }

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply&) override { _onUploadCompleted(true); }
  void FailedAndNoReply(bool) override { _onUploadCompleted(false); }

  Message _ticket;
  std::string _pathToZippedFile;
  Callback<bool> _onUploadCompleted;
};

// A zipped log that waited to be sent.
class UploadLogFileCommand
    : public CommandOf<wire::MessageTypes::SEND_LOG_FILE_MSG, wire::SendLogFileMessage> {
 public:
  UploadLogFileCommand(std::string fileName, std::string pathToZippedFile)
      : _fileName(std::move(fileName)), _pathToZippedFile(std::move(pathToZippedFile)) {}
  int GetTimeout() const override { return 20; }

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply&) override;

  std::string _fileName, _pathToZippedFile;
};

}  // namespace game
