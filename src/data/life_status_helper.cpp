#include "data/life_status_helper.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

#include "data/database_manager.h"
#include "data/inventory_helper.h"
#include "data/inventory_item_type.h"
#include "data/keys.h"
#include "data/once_data_helper.h"
#include "data/running_time.h"
#include "data/simple_db_property_dao.h"
#include "data/tessary_date_time.h"
#include "data/transaction.h"
#include "shell/log_manager.h"

namespace game {
namespace {

using std::chrono::seconds;

constexpr int UnknownTime = 0;  // value of LifeData::TimeLeft

int64_t WholeSeconds(TimeSpan span) { return std::chrono::duration_cast<seconds>(span).count(); }

DoubleDate SubtractSeconds(DoubleDate date, int64_t by) {
  date.SubstractTime(seconds(by));
  return date;
}

}  // namespace

LifeStatusHelper::LifeStatusHelper() {
  DatabaseManager::Instance()->CacheInvalidated.Subscribe(*this, [this] { ReInit(); });
  ReInit();
}

void LifeStatusHelper::ReInit() {
  _lastLifeSpentDate = DoubleDate();
  _unlimitedLifesDate = DoubleDate(SimpleDbPropertyDao::Instance()->FindValueByKey(KeyUnlimited));
  LogManager::Debug(LogTags::LifeStatusHelper, "Unlimited life until: {0} with duration: {1}",
                    _unlimitedLifesDate.ToString(),
                    InventoryHelper::Instance()->GetItemAmount(InventoryItemType::UnlimitedLife));
}

int LifeStatusHelper::GetNumberOfLives() const {
  return InventoryHelper::Instance()->GetItemAmount(InventoryItemType::Life);
}

void LifeStatusHelper::SaveLifeCount(int count, bool syncNow) {
  InventoryHelper::Instance()->SetItemAmount(InventoryItemType::Life, std::max(count, 0), true, syncNow);
  LogManager::Debug(LogTags::LifeStatusHelper, "Updating last count  as {0}", count);
}

void LifeStatusHelper::SaveLastLifeSpentDate(const DoubleDate& date) {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyLifeTimer, date.AsString());
  _lastLifeSpentDate = date;
  LogManager::Debug(LogTags::LifeStatusHelper, "Updating last life update as {0}", date.ToString());
}

// Stores changes in a transaction. If that fails, logs the error instead of throwing, so that lives can be
// read even if the disk is full. The next call tries again.
template <class Changes>
void LifeStatusHelper::TryToStore(Changes changes) {
  try {
    Transaction transaction(*DatabaseManager::Instance());
    changes();
    transaction.Commit();
  } catch (const SqliteException& error) {
    LogManager::Warning(LogTags::LifeStatusHelper, error.what());
  }
}

void LifeStatusHelper::ReadLastLifeSpentDate() {
  if (_lastLifeSpentDate.IsNotSet())
    _lastLifeSpentDate = DoubleDate(SimpleDbPropertyDao::Instance()->FindValueByKey(KeyLifeTimer));
}

// Returns the state after adding the lives.
LifeData LifeStatusHelper::AddRegainedLives() {
  const int lives = GetNumberOfLives();
  const DoubleDate now = TessaryDateTime::Now();
  ReadLastLifeSpentDate();
  if (!_lastLifeSpentDate.IsOfflineDateSet()) {
    TryToStore([&] { SaveLastLifeSpentDate(now); });
    return {lives, UnknownTime};
  }
  if (lives >= _maximumLives) return {lives, _secondsPerLife};

  const int64_t secondsWaited = WholeSeconds(now - _lastLifeSpentDate);
  if (secondsWaited < 0) return HandleClockSetBack(now);
  _clockSetBackCount = 0;
  const int64_t regainedLives = secondsWaited / _secondsPerLife;
  const int secondsTowardsNext = int(secondsWaited % _secondsPerLife);
  if (regainedLives == 0) return {lives, _secondsPerLife - secondsTowardsNext};

  const int newLives = int(std::min<int64_t>(_maximumLives, lives + regainedLives));
  TryToStore([&] {
    SaveLastLifeSpentDate(SubtractSeconds(now, secondsTowardsNext));
    SaveLifeCount(newLives, true);
  });
  return {newLives, newLives < _maximumLives ? _secondsPerLife - secondsTowardsNext : _secondsPerLife};
}

