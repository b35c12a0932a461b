// Lives: how many there are, when the next one comes, and the time for which none is needed.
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
  int TimeLeft = 0;  // seconds until the next life; 0 while the clock isn't known
  bool operator==(const LifeData&) const = default;
};

// Both in one number: the lives in the upper 32 bits, the seconds in the lower ones.
inline int64_t PackLifeData(LifeData data) {
  return int64_t{data.LivesCount} << 32 | uint32_t(data.TimeLeft);
}

// A level costs one life. Lives come back one by one, up to the maximum. While unlimited lives run, levels
// cost nothing. Reading costs no query.
class LifeStatusHelper : public engine::Object, public engine::RunService<LifeStatusHelper> {
 public:
  LifeStatusHelper();

  // Adds the lives that have come back since the last call and tells how things stand.
  LifeData CurrentLifeData();
  // The lives without those that have come back since the last CurrentLifeData.
  int GetNumberOfLives() const;
  int MaximumLifes() const { return _maximumLives; }
  // Seconds until a life has come back.
  int CurrentFillDuration() const { return _fillDuration; }

  // Takes a life for the start of a level. False when there is none.
  bool UseLife();
  // One life more, up to the maximum; none in cash mode.
  void IncreaseLife(bool syncNow);
  // All lives at once; none in cash mode.
  void Refill();

  // Seconds for which levels cost nothing, or 0.
  int GetUnlimitedLifeTime() const { return _belongToRewardServer ? 0 : OwnedUnlimitedLifeTime(); }
  // Those that the player owns, also while they don't count. They end by the clock or by the time that the
  // game has run, whichever comes first.
  int OwnedUnlimitedLifeTime() const;
  // Grants unlimited lives after those that still run, and all lives.
  void AddUnlimitedLife(int hours);

  // Keeps how far the next life is, for a clock that is found wrong later. Called when the game is put away.
  void SaveBeforeFocus();
  // Forgets what is remembered, because the stored balances were replaced.
  void ReInit();

  // What the game server says of the lives, and what it is told: the moment from which the next life counts.
  void UpdateLifeAndTimeFromBackend(int life, const std::string& lifeTime);
  void UpdateUnlimitedLifeFromBackend(int seconds, bool nonSynced);
  std::string GetSyncTime();

  // In cash mode the reward server owns the lives, from its first word on: none are given away, and unlimited
  // ones don't count.
  bool BelongToRewardServer() const { return _belongToRewardServer; }
  // What it says of them. Numbers below 1 are ignored.
  void SetDefaultData(int maximumLives, int secondsForRefill);
  void UpdateFromRewardServer(LifeData lives);

  // A life was taken for the start of a level.
  engine::Signal<> LifeUsed;

 private:
  template <class Changes>
  void TryToStore(Changes changes);
  void ReadLastLifeSpentDate();
  void SaveLifeCount(int count, bool syncNow);
  void SaveLastLifeSpentDate(const DoubleDate& date);
  void SaveUnlimitedLives(const DoubleDate& end, int duration, bool notSynced);
  // What to do when the last life was spent in the future.
  LifeData WaitForServerTime(const DoubleDate& now);

  int _maximumLives = 5;
  int _fillDuration = 1800;
  bool _belongToRewardServer = false;
  DoubleDate _lastLifeSpentDate;  // from here the next life is counted; unset: has to be read
  DoubleDate _unlimitedLifesDate;
  int _waitForServerTime = 0;  // how often the last life was found to be spent in the future
};

}  // namespace game
