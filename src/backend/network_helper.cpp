#include "backend/network_helper.h"

#include <utility>
#include <vector>

#include "backend/backend_caller.h"
#include "engine/clock.h"
#include "engine/guard.h"
#include "engine/http.h"
#include "shell/addresses.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

constexpr double PingCacheSeconds = 60, RequestTimeout = 5;  // seconds
constexpr size_t RequestsPerAddress = 3, RequestCount = 2 * RequestsPerAddress;

// State of a speed measurement, which sends all requests one after another.
struct Measurement {
  std::vector<std::function<void(const PingTimes&)>> PendingCallbacks;
  std::vector<int> RequestMilliseconds;
  std::optional<PingTimes> Times;
  double EndedAt = 0;
};
engine::PerRun<Measurement> measurement;

double Now() { return engine::Clock::Current().SecondsSinceStart(); }

void Finish() {
  const std::vector<int> all = std::exchange(measurement->RequestMilliseconds, {});
  measurement->Times = PingTimes{{all[0], all[1], all[2]}, {all[3], all[4], all[5]}};
  measurement->EndedAt = Now();
  for (const auto& callback : std::exchange(measurement->PendingCallbacks, {}))
    engine::RunGuarded("Ping", [&] { callback(*measurement->Times); });
}

// Returns the address for the request with this index: first the public page, then the game server.
std::string AddressFor(size_t request) {
  return request < RequestsPerAddress ? Address("ConnectionProbe") : BackendCaller::EndPoint("");
}

// Sends the next measurement request, and records how long it takes, even if it fails. Skips requests
// whose address isn't set, and records 0 for them.
void MeasureNext() {
  std::vector<int>& times = measurement->RequestMilliseconds;
  while (times.size() < RequestCount && AddressFor(times.size()).empty()) times.push_back(0);
  if (times.size() == RequestCount) return Finish();
  engine::Http::Current().Send({.Url = AddressFor(times.size()),
                                .Method = engine::HttpRequest::Kind::Head,
                                .Headers = {{"Connection", "close"}, {"Cache-Control", "no-cache"}},
                                .ConnectTimeout = RequestTimeout,
                                .Timeout = RequestTimeout,
                                .OnDone = [begin = Now()](const engine::HttpResponse&) {
                                  measurement->RequestMilliseconds.push_back(int((Now() - begin) * 1000));
                                  MeasureNext();
                                }});
}

}  // namespace

bool NetworkHelper::IsThereConnection() { return Connected->value_or(engine::Http::Current().HasNetwork()); }

void NetworkHelper::ShowIfConnected(std::string_view dialog, bool showAfterActiveIsClosed) {
  DialogManager::Instance()->ShowDialog(IsThereConnection() ? dialog : "NoConnectionDialog",
                                        {.ShowAfterActiveIsClosed = showAfterActiveIsClosed});
}

void NetworkHelper::RequestPing(std::function<void(const PingTimes&)> onComplete) {
  if (measurement->Times && Now() - measurement->EndedAt < PingCacheSeconds)
    return onComplete(*measurement->Times);
  measurement->PendingCallbacks.push_back(std::move(onComplete));
  if (measurement->PendingCallbacks.size() == 1) MeasureNext();
}

}  // namespace game
