#include "analytics/event_sender.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <string_view>
#include <thread>
#include <utility>

#include "analytics/lumo_analytics.h"
#include "data/database_manager.h"
#include "engine/per_run.h"
#include "league/champions_league_helper.h"
#include "shell/log_manager.h"

namespace game {
namespace {

struct EventData {
  std::string Name;
  std::optional<int> Level, Value;
  std::string Text1, Text2, Text3;
  std::shared_ptr<const JsonEventData> JsonData;  // may be null; converted to text when the event is sent
};

constexpr auto sendInterval = std::chrono::milliseconds(100);

// Guards both queues.
std::mutex locker;
engine::PerRun<std::deque<EventData>> eventQueue;
engine::PerRun<std::deque<EventSender::CachedEvent>> cachedEvents;

constexpr std::string_view eventsWithBaseData[] = {"MusicStatusChanged",
                                                   "SoundStatusChanged",
                                                   "ClosedTeamRequest",
                                                   "ClosedTeamRespond",
                                                   "CLLeaderboardOpen",
                                                   "SupportSend",
                                                   "LifeUse",
                                                   "LifeInboxError",
                                                   "SuggestedTeamFull",
                                                   "FriendStatus",
                                                   "ConsentPopup",
                                                   "FacebookConnect",
                                                   "Search",
                                                   "ABTestEnter",
                                                   "EpisodeNavigationClose"};

std::shared_ptr<const JsonEventData> DefaultData(std::string_view name) {
  if (name == "BoosterUse") return std::make_shared<JsonSessionDataWithInventory>();
  if (name == "LevelStart") return std::make_shared<JsonStartLevel>();
  if (std::ranges::find(eventsWithBaseData, name) != std::end(eventsWithBaseData))
    return std::make_shared<JsonBaseData>();
  return {};
}

template <class T>
void AppendWithLimit(std::deque<T>& events, T event) {
  if (events.size() >= EventSender::MaxEvents) events.pop_front();
  events.push_back(std::move(event));
}

std::optional<EventData> Next() {
  const std::lock_guard lock(locker);
  if (eventQueue->empty()) return {};
  EventData next = std::move(eventQueue->front());
  eventQueue->pop_front();
  return next;
}

// Sends the event, or keeps it if no analytics service is connected.
void Consume(const EventData& event) {
  const std::string json = event.JsonData ? event.JsonData->Text() : std::string();
  const std::shared_ptr<AnalyticsFacade>& service = *LumoAnalytics::Facade;
  if (*LumoAnalytics::IsActive && service)
    return service->SendEvent(event.Name, event.Level, event.Value, event.Text1, event.Text2, event.Text3,
                              json);
  const std::lock_guard lock(locker);
  AppendWithLimit(*cachedEvents,
                  {event.Name, event.Level, event.Value, event.Text1, event.Text2, event.Text3, json});
}

// Sends all events in the queue. Events that can't be sent are lost.
void ConsumeEventQueue() {
  while (std::optional<EventData> event = Next()) {
    try {
      Consume(*event);
    } catch (const std::exception& error) {
      LogManager::Warning(LogTags::EventSender, "Can not consume event {0}, Error:{1}", event->Name,
                          error.what());
    }
  }
}

class EventThread {
 public:
  ~EventThread() {
    {
      const std::lock_guard lock(_mutex);
      _shouldStop = true;
    }
    _wake.notify_one();
    _thread.join();
  }

 private:
  void Run() {
    std::unique_lock lock(_mutex);
    while (!_wake.wait_for(lock, sendInterval, [this] { return _shouldStop; })) ConsumeEventQueue();
  }

  std::mutex _mutex;
  std::condition_variable _wake;
  bool _shouldStop = false;
  std::thread _thread{[this] { Run(); }};
};
// Declared last, so that the thread ends before the variables that it uses are destroyed.
std::optional<EventThread> eventThread;

}  // namespace

// Events about changes in an open transaction join the queue when the changes have been stored.
void EventSender::AddToQueue(const std::string& name, std::optional<int> level, std::optional<int> value,
                             const std::string& text1, const std::string& text2, const std::string& text3,
                             std::shared_ptr<const JsonEventData> jsonData) {
  LogManager::Debug(LogTags::EventSender, "Adding new event to queue > {0}", name);
  if (!jsonData) jsonData = DefaultData(name);
  // Levels of the champions league are reported as negative numbers.
  if (level && ChampionsLeagueHelper::IsInChampionsLeague()) level = -ChampionsLeagueHelper::Level();
  const EventData event{name, level, value, text1, text2, text3, std::move(jsonData)};
  DatabaseManager::Instance()->AfterCommit([event] {
    const std::lock_guard lock(locker);
    AppendWithLimit(*eventQueue, event);
  });
}

void EventSender::Start() {
  if (eventThread) return;
  LogManager::Debug(LogTags::EventSender, "Event Sender is started.");
  eventThread.emplace();
}

void EventSender::Dispose() {
  LogManager::Debug(LogTags::EventSender, "Event Sender is disposed.");
  eventThread.reset();
  ConsumeEventQueue();
}

std::deque<EventSender::CachedEvent> EventSender::CachedEvents() {
  const std::lock_guard lock(locker);
  return *cachedEvents;
}

}  // namespace game
