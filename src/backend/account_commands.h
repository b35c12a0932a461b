// Commands for the player's account: linking devices, Facebook and consent.
#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "backend/command.h"
#include "wire/session_messages.h"

namespace game {

// Requests a ticket with which another device can take over this account. If that fails, the callback gets an
// empty ticket.
class LinkDeviceGenerateTicketCommand
    : public CommandOf<wire::MessageTypes::LINK_DEVICE_GENERATE_TICKET_MSG, NoBody,
                       wire::LinkDeviceGenerateTicketResponseMessage> {
 public:
  explicit LinkDeviceGenerateTicketCommand(Callback<std::string> onTicket) : _onTicket(std::move(onTicket)) {}

 private:
  void PerformSuccessOperation(Reply& reply) override { _onTicket(reply.linkTicket.value_or("")); }
  void FailedAndNoReply(bool) override { _onTicket(""); }

  Callback<std::string> _onTicket;
};

// Switches to the account of another device, and fetches the account's progress. `ticket`: the code shown on
// the other device.
class LinkDeviceLoginCommand
    : public CommandOf<wire::MessageTypes::LINK_DEVICE_LOGIN_MSG, wire::LinkDeviceLoginMessage,
                       wire::LinkDeviceLoginResponseMessage> {
 public:
  LinkDeviceLoginCommand(std::string ticket, Callback<bool> onComplete)
      : _ticket(std::move(ticket)), _onComplete(std::move(onComplete)) {}

 private:
  void Fill(Message& message) override { message.linkTicket = _ticket; }
  void PerformSuccessOperation(Reply& reply) override;
  void FailedAndNoReply(bool) override { _onComplete(false); }

  std::string _ticket;
  Callback<bool> _onComplete;
};

// Connects the current account to a Facebook account. If the Facebook account already belongs to another
// account of the game, switches to that account. The switch fails if the current account has progress that
// the server hasn't received. The first time a Facebook account is connected, the player gets coins.
class ConnectToFacebookCommand
    : public CommandOf<wire::MessageTypes::FB_CONNECT_MSG, wire::FacebookConnectMessage,
                       wire::FacebookConnectResponseMessage> {
 public:
  using CompletionCallback = Callback<bool /*success*/, bool /*another account*/, int /*coins*/>;
  ConnectToFacebookCommand(std::string facebookToken, CompletionCallback onComplete)
      : _facebookToken(std::move(facebookToken)), _onComplete(std::move(onComplete)) {}

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply& reply) override;
  void FailedAndNoReply(bool) override { _onComplete(false, false, 0); }

  std::string _facebookToken;
  CompletionCallback _onComplete;
};

// Reports that the player has consented to data processing.
class ConsentAddCommand : public CommandOf<wire::MessageTypes::CONSENT_ADD_MSG, wire::ConsentAddMessage,
                                           wire::ConsentAddResponseMessage> {
 public:
  ConsentAddCommand(int64_t timestamp, int64_t userId) : _timestamp(timestamp), _userId(userId) {}

 private:
  void Fill(Message& message) override;
  void PerformSuccessOperation(Reply& reply) override;
  void PerformFailureOperation() override {}
  void FailedAndNoReply(bool) override;

  int64_t _timestamp, _userId;
};

}  // namespace game
