// The player's lives, the time until the next one, and unlimited lives.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/object.h"
#include "engine/per_run.h"
#include "engine/signal.h"
#include "shell/double_date.h"

namespace game {

struct LifeData {
  int LivesCount = 0;
  int TimeLeft = 0;  // seconds until the next life; 0 while the time is unknown
  bool operator==(const LifeData&) const = default;
};

// Packs both values into one number: the lives in the upper 32 bits, the seconds in the lower ones.
inline int64_t PackLifeData(LifeData data) {
  return int64_t{data.LivesCount} << 32 | uint32_t(data.TimeLeft);
}

// The player's lives. Starting a level costs one life. Except in cash mode, winning gives the life back.
// Lives are also regained over time, one by one, up to the maximum. While the player has unlimited lives,
// levels cost nothing.
class LifeStatusHelper : public engine::Object, public engine::RunService<LifeStatusHelper> {
 public:
  LifeStatusHelper();

  // Adds the lives regained since the last call, and returns the current state.
  LifeData CurrentLifeData() { return AddRegainedLives(); }
  // Returns the number of lives, not counting lives regained since the last call to CurrentLifeData.
  int GetNumberOfLives() const;
  int MaximumLifes() const { return _maximumLives; }
  // Seconds needed to regain a life.
  int CurrentFillDuration() const { return _secondsPerLife; }

  // Spends a life to start a level. If the player has unlimited lives, spends none and returns true.
  // Otherwise, returns false if no lives are left.
  bool UseLife();
  // Adds a life, up to the maximum. Does nothing in cash mode.
  void IncreaseLife(bool syncNow);
  // Refills all lives. Does nothing in cash mode.
  void Refill();

  // Remaining seconds of unlimited lives, or 0. Always 0 in cash mode.
  int GetUnlimitedLifeTime() const { return _isManagedByRewardServer ? 0 : OwnedUnlimitedLifeTime(); }
  // Remaining seconds of unlimited lives, even in cash mode, where they have no effect. If the player sets
  // back the device's clock, unlimited lives still expire once the game has been running for their full
  // duration.
  int OwnedUnlimitedLifeTime() const;
  // Refills all lives, and gives the player unlimited lives for the given number of hours, in addition to any
  // time that is left.
  void AddUnlimitedLife(int hours);

  // Stores the progress towards the next life when the game goes to the background. It is needed if the
  // device's clock is set back later.
  void SaveBeforeFocus();
  // Reloads the cached times from the database. Called when the stored values may have changed.
  void ReInit();

  // Stores the number of lives from the game server. `lifeTime`: when the wait for the next life began, in
  // the format of GetSyncTime.
  void UpdateLifeAndTimeFromBackend(int life, const std::string& lifeTime);
  // Stores the remaining time of unlimited lives from the game server.
  void UpdateUnlimitedLifeFromBackend(int seconds, bool notSynced);
  // Returns the time at which the wait for the next life began, in the format of the game server (see
  // DoubleDate::AsString).
  std::string GetSyncTime();

  // Whether the reward server manages the lives. True after its first response in cash mode. The game itself
  // then adds only lives regained over time, and unlimited lives have no effect.
  bool IsManagedByRewardServer() const { return _isManagedByRewardServer; }
  // Apply values from the reward server. SetDefaultData ignores values below 1.
  void SetDefaultData(int maximumLives, int secondsForRefill);
  void UpdateFromRewardServer(LifeData lives);

  // Raised when a life has been spent to start a level.
  engine::Signal<> LifeUsed;

 private:
  template <class Changes>
  void TryToStore(Changes changes);
  LifeData AddRegainedLives();
  void ReadLastLifeSpentDate();
  void SaveLifeCount(int count, bool syncNow);
  void SaveLastLifeSpentDate(const DoubleDate& date);
  void SaveUnlimitedLives(const DoubleDate& end, int duration, bool notSynced);
  // Called when the wait for the next life seems to have begun in the future. Either the device's clock was
  // set back, or the server's time hasn't arrived yet. Returns the current lives.
  LifeData HandleClockSetBack(const DoubleDate& now);

  int _maximumLives = 5;
  int _secondsPerLife = 1800;
  bool _isManagedByRewardServer = false;
  DoubleDate _lastLifeSpentDate;  // start of the wait for the next life; unset until it is read
  DoubleDate _unlimitedLifesDate;
  int _clockSetBackCount = 0;  // number of calls to HandleClockSetBack in a row
};

}  // namespace game
