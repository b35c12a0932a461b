// Limits how many chat messages the player can report.
#pragma once

#include <string>
#include <vector>

namespace game {

class ChatReports {
 public:
  // Called when the player wants to report a message. Returns whether they may; if not, tells them why. Each
  // message can be reported once, and at most 10 messages per minute. Each call counts as a report.
  bool CanSendReportMessage(const std::string& messageId);
  // Called when a report has been sent. From then on, CanSendReportMessage returns false for this message.
  void AddReportedMessage(std::string messageId) { _reportedIds.push_back(std::move(messageId)); }

 private:
  bool CountReport();

  std::vector<std::string> _reportedIds;
  int _countThisMinute = 0;
  double _minuteStartedAt = 0;  // Clock::SecondsSinceStart
};

}  // namespace game
