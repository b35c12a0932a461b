// What the player wants from the teams server, and waits for.
#pragma once

#include <functional>
#include <string_view>

#include "engine/object.h"
#include "engine/routine.h"

namespace game {

class Dialog;
class SocialSession;

// One kind of wish; the hub has one object for each. A wish waits until the server hears us, asks for a
// nickname where it needs one, sends its request, and ends with the answer. Meanwhile the wheel of the page
// turns. It ends by itself when the connection is lost or no answer comes for 20 seconds.
class OneAction : public engine::Object {
 public:
  ~OneAction() override;

  bool InProgress() const { return _actionInProgress; }
  // The connection is gone.
  void CancelWithError();

 protected:
  OneAction(SocialSession& session, std::string_view name, bool shouldSocialUserCreated)
      : _session(session), _name(name), _shouldSocialUserCreated(shouldSocialUserCreated) {}

  // Sends the request with `perform` as soon as that is possible. Ignored while in progress.
  void BeginAction(std::function<void()> perform);
  // The answer is there. One that nobody waits for is an old one that was repeated, and changes nothing.
  void EndAction(const std::function<void()>& performAfterAction);
  // From within the answer: the same once more, as the server wants it. That may happen three times.
  bool MayRepeat() const;
  void Repeat();
  // It won't be answered: the player is told to try again.
  void Fail();
  // The same when nobody knows what the server has done: each new connection tells who the player is, and in
  // which team.
  void FailInDoubt();
  virtual bool MayChangeTeam() const { return _shouldSocialUserCreated; }
  // Tells the player why nothing came of it.
  virtual void Tell(std::string_view toast) const;
  // It ends without an answer.
  virtual void PerformCancel();

  SocialSession& _session;

 private:
  void Start();
  void Finish();
  static engine::Routine PerformLater(engine::Ref<OneAction> action);
  static engine::Routine CreateUser(engine::Ref<OneAction> action);

  const std::string_view _name;
  const bool _shouldSocialUserCreated;
  bool _actionInProgress = false;
  int _repeats = 0;
  std::function<void()> _perform;
  engine::RoutineHandle _task;
  engine::Ref<Dialog> _nicknameDialog;
};

}  // namespace game
