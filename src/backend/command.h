// What the game server is told and asked: each thing is a command.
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
// Every command that was sent ends with exactly one of the last two, on the main thread and never inside
// Send. That can be many frames later: a callback keeps what may be gone by then in a Ref.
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

  // Asked just before the request is written. What isn't needed any more stays out of it and hears nothing
  // further.
  virtual bool IsValid() { return true; }
  // The seconds that the server may take for the whole request.
  virtual int GetTimeout() const { return 10; }
  // Its class, for logs.
  std::string Name() const;

  // The road of BackendCaller, in this order.
  wire::GenericMessage CreateBackendGenericMessage(int32_t id);
  // The server took the request; this is its reply to this command, or none. Tells whether all went well.
  bool OnSuccess(const wire::GenericMessage* reply);
  // The request failed as a whole.
  void OnFailure(bool mayHaveArrived, ReplyReason reason);

 protected:
  // Nothing came of the command. `mayHaveArrived`: the server may still have acted on it; for what must not
  // be given twice, that counts as done.
  virtual void FailedAndNoReply(bool /*mayHaveArrived*/) {}
  // The server answered that it refuses this one.
  virtual void PerformFailureOperation() { FailedAndNoReply(false); }

  // Whether the game was put away or came back since the command was written. What the server said about
  // times and running things is out of date then.
  bool IsLate() const;

 private:
  virtual wire::MessageTypes Type() const = 0;
  virtual std::optional<std::string> Body() = 0;
  virtual void Succeed(std::string_view body) = 0;
  ReplyReason Take(const wire::GenericMessage* reply);

  int32_t _id = 0;
  int _writtenAt = 0;  // the FocusCounter of then
};

// For a message or a reply without a body.
struct NoBody {
  std::string UnknownFields;
  void Fields(auto&) {}
};

// A command of that type; the reply has the type that follows it. The bodies are messages of src/wire.
template <wire::MessageTypes type, wire::Message MessageBody = NoBody, wire::Message ReplyBody = NoBody>
class CommandOf : public Command {
 protected:
  using Message = MessageBody;
  using Reply = ReplyBody;

  // Writes what the command says, when the request is written. What it throws fails the whole request.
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
  void Succeed(std::string_view body) final {
    Reply reply;
    if constexpr (!std::same_as<Reply, NoBody>) reply = wire::Read<Reply>(body);
    PerformSuccessOperation(reply);
  }
};

}  // namespace game
