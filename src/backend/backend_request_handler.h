// Handles the result of a request to the game server.
#pragma once

#include <cstdint>
#include <optional>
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

// Owns the commands of one request, and notifies each of them of the result. If the server rejects the
// account, retries the request or switches accounts. If another device has changed the account, starts a
// synchronisation.
class BackendRequestHandler {
 public:
  using SendOptions = BackendCaller::SendOptions;
  BackendRequestHandler(CommandList commands, int64_t requestNo, SendOptions options);

  // Commands whose results haven't been handled yet.
  CommandList Commands;

  // Records that the request is about to be sent. If the response is lost, this device can then still
  // recognise its own changes on the server. Throws if the record can't be stored.
  void MarkPending(const wire::Request& request);
  void OnRequestFinished(const engine::HttpResponse& response);

 private:
  bool IsSameAccount() const;
  void UnmarkPending();
  void Handle(const engine::HttpResponse& response);
  void HandleMissingResponse(const engine::HttpResponse& response);
  void SendFailureEvent(const engine::HttpResponse& response) const;
  void HandleSuccess(const wire::Response& serverResponse);
  std::optional<bool> PassReplies(const wire::Response& serverResponse);
  void HandleRejection(const wire::Response& serverResponse);
  void HandleAuthFailure(ReplyReason reason);
  void HandleOutOfSync(const wire::Response& serverResponse);
  // Sends `Commands` after `delay` seconds.
  void Retry(float delay);

  int64_t _requestNo;
  SendOptions _options;
  int64_t _userId;  // account that sent the request
  bool _changesProgress = false;
  bool _hasMarkedPending = false;  // whether this request has set IsResponsePending
};

}  // namespace game
