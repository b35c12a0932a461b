// What happens when a request to the game server has ended.
#pragma once

#include <cstdint>
#include <utility>

#include "backend/command_list.h"

namespace engine {
struct HttpResponse;
}

namespace game {

// Knows the commands of one request and tells each of them how it ended.
class BackendRequestHandler {
 public:
  BackendRequestHandler(CommandList commands, int64_t requestNo)
      : Commands(std::move(commands)), _requestNo(requestNo) {}

  CommandList Commands;

  void OnRequestFinished(const engine::HttpResponse& response);
  // Nothing was sent: every command fails at once.
  void FastFail(ReplyReason reason) { Fail(false, reason); }

 private:
  void Fail(bool mayHaveArrived, ReplyReason reason);

  int64_t _requestNo;
};

}  // namespace game
