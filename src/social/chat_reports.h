// Which messages of the chat the player reports, and how often.
#pragma once

#include <string>
#include <vector>

namespace game {

class ChatReports {
 public:
  // Whether this message may be reported: once, and 10 in a minute at most. Tells the player why not.
  bool CanSendReportMessage(const std::string& messageId);
  // It was reported.
  void AddReportedMessage(std::string messageId) { _reported.push_back(std::move(messageId)); }

 private:
  std::vector<std::string> _reported;
  int _count = 0;           // in the minute that has begun
  double _minuteBegan = 0;  // Clock::SinceStart
};

}  // namespace game
