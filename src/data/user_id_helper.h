// Who the player is.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object.h"
#include "engine/per_run.h"
#include "engine/signal.h"

namespace game {

// The player's accounts, team and name. Empty texts and the id 0 mean that there is none. Tokens are stored,
// and go to their own servers only: never into a log or an event.
class UserIdHelper : public engine::Object, public engine::RunService<UserIdHelper> {
 public:
  UserIdHelper();

  // The account at the game server and at Facebook. WriteToDb stores what was changed here.
  int64_t UserId = 0;
  std::string Token;
  std::string FacebookId, FacebookToken, FacebookName;
  void WriteToDb();
  bool IsConnectedToFb() const { return !FacebookId.empty(); }

  const std::string& NickName() const { return _nickName; }
  int64_t TeamId() const { return _teamId; }
  const std::string& TeamName() const { return _teamName; }
  int TeamMemberCount() const { return _teamMemberCount; }
  // Store a new nickname, or the team that the player is in now; id 0 for none.
  void UpdateNickName(const std::string& nickName);
  void UpdateUserTeam(int64_t teamId, const std::string& teamName, int teamMemberCount);

  // Accounts that aren't connected with Facebook wait while another one plays: only this device has their
  // tokens. This is the one whose turn is next; the id is 0 when none waits.
  int64_t OldUserId() const;
  std::string OldUserToken() const;
  // One more waits, behind all others. It has won so many levels; one that was denied stays the last.
  void SetOldUser(int64_t userId, const std::string& token, int level = 0);
  static constexpr int Denied = -1;
  // Whether one waits that the server hasn't denied.
  bool IsOldUserKnown() const;
  // Another account takes the place of the current one. From now on, the furthest one is next.
  void SaveCurrentUserIdAndToken();
  // Goes back to the next one, with the lives in its inbox. Without one, the player has no account.
  void LoadOldUser();
  struct OldUser {
    int Level = 0;
    int64_t UserId = 0;
    std::string Token;
  };
  std::vector<OldUser> OldUsers() const;  // all that wait, in their order
  // The token of an account that plays or waits here; empty for others.
  std::string TokenOf(int64_t userId) const;

  // The progress of the account is still at the server: another account played here before. Until a
  // synchronisation has brought it, the server is told nothing, and what is won and bought here comes on top.
  bool IsProgressMissing() const;
  void ExpectProgress();
  void ProgressArrived();

  // 22 letters that name this installation; new ones after each change of the account.
  std::string DeviceId;
  // The server takes this installation for another one, which has to learn everything.
  void InitDeviceId();
  // Whether the player ever bought something.
  bool IsPaidUser = false;

  // Forgets the account, and makes a new device id.
  void Reset();

  // The player has another nickname.
  engine::Signal<> NickNameChanged;
  // A tag by which push notifications are chosen (see Constants) has a new value.
  engine::Signal<std::string_view, std::string> PushTagChanged;

 private:
  void ReadFromDb();
  void StoreOldUsers(const std::vector<OldUser>& all);

  std::string _nickName, _teamName;
  int64_t _teamId = 0;
  int _teamMemberCount = 0;
};

}  // namespace game