// The first calls in a row change nothing, because the server's time may still arrive. The next one assumes
// that the device's clock was set back. It restores the progress towards the next life, as last stored by
// SaveBeforeFocus.
LifeData LifeStatusHelper::HandleClockSetBack(const DoubleDate& now) {
  constexpr int ignoredCalls = 3;
  if (_clockSetBackCount >= ignoredCalls) {
    _clockSetBackCount = 0;
    const int secondsTowardsNext = OnceDataHelper::Instance()->FindValue(KeyBeforeFocus);
    TryToStore([&] { SaveLastLifeSpentDate(SubtractSeconds(now, secondsTowardsNext)); });
  }
  ++_clockSetBackCount;
  return {GetNumberOfLives(), UnknownTime};
}

bool LifeStatusHelper::UseLife() {
  if (GetUnlimitedLifeTime() > 0) {
    LogManager::Debug(LogTags::LifeStatusHelper, "Using from unlimited lifes. Exp:{0} Dur:{1}",
                      _unlimitedLifesDate.ToString(), GetUnlimitedLifeTime());
    return true;
  }
  const int lives = CurrentLifeData().LivesCount;
  if (lives < 1) return false;

  Transaction changes(*DatabaseManager::Instance());
  if (lives >= _maximumLives) SaveLastLifeSpentDate(TessaryDateTime::Now());
  SaveLifeCount(lives - 1, true);
  changes.Commit();
  LifeUsed();
  return true;
}

void LifeStatusHelper::IncreaseLife(bool syncNow) {
  if (!_isManagedByRewardServer) SaveLifeCount(std::min(_maximumLives, GetNumberOfLives() + 1), syncNow);
}

void LifeStatusHelper::Refill() {
  if (_isManagedByRewardServer) return;
  LogManager::Debug(LogTags::LifeStatusHelper, "Refilling life!");
  Transaction changes(*DatabaseManager::Instance());
  SaveLifeCount(_maximumLives, true);
  SaveLastLifeSpentDate(TessaryDateTime::Now());
  changes.Commit();
}

int LifeStatusHelper::OwnedUnlimitedLifeTime() const {
  const double byDate = std::chrono::duration<double>(_unlimitedLifesDate - TessaryDateTime::Now()).count();
  const double byRealTime = InventoryHelper::Instance()->GetItemAmount(InventoryItemType::UnlimitedLife) -
                            RunningTime::RealtimeSinceMark();
  return int(std::max(0.0, std::min(byDate, byRealTime)));
}

void LifeStatusHelper::AddUnlimitedLife(int hours) {
  if (hours <= 0) return;
  const bool areRunning = OwnedUnlimitedLifeTime() > 0;
  DoubleDate end = areRunning ? _unlimitedLifesDate : TessaryDateTime::Now();
  end.AddTime(std::chrono::hours(hours));
  // Unlimited lives expire at their end date, or once the game has been running for their whole duration. The
  // second limit stops players from gaining time by changing the clock. It is a bit longer, so that the end
  // date is normally reached first.
  constexpr int extraSeconds = 2;
  const int previousDuration =
      areRunning ? InventoryHelper::Instance()->GetItemAmount(InventoryItemType::UnlimitedLife)
                 : extraSeconds;
  const int duration =
      int(std::min<int64_t>(previousDuration + int64_t{hours} * 3600, std::numeric_limits<int>::max()));

  if (!areRunning) RunningTime::MarkTime();
  Transaction changes(*DatabaseManager::Instance());
  Refill();
  SaveUnlimitedLives(end, duration, true);
  changes.Commit();
}

