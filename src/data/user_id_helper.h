// The player's accounts, name and team.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object.h"
#include "engine/per_run.h"
#include "engine/signal.h"

namespace game {

// The player's accounts, team and name. Empty strings and the id 0 mean none. Tokens must never be logged or
// sent to analytics.
class UserIdHelper : public engine::Object, public engine::RunService<UserIdHelper> {
 public:
  UserIdHelper();

  // The account on the game server and on Facebook. After changing these fields, call WriteToDb to store
  // them.
  int64_t UserId = 0;
  std::string Token;
  std::string FacebookId, FacebookToken, FacebookName;
  void WriteToDb();
  bool IsConnectedToFb() const { return !FacebookId.empty(); }

  const std::string& NickName() const { return _nickName; }
  int64_t TeamId() const { return _teamId; }
  const std::string& TeamName() const { return _teamName; }
  int TeamMemberCount() const { return _teamMemberCount; }
  // Store a new nickname, or the player's new team (id 0 for none).
  void UpdateNickName(const std::string& nickName);
  void UpdateUserTeam(int64_t teamId, const std::string& teamName, int teamMemberCount);

  // Return the first guest account, which becomes active when the player logs out. If there is none, the id
  // is 0. Guest accounts are previous accounts that aren't connected to Facebook.
  int64_t OldUserId() const;
  std::string OldUserToken() const;
  // Adds a guest account. `level`: highest level won, or `DeniedLevel` if the server has rejected the
  // account. The list starts with the accepted accounts, followed by the rejected ones. The added account
  // becomes the last of its group.
  void AddOldUser(int64_t userId, const std::string& token, int level = 0);
  static constexpr int DeniedLevel = -1;
  // Whether there is a guest account that the server hasn't rejected.
  bool HasOldUser() const;
  // Called before another account replaces the current one. Adds the current account to the guest accounts,
  // and sorts them by level, highest first.
  void SaveCurrentUserIdAndToken();
  // Switches to the first guest account, and restores its inbox. If there is no guest account, the player is
  // left without an account.
  void LoadOldUser();
  struct OldUser {
    int Level = 0;
    int64_t UserId = 0;
    std::string Token;
  };
  std::vector<OldUser> OldUsers() const;  // all guest accounts; LoadOldUser returns to the first
  // Returns the token of the current account or of a guest account; empty for others.
  std::string TokenOf(int64_t userId) const;

  // Whether the account's progress still has to be loaded from the server after switching accounts. Until
  // then, no won levels are sent to the server. Anything won or bought in the meantime is added to the loaded
  // progress.
  bool IsProgressMissing() const;
  void MarkProgressMissing();
  void MarkProgressReceived();

  // Identifies this installation with 22 random characters. Can change (see InitDeviceId).
  std::string DeviceId;
  // Creates a new device id. The server then treats this installation as a new device, which has to be
  // synchronised.
  void InitDeviceId();
  // Whether the player has ever bought something. Updated by InventoryHelper, which stores the flag.
  bool IsPaidUser = false;

  // Removes the account from this device, and creates a new device id.
  void Reset();

  engine::Signal<> NickNameChanged;
  // Raised with the name and the new value of a tag that determines which push notifications the player gets
  // (see Constants).
  engine::Signal<std::string_view, std::string> PushTagChanged;

 private:
  void ReadFromDb();
  void StoreOldUsers(const std::vector<OldUser>& all);

  std::string _nickName, _teamName;
  int64_t _teamId = 0;
  int _teamMemberCount = 0;
};

}  // namespace game
