// What happens when a request to the game server has ended.
#pragma once

#include <cstdint>
#include <utility>

#include "backend/backend_caller.h"

namespace engine {
struct HttpResponse;
}
namespace wire {
struct Response;
}

namespace game {

// Knows the commands of one request and tells each of them how it ended. What the server says of the player
// as a whole comes first: an account that it doesn't know is forgotten, progress that doesn't fit is
// synchronised.
class BackendRequestHandler {
 public:
  using Turn = BackendCaller::Turn;
  explicit BackendRequestHandler(CommandList commands, int64_t requestNo = 0, Turn turn = {});

  CommandList Commands;

  void OnRequestFinished(const engine::HttpResponse& response);
  // Nothing was sent: every command fails at once.
  void FastFail(ReplyReason reason) { Fail(false, reason); }

 private:
  bool IsSameAccount() const;
  void ReportFailure(const engine::HttpResponse& response) const;
  void Succeed(const wire::Response& answer);
  void Refuse(const wire::Response& answer);
  void Fail(bool mayHaveArrived, ReplyReason reason);
  void OutOfSync(const wire::Response& answer);

  int64_t _requestNo;
  Turn _turn;
  int64_t _userId;  // who asked
};

}  // namespace game
