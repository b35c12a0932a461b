// Handles the end of a request to the game server.
#pragma once

#include <cstdint>
#include <utility>

#include "backend/backend_caller.h"

namespace engine {
struct HttpResponse;
}
namespace wire {
struct Request;
struct Response;
}  // namespace wire

namespace game {

// Contains the commands of one request, and notifies each of them of the result. Problems with the account
// come first: an account that the server keeps denying is removed, and differing progress is synchronised.
class BackendRequestHandler {
 public:
  using Turn = BackendCaller::Turn;
  explicit BackendRequestHandler(CommandList commands, int64_t requestNo = 0, Turn turn = {});

  // Commands that haven't been notified yet.
  CommandList Commands;

  // Records that the request is about to be sent. Throws if that can't be stored. Otherwise, if the response
  // got lost, this device's own progress would be mistaken for that of another device.
  void Begin(const wire::Request& request);
  void OnRequestFinished(const engine::HttpResponse& response);
  // Fails all commands without sending anything.
  void FastFail(ReplyReason reason) { Fail(false, reason); }

 private:
  bool IsSameAccount() const;
  void Handle(const engine::HttpResponse& response);
  void ReportFailure(const engine::HttpResponse& response) const;
  void Succeed(const wire::Response& answer);
  void Refuse(const wire::Response& answer);
  void Deny(ReplyReason reason);
  void Fail(bool mayHaveArrived, ReplyReason reason);
  void OutOfSync(const wire::Response& answer);
  // Sends the same commands again after `pause` seconds.
  void Repeat(float pause);

  int64_t _requestNo;
  Turn _turn;
  int64_t _userId;            // account that sent the request
  bool _isChange = false;     // the request changes progress
  bool _opensAnswer = false;  // _isChange, and no response was missing before this request
};

}  // namespace game
