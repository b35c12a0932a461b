// What happens when a request to the game server has ended.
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

// Knows the commands of one request and tells each of them how it ended. What the server says of the player
// as a whole comes first: an account that it goes on not to know is forgotten, progress that doesn't fit is
// synchronised.
class BackendRequestHandler {
 public:
  using Turn = BackendCaller::Turn;
  explicit BackendRequestHandler(CommandList commands, int64_t requestNo = 0, Turn turn = {});

  // Those that haven't heard yet how it ended.
  CommandList Commands;

  // The request goes out now. Throws when that can't be noted: without the note, its progress would be taken
  // for another phone's if the answer gets lost.
  void Begin(const wire::Request& request);
  void OnRequestFinished(const engine::HttpResponse& response);
  // Nothing was sent: every command fails at once.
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
  // The same commands once more, after so many seconds.
  void Repeat(float pause);

  int64_t _requestNo;
  Turn _turn;
  int64_t _userId;            // who asked
  bool _isChange = false;     // it changes progress
  bool _opensAnswer = false;  // and no answer was open before it
};

}  // namespace game
