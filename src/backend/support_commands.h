// Commands that contact customer support.
#pragma once

#include <string>
#include <utility>

#include "backend/command.h"
#include "wire/support_messages.h"

namespace game {

struct ChatMessage;

// Sends either a question from the player, with the zipped log files, or a report about a chat message.
class SupportCommand : public CommandOf<wire::MessageTypes::SEND_TICKET_MSG, wire::SendTicketMessage> {
 public:
  // Maximum lengths in characters. Longer strings are truncated.
  static constexpr int MaxMessageLength = 2048, MaxEmailLength = 100;

  // `pathToZippedFile`: the log files; empty to send none.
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
