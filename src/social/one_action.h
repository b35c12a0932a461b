// Base class of requests to the teams server that the player waits for.
#pragma once

#include <functional>
#include <string_view>

#include "engine/object.h"
#include "engine/routine.h"

namespace game {

class Dialog;
class SocialSession;

// Waits for the connection, asks for a nickname if the request needs one, sends the request, and waits for
// the response. Until then, the team page shows a loading wheel. The action fails if the connection is lost
// or there is no response for 20 seconds. SocialHelper has one object for each type of request.
class OneAction : public engine::Object {
 public:
  ~OneAction() override;

  bool InProgress() const { return _actionInProgress; }
  // Cancels the action. Called when the connection is lost.
  void CancelWithError();

 protected:
  // `needsNickname`: whether the player needs a nickname for this request. That is the case for all requests
  // that change the player's team.
  OneAction(SocialSession& session, std::string_view name, bool needsNickname)
      : _session(session), _name(name), _needsNickname(needsNickname) {}

  // Calls `sendRequest` as soon as there is a connection. Does nothing if the action is already in progress.
  void BeginAction(std::function<void()> sendRequest);
  // Called when a response has arrived. If the action isn't in progress, the response belongs to an earlier
  // request, and is ignored.
  void EndAction(const std::function<void()>& performAfterAction);
  // Retry sends the same request again, up to three times per action. Call it only from `performAfterAction`,
  // and only if CanRetry returns true.
  bool CanRetry() const;
  void Retry();
  // Ends the action without success, and tells the player to try again.
  void Fail();
  // Same as Fail, but also reconnects. Use this if the server may have processed the request: the login then
  // returns the player's current team.
  void FailAndReconnect();
  virtual bool ChangesTeam() const { return _needsNickname; }
  // Tells the player why the action has failed.
  virtual void ShowFailure(std::string_view toast) const;
  // Ends an action that has failed or was cancelled.
  virtual void PerformCancel();

  SocialSession& _session;

 private:
  void Start();
  void Finish();
  static engine::Routine PerformLater(engine::Ref<OneAction> action);
  static engine::Routine RequestNickname(engine::Ref<OneAction> action);

  const std::string_view _name;
  const bool _needsNickname;
  bool _actionInProgress = false;
  int _retryCount = 0;
  std::function<void()> _sendRequest;
  engine::RoutineHandle _task;
  engine::Ref<Dialog> _nicknameDialog;
};

}  // namespace game
