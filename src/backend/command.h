// Base classes of commands that send data to the game server or request data from it. An example:
//
//   class ClaimCommand : public CommandOf<wire::MessageTypes::ST_CLAIM_MSG, wire::StClaimMessage,
//                                         wire::StClaimResponseMessage> {
//    public:
//     ClaimCommand(int64_t groupId, Callback<bool> onComplete)
//         : _groupId(groupId), _onComplete(std::move(onComplete)) {}
//
//    private:
//     void Fill(Message& message) override { message.groupId = _groupId; }
//     void PerformSuccessOperation(Reply& reply) override { _onComplete(reply.success != 0); }
//     void FailedAndNoReply(bool mayHaveArrived) override { _onComplete(mayHaveArrived); }
//
//     int64_t _groupId;
//     Callback<bool> _onComplete;
//   };
//
//   BackendCaller::Send<ClaimCommand>(groupId, [](bool claimed) { … });
//
// Every command that was sent ends with a call of PerformSuccessOperation, PerformFailureOperation or
// FailedAndNoReply, on the main thread and never inside Send. That can be many frames later, so callbacks
// need a Ref to objects that may be gone by then.
#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <string_view>

#include "backend/callback.h"
#include "backend/reply_reason.h"
#include "wire/codec.h"
#include "wire/envelope.h"

namespace game {

class Command {
 public:
  Command() = default;
  Command(const Command&) = delete;
  Command& operator=(const Command&) = delete;
  virtual ~Command() = default;

  // Called before the request is sent, possibly several times. If it returns false, the command is no longer
  // needed and is dropped without any further call.
  virtual bool IsValid() { return true; }
  // Timeout in seconds. A request uses the longest timeout of its commands.
  virtual int GetTimeout() const { return 10; }
  // Returns the name of the class, for logs.
  std::string Name() const;

  // Returns the message to send. `id`: index of the command in its request. Called only by BackendCaller.
  wire::GenericMessage CreateBackendGenericMessage(int32_t id);
  // Called by BackendRequestHandler when the server has accepted the request. `reply`: the server's reply to
  // this command, or null if it is missing. Returns whether the command succeeded.
  bool OnSuccess(const wire::GenericMessage* reply);
  // Called by BackendRequestHandler when the whole request has failed, or when an earlier command in the
  // request has switched to another account.
  void OnFailure(bool mayHaveArrived, ReplyReason reason);

 protected:
  // Called when the command has failed. `mayHaveArrived`: the server may still have processed it. If the
  // command claims something that must not be granted twice, treat this case as a success.
  virtual void FailedAndNoReply(bool /*mayHaveArrived*/) {}
  // Called when the server has rejected this command.
  virtual void PerformFailureOperation() { FailedAndNoReply(false); }

  // Whether the game has gone to the background or returned to the foreground since the command was sent.
  // Times and running events in the reply are then out of date.
  bool IsOutdated() const;

 private:
  virtual wire::MessageTypes Type() const = 0;
  virtual std::optional<std::string> Body() = 0;
  virtual void HandleSuccess(std::string_view body) = 0;
  ReplyReason HandleReply(const wire::GenericMessage* reply);

  int32_t _id = 0;
  int _focusCounter = 0;  // FocusCounter when the command was sent
};

// Empty body of a message or reply.
struct NoBody {
  std::string UnknownFields;
  void Fields(auto&) {}
};

// Base class of commands that send a message of this type. The type of the reply is `type` + 1. The bodies
// are structs from src/wire.
template <wire::MessageTypes type, wire::Message MessageBody = NoBody, wire::Message ReplyBody = NoBody>
class CommandOf : public Command {
 protected:
  using Message = MessageBody;
  using Reply = ReplyBody;

  // Fills the message just before the request is sent. An exception fails the whole request.
  virtual void Fill(Message& /*message*/) {}
  virtual void PerformSuccessOperation(Reply& /*reply*/) {}

 private:
  wire::MessageTypes Type() const final { return type; }
  std::optional<std::string> Body() final {
    Message message;
    Fill(message);
    if constexpr (std::same_as<Message, NoBody>) return {};
    return wire::Write(message);
  }
  void HandleSuccess(std::string_view body) final {
    Reply reply;
    if constexpr (!std::same_as<Reply, NoBody>) reply = wire::Read<Reply>(body);
    PerformSuccessOperation(reply);
  }
};

}  // namespace game