void LifeStatusHelper::SaveUnlimitedLives(const DoubleDate& end, int duration, bool notSynced) {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(KeyUnlimited, end.AsString());
  InventoryHelper::Instance()->SetItemAmount(InventoryItemType::UnlimitedLife, duration, notSynced, true);
  _unlimitedLifesDate = end;
}

void LifeStatusHelper::SaveBeforeFocus() {
  const int timeLeft = CurrentLifeData().TimeLeft;
  if (timeLeft == UnknownTime) return;  // the last stored progress is more accurate
  LogManager::Debug(LogTags::LifeStatusHelper, "Saving passed time as {0}", _secondsPerLife - timeLeft);
  OnceDataHelper::Instance()->SetValue(KeyBeforeFocus, _secondsPerLife - timeLeft);
}

void LifeStatusHelper::UpdateLifeAndTimeFromBackend(int life, const std::string& lifeTime) {
  const bool isTimeValid = lifeTime.find(' ') != std::string::npos;  // see DoubleDate::AsString
  Transaction changes(*DatabaseManager::Instance());
  if (isTimeValid) {
    _lastLifeSpentDate = DoubleDate(lifeTime);
  } else if (!lifeTime.empty()) {
    life = _maximumLives;
    LogManager::Error(LogTags::LifeStatusHelper, "Can not parse time from server: {0}", lifeTime);
  }
  constexpr bool notSynced = false, syncNow = true;
  InventoryHelper::Instance()->SetItemAmount(InventoryItemType::Life, life, notSynced, syncNow);
  AddRegainedLives();
  SaveLastLifeSpentDate(_lastLifeSpentDate);
  changes.Commit();
}

void LifeStatusHelper::UpdateUnlimitedLifeFromBackend(int secondsLeft, bool notSynced) {
  Transaction changes(*DatabaseManager::Instance());
  if (secondsLeft > 0) {
    DoubleDate end = TessaryDateTime::Now();
    end.AddTime(seconds(secondsLeft));
    RunningTime::MarkTime();
    Refill();
    SaveUnlimitedLives(end, secondsLeft, notSynced);
  } else {
    SaveUnlimitedLives(DoubleDate(), 0, notSynced);
    SimpleDbPropertyDao::Instance()->DeleteByKey(KeyUnlimited);
  }
  changes.Commit();
}

std::string LifeStatusHelper::GetSyncTime() {
  AddRegainedLives();
  ReadLastLifeSpentDate();
  return _lastLifeSpentDate.AsString();
}

void LifeStatusHelper::SetDefaultData(int maximumLives, int secondsForRefill) {
  _isManagedByRewardServer = true;
  if (secondsForRefill >= 1) _secondsPerLife = secondsForRefill;
  if (maximumLives < 1) return;
  _maximumLives = maximumLives;
  InventoryHelper::Instance()->DefaultUserLife = maximumLives;
  SaveLifeCount(maximumLives, true);
}

// Stores the lives that the reward server has sent. Saves only values that have changed, because saving the
// number of lives also sends it to the game server.
void LifeStatusHelper::UpdateFromRewardServer(LifeData lives) {
  constexpr int toleranceSeconds = 2;
  const LifeData known = AddRegainedLives();
  const bool isTimeKnown =
      known.LivesCount < _maximumLives && std::abs(lives.TimeLeft - known.TimeLeft) <= toleranceSeconds;
  Transaction changes(*DatabaseManager::Instance());
  if (lives.LivesCount != known.LivesCount) SaveLifeCount(lives.LivesCount, true);
  if (lives.LivesCount < _maximumLives && !isTimeKnown) {
    const int secondsTowardsNext = _secondsPerLife - std::clamp(lives.TimeLeft, 0, _secondsPerLife);
    SaveLastLifeSpentDate(SubtractSeconds(TessaryDateTime::Now(), secondsTowardsNext));
  }
  changes.Commit();
}

}  // namespace game
